using System.Collections.Generic;

namespace Brimhold.Sdk.Payment;

/// <summary>The terms of one of the store's offers: what it costs, and for how long.</summary>
public class ORNGameItemPricingContract
{
    private const int WithoutEnd = 1;

    public string? price;
    public long priceAmountMicros;
    public string? currencyCode;

    /// <summary>How often this price is charged.</summary>
    public int numberOfPeriods;

    /// <summary>How many units one period has.</summary>
    public int numberOfUnits;

    /// <summary>0 days, 1 weeks, 2 months, 3 years.</summary>
    public int unit;

    /// <summary>As the store writes it, such as <c>P1M</c>.</summary>
    public string? originalBillingPeriod;

    /// <summary>0 the full price, 1 free, 2 cheaper for one period, 3 cheaper for several.</summary>
    public int contractMode;

    /// <summary>The store sells at these terms only to who names it.</summary>
    public string? offerToken;
    public List<string>? promotionTags;

    public override string ToString() =>
        $"{base.ToString()} | \nprice:{price},priceAmountMicros:{priceAmountMicros},offerToken:{offerToken},currencyCode:{currencyCode},"
        + $"numberOfPeriods:{numberOfPeriods},numberOfUnits:{numberOfUnits},unit:{unit},originalBillingPeriod:{originalBillingPeriod},"
        + $"contractMode:{contractMode},promotionTag:{(promotionTags is { Count: > 0 } tags ? string.Join("|", tags) : "null")}\n";

    /// <summary>Of an offer with several prices the last one that ends counts: what the player pays before the full price.</summary>
    internal static ORNGameItemPricingContract GeneratePricingContract(IAPClientOffer? offer)
    {
        var phases = offer?.pricingPhases;
        if ((phases?.Count == 1 ? phases[0] : phases?.FindLast(phase => phase.recurrenceMode != WithoutEnd)) is not { } phase)
            return new ORNGameItemPricingContract();
        return new ORNGameItemPricingContract
        {
            price = phase.priceWithSymbol,
            currencyCode = phase.priceCurrencyCode,
            priceAmountMicros = phase.priceAmountMicros,
            numberOfPeriods = phase.billingCycleCount,
            numberOfUnits = phase.discountNumberOfUnits,
            unit = phase.discountPeriodUnit,
            contractMode = phase.discountContractMode,
            originalBillingPeriod = phase.android_filed_billingPeriod,
            offerToken = offer!.offerToken,
            promotionTags = offer.offerTags,
        };
    }
}
