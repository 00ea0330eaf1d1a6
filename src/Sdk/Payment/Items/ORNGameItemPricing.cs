using System.Collections.Generic;
using System.Linq;
using ORN.Core;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <summary>What an item costs now: in the player's store if it has told, else the publisher's usual price.</summary>
public class ORNGameItemPricing
{
    private const string TAG = "ORNGameItemPrice";

    /// <summary>
    /// Setup replaces the store's price and tag instead of changing them, so whoever keeps an old
    /// reference keeps the old price. Ask again after Setup.
    /// </summary>
    public IORNGameItemRawPrice standardPrice, inStorePrice;
    public IORNGameItemPriceTag standardPriceTag, inStorePriceTag;

    private ORNGameItemPricing(Dictionary<string, string?> priceConfig, int type)
    {
        // Has no currency yet and falls back to USD when asked for an amount, while the tag below
        // starts with the device's currency.
        standardPrice = new ORNStandardPrice(priceConfig, null);
        standardPriceTag = new ORNStandardPriceTag(priceConfig, PaymentConfiguration.SharedInstance(), type);
        inStorePrice = new ORNInStorePrice("USD", PriceList.None, PriceList.None, null);
        // Needs standardPriceTag, made two lines above, because it passes a chosen currency on to
        // it.
        inStorePriceTag = new ORNInStorePriceTag("", "", standardPriceTag);
    }

    /// <summary>Some stores tell a text alone.</summary>
    public bool IsInStorePriceAvailable()
    {
        var isStore = inStorePrice.GetAmount() > 0 || !string.IsNullOrEmpty(inStorePriceTag.GetText());
        if (ORNSDKRunningTimeConfig.PAYMENT_ITEMS_LOG)
            UniformLogger.Debug(TAG, $"isStore : {isStore}");
        return isStore;
    }

    public IORNGameItemRawPrice GetInStorePrice() => inStorePrice;

    /// <summary>The one to show.</summary>
    public IORNGameItemPriceTag GetPriceTag() => IsInStorePriceAvailable() ? inStorePriceTag : standardPriceTag;

    /// <param name="currency">Stays chosen; null or empty for the one chosen before.</param>
    public IORNGameItemRawPrice GetStandardPrice(string? currency)
    {
        // The currency is set on the shared object, so everyone who holds this price sees the
        // change.
        if (!string.IsNullOrEmpty(currency))
            standardPrice.SetCurrency(currency);
        return standardPrice;
    }

    /// <inheritdoc cref="GetStandardPrice"/>
    public IORNGameItemPriceTag GetStandardPriceTag(string? currency)
    {
        // The tag keeps a currency of its own: choosing one here doesn't change what
        // GetStandardPrice returns.
        if (!string.IsNullOrEmpty(currency))
            standardPriceTag.SetCurrency(currency);
        return standardPriceTag;
    }

    public override string ToString() =>
        $" ORNGameItemPricing( standardPrice:{standardPrice} , standardPriceTag:{standardPriceTag}, inStorePrice:{inStorePrice} ,inStorePriceTag:{inStorePriceTag} )";

    internal static ORNGameItemPricing Create(Dictionary<string, string?>? priceConfig, int type)
    {
        // The lookups in the price list expect a dictionary, so a missing one becomes empty and
        // each currency then counts as not found.
        priceConfig ??= [];
        PriceList.Log($"priceConfig.keys.count : {priceConfig.Count}");
        return new ORNGameItemPricing(priceConfig, type);
    }

    internal void Setup(IAPClientSkuDetails? skuDetails)
    {
        // Without details the former store price stays, unlike in the promotion pricing, which is
        // cleared.
        if (skuDetails == null)
            return;
        SetInStorePrice(skuDetails.priceCurrencyCode, skuDetails.priceValue, skuDetails.originalPriceValue, GeneratePricingContract(skuDetails));
        SetInStorePriceTag(skuDetails.originalPriceWithSymbol, skuDetails.priceWithSymbol);
    }

    internal void SetInStorePrice(string? currencyCode, double price, double originalPrice, ORNGameItemPricingContract pricingContract)
    {
        PriceList.Log($"SetInStorePrice {currencyCode} : {price} : {originalPrice} : {pricingContract}");
        inStorePrice = new ORNInStorePrice(currencyCode, price, originalPrice, pricingContract);
    }

    internal void SetInStorePriceTag(string? originalPriceText, string? priceText)
    {
        PriceList.Log($"SetInStorePriceTag {originalPriceText} : {priceText}");
        // The new tag is tied to the standard tag again; otherwise a currency chosen on it would
        // no longer reach the usual price.
        inStorePriceTag = new ORNInStorePriceTag(originalPriceText, priceText, standardPriceTag);
    }

    /// <returns>an empty one without the plain offer</returns>
    internal static ORNGameItemPricingContract GeneratePricingContract(IAPClientSkuDetails? skuDetails) =>
        ORNGameItemPricingContract.GeneratePricingContract(GetOriginOffer(skuDetails));

    /// <summary>The offer without a promotion has one price only.</summary>
    internal static IAPClientOffer? GetOriginOffer(IAPClientSkuDetails? skuDetails) =>
        skuDetails?.offers?.FirstOrDefault(offer => offer?.pricingPhases?.Count == 1);
}

/// <summary>What an item costs for a while, or for the first while. Both members are null when the store has no such offer.</summary>
public class ORNGameItemPromotionPricing
{
    private const string TAG = "ORNGameItemPromotionPricing";

    public IORNGameItemPromotionPrice? inStorePrice;
    public IORNPromotionPriceTag? inStorePriceTag;

    public ORNGameItemPromotionPricing()
    {
    }

    public ORNGameItemPromotionPricing(IORNGameItemPromotionPrice? inStorePrice, IORNPromotionPriceTag? inStorePriceTag) =>
        (this.inStorePrice, this.inStorePriceTag) = (inStorePrice, inStorePriceTag);

    public bool IsInStorePromotionPriceAvailable() =>
        inStorePrice is { } price && price.GetAmount() != PriceList.None && !string.IsNullOrEmpty(inStorePriceTag?.GetText());

    public IORNGameItemPromotionPrice? GetInStorePromotionPrice() => inStorePrice;

    public IORNPromotionPriceTag? GetInStorePromotionPriceTag() => inStorePriceTag;

    public override string ToString() => $" ORNGameItemPromotionPricing( inStorePrice:{inStorePrice}, inStorePriceTag:{inStorePriceTag})";

    internal static ORNGameItemPromotionPricing Create() =>
        new(new ORNInStorePromotionPrice("USD", PriceList.None, null), new ORNInStorePromotionPriceTag(""));

    /// <summary>
    /// An offer without a usable phase gives an empty contract, so the amount is 0 and the text
    /// null, and the result counts as not available.
    /// </summary>
    internal static ORNGameItemPromotionPricing Of(IAPClientOffer offer)
    {
        var contract = ORNGameItemPricingContract.GeneratePricingContract(offer);
        return new(new ORNInStorePromotionPrice(contract.currencyCode, PriceList.FromMicros(contract.priceAmountMicros), contract),
            new ORNInStorePromotionPriceTag(contract.price));
    }

    /// <summary>Kept details name no promotion: it may be over by now.</summary>
    internal void Setup(string? offerTag, IAPClientSkuDetails? skuDetails)
    {
        UniformLogger.Debug(TAG, $"Setup : {offerTag} —— isCache : {skuDetails?.isCache}");
        (inStorePrice, inStorePriceTag) = (null, null);
        // The members are cleared before this check, so kept details also remove a promotion that
        // an earlier answer had set.
        if (skuDetails == null || skuDetails.isCache)
            return;
        // On iOS the offer is looked up under the fixed tag "promotion" and the item's own tag
        // plays no part. When no offer carries the tag, both members stay null.
        if (GeneratePricingContract(ORNSDKContext.IsIOSPlatform ? "promotion" : offerTag, skuDetails) is not { } contract)
        {
            UniformLogger.Debug(TAG, "Setup set null");
            return;
        }
        SetInStorePromotionPrice(contract.currencyCode, PriceList.FromMicros(contract.priceAmountMicros), contract);
        SetInStorePromotionPriceTag(contract.price);
    }

    internal void SetInStorePromotionPrice(string? currencyCode, double price, ORNGameItemPricingContract pricingContract)
    {
        PriceList.Log(TAG, $"SetInStorePromotionPrice {currencyCode}:{price}:{pricingContract}");
        inStorePrice = new ORNInStorePromotionPrice(currencyCode, price, pricingContract);
    }

    internal void SetInStorePromotionPriceTag(string? priceText)
    {
        PriceList.Log(TAG, $"SetInStorePromotionPriceTag {priceText}");
        inStorePriceTag = new ORNInStorePromotionPriceTag(priceText);
    }

    /// <summary>
    /// Null means that no offer has the tag. An offer that is found but has no usable phase gives
    /// an empty contract instead.
    /// </summary>
    internal static ORNGameItemPricingContract? GeneratePricingContract(string? offerTag, IAPClientSkuDetails? skuDetails) =>
        GetOriginOffer(offerTag, skuDetails) is { } offer ? ORNGameItemPricingContract.GeneratePricingContract(offer) : null;

    /// <summary>
    /// The first match in the store's order wins. The tag has to be equal to the letter, and offers
    /// that are null or have no tags are passed over.
    /// </summary>
    internal static IAPClientOffer? GetOriginOffer(string? offerTag, IAPClientSkuDetails? skuDetails) =>
        offerTag == null ? null : skuDetails?.offers?.FirstOrDefault(offer => offer?.offerTags?.Contains(offerTag) == true);
}

/// <summary>The price now and that of each offer that the store has.</summary>
public class ORNGameItemPricingGroup(ORNGameItemPricing? pricing, List<ORNGameItemPromotionPricing>? promotionPricings)
{
    private const string TAG = "ORNGameItemPricingGroup";

    /// <summary>
    /// Both are null until Setup.
    /// </summary>
    internal ORNGameItemPricing? pricing = pricing;
    internal List<ORNGameItemPromotionPricing>? promotionPricings = promotionPricings;

    /// <summary>
    /// A comma follows each entry, the last one too; without a list the text is empty.
    /// </summary>
    public string PromotionPricingsToString() => string.Concat((promotionPricings ?? []).Select(pricing => pricing + ","));

    public override string ToString() => $" ORNGameItemPricingGroup( pricing:{pricing} , promotionPricings:{PromotionPricingsToString()})";

    internal static ORNGameItemPricingGroup Create() => new(null, null);

    internal void Setup(ORNGameItemPricing pricing, IAPClientSkuDetails? skuDetails)
    {
        UniformLogger.Debug(TAG, "ORNGameItemPricingGroup Setup ");
        this.pricing = pricing;
        // Without offers the former list stays, though the pricing above has been replaced. Null
        // offers are dropped, and the plain offer is in the list along with the promotions.
        if (skuDetails?.offers is { Count: > 0 } offers)
            promotionPricings = offers.OfType<IAPClientOffer>().Select(ORNGameItemPromotionPricing.Of).ToList();
    }
}
