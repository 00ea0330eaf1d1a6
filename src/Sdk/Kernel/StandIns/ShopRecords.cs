using System.Collections.Generic;

namespace Brimhold.Sdk.Payment;

/// <summary>Something that the shop sells.</summary>
public class ORNGameItem
{
    private readonly ORNGameItemPricing pricing = new();
    private readonly ORNGameItemPromotionPricing promotionPricing = new();

    public string ID = "", title = "";
    public string? associatedSubscriptionItemId;
    public int point, category, flag;

    /// <summary>1 for what is bought once, 2 for a subscription.</summary>
    public int type;
    public double priceUSD, creditRate;

    public int GetFreePoints() => 0;

    public ORNGameItemPricing GetPricing() => pricing;

    public ORNGameItemPromotionPricing GetPromotionPricing() => promotionPricing;
}

public class ORNGameItemPricing
{
    public IORNGameItemRawPrice? inStorePrice;
    public IORNGameItemPriceTag? standardPriceTag, inStorePriceTag;

    public bool IsInStorePriceAvailable() => inStorePrice != null;

    public IORNGameItemRawPrice? GetInStorePrice() => inStorePrice;

    /// <summary>That of the player's store, if it has one.</summary>
    public IORNGameItemPriceTag? GetPriceTag() => inStorePriceTag ?? standardPriceTag;

    public IORNGameItemPriceTag? GetStandardPriceTag(string currency)
    {
        standardPriceTag?.SetCurrency(currency);
        return standardPriceTag;
    }
}

/// <summary>What the item costs for a while, or for the first while.</summary>
public class ORNGameItemPromotionPricing
{
    public IORNGameItemPromotionPrice? inStorePrice;
    public IORNPromotionPriceTag? inStorePriceTag;

    public bool IsInStorePromotionPriceAvailable() => inStorePrice != null;

    public IORNGameItemPromotionPrice? GetInStorePromotionPrice() => inStorePrice;

    public IORNPromotionPriceTag? GetInStorePromotionPriceTag() => inStorePriceTag;
}

public interface IORNGameItemRawPrice
{
    string GetCurrency();
    double GetAmount();
}

public interface IORNGameItemPriceTag
{
    string GetText();
    void SetCurrency(string currency);
}

public interface IORNGameItemPromotionPrice
{
    double GetAmount();
    ORNGameItemPricingContract? GetPriceContract();
}

public interface IORNPromotionPriceTag
{
    string GetText();
}

/// <summary>For how long a price holds.</summary>
public class ORNGameItemPricingContract
{
    public int numberOfUnits;

    /// <summary>0 days, 1 weeks, 2 months, 3 years.</summary>
    public int unit;
}

/// <summary>What the game wants to hear again about a purchase.</summary>
public class ORNPaymentPayload(string charId, int serverId)
{
    private readonly Dictionary<string, string> customVaules = [];

    public string GetCharId() => charId;
    public int GetServerId() => serverId;
    public Dictionary<string, string> GetVaules() => customVaules;
    public void SetValue(string key, string value) => customVaules[key] = value;
}

public class ORNSubscriptionPayload
{
    public long expiredAt;
    public ORNPaymentPayload? associatedPaymentPayload;
}

/// <summary>What a player may spend: 0 for as much as he likes, -1 for nothing.</summary>
public class ORNPurchaseRestriction
{
    public float Single { get; set; }
    public float Daily { get; set; }
    public float Monthly { get; set; }
}

/// <summary>A purchase as the store tells of it.</summary>
public class ORNIAPPurchase
{
    public string orderId = "", sku = "";
}

/// <summary>How far the goods of a purchase have come.</summary>
public enum ORNPaymentDeliveryState
{
    None = 0,
    RequestAck = 1,
    Processing = 2,
    Delivered = 3,
    PendingDeliver = 4,
    Fail = 5,
    Other = 6,
}

public class ORNPurchaseResult
{
    private ORNPaymentDeliveryState deliveryState;

    public ORNPaymentDeliveryState GetDeliveryState() => deliveryState;
    public void SetDeliveryState(ORNPaymentDeliveryState state) => deliveryState = state;
}

/// <summary>Whether it is the purchase that the player is making, or one that was left over.</summary>
public enum ORNIAPTransactionHandleType
{
    Processor = 0,
    Scheduler = 1,
    Unspecified = 2,
}

public enum ORNPurchaseFailureType
{
    Setup = 0,
    Purchase = 1,
    Gateway = 2,
    Canceled = 3,
}
