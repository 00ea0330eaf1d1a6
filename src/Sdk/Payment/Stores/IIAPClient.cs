using System.Collections.Generic;
using Brimhold.Engine;
using ORN.Core.Configuration;
using ORN.Core.Error;

namespace Brimhold.Sdk.Payment;

public delegate void IAPClientInitializeDelegate(ORNError error);

public delegate void IAPClientPurchasedDelegate(ORNError error, List<ORNIAPPurchase>? purchases);

public delegate void IAPClientQueryPurchasesDelegate(ORNError error, List<ORNIAPPurchase>? purchases);

public delegate void IAPClientQueryReceiptDelegate(ORNError error, string? receipt);

public delegate void IAPClientAcknowledgePurchaseDelegate(ORNError error);

public delegate void IAPClientConsumePurchaseDelegate(ORNError error, ORNIAPPurchase? purchase);

public delegate void IAPClientQuerySkuDetailsResponseDelegate(ORNError error, List<IAPClientSkuDetails>? skuDetailsList);

public delegate void IAPClientRestoreCompletedTransactionsDelegate(ORNError error);

/// <summary>The store of one platform. Every request is answered once, on the main thread.</summary>
public interface IIAPClient
{
    void PreInit(ORNPaymentType paymentType, ORNConfiguration configuration, JavaObject? activity);
    void Init(IAPClientInitializeDelegate? initialized);

    /// <summary>Opens the store's own screen, on which the player pays or not.</summary>
    /// <param name="purchaseFlowType"><see cref="ORNIAPPurchase.InApp"/> or <see cref="ORNIAPPurchase.Subscription"/>.</param>
    /// <param name="oldSkuPurchaseToken">Of the subscription that this one takes the place of.</param>
    void PurchaseFlow(string sku, int quantity, string purchaseFlowType, string? offerToken, string? orderToken, string? oldSkuPurchaseToken, int replaceProrationMode,
        string? accountId, string? gameId, string? developPayload, string? orderNumber, IAPClientPurchasedDelegate? purchased);

    /// <summary>What the player has bought and not used up.</summary>
    void QueryPurchases(IAPClientQueryPurchasesDelegate? queried);
    void QueryReceipt(IAPClientQueryReceiptDelegate? queried);

    /// <summary>Tells the store that the purchase has arrived. It gives the money back otherwise.</summary>
    void AcknowledgePurchase(ORNIAPPurchase purchase, string? developerPayload, IAPClientAcknowledgePurchaseDelegate? acknowledged);

    /// <summary>Uses the purchase up, so that the player can buy the same again.</summary>
    void Consume(ORNIAPPurchase purchase, string? developerPayload, IAPClientConsumePurchaseDelegate? consumed);
    void QuerySkuDetails(List<string>? inAppSkus, List<string>? subSkus, IAPClientQuerySkuDetailsResponseDelegate? responded);
    void Destroy();
    void RestoreCompletedTransactions(IAPClientRestoreCompletedTransactionsDelegate? restored);
}
