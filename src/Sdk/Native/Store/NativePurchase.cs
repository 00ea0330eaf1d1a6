using Brimhold.Engine;

namespace Brimhold.Sdk.Native;

/// <summary>A purchase as the store hands it out, and as it is kept. A copy from the client lacks some members.</summary>
[JavaName("com.orn.wrapper.sdk.payment.bean.ORNPaymentClientPurchase")]
public sealed class NativePurchase
{
    public string? ItemType { get; set; }
    public string? OrderId { get; set; }
    public string? PackageName { get; set; }
    public string? Sku { get; set; }
    public long PurchaseTime { get; set; }
    public string? DeveloperPayload { get; set; }
    public string? Token { get; set; }
    public string? OriginalJson { get; set; }
    public string? Signature { get; set; }
    public bool AutoRenewing { get; set; }
    public int State { get; set; }
    public bool Acknowledged { get; set; }
    public bool Consumable { get; set; }
    public string? PurchaseId { get; set; }
    public string? PurchaseDate { get; set; }
    public string? PurchaseToken { get; set; }

    public string? getItemType() => ItemType;
    public void setItemType(string? value) => ItemType = value;
    public string? getOrderId() => OrderId;
    public void setOrderId(string? value) => OrderId = value;
    public string? getPackageName() => PackageName;
    public void setPackageName(string? value) => PackageName = value;
    public string? getSku() => Sku;
    public void setSku(string? value) => Sku = value;

    /// <summary>The store sells one thing at a time.</summary>
    public JavaArrayList getSkus() => new([Sku]);

    public void setSkus(JavaArrayList? value)
    {
    }

    public long getPurchaseTime() => PurchaseTime;
    public void setPurchaseTime(long value) => PurchaseTime = value;
    public string? getDeveloperPayload() => DeveloperPayload;
    public void setDeveloperPayload(string? value) => DeveloperPayload = value;
    public string? getToken() => Token;
    public void setToken(string? value) => Token = value;
    public string? getOriginalJson() => OriginalJson;
    public void setOriginalJson(string? value) => OriginalJson = value;
    public string? getSignature() => Signature;
    public void setSignature(string? value) => Signature = value;
    public bool isAutoRenewing() => AutoRenewing;
    public void setIsAutoRenewing(bool value) => AutoRenewing = value;
    public int getState() => State;
    public void setState(int value) => State = value;
    public bool isAcknowledged() => Acknowledged;
    public void setIsAcknowledged(bool value) => Acknowledged = value;
    public bool isConsumable() => Consumable;
    public void setConsumable(bool value) => Consumable = value;
    public string? getPurchaseId() => PurchaseId;
    public void setPurchaseId(string? value) => PurchaseId = value;
    public string? getPurchaseDate() => PurchaseDate;
    public void setPurchaseDate(string? value) => PurchaseDate = value;
    public string? getPurchaseToken() => PurchaseToken;
    public void setPurchaseToken(string? value) => PurchaseToken = value;
}
