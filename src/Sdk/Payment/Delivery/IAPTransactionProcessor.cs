using System.Collections.Generic;
using System.Linq;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <summary>Delivers purchases at once, side by side, each with a task of its own.</summary>
public class IAPTransactionProcessor(IAPTransactionsManager manager, ORNConfiguration configuration, ORNPaymentType paymentType, IAPPlatformClient platformClient)
    : IAPTransactionStateListener
{
    private const ORNIAPTransactionHandleType Type = ORNIAPTransactionHandleType.Processor;

    private readonly Dictionary<ORNIAPPurchase, IAPPurchaseProcessTask> tasks = [];

    /// <summary>Until the store has used it up.</summary>
    public bool IsProcessing(ORNIAPPurchase purchase) => tasks.Keys.Any(running => IAPTransactionsManager.IsSameOrder(running, purchase));

    /// <inheritdoc cref="IAPTransactionsManager.ProcessTransactionImmediately(string?, ORNIAPPurchase, PurchaseContext?)"/>
    public void ProcessTransactionImmediately(string? userId, ORNIAPPurchase purchase, PurchaseContext? purchaseContext)
    {
        if (IsProcessing(purchase))
        {
            UniformLogger.Info("IAPTransactionProcessor", $"{purchase} is being processed");
            return;
        }
        var task = new IAPPurchaseProcessTask(configuration, paymentType, Type, platformClient);
        task.SetPayloadMarker(purchaseContext ?? manager.FindRunningPurchase(purchase.sku));
        tasks.Add(purchase, task);
        task.Execute(userId, purchase, purchaseContext, this);
    }

    public void Destroy()
    {
        foreach (var task in tasks.Values)
            task.Destroy();
        tasks.Clear();
    }

    public void OnCommitGatewayFail(ORNError error, ORNIAPTransactionHandleType type, GatewayFailReason reason, ORNIAPPurchase purchase)
    {
        // Still there when the others hear of it: the next query finds it again, and not sooner.
        manager.OnCommitGatewayFail(error, Type, reason, purchase);
        tasks.Remove(purchase);
    }

    public void OnSubItemHasCommitted(string orderId)
    {
        manager.OnSubItemHasCommitted(orderId);
        if (paymentType != ORNPaymentType.IOS && tasks.Keys.FirstOrDefault(purchase => purchase.orderId == orderId) is { } booked)
            tasks.Remove(booked);
    }

    public void OnCommitGatewaySuccess(ORNIAPTransactionHandleType type, ORNIAPPurchase purchase, string? userId, ORNPaymentDeliveryState state)
    {
        manager.OnCommitGatewaySuccess(Type, purchase, userId, state);
        if (IAPTransactionScheduler.IsLastNotice(paymentType, purchase, state))
            tasks.Remove(purchase);
    }

    public void OnConsumeFail(ORNIAPTransactionHandleType type, ORNIAPPurchase purchase)
    {
        tasks.Remove(purchase);
        manager.OnConsumeFail(Type, purchase);
    }

    public void OnConsumeSuccess(ORNIAPTransactionHandleType type, ORNIAPPurchase purchase)
    {
        tasks.Remove(purchase);
        manager.OnConsumeSuccess(Type, purchase);
    }
}
