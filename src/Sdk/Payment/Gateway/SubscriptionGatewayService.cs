/*
 * Sends subscription requests to the gateway and hands the outcome to a listener or callback. The
 * base class holds the requests and the reading of their answers; the two store classes supply
 * their path segment and arrange the proof for Notify in their own way. CheckSubscription reads an
 * accepted answer through the virtual ReadCheck, and a refused one through ReadRefusedCheck, which
 * may still find something to tell. Refusals of a notification also carry a RequestRetryProfile,
 * but no request is repeated here: that is left to the listener.
 */
using System;
using System.Collections.Generic;
using ORN.Base.Foundation.ORNObject;
using ORN.Core.Components.Service.Refactor;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <summary>Brings the proof of a subscription to the publisher's gateway, and asks it what the player has subscribed to.</summary>
public abstract class SubscriptionGatewayService
{
    /// <summary>
    /// Becomes part of the path, as in /pay/gateway/apple/sub/notify. IsSubscriptionAvailable
    /// doesn't use it, as its path is the same for each store.
    /// </summary>
    private readonly string store;

    /// <summary>
    /// Being private protected, it keeps classes outside this assembly from deriving.
    /// </summary>
    private protected SubscriptionGatewayService(string store) => this.store = store;

    /// <summary>The gateway checks the purchase with the store and lets the subscription begin.</summary>
    public abstract void NotifySubscription(SubscriptionSubmitParam param, SubscriptionNotifiedListener listener);

    /// <summary>Asks whether the player has this subscription already: then he can't buy it.</summary>
    public void IsSubscriptionAvailable(SubscriptionAvailableParam param, SubscriptionAvailableListener listener) =>
        PaymentRequest.Build("POST", "/pay/gateway/trade/app/is_subscription_available",
                new() { ["user_id"] = param.userId, ["game_id"] = param.gameId, ["item_id"] = param.productId })
            .WithDevice().Build().Request(response => new LinkResponseDataFormatListener<bool>(response, BaseErrorCodeAdaptor.ShortOf("1206")).Callback(
                (ORNJObject data) => data.IsNull("is_available") ? throw new FormatException("is_available is missing") : data.GetValue("is_available", false),
                isSubscribed => listener.OnResult(ORNError.NoneError(), isSubscribed, null),
                error => listener.OnResult(error, false, RequestRetryProfile.InstanceFormJobject(response.Result)),
                null));

    /// <summary>Has a receipt read: what subscription it proves, and whether the player may change from that to another.</summary>
    /// <param name="itemID">What he wants to subscribe to.</param>
    public void CheckSubscription(string userid, string gameID, string itemID, string? receiptData, string? payload, CheckSubscriptionResultDelegate? callback) =>
        PaymentRequest.Build("POST", $"/pay/gateway/{store}/sub/check_subscription",
                new() { ["user_id"] = userid, ["game_id"] = gameID, ["product_id"] = itemID, ["payload"] = payload }, new() { ["receipt_data"] = receiptData })
            .WithDevice().Build().Request(response => new LinkResponseDataFormatListener<CheckSubscriptionResult>(response, BaseErrorCodeAdaptor.ShortOf("1212")).Callback(
                ReadCheck,
                result => callback?.Invoke(ORNError.NoneError(), result),
                error => callback?.Invoke(error, null),
                (error, _, _, data) => callback?.Invoke(error, ReadRefusedCheck(data))));

    /// <summary>
    /// The result of an accepted answer gets no State, and relies on Success being 0, the enum's
    /// default. The other two handlers must set Fail themselves, or IsSuccess would be true beside
    /// an error. Only the last one passes a retry profile, read from the whole answer:
    /// error.retryable true and error.retry_interval 30 give IsRetryable true and RetryInterval 30.
    /// </summary>
    private protected void Notify(Dictionary<string, string?> query, Dictionary<string, string?> body, SubscriptionNotifiedListener listener) =>
        PaymentRequest.Build("POST", $"/pay/gateway/{store}/sub/notify", query, body)
            .WithDevice().Build().Request(response => new LinkResponseDataFormatListener<NotifySubscriptionResult>(response, BaseErrorCodeAdaptor.ShortOf("1205")).Callback(
                (ORNJObject data) => new NotifySubscriptionResult { UserId = data.GetValue<string>("user_id", null) },
                result => listener.OnResult(ORNError.NoneError(), result, null),
                error => listener.OnResult(error, new() { State = NotifySubscriptionResultState.Fail }, null),
                (error, _, _, _) => listener.OnResult(
                    error, new() { State = NotifySubscriptionResultState.Fail }, RequestRetryProfile.InstanceFormJobject(response.Result))));

    /// <summary>
    /// Missing fields become false, empty text or 0 and don't fail the check. The promotion token
    /// alone stays null, so that a store class can decide what its absence means. Note that
    /// promotionID is filled from promotion_tag.
    /// </summary>
    private protected virtual CheckSubscriptionResult ReadCheck(ORNJObject data) => new()
    {
        changeable = data.GetValue("changeable", false),
        promotionID = data.GetValue("promotion_tag", ""),
        promotionToken = data.GetValue<string>("promotion_token", null),
        linkedProductID = data.GetValue("linked_product_id", ""),
        expiresAt = data.GetValue("expires_at", 0L),
        paymentPayload = ReadPayload(data),
    };

    /// <summary>
    /// Fills only the end and the payload; changeable stays false and the product and promotion
    /// fields stay null, so callers must look at the error before they use the result.
    /// </summary>
    private static CheckSubscriptionResult? ReadRefusedCheck(string? data)
    {
        // An empty list is how an answer without data can look. It has no fields to read, so it
        // counts as nothing known, and the callback gets a null result with the error.
        if (data is null or "" or "[]")
            return null;
        // Data such as {"expires_at":1700000000} gives a result with that end and a null payload.
        var known = ORNJObjectSafe.Parse(data);
        return new() { expiresAt = known.GetValue("expires_at", 0L), paymentPayload = ReadPayload(known) };
    }

    /// <summary>
    /// Missing and empty payloads both give null, so ToObject is never handed empty text.
    /// </summary>
    private static ORNPaymentPayload? ReadPayload(ORNJObject data) =>
        data.GetValue("payload", "") is { Length: > 0 } payload ? ORNPaymentPayload.ToObject(payload) : null;
}

/// <summary>For the stores of Android phones.</summary>
public sealed class AndroidSubscriptionGatewayService() : SubscriptionGatewayService("android")
{
    /// <summary>
    /// The signature goes into the query and the signed data into the form. Unlike the Apple class,
    /// this one doesn't pass on lackPayload.
    /// </summary>
    public override void NotifySubscription(SubscriptionSubmitParam param, SubscriptionNotifiedListener listener) => Notify(
        new()
        {
            ["user_id"] = param.userId,
            ["game_id"] = param.gameId,
            ["signature"] = param.purchaseDataSignature,
            ["transaction_id"] = param.orderId,
        },
        new() { ["signed_data"] = param.purchaseData, ["payload"] = param.payload },
        listener);

    /// <summary>
    /// Runs for accepted answers only, so the token of a refused check stays null here too.
    /// </summary>
    private protected override CheckSubscriptionResult ReadCheck(ORNJObject data)
    {
        // The base has to read first, as the next step only fills what it left null.
        var result = base.ReadCheck(data);
        // Callers on Android get empty text for a missing token, where those on Apple get null.
        result.promotionToken ??= "";
        UniformLogger.Debug("CheckSubscriptionResult", $"result:{result}");
        return result;
    }
}

/// <summary>For Apple's store.</summary>
public sealed class IOSSubscriptionGatewayService() : SubscriptionGatewayService("apple")
{
    /// <summary>
    /// The signature isn't sent: purchaseData goes out as the receipt, and the order id names the
    /// transaction.
    /// </summary>
    public override void NotifySubscription(SubscriptionSubmitParam param, SubscriptionNotifiedListener listener)
    {
        Dictionary<string, string?> body = new() { ["receipt_data"] = param.purchaseData, ["payload"] = param.payload };
        // The key is left out when a payload isn't lacking, as in SubmitForApple.
        if (param.lackPayload)
            body["lack_of_payload"] = "1";
        Notify(new() { ["user_id"] = param.userId, ["game_id"] = param.gameId, ["transaction_id"] = param.orderId }, body, listener);
    }
}
