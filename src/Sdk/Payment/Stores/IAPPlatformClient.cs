/*
 * Wraps the store client for the payment modules and guards its life with two flags. IsAvailable
 * rises when a start succeeds; isDestroy, once set, keeps a late answer from raising it again.
 * Init comes first, and InitBackup is the later retry that also alerts StartedLater. The requests
 * go straight to the client without a look at IsAvailable, so it is for the callers to check it.
 */
using System;
using System.Collections.Generic;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;

namespace Brimhold.Sdk.Payment;

/// <summary>
/// True means that the store gave no error; the reason for a failure isn't passed on.
/// </summary>
public delegate void AcknowledgePurchaseDelegate(bool isSuccess);

public delegate void ConsumePurchaseDelegate(ORNIAPPurchase purchase, bool isSuccess);

/// <summary>
/// The list comes from the client unchanged and can be null.
/// </summary>
public delegate void QueryTransactionDelegate(ORNError error, List<ORNIAPPurchase>? items);

/// <summary>The payment modules' hold on their store: it knows whether the store has started, and answers in fewer words. Main thread only.</summary>
public class IAPPlatformClient
{
    private const string TAG = "IAPPlatformClient";
    /// <summary>
    /// The first wraps a failure that has only the store's own code, the second answers an Init
    /// that ended after Destroy.
    /// </summary>
    private const string StoreFailed = "120399", DestroyedMeanwhile = "120312";

    /// <summary>The store's own failures have other codes.</summary>
    private const int CodeLength = 6;

    private readonly IAPClient client;
    /// <summary>
    /// Nothing resets this, so a destroyed instance can't become available again; a new start needs
    /// a new instance.
    /// </summary>
    private bool isDestroy;

    public IAPPlatformClient(ORNPaymentType paymentType, ORNConfiguration configuration)
    {
        UniformLogger.Debug(TAG, "create IAPPlatformClient");
        client = new IAPClient(paymentType, configuration);
    }

    /// <summary>The store has started. A second start that fails doesn't end it.</summary>
    public bool IsAvailable { get; private set; }

    /// <summary>Hears that the store has started after all, for who needed prices.</summary>
    internal Action? StartedLater { private get; set; }

    public void Init(IAPClientInitializeDelegate? initialized)
    {
        UniformLogger.Debug(TAG, "Init callback --");
        client.Init(error =>
        {
            IsAvailable |= !isDestroy && error.IsNone();
            // Even a successful start is reported as a failure after Destroy. The caller still
            // gets its answer and isn't left waiting.
            if (isDestroy)
            {
                UniformLogger.Info(TAG, "IAPPlatformClient is destroyed.");
                initialized?.Invoke(ORNError.Error(DestroyedMeanwhile, "Init failed by destroy."));
                return;
            }
            UniformLogger.Info(TAG, "Currency " + DeviceInfoHelper.GetCurrency());
            if (error.IsNone())
                UniformLogger.Info(TAG, "IAPPlatformClient Init Success.");
            else
                error = ToReadable(error);
            initialized?.Invoke(error);
        });
    }

    /// <summary>Tries once more, for who needs prices and finds the store not started.</summary>
    public void InitBackup(IAPClientInitializeDelegate? initialized)
    {
        UniformLogger.Debug(TAG, "InitBackup");
        client.Init(error =>
        {
            UniformLogger.Debug(TAG, "InitBackup Init callback : " + error.GetCode());
            if (!isDestroy && error.IsNone())
            {
                // The flag is set before the listener is called, so that whoever asks for prices
                // from there already finds the store available. The caller's own callback comes
                // last, with the error as the store gave it.
                IsAvailable = true;
                StartedLater?.Invoke();
            }
            initialized?.Invoke(error);
        });
    }

    /// <inheritdoc cref="IIAPClient.AcknowledgePurchase"/>
    public void Acknowledge(ORNIAPPurchase purchase, string? developerPayload, AcknowledgePurchaseDelegate? acknowledged) =>
        client.AcknowledgePurchase(purchase, developerPayload, error => acknowledged?.Invoke(error.IsNone()));

    /// <inheritdoc cref="IIAPClient.Consume"/>
    public void Consume(ORNIAPPurchase purchase, string? developerPayload, ConsumePurchaseDelegate? consumed) =>
        client.Consume(purchase, developerPayload, (error, _) => consumed?.Invoke(purchase, error.IsNone()));

    /// <inheritdoc cref="IIAPClient.PurchaseFlow"/>
    public void PurchaseFlow(string sku, int quantity, string purchaseFlowType, string? offerToken, string? orderToken, string? oldSkuPurchaseToken,
        int replaceProrationMode, string? accountId, string? gameId, string? developPayload, string? orderNumber, IAPClientPurchasedDelegate? purchased) =>
        client.PurchaseFlow(sku, quantity, purchaseFlowType, offerToken, orderToken, oldSkuPurchaseToken, replaceProrationMode, accountId, gameId, developPayload,
            orderNumber, purchased);

    /// <inheritdoc cref="IIAPClient.QueryPurchases"/>
    public void Query(QueryTransactionDelegate? queried) => client.QueryPurchases((error, purchases) =>
    {
        UniformLogger.Debug(TAG, $"Query result purchases.count: {purchases?.Count}");
        queried?.Invoke(error, purchases);
    });

    public void QuerySkuDetails(List<string>? inAppSkus, List<string>? subSkus, IAPClientQuerySkuDetailsResponseDelegate? responded) =>
        client.QuerySkuDetails(inAppSkus, subSkus, responded);

    public void QueryReceipt(IAPClientQueryReceiptDelegate? queried) => client.QueryReceipt(queried);

    public void RestoreCompletedTransactions(IAPClientRestoreCompletedTransactionsDelegate? restored) => client.RestoreCompletedTransactions(restored);

    public void Destroy()
    {
        (IsAvailable, isDestroy) = (false, true);
        // Both flags have changed by now, so a start that is answered during or after this call
        // already counts as too late.
        client.Destroy();
    }

    private static ORNError ToReadable(ORNError error)
    {
        UniformLogger.Info(TAG, "IAPPlatformClient Init result :" + error.GetReadableUniqueCode());
        // The length alone decides whose code it is: "120312" has six characters and passes
        // unchanged, while a store's "-4" is wrapped.
        if (error.GetCode().Length == CodeLength)
            return error;
        // The message moves to the outer error and the store's code stays as its cause: "-4"
        // becomes "120399" with "-4" inside.
        var readable = ORNError.Error(StoreFailed, error.GetMessage(), ORNError.Error(error.GetCode()));
        UniformLogger.Info(TAG, "IAPPlatformClient Init result :" + readable.GetReadableUniqueCode());
        return readable;
    }
}
