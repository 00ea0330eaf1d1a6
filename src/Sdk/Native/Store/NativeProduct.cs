using System.Linq;
using Brimhold.Engine;
using Brimhold.Sdk.Payment;

namespace Brimhold.Sdk.Native;

// What the sample store's file says of its products.

/// <param name="Price">As the player reads it.</param>
/// <param name="Micros">The same in millionths.</param>
/// <param name="Offers">The ways to subscribe; null for what is bought once.</param>
public sealed record NativeProduct(string Id, string Title, string Description, string Price, long Micros, string Currency, NativeOffer[]? Offers)
{
    public bool IsSubscription => Offers != null;

    public string getSku() => Id;
    public string getTitle() => Title;
    public string getDescription() => Description;
    public string getItemType() => IsSubscription ? ORNIAPPurchase.Subscription : ORNIAPPurchase.InApp;
    public string getType() => getItemType();
    public string getPrice() => Price;
    public string getOriginalPrice() => Price;
    public long getPriceAmountMicros() => Micros;
    public long getOriginalPriceAmountMicros() => Micros;
    public string getPriceCurrencyCode() => Currency;
    public string getJson() => "";
    public JavaArrayList getOffers() => new((Offers ?? []).Select(offer => offer with { Currency = Currency }));
}

public sealed record NativeOffer(string Token, string[] Tags, NativePhase[] Phases, string Currency = "")
{
    public string getOfferToken() => Token;
    public JavaArrayList getOfferTags() => new(Tags);
    public JavaArrayList getPricingPhases() => new(Phases.Select(phase => phase with { Currency = Currency }));
}

/// <param name="Period">Such as <c>P1M</c>.</param>
/// <param name="Cycles">How often this price is charged; 0 without end.</param>
public sealed record NativePhase(string Price, long Micros, string Period, int Cycles, string Currency = "")
{
    private const int WithoutEnd = 1, SomePeriods = 2;

    public string getPrice() => Price;
    public long getPriceAmountMicros() => Micros;
    public string getPriceCurrencyCode() => Currency;
    public string getBillingPeriod() => Period;
    public int getBillingCycleCount() => Cycles;
    public int getRecurrenceMode() => Cycles == 0 ? WithoutEnd : SomePeriods;
}
