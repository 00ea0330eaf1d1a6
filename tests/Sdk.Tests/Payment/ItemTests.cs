using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Sdk.Native;
using Brimhold.Sdk.Payment;
using Brimhold.Sdk.Tests.Foundation.Ui;
using Newtonsoft.Json;
using Xunit;

namespace Brimhold.Sdk.Tests.Payment;

/// <summary>What the shop has, from the publisher's list and the store's prices to what a player reads.</summary>
public sealed class ItemTests : IDisposable
{
    private readonly PanelStage stage = new("en");

    public void Dispose()
    {
        PaymentConfiguration.Destory();
        stage.Dispose();
    }

    [Fact]
    public void TheListIsReadWithItsCrossedNames()
    {
        var items = ORNGameItem.CreateList("""
            [{"id":"7","name":"2026-12-31T10:00:00Z","point":60,"category":1,"type":11,"price_usd":"4.99","flag":null,"more":{},
              "present_list":[{"point":5},null,{"point":7,"end_time":1767225599}],"price_cfg":{"USD":4.99,"EUR":"1,299.50","TWD":"abc","RMB":"6"}}, null]
            """)!;
        var item = Assert.Single(items);
        Assert.Equal(("7", "2026-12-31T10:00:00Z", 1, 11, 4.99, null), (item.ID, item.title, item.type, item.category, item.priceUSD, item.promotionTag));
        Assert.Equal((12, "2025-12-31 18:59:59"), (item.GetFreePoints(), item.promotions![2]!.GetEndAt()!.StringValue));
        var pricing = item.GetPricing();
        Assert.Equal([1299.5, -1, 4.99, -1], new[] { "EUR", "TWD", "USD", "GBP" }.Select(currency => pricing.GetStandardPrice(currency).GetAmount()));
        Assert.Equal(["USD 4.99", "EUR 1,299.50", "Buy", "Buy", "6 元"], new[] { null, "EUR", "TWD", "GBP", "RMB" }.Select(currency => pricing.GetStandardPriceTag(currency).GetText()));
        Assert.Same(pricing.GetStandardPriceTag(null), pricing.GetPriceTag());
        var purchase = item.GetPurchase();
        Assert.Equal("USD 4.99", purchase.GetPlatformCurrencyPrice());
        Assert.Contains("EGP", Assert.Throws<KeyNotFoundException>(() => purchase.GetPriceByCurrency(ORNCurrency.Currency.EGP)).Message);
        Assert.Throws<FormatException>(() => purchase.GetPriceByCurrency(ORNCurrency.Currency.TWD));

        Assert.Null(ORNGameItem.CreateList(""));
        Assert.ThrowsAny<JsonException>(() => ORNGameItem.CreateList("<html>"));
    }

    [Fact]
    public void TheStoreDecidesWhatIsPaidAndKeptPricesNameNoPromotion()
    {
        NativePhase free = new("Free", 0, "P1W", 1), cheap = new("€0.99", 990000, "P1M", 3), full = new("€4.99", 4990000, "P1M", 0), odd = new("€1", 1000000, "soon", -1);
        var native = new NativeProduct("9", "Pass", "", "€4.99", 4990000, "EUR",
            [new("plain", [], [full]), new("three", ["new"], [free, cheap, full]), new("two", [ORNGameItem.DefaultPromotionTag], [cheap, full]), new("odd", [], [odd])]);
        // A product that can't be read, and one without an id, would end the shop.
        var read = IAPClientSkuDetailsHelper.MapToList(List(new JavaArrayList(), native with { Id = "" }, native))!;
        var details = Assert.Single(read);
        Assert.Equal((4.99, "€0.99", 3, "P1M"), (details.priceValue, details.introductoryPrice, details.introductoryPriceCycles, details.introductoryPricePeriod));
        Assert.Equal(["0 2 1", "1 1 1,3 2 1,0 2 1", "3 2 1,0 2 1", "0 0 0"], details.offers!.Select(offer =>
            string.Join(',', offer.pricingPhases!.Select(phase => $"{phase.discountContractMode} {phase.discountPeriodUnit} {phase.discountNumberOfUnits}"))));

        var cache = PaymentConfiguration.SharedInstance().GetIAPItemsCacheManager();
        cache.Cache(null, [new ORNGameItem { ID = "9", type = 2 }]);
        cache.FillPlatformPriceInfo([details, new IAPClientSkuDetails(), new IAPClientSkuDetails { sku = "nobody's" }]);
        var item = cache.GetGameItem("9")!;
        Assert.Equal(("EUR", 4.99, "€4.99"), (item.GetPricing().GetInStorePrice().GetCurrency(), item.GetPricing().GetInStorePrice().GetAmount(), item.GetPricing().GetPriceTag().GetText()));
        var promotion = item.GetPromotionPricing();
        Assert.True(promotion.IsInStorePromotionPriceAvailable());
        Assert.Equal((0.99, "two", 3), (promotion.GetInStorePromotionPrice()!.GetAmount(), promotion.GetInStorePromotionPrice()!.GetPriceContract()!.offerToken,
            promotion.GetInStorePromotionPrice()!.GetPriceContract()!.numberOfPeriods));
        Assert.Equal(("plain", 4), (item.GetPurchase().GetNormalOfferToken(), item.GetGameItemPricingGroup().promotionPricings!.Count));

        var storage = new SkuDetailStorage("game", "google");
        Assert.Null(storage.GetCacheSkuDetails());
        storage.CacheSkuDetails([details]);
        storage.CacheSkuDetails([]); // keeps the former
        var kept = Assert.Single(new SkuDetailStorage("another game", "google").GetCacheSkuDetails()!);
        Assert.Equal(details.ToString().Replace("\"isCache\":false", "\"isCache\":true").Replace("null", "\"\""), kept.ToString());
        cache.FillPlatformPriceInfo([kept]);
        Assert.False(promotion.IsInStorePromotionPriceAvailable());
        Assert.Equal("€4.99", item.GetPricing().GetPriceTag().GetText());
    }

    [Fact]
    public void TheOtherPlatformsOffersHaveTagsOfTheirOwn()
    {
        var details = IAPClientSkuDetailsHelperIOS.ToDetails(new()
        {
            sku = "9", price = "4.99", priceCurrencySymbol = "$", priceCurrencyCode = "USD",
            discountPricingPhase = new("$0.99", 990000, "USD", 1, 1, 2, 2),
            offers = [new("winter", new(null, 1990000, "USD", 3, 1, 2, 3))],
        });
        Assert.Equal(["origin $4.99", "promotion $4.99 $0.99", "winter $1.99"],
            details.offers!.Select(offer => $"{offer.offerTags![0]} {string.Join(' ', offer.pricingPhases!.Select(phase => phase.priceWithSymbol))}"));
        Assert.Equal(("$4.99", 4990000), (details.priceWithSymbol, details.priceAmountMicros));
    }

    [Fact]
    public void OnlyWhatTheGameAskedForIsFound()
    {
        var cache = new IAPItemsCacheManager { NeedItems = ["a"] };
        ORNGameItem s = new() { ID = "s" }, t = new() { ID = "t", category = 11 }, again = new() { ID = "t" }, a = new() { ID = "a", associatedSubscriptionItemId = "t" }, b = new() { ID = "b" };
        cache.Cache([a, new ORNGameItem(), b], [s, t, again]);
        Assert.Equal([s, t, a, b], cache.LoadAllGameItems());
        Assert.Equal(["t", "a"], cache.GetSubsItemIds().Concat(cache.GetInAppItemIds()));
        Assert.Equal([null, t, a, null, null], new[] { "s", "t", "a", "b", "" }.Select(cache.GetGameItem));
        Assert.Same(a, cache.GetAssociatedConsumeGameItem("t"));
        cache.Reset();
        Assert.Null(cache.GetGameItem("a"));
    }

    private static JavaObject List(params object[] products)
    {
        var list = new JavaObject("java.util.ArrayList");
        foreach (var product in products)
            list.Call<bool>("add", product);
        return list;
    }
}
