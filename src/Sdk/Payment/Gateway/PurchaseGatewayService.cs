/*
 * Posts a store purchase to the gateway and turns the answer into an error and a delivery state
 * for the caller's callback. SubmitForGooglePlay lets the payment type pick the path, query and
 * form, through GetPaymentSubmitApi and a SubmitParams record, while SubmitForApple builds one
 * fixed request. In both, an accepted answer becomes RequestAck, and certain refusal codes are
 * turned back into success with a state of their own. Nothing is kept between calls, and with a
 * null callback the result is simply not reported.
 */
using System.Collections.Generic;
using ORN.Core.Components.Service.Refactor;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <param name="error">none when the gateway has the purchase, whether or not the goods are there yet</param>
/// <param name="purchase">The one that was handed in.</param>
public delegate void GooglePlaySubmitFinishedDelegate(ORNError error, ORNPaymentDeliveryState state, ORNIAPPurchase purchase);

/// <inheritdoc cref="GooglePlaySubmitFinishedDelegate"/>
public delegate void AppleSubmitFinishedDelegate(ORNError error, ORNPaymentDeliveryState state, ORNIAPPurchase purchase);

/// <summary>
/// Brings the proof of a purchase to the publisher's gateway, which checks it with the store and delivers the goods. It may be brought any
/// number of times.
/// </summary>
public class PurchaseGatewayService
{
    private const string TAG = "PurchaseGatewayService";
    /// <summary>
    /// Answer codes that don't count as errors. The first two are compared only in
    /// SubmitForGooglePlay and the last only in SubmitForApple, so a 1 in answer to an Apple
    /// purchase is still passed on as an error.
    /// </summary>
    private const int IsProcessing = 1, IsDelivered = 2, IsProcessingForApple = -98;

    /// <summary>For the stores of Android phones, each of which proves a purchase in its own way.</summary>
    /// <param name="payload">What the game has given the purchase on its way.</param>
    public void SubmitForGooglePlay(ORNPaymentType type, ORNIAPPurchase purchase, string gameId, string userId, string serverId, string chaId, string? payload,
        GooglePlaySubmitFinishedDelegate? callback)
    {
        // One record supplies both the query and the form, so the two can't disagree about the
        // purchase or the player.
        var parameters = new SubmitParams(type, gameId, userId, serverId, chaId, payload, purchase);
        UniformLogger.Debug(TAG, $"user_id:{userId} orderId:{purchase.orderId} sku:{purchase.sku} server_id:{serverId} cha_id:{chaId}");
        // Path, query and form are each chosen in a switch of their own, so a new store has to be
        // considered in all three. A type that none of them names goes to the android path with an
        // empty query and an empty form. The reader returns true whatever the text says, because
        // an accepted answer alone is enough for RequestAck.
        PaymentRequest.Build("POST", GetPaymentSubmitApi(type, gameId), parameters.Queries(), parameters.Get(), type == ORNPaymentType.Samsung ? 1 : 0)
            .WithDevice().Build().Request(response => new LinkResponseDataFormatListener<bool>(response, BaseErrorCodeAdaptor.Of("1218")).Callback(
                (string? _) => true,
                _ => callback?.Invoke(ORNError.NoneError(), ORNPaymentDeliveryState.RequestAck, purchase),
                error => callback?.Invoke(error, ORNPaymentDeliveryState.None, purchase),
                (error, _, code, _) =>
                {
                    // Codes 1 and 2 pass through here as well, so this line in the log doesn't
                    // prove that the purchase failed.
                    UniformLogger.Error(TAG, $"SubmitForGooglePlay response code:{code}");
                    (error, var state) = code switch
                    {
                        IsProcessing => (ORNError.NoneError(), ORNPaymentDeliveryState.Processing),
                        IsDelivered => (ORNError.NoneError(), ORNPaymentDeliveryState.Delivered),
                        _ => (error, ORNPaymentDeliveryState.None),
                    };
                    // The switch may have replaced the error by now: code 2 arrives as no error
                    // with Delivered, while a code such as 7 keeps its own error and comes with
                    // None.
                    callback?.Invoke(error, state, purchase);
                }));
    }

    /// <param name="lackPayload">The purchase came without what the game had given it on its way.</param>
    public void SubmitForApple(ORNIAPPurchase purchase, string gameId, string userId, string serverId, string chaId, string? payload, bool lackPayload,
        AppleSubmitFinishedDelegate? callback)
    {
        // The flag for a lacking payload is added only when it applies; otherwise its key is
        // absent from the form, not sent as "0".
        Dictionary<string, string?> body = new() { ["receipt_data"] = purchase.originalJson, ["payload"] = payload };
        if (lackPayload)
            body["lack_of_payload"] = "1";
        // The order id travels in the query as transaction_id, apart from the receipt in the form.
        PaymentRequest.Build("POST", "/pay/gateway/apple/app/notify",
                new() { ["user_id"] = userId, ["game_id"] = gameId, ["transaction_id"] = purchase.orderId }, body)
            .WithDevice().Build().Request(response => new LinkResponseDataFormatListener<AppleGatewayService>(response, BaseErrorCodeAdaptor.Of("1219")).Callback(
                AppleGatewayService.Read,
                _ => callback?.Invoke(ORNError.NoneError(), ORNPaymentDeliveryState.RequestAck, purchase),
                error => callback?.Invoke(error, ORNPaymentDeliveryState.None, purchase),
                (error, _, code, _) =>
                {
                    // Logged before the code is judged, so the error shown here may be one that
                    // the callback never gets.
                    UniformLogger.Debug(TAG, $"SubmitForApple response code:{code} error:{error.GetCode()}");
                    // Only this one code is turned into success. Unlike the Android path there is
                    // no Delivered here: the callback gets RequestAck, Processing or None.
                    if (code == IsProcessingForApple)
                        callback?.Invoke(ORNError.NoneError(), ORNPaymentDeliveryState.Processing, purchase);
                    else
                        callback?.Invoke(error, ORNPaymentDeliveryState.None, purchase);
                }));
    }

    /// <summary>
    /// Bazaar's path carries the game id itself, because BazaarParams doesn't hold it. GooglePlay
    /// and Huawei share the last path and are told apart by payment_type in the query.
    /// </summary>
    public static string GetPaymentSubmitApi(ORNPaymentType type, string gameId) => type switch
    {
        ORNPaymentType.Bazaar => "/cafebazaar/callback.php?gameid=" + gameId,
        ORNPaymentType.Samsung => "/pay/gateway/samsung/app/notify",
        ORNPaymentType.Xiaomi => "/pay/gateway/xiaomi/app/notify",
        ORNPaymentType.RuStore => "/pay/gateway/rustore/app/notify",
        _ => "/pay/gateway/android/app/notify",
    };

    /// <summary>How a store's purchase is proved.</summary>
    public sealed record SubmitParams(
        ORNPaymentType type, string gameId, string userId, string serverId, string chaId, string? payload, ORNIAPPurchase purchase)
    {
        /// <summary>
        /// Types without a name of their own become google_play, so a new store that needs another
        /// value must be given its own case.
        /// </summary>
        public static string PaymentTypeToValue(ORNPaymentType type) => type switch
        {
            ORNPaymentType.Huawei => "huawei",
            ORNPaymentType.Bazaar => "bazaar",
            _ => "google_play",
        };

        /// <summary>For the address.</summary>
        public Dictionary<string, string?> Queries() => type switch
        {
            ORNPaymentType.GooglePlay or ORNPaymentType.Huawei => new() { ["user_id"] = userId, ["game_id"] = gameId, ["payment_type"] = PaymentTypeToValue(type) },
            ORNPaymentType.Bazaar => BazaarParams(),
            ORNPaymentType.Samsung => new() { ["protocol_version"] = "5.0", ["purchase_id"] = purchase.purchaseId },
            ORNPaymentType.RuStore => new() { ["game_id"] = gameId, ["purchase_token"] = purchase.token },
            _ => [],
        };

        /// <summary>For the form.</summary>
        public Dictionary<string, string?> Get() => type switch
        {
            ORNPaymentType.GooglePlay or ORNPaymentType.Huawei => new()
            {
                ["signed_data"] = purchase.originalJson,
                ["signature"] = purchase.signature,
                ["payload"] = payload,
            },
            ORNPaymentType.Bazaar => BazaarParams(),
            // A form leaves out what is null.
            ORNPaymentType.Samsung => new() { ["user_id"] = userId, ["game_id"] = gameId, ["payload"] = payload },
            ORNPaymentType.Xiaomi => new()
            {
                ["game_id"] = gameId,
                ["purchase_token"] = purchase.purchaseToken,
                ["package_name"] = purchase.packageName,
                ["product_id"] = purchase.sku,
            },
            _ => [],
        };

        /// <summary>
        /// Serves as query and as form for Bazaar, so a change here alters both. It is the only
        /// place where the server and character ids go into a request; for the other stores they
        /// are only logged.
        /// </summary>
        private Dictionary<string, string?> BazaarParams() => new()
        {
            ["signed_data"] = purchase.originalJson,
            ["signature"] = purchase.signature,
            ["server_id"] = serverId,
            ["cha_id"] = chaId,
            ["user_id"] = userId,
            ["payload"] = payload,
        };
    }
}
