/*
 * Carries a subscription from the check at the gateway to the store's purchase dialog, and reports
 * the steps on the way. SubscribeTo opens the CheckAvailable step and calls GetReceipt, which a
 * subclass supplies. The other inherited methods are for that subclass: CheckSubscription asks the
 * gateway, Refuse ends the request with the fitting callback, and SubscribeToInternal pays. The
 * state of a purchase travels in the SubscriptionRequest, whose Flow may be null when nothing is
 * to be reported.
 */
using System.Linq;
using ORN.Core.Components;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <summary>
/// Before the store opens for a subscription, the gateway checks what the player has already: he may go on, change from another one, or hear
/// why he can't.
/// </summary>
public abstract class BaseSubscriber(
    ORNConfiguration configuration, IAPPlatformClient platformClient, ORNPaymentType paymentType, SubscriptionGatewayService subscriptionGatewayServiceWrapper)
{
    /// <summary>
    /// Used both in the reports and as the error for the player when no offer token was found.
    /// </summary>
    private protected const string NoOffer = "120325";

    private const string TAG = "BaseSubscriber";
    /// <summary>
    /// Kept apart from buyRepeatedly because it leads to another callback, though both count as
    /// proper answers of the gateway.
    /// </summary>
    private const string IsSubscribed = "120416";

    /// <summary>The gateway advises to buy the same month by month.</summary>
    private static readonly string[] buyRepeatedly = ["120414", "120415", "120417", "120418", "120431", "120432", "120433", "120434", "120435"];

    private protected ORNConfiguration Configuration => configuration;
    private protected IAPPlatformClient PlatformClient => platformClient;

    /// <summary>
    /// A separate question that reports no steps. At most one of the three callbacks is invoked,
    /// and the error is looked at first, since isSubscribed means nothing to the caller after a
    /// failure. A callback that is null is skipped.
    /// </summary>
    public void IsSubscriptionAvailable(SubscriptionAvailableParam param, SubscriptionPurchase.OnSubscribed? onSubscribed,
        SubscriptionPurchase.OnUnsubscribed? onUnsubscribed, SubscriptionPurchase.OnIsSubscriptionAvailableFailed? failed) =>
        subscriptionGatewayServiceWrapper.IsSubscriptionAvailable(param, new ORNSubscriptionAvailableListenerProxy((error, isSubscribed) =>
        {
            if (error.IsOccurred())
                failed?.Invoke(error);
            else if (isSubscribed)
                onSubscribed?.Invoke();
            else
                onUnsubscribed?.Invoke();
        }));

    public void SubscribeTo(SubscriptionRequest request)
    {
        // Reported before the receipt is looked for, so the time and the failures of that search
        // fall within the step.
        request.Flow?.OnStageIn(ORNPaymentFlowStage.CheckAvailable, true, new ORNCheckAvailableInContext());
        GetReceipt(request);
    }

    /// <summary>Finds what proves the player's subscriptions, and has it checked.</summary>
    private protected abstract void GetReceipt(SubscriptionRequest request);

    /// <summary>
    /// The gateway gets request.Payload, while the store gets request.DevelopPayload in
    /// SubscribeToInternal; the two aren't interchangeable.
    /// </summary>
    private protected void CheckSubscription(SubscriptionRequest request, string receipt, CheckSubscriptionResultDelegate checkedDelegate) =>
        subscriptionGatewayServiceWrapper.CheckSubscription(request.UserId, configuration.GameId, request.Item.ID, receipt, request.Payload, checkedDelegate);

    /// <summary>What the player hears when he can't subscribe.</summary>
    private protected void Refuse(SubscriptionRequest request, ORNError error, CheckSubscriptionResult? result)
    {
        UniformLogger.Info(TAG, "check fail " + error.GetReadableUniqueCode());
        // The result may be missing, as after a failed call; then the expiry is 0 and the payment
        // payload null.
        var known = new ORNSubscriptionPayload { expiredAt = result?.expiresAt ?? 0, associatedPaymentPayload = result?.paymentPayload };
        var code = error.GetBaseErrorCode();
        var isSubscribed = code == IsSubscribed;
        // Separates an answer of the gateway from a failure of the check. With 120416 the step
        // succeeds with Available "true" and AlreadySubscribed follows; with 120414 it succeeds
        // with "false" and RecurringInstead follows. With another code, or an error that hasn't
        // occurred, the step fails with StoreFailed and Failed follows.
        var isAnswer = error.IsOccurred() && (isSubscribed || buyRepeatedly.Contains(code));
        request.Flow?.OnStageOut(ORNPaymentFlowStage.CheckAvailable, isAnswer, new ORNCheckAvailableOutContext
        {
            Available = !isAnswer ? "" : isSubscribed ? "true" : "false",
            SDKErrorCode = isAnswer ? "" : StoreReports.StoreFailed,
            UnderlyingErrorCode = error.GetReadableUniqueCode(),
        });
        // The purchase ends as failed even when the check itself succeeded, because nothing was
        // bought. The reports go out before the callbacks below, which hand control to the caller.
        request.Flow?.OnEnd(false, new ORNEndContext { SDKErrorCode = error.GetCode(), UnderlyingErrorCode = code });
        // This must be asked first: isSubscribed looks at the code alone and can be true although
        // no error has occurred.
        if (!isAnswer)
            request.Failed(StoreReports.CausedBy(StoreReports.StoreFailed, error), null);
        else if (isSubscribed)
            request.AlreadySubscribed(error, request.Item, known);
        else
            request.RecurringInstead(error, request.Item, known);
    }

    /// <summary>
    /// The offers go in as one text: an offer with the token t and the tags a and b becomes
    /// (t:a|b|) and a line break.
    /// </summary>
    private protected void LogChoice(SubscriptionRequest request, CheckSubscriptionResult result, OfferTokenResult offer, string? linkedProduct, bool isChange) =>
        ComponentManager.EventCmpt().LogPaySubscriptionEvent(paymentType.ToString(), request.Item.ID, result.promotionID, offer.OfferToken, GetOffers(request.Item),
            linkedProduct, isChange, offer.IsNormal);

    /// <param name="orderToken">Of a promotion; empty without one.</param>
    /// <param name="oldSkuPurchaseToken">Of the subscription that ends; empty for none.</param>
    private protected void SubscribeToInternal(SubscriptionRequest request, string? offerToken, string? orderToken, string? oldSkuPurchaseToken)
    {
        // Asked before anything else, so a request that was given up during the check neither
        // opens the store nor reports a Pay step, and no callback is invoked from here.
        if (request.Context.IsGivenUp)
            return;
        // Without a token the store isn't opened. Pay is still reported as begun and ended, both
        // as failed, so that the statistics show where the purchase stopped.
        var hasOffer = !string.IsNullOrEmpty(offerToken);
        request.Flow?.OnStageIn(ORNPaymentFlowStage.Pay, hasOffer,
            new ORNPayInContext { Quantity = "1", AccountId = request.UserId, GameId = configuration.GameId, DevelopPayload = request.DevelopPayload });
        if (!hasOffer)
        {
            request.Flow?.OnStageOut(ORNPaymentFlowStage.Pay, false, new ORNPayOutContext { SDKErrorCode = NoOffer });
            request.Flow?.OnEnd(false, new ORNEndContext { SDKErrorCode = NoOffer });
            UniformLogger.Warn(TAG, "SubscribeToInternal fail for not find  offerToken");
            request.Failed(ORNError.Error(NoOffer), null);
            return;
        }
        UniformLogger.Info(TAG, "SubscribeToInternal start");
        // The quantity is fixed at 1, matching what the Pay step has reported. The proration mode
        // is read at this moment from the shared configuration and is passed on even when no older
        // subscription is replaced.
        platformClient.PurchaseFlow(request.Item.ID, 1, ORNIAPPurchase.Subscription, offerToken, orderToken, oldSkuPurchaseToken,
            PaymentConfiguration.SharedInstance().ReplaceProrationMode, request.UserId, configuration.GameId, request.DevelopPayload, "", (error, purchases) =>
            {
                // The flow gets the result before the request does, so the reporting is done
                // before the code behind Purchased takes over.
                request.Flow.OnPaid(error, purchases);
                request.Purchased(error, purchases);
            });
    }

    /// <summary>For reports: a line for each of the store's offers, with its tags.</summary>
    private protected static string GetOffers(ORNGameItem item) => string.Concat((item.GetPurchase().GetOffers() ?? []).Select(offer =>
        $"({offer.GetOfferToken()}:{string.Concat((offer.GetOfferTags() ?? []).Select(tag => tag + "|"))})\n"));

    /// <summary>
    /// Lets a lambda serve where the gateway service wants a listener object.
    /// </summary>
    private sealed class ORNSubscriptionAvailableListenerProxy(System.Action<ORNError, bool> subscriptionAvailableDelegate) : SubscriptionAvailableListener
    {
        /// <summary>
        /// The retry profile ends here: the callbacks of IsSubscriptionAvailable have no place for
        /// it.
        /// </summary>
        public void OnResult(ORNError error, bool isSubscribed, RequestRetryProfile? requestRetryProfile) => subscriptionAvailableDelegate(error, isSubscribed);
    }

    /// <param name="OfferToken">Names one of the store's offers for an item.</param>
    /// <param name="IsNormal">It is the one without a promotion.</param>
    private protected readonly record struct OfferTokenResult(string? OfferToken, bool IsNormal);
}
