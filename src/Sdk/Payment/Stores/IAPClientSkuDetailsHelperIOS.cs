/*
 * Turns a native array of products, passed as a handle, into the SDK's own records. Read asks
 * IOSProduct for every value of one product and fills a plain record, from which ToDetails works
 * without further native calls. There the regular price becomes one phase that feeds both the
 * product's price fields and the first offer; the general discount and the named promotions follow
 * as offers of their own. MapToList keeps the array's order and leaves out products without an id.
 */
using System.Collections.Generic;
using System.Globalization;
using System.Linq;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

public class IAPClientSkuDetailsHelperIOS : IIAPClientSkuDetailsHelper
{
    private const string TAG = "IAPClientSkuDetailsHelper";
    /// <summary>
    /// The regular price gets the first, every discount the second. A free or single-period
    /// discount has SomePeriods as well, and only discountContractMode tells them apart.
    /// </summary>
    private const int WithoutEnd = 1, SomePeriods = 2;

    public List<IAPClientSkuDetails> MapToList(long skuDetails)
    {
        var size = NSArrayHelper.GetSize(skuDetails);
        UniformLogger.Debug(TAG, $"skuDetails size:{size}");
        // ToList runs the lazy query at once, so all native items are read before the method
        // returns and the handle isn't needed afterwards. A size of 0 gives an empty list.
        return Enumerable.Range(0, size).Select(i => Map(NSArrayHelper.GetItem(skuDetails, i))).Where(details => !string.IsNullOrEmpty(details.sku)).ToList();
    }

    public virtual IAPClientSkuDetails Map(long skuDetail) => ToDetails(Read(skuDetail));

    internal static IAPClientSkuDetails ToDetails(IAPClientSkuDetailsIOS product)
    {
        // The text is read with a point as the decimal sign, whatever the device's language: a
        // German culture would take "9.99" for 999. If it can't be read, price is 0 and the
        // product stays in the list with that price.
        if (!decimal.TryParse(product.price, NumberStyles.Number, CultureInfo.InvariantCulture, out var price))
            UniformLogger.Error(TAG, "");
        // Computing in decimal keeps the micros exact: "9.99" gives 9,990,000, where a binary
        // fraction could fall just below and lose one in the cast. Digits after the sixth decimal
        // place are cut off.
        var plain = new IAPPricingPhase
        {
            priceValue = (double)price,
            priceWithSymbol = product.priceCurrencySymbol + product.price,
            priceAmountMicros = (long)(price * 1_000_000),
            priceCurrencyCode = product.priceCurrencyCode,
            recurrenceMode = WithoutEnd,
            billingCycleCount = product.billingCycleCount,
            discountNumberOfUnits = product.discountNumberOfUnits,
            discountPeriodUnit = product.discountPeriodUnit,
            discountContractMode = product.discountContractMode,
        };
        // The regular price is always the first offer, with the tag "origin" and no token to name
        // it by.
        var offers = new List<IAPClientOffer> { new() { offerToken = "", offerTags = ["origin"], pricingPhases = [plain] } };
        // This offer has two phases, the regular one first and the discount second, so a reader
        // must not take the first for the discount. The regular phase is the same object as in the
        // "origin" offer, and a change to it shows in both.
        if (product.discountPricingPhase is { } discount)
            offers.Add(new() { offerToken = "", offerTags = ["promotion"], pricingPhases = [plain, ToPhase(discount, discount.discountPriceWithCurrencyCode)] });
        foreach (var offer in product.offers)
        {
            var phase = ToPhase(offer.pricingPhase, null);
            // A promotion brings no price text, so one is made from the product's currency symbol
            // and the number as the player's culture writes it: 1.99 ends in "1,99" under a German
            // one. The regular price keeps the store's own text instead.
            phase.priceWithSymbol = product.priceCurrencySymbol + phase.priceValue.ToString(CultureInfo.CurrentCulture);
            // The identifier serves as token and as tag, so a promotion can be found by its tag
            // and bought by its token.
            offers.Add(new() { offerToken = offer.discountIdentifier, offerTags = [offer.discountIdentifier], pricingPhases = [phase] });
        }
        // Current and original price are the same here, both from the regular phase. Discounts
        // show only in the offers and the introductory fields.
        return new IAPClientSkuDetails
        {
            sku = product.sku,
            title = product.title,
            description = product.description,
            priceValue = plain.priceValue,
            originalPriceValue = plain.priceValue,
            priceWithSymbol = plain.priceWithSymbol,
            originalPriceWithSymbol = plain.priceWithSymbol,
            priceAmountMicros = plain.priceAmountMicros,
            originalPriceAmountMicros = plain.priceAmountMicros,
            priceCurrencyCode = product.priceCurrencyCode,
            introductoryPrice = product.priceCurrencySymbol + product.introductoryPrice,
            introductoryPriceAmountMicros = product.introductoryPriceAmountMicros,
            introductoryPriceCycles = product.introductoryPriceCycles,
            introductoryPricePeriod = product.introductoryPricePeriod,
            ios_field_price_currency_symbol = product.priceCurrencySymbol,
            offers = offers,
        };
    }

    /// <summary>
    /// The discount getters without a tag read the general discount, those with a tag the promotion
    /// of that name. The names arrive as one text with commas: "a,b" makes two offers, and an empty
    /// text makes none because empty entries are removed.
    /// </summary>
    private static IAPClientSkuDetailsIOS Read(long product) => new()
    {
        sku = IOSProduct.GetSKProductProductIdentifier(product),
        title = IOSProduct.GetSKProductLocalizedTitle(product),
        description = IOSProduct.GetSKProductLocalizedDescription(product),
        price = IOSProduct.GetSKProductPrice(product),
        priceCurrencySymbol = IOSProduct.GetSKProductPriceLocaleSymbol(product),
        priceCurrencyCode = IOSProduct.GetSKProductCurrencyCode(product),
        introductoryPrice = IOSProduct.GetSKProductIntroductoryPrice(product),
        introductoryPriceAmountMicros = IOSProduct.GetSKProductIntroductoryPriceAmountMicros(product),
        introductoryPriceCycles = IOSProduct.GetSKProductIntroductoryPriceCycles(product),
        introductoryPricePeriod = IOSProduct.GetSKProductIntroductoryPricePeriod(product),
        billingCycleCount = IOSProduct.GetSKProductOrignalNumberOfPeriods(product),
        discountNumberOfUnits = IOSProduct.GetSKProductOrignalNumberOfUnits(product),
        discountPeriodUnit = IOSProduct.GetSKProductOrignalPeriodUnit(product),
        discountContractMode = IOSProduct.GetSKProductOrignalContractMode(product),
        discountPricingPhase = new(IOSProduct.GetSKProductDiscountPrice(product), IOSProduct.GetSKProductDiscountPriceAmountMicros(product),
            IOSProduct.GetSKProductDiscountCurrencyCode(product), IOSProduct.GetSKProductDiscountNumberOfPeriods(product),
            IOSProduct.GetSKProductDiscountNumberOfUnits(product), IOSProduct.GetSKProductDiscountPeriodUnit(product),
            IOSProduct.GetSKProductDiscountContractMode(product)),
        offers = IOSProduct.GetSKProductAllPromotionOfferToken(product).Split(',', System.StringSplitOptions.RemoveEmptyEntries)
            .Select(tag => new IAPClientOfferIOS(tag, new(IOSProduct.GetSKProductDiscountPrice(product, tag),
                IOSProduct.GetSKProductDiscountPriceAmountMicros(product, tag), IOSProduct.GetSKProductDiscountCurrencyCode(product, tag),
                IOSProduct.GetSKProductDiscountNumberOfPeriods(product, tag), IOSProduct.GetSKProductDiscountNumberOfUnits(product, tag),
                IOSProduct.GetSKProductDiscountPeriodUnit(product, tag), IOSProduct.GetSKProductDiscountContractMode(product, tag)))).ToList(),
    };

    /// <summary>
    /// The price text is a parameter because its source differs: the general discount has one from
    /// the store, while a promotion passes null and gets its text in ToDetails.
    /// </summary>
    private static IAPPricingPhase ToPhase(IAPPricingPhaseIOS phase, string? price) => new()
    {
        priceValue = PriceList.FromMicros(phase.priceAmountMicros),
        priceWithSymbol = price,
        priceAmountMicros = phase.priceAmountMicros,
        priceCurrencyCode = phase.priceCurrencyCode,
        recurrenceMode = SomePeriods,
        billingCycleCount = phase.billingCycleCount,
        discountNumberOfUnits = phase.discountNumberOfUnits,
        discountPeriodUnit = phase.discountPeriodUnit,
        discountContractMode = phase.discountContractMode,
    };
}

/// <summary>A product as the other platform's store tells of it.</summary>
public sealed class IAPClientSkuDetailsIOS
{
    /// <summary>
    /// The price is a text with a decimal point, not micros; ToDetails derives the number and the
    /// micros from it.
    /// </summary>
    public string? sku, title, description, price, priceCurrencySymbol, priceCurrencyCode;
    public string? introductoryPrice, introductoryPricePeriod;
    public long introductoryPriceAmountMicros;
    public int introductoryPriceCycles;
    public int billingCycleCount, discountNumberOfUnits, discountPeriodUnit, discountContractMode;
    /// <summary>
    /// Null leaves out the "promotion" offer.
    /// </summary>
    public IAPPricingPhaseIOS? discountPricingPhase;
    public List<IAPClientOfferIOS> offers = [];
}

/// <summary>
/// One shape for the general discount and the promotions. The amount is in micros, unlike the
/// product's regular price.
/// </summary>
public sealed class IAPPricingPhaseIOS(string? discountPriceWithCurrencyCode, long priceAmountMicros, string? priceCurrencyCode, int billingCycleCount,
    int discountNumberOfUnits, int discountPeriodUnit, int discountContractMode)
{
    public string? discountPriceWithCurrencyCode = discountPriceWithCurrencyCode, priceCurrencyCode = priceCurrencyCode;
    public long priceAmountMicros = priceAmountMicros;
    public int billingCycleCount = billingCycleCount, discountNumberOfUnits = discountNumberOfUnits;
    public int discountPeriodUnit = discountPeriodUnit, discountContractMode = discountContractMode;
}

public sealed class IAPClientOfferIOS(string discountIdentifier, IAPPricingPhaseIOS pricingPhase)
{
    public string discountIdentifier = discountIdentifier;
    public IAPPricingPhaseIOS pricingPhase = pricingPhase;
}
