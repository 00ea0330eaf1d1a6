/*
 * Holds the shop's items in one full list, in two lists by kind, and in an index by id that gives
 * the position in the full list. Cache empties all of them and fills them through Add, which keeps
 * them in step. FillPlatformPriceInfo comes after it, since it can only price items that are
 * already in the index. NeedItems is read while Cache runs, so it has to be set before; a later
 * change has no effect until the next Cache.
 */
using System.Collections.Generic;
using ORN.Core;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <summary>Where an item stands in the list of all.</summary>
public sealed class IAPItemCacheInfo
{
    /// <summary>
    /// Position in allGameItems. It stays right only while that list grows at its end, so removing
    /// or sorting items there would make ids lead to the wrong item.
    /// </summary>
    public int InAllIndex { get; init; }
    public int ItemType { get; init; }
    public string ItemId { get; init; } = "";

    /// <summary>The store has told its price.</summary>
    public bool IsLoaded { get; set; }
}

/// <summary>What the shop has. Only items that the game asked for are found by id, and some that are always kept. Main thread only.</summary>
public class IAPItemsCacheManager
{
    private const string TAG = "IAPItemsCacheManager";

    /// <summary>Items of this category are found whether the game asked for them or not.</summary>
    private const int AlwaysKept = 11;

    /// <summary>
    /// Also holds the items that the filter keeps out of the index, which is why its count can be
    /// higher than that of the others.
    /// </summary>
    private readonly List<ORNGameItem> allGameItems = [];
    /// <summary>
    /// Run parallel to the two item lists below: the id at a position belongs to the item at the
    /// same position.
    /// </summary>
    private readonly List<string> gameInAppItemIds = [], gameSubsItemIds = [];
    private readonly List<ORNGameItem> gameInAppItems = [], gameSubsItems = [];
    /// <summary>
    /// Holds only items that passed the filter in Add, so being absent here is what makes an item
    /// unknown to GetGameItem.
    /// </summary>
    private readonly Dictionary<string, IAPItemCacheInfo> itemCacheIndexDictionary = [];

    /// <summary>null or empty for all.</summary>
    public List<string>? NeedItems { get; set; } = [];

    /// <summary>
    /// Hands out the list itself, as the getters below do. The next Cache or Reset empties it in
    /// the caller's hands, and a caller's change to it would upset the index.
    /// </summary>
    public List<ORNGameItem> LoadAllGameItems() => allGameItems;
    public List<string> GetInAppItemIds() => gameInAppItemIds;
    public List<ORNGameItem> GetInAppItems() => gameInAppItems;
    public List<string> GetSubsItemIds() => gameSubsItemIds;
    public List<ORNGameItem> GetSubsItems() => gameSubsItems;

    /// <summary>
    /// Leaves NeedItems alone, so the same filter applies to the next list.
    /// </summary>
    public void Reset()
    {
        allGameItems.Clear();
        gameInAppItemIds.Clear();
        gameSubsItemIds.Clear();
        gameInAppItems.Clear();
        gameSubsItems.Clear();
        itemCacheIndexDictionary.Clear();
    }

    /// <summary>Takes a new list in place of the former.</summary>
    public void Cache(List<ORNGameItem>? inAppItems, List<ORNGameItem>? subsItems)
    {
        // Comes before the arguments are read, so they must not be this object's own lists: those
        // would be empty by the next line.
        Reset();
        if (subsItems is { Count: > 0 })
        {
            UniformLogger.Info(TAG, $"cache subsItems : {subsItems.Count} ");
            foreach (var item in subsItems)
            {
                // The first subscription in the index wins, and a repeat of it doesn't even reach
                // the list of all.
                if (itemCacheIndexDictionary.ContainsKey(item.ID))
                    UniformLogger.Error(TAG, "subsItems id is Repeated! " + item.ID);
                else
                    Add("subsItems", item, gameSubsItemIds, gameSubsItems);
            }
        }
        // In-app items come second. One with an id already in the index takes over the entry, so
        // GetGameItem then finds the in-app item.
        if (inAppItems is { Count: > 0 })
        {
            UniformLogger.Info(TAG, $"cache inAppItems : {inAppItems.Count} ");
            foreach (var item in inAppItems)
                Add("inAppItems", item, gameInAppItemIds, gameInAppItems);
        }
        UniformLogger.Info(TAG, $"inAppItems：{gameInAppItems.Count} —— subsItems： {gameSubsItems.Count} ——"
            + $"all：{allGameItems.Count} - dic.key.Count：{itemCacheIndexDictionary.Count}");
    }

    /// <summary>Adds the store's prices.</summary>
    public void FillPlatformPriceInfo(List<IAPClientSkuDetails>? skuDetailsList)
    {
        UniformLogger.Debug(TAG, $"FillPlatformPriceInfo sku.count : {skuDetailsList?.Count}");
        if (skuDetailsList == null)
            return;
        foreach (var details in skuDetailsList)
        {
            LogDetails(details);
            // A null sku is looked up as empty text, which is never found, because Add refuses
            // empty ids.
            if (!itemCacheIndexDictionary.TryGetValue(details.sku ?? "", out var info))
            {
                UniformLogger.Info(TAG, "no find item id : " + details.sku);
                continue;
            }
            info.IsLoaded = true;
            PriceList.Log(TAG, $" InAllIndex : {info.InAllIndex}");
            if (info.InAllIndex >= allGameItems.Count)
                continue;
            var item = allGameItems[info.InAllIndex];
            // Writes the price into the item that Add also put into the list of its kind, so no
            // second update is needed there.
            item.Setup(details);
            if (ORNSDKRunningTimeConfig.PAYMENT_ITEMS_LOG)
                PriceList.Log(TAG, $" cache item : {item.Print()} ");
        }
    }

    /// <returns>null for one that isn't there or that the game didn't ask for</returns>
    public ORNGameItem? GetGameItem(string? itemId)
    {
        // Empty ids are sorted out first, because a dictionary lookup with null throws.
        if (string.IsNullOrEmpty(itemId) || !itemCacheIndexDictionary.TryGetValue(itemId, out var info))
            return null;
        UniformLogger.Info(TAG, $"allGameItems.Count({allGameItems.Count}) : info.InAllIndex({info.InAllIndex})");
        return info.InAllIndex < allGameItems.Count ? allGameItems[info.InAllIndex] : null;
    }

    /// <summary>What a player can buy once in place of a subscription.</summary>
    public ORNGameItem? GetAssociatedConsumeGameItem(string? itemId) =>
        string.IsNullOrEmpty(itemId) ? null : allGameItems.Find(item => item.associatedSubscriptionItemId == itemId);

    /// <summary>
    /// With NeedItems holding only "a", the items a, b and c, where c has the category that is
    /// always kept, all go into the full list; the index gets a at 0 and c at 2, and b is found by
    /// no id.
    /// </summary>
    private void Add(string kind, ORNGameItem item, List<string> ids, List<ORNGameItem> items)
    {
        if (string.IsNullOrEmpty(item.ID))
        {
            UniformLogger.Error(TAG, kind + " id is null!");
            return;
        }
        // Must come before the filter, so that GetAssociatedConsumeGameItem can also find an item
        // that the game didn't ask for.
        allGameItems.Add(item);
        if (item.category != AlwaysKept && NeedItems is { Count: > 0 } needed && !needed.Contains(item.ID))
        {
            UniformLogger.Warn(TAG, $"{kind} id is Filtered! {item.ID}");
            return;
        }
        // The item was added last just above, so its position is the count less one.
        itemCacheIndexDictionary[item.ID] = new IAPItemCacheInfo { InAllIndex = allGameItems.Count - 1, ItemId = item.ID, ItemType = item.type };
        ids.Add(item.ID);
        items.Add(item);
    }

    private static void LogDetails(IAPClientSkuDetails details)
    {
        // Leaves before the long text below is put together, which spares that work for each price
        // when the log is off.
        if (!ORNSDKRunningTimeConfig.PAYMENT_ITEMS_LOG)
            return;
        PriceList.Log(TAG, $"SkuDetails - ID:{details.sku},\nPriceCurrencyCode:{details.priceCurrencyCode},PriceValue:{details.priceValue},"
            + $"OriginalPriceValue:{details.originalPriceValue},\nPrice:{details.priceWithSymbol},PriceAmountMicros:{details.priceAmountMicros},"
            + $"PriceWithSymbol：{details.priceWithSymbol}, OriginalPriceWithSymbol：{details.originalPriceWithSymbol}, IntroductoryPrice:{details.introductoryPrice}");
    }
}
