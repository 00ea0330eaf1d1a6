using System;
using System.Collections.Generic;
using ORN.Base.Foundation.Scheduler;
using ORN.Core.Components;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

public delegate void QueryPurchasesScheduleResultDelegate(ORNError error, List<ORNIAPPurchase>? purchases);

/// <summary>
/// Asks the store for the player's purchases at once and then every half minute. It is how purchases are found again whose delivery
/// has failed, or during which the game was ended.
/// </summary>
public class QueryPurchasesScheduler(IAPPlatformClient platformClient)
{
    private const string TAG = "QueryPurchasesScheduler";
    private const int Seconds = 30;

    private QueryPurchasesScheduleResultDelegate? queryPurchasesScheduleResultDelegate;
    private ITimer? queryUnConsumePurchaseTimer;
    private bool isStarting;

    /// <summary>While it runs, the first one stays.</summary>
    public void Start(QueryPurchasesScheduleResultDelegate? resultDelegate)
    {
        if (isStarting)
            return;
        (queryPurchasesScheduleResultDelegate, isStarting) = (resultDelegate, true);
        queryUnConsumePurchaseTimer = ComponentManager.EngineCmpt().CreateTimer();
        queryUnConsumePurchaseTimer.Schedule(new QueryPurchasesTask(platformClient, OnQueriedFinish), Seconds);
    }

    /// <summary>Answers that are still on their way are dropped.</summary>
    public void Stop()
    {
        isStarting = false;
        queryUnConsumePurchaseTimer?.Cancel();
        queryUnConsumePurchaseTimer = null;
    }

    public void OnQueriedFinish(ORNError error, List<ORNIAPPurchase>? purchases)
    {
        UniformLogger.Debug(TAG, $"OnQueriedFinish - count : {purchases?.Count} - {isStarting}");
        if (isStarting)
            queryPurchasesScheduleResultDelegate?.Invoke(error, purchases);
    }

    private sealed class QueryPurchasesTask(IAPPlatformClient platformClient, QueryTransactionDelegate queryTransactionDelegate) : ITimerTask
    {
        public void Run()
        {
            UniformLogger.Debug(TAG, "QueryInventory");
            try
            {
                platformClient.Query(queryTransactionDelegate);
            }
            catch (Exception e)
            {
                UniformLogger.Warn(TAG, "QueryInventory", e);
            }
        }
    }
}
