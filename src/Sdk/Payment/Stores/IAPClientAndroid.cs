/*
 * Sends store requests to a Java object that PreInit creates, so PreInit has to come before any
 * call that uses it. Such a request takes a new Listener along; the native side answers to it, and
 * Post carries the first answer to the main thread, where it is mapped and the callback runs.
 * Price queries go through a queue: StartNextTask begins one, and Finish, called by the store's
 * answer or by a timer, answers it and starts the next. Activity results and new intents are
 * forwarded to the Java object from the first purchase until Destroy.
 */
using System;
using System.Collections.Concurrent;
using System.Collections.Generic;
using System.Threading;
using Brimhold.Engine;
using ORN.Core.Components;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers;
using ORN.Foundation.Wrappers.Helpers;

namespace Brimhold.Sdk.Payment;

/// <summary>The phone's store, through the native layer that holds the stores' own libraries. One query for prices runs at a time.</summary>
public sealed class IAPClientAndroid : IIAPClient
{
    private const string TAG = "IAPClientAndroid";
    private const string Proxy = "com.orn.wrapper.sdk.payment.flow.client.ORNPaymentClientProxy";
    private const string Listeners = "com.orn.wrapper.sdk.payment.flow.client.listener.";

    /// <summary>For an answer that says neither success nor failure: a purchase must never pass for done by it.</summary>
    private const string NoCode = "-4";

    /// <summary>For prices, in seconds.</summary>
    private const int Patience = 15;

    /// <summary>
    /// Holds the waiting queries only; the running one has been taken out and is in currentTask.
    /// </summary>
    private readonly ConcurrentQueue<QuerySkuDetailsTask> querySkuDetailsTasks = new();
    /// <summary>
    /// Null means that no query is running. TryDequeue sets it, and also resets it to null when the
    /// queue is empty, so no other line has to clear it.
    /// </summary>
    private QuerySkuDetailsTask? currentTask;
    private JavaObject? client;
    private ORNConfiguration? configuration;
    private bool isListening;

    public void PreInit(ORNPaymentType paymentType, ORNConfiguration configuration, JavaObject? activity)
    {
        UniformLogger.Debug(TAG, $"paymentType:{paymentType}");
        this.configuration = configuration;
        client = new JavaObject(Proxy, activity, (int)paymentType);
    }

    public void Init(IAPClientInitializeDelegate? initialized) => client!.Call("init", configuration!.EnableIAPFloatView, configuration.ConsoleApplicationId,
        configuration.DeeplinkScheme, new ORNPaymentClientInitializeListener(initialized));

    public void PurchaseFlow(string sku, int quantity, string purchaseFlowType, string? offerToken, string? orderToken, string? oldSkuPurchaseToken,
        int replaceProrationMode, string? accountId, string? gameId, string? developPayload, string? orderNumber, IAPClientPurchasedDelegate? purchased)
    {
        // Done before the call, so that no activity result or intent that the purchase causes can
        // arrive unheard.
        Listen();
        client!.Call("purchaseFlow", sku, purchaseFlowType, offerToken, orderToken, oldSkuPurchaseToken, replaceProrationMode, accountId, gameId, developPayload,
            orderNumber, new ORNPaymentClientPurchasedListener(purchased));
    }

    public void QueryPurchases(IAPClientQueryPurchasesDelegate? queried)
    {
        UniformLogger.Debug(TAG, "QueryPurchases");
        client!.Call("queryPurchases", new ORNPaymentClientQueryPurchasesListener(queried));
    }

    /// <summary>Each purchase brings its own.</summary>
    public void QueryReceipt(IAPClientQueryReceiptDelegate? queried)
    {
        UniformLogger.Debug(TAG, "QueryReceipt");
        queried?.Invoke(ORNError.NoneError(), "");
    }

    public void AcknowledgePurchase(ORNIAPPurchase purchase, string? developerPayload, IAPClientAcknowledgePurchaseDelegate? acknowledged)
    {
        // The native copy is disposed when this method returns, without waiting for the answer.
        using var native = IAPPurchaseHelper.Reflect(purchase);
        client!.Call("acknowledgePurchase", native, developerPayload, new ORNPaymentClientAcknowledgePurchaseListener(acknowledged));
    }

    public void Consume(ORNIAPPurchase purchase, string? developerPayload, IAPClientConsumePurchaseDelegate? consumed)
    {
        UniformLogger.Debug(TAG, "Consume --- 11");
        using var native = IAPPurchaseHelper.Reflect(purchase);
        client!.Call("consume", native, developerPayload, new ORNPaymentClientConsumePurchaseListener(consumed));
    }

    public void QuerySkuDetails(List<string>? inAppSkus, List<string>? subSkus, IAPClientQuerySkuDetailsResponseDelegate? responded)
    {
        UniformLogger.Debug(TAG, "QuerySkuDetails");
        querySkuDetailsTasks.Enqueue(new QuerySkuDetailsTask(inAppSkus, subSkus, responded));
        // While a query runs, a new one just waits. This also covers a query made inside another
        // one's callback: currentTask is still set then, and the StartNextTask after the callback
        // picks it up.
        if (currentTask == null)
            StartNextTask();
    }

    public void Destroy()
    {
        if (isListening)
        {
            // Delegates made from the same method and instance are equal, so these match the ones
            // that Listen added. Lambdas in both places wouldn't.
            UnityPlayer.RemoveActivityResultListener(ForwardActivityResult);
            UnityPlayer.RemoveOnNewIntentResultListener(OnNewIntent);
            isListening = false;
        }
        client!.Call("destroy");
    }

    /// <summary>
    /// Answers within the call and doesn't ask the store.
    /// </summary>
    public void RestoreCompletedTransactions(IAPClientRestoreCompletedTransactionsDelegate? restored) => restored?.Invoke(ORNError.NoneError());

    /// <returns>whether it was for the store</returns>
    public bool OnActivityResult(int requestCode, int resultCode, JavaObject? intent)
    {
        UniformLogger.Debug(TAG, $"onActivityResult({requestCode},{resultCode})");
        return client!.Call<bool>("onActivityResult", requestCode, resultCode, intent);
    }

    /// <summary>
    /// Drops the bool of OnActivityResult, and gives Listen and Destroy one method to add and
    /// remove.
    /// </summary>
    private void ForwardActivityResult(int requestCode, int resultCode, JavaObject? intent) => OnActivityResult(requestCode, resultCode, intent);

    private void OnNewIntent(JavaObject? intent)
    {
        UniformLogger.Debug(TAG, "onNewIntentResult");
        client!.Call("onNewIntent", intent);
    }

    /// <summary>Once for all purchases: with one registration for each, a later result would reach the store several times.</summary>
    private void Listen()
    {
        if (isListening)
            return;
        isListening = true;
        UnityPlayer.AddActivityResultListener(ForwardActivityResult);
        UnityPlayer.AddOnNewIntentResultListener(OnNewIntent);
    }

    /// <summary>A query that can't begin is answered with the failure, and the next one follows.</summary>
    private void StartNextTask()
    {
        // Returns as soon as a query has begun, since its Finish calls this method again. If A
        // can't begin and B can, with C behind them, A is answered with -4, B becomes the current
        // task and C waits for B's Finish.
        while (querySkuDetailsTasks.TryDequeue(out currentTask))
        {
            try
            {
                ExecuteCurrentSkuDetailsTask(currentTask);
                return;
            }
            catch (Exception e)
            {
                UniformLogger.Error(TAG, "A query for prices can't begin", e);
                Answer(currentTask, ORNError.Error(NoCode, e.Message), null);
            }
        }
    }

    /// <summary>A store that never answers keeps the next queries waiting only for a while.</summary>
    private void ExecuteCurrentSkuDetailsTask(QuerySkuDetailsTask task)
    {
        UniformLogger.Debug(TAG, "ExecuteCurrentSkuDetailsTask");
        // Scheduled before the store is asked, and not cancelled by an answer. If A stays silent,
        // a waiting B begins after 15 seconds; if A is answered after 2, its timer still fires at
        // 15 and Finish ignores it.
        ComponentManager.EngineCmpt().CreateDelayer().Schedule(new DelayedAction(() => Finish(ORNError.Error(NoCode, "The store is silent"), null)), Patience);
        PriceList.Log(TAG, $" QuerySkuDetails : {task.InAppSkus?.Count} - {task.SubSkus?.Count}");
        using JavaObject inApp = PlatformStringHelper.ToAndroidList(task.InAppSkus), subs = PlatformStringHelper.ToAndroidList(task.SubSkus);
        // Both Java lists are disposed when this method returns, not when the answer comes.
        client!.Call("querySkuDetails", inApp, subs, new ORNPaymentClientQuerySkuDetailsResponseListener(Finish));

        void Finish(ORNError error, List<IAPClientSkuDetails>? details)
        {
            // Compares the objects and not their SKUs, so two queries for the same items stay
            // distinct. Whichever comes first, the store's answer or the timer, gets through; the
            // other finds the next task or null here.
            if (task != currentTask)
                return; // it was answered when it seemed to have failed
            UniformLogger.Debug(TAG, "querySkuDetailsResponseDelegate");
            Answer(task, error, details);
            StartNextTask();
        }
    }

    private static void Answer(QuerySkuDetailsTask task, ORNError error, List<IAPClientSkuDetails>? details)
    {
        // An exception from the callback has to end here. If it went on, Finish wouldn't reach
        // StartNextTask, and the waiting queries would be held up.
        try
        {
            task.QuerySkuDetailsResponseDelegate?.Invoke(error, details);
        }
        catch (Exception e)
        {
            UniformLogger.Error(TAG, "ExecuteCurrentSkuDetailsTask Exception", e);
        }
    }

    private sealed class QuerySkuDetailsTask(List<string>? inAppSkus, List<string>? subSkus, IAPClientQuerySkuDetailsResponseDelegate? responseDelegate)
    {
        public List<string>? InAppSkus => inAppSkus;
        public List<string>? SubSkus => subSkus;
        public IAPClientQuerySkuDetailsResponseDelegate? QuerySkuDetailsResponseDelegate => responseDelegate;
    }

    /// <summary>
    /// The store answers on threads of its own. Its first answer goes on to the main thread; a second one to the same request would
    /// deliver a purchase twice, and is dropped.
    /// </summary>
    private abstract class Listener(string name) : JavaProxy(Listeners + name)
    {
        /// <summary>
        /// Counts for one request, because each request creates its own listener.
        /// </summary>
        private int answers;

        protected void Post(JavaObject? e, Action<ORNError> tell)
        {
            // Two answers may come on different threads at the same moment. The atomic increment
            // returns 1 to just one of them.
            if (Interlocked.Increment(ref answers) > 1)
            {
                UniformLogger.Warn(TAG, $"A second answer to a {InterfaceName} is dropped");
                return;
            }
            MainThread.Post(() => ComponentManager.EngineCmpt().TaskManager.AddRunnable(() =>
            {
                // The error object is disposed only after the callback has run. A missing one, or
                // one that Map turns into null, is told as NoCode.
                using (e)
                    tell((e == null ? null : ErrorHelper.Map(e)) ?? ORNError.Error(NoCode));
            }));
        }
    }

    /// <summary>
    /// The class name is also the last part of the Java interface's name: nameof passes it to the
    /// base class, which puts the package in front. Renaming this or another listener would
    /// therefore point it at a different interface.
    /// </summary>
    private sealed class ORNPaymentClientInitializeListener(IAPClientInitializeDelegate? initialized) : Listener(nameof(ORNPaymentClientInitializeListener))
    {
        public void onInitialized(JavaObject? e) => Post(e, error => initialized?.Invoke(error));
    }

    private sealed class ORNPaymentClientPurchasedListener(IAPClientPurchasedDelegate? purchased) : Listener(nameof(ORNPaymentClientPurchasedListener))
    {
        public void onPurchased(JavaObject? e, JavaObject? purchases)
        {
            UniformLogger.Debug(TAG, "onPurchased");
            Post(e, error =>
            {
                // Disposed here and not in onPurchased, which returns before this runs: the list
                // has to live until it is mapped.
                using (purchases)
                    purchased?.Invoke(error, IAPPurchaseHelper.MapToList(purchases));
            });
        }
    }

    private sealed class ORNPaymentClientQueryPurchasesListener(IAPClientQueryPurchasesDelegate? queried)
        : Listener(nameof(ORNPaymentClientQueryPurchasesListener))
    {
        /// <summary>
        /// The purchases are mapped whatever the error says. They may be null, which the using
        /// statement accepts.
        /// </summary>
        public void onQueryPurchasesFinished(JavaObject? e, JavaObject? purchases) => Post(e, error =>
        {
            using (purchases)
                queried?.Invoke(error, IAPPurchaseHelper.MapToList(purchases));
        });
    }

    private sealed class ORNPaymentClientAcknowledgePurchaseListener(IAPClientAcknowledgePurchaseDelegate? acknowledged)
        : Listener(nameof(ORNPaymentClientAcknowledgePurchaseListener))
    {
        /// <summary>
        /// The answer carries no purchase, so the callback itself has to know which one it was for.
        /// </summary>
        public void onAcknowledgeFinished(JavaObject? e) => Post(e, error => acknowledged?.Invoke(error));
    }

    private sealed class ORNPaymentClientConsumePurchaseListener(IAPClientConsumePurchaseDelegate? consumed)
        : Listener(nameof(ORNPaymentClientConsumePurchaseListener))
    {
        /// <summary>
        /// Brings a single purchase and not a list, hence Map where the listeners above use
        /// MapToList.
        /// </summary>
        public void onConsumeFinished(JavaObject? e, JavaObject? purchase) => Post(e, error =>
        {
            using (purchase)
                consumed?.Invoke(error, IAPPurchaseHelper.Map(purchase));
        });
    }

    /// <summary>
    /// The delegate can't be null here, unlike in the other listeners. It is the Finish of a query,
    /// which has to run even if the caller gave no callback, or the queue wouldn't move on.
    /// </summary>
    private sealed class ORNPaymentClientQuerySkuDetailsResponseListener(IAPClientQuerySkuDetailsResponseDelegate responded)
        : Listener(nameof(ORNPaymentClientQuerySkuDetailsResponseListener))
    {
        public void onSkuDetailsResponse(JavaObject? e, JavaObject? skuDetailsList)
        {
            UniformLogger.Debug(TAG, "onSkuDetailsResponse");
            Post(e, error =>
            {
                // Also runs for an answer that Finish ignores as too late, so that list is
                // disposed as well.
                using (skuDetailsList)
                    responded(error, IAPClientSkuDetailsHelper.MapToList(skuDetailsList));
            });
        }
    }
}
