using Brimhold.Sdk.Agreement;

namespace Brimhold.Sdk.Payment;

/// <summary>The shop as the game sees it. How purchases end, the listener hears that was given at the shop's start.</summary>
public interface ORNInAppPurchase
{
    /// <inheritdoc cref="ORNInAppPurchaseClient.SetGameSupportMultipleRoles"/>
    void SetGameSupportMultipleRoles(bool gameSupportMultipleRoles);
    void SetPreferStandardPriceWhenFailover(bool isPreferStandardPriceWhenFailover);
    void SetSubscriptionListener(ORNSubscriptionListener? subscriptionListener);
    void SetPurchaseDialog(ORNMockPurchaseDialog? purchaseDialog);

    /// <inheritdoc cref="ORNInAppPurchaseClient.Pay(ORNGameItem, int, ORNPurchaseRestriction?, ORNPaymentPayload?)"/>
    void Pay(ORNGameItem currentItem, ORNPurchaseRestriction? restriction, ORNPaymentPayload? payload);

    /// <inheritdoc cref="Pay"/>
    void SubscribeTo(ORNGameItem currentItem, ORNPurchaseRestriction? restriction, ORNPaymentPayload? payload);

    /// <returns>flags of <see cref="ORNPaymentPurchaseLimitation"/></returns>
    int GetPurchaseLimit();

    /// <summary>The store has started.</summary>
    bool IsAvailable();
    void RestoreCompletedTransactions(ORNRestoreCompletedTransactionsDelegate? restoreCompletedTransactionsDelegate);
}
