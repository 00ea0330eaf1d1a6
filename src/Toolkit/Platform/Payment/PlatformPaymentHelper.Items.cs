using System;
using System.Collections.Generic;
using System.Globalization;
using System.Text;
using Brimhold.Engine;
using Brimhold.Sdk.Payment;
using Brimhold.Toolkit.Script;
using Brimhold.Toolkit.Settings;
using ORN.Framework.Listener;
using Plateform;
using Quarn.Runtime;

namespace Script.Game.Helpers;

// What the shop has, as the scripts read it.
public static partial class PlatformPaymentHelper
{
    /// <summary>Hears of each new list.</summary>
    [HiddenFromScripts]
    public static Action<List<ORNGameItem>>? sGameItemsUpdateListener;

    private static List<ORNGameItem>? gameItems;
    private static string m_localCurrency = "";

    /// <summary>That of the player's store; empty until it has told a price.</summary>
    public static string LocalCurrency
    {
        get
        {
            if (m_localCurrency.Length == 0)
                InitLocaleCurrency();
            return m_localCurrency;
        }
    }

    /// <summary>Tells the scripts. Without items the former ones stay.</summary>
    [HiddenFromScripts]
    public static void SetGameItems(List<ORNGameItem>? items)
    {
        Log.Info("SetGameItems");
        if (items is not { Count: > 0 })
            return;
        Log.Info($"SetGameItems : {items.Count}");
        gameItems = items;
        sGameItemsUpdateListener?.Invoke(items);
        IGameRoot.Running?.RunInMainThread(() => LuaEventMgr.Instance.InvokeFunc((int)LuaEventDefine.LUA_TivUpdateGameItems));
    }

    [HiddenFromScripts]
    public static List<ORNGameItem>? GetGameItems() => gameItems;

    [HiddenFromScripts]
    public static ORNGameItem? GetGameItem(int pcid)
    {
        var id = pcid.ToString(CultureInfo.InvariantCulture);
        return gameItems?.Find(item => item.ID == id);
    }

    /// <summary>Asks the shop anew.</summary>
    /// <param name="loaded">Called once, with null while another load is under way. The SDK may report a load twice: what it has kept, then what is new.</param>
    [HiddenFromScripts]
    public static void LoadItems(Action<List<ORNGameItem>?> loaded)
    {
        Log.Info("LoadItems ... ");
        var result = new PlatformItemLoadResultListener(loaded);
        if (!KungfuInstance.Get().ReloadProducts(null, result))
            return;
        Log.Info("LoadItems isLoading ");
        result.OnProductsLoaded(null);
    }

    /// <summary>
    /// One line for each item with its members one after another, such as <c>"pc_id":"7""pc_name":"Gems"</c>. It is no JSON, although it looks
    /// like it: the scripts read this very form.
    /// </summary>
    public static string GetGameItemJsonString()
    {
        if (gameItems is not { Count: > 0 } items)
            return "";
        var text = new StringBuilder().AppendLine("[");
        for (var i = 0; i < items.Count; i++)
        {
            text.AppendLine("{");
            AppendMembers(text, items[i]);
            text.AppendLine(i < items.Count - 1 ? "}," : "}");
        }
        return text.AppendLine("]").ToString();
    }

    internal static void ForgetLocalCurrency() => m_localCurrency = "";

    private static void InitLocaleCurrency()
    {
        try
        {
            if (gameItems is [var first, ..] && first.GetPricing() is var pricing && pricing.IsInStorePriceAvailable())
                m_localCurrency = pricing.GetInStorePrice().GetCurrency() ?? "";
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, "reading the store's currency");
            m_localCurrency = "USD";
        }
    }

    private static void AppendMembers(StringBuilder text, ORNGameItem item)
    {
        var pricing = item.GetPricing();
        var promotion = item.GetPromotionPricing();
        var contract = promotion.GetInStorePromotionPrice()?.GetPriceContract();
        Quoted("pc_id", item.ID);
        Quoted("pc_name", item.title);
        Bare("pc_point", item.point);
        Bare("pc_free_point", item.GetFreePoints());
        Bare("pc_type", item.type);
        Bare("pc_category", item.category);
        Bare("pc_flag", item.flag);
        Quoted("sc_id", item.associatedSubscriptionItemId);
        Quoted("pc_credit_rate", item.creditRate);
        Quoted("pc_amount", pricing.GetInStorePrice().GetAmount());
        Quoted("priceText", PriceText(pricing));
        Quoted("price_usd", item.priceUSD);
        Quoted("promotionAvailable", promotion.IsInStorePromotionPriceAvailable());
        Quoted("promotionPriceText", promotion.GetInStorePromotionPriceTag()?.GetText());
        Quoted("promotionNumberOfUnits", contract?.numberOfUnits ?? 0);
        Quoted("promotionUnit", contract?.unit ?? 0);

        void Bare(string key, int value) => text.Append(CultureInfo.InvariantCulture, $"\"{key}\":{value}");
        void Quoted(string key, object? value) => text.Append(CultureInfo.InvariantCulture, $"\"{key}\":\"{value}\"");
    }

    private static string PriceText(ORNGameItemPricing pricing)
    {
        if (pricing.GetPriceTag().GetText() is { Length: > 0 } text)
            return text;
        try
        {
            return pricing.GetStandardPriceTag(nameof(ORNCurrency.Currency.RMB)).GetText() ?? "";
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, "reading an item's usual price");
            return "";
        }
    }

    /// <summary>Hears the first report only: the scripts would offer the same purchase twice.</summary>
    private sealed class PlatformItemLoadResultListener(Action<List<ORNGameItem>?> loaded) : ORNLoadResultListener
    {
        private bool isTold;

        public void OnProductsLoaded(List<ORNGameItem>? items)
        {
            if (isTold)
                return;
            isTold = true;
            loaded(items);
        }
    }
}
