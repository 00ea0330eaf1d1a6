/*
 * Takes one purchase at a time through acknowledging, a query of the store, the gateway and, where
 * needed, consuming. Execute finds out whose purchase it is and builds a Delivery, which the later
 * steps pass on through their callbacks. Notify then splits the path: pending purchases stop
 * there, in-app items are committed and consumed, and subscriptions are committed but consumed
 * only on IOS. Store calls are guarded by ExpectAnswer against silence and second answers, and
 * gateway callbacks by isDestroyed. The listener hears the outcome, while the context's flow, if
 * there is one, gets the stage reports.
 */
using System;
using System.Globalization;
using ORN.Core.Components;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <summary>
/// Carries purchases from the store, where they are paid, to the publisher's gateway, which delivers them, and then has the store use them up.
/// Each step can be done again: a purchase that was stopped at any of them is simply carried anew. Main thread only.
/// </summary>
public class IAPPurchaseProcessTask(ORNConfiguration configuration, ORNPaymentType paymentType, ORNIAPTransactionHandleType handleType, IAPPlatformClient platformClient)
{
    private const string TAG = "IAPPurchaseProcessTask";
    /// <summary>
    /// The listener gets these codes with the failures. InAppNotCommitted goes to the listener
    /// only; the flow is given NotCommitted for both kinds of item.
    /// </summary>
    private const string CannotStart = "120360", NotAcknowledged = "120361", NotCommitted = "120362", InAppNotCommitted = "120363";
    /// <summary>
    /// The character id by which HasReceiver knows that nobody is playing yet.
    /// </summary>
    private const string NoCharacter = "0";
    /// <summary>
    /// Gateway codes that come as errors but still count as booked, so OnSubscriptionNotified
    /// doesn't report a failure for them.
    /// </summary>
    private const string BookedBefore = "120413", BookedElsewhere = "120419", Renewed = "120412";

    /// <summary>For the store's answers, in seconds. The gateway's have their own limit.</summary>
    private const int Patience = 60;

    private readonly InAppItemNotifyService inAppItemNotifyService = new(paymentType);
    private readonly SubscriptionGatewayService subscriptionGatewayService =
        paymentType == ORNPaymentType.IOS ? new IOSSubscriptionGatewayService() : new AndroidSubscriptionGatewayService();
    /// <summary>
    /// Keeps who made a purchase, by order id, and the flag that a subscription is committed. This
    /// lets a purchase be carried on after a restart.
    /// </summary>
    private readonly IAPStorage iapStorage = new();

    /// <summary>
    /// Stays in place after Execute until SetPayloadMarker replaces it, so Execute has to check
    /// whether it fits the purchase at hand.
    /// </summary>
    private IPayloadMaker? payloadMaker;
    /// <summary>
    /// Set by Destroy and not reset, so a destroyed task can't be used again: the answers to its
    /// calls would be dropped.
    /// </summary>
    private bool isDestroyed;

    /// <summary>For the next purchase. It counts only for one of which nothing else says who has made it.</summary>
    public void SetPayloadMarker(IPayloadMaker? payloadMaker) => this.payloadMaker = payloadMaker;

    /// <summary>
    /// Whether somebody can get the goods. A purchase that names no character belongs to whoever plays, and soon after a login nobody does: what is
    /// sent then is lost.
    /// </summary>
    public bool HasReceiver(ORNIAPPurchase purchase) =>
        FindRecord(purchase)?.chaId is { Length: > 0 } || configuration.GameDelegate?.GetGameCharacter()?.charId != NoCharacter;

    /// <summary>Answers that are still on their way are dropped.</summary>
    public void Destroy() => isDestroyed = true;

    /// <param name="userId">Gets the goods, unless the purchase is known to be another player's; null for who is logged in.</param>
    /// <param name="listener">Hears of it later, or before this returns.</param>
    public void Execute(string? userId, ORNIAPPurchase purchase, PurchaseContext? purchaseContext, IAPTransactionStateListener listener)
    {
        // A known record beats the caller's userId, which keeps the goods with the player who paid
        // when somebody else is logged in. Without one the order is the argument, then the
        // session's user, then empty text.
        var record = FindRecord(purchase);
        if (record != null)
            userId = record.userId;
        else if (string.IsNullOrEmpty(userId))
            userId = ComponentManager.SessionCmpt().CurrentSession?.GetUserId();
        // Built before the try, because the catch needs it to reach the listener.
        var delivery = new Delivery(purchase, userId ?? "", purchaseContext, listener);
        try
        {
            // What a player is buying now has nothing to say about another purchase that is known.
            var maker = record == null || payloadMaker == purchaseContext ? payloadMaker : null;
            // Saved before the store is asked, so that a purchase stopped at a later step is found
            // again with its player and payload. A record that is already known isn't overwritten.
            if (record == null && maker != null)
                iapStorage.CachePurchaseInfo(record = new PurchaseInfoCache(purchase.orderId, delivery.UserId, configuration.GameId, maker.StandardPayload()));
            // With no fitting maker a default one steps in, so the later steps can use
            // PayloadMaker without a null check.
            delivery.PayloadMaker = maker ?? new DefaultPayloadMaker(delivery.UserId, purchase.itemType, configuration);
            delivery.Record = record;
            AcknowledgePurchase(delivery);
        }
        catch (Exception e)
        {
            UniformLogger.Exception(TAG, "Execute exception", e);
            Fail(delivery, ORNError.Error(CannotStart, CreateErrorMessage(purchase)), GatewayFailReason.Acknowledge);
        }
    }

    /// <summary>The store hands back what a purchase was begun with. That names the player even when the client was killed before it heard of the purchase.</summary>
    private PurchaseInfoCache? FindRecord(ORNIAPPurchase purchase)
    {
        // A stored record without a user id doesn't count, since it can't say who gets the goods;
        // what the store handed back is tried next.
        if (iapStorage.GetUserIdOfPurchaseInfo(purchase.orderId) is { userId.Length: > 0 } known)
            return known;
        var made = PurchaseInfoCache.FromStore(purchase, configuration.GameId);
        // Stored for the next lookup of this order. When null is returned, Execute falls back on
        // its caller or the session.
        if (made != null)
            iapStorage.CachePurchaseInfo(made);
        return made;
    }

    /// <summary>
    /// Ends in an answer, an exception or silence. All three ask isFirst before they move the
    /// purchase on, so it takes only one path.
    /// </summary>
    private void AcknowledgePurchase(Delivery delivery)
    {
        var purchase = delivery.Purchase;
        delivery.In(ORNPaymentFlowStage.Acknowledge, new ORNAcknowledgeInContext { OrderID = purchase.orderId, OrderState = delivery.State });
        // Set up before the call, because the store may answer before Acknowledge returns.
        var isFirst = ExpectAnswer(() => FailAcknowledge(delivery));
        try
        {
            platformClient.Acknowledge(purchase, delivery.PayloadMaker.InStorePayload(), isAcknowledged =>
            {
                // An answer that comes after the time limit or after Destroy is dropped; the
                // silence has already been reported as a failure, or nobody is waiting any more.
                if (!isFirst())
                    return;
                delivery.Out(ORNPaymentFlowStage.Acknowledge, isAcknowledged, new ORNAcknowledgeOutContext
                {
                    OrderID = purchase.orderId,
                    OrderState = delivery.State,
                    SDKErrorCode = isAcknowledged ? "" : NotAcknowledged,
                });
                if (isAcknowledged)
                    QueryAndNotify(delivery);
                else
                    FailAcknowledge(delivery);
            });
        }
        catch (Exception e)
        {
            delivery.Out(ORNPaymentFlowStage.Acknowledge, false, new ORNAcknowledgeOutContext
            {
                OrderID = purchase.orderId,
                OrderState = delivery.State,
                SDKErrorCode = NotAcknowledged,
                Message = e.Message,
            });
            // False if the callback had already counted before the exception came; that answer
            // then stands and the listener isn't told of a failed acknowledgement.
            if (isFirst())
                FailAcknowledge(delivery);
        }
    }

    private void FailAcknowledge(Delivery delivery) =>
        Fail(delivery, ORNError.Error(NotAcknowledged, CreateErrorMessage(delivery.Purchase)), GatewayFailReason.Acknowledge);

    /// <summary>The store should know the purchase by now. When it doesn't, the gateway will find out.</summary>
    private void QueryAndNotify(Delivery delivery)
    {
        // Silence and an answer both lead to Notify, so the query can delay the delivery but not
        // prevent it. Without isFirst a late answer would send the purchase to the gateway twice.
        var isFirst = ExpectAnswer(() => Notify(delivery));
        platformClient.Query((_, purchases) =>
        {
            if (!isFirst())
                return;
            if (purchases?.Exists(purchase => purchase.orderId == delivery.Purchase.orderId) != true)
                UniformLogger.Warn(TAG, "AcknowledgePurchase fail : not find item !");
            Notify(delivery);
        });
    }

    /// <summary>
    /// Pending is tested first, as a subscription can be unpaid too and must not be committed then.
    /// </summary>
    private void Notify(Delivery delivery)
    {
        if (delivery.Purchase.IsPending())
            TellPending(delivery);
        else if (delivery.Purchase.itemType == ORNIAPPurchase.Subscription)
            NotifySubscription(delivery);
        else
            NotifyInAppItem(delivery);
    }

    /// <summary>
    /// Nothing is sent to the gateway and nothing is consumed. The listener gets a success whose
    /// state, PendingDeliver, says that the goods are still to come.
    /// </summary>
    private void TellPending(Delivery delivery)
    {
        delivery.In(ORNPaymentFlowStage.Pending, new ORNPendingInContext { OrderID = delivery.Purchase.orderId, OrderState = delivery.State });
        delivery.Out(ORNPaymentFlowStage.Pending, true, new ORNPendingOutContext());
        delivery.Listener.OnCommitGatewaySuccess(handleType, delivery.Purchase, delivery.UserId, ORNPaymentDeliveryState.PendingDeliver);
    }

    private void NotifyInAppItem(Delivery delivery)
    {
        var record = delivery.Record;
        // The running game may be asked for server and character only if its player is the one who
        // gets the goods. For a delivery to user "7" while "9" is logged in, player is null;
        // without a record the server is then 0, and the character comes from the payload or stays
        // empty.
        var player = delivery.UserId == ComponentManager.SessionCmpt().CurrentSession?.GetUserId() ? configuration.GameDelegate : null;
        var game = record?.gameId is { Length: > 0 } knownGame ? knownGame : configuration.GameId;
        var server = record?.serverId ?? player?.GetGameServer()?.serverId ?? 0;
        // From the surest source to the weakest: the record, the payload, then the character now
        // playing. An empty id in the record is skipped, but one in the payload is kept, since
        // "??" passes over null only.
        var character = record?.chaId is { Length: > 0 } knownCharacter ? knownCharacter
            : delivery.PayloadMaker.OriginalPayload()?.GetCharId() ?? player?.GetGameCharacter()?.charId ?? "";
        var posted = GetPayload(delivery, out var lackPayload);
        delivery.In(ORNPaymentFlowStage.CommitGateway, new ORNCommitGatewayInContext
        {
            OrderID = delivery.Purchase.orderId,
            OrderState = delivery.State,
            PostUserID = delivery.UserId,
            PostGameID = game,
            PostServerID = server.ToString(CultureInfo.InvariantCulture),
            PostCharID = character,
            Payload = posted,
            LackPayload = lackPayload.ToString(),
        });
        // No ExpectAnswer here, as the gateway's calls have their own time limit; only Destroy has
        // to be checked.
        inAppItemNotifyService.NotifyInAppItem(delivery.Purchase, delivery.UserId, game, server, character, posted, lackPayload, (error, state, _) =>
        {
            if (isDestroyed)
                return;
            if (error.IsOccurred())
            {
                FailCommit(delivery, InAppNotCommitted, error);
                return;
            }
            delivery.Out(ORNPaymentFlowStage.CommitGateway, true, new ORNCommitGatewayOutContext());
            delivery.Listener.OnCommitGatewaySuccess(handleType, delivery.Purchase, delivery.UserId, state);
            // Consuming has to wait for the gateway's success. After a failed commit the purchase
            // stays unconsumed in the store, so it can be carried again.
            ConsumePurchase(delivery);
        });
    }

    /// <summary>
    /// Unlike an in-app item, a subscription is sent without server or character, and with the
    /// configured game instead of the record's.
    /// </summary>
    private void NotifySubscription(Delivery delivery)
    {
        var purchase = delivery.Purchase;
        var payload = GetPayload(delivery, out var lackPayload);
        delivery.In(ORNPaymentFlowStage.CommitGateway, new ORNCommitGatewayInContext
        {
            OrderID = purchase.orderId,
            OrderState = delivery.State,
            PostUserID = delivery.UserId,
            PostGameID = configuration.GameId,
            Payload = payload,
            LackPayload = lackPayload.ToString(),
        });
        // The store's signed text and its signature go out unchanged, together with the same
        // payload that was reported to the flow.
        var submitted = new SubscriptionSubmitParam
        {
            userId = delivery.UserId,
            username = "",
            purchaseDataSignature = purchase.signature,
            gameId = configuration.GameId,
            purchaseData = purchase.originalJson,
            orderId = purchase.orderId,
            payload = payload,
            lackPayload = lackPayload,
        };
        subscriptionGatewayService.NotifySubscription(submitted, new SubscriptionNotifiedListenerX((error, result) =>
        {
            if (!isDestroyed)
                OnSubscriptionNotified(delivery, error, result);
        }));
    }

    private void OnSubscriptionNotified(Delivery delivery, ORNError error, NotifySubscriptionResult? result)
    {
        var purchase = delivery.Purchase;
        var code = error.GetBaseErrorCode();
        // No error alone isn't enough: the result must be there and report success as well. That
        // is why result can be read without a null check once isAccepted is true.
        var isAccepted = error.IsNone() && result?.IsSuccess() == true;
        var isBooked = isAccepted || code is BookedBefore or BookedElsewhere or Renewed;
        // Written in both cases, so a refusal also clears a flag that an earlier try had set.
        iapStorage.SetFlag(IAPStorage.CommittedKeyPrefix + purchase.orderId, isBooked);
        if (!isBooked)
        {
            FailCommit(delivery, NotCommitted, error);
            return;
        }
        delivery.Out(ORNPaymentFlowStage.CommitGateway, true, new ORNCommitGatewayOutContext { UnderlyingErrorCode = isAccepted ? "" : code });
        // BookedBefore without a change goes to OnSubItemHasCommitted, as nothing new was bought.
        // The same code with Context.Changeable true, or BookedElsewhere or Renewed, goes to
        // OnCommitGatewaySuccess with the state Other. A null context counts as no change.
        if (isAccepted)
            delivery.Listener.OnCommitGatewaySuccess(handleType, purchase, result!.UserId, ORNPaymentDeliveryState.Delivered);
        else if (code == BookedBefore && delivery.Context?.Changeable != true)
            delivery.Listener.OnSubItemHasCommitted(purchase.orderId);
        else
            delivery.Listener.OnCommitGatewaySuccess(handleType, purchase, result?.UserId, ORNPaymentDeliveryState.Other);
        // On IOS the flow is ended by ConsumePurchase, so End is called here only for the other
        // stores; calling it for both would end the flow twice.
        if (paymentType == ORNPaymentType.IOS)
            ConsumePurchase(delivery);
        else
            delivery.End(true, new ORNEndContext());
    }

    /// <summary>
    /// Last step, reached only once the gateway has taken the purchase. Silence, a refusal and an
    /// exception all lead to FailConsume, and isFirst lets just one of them through.
    /// </summary>
    private void ConsumePurchase(Delivery delivery)
    {
        var purchase = delivery.Purchase;
        delivery.In(ORNPaymentFlowStage.Consume, new ORNConsumeInContext { OrderID = purchase.orderId, OrderState = delivery.State });
        var isFirst = ExpectAnswer(() => FailConsume(delivery, "The store is silent"));
        try
        {
            platformClient.Consume(purchase, "", (_, isConsumed) =>
            {
                if (!isFirst())
                    return;
                if (!isConsumed)
                {
                    FailConsume(delivery, "consume fail");
                    return;
                }
                delivery.Out(ORNPaymentFlowStage.Consume, true, new ORNConsumeOutContext());
                delivery.End(true, new ORNEndContext());
                // The saved payload goes only after the store has used the purchase up; until then
                // another try may need it. Without an order id the key would be the bare prefix,
                // so nothing is deleted.
                if (purchase.orderId.Length > 0)
                    KeychainHelper.Delete(IAPStorage.PayloadKeyPrefix + purchase.orderId);
                delivery.Listener.OnConsumeSuccess(handleType, purchase);
            });
        }
        catch (Exception e)
        {
            UniformLogger.Exception(TAG, "Consume fail!", e);
            // The exception may come after an answer was already handled, and then it is only
            // logged.
            if (isFirst())
                FailConsume(delivery, e.Message);
        }
    }

    /// <summary>A store that loses a request would keep the purchase, and the queue behind it, waiting until the next start.</summary>
    /// <returns>whether an answer is the one that counts: true once, unless the store was silent for too long</returns>
    private Func<bool> ExpectAnswer(Action onSilence)
    {
        // Belongs to this one call: the timer and the returned function share it, and whichever
        // asks first closes it.
        var isOpen = true;
        // The timer isn't cancelled by an answer. If the store answers after 5 seconds, IsFirst
        // gives true and closes; at 60 seconds the timer gets false and does nothing. If the timer
        // comes first, onSilence runs and an answer at 70 seconds gets false.
        ComponentManager.EngineCmpt().CreateDelayer().Schedule(new DelayedAction(() =>
        {
            if (IsFirst())
                onSilence();
        }), Patience);
        return IsFirst;

        bool IsFirst()
        {
            // Asking uses the answer up, so callers must ask once and act on what they get. After
            // Destroy it is false for the timer as well.
            var isFirst = isOpen && !isDestroyed;
            isOpen = false;
            return isFirst;
        }
    }

    /// <summary>
    /// The gateway has the purchase by now, so the listener hears OnConsumeFail and not
    /// OnCommitGatewayFail.
    /// </summary>
    private void FailConsume(Delivery delivery, string message)
    {
        delivery.Out(ORNPaymentFlowStage.Consume, false, new ORNConsumeOutContext { Message = message });
        delivery.End(false, new ORNEndContext { UnderlyingErrorMessage = message });
        delivery.Listener.OnConsumeFail(handleType, delivery.Purchase);
    }

    /// <summary>
    /// Closes the stage and the flow before the listener is told. The listener's error carries the
    /// given code with the gateway's error inside, while the flow gets only the gateway's base
    /// code.
    /// </summary>
    private void FailCommit(Delivery delivery, string code, ORNError error)
    {
        var underlying = error.GetBaseErrorCode();
        delivery.Out(ORNPaymentFlowStage.CommitGateway, false, new ORNCommitGatewayOutContext { SDKErrorCode = NotCommitted, UnderlyingErrorCode = underlying });
        delivery.End(false, new ORNEndContext { SDKErrorCode = NotCommitted, UnderlyingErrorCode = underlying });
        Fail(delivery, ORNError.Error(code, CreateErrorMessage(delivery.Purchase), error), GatewayFailReason.Commit);
    }

    /// <summary>
    /// Speaks to the listener alone and writes nothing to the flow.
    /// </summary>
    private void Fail(Delivery delivery, ORNError error, GatewayFailReason reason) =>
        delivery.Listener.OnCommitGatewayFail(error, handleType, reason, delivery.Purchase);

    /// <param name="lackPayload">What the game had given the purchase on its way is lost.</param>
    private string GetPayload(Delivery delivery, out bool lackPayload)
    {
        var known = delivery.Record?.payload;
        // Only the scheduler's purchases can lack a payload. With nothing recorded, the scheduler
        // sends the standard payload and true; another handle type sends the same payload and
        // false.
        lackPayload = string.IsNullOrEmpty(known) && handleType == ORNIAPTransactionHandleType.Scheduler;
        return string.IsNullOrEmpty(known) ? delivery.PayloadMaker.StandardPayload() : known;
    }

    private string CreateErrorMessage(ORNIAPPurchase purchase) => $"order id:{purchase.orderId}, item id: {purchase.sku} Process error. {handleType}";

    /// <summary>One purchase on its way. A task may have begun the next one before the last answer about this one comes.</summary>
    private sealed class Delivery(ORNIAPPurchase purchase, string userId, PurchaseContext? context, IAPTransactionStateListener listener)
    {
        public ORNIAPPurchase Purchase => purchase;
        public string UserId => userId;
        public PurchaseContext? Context => context;
        public IAPTransactionStateListener Listener => listener;
        /// <summary>
        /// Set by Execute before the first step; until then it is null despite its type.
        /// </summary>
        public IPayloadMaker PayloadMaker { get; set; } = null!;

        /// <summary>null when nobody knows who has made the purchase.</summary>
        public PurchaseInfoCache? Record { get; set; }
        /// <summary>
        /// Read from the purchase at each use, so a report shows the state of that moment.
        /// </summary>
        public string State => purchase.state.ToString(CultureInfo.InvariantCulture);

        /// <summary>
        /// Without a context or a flow these three do nothing, so a purchase can be delivered
        /// unreported and callers needn't check.
        /// </summary>
        public void In(ORNPaymentFlowStage stage, ORNPaymentStageContext values) => context?.IAPFlow?.OnStageIn(stage, true, values);
        public void Out(ORNPaymentFlowStage stage, bool isSuccess, ORNPaymentStageContext values) => context?.IAPFlow?.OnStageOut(stage, isSuccess, values);
        public void End(bool isSuccess, ORNEndContext values) => context?.IAPFlow?.OnEnd(isSuccess, values);
    }

    /// <summary>
    /// Turns the gateway's listener interface into a plain delegate, so the answer can be handled
    /// where the call is made. The retry profile is not passed on.
    /// </summary>
    private sealed class SubscriptionNotifiedListenerX(Action<ORNError, NotifySubscriptionResult?> subSubmitResultDelegate) : SubscriptionNotifiedListener
    {
        public void OnResult(ORNError error, NotifySubscriptionResult result, RequestRetryProfile? requestRetryProfile) => subSubmitResultDelegate(error, result);
    }
}
