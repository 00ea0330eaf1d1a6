/*
 * Bridges store calls that take a C# callback to native calls that can only carry a text. Each
 * request puts its callback into the static Pending table of its kind, hands the resulting target
 * to StoreKitClient together with a static completion method, and returns. The completion maps the
 * native handles, then Answer chooses the SDK's code and moves to the main thread, where the
 * target is traded for the callback. Init, AcknowledgePurchase and Consume skip that path and
 * report success within the call. PreInit belongs before the requests, since it sets the client
 * handle that they pass on.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using ORN.Core.Components;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <summary>Another platform's store. Its native side is missing in this build, so its requests stay open.</summary>
public sealed class IAPClientIOS : IIAPClient
{
    private const string TAG = "IAPClientIOS";
    /// <summary>
    /// The native error code that purchases and receipts single out: it becomes "-3", while other
    /// failures get the request's general code.
    /// </summary>
    private const int Cancelled = 2;

    /// <summary>
    /// The tables are static because the completions are static and learn of no instance, only of
    /// the target. All clients of this class therefore share them. The text given to each table
    /// serves the log alone.
    /// </summary>
    private static readonly Pending<IAPClientRestoreCompletedTransactionsDelegate> restoreCompletedTransactionsDelegates = new("restoreCompletedTransactions");
    private static readonly Pending<IAPClientQueryReceiptDelegate> queryReceiptDelegates = new("queryReceipt");
    private static readonly Pending<IAPClientPurchasedDelegate> purchasesDelegates = new("purchaseFlow");
    private static readonly Pending<IAPClientQueryPurchasesDelegate> queryPurchasesDelegates = new("queryPurchases");
    private static readonly Pending<IAPClientQuerySkuDetailsResponseDelegate> querySkuDetailsResponseDelegates = new("querySkuDetails");

    private long client;

    public void PreInit(ORNPaymentType paymentType, ORNConfiguration configuration, JavaObject? activity)
    {
        UniformLogger.Debug(TAG, $"paymentType:{paymentType}");
        client = StoreKitClient.NewFromIOS();
    }

    /// <summary>
    /// The callback runs before Init returns, so a caller must have its own state ready before
    /// calling.
    /// </summary>
    public void Init(IAPClientInitializeDelegate? initialized) => initialized?.Invoke(ORNError.NoneError());

    /// <summary>
    /// Of these arguments only sku, quantity and accountId go to the native side; the others have
    /// no effect on this platform.
    /// </summary>
    public void PurchaseFlow(string sku, int quantity, string purchaseFlowType, string? offerToken, string? orderToken, string? oldSkuPurchaseToken,
        int replaceProrationMode, string? accountId, string? gameId, string? developPayload, string? orderNumber, IAPClientPurchasedDelegate? purchased) =>
        StoreKitClient.PurchaseFlowFromIOS(client, purchasesDelegates.Add(purchased), sku, quantity, accountId, PurchaseComplete);

    public void QueryPurchases(IAPClientQueryPurchasesDelegate? queried) =>
        StoreKitClient.QueryPurchasesFromIOS(client, queryPurchasesDelegates.Add(queried), UnfinishedTransactionLoadComplete);

    public void QueryReceipt(IAPClientQueryReceiptDelegate? queried) =>
        StoreKitClient.QueryReceiptFromIOS(client, queryReceiptDelegates.Add(queried), LoadReceiptComplete);

    public void AcknowledgePurchase(ORNIAPPurchase purchase, string? developerPayload, IAPClientAcknowledgePurchaseDelegate? acknowledged) =>
        acknowledged?.Invoke(ORNError.NoneError());

    public void Consume(ORNIAPPurchase purchase, string? developerPayload, IAPClientConsumePurchaseDelegate? consumed)
    {
        UniformLogger.Debug(TAG, "Consume");
        consumed?.Invoke(ORNError.NoneError(), purchase);
    }

    /// <summary>
    /// Both kinds go out as one array, in-app items first, and a null list counts as empty: ["a"]
    /// and null give ["a"]. The answer doesn't tell which kind an item was asked for as.
    /// </summary>
    public void QuerySkuDetails(List<string>? inAppSkus, List<string>? subSkus, IAPClientQuerySkuDetailsResponseDelegate? responded) =>
        StoreKitClient.QuerySkuDetailsFromIOS(client, querySkuDetailsResponseDelegates.Add(responded),
            NSArrayHelper.TransformStringList([.. inAppSkus ?? [], .. subSkus ?? []]), ProductLoadComplete);

    public void Destroy()
    {
    }

    public void RestoreCompletedTransactions(IAPClientRestoreCompletedTransactionsDelegate? restored) =>
        StoreKitClient.RestoreCompletedTransactionsFromIOS(client, restoreCompletedTransactionsDelegates.Add(restored), RestoreComplete);

    // The native side calls the following from any thread.

    internal static void PurchaseComplete(long error, string target, bool isCancel, long transaction, string? transactionReceipt)
    {
        // A handle of 0 stands for no transaction and must not reach the mapper. The mapping is
        // done here, on the native side's thread, so the queued answer holds a finished object
        // instead of a handle.
        var purchase = transaction == 0 ? null : IAPPurchaseHelper.Map(transaction, transactionReceipt);
        // Cancelling is judged by the error code, not by isCancel: 2 gives "-3", another nonzero
        // code "-4". Without a purchase the callback gets an empty list, not null.
        purchasesDelegates.Answer(target, error, code => code == Cancelled ? "-3" : "-4", (tell, failure) => tell(failure, purchase == null ? [] : [purchase]));
    }

    internal static void RestoreComplete(long error, string target) =>
        restoreCompletedTransactionsDelegates.Answer(target, error, _ => "105", (tell, failure) => tell(failure));

    /// <summary>What there is counts, with a failure beside it, too.</summary>
    internal static void UnfinishedTransactionLoadComplete(long error, string target, long transactions, string? transactionReceipt)
    {
        var purchases = IAPPurchaseHelper.MapToList(transactions, transactionReceipt) ?? [];
        // Returning null from the code function turns the failure into success. An error beside
        // two purchases thus reaches the caller as no error with two purchases; only an error with
        // an empty list becomes "106".
        queryPurchasesDelegates.Answer(target, error, _ => purchases.Count == 0 ? "106" : null, (tell, failure) => tell(failure, purchases));
    }

    internal static void LoadReceiptComplete(long error, string target, string? transactionReceipt) =>
        queryReceiptDelegates.Answer(target, error, code => code == Cancelled ? "-3" : "104", (tell, failure) => tell(failure, transactionReceipt));

    internal static void ProductLoadComplete(long error, string target, long products)
    {
        // This list is passed on as it comes, so the callback has to expect null, and may get a
        // list beside "107".
        var details = IAPClientSkuDetailsHelper.MapToList(products);
        querySkuDetailsResponseDelegates.Answer(target, error, _ => "107", (tell, failure) => tell(failure, details));
    }

    /// <summary>Who waits for an answer, by the text that the native side gives back with it. Main thread only, but for answers.</summary>
    private sealed class Pending<T>(string request) where T : Delegate
    {
        /// <summary>
        /// A plain dictionary that doesn't stand use from several threads, hence the detour that
        /// Answer takes. A null callback is stored as well, so each request has a target.
        /// </summary>
        private readonly Dictionary<string, T?> waiting = [];

        public string Add(T? callback)
        {
            // A fresh id for each request keeps two equal requests apart while both are open.
            var target = Guid.NewGuid().ToString("N");
            UniformLogger.Debug(TAG, $"{request} target:{target}");
            waiting[target] = callback;
            return target;
        }

        /// <param name="toCode">The SDK's code for one of the native side; null for none.</param>
        public void Answer(string target, long error, Func<int, string?> toCode, Action<T, ORNError> tell)
        {
            // The error handle is read now, within the native call, so that the queued work needs
            // only plain values.
            var code = StoreKitClient.GetErrorCode(error);
            var cause = ORNError.IOSError(StoreKitClient.GetErrorInfo(error));
            // The task manager is fetched inside the posted work, so ComponentManager isn't
            // touched from the native side's thread. The table and the callback are used only in
            // the inner step.
            MainThread.Post(() => ComponentManager.EngineCmpt().TaskManager.AddRunnable(() =>
            {
                UniformLogger.Debug(TAG, $"Runnable {request} target:{target}");
                // Looking up and removing are one step, so a second answer for the same target
                // finds nothing and the callback runs once at most.
                if (!waiting.Remove(target, out var callback) || callback == null)
                    return;
                UniformLogger.Debug(TAG, $" --- iOS base info : {cause?.GetCode()} , {cause?.GetMessage()}");
                // A code of 0 is success and never reaches toCode. Otherwise the SDK's code goes
                // outside and the native error stays attached as its cause.
                tell(callback, code != 0 && toCode(code) is { } known ? ORNError.Error(known, cause) : ORNError.NoneError());
            }));
        }
    }
}

/// <summary>The other platform's native side, which this build doesn't have.</summary>
internal static class StoreKitClient
{
    /// <summary>
    /// These signatures must match the static completions of IAPClientIOS, which are passed as
    /// method groups; change both together.
    /// </summary>
    public delegate void PurchaseCompleteDelegate(long error, string target, bool isCancel, long transaction, string? transactionReceipt);

    public delegate void RestoreCompleteDelegate(long error, string target);

    public delegate void UnfinishedTransactionLoadCompleteDelegate(long error, string target, long transactions, string? transactionReceipt);

    public delegate void LoadReceiptCompleteDelegate(long error, string target, string? transactionReceipt);

    public delegate void ProductLoadCompleteDelegate(long error, string target, long products);

    public static long NewFromIOS() => 0;
    public static int GetErrorCode(long error) => 0;
    public static string? GetErrorInfo(long error) => null;

    public static void PurchaseFlowFromIOS(long client, string target, string product, int quantity, string? accountId, PurchaseCompleteDelegate completion)
    {
    }

    public static void RestoreCompletedTransactionsFromIOS(long client, string target, RestoreCompleteDelegate completion)
    {
    }

    public static void QueryPurchasesFromIOS(long client, string target, UnfinishedTransactionLoadCompleteDelegate completion)
    {
    }

    public static void QueryReceiptFromIOS(long client, string target, LoadReceiptCompleteDelegate completion)
    {
    }

    public static void QuerySkuDetailsFromIOS(long client, string target, long products, ProductLoadCompleteDelegate completion)
    {
    }
}
