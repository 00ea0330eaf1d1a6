/*
 * Keeps two kinds of text in files, the store's prices and the publisher's item list, so that they
 * can be read again later. SkuDetailStorage writes prices as JSON and rebuilds them field by
 * field, marking each as cached; one bad entry discards the whole list, while a bad offer within
 * an entry is merely dropped. GameItemsStorage neither parses nor checks its text and leaves that
 * to its caller.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.ORNObject;
using ORN.Core.Components;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <summary>Keeps the store's last prices for times when it can't be reached. All players and games of a channel share them.</summary>
public class SkuDetailStorage(string gameId, string channelName)
{
    private const string TAG = "SkuDetailStorage";

    /// <summary>
    /// The name is made from the channel alone; gameId serves only for the log. A write for one
    /// game therefore replaces the prices that another game on the same channel has stored.
    /// </summary>
    private readonly IFilePersistence skuPersistence = ComponentManager.PersistenceCmpt().CreateFilePersistence("items_sku_cache_v2", "channel_" + channelName);

    public void CacheSkuDetails(List<IAPClientSkuDetails>? skuDetailsList)
    {
        UniformLogger.Debug(TAG, "CacheSkuDetails start");
        // An empty list doesn't overwrite the file, so the last known prices outlive an answer
        // without any.
        if (skuDetailsList is not { Count: > 0 })
            return;
        UniformLogger.Debug(TAG, $"CacheSkuDetails count : {skuDetailsList.Count} of {gameId}");
        // Only trouble with turning the list into JSON is caught. Any other exception, such as one
        // of another type from Write, reaches the caller.
        try
        {
            var text = JsonConvert.SerializeObject(skuDetailsList, Formatting.Indented);
            UniformLogger.Debug(TAG, "CacheSkuDetails sku data : " + text);
            skuPersistence.Write(text);
        }
        catch (JsonException e)
        {
            UniformLogger.Debug(TAG, "CacheSkuDetails Exception : " + e.Message);
        }
    }

    /// <returns>null when there are none, or when one of them lacks something</returns>
    public List<IAPClientSkuDetails>? GetCacheSkuDetails()
    {
        UniformLogger.Debug(TAG, "GetCacheSkuDetails");
        if (skuPersistence.Read() is not { Length: > 0 } text)
            return null;
        UniformLogger.Debug(TAG, "GetCacheSkuDetails data");
        try
        {
            // ToList makes Read run here, inside the try. Without it the entries would be read
            // later, and a faulty one would throw at the caller.
            var kept = JsonText.ParseArray(text).Select(Read).ToList();
            UniformLogger.Debug(TAG, $"GetCacheSkuDetails : {kept.Count}");
            return kept.Count > 0 ? kept : null;
        }
        catch (Exception e)
        {
            // One unreadable entry among ten ends here and costs all ten, so the caller gets
            // either a full list or null.
            UniformLogger.Debug(TAG, "GetCacheSkuDetails Exception : " + e.Message);
            return null;
        }
    }

    /// <summary>
    /// The names must match those that CacheSkuDetails writes. A field added here makes older
    /// stored text unreadable as a whole, because its key is missing there, until prices are stored
    /// again.
    /// </summary>
    private static IAPClientSkuDetails Read(JToken kept)
    {
        var details = new IAPClientSkuDetails
        {
            sku = Text("sku"),
            priceValue = Value<double>("priceValue"),
            priceWithSymbol = Text("priceWithSymbol"),
            priceAmountMicros = Value<long>("priceAmountMicros"),
            originalPriceValue = Value<double>("originalPriceValue"),
            originalPriceWithSymbol = Text("originalPriceWithSymbol"),
            originalPriceAmountMicros = Value<long>("originalPriceAmountMicros"),
            priceCurrencyCode = Text("priceCurrencyCode"),
            title = Text("title"),
            description = Text("description"),
            introductoryPrice = Text("introductoryPrice"),
            introductoryPriceAmountMicros = Value<long>("introductoryPriceAmountMicros"),
            introductoryPriceCycles = Value<int>("introductoryPriceCycles"),
            introductoryPricePeriod = Text("introductoryPricePeriod"),
            android_field_json = Text("android_field_json"),
            ios_field_price_currency_symbol = Text("ios_field_price_currency_symbol"),
            offers = GetCacheOffers(kept["offers"]),
            isCache = true,
        };
        UniformLogger.Debug(TAG, $"GetCacheSkuDetails : {details}");
        return details;

        // A missing key throws and so discards the list, but a key with a JSON null is present:
        // Text turns it into empty text.
        T Value<T>(string name) => (kept[name] ?? throw new KeyNotFoundException(name)).ToObject<T>()!;
        string Text(string name) => Value<string?>(name) ?? "";
    }

    /// <summary>An offer that can't be read is left out.</summary>
    private static List<IAPClientOffer>? GetCacheOffers(JToken? kept)
    {
        // Missing, null, empty and anything other than a list all give null. If there are offers
        // but none can be read, the result is an empty list instead.
        if (kept is not JArray { Count: > 0 } offers)
            return null;
        var read = new List<IAPClientOffer>();
        foreach (var offer in offers)
        {
            try
            {
                // A JSON null among the offers gives no object and is skipped without a log line.
                if (offer.ToObject<IAPClientOffer>() is { } known)
                    read.Add(known);
            }
            catch (Exception e)
            {
                // Caught for each offer, so that the remaining ones and the price itself survive.
                UniformLogger.Debug(TAG, "GetCacheOffers Exception : " + e.Message);
            }
        }
        return read;
    }
}

/// <summary>Keeps the publisher's last list of items, as it came, for each game and channel.</summary>
public class GameItemsStorage(string gameId, string channelName)
{
    private const string TAG = "GameItemsStorage";

    /// <summary>
    /// Both ids are in the name, so game g1 on channel c gets gameId_g1_c and no other game's list
    /// replaces it.
    /// </summary>
    private readonly IFilePersistence itemsPersistence =
        ComponentManager.PersistenceCmpt().CreateFilePersistence("card_list_cache", $"gameId_{gameId}_{channelName}");

    /// <summary>
    /// Replaces the former text even when the new one is empty, unlike CacheSkuDetails.
    /// </summary>
    public void CacheItemsResponseData(string data)
    {
        UniformLogger.Debug(TAG, "CacheItemsResponseData");
        itemsPersistence.Write(data);
    }

    /// <returns>empty text when there is none</returns>
    public string GetItemsCacheData() => itemsPersistence.Read();
}
