/*
 * Turns the store's Java list of products into the SDK's own records in two stages. Read and
 * ReadOffers copy what the Java getters return into plain Android records, and ToDetails computes
 * the result from those alone, without a call into Java. Failures stay as small as possible:
 * broken offers leave the product its prices, an unreadable period leaves zeros, and another
 * exception within Map gives an empty record. MapToList then drops that record because it has no
 * id, so one bad product doesn't cost the others.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using ORN.Base.Foundation.Helper;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;

namespace Brimhold.Sdk.Payment;

public class IAPClientSkuDetailsHelperAndroid : IIAPClientSkuDetailsHelper
{
    private const string TAG = "IAPClientSkuDetailsHelper";
    /// <summary>
    /// The values of recurrenceMode that get special treatment. A phase that is charged once, 3,
    /// has no constant here and is judged by its cycle count in ContractMode.
    /// </summary>
    private const int WithoutEnd = 1, SomePeriods = 2;

    /// <summary>
    /// A null Java list gives an empty list, not the null with which the interface answers for
    /// another platform.
    /// </summary>
    public List<IAPClientSkuDetails> MapToList(JavaObject? skuDetails)
    {
        var list = new List<IAPClientSkuDetails>();
        if (skuDetails == null)
            return list;
        UniformLogger.Debug(TAG, $"MapToList size:{skuDetails.Call<int>("size")}");
        Each(skuDetails, product =>
        {
            // Whoever looks one up without an id would never end.
            if (Map(product) is { sku.Length: > 0 } details)
                list.Add(details);
        });
        return list;
    }

    /// <returns>an empty record for a product that can't be read</returns>
    public virtual IAPClientSkuDetails Map(JavaObject? skuDetail)
    {
        try
        {
            // Reading and converting both sit inside the try, so an exception from a getter or
            // from the arithmetic costs this one product only.
            return ToDetails(Read(skuDetail!));
        }
        catch (Exception e)
        {
            UniformLogger.Error(TAG, "Map", e);
            return new IAPClientSkuDetails();
        }
    }

    internal static IAPClientSkuDetails ToDetails(IAPClientSkuDetailsAndroid product)
    {
        // Only offers with exactly two phases are considered, and of those the first phase with
        // recurrenceMode 2. An offer with a trial, a discount and a full price has three phases
        // and is passed over. If none fits, the introductory texts are null and the numbers 0.
        var introductory = FindIntroductoryInfo(product.offers);
        // Both values come from the original amount, while priceAmountMicros keeps the current
        // one. With 9,990,000 originally and 4,990,000 now, the two values stand for the former
        // and priceAmountMicros stays 4,990,000.
        var value = PriceList.FromMicros(product.originalPriceAmountMicros);
        return new IAPClientSkuDetails
        {
            sku = product.sku,
            title = product.title,
            description = product.description,
            priceValue = value,
            originalPriceValue = value,
            priceWithSymbol = product.price,
            originalPriceWithSymbol = product.originalPrice,
            priceAmountMicros = product.priceAmountMicros,
            originalPriceAmountMicros = product.originalPriceAmountMicros,
            priceCurrencyCode = product.priceCurrencyCode,
            introductoryPrice = introductory.introductoryPrice,
            introductoryPriceAmountMicros = introductory.introductoryPriceAmountMicros,
            introductoryPriceCycles = introductory.introductoryPriceCycles,
            introductoryPricePeriod = introductory.introductoryPricePeriod,
            android_field_json = product.json,
            offers = product.offers.ConvertAll<IAPClientOffer>(offer => new()
            {
                offerToken = offer.offerToken,
                offerTags = offer.offerTags,
                pricingPhases = offer.pricingPhases.ConvertAll(ToPhase),
            }),
        };
    }

    /// <summary>
    /// The getters are found by name at run time, so the compiler checks neither the names nor the
    /// result types against the Java class.
    /// </summary>
    private static IAPClientSkuDetailsAndroid Read(JavaObject product) => new()
    {
        sku = product.Call<string?>("getSku"),
        title = product.Call<string?>("getTitle"),
        description = product.Call<string?>("getDescription"),
        itemType = product.Call<string?>("getItemType"),
        type = product.Call<string?>("getType"),
        price = product.Call<string?>("getPrice"),
        priceAmountMicros = product.Call<long>("getPriceAmountMicros"),
        originalPrice = product.Call<string?>("getOriginalPrice"),
        originalPriceAmountMicros = product.Call<long>("getOriginalPriceAmountMicros"),
        priceCurrencyCode = product.Call<string?>("getPriceCurrencyCode"),
        json = product.Call<string?>("getJson"),
        offers = ReadOffers(product),
    };

    /// <summary>After a failure those that were read until then.</summary>
    private static List<IAPClientOfferAndroid> ReadOffers(JavaObject product)
    {
        // Declared outside the try, so that the catch can still hand back what was collected.
        var read = new List<IAPClientOfferAndroid>();
        try
        {
            // A missing offer list is no failure: Each takes null as a list of size 0, and the
            // product simply has no offers.
            using var offers = product.Call<JavaObject?>("getOffers");
            Each(offers, offer =>
            {
                using JavaObject? tags = offer!.Call<JavaObject?>("getOfferTags"), phases = offer.Call<JavaObject?>("getPricingPhases");
                var known = new IAPClientOfferAndroid { offerToken = offer.Call<string?>("getOfferToken"), offerTags = PlatformStringHelper.ToUnityList(tags) };
                Each(phases, phase =>
                {
                    // Leaving out a null phase also lowers the count by which ToDetails recognises
                    // an introductory offer.
                    if (phase != null)
                        known.pricingPhases.Add(ReadPhase(phase));
                });
                // The offer joins the list only after all its phases were read. If a phase of the
                // second offer throws, the result holds the first offer alone, never one with half
                // its phases.
                read.Add(known);
            });
        }
        catch (Exception e)
        {
            UniformLogger.Error(TAG, "MapToListForOffers", e);
        }
        return read;
    }

    private static IAPPricingPhaseAndroid ReadPhase(JavaObject phase) => new(phase.Call<string?>("getPrice"), phase.Call<long>("getPriceAmountMicros"),
        phase.Call<string?>("getPriceCurrencyCode"), phase.Call<string?>("getBillingPeriod"), phase.Call<int>("getBillingCycleCount"),
        phase.Call<int>("getRecurrenceMode"));

    /// <summary>
    /// Each item is disposed as soon as the callback returns, so the callback must copy what it
    /// needs and not keep the object. A null list gives size 0 and the loop doesn't run.
    /// </summary>
    private static void Each(JavaObject? list, Action<JavaObject?> read)
    {
        var size = list?.Call<int>("size") ?? 0;
        for (var i = 0; i < size; i++)
        {
            using var item = list!.Call<JavaObject?>("get", i);
            read(item);
        }
    }

    /// <summary>What the player pays first, of the first offer with one price for a while and one for good.</summary>
    private static IntroductoryInfo FindIntroductoryInfo(List<IAPClientOfferAndroid> offers) => offers
        .Where(offer => offer.pricingPhases.Count == 2)
        .Select(offer => offer.pricingPhases.Find(phase => phase.recurrenceMode == SomePeriods))
        .FirstOrDefault(phase => phase != null) is { } first
        ? new IntroductoryInfo
        {
            introductoryPrice = first.price,
            introductoryPriceAmountMicros = first.priceAmountMicros,
            introductoryPriceCycles = first.billingCycleCount,
            introductoryPricePeriod = first.billingPeriod,
        }
        : new IntroductoryInfo();

    private static IAPPricingPhase ToPhase(IAPPricingPhaseAndroid phase)
    {
        // These zeros stay if the period can't be read. As unit 0 also means days, it is the count
        // of 0 that shows there is no period.
        var (unit, count) = (0, 0);
        try
        {
            // Unit and count are assigned together, so a failure between the two leaves neither
            // changed. Exceptions other than the two caught below go on to Map and cost the whole
            // product.
            var period = Duration.Parse(phase.billingPeriod!);
            (unit, count) = (period.GetUnit(), (int)period.GetNumberOfUnit());
        }
        catch (Exception e) when (e is FormatException or ArgumentNullException)
        {
            UniformLogger.Exception(TAG, "GeneratePricingContract", e);
        }
        return new IAPPricingPhase
        {
            priceValue = PriceList.FromMicros(phase.priceAmountMicros),
            priceWithSymbol = phase.price,
            priceAmountMicros = phase.priceAmountMicros,
            priceCurrencyCode = phase.priceCurrencyCode,
            recurrenceMode = phase.recurrenceMode,
            billingCycleCount = phase.billingCycleCount,
            android_filed_billingPeriod = phase.billingPeriod,
            discountPeriodUnit = unit,
            discountNumberOfUnits = count,
            discountContractMode = ContractMode(phase),
        };
    }

    /// <summary>
    /// The order of the tests decides. The price comes first, so a phase that costs nothing is free
    /// even if it has no end; next comes the endless one at full price. For what is left the cycles
    /// count: 1 gives 2, and 3 give 3.
    /// </summary>
    private static int ContractMode(IAPPricingPhaseAndroid phase)
    {
        const int Full = 0, Free = 1, OnePeriod = 2, SeveralPeriods = 3;
        if (phase.priceAmountMicros == 0)
            return Free;
        if (phase.recurrenceMode == WithoutEnd)
            return Full;
        if (phase.billingCycleCount > 0)
            return phase.billingCycleCount == 1 ? OnePeriod : SeveralPeriods;
        // Reached by a phase that costs something, has an end and yet a cycle count of 0 or less.
        // It is logged and treated as full price.
        UniformLogger.Error(TAG, "Error billingCycleCount Config");
        return Full;
    }

    /// <summary>
    /// A fresh instance, with null texts and zeros, means that no introductory price was found.
    /// </summary>
    private sealed class IntroductoryInfo
    {
        public string? introductoryPrice;
        public long introductoryPriceAmountMicros;
        public int introductoryPriceCycles;
        public string? introductoryPricePeriod;
    }
}

/// <summary>A product as the phone's store tells of it.</summary>
public sealed class IAPClientSkuDetailsAndroid
{
    public string? itemType = "", sku, type = "", price;
    public long priceAmountMicros;
    public string? originalPrice;
    public long originalPriceAmountMicros;
    public string? priceCurrencyCode, title, description, json = "";
    /// <summary>
    /// Must not be null, since ToDetails walks it without a check; the same goes for the phases of
    /// each offer.
    /// </summary>
    public List<IAPClientOfferAndroid> offers = [];
}

public sealed class IAPClientOfferAndroid
{
    public string? offerToken { get; set; }
    public List<string> offerTags { get; set; } = [];
    public List<IAPPricingPhaseAndroid> pricingPhases { get; set; } = [];
}

/// <param name="recurrenceMode">1 without end, 2 for a number of periods, 3 once.</param>
public sealed class IAPPricingPhaseAndroid(string? price, long priceAmountMicros, string? priceCurrencyCode, string? billingPeriod, int billingCycleCount, int recurrenceMode)
{
    /// <summary>
    /// On the right of an initializer the name means the constructor's parameter, so each field
    /// starts with the argument of the same name.
    /// </summary>
    public string? price = price;
    public long priceAmountMicros = priceAmountMicros;
    public string? priceCurrencyCode = priceCurrencyCode, billingPeriod = billingPeriod;
    public int billingCycleCount = billingCycleCount, recurrenceMode = recurrenceMode;
}
