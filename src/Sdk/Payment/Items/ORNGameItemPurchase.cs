/*
 * Lays the store's details out as flat fields that games read directly, with the publisher's price
 * list as the fallback. Setup copies the details, turns the offers into ORNGameItemOffer objects
 * and then picks the token of the plain one. Until the store's text is there,
 * GetPlatformCurrencyPrice makes one from the publisher's price in the chosen currency, which
 * fails if the list has none. The fields are public and the setters check nothing, so the last
 * write wins.
 */
using System.Collections.Generic;
using System.Globalization;
using System.Linq;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;

namespace Brimhold.Sdk.Payment;

/// <summary>An item's prices as games have read them before <see cref="ORNGameItemPricing"/>.</summary>
public class ORNGameItemPurchase(Dictionary<string, string?>? priceRawConfig, double usdPrice)
{
    private const string TAG = "ORNGameItemPurchase";

    public string? memo;
    public string thirdPartyId = "";
    /// <summary>
    /// A null platformCurrencyPrice is what makes GetPlatformCurrencyPrice fall back on the
    /// publisher's list. An empty text isn't null and is returned as it is.
    /// </summary>
    public string? platformCurrencyPrice, platformOriginalCurrencyPrice, platformPriceCurrencyCode, platformPriceCurrencySymbol;
    /// <summary>
    /// In millionths of the currency unit: 4,990,000 stands for 4.99.
    /// </summary>
    public long googlePlayPriceAmountMicros, introductoryPriceAmountMicros;
    public string? introductoryPrice, introductoryPricePeriod;
    public int introductoryPriceCycles;
    public List<ORNGameItemOffer>? offers;

    /// <summary>Buys at the plain price.</summary>
    public string? normalOfferToken;
    /// <summary>
    /// Concerns the publisher's price only. Setup leaves it alone and puts the store's currency
    /// into platformPriceCurrencyCode.
    /// </summary>
    public ORNCurrency.Currency currency = ORNCurrency.Currency.USD;

    /// <summary>
    /// A number of its own, given to the constructor. It isn't looked up in the price list, so the
    /// list's entry for USD can differ from it.
    /// </summary>
    public double USDPrice => usdPrice;

    /// <summary>The store's text, or one made of the publisher's price.</summary>
    public string GetPlatformCurrencyPrice() => platformCurrencyPrice ?? $"{GetCurrencyDisplay()} {GetFormattedPrice()}";

    /// <summary>
    /// Throws what GetPriceByCurrency throws, and so does GetPlatformCurrencyPrice when it has no
    /// text of the store.
    /// </summary>
    public string GetFormattedPrice() => NumberFormatHelper.Format(GetPriceByCurrency(currency));

    /// <exception cref="KeyNotFoundException">The publisher has no price in this currency.</exception>
    /// <exception cref="System.FormatException">It can't be read.</exception>
    public double GetPriceByCurrency(ORNCurrency.Currency currency) => priceRawConfig?.GetValueOrDefault(currency.ToString()) is { } text
        ? PriceList.Parse(text)
        : throw new KeyNotFoundException($"The price of {currency} is not found");

    public string GetCurrencyDisplay() => ORNCurrency.GetDisplayName(currency);
    public List<ORNGameItemOffer>? GetOffers() => offers;
    public string? GetNormalOfferToken() => normalOfferToken;
    public string? GetPlatformPriceCurrencySymbol() => platformPriceCurrencySymbol;

    /// <summary>
    /// Apart from the currency, what this group of setters writes is overwritten by the next Setup
    /// with details, so values of your own have to be set after it.
    /// </summary>
    public void SetPlatformPriceCurrencySymbol(string? symbol) => platformPriceCurrencySymbol = symbol;
    public void SetGooglePlayPriceAmountMicros(long micros) => googlePlayPriceAmountMicros = micros;
    public void SetCurrency(ORNCurrency.Currency currency) => this.currency = currency;
    /// <summary>
    /// Doesn't choose the plain offer anew: normalOfferToken stays until FetchNormalFromOffers or
    /// SetNormalOfferToken is called.
    /// </summary>
    public void SetOffers(List<ORNGameItemOffer>? offers) => this.offers = offers;
    public void SetNormalOfferToken(string? token) => normalOfferToken = token;
    public void SetIntroductoryPrice(string? price) => introductoryPrice = price;
    public void SetIntroductoryPriceAmountMicros(long micros) => introductoryPriceAmountMicros = micros;
    public void SetIntroductoryPriceCycles(int cycles) => introductoryPriceCycles = cycles;
    public void SetIntroductoryPricePeriod(string? period) => introductoryPricePeriod = period;

    /// <summary>
    /// Only the first part holds numbers, so only that part needs the invariant culture.
    /// </summary>
    public override string ToString() =>
        string.Create(CultureInfo.InvariantCulture, $"USDPrice:{usdPrice},priceRawConfig:{priceRawConfig?.Count ?? 0}, memo:{memo}, thirdPartyId:{thirdPartyId}, ")
        + $"googlePlayCurrencyPrice:{platformCurrencyPrice}, googlePlayPriceCurrencyCode:{platformPriceCurrencyCode}, "
        + $"googlePlayOriginalCurrencyPrice:{platformOriginalCurrencyPrice}, ";

    internal void SetPlatformCurrencyPrice(string? price) => platformCurrencyPrice = price;
    internal void SetPlatformOriginalCurrencyPrice(string? price) => platformOriginalCurrencyPrice = price;
    internal void SetPlatformPriceCurrencyCode(string? code) => platformPriceCurrencyCode = code;

    internal void Setup(IAPClientSkuDetails? skuDetails)
    {
        // Without details the fields keep what they had.
        if (skuDetails == null)
            return;
        platformCurrencyPrice = platformOriginalCurrencyPrice = skuDetails.priceWithSymbol;
        platformPriceCurrencyCode = skuDetails.priceCurrencyCode;
        platformPriceCurrencySymbol = skuDetails.ios_field_price_currency_symbol;
        googlePlayPriceAmountMicros = skuDetails.priceAmountMicros;
        // Null offers are dropped. When the store sends no list this becomes an empty one, so it
        // is null only before Setup or after a setter.
        offers = (skuDetails.offers ?? []).OfType<IAPClientOffer>().Select(ToGameItemOffer).ToList();
        // Reads the offers just assigned, so it can't move above that line. Without an offer of
        // exactly one phase the token becomes "", not null.
        FetchNormalFromOffers();
        (introductoryPrice, introductoryPriceAmountMicros) = (skuDetails.introductoryPrice, skuDetails.introductoryPriceAmountMicros);
        (introductoryPriceCycles, introductoryPricePeriod) = (skuDetails.introductoryPriceCycles, skuDetails.introductoryPricePeriod);
    }

    /// <summary>The offer without a promotion has one price only.</summary>
    internal void FetchNormalFromOffers() =>
        normalOfferToken = offers?.Find(offer => offer.GetPricingPhases()?.Count == 1)?.GetOfferToken() ?? "";

    private static ORNGameItemOffer ToGameItemOffer(IAPClientOffer offer)
    {
        // Missing phases become an empty list. With a count of 0 such an offer is never picked as
        // the plain one.
        var phases = offer.pricingPhases ?? [];
        UniformLogger.Debug(TAG, $"ChangeToGameItemPricingPhase : {phases.Count}");
        var made = new ORNGameItemOffer();
        made.SetOfferToken(offer.offerToken);
        // The tag list is shared with the store's details, while the phases are turned into new
        // objects. A change to the tags would show in both.
        made.SetOfferTags(offer.offerTags);
        made.SetPricingPhases(phases.ConvertAll(phase => new ORNGameItemPricingPhase(phase.priceWithSymbol, phase.priceAmountMicros, phase.priceCurrencyCode)));
        return made;
    }
}

/// <summary>One of the store's offers for an item.</summary>
public class ORNGameItemOffer
{
    /// <summary>
    /// All three are null until set; Setup fills them through ToGameItemOffer, where only the
    /// phases are sure to be there.
    /// </summary>
    private string? offerToken;
    private List<string>? offerTags;
    private List<ORNGameItemPricingPhase>? pricingPhases;

    public string? GetOfferToken() => offerToken;
    public void SetOfferToken(string? token) => offerToken = token;
    public List<string>? GetOfferTags() => offerTags;
    public void SetOfferTags(List<string>? tags) => offerTags = tags;
    public List<ORNGameItemPricingPhase>? GetPricingPhases() => pricingPhases;
    public void SetPricingPhases(List<ORNGameItemPricingPhase>? phases) => pricingPhases = phases;
}

/// <summary>
/// One step of an offer's price, fixed once made. The amount is in millionths, beside the store's
/// own text for it.
/// </summary>
public class ORNGameItemPricingPhase(string? price, long priceAmountMicros, string? priceCurrencyCode)
{
    public string? GetPrice() => price;
    public long GetPriceAmountMicros() => priceAmountMicros;
    public string? GetPriceCurrencyCode() => priceCurrencyCode;
}
