using System.Collections.Generic;
using ORN.Base.Foundation.ORNObject;

namespace Brimhold.Sdk.Payment;

/// <summary>An item as the player's store sells it. The members' names and order are those of the kept file.</summary>
public class IAPClientSkuDetails
{
    /// <summary>The item's id.</summary>
    public string? sku;
    public string? title;
    public string? description;

    /// <summary>In the currency's units. It is the one before a discount, too: the texts have the price that holds.</summary>
    public double priceValue;
    public double originalPriceValue;
    public string? priceWithSymbol;
    public string? originalPriceWithSymbol;
    public long priceAmountMicros;
    public long originalPriceAmountMicros;
    public string? priceCurrencyCode;
    public string? introductoryPrice;
    public long introductoryPriceAmountMicros;
    public int introductoryPriceCycles;
    public string? introductoryPricePeriod;
    public List<IAPClientOffer>? offers;
    public string? android_field_json;
    public string? ios_field_price_currency_symbol;

    /// <summary>Read from what was kept, not told by the store now.</summary>
    public bool isCache;

    public string? GetSku() => sku;
    public double GetPriceValue() => priceValue;
    public string? GetPriceWithSymbol() => priceWithSymbol;
    public long GetPriceAmountMicros() => priceAmountMicros;
    public string? GetPriceCurrencyCode() => priceCurrencyCode;
    public double GetOriginalPriceValue() => originalPriceValue;
    public string? GetOriginalPriceWithSymbol() => originalPriceWithSymbol;
    public string? GetIntroductoryPrice() => introductoryPrice;
    public long GetIntroductoryPriceAmountMicros() => introductoryPriceAmountMicros;
    public int GetIntroductoryPriceCycles() => introductoryPriceCycles;
    public string? GetIntroductoryPricePeriod() => introductoryPricePeriod;
    public List<IAPClientOffer>? GetOffers() => offers;
    public string? GetIOSFieldPriceCurrencySymbol() => ios_field_price_currency_symbol;

    public override string ToString() => "SkuDetails:" + ORNJsonConvert.SerializeObject(this);
}

/// <summary>One of the ways in which a store sells an item: for good, or for less at first.</summary>
public class IAPClientOffer
{
    /// <summary>The store sells at these terms only to who names it.</summary>
    public string? offerToken;
    public List<string>? offerTags;
    public List<IAPPricingPhase>? pricingPhases;
}

/// <summary>What an offer costs for a while.</summary>
public class IAPPricingPhase
{
    public double priceValue;
    public string? priceWithSymbol;
    public long priceAmountMicros;
    public string? priceCurrencyCode;

    /// <summary>1 without end, 2 for a number of periods.</summary>
    public int recurrenceMode;
    public int billingCycleCount;

    /// <summary>How many units one period has.</summary>
    public int discountNumberOfUnits;

    /// <summary>0 days, 1 weeks, 2 months, 3 years.</summary>
    public int discountPeriodUnit;

    /// <summary>0 the full price, 1 free, 2 cheaper for one period, 3 cheaper for several.</summary>
    public int discountContractMode;

    /// <summary>Such as <c>P1M</c>.</summary>
    public string? android_filed_billingPeriod;

    public string? GetAndroidFieldBillingPeriod() => android_filed_billingPeriod;
    public string? GetPriceWithSymbol() => priceWithSymbol;
    public long GetPriceAmountMicros() => priceAmountMicros;
    public string? GetPriceCurrencyCode() => priceCurrencyCode;
    public int GetBillingCycleCount() => billingCycleCount;
}
