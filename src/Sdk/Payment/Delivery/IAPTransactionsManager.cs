using System;
using System.Collections.Generic;
using ORN.Foundation.Helpers;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <summary>
/// Sees to it that each purchase is delivered, once and to whoever has made it: at once when the store has just sold it, and out of a queue when it
/// was left over from a failure or an earlier run. What is left over needs no list of its own: the store lists it until it is used up.
/// </summary>
public class IAPTransactionsManager : IAPTransactionStateListener
{
    private const string TAG = "IAPTransactionsManager";

    private readonly ORNConfiguration configuration;
    private readonly IAPItemsCacheManager cacheManager;
    private readonly ORNPaymentType paymentType;
    private readonly IAPTransactionProcessor transactionProcessor;

    /// <summary>null for a store that is asked for such purchases only at the start.</summary>
    private readonly IAPTransactionScheduler? transactionSchedule;

    /// <summary>In this run. A store's answer may be older than their end.</summary>
    private readonly HashSet<string> usedUpOrders = [];

    /// <summary>The store has told of them again, too late, while the queue was delivering them.</summary>
    private readonly List<(string? UserId, ORNIAPPurchase Purchase, PurchaseContext? Context)> waitingForQueue = [];

    private IAPTransactionStateListener? listener;

    public IAPTransactionsManager(
        ORNConfiguration configuration, IAPItemsCacheManager cacheManager, ORNPaymentType paymentType, IAPPlatformClient platformClient)
    {
        (this.configuration, this.cacheManager, this.paymentType) = (configuration, cacheManager, paymentType);
        transactionProcessor = new IAPTransactionProcessor(this, configuration, paymentType, platformClient);
        if (paymentType != ORNPaymentType.Samsung)
            transactionSchedule = new IAPTransactionScheduler(this, configuration, paymentType, platformClient);
    }

    /// <summary>Finds the purchase of an item that the player is making now. It says for whom an order is when nothing else does.</summary>
    public Func<string, PurchaseContext?> FindRunningPurchase { get; init; } = _ => null;

    public void Init(IAPTransactionStateListener transactionStateListener)
    {
        listener = transactionStateListener;
        transactionSchedule?.Schedule();
    }

    /// <summary>Whether an order is still to be delivered, and nobody is at it.</summary>
    public bool IsCanAdd(ORNIAPPurchase? purchase)
    {
        var result = purchase != null && !usedUpOrders.Contains(purchase.orderId) && !transactionProcessor.IsProcessing(purchase);
        UniformLogger.Debug(TAG, $"isCanAdd result:{result} —— purchase:{purchase}");
        return result;
    }

    /// <summary>Puts a purchase that was found in the store into the queue.</summary>
    public void ProcessTransaction(ORNIAPPurchase purchase)
    {
        if (transactionSchedule == null || !IsCanAdd(purchase))
            return;
        var flow = new ORNPaymentFlowStagesForIAPResumeCreator(paymentType).Create(new() { ItemID = purchase.sku, PurchaseID = purchase.orderId });
        var item = cacheManager.GetGameItem(purchase.sku) ?? new ORNGameItem { ID = purchase.sku };
        transactionSchedule.ProcessTransaction(purchase, new PurchaseContext(RandomHelper.GenerateRandom128bitNumber(), item, configuration, flow));
    }

    /// <summary>Delivers a purchase that the store has just sold. One that is being delivered isn't begun again.</summary>
    /// <param name="purchaseContext">null when the player isn't making this purchase now</param>
    public void ProcessTransactionImmediately(string? userId, ORNIAPPurchase purchase, PurchaseContext? purchaseContext)
    {
        if (usedUpOrders.Contains(purchase.orderId))
            listener?.OnCommitGatewaySuccess(ORNIAPTransactionHandleType.Processor, purchase, userId, ORNPaymentDeliveryState.Delivered);
        else if (transactionSchedule?.IsProcessing(purchase) == true)
            waitingForQueue.Add((userId, purchase, purchaseContext));
        else
            transactionProcessor.ProcessTransactionImmediately(userId, purchase, purchaseContext);
    }

    /// <summary>Delivers an earlier purchase of the same item, which the store would not sell again before.</summary>
    /// <returns>whether there is one</returns>
    public bool ProcessTransactionImmediately(string userId, string productId)
    {
        if (GetBeConsumePurchases()?.Find(purchase => purchase.itemType == ORNIAPPurchase.InApp && purchase.sku == productId) is not { } waiting)
            return false;
        UniformLogger.Info(TAG, "you have by the item just post to orn:" + productId);
        ProcessTransactionImmediately(userId, waiting, null);
        return true;
    }

    /// <summary>Copies of what waits in the queue; null when there is none.</summary>
    public List<ORNIAPPurchase>? GetBeConsumePurchases() => transactionSchedule?.GetBeConsumePurchases();

    public void OnDestroy()
    {
        listener = null;
        waitingForQueue.Clear();
        transactionProcessor.Destroy();
        transactionSchedule?.Stop();
    }

    public void OnCommitGatewayFail(ORNError error, ORNIAPTransactionHandleType type, GatewayFailReason reason, ORNIAPPurchase purchase)
    {
        listener?.OnCommitGatewayFail(error, type, reason, purchase);
        if (type == ORNIAPTransactionHandleType.Processor)
            ProcessTransaction(purchase);
    }

    public void OnSubItemHasCommitted(string orderId) => listener?.OnSubItemHasCommitted(orderId);

    public void OnConsumeFail(ORNIAPTransactionHandleType type, ORNIAPPurchase purchase)
    {
        listener?.OnConsumeFail(type, purchase);
        if (type == ORNIAPTransactionHandleType.Processor)
            ProcessTransaction(purchase);
    }

    public void OnConsumeSuccess(ORNIAPTransactionHandleType type, ORNIAPPurchase purchase)
    {
        if (purchase.orderId.Length == 0 || purchase.itemType == ORNIAPPurchase.Subscription)
            return;
        usedUpOrders.Add(purchase.orderId);
        transactionSchedule?.Forget(purchase);
    }

    public void OnCommitGatewaySuccess(ORNIAPTransactionHandleType type, ORNIAPPurchase purchase, string? userId, ORNPaymentDeliveryState state) =>
        listener?.OnCommitGatewaySuccess(type, purchase, userId, state);

    /// <summary>The queue has done what it could for one purchase.</summary>
    internal void OnQueueFree()
    {
        var waiting = waitingForQueue.ToArray();
        waitingForQueue.Clear();
        foreach (var (userId, purchase, context) in waiting)
            ProcessTransactionImmediately(userId, purchase, context);
    }

    /// <summary>Purchases without an order id are told apart by themselves.</summary>
    internal static bool IsSameOrder(ORNIAPPurchase one, ORNIAPPurchase other) => one == other || (one.orderId.Length > 0 && one.orderId == other.orderId);
}
