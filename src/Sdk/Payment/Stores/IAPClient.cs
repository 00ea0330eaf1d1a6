/*
 * Offers one set of store requests and passes them to an implementation for the platform.
 * IAPClient chooses it and calls its PreInit in the constructor; Init is left to the caller, and
 * requests are handed on unchanged. IAPClientEditor answers within the call itself, while the
 * Android client answers most requests later, so a caller has to set up whatever its callback
 * needs before it asks.
 */
using System.Collections.Generic;
using ORN.Base.Foundation.Platform;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers;

namespace Brimhold.Sdk.Payment;

/// <summary>The SDK's single door to the store of the player's device. Every request is answered once, on the main thread.</summary>
public class IAPClient
{
    private const string TAG = "IAPClient";

    /// <summary>
    /// Null if the activator selects nothing. Requests then do nothing, and their callbacks aren't
    /// called.
    /// </summary>
    private readonly IIAPClient? iapClientInstance;

    public IAPClient(ORNPaymentType paymentType, ORNConfiguration configuration)
    {
        UniformLogger.Debug(TAG, "IAPClient 1");
        // All five candidates are constructed although one is used, so their constructors should
        // stay free of platform work. That belongs in PreInit, which only the selected one gets.
        iapClientInstance = ORNPlatformActivator.SelectInstance<IIAPClient>(
            new IAPClientAndroid(), new IAPClientIOS(), new IAPClientEditor(), new IAPClientEditor(), new IAPClientEditor());
        // Disposed when the constructor ends, so an implementation has to use the activity within
        // PreInit. The Android one hands it to its Java object there.
        using var activity = UnityPlayer.CurrentActivity;
        iapClientInstance?.PreInit(paymentType, configuration, activity);
    }

    public void Init(IAPClientInitializeDelegate? initialized) => iapClientInstance?.Init(initialized);

    /// <inheritdoc cref="IIAPClient.PurchaseFlow"/>
    public void PurchaseFlow(string sku, int quantity, string purchaseFlowType, string? offerToken, string? orderToken, string? oldSkuPurchaseToken,
        int replaceProrationMode, string? accountId, string? gameId, string? developPayload, string? orderNumber, IAPClientPurchasedDelegate? purchased) =>
        iapClientInstance?.PurchaseFlow(sku, quantity, purchaseFlowType, offerToken, orderToken, oldSkuPurchaseToken, replaceProrationMode, accountId, gameId,
            developPayload, orderNumber, purchased);

    public void QueryPurchases(IAPClientQueryPurchasesDelegate? queried) => iapClientInstance?.QueryPurchases(queried);

    public void QueryReceipt(IAPClientQueryReceiptDelegate? queried) => iapClientInstance?.QueryReceipt(queried);

    public void AcknowledgePurchase(ORNIAPPurchase purchase, string? developerPayload, IAPClientAcknowledgePurchaseDelegate? acknowledged) =>
        iapClientInstance?.AcknowledgePurchase(purchase, developerPayload, acknowledged);

    public void Consume(ORNIAPPurchase purchase, string? developerPayload, IAPClientConsumePurchaseDelegate? consumed)
    {
        UniformLogger.Debug(TAG, "Consume 2");
        iapClientInstance?.Consume(purchase, developerPayload, consumed);
    }

    public void QuerySkuDetails(List<string>? inAppSkus, List<string>? subSkus, IAPClientQuerySkuDetailsResponseDelegate? responded) =>
        iapClientInstance?.QuerySkuDetails(inAppSkus, subSkus, responded);

    public void Destroy() => iapClientInstance?.Destroy();

    public void RestoreCompletedTransactions(IAPClientRestoreCompletedTransactionsDelegate? restored) => iapClientInstance?.RestoreCompletedTransactions(restored);
}

/// <summary>For platforms without a store: everything succeeds at once, and there is nothing.</summary>
public sealed class IAPClientEditor : IIAPClient
{
    /// <summary>
    /// Nothing is kept from the arguments, as the answers below don't depend on them.
    /// </summary>
    public void PreInit(ORNPaymentType paymentType, ORNConfiguration configuration, Engine.JavaObject? activity)
    {
    }

    public void Init(IAPClientInitializeDelegate? initialized) => initialized?.Invoke(ORNError.NoneError());

    /// <summary>
    /// Success comes with null for the purchases, so a callback has to check them and not just the
    /// error.
    /// </summary>
    public void PurchaseFlow(string sku, int quantity, string purchaseFlowType, string? offerToken, string? orderToken, string? oldSkuPurchaseToken,
        int replaceProrationMode, string? accountId, string? gameId, string? developPayload, string? orderNumber, IAPClientPurchasedDelegate? purchased) =>
        purchased?.Invoke(ORNError.NoneError(), null);

    public void QueryPurchases(IAPClientQueryPurchasesDelegate? queried) => queried?.Invoke(ORNError.NoneError(), null);
    /// <summary>
    /// The Android client gives the same answer, success with an empty receipt, so success alone
    /// doesn't mean that there is a receipt.
    /// </summary>
    public void QueryReceipt(IAPClientQueryReceiptDelegate? queried) => queried?.Invoke(ORNError.NoneError(), "");

    public void AcknowledgePurchase(ORNIAPPurchase purchase, string? developerPayload, IAPClientAcknowledgePurchaseDelegate? acknowledged) =>
        acknowledged?.Invoke(ORNError.NoneError());

    /// <summary>
    /// The purchase isn't handed back: the callback gets null and can't read from it which one was
    /// consumed.
    /// </summary>
    public void Consume(ORNIAPPurchase purchase, string? developerPayload, IAPClientConsumePurchaseDelegate? consumed) =>
        consumed?.Invoke(ORNError.NoneError(), null);

    /// <summary>
    /// The details are null and not an empty list, even if SKUs were asked for.
    /// </summary>
    public void QuerySkuDetails(List<string>? inAppSkus, List<string>? subSkus, IAPClientQuerySkuDetailsResponseDelegate? responded) =>
        responded?.Invoke(ORNError.NoneError(), null);

    public void Destroy()
    {
    }

    /// <summary>
    /// The callback receives only an error, so success doesn't say whether anything was restored.
    /// </summary>
    public void RestoreCompletedTransactions(IAPClientRestoreCompletedTransactionsDelegate? restored) => restored?.Invoke(ORNError.NoneError());
}
