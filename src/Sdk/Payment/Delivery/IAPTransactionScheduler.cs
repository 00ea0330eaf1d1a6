using System;
using System.Collections.Generic;
using System.Globalization;
using ORN.Base.Foundation.Scheduler;
using ORN.Core.Components;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <summary>Delivers what was left over, one purchase at a time, and looks for the next one every few seconds. Of each item one can wait.</summary>
public class IAPTransactionScheduler(IAPTransactionsManager manager, ORNConfiguration configuration, ORNPaymentType paymentType, IAPPlatformClient platformClient)
    : IAPTransactionStateListener
{
    private const string TAG = "IAPTransactionScheduler";
    private const int Seconds = 15;
    private const ORNIAPTransactionHandleType Type = ORNIAPTransactionHandleType.Scheduler;

    private readonly List<(ORNIAPPurchase Purchase, PurchaseContext? Context)> toBeConsumePurchases = [];
    private readonly IAPStorage iapStorage = new();
    private readonly IAPPurchaseProcessTask purchaseProcessTask = new(configuration, paymentType, Type, platformClient);

    /// <summary>How often each order has had its turn in this run.</summary>
    private readonly Dictionary<string, int> turns = [];

    private ORNIAPPurchase? currentConsumingPurchase;
    private ITimer? consumePurchasePeriodTimer;
    private bool isStop;

    /// <summary>Whether the purchase's way ends with this notice from the gateway. Otherwise the store has to use it up yet.</summary>
    internal static bool IsLastNotice(ORNPaymentType paymentType, ORNIAPPurchase purchase, ORNPaymentDeliveryState state) =>
        state == ORNPaymentDeliveryState.PendingDeliver || (purchase.itemType == ORNIAPPurchase.Subscription && paymentType != ORNPaymentType.IOS);

    public bool IsProcessing(ORNIAPPurchase purchase) =>
        currentConsumingPurchase is { } current && IAPTransactionsManager.IsSameOrder(current, purchase);

    public void Schedule()
    {
        if (isStop)
        {
            UniformLogger.Info(TAG, "ORNPaymentTransactionScheduler is stop!!! not schedule again.");
            return;
        }
        consumePurchasePeriodTimer?.Cancel();
        toBeConsumePurchases.Clear();
        consumePurchasePeriodTimer = ComponentManager.EngineCmpt().CreateTimer();
        consumePurchasePeriodTimer.Schedule(new ConsumePurchaseTask(this), Seconds);
    }

    /// <summary>For good.</summary>
    public void Stop()
    {
        isStop = true;
        toBeConsumePurchases.Clear();
        consumePurchasePeriodTimer?.Cancel();
        consumePurchasePeriodTimer = null;
        purchaseProcessTask.Destroy();
    }

    public void ProcessTransaction(ORNIAPPurchase purchase, PurchaseContext? context)
    {
        if (context?.IAPFlow is { } flow && !IsCommitted(purchase))
        {
            flow.OnStart(true, new ORNStartContext());
            flow.OnStageIn(ORNPaymentFlowStage.Resume, true,
                new ORNResumeInContext { OrderID = purchase.orderId, OrderState = purchase.state.ToString(CultureInfo.InvariantCulture) });
            flow.OnStageOut(ORNPaymentFlowStage.Resume, true, new ORNResumeOutContext());
        }
        AddPurchase(purchase, context);
    }

    public void AddPurchase(ORNIAPPurchase purchase, PurchaseContext? context)
    {
        if (IsDone(purchase))
            UniformLogger.Debug(TAG, $"{purchase.orderId} was committed, not add"); // it would only keep the place of another one
        else if (currentConsumingPurchase?.sku == purchase.sku)
            UniformLogger.Debug(TAG, $"isConsuming purchase {purchase.sku} —— {purchase.orderId}, not add");
        else if (toBeConsumePurchases.FindIndex(waiting => waiting.Purchase.sku == purchase.sku) is not -1 and var place)
            TakePlace(place, purchase, context);
        else
            toBeConsumePurchases.Add((purchase, context));
    }

    /// <summary>Copies, the next one first.</summary>
    public List<ORNIAPPurchase> GetBeConsumePurchases() => toBeConsumePurchases.ConvertAll(waiting => new ORNIAPPurchase(waiting.Purchase));

    public void ConsumePurchases()
    {
        UniformLogger.Debug(TAG, $"ConsumePurchases {toBeConsumePurchases.Count}");
        while (currentConsumingPurchase == null && toBeConsumePurchases.Count > 0)
        {
            var (purchase, context) = toBeConsumePurchases[0];
            toBeConsumePurchases.RemoveAt(0);
            if (!manager.IsCanAdd(purchase))
                continue; // it has been delivered since, or is being
            currentConsumingPurchase = purchase;
            turns[purchase.orderId] = turns.GetValueOrDefault(purchase.orderId) + 1;
            try
            {
                CommitPurchaseToGateway(purchase, context);
            }
            catch (Exception e)
            {
                UniformLogger.Warn(TAG, "ConsumePurchases", e);
                FlagEndConsume();
            }
            return;
        }
    }

    public void OnCommitGatewayFail(ORNError error, ORNIAPTransactionHandleType type, GatewayFailReason reason, ORNIAPPurchase purchase)
    {
        manager.OnCommitGatewayFail(error, Type, reason, purchase);
        FlagEndConsume();
    }

    public void OnSubItemHasCommitted(string orderId)
    {
        if (paymentType != ORNPaymentType.IOS)
            FlagEndConsume();
    }

    public void OnConsumeFail(ORNIAPTransactionHandleType type, ORNIAPPurchase purchase)
    {
        manager.OnConsumeFail(Type, purchase);
        FlagEndConsume();
    }

    public void OnConsumeSuccess(ORNIAPTransactionHandleType type, ORNIAPPurchase purchase)
    {
        manager.OnConsumeSuccess(Type, purchase);
        FlagEndConsume();
    }

    public void OnCommitGatewaySuccess(ORNIAPTransactionHandleType type, ORNIAPPurchase purchase, string? userId, ORNPaymentDeliveryState state)
    {
        if (state != ORNPaymentDeliveryState.Other)
            manager.OnCommitGatewaySuccess(Type, purchase, userId, state);
        if (IsLastNotice(paymentType, purchase, state))
            FlagEndConsume();
    }

    /// <summary>The purchase was used up elsewhere.</summary>
    internal void Forget(ORNIAPPurchase purchase) => toBeConsumePurchases.RemoveAll(waiting => IAPTransactionsManager.IsSameOrder(waiting.Purchase, purchase));

    private bool IsCommitted(ORNIAPPurchase purchase) => iapStorage.ReadFlag(IAPStorage.CommittedKeyPrefix + purchase.orderId);

    /// <summary>The store goes on listing a subscription that the gateway has.</summary>
    private bool IsDone(ORNIAPPurchase purchase) =>
        paymentType != ORNPaymentType.IOS && purchase.itemType == ORNIAPPurchase.Subscription && IsCommitted(purchase);

    /// <summary>Whoever has had fewer turns goes first: an order that the gateway always refuses would keep the others of its item waiting.</summary>
    private void TakePlace(int place, ORNIAPPurchase purchase, PurchaseContext? context)
    {
        if (turns.GetValueOrDefault(purchase.orderId) < turns.GetValueOrDefault(toBeConsumePurchases[place].Purchase.orderId))
            toBeConsumePurchases[place] = (purchase, context);
        else
            UniformLogger.Debug(TAG, $"has add purchase {purchase.sku} —— {purchase.orderId}, not add.");
    }

    private void CommitPurchaseToGateway(ORNIAPPurchase purchase, PurchaseContext? context)
    {
        if (IsDone(purchase) || ComponentManager.SessionCmpt().CurrentSession?.GetUserId() is not { Length: > 0 } user)
        {
            FlagEndConsume();
            return;
        }
        var running = manager.FindRunningPurchase(purchase.sku);
        if (running == null && !purchaseProcessTask.HasReceiver(purchase))
        {
            FlagEndConsume(); // the store goes on listing it
            return;
        }
        purchaseProcessTask.SetPayloadMarker(running);
        purchaseProcessTask.Execute(running?.UserId ?? user, purchase, context, this);
    }

    private void FlagEndConsume()
    {
        currentConsumingPurchase = null;
        manager.OnQueueFree();
    }

    private sealed class ConsumePurchaseTask(IAPTransactionScheduler scheduler) : ITimerTask
    {
        public void Run() => scheduler.ConsumePurchases();
    }
}
