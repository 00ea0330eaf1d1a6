/*
 * Leads a purchase from the game's request to its end. Initialize must come first, since it builds
 * the transactions manager and the purchase services. Pay and SubscribeTo register a
 * PurchaseContext in the running list, check the spending restriction and then choose the mock
 * cashier desk, the subscription or the consumable path. What the store sold goes from OnPurchased
 * to the manager, whose state listener brings about the end. An end takes the context off the
 * running list, and whoever does so first informs the game. Callbacks that come late must
 * therefore look at that list before they go on.
 */
using System;
using System.Collections.Generic;
using System.Globalization;
using Brimhold.Sdk.Agreement;
using ORN.Foundation.Helpers;
using ORN.Core;
using ORN.Core.Components;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

public delegate void OnInitializedDelegate();

/// <summary>
/// Runs purchases in the player's store, from the game's request to its one answer. Several can run at once, but of each item one. It also takes
/// up purchases that were left over, of which only the optional listener hears. Main thread only.
/// </summary>
public partial class ORNInAppPurchaseClient
{
    private const string TAG = "ORNInAppPurchaseClient";
    /// <summary>
    /// The first two are compared with an item's category, BoughtOnce with its type.
    /// </summary>
    private const int RepaymentItem = 11, EquivalentItem = 99, BoughtOnce = 1;
    private const ORNIAPTransactionHandleType Processor = ORNIAPTransactionHandleType.Processor;

    /// <summary>Until a purchase that waits for the player's character is looked at again.</summary>
    private const int SecondsToCharacter = 30;

    /// <summary>What the player is buying now.</summary>
    private readonly List<PurchaseContext> running = [];

    /// <summary>
    /// Null before Initialize and again after Destroy. Answers of the store can arrive after that,
    /// which is why callbacks reach it with a null check.
    /// </summary>
    private IAPTransactionsManager? manager;
    private ORNPurchaseListener? purchaseListener;
    private IORNPurchaseOptionalListener? purchaseOptionalListener;
    private ORNSubscriptionListener? subscriptionListener;
    private ORNPaymentType paymentType;
    private string paymentChannel = "";
    private ORNConfiguration configuration = null!;
    private MockGeneralPayment? mockGeneralPayment;
    /// <summary>
    /// Kept here as well as in the mock payment, because the game may set the dialog before
    /// Initialize creates that payment.
    /// </summary>
    private ORNMockPurchaseDialog? purchaseDialog;
    private QueryPurchasesScheduler? queryPurchasesSchedule;
    /// <summary>
    /// This and the next three are set by Initialize and used without a null check, so nothing may
    /// be bought or queried before it.
    /// </summary>
    private IAPItemsCacheManager cacheManager = null!;
    private IAPPlatformClient platformClient = null!;
    private SubscriptionPurchase subscriptionPurchase = null!;
    private ConsumablePurchase consumablePurchase = null!;
    private bool gameSupportMultipleRoles;

    /// <summary>Before that it can't buy.</summary>
    public bool IsInitialized => manager != null;

    /// <param name="paymentChannel">The store's name at the publisher.</param>
    /// <param name="listener">Hears how purchases end.</param>
    /// <param name="onInitializedDelegate">May be called before this returns.</param>
    public void Initialize(ORNConfiguration configuration, ORNPaymentType paymentType, string paymentChannel, IAPItemsCacheManager cacheManager,
        IAPPlatformClient platformClient, ORNPurchaseListener? listener, OnInitializedDelegate? onInitializedDelegate)
    {
        (this.configuration, this.paymentType, this.paymentChannel) = (configuration, paymentType, paymentChannel);
        (this.cacheManager, this.platformClient, purchaseListener) = (cacheManager, platformClient, listener);
        mockGeneralPayment = new MockGeneralPayment(configuration);
        mockGeneralPayment.SetPurchaseDialog(purchaseDialog);
        subscriptionPurchase = new SubscriptionPurchase(configuration, paymentType, platformClient);
        consumablePurchase = new ConsumablePurchase(configuration, paymentType, platformClient);
        // FindRunningPurchase is set before Init, so that the manager can already ask for the
        // player's running purchases when it starts to work.
        manager = new IAPTransactionsManager(configuration, cacheManager, paymentType, platformClient) { FindRunningPurchase = FindRunning };
        manager.Init(new APTransactionStateListener(
            (error, type, purchase) =>
            {
                // A purchase that belongs to a running context counts as Processor, whatever type
                // the queue gave it, because the main listener hears of that type only. Without a
                // match the context is null and the queue's own type stays.
                var context = FindRunning(purchase);
                OnPurchaseFailed(context, ORNError.Error("120308", "", error), context == null ? type : Processor, ORNPurchaseFailureType.Gateway, purchase);
            },
            (type, purchase, userId, state) =>
            {
                var context = FindRunning(purchase);
                OnORNPurchaseFinished(context, context == null ? type : Processor, userId, purchase, state);
            },
            orderId =>
            {
                // Only the order number is known here, so this finds a context whose Purchase has
                // been set, which OnPurchased does before it calls the manager. Without a match
                // nothing happens.
                if (running.Find(context => context.Purchase?.orderId == orderId) is { } context)
                    OnORNPurchaseFinished(context, Processor, context.UserId, context.Purchase!, ORNPaymentDeliveryState.Other);
            }));
        // For this store the leftovers are worked through first, and the delegate is called after
        // the last one. The query's error isn't looked at: a null list counts as empty and leads
        // to the delegate at once.
        if (paymentType == ORNPaymentType.Samsung && platformClient.IsAvailable)
            platformClient.Query((_, purchases) => ProcessTransactionForSamsung(purchases ?? [], 0, onInitializedDelegate));
        else
            onInitializedDelegate?.Invoke();
    }

    /// <summary>Looks for purchases that were left over, now and from time to time.</summary>
    public void StartQueryPurchasesSchedule()
    {
        if (!platformClient.IsAvailable)
        {
            UniformLogger.Error(TAG, " platformClient is not Available.");
            return;
        }
        queryPurchasesSchedule = new QueryPurchasesScheduler(platformClient);
        queryPurchasesSchedule.Start((_, purchases) =>
        {
            foreach (var purchase in purchases ?? [])
            {
                // The manager is read anew for each purchase, because the answer may come when
                // Destroy has already set it to null.
                if (CanProcessPurchase(purchase.sku))
                    manager?.ProcessTransaction(purchase);
            }
        });
    }

    /// <summary>Nobody hears of what is still running. What was paid is delivered after the next start.</summary>
    public void Destroy()
    {
        (purchaseListener, purchaseOptionalListener, subscriptionListener) = (null, null, null);
        // Clearing the list alone isn't enough: a purchase that still waits for its order number
        // looks at IsGivenUp before it opens the store. With the list empty, ends that come later
        // are dropped by FlagEndPurchasing.
        running.ForEach(context => context.IsGivenUp = true);
        running.Clear();
        queryPurchasesSchedule?.Stop();
        queryPurchasesSchedule = null;
        manager?.OnDestroy();
        manager = null;
    }

    public void SetPurchaseOptionalListener(IORNPurchaseOptionalListener? listener) => purchaseOptionalListener = listener;

    public void SetSubscriptionListener(ORNSubscriptionListener? listener) => subscriptionListener = listener;

    /// <summary>Then a player may buy an item that stands for a subscription although he has subscribed.</summary>
    public void SetGameSupportMultipleRoles(bool gameSupportMultipleRoles) => this.gameSupportMultipleRoles = gameSupportMultipleRoles;

    public void SetPurchaseDialog(ORNMockPurchaseDialog? dialog)
    {
        purchaseDialog = dialog;
        mockGeneralPayment?.SetPurchaseDialog(dialog);
    }

    /// <param name="restriction">What a minor may spend; null for everybody else.</param>
    /// <param name="payload">null when the game asks for nothing special.</param>
    public void Pay(ORNGameItem currentItem, int quantity, ORNPurchaseRestriction? restriction, ORNPaymentPayload? payload)
    {
        // The flow is needed before the purchase is accepted, since a refusal is reported to it,
        // too. Its stages depend on whether there is a restriction and whether the item stands for
        // a subscription.
        var flow = new ORNPaymentFlowStagesForIAPPayCreator(paymentType, restriction, FindEquivalentSubscription(currentItem) != null)
            .Create(new() { ItemID = currentItem.ID });
        // Pay here is the private overload that takes a context. It runs at once without a
        // restriction, otherwise after the check has allowed it.
        if (FlagStartPurchasing(currentItem, quantity, restriction, payload, flow, "Pay Consumable Item start") is { } context)
            CheckPurchaseRestriction(context, Pay);
    }

    /// <inheritdoc cref="Pay(ORNGameItem, int, ORNPurchaseRestriction?, ORNPaymentPayload?)"/>
    public void SubscribeTo(ORNGameItem currentItem, ORNPurchaseRestriction? restriction, ORNPaymentPayload? payload)
    {
        var flow = new ORNPaymentFlowStagesForIAPSubCreator(paymentType, restriction).Create(new() { ItemID = currentItem.ID });
        if (FlagStartPurchasing(currentItem, 1, restriction, payload, flow, "Subscribe start") is not { } context)
            return;
        // Looked at only after the context is registered, so that the refusal takes the usual way
        // to the listener. For Pay the corresponding check is in ConsumablePurchase.
        if (platformClient.IsAvailable)
            CheckPurchaseRestriction(context, SubscribeTo);
        else
            Refuse(context, ORNError.Error("120303"));
    }

    /// <returns>null when the purchase can't begin, which the game has heard then</returns>
    private PurchaseContext? FlagStartPurchasing(ORNGameItem item, int quantity, ORNPurchaseRestriction? restriction, ORNPaymentPayload? payload,
        ORNPaymentFlowStages flow, string message)
    {
        flow.OnStart(true, new ORNStartContext());
        // GiveUp also changes things: when it agrees, it marks the old context and takes it off
        // the list. With a Patience of 45, a second request 20 seconds after the first is refused
        // with 120304, while one after 50 seconds replaces it, unless the store has already handed
        // over the first purchase.
        if (FindRunning(item.ID) is { } same && !GiveUp(same))
        {
            var error = ORNError.Error("120304");
            flow.OnEnd(false, new ORNEndContext { SDKErrorCode = error.GetCode() });
            // Logged under the trace of the purchase that is already running, as the new request
            // hasn't got a context.
            LogPayEndEvent(same, "", "Purchase of the same item");
            purchaseListener?.OnORNPurchaseFailedDueToThePendingPurchaseOfTheSameItem(error, item, same.OriginalPayload());
            return null;
        }
        var user = ComponentManager.SessionCmpt().CurrentSession?.GetUserId();
        var context = new PurchaseContext(RandomHelper.GenerateRandom128bitNumber(), item, quantity, user, restriction, payload, configuration, flow);
        // Must come before the login check. Refuse ends in OnPurchaseFailed, which stays silent
        // about a context that isn't on the list, so the game would get no answer.
        running.Add(context);
        ComponentManager.EventCmpt().LogPayStartEvent(context.TraceId, paymentType.ToString(), item.ID, "", message);
        if (!string.IsNullOrEmpty(user))
            return context;
        Refuse(context, ORNError.Error("120317", "Please login first."));
        return null;
    }

    /// <summary>
    /// Calls buy at once when there is no restriction. Otherwise it fetches a web token, asks for
    /// the rule with it, and then either buys, hands the rule to the game or fails. Each outcome
    /// closes the CheckRestriction stage before the purchase goes on or ends.
    /// </summary>
    private void CheckPurchaseRestriction(PurchaseContext context, Action<PurchaseContext> buy)
    {
        if (context.Restriction is not { } restriction)
        {
            buy(context);
            return;
        }
        var flow = context.IAPFlow;
        flow?.OnStageIn(ORNPaymentFlowStage.CheckRestriction, true, ORNCheckRestrictionInContext.Of(restriction));
        ComponentManager.SessionCmpt().RequestSSOTokenForWeb("ORNSDK_IN_APP_PURCHASE_RESTRICTION", (tokenError, token) =>
        {
            if (tokenError.IsOccurred())
            {
                Fail(ORNError.Error("120318", "request web sso token error.", tokenError.GetError()), tokenError.GetError());
                return;
            }
            new ORNPurchaseRestrictionProcessor(configuration.GameId, context.UserId!, paymentChannel, context.GameItem, restriction)
                .Process(token ?? "", ORNCurrency.Currency.RMB, OnChecked);
        });

        void OnChecked(ORNError error, ORNPurchaseRestrictionRuleImposedOn? rule)
        {
            if (error.IsOccurred())
            {
                Fail(ORNError.Error("120319", "Request Anti Addiction error."), error);
                return;
            }
            // No rule and a rule of type NULL mean the same: the player may buy.
            if (rule == null || rule.RuleType == ORNPurchaseRestrictionRuleType.NULL)
            {
                flow?.OnStageOut(ORNPaymentFlowStage.CheckRestriction, true,
                    new ORNCheckRestrictionOutContext { PurchaseRestrictionRuleType = "NULL", Message = "unlimited pay item" });
                // The two requests take time. If the player asked again after 50 seconds and this
                // answer comes after 60, the context has been given up, and buying now would open
                // the store for a purchase that nobody waits for.
                if (running.Contains(context))
                    buy(context);
                return;
            }
            flow?.OnStageOut(ORNPaymentFlowStage.CheckRestriction, true, ORNCheckRestrictionOutContext.Of(rule));
            flow?.OnEnd(false, new ORNEndContext { SDKErrorMessage = "Restriction" });
            // Needs no look at the list here, because the method takes the context off itself and
            // returns when it is gone.
            OnAquirePurchasRestriction(context, rule);
        }

        // The first error goes to the game; of the second only the codes go into the report.
        void Fail(ORNError error, ORNError cause)
        {
            flow?.OnStageOut(ORNPaymentFlowStage.CheckRestriction, false,
                new ORNCheckRestrictionOutContext { SDKErrorCode = error.GetCode(), UnderlyingErrorCode = cause.GetCode(), Message = error.GetMessage() });
            flow?.OnEnd(false, new ORNEndContext { SDKErrorCode = error.GetCode(), UnderlyingErrorCode = cause.GetReadableUniqueCode() });
            OnPurchaseFailed(context, error, Processor, ORNPurchaseFailureType.Purchase, null);
        }
    }

    private void Pay(PurchaseContext context)
    {
        // Comes first, so that during a compliance review the mock desk is shown instead of the
        // store, for items that stand for a subscription as well.
        if (configuration.InComplianceReview())
            ShowCashierDesk(context);
        else if (FindEquivalentSubscription(context.GameItem) is { } subscription)
            PayEquivalentItems(context, subscription);
        else
            PayConsumableItem(context);
    }

    private void SubscribeTo(PurchaseContext context)
    {
        if (configuration.InComplianceReview())
        {
            ShowCashierDesk(context);
            return;
        }
        // Each of the four callbacks leads to a method that takes the context off the list or
        // leaves it alone when it is gone, so a second answer for the same purchase doesn't reach
        // the game as another end.
        subscriptionPurchase.SubscribeTo(context.UserId!, FindSubscription(context.GameItem), context.InStorePayload(),
            context.StandardPayload(), context, (error, purchases) => OnPurchased(context, error, purchases),
            (error, item, payload) => OnORNAlreadySubscribed(context, error, item, payload),
            (error, item, payload) => OnORNSubscriptionShouldMakeRecurringPaymentsInstead(context, error, item, payload),
            (error, _) => OnPurchaseFailed(context, error, Processor, ORNPurchaseFailureType.Purchase, null));
    }

    private void PayConsumableItem(PurchaseContext context)
    {
        // True means that the queue holds a purchase of this item for this player and is dealing
        // with it. The new request is then refused with 120350 instead of opening the store, so
        // that he doesn't pay a second time.
        if (manager?.ProcessTransactionImmediately(context.UserId!, context.GetItemId()) != true)
        {
            consumablePurchase.PayConsumableItem(context.UserId!, context.GetItemId(), context.Quantity, context,
                (error, purchases) => OnPurchased(context, error, purchases),
                (error, handleType, type, purchase) => OnPurchaseFailed(context, error, handleType, type, purchase));
            return;
        }
        var refusal = ORNError.Error("120350", "Current product is in the queue");
        // ConsumablePurchase usually reports the Pay stage. It isn't called on this path, so the
        // stage is entered and left here.
        context.IAPFlow?.OnStageIn(ORNPaymentFlowStage.Pay, false, new ORNPayInContext
        {
            Quantity = context.Quantity.ToString(CultureInfo.InvariantCulture),
            AccountId = context.UserId,
            GameId = configuration.GameId,
            DevelopPayload = context.InStorePayload(),
        });
        context.IAPFlow?.OnStageOut(ORNPaymentFlowStage.Pay, false, new ORNPayOutContext { SDKErrorCode = refusal.GetCode() });
        OnPurchaseFailed(context, refusal, Processor, ORNPurchaseFailureType.Purchase, null);
    }

    /// <summary>For an item that gives once what a subscription gives: who has subscribed needn't buy it.</summary>
    private void PayEquivalentItems(PurchaseContext context, string subscription)
    {
        var flow = context.IAPFlow;
        flow?.OnStageIn(ORNPaymentFlowStage.CheckAvailable, true,
            new ORNCheckAvailableInContext { GameSupportMultipleRoles = gameSupportMultipleRoles.ToString(), RelatedSubsItemId = subscription });
        // Exactly one outcome leads to the store: the player hasn't subscribed. Being subscribed
        // and a failed check are both refused with 120305. The report tells them apart: Available
        // is "true" for the first, and empty with an underlying code for the second.
        subscriptionPurchase.IsSubscribed(context.UserId!, configuration.GameId, subscription,
            () => RefuseSubscriber(ORNError.Error("120305"), "true", ""),
            () =>
            {
                flow?.OnStageOut(ORNPaymentFlowStage.CheckAvailable, true, new ORNCheckAvailableOutContext { Available = "false" });
                // The query may be answered after the purchase was given up or the client
                // destroyed; the store mustn't open then.
                if (running.Contains(context))
                    PayConsumableItem(context);
            },
            error => RefuseSubscriber(ORNError.Error("120305", "", error), "", error.GetReadableUniqueCode()));

        void RefuseSubscriber(ORNError error, string available, string cause)
        {
            flow?.OnStageOut(ORNPaymentFlowStage.CheckAvailable, true,
                new ORNCheckAvailableOutContext { Available = available, SDKErrorCode = error.GetCode(), UnderlyingErrorCode = cause });
            // The listener must be checked before the purchase ends. OnORNAlreadySubscribed would
            // take the context off the list and then tell nobody, so without a listener the
            // refusal becomes an ordinary failure for the main one.
            if (subscriptionListener == null)
                OnPurchaseFailed(context, error, Processor, ORNPurchaseFailureType.Purchase, null);
            else
                OnORNAlreadySubscribed(context, error);
        }
    }

    /// <summary>
    /// Neither the store nor the manager takes part. The panel's code decides directly: 1 ends the
    /// purchase as delivered, 2 as cancelled, and any other number as failed with 120310 and that
    /// number as its underlying code.
    /// </summary>
    private void ShowCashierDesk(PurchaseContext context) =>
        mockGeneralPayment!.ShowPanel(context.UserId, context.GameItem, context.StandardPayload(), code =>
        {
            switch (code)
            {
                case 1:
                    OnORNPurchaseFinished(context, Processor, context.UserId, new ORNIAPPurchase(), ORNPaymentDeliveryState.Delivered);
                    break;
                case 2:
                    OnPurchaseCanceled(context, ORNError.NoneError());
                    break;
                default:
                    OnPurchaseFailed(context, ORNError.Error("120310", "Cashier Desk error.", code.ToString(CultureInfo.InvariantCulture), ""), Processor,
                        ORNPurchaseFailureType.Purchase, null);
                    break;
            }
        });

    /// <summary>The store's answer may hold purchases that were left over, even another player's. Those go into the queue.</summary>
    private void OnPurchased(PurchaseContext context, ORNError error, List<ORNIAPPurchase>? purchases)
    {
        // Stays so when the store reports an error or sells nothing. It becomes 120329 when the
        // store named purchases without an error but none of them can be taken for this context.
        var failure = StoreReports.StoreFailed;
        if (error.IsNone() && purchases is { Count: > 0 })
        {
            var sold = purchases.FindAll(purchase => CanProcessPurchase(purchase.sku));
            // A purchase without a cached record counts as the player's own; one with a record
            // does so only if the user there is the one who is buying now.
            var ownOnes = sold.FindAll(purchase => PurchaseInfoCache.FromStore(purchase, configuration.GameId) is not { } begun || begun.userId == context.UserId);
            // Prefers the item that was asked for and otherwise takes the first of his own. If he
            // wanted A and the store names B and A, A is his and B goes to the queue; if it names
            // B alone, B is taken as the answer.
            var own = ownOnes.Find(purchase => purchase.sku == context.GetItemId()) ?? ownOnes.Find(_ => true);
            // A context that was given up is off the list, too, but its purchase is still
            // delivered together with it.
            if (!running.Contains(context) && !context.IsGivenUp)
                own = null; // the queue has delivered it, and the game knows
            foreach (var purchase in sold)
            {
                if (purchase != own)
                    manager?.ProcessTransaction(purchase);
            }
            if (own != null)
            {
                // Must be set before the manager starts. The state listener finds the context by
                // this purchase or its order number, and GiveUp no longer lets go of a context
                // that has one.
                context.Purchase = own;
                // The end isn't reported here; it comes through the listener that Initialize gave
                // to the manager.
                manager?.ProcessTransactionImmediately(context.UserId, own, context);
                return;
            }
            failure = "120329";
        }
        // The cancel code can be the error's own or that of the error beneath it, so both are
        // compared. When the context has ended before, both branches do nothing.
        if (error.GetCode() == Cancelled || error.GetBaseErrorCode() == Cancelled)
            OnPurchaseCanceled(context, error);
        else
            OnPurchaseFailed(context, StoreReports.CausedBy(failure, error), Processor, ORNPurchaseFailureType.Purchase, null);
    }

    /// <summary>
    /// Works through the leftovers one after another: each step starts the next one when its task
    /// has ended. The delegate is called when the index has passed the last purchase. With three
    /// purchases of which the first can't be processed, the loop moves from 0 to 1, and Next then
    /// calls with 2.
    /// </summary>
    private void ProcessTransactionForSamsung(List<ORNIAPPurchase> purchases, int index, OnInitializedDelegate? done)
    {
        if (!IsInitialized)
            return; // it has been destroyed meanwhile
        while (index < purchases.Count && !CanProcessPurchase(purchases[index].sku))
            index++;
        if (index >= purchases.Count)
        {
            done?.Invoke();
            return;
        }
        var purchase = purchases[index];
        var task = new IAPPurchaseProcessTask(configuration, paymentType, ORNIAPTransactionHandleType.Scheduler, platformClient);
        if (!task.HasReceiver(purchase))
        {
            // Tries this purchase again by itself in 30 seconds, and so on until there is a
            // receiver or the client is destroyed. The list holds just this one and the delegate
            // is null, so the retry neither repeats the others nor reports initialization twice.
            // The rest goes on at once.
            ComponentManager.EngineCmpt().CreateDelayer().Schedule(new DelayedAction(() => ProcessTransactionForSamsung([purchase], 0, null)), SecondsToCharacter);
            Next();
            return;
        }
        var state = purchase.state.ToString(CultureInfo.InvariantCulture);
        var flow = new ORNPaymentFlowStagesForIAPResumeCreator(paymentType).Create(new() { ItemID = purchase.sku, PurchaseID = purchase.orderId });
        flow.OnStart(true, new ORNStartContext());
        flow.OnStageIn(ORNPaymentFlowStage.Resume, true, new ORNResumeInContext { OrderID = purchase.orderId, OrderState = state });
        flow.OnStageOut(ORNPaymentFlowStage.Resume, true, new ORNResumeOutContext());
        // The shop's items may not include this one. The purchase is still processed, with an item
        // that has only its ID.
        var item = cacheManager.GetGameItem(purchase.sku) ?? new ORNGameItem { ID = purchase.sku };
        // Isn't added to the running list, so this leftover doesn't make a new request for the
        // same item fail as a duplicate.
        var context = new PurchaseContext(RandomHelper.GenerateRandom128bitNumber(), item, configuration, flow);
        // All three outcomes go on to the next purchase, so a failed one doesn't keep the game
        // from being told that the client is initialized.
        task.Execute(ComponentManager.SessionCmpt().CurrentSession?.GetUserId(), purchase, context,
            new APTransactionStateListener((_, _, _) => Next(), (_, _, _, _) => Next(), _ => Next()));

        void Next() => ProcessTransactionForSamsung(purchases, index + 1, done);
    }

    /// <summary>
    /// False only when three things come together: the item has category 11, the platform is
    /// Android and the configuration doesn't enable such purchases. An item that the cache doesn't
    /// know has no category and is therefore processed.
    /// </summary>
    private bool CanProcessPurchase(string itemId) =>
        cacheManager.GetGameItem(itemId)?.category != RepaymentItem || !ORNSDKContext.IsAndroidPlatform || configuration.IsProcessRepaymentPurchaseEnable;

    // While the shop loads its items anew, they are gone at first and then without the store's offers. Until then the game's own one counts.

    private ORNGameItem FindSubscription(ORNGameItem wanted) =>
        cacheManager.GetGameItem(wanted.ID) is { } newest && newest.GetPurchase().GetOffers() is { Count: > 0 } ? newest : wanted;

    /// <returns>null for an item that anybody may buy</returns>
    private string? FindEquivalentSubscription(ORNGameItem wanted) => !gameSupportMultipleRoles
        && (cacheManager.GetGameItem(wanted.ID) ?? wanted) is { category: EquivalentItem, type: BoughtOnce, associatedSubscriptionItemId: not (null or "" or "0") and var subscription }
        ? subscription : null;

    /// <summary>
    /// There is at most one match, because FlagStartPurchasing adds a context only after an earlier
    /// one for the same item has gone.
    /// </summary>
    private PurchaseContext? FindRunning(string itemId) => running.Find(context => context.GetItemId() == itemId);

    /// <summary>A store may never say that it has sold something. Then the queue has found it, and the payload tells for whom and what.</summary>
    private PurchaseContext? FindRunning(ORNIAPPurchase purchase) => running.Find(context => context.Purchase == purchase)
        ?? running.Find(context => context.Purchase == null && context.GetItemId() == purchase.sku && context.InStorePayload() == purchase.developerPayload);

    /// <summary>
    /// Closes the flow and then ends the purchase as failed. The context must be on the running
    /// list, or the listener hears nothing.
    /// </summary>
    private void Refuse(PurchaseContext context, ORNError error)
    {
        context.IAPFlow?.OnEnd(false, new ORNEndContext { SDKErrorCode = error.GetCode() });
        OnPurchaseFailed(context, error, Processor, ORNPurchaseFailureType.Purchase, null);
    }

    /// <summary>
    /// Turns the manager's listener interface into three delegates, so that Initialize can end
    /// purchases with it while the Samsung loop merely moves on. The reason for a gateway failure
    /// isn't passed on.
    /// </summary>
    private sealed class APTransactionStateListener(
        Action<ORNError, ORNIAPTransactionHandleType, ORNIAPPurchase> onCommitGatewayFailDelegate,
        Action<ORNIAPTransactionHandleType, ORNIAPPurchase, string?, ORNPaymentDeliveryState> onCommitGatewaySuccessDelegate,
        Action<string> onSubItemHasCommittedDelegate) : IAPTransactionStateListener
    {
        public void OnCommitGatewayFail(ORNError error, ORNIAPTransactionHandleType type, GatewayFailReason reason, ORNIAPPurchase purchase) =>
            onCommitGatewayFailDelegate(error, type, purchase);

        public void OnSubItemHasCommitted(string orderId) => onSubItemHasCommittedDelegate(orderId);

        /// <summary>
        /// Left empty like its counterpart below: a purchase ends here with the gateway's answer,
        /// and whether it is consumed afterwards changes nothing for the game.
        /// </summary>
        public void OnConsumeFail(ORNIAPTransactionHandleType type, ORNIAPPurchase purchase)
        {
        }

        public void OnConsumeSuccess(ORNIAPTransactionHandleType type, ORNIAPPurchase purchase)
        {
        }

        public void OnCommitGatewaySuccess(ORNIAPTransactionHandleType type, ORNIAPPurchase purchase, string? userId, ORNPaymentDeliveryState state) =>
            onCommitGatewaySuccessDelegate(type, purchase, userId, state);
    }
}
