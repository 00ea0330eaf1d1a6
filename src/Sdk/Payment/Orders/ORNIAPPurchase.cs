using System.Collections.Generic;
using System.Globalization;
using System.Linq;

namespace Brimhold.Sdk.Payment;

/// <summary>
/// A purchase as the store tells of it. Its tokens, signature and signed text are as good as money: they go to the publisher's gateway
/// and into no log.
/// </summary>
public class ORNIAPPurchase
{
    public const string InApp = "inapp", Subscription = "subs";

    private const int Pending = 2;

    /// <summary><see cref="InApp"/> or <see cref="Subscription"/>.</summary>
    public string? itemType;

    /// <summary>Empty for a purchase that the store hasn't numbered. Nothing may be kept under it then.</summary>
    public string orderId = "";
    public string? packageName;
    public string sku = "";
    public List<string>? skus;
    public long purchaseTime;
    public string? developerPayload;
    public string? token;

    /// <summary>What the store has signed.</summary>
    public string? originalJson;
    public string? signature;
    public bool isAutoRenewing;

    /// <summary>2: the player hasn't paid yet.</summary>
    public int state;
    public bool isAcknowledged;
    public bool isConsumable;
    public string? purchaseId;
    public string? purchaseDate;
    public string? purchaseToken;

    public ORNIAPPurchase()
    {
    }

    /// <summary>Copies all but whether it can be used up, its purchase id and its date. The store finds a copy by its order id.</summary>
    public ORNIAPPurchase(ORNIAPPurchase other)
    {
        (itemType, orderId, packageName, sku, skus) = (other.itemType, other.orderId, other.packageName, other.sku, other.skus);
        (purchaseTime, developerPayload, token) = (other.purchaseTime, other.developerPayload, other.token);
        (originalJson, signature, isAutoRenewing) = (other.originalJson, other.signature, other.isAutoRenewing);
        (state, isAcknowledged, purchaseToken) = (other.state, other.isAcknowledged, other.purchaseToken);
    }

    public string? GetItemType() => itemType;
    public string GetOrderId() => orderId;
    public string? GetPackageName() => packageName;
    public string? GetPurchaseToken() => purchaseToken;
    public string GetSku() => sku;
    public List<string>? GetSkus() => skus;
    public long GetPurchaseTime() => purchaseTime;
    public string? GetDeveloperPayload() => developerPayload;
    public string? GetToken() => token;
    public string? GetOriginalJson() => originalJson;
    public string? GetSignature() => signature;
    public bool GetIsAutoRenewing() => isAutoRenewing;
    public int GetState() => state;
    public bool GetIsAcknowledged() => isAcknowledged;
    public string? GetPurchaseId() => purchaseId;

    public bool IsPending() => state == Pending;

    /// <summary>For reports: each id with a comma after it.</summary>
    public static string GetOrderIds(List<ORNIAPPurchase>? purchases) => string.Concat((purchases ?? []).Select(purchase => purchase.orderId + ","));

    /// <inheritdoc cref="GetOrderIds"/>
    public static string GetOrderState(List<ORNIAPPurchase>? purchases) =>
        string.Concat((purchases ?? []).Select(purchase => purchase.state.ToString(CultureInfo.InvariantCulture) + ","));

    public override string ToString() =>
        $"PurchaseInfo(itemType:{itemType} - orderId:{orderId} - sku:{sku} - isConsumable:{isConsumable} - state:{state})";
}
