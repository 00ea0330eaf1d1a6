using System;
using System.Collections.Generic;
using System.Globalization;
using System.Text;
using Newtonsoft.Json;
using ORN.Base.Foundation.ORNObject;
using ORN.Foundation.Log;
using ORN.Framework.VO;

namespace Brimhold.Sdk.Payment;

/// <summary>Something that the shop sells. The publisher's list names it; the store adds its prices later, with <see cref="Setup"/>.</summary>
[JsonObject(MemberSerialization.OptIn)]
public class ORNGameItem
{
    internal const string DefaultPromotionTag = "client_default_promotion";

    private const string TAG = "ORNGameItem";

    /// <summary>
    /// A JSON null is skipped, so ID and title keep their "" and a number keeps its 0 instead of
    /// failing. The invariant culture reads a number written as text, such as "4.99", alike on
    /// every device.
    /// </summary>
    private static readonly JsonSerializer reader = JsonSerializer.Create(new JsonSerializerSettings
    {
        NullValueHandling = NullValueHandling.Ignore,
        Culture = CultureInfo.InvariantCulture,
        DateParseHandling = DateParseHandling.None,
    });

    /// <summary>The store knows the item by it, too.</summary>
    [JsonProperty("id")] public string ID = "";
    [JsonProperty("name")] public string title = "";
    [JsonProperty("point")] public int point;
    [JsonProperty("related_sc_id")] public string? associatedSubscriptionItemId;
    /// <summary>
    /// Can be null or empty after CreateList, which uses the constructor without parameters. Setup
    /// fills in the default before it looks for the offer.
    /// </summary>
    [JsonProperty("promotion_tag")] public string? promotionTag;

    /// <summary>1 for what is bought once, 2 for a subscription. The services call it the category, and the category the type.</summary>
    [JsonProperty("category")] public int type;
    [JsonProperty("type")] public int category;
    [JsonProperty("price_usd")] public double priceUSD;
    [JsonProperty("present_list")] public List<ORNGameItemPromotion?>? promotions;

    /// <summary>The usual price by currency, as decimal texts.</summary>
    [JsonProperty("price_cfg")] public Dictionary<string, string?>? priceCfg;
    [JsonProperty("flag")] public int flag;
    [JsonProperty("credit_rate")] public double creditRate;

    /// <summary>
    /// The sum that GetFreePoints keeps; 0 also means that it hasn't been counted.
    /// </summary>
    private int freePoints;
    private ORNGameItemPricing? pricing;
    private ORNGameItemPromotionPricing? promotionPricing;
    private ORNGameItemPricingGroup? pricingGroup;
    private ORNGameItemPurchase? purchase;

    public ORNGameItem()
    {
    }

    /// <summary>
    /// Fills in the default promotion tag at once, where an item read from JSON waits for Setup.
    /// </summary>
    public ORNGameItem(string id, string title, int point, string? associatedSubscriptionItemId, string? promotionTag, int type, int category, double priceUSD,
        List<ORNGameItemPromotion?>? promotions, Dictionary<string, string?>? priceCfg, int flag, double creditRate)
    {
        (ID, this.title, this.point, this.associatedSubscriptionItemId) = (id, title, point, associatedSubscriptionItemId);
        this.promotionTag = string.IsNullOrEmpty(promotionTag) ? DefaultPromotionTag : promotionTag;
        (this.type, this.category, this.priceUSD, this.promotions) = (type, category, priceUSD, promotions);
        (this.priceCfg, this.flag, this.creditRate) = (priceCfg, flag, creditRate);
    }

    /// <returns>null for no text</returns>
    /// <exception cref="JsonException">The text is no list of items.</exception>
    public static List<ORNGameItem>? CreateList(string? jsonString)
    {
        if (string.IsNullOrEmpty(jsonString))
            return null;
        try
        {
            var items = JsonText.ParseArray(jsonString).ToObject<List<ORNGameItem?>>(reader) ?? [];
            // A null in the array is dropped here, and only this makes the non-null result below
            // true.
            items.RemoveAll(item => item == null);
            return items!;
        }
        catch (Exception e)
        {
            // Logged and thrown on with its stack trace, so the caller still has to handle a
            // broken list.
            UniformLogger.Exception(TAG, "CreateList jsonString error : ", e);
            throw;
        }
    }

    public string GetId() => ID;
    public void SetId(string id) => ID = id;
    public string GetTitle() => title;
    public int GetPoint() => point;
    public string? GetAssociatedSubscriptionItemId() => associatedSubscriptionItemId;
    public int GetTypeValue() => type;
    public int GetCategory() => category;
    public int GetFlag() => flag;
    public double GetCreditRate() => creditRate;

    /// <summary>What the promotions give on top.</summary>
    public int GetFreePoints()
    {
        // A positive sum is kept, so later changes to the promotions don't show in it. A sum of 0
        // is counted again at each call.
        if (freePoints > 0)
            return freePoints;
        freePoints = 0;
        // Null entries count as 0: promotions of 100, null and 50 points give 150.
        foreach (var promotion in promotions ?? [])
            freePoints += promotion?.FreePoints ?? 0;
        return freePoints;
    }

    /// <summary>
    /// A missing list is replaced by an empty one that the item keeps, so what a caller adds to it
    /// belongs to the item. Entries can be null.
    /// </summary>
    public List<ORNGameItemPromotion?> GetPromotions() => promotions ??= [];
    public ORNGameItemPricing GetPricing() => pricing ??= ORNGameItemPricing.Create(priceCfg, type);
    public ORNGameItemPromotionPricing GetPromotionPricing() => promotionPricing ??= ORNGameItemPromotionPricing.Create();
    public ORNGameItemPricingGroup GetGameItemPricingGroup() => pricingGroup ??= ORNGameItemPricingGroup.Create();
    /// <summary>
    /// Takes priceCfg as it is, even null, while ORNGameItemPricing puts an empty list in its
    /// place.
    /// </summary>
    public ORNGameItemPurchase GetPurchase() => purchase ??= new ORNGameItemPurchase(priceCfg, priceUSD);

    /// <summary>Several lines for the log.</summary>
    public string Print()
    {
        // Goes through the getters, so logging an item also creates the helpers that it doesn't
        // have yet.
        var text = new StringBuilder();
        Line("id: ", ID);
        Line("title: ", title);
        Line("point: ", point);
        Line("freePoints: ", GetFreePoints());
        Line("type: ", type);
        Line("category: ", category);
        Line("priceUSD: ", priceUSD);
        Line("associatedSubscriptionItemId: ", associatedSubscriptionItemId);
        Line("promotionTag:", promotionTag);
        Line("pricing: ", GetPricing());
        Line("promotionPricing: ", GetPromotionPricing());
        Line("pricingGroup: ", GetGameItemPricingGroup());
        Line("priceCfg.Keys.Count: ", priceCfg?.Count ?? 0);
        Line("promotions.Count: ", GetPromotions().Count);
        return text.ToString();

        // Null and the empty text show as "-", so no line ends in nothing.
        void Line(string name, object? value) => text.Append(name).Append(CultureInfo.InvariantCulture, $"{(value is null or "" ? "-" : value)}").Append('\n');
    }

    /// <summary>Takes over what the store charges.</summary>
    internal void Setup(IAPClientSkuDetails skuDetails)
    {
        UniformLogger.Debug(TAG, "Setup");
        // Has to come before the promotion pricing is set up, which finds its offer by this tag
        // and finds none for null.
        if (string.IsNullOrEmpty(promotionTag))
            promotionTag = DefaultPromotionTag;
        GetPurchase().Setup(skuDetails);
        GetPricing().Setup(skuDetails);
        GetPromotionPricing().Setup(promotionTag, skuDetails);
        // The group gets the same pricing object that the item holds, not a copy, so later store
        // prices show in both.
        GetGameItemPricingGroup().Setup(GetPricing(), skuDetails);
    }
}

/// <summary>What a buyer gets on top.</summary>
[JsonObject(MemberSerialization.OptIn)]
public class ORNGameItemPromotion
{
    [JsonProperty("point")] public int FreePoints;
    [JsonProperty("percent")] public int AccountsFor;
    [JsonProperty("memo")] public string? LocalizedMemo;

    /// <summary>In Unix seconds; 0 for one without an end.</summary>
    [JsonProperty("end_time")] public long EndTime;

    private ORNEasternStandardTime? endAt;

    /// <summary>
    /// Converted once and kept, so EndTime has to be set before the first call. Anything below 1
    /// gives null.
    /// </summary>
    public ORNEasternStandardTime? GetEndAt() => endAt ??= EndTime >= 1 ? ORNEasternStandardTime.Of(EndTime) : null;

    public override string ToString() =>
        $"FreePoints:{FreePoints}, AccountsFor:{AccountsFor}, LocalizedMemo:{LocalizedMemo}, EndTime:{EndTime}, EndAt:{GetEndAt()?.StringValue}";
}
