using Brimhold.Engine;
using ORN.Core.Components;
using ORN.Core.Error;

namespace Brimhold.Sdk.Payment;

// How purchases end. The purchase is over before the game hears of it, so that its listener can begin the next one.
public partial class ORNInAppPurchaseClient
{
    /// <summary>The store's code for a player who doesn't want to.</summary>
    private const string Cancelled = "-3";

    /// <summary>In seconds.</summary>
    private const int Patience = 45;

    /// <param name="context">null for a purchase that the player isn't making now</param>
    /// <returns>false when the purchase has ended before: the game hears of one end only</returns>
    private bool FlagEndPurchasing(PurchaseContext? context) => context == null || running.Remove(context);

    /// <summary>
    /// A store may forget a purchase that the player has left. When he wants the item again after a while, the new purchase takes its place, and the
    /// game hears only of that one. Should the first one be paid all the same, its goods come, too.
    /// </summary>
    private bool GiveUp(PurchaseContext context)
    {
        if (context.Purchase != null || Time.UnscaledTime - context.Began < Patience)
            return false;
        context.IsGivenUp = true;
        LogPayEndEvent(context, "", "The store is silent");
        return running.Remove(context);
    }

    private void OnORNPurchaseFinished(
        PurchaseContext? context, ORNIAPTransactionHandleType handleType, string? userId, ORNIAPPurchase purchase, ORNPaymentDeliveryState state)
    {
        if (!FlagEndPurchasing(context))
            return;
        var result = new ORNPurchaseResult { deliveryState = state, item = cacheManager.GetGameItem(purchase.sku), userId = userId };
        if (context != null)
        {
            (result.userId, result.payload, result.quantity) = (context.UserId, context.OriginalPayload(), context.Quantity);
            (result.traceId, result.restriction) = (context.TraceId, context.Restriction);
        }
        LogPayEndEvent(context, purchase.orderId, "Purchase finished");
        if (handleType == Processor)
            purchaseListener?.OnORNPurchaseSuccess(Processor, purchase, result, context?.OriginalPayload());
        purchaseOptionalListener?.OnORNPurchaseRedeliveryFinished(handleType, purchase, result, context?.OriginalPayload());
    }

    private void OnPurchaseFailed(
        PurchaseContext? context, ORNError error, ORNIAPTransactionHandleType handleType, ORNPurchaseFailureType type, ORNIAPPurchase? purchase)
    {
        if (!FlagEndPurchasing(context))
            return;
        LogPayFailEvent(context, purchase?.orderId ?? "", error);
        if (error.GetBaseErrorCode() == Cancelled)
        {
            LogPayEndEvent(context, "", "PurchaseCanceled:" + error.GetReadableUniqueCode());
            purchaseListener?.OnORNPurchaseCanceled();
            return;
        }
        LogPayEndEvent(context, purchase?.orderId ?? "", "PurchaseFailed:" + error.GetReadableUniqueCode());
        if (handleType == Processor)
            purchaseListener?.OnORNPurchaseFailed(error, Processor, type, purchase, context?.OriginalPayload());
        purchaseOptionalListener?.OnORNPurchaseRedeliveryFailed(error, handleType, type, purchase, context?.OriginalPayload());
    }

    private void OnPurchaseCanceled(PurchaseContext context, ORNError cause)
    {
        if (!FlagEndPurchasing(context))
            return;
        var error = ORNError.Error("120309", "purchase flow cancel", cause.GetBaseErrorCode() is "" or "0" ? null : cause.GetUnderlyingException());
        LogPayFailEvent(context, "", error);
        LogPayEndEvent(context, "", "PurchaseCanceled:" + error.GetReadableUniqueCode());
        purchaseListener?.OnORNPurchaseCanceled();
    }

    private void OnAquirePurchasRestriction(PurchaseContext context, ORNPurchaseRestrictionRuleImposedOn rule)
    {
        if (!FlagEndPurchasing(context))
            return;
        LogPayEndEvent(context, "", "OnAquirePurchaseRestriction");
        purchaseListener?.OnORNAquirePurchaseRestrictionAction(rule, _ => PaymentHelper.ShowRestrictionAction(rule), context.OriginalPayload());
    }

    private void OnORNAlreadySubscribed(PurchaseContext context, ORNError error, ORNGameItem item, ORNSubscriptionPayload payload)
    {
        if (!FlagEndPurchasing(context))
            return;
        LogPayFailEvent(context, "", error);
        LogPayEndEvent(context, "", "AlreadySubscribed:" + error.GetReadableUniqueCode());
        subscriptionListener?.OnORNAlreadySubscribed(item, cacheManager.GetAssociatedConsumeGameItem(item.ID), payload);
    }

    /// <summary>He wanted an item that stands for the subscription.</summary>
    private void OnORNAlreadySubscribed(PurchaseContext context, ORNError error)
    {
        if (!FlagEndPurchasing(context))
            return;
        var item = context.GameItem;
        LogPayFailEvent(context, item.ID, error);
        LogPayEndEvent(context, "", $"PreSubscribe error:{error.GetCode()} - message:{error.GetMessage()} - baseCode:{error.GetBaseErrorCode()}");
        subscriptionListener?.OnORNAlreadySubscribed(cacheManager.GetGameItem(item.ID) ?? item, cacheManager.GetAssociatedConsumeGameItem(item.ID), null);
    }

    private void OnORNSubscriptionShouldMakeRecurringPaymentsInstead(
        PurchaseContext context, ORNError error, ORNGameItem item, ORNSubscriptionPayload payload)
    {
        if (subscriptionListener == null)
        {
            OnPurchaseFailed(context, ORNError.Error("120327"), Processor, ORNPurchaseFailureType.Purchase, null);
            return;
        }
        if (!FlagEndPurchasing(context))
            return;
        LogPayFailEvent(context, "", error);
        LogPayEndEvent(context, "", "Make recurring payments instead");
        subscriptionListener.OnORNSubscriptionShouldMakeRecurringPaymentsInstead(item, payload);
    }

    private void LogPayEndEvent(PurchaseContext? context, string orderId, string message)
    {
        if (context != null)
            ComponentManager.EventCmpt().LogPayEndEvent(context.TraceId, paymentType.ToString(), context.GetItemId(), orderId, message);
    }

    private void LogPayFailEvent(PurchaseContext? context, string orderId, ORNError error)
    {
        if (context != null)
            ComponentManager.EventCmpt().LogPayFailEvent(paymentType.ToString(), context.GetItemId(), orderId, error);
    }
}
