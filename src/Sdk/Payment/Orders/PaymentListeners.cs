using System.Collections.Generic;
using ORN.Core.Error;
using ORN.Core.UI;

namespace Brimhold.Sdk.Payment;

/// <summary>How the shop's start has ended.</summary>
public delegate void ORNPaymentInited(ORNError error);

public delegate void ORNRestoreCompletedTransactionsDelegate(ORNError error);

public delegate void ORNPaymentLimitStateDelegate(ORNError error, List<ORNPaymentLimitStateResult>? results);

public interface ORNPaymentItemsListener
{
    void OnPaymentItemsLoadFinished(ORNError error, List<ORNGameItem>? gameItems);

    /// <summary>May come first, with the items that were kept.</summary>
    void OnLoadCachePaymentItemsFinished(List<ORNGameItem> gameItems);
}

/// <summary>How purchases end: those that the player makes, and those that were left over from before.</summary>
public interface ORNPurchaseListener
{
    void OnORNAquirePurchaseRestrictionAction(
        ORNPurchaseRestrictionRuleImposedOn restrictionRuleImposedOn, ORNUIGeneralAction? showRestrictionAction, ORNPaymentPayload? paymentPayload);
    void OnORNPurchaseSuccess(ORNIAPTransactionHandleType handleType, ORNIAPPurchase purchase, ORNPurchaseResult result, ORNPaymentPayload? paymentPayload);
    void OnORNPurchaseFailed(
        ORNError error, ORNIAPTransactionHandleType handleType, ORNPurchaseFailureType type, ORNIAPPurchase? purchase, ORNPaymentPayload? paymentPayload);
    void OnORNPurchaseCanceled();
    void OnORNPurchaseFailedDueToThePendingPurchaseOfTheSameItem(ORNError error, ORNGameItem? currentGameItem, ORNPaymentPayload? paymentPayload);
}

/// <summary>For games that want to hear of deliveries that were tried again.</summary>
public interface IORNPurchaseOptionalListener
{
    void OnORNPurchaseRedeliveryFinished(
        ORNIAPTransactionHandleType handleType, ORNIAPPurchase purchase, ORNPurchaseResult result, ORNPaymentPayload? paymentPayload);
    void OnORNPurchaseRedeliveryFailed(
        ORNError error, ORNIAPTransactionHandleType handleType, ORNPurchaseFailureType type, ORNIAPPurchase? purchase, ORNPaymentPayload? paymentPayload);
}

public interface ORNSubscriptionListener
{
    /// <param name="insteadConsumableItem">What the player can buy all the same; null when there is nothing.</param>
    void OnORNAlreadySubscribed(ORNGameItem gameItem, ORNGameItem? insteadConsumableItem, ORNSubscriptionPayload? subscriptionPayload);
    void OnORNSubscriptionShouldMakeRecurringPaymentsInstead(ORNGameItem gameItem, ORNSubscriptionPayload? subscriptionPayload);
}
