using System;
using System.Collections.Generic;
using System.Globalization;
using System.Linq;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Extensions;
using ORN.Base.Foundation.Helper;
using ORN.Base.Foundation.ORNObject;
using ORN.Core.Components.Service.Refactor;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <param name="cache">Whether the service has failed. The items may be those of the last time, and then there is no error.</param>
public delegate void PaymentItemsDelegate(ORNError error, List<ORNGameItem>? inAppItems, List<ORNGameItem>? subsItems, bool cache);

/// <param name="responseString">The order as the wallet wants it: it is signed, and no log may show it.</param>
public delegate void PaymentAdvanceOrderDataDelegate(ORNError error, bool success, string? responseString);

/// <param name="orderNo">Empty after a failure, as are the others.</param>
public delegate void PaymentOrdersNoDelegate(ORNError error, string orderNo, string extraA, string extraB);

/// <summary>What is for sale, who may not buy, and orders for stores and wallets that want one before the player pays.</summary>
public class PaymentService
{
    private const string TAG = "PaymentService";
    private const int UserLimit = 10, QuotaLimit = 11, DeviceLimit = 20;

    public static int ConnectTimeoutByLoadItems(string channelName) => IsPatient(channelName) ? 15000 : 4000;

    public static int ReadTimeoutByLoadItems(string channelName) => IsPatient(channelName) ? 15000 : 6000;

    /// <summary>Asks which limits for purchases the player or his device has met.</summary>
    /// <param name="pcId">0, as are the next two: the service decides.</param>
    public void RequestLimitState(
        string userId, string channelName, int pcId, int isEnableAntiAddiction, float antiAddictionPCQ, ORNPaymentLimitStateDelegate? callback) =>
        PaymentRequest.Build("GET", "/pay/hub/get_user_limit", new()
            {
                ["user_id"] = userId,
                ["pc_id"] = pcId.ToString(CultureInfo.InvariantCulture),
                ["anti_addiction_enabled"] = isEnableAntiAddiction.ToString(CultureInfo.InvariantCulture),
                ["anti_addiction_pcq"] = antiAddictionPCQ.ToString(CultureInfo.InvariantCulture),
                ["pay_method"] = channelName,
            }, retries: 1)
            .SetConnectTimeOut(10000).WithDevice().WithCache().Build()
            .Request(response => new LinkResponseDataFormatListener<List<ORNPaymentLimitStateResult>>(response, BaseErrorCodeAdaptor.Of("1217")).Callback(
                (string? data) => [.. JsonText.ParseArray(data ?? "").Select(ReadLimit)],
                results => callback?.Invoke(ORNError.NoneError(), results),
                error => callback?.Invoke(error, null),
                null));

    /// <summary>Asks for all that is sold in a channel. When the service fails, what it said last time counts.</summary>
    public void LoadItems(string userId, string channelName, string gameId, PaymentItemsDelegate? callback)
    {
        var storage = new GameItemsStorage(gameId, channelName);
        PaymentRequest.Build("GET", "/pay/hub/get_card_list",
                new() { ["user_id"] = userId, ["game_id"] = gameId, ["pay_method"] = channelName }, retries: channelName is "wechat" or "alipay" ? 1 : 0)
            .SetConnectTimeOut(ConnectTimeoutByLoadItems(channelName) + ReadTimeoutByLoadItems(channelName)).WithDevice().WithCache().Build()
            .Request(response => new LinkResponseDataFormatListener<LoadItemsStruct>(response, BaseErrorCodeAdaptor.ShortOf("1201")).Callback(
                (ORNJObject data) => LoadItemsStruct.Read(data),
                items =>
                {
                    storage.CacheItemsResponseData(response.Result!);
                    callback?.Invoke(ORNError.NoneError(), items.InAppItems, items.SubsItems, false);
                },
                error =>
                {
                    if (ReadKept(storage) is { } items)
                        callback?.Invoke(ORNError.NoneError(), items.InAppItems, items.SubsItems, true);
                    else
                        callback?.Invoke(error, null, null, true);
                },
                null));
    }

    /// <param name="price">The service knows it.</param>
    public void GetWeChatOrder(string userId, string gameId, string itemId, string itemName, string price, string quantity, string? payload,
        PaymentAdvanceOrderDataDelegate? callback) =>
        PaymentRequest.Build("POST", "/pay/gateway/wechat/app/create",
                new() { ["user_id"] = userId, ["game_id"] = gameId, ["item_id"] = itemId, ["item_name"] = itemName, ["quantity"] = quantity },
                new() { ["payload"] = payload })
            .Build().Request(response => new LinkResponseDataFormatListener<string>(response, BaseErrorCodeAdaptor.Of("1214")).Callback(
                (ORNJObject data) => data.JObject!.ToSimpleString(),
                order => callback?.Invoke(ORNError.NoneError(), true, order),
                error => callback?.Invoke(error, false, null),
                null));

    /// <param name="subject">In <paramref name="orderInfo"/>, too, as is the price.</param>
    /// <param name="callback">Gets the signature as its first extra, in the form that an address wants, and then where the wallet reports to.</param>
    public void GetAlipayOrder(string userId, string gameId, string itemId, string subject, string price, string quantity, string orderInfo, string? payload,
        PaymentOrdersNoDelegate? callback) =>
        Order("/pay/gateway/alipay/app/create", "1215", 0,
            new() { ["user_id"] = userId, ["game_id"] = gameId, ["item_id"] = itemId, ["quantity"] = quantity },
            new() { ["orderInfo"] = orderInfo, ["payload"] = payload },
            data =>
            {
                Need(data, "orderInfo");
                return (Need(data, "orderNo"), URLEncodeHelper.EscapeURL(Need(data, "sign"), true, System.Text.Encoding.UTF8) ?? "", Need(data, "notifyUrl"));
            }, callback);

    public void GetSamsungOrdersSerialNumber(string userId, string gameId, string itemId, string? payload, PaymentOrdersNoDelegate? callback) =>
        Order("/pay/gateway/samsung/app/create", "1216", 1,
            new() { ["game_id"] = gameId, ["user_id"] = userId, ["item_id"] = itemId }, new() { ["payload"] = payload },
            data => (Need(data, "sn"), "", ""), callback);

    public void GetRuStoreOrdersSerialNumber(string userId, string gameId, string itemId, string? payload, PaymentOrdersNoDelegate? callback) =>
        Order("/pay/gateway/rustore/app/create", "1220", 1,
            new() { ["game_id"] = gameId, ["user_id"] = userId, ["product_id"] = itemId }, new() { ["payload"] = payload },
            data => (Need(data, "order_id"), "", ""), callback);

    private static bool IsPatient(string channelName) => channelName is not ("android" or "amazonmobile");

    private static void Order(string path, string errors, int retries, Dictionary<string, string?> query, Dictionary<string, string?> body,
        Func<ORNJObject, (string OrderNo, string ExtraA, string ExtraB)> read, PaymentOrdersNoDelegate? callback) =>
        PaymentRequest.Build("POST", path, query, body, retries).Build().Request(response =>
            new LinkResponseDataFormatListener<(string OrderNo, string ExtraA, string ExtraB)>(response, BaseErrorCodeAdaptor.Of(errors)).Callback(
                (ORNJObject data) => read(data),
                order =>
                {
                    UniformLogger.Debug(TAG, "返回订单号:" + order.OrderNo);
                    callback?.Invoke(ORNError.NoneError(), order.OrderNo, order.ExtraA, order.ExtraB);
                },
                error => callback?.Invoke(error, "", "", ""),
                null));

    private static string Need(ORNJObject data, string name) =>
        data.GetValue<string>(name, null) ?? throw new FormatException($"The order has no {name}");

    private static ORNPaymentLimitStateResult ReadLimit(JToken entry)
    {
        var result = new ORNPaymentLimitStateResult();
        result.SetLimitation(Value<int>("type") switch
        {
            UserLimit => ORNPaymentPurchaseLimitation.User,
            QuotaLimit => ORNPaymentPurchaseLimitation.RunOutOfQuota,
            DeviceLimit => ORNPaymentPurchaseLimitation.Device,
            _ => ORNPaymentPurchaseLimitation.None,
        });
        result.SetLimit(Value<bool>("limit"));
        result.SetMessage(Value<string>("message"));
        return result;

        T Value<T>(string name) => (entry[name] ?? throw new FormatException($"The limit has no {name}")).ToObject<T>()!;
    }

    private static LoadItemsStruct? ReadKept(GameItemsStorage storage)
    {
        try
        {
            if (storage.GetItemsCacheData() is { Length: > 0 } kept)
                return LoadItemsStruct.Read(ORNGeneralResponse.Generator(kept).ParseDataToJObject());
        }
        catch (Exception e)
        {
            UniformLogger.Warn(TAG, "The kept items can't be read", e);
        }
        UniformLogger.Info(TAG, "no cache data");
        return null;
    }

    /// <summary>What is sold.</summary>
    public sealed record LoadItemsStruct(List<ORNGameItem> InAppItems, List<ORNGameItem> SubsItems)
    {
        /// <exception cref="Exception">One of the lists is missing or can't be read.</exception>
        internal static LoadItemsStruct Read(ORNJObject data)
        {
            var items = new LoadItemsStruct(List("card_list"), List("sub_card_list"));
            UniformLogger.Debug(TAG, $"--- inAppItems Count : {items.InAppItems.Count} ");
            UniformLogger.Debug(TAG, $"--- subsItems Count : {items.SubsItems.Count} ");
            return items;

            List<ORNGameItem> List(string name) => ORNGameItem.CreateList(data[name].ToString()) ?? throw new FormatException($"{name} is missing");
        }
    }
}
