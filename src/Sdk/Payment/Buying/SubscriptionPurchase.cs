/*
 * Entrance for buying a subscription and for asking whether a player has one. The constructor
 * picks one subscriber by payment type, and both public methods hand their work to it. SubscribeTo
 * packs its arguments into a SubscriptionRequest, which travels through the subscriber's callbacks
 * in place of fields, and the outcome comes back through the delegates declared here.
 */
using System.Collections.Generic;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <summary>Lets the player subscribe in his store.</summary>
public class SubscriptionPurchase(ORNConfiguration configuration, ORNPaymentType paymentType, IAPPlatformClient platformClient)
{
    /// <summary>
    /// IOS gets its own subscriber; any other payment type is handled as a store with Google Play's
    /// kind of offers.
    /// </summary>
    private readonly BaseSubscriber subscriber = paymentType == ORNPaymentType.IOS
        ? new SubscriberIOS(configuration, platformClient)
        : new SubscriberGooglePlay(configuration, platformClient, paymentType);

    public delegate void OnSubscribed();

    public delegate void OnUnsubscribed();

    /// <summary>
    /// Stands for a question that couldn't be answered, which is not the same as "not subscribed".
    /// </summary>
    public delegate void OnIsSubscriptionAvailableFailed(ORNError error);

    public delegate void OnPurchasedDelegate(ORNError error, List<ORNIAPPurchase>? purchases);

    /// <summary>
    /// The purchase is null when buying fails before the store has made one, as when the receipt is
    /// missing or the old purchase isn't found.
    /// </summary>
    public delegate void OnPurchaseFailedDelegate(ORNError error, ORNIAPPurchase? purchase);

    /// <summary>
    /// Gets the item and the payload as well as the error, so that the receiver has what it needs
    /// to offer another way of paying.
    /// </summary>
    public delegate void OnORNSubscriptionShouldMakeRecurringPaymentsInsteadDelegate(
        ORNError error, ORNGameItem gameItem, ORNSubscriptionPayload subscriptionPayload);

    public delegate void OnORNAlreadySubscribedDelegate(ORNError error, ORNGameItem gameItem, ORNSubscriptionPayload subscriptionPayload);

    /// <summary>Asks the gateway; calls one of the three.</summary>
    public void IsSubscribed(string userId, string gameId, string associatedProductID, OnSubscribed onSubscribed, OnUnsubscribed onUnsubscribed,
        OnIsSubscriptionAvailableFailed failed) => subscriber.IsSubscriptionAvailable(
            new() { userId = userId, gameId = gameId, productId = associatedProductID }, onSubscribed, onUnsubscribed, failed);

    /// <summary>Calls one of the four.</summary>
    /// <param name="developPayload">The store hands it back with the purchase.</param>
    /// <param name="payload">For the gateway.</param>
    public void SubscribeTo(string userId, ORNGameItem item, string developPayload, string payload, PurchaseContext purchaseContext, OnPurchasedDelegate purchased,
        OnORNAlreadySubscribedDelegate alreadySubscribed, OnORNSubscriptionShouldMakeRecurringPaymentsInsteadDelegate recurringInstead,
        OnPurchaseFailedDelegate failed)
    {
        UniformLogger.Info("SubscriptionPurchase", "subscribeTo start");
        // A new record for each call keeps the callbacks and the context of two purchases apart,
        // although they share one subscriber.
        subscriber.SubscribeTo(new SubscriptionRequest(
            userId, item, developPayload, payload, purchaseContext, purchased, alreadySubscribed, recurringInstead, failed));
    }
}

/// <summary>One subscription that a player is buying. All steps carry it, so that two at once don't mix.</summary>
public sealed record SubscriptionRequest(string UserId, ORNGameItem Item, string DevelopPayload, string Payload, PurchaseContext Context,
    SubscriptionPurchase.OnPurchasedDelegate Purchased, SubscriptionPurchase.OnORNAlreadySubscribedDelegate AlreadySubscribed,
    SubscriptionPurchase.OnORNSubscriptionShouldMakeRecurringPaymentsInsteadDelegate RecurringInstead,
    SubscriptionPurchase.OnPurchaseFailedDelegate Failed)
{
    /// <summary>
    /// Null when the context carries no flow; callers use "?." and the purchase then runs without
    /// stage reports.
    /// </summary>
    internal ORNPaymentFlowStages? Flow => Context.IAPFlow;
}
