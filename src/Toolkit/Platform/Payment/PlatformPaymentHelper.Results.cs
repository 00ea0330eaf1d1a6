using System;
using Brimhold.Engine;
using Brimhold.Sdk.Payment;
using ORN.Core.Error;
using ORN.Core.UI;
using Plateform;
using Quarn.Runtime;

namespace Script.Game.Helpers;

// How purchases end.
public static partial class PlatformPaymentHelper
{
    /// <summary>What the game does about it. Each may be null.</summary>
    [HiddenFromScripts]
    public sealed class OnPaymentListener
    {
        public Action<ORNIAPPurchase, ORNIAPTransactionHandleType, ORNPurchaseResult>? onSuccess;
        public Action<ORNError, ORNIAPTransactionHandleType, ORNPurchaseFailureType, ORNIAPPurchase?>? onFailed;

        /// <summary>The action shows the player which limit he has met.</summary>
        public Action<ORNPurchaseRestrictionRuleImposedOn, ORNUIGeneralAction?>? onPaymentFailedDueToRestriction;

        /// <summary>The second item is what he can buy instead.</summary>
        public Action<ORNGameItem, ORNGameItem?, ORNSubscriptionPayload?>? onPaymentFailedDueToSubscriptionAlready;
        public Action? onCancel;

        /// <summary>The subscription's id.</summary>
        public Action<string, ORNSubscriptionPayload?>? onShouldMakePurchaseInsteadOfSubscriptionFailed;
        public Action<ORNError>? onLastPaymentUncomplete;
    }

    /// <summary>Hears it from the SDK, logs it and tells the game's listener.</summary>
    internal sealed class OnCompletePaymentListener : ORNPurchaseListener, ORNSubscriptionListener
    {
        public void OnORNAquirePurchaseRestrictionAction(
            ORNPurchaseRestrictionRuleImposedOn restrictionRuleImposedOn, ORNUIGeneralAction? showRestrictionAction, ORNPaymentPayload? paymentPayload)
        {
            LogPayload(paymentPayload);
            sOnPaymentListener?.onPaymentFailedDueToRestriction?.Invoke(restrictionRuleImposedOn, showRestrictionAction);
        }

        public void OnORNPurchaseSuccess(
            ORNIAPTransactionHandleType handleType, ORNIAPPurchase purchase, ORNPurchaseResult result, ORNPaymentPayload? paymentPayload)
        {
            ViewUtil.HideLoading();
            Log.Info($"OnORNPurchaseSuccess:{handleType}");
            LogPayload(paymentPayload);
            Log.Info($"onPaymentFinished {purchase.orderId}, state {result.GetDeliveryState()}");
            sOnPaymentListener?.onSuccess?.Invoke(purchase, handleType, result);
        }

        public void OnORNPurchaseFailed(
            ORNError error, ORNIAPTransactionHandleType handleType, ORNPurchaseFailureType type, ORNIAPPurchase? purchase, ORNPaymentPayload? paymentPayload)
        {
            LogPayload(paymentPayload);
            Log.Error($"onORNPurchaseFailed ({handleType}):{error.GetReadableUniqueCode()} —— {error.GetMessage()}");
            sOnPaymentListener?.onFailed?.Invoke(error, handleType, type, purchase);
        }

        public void OnORNPurchaseCanceled()
        {
            Log.Info("OnORNPurchaseCanceled");
            sOnPaymentListener?.onCancel?.Invoke();
        }

        public void OnORNPurchaseFailedDueToThePendingPurchaseOfTheSameItem(ORNError error, ORNGameItem? currentGameItem, ORNPaymentPayload? paymentPayload)
        {
            LogPayload(paymentPayload);
            Log.Info("OnORNPurchaseLastPurchaseUncomplete:" + error.GetCode());
            sOnPaymentListener?.onLastPaymentUncomplete?.Invoke(error);
        }

        public void OnORNAlreadySubscribed(ORNGameItem gameItem, ORNGameItem? insteadConsumableItem, ORNSubscriptionPayload? subscriptionPayload)
        {
            Log.Info("insteadConsumableItem id : " + insteadConsumableItem?.ID);
            sOnPaymentListener?.onPaymentFailedDueToSubscriptionAlready?.Invoke(gameItem, insteadConsumableItem, subscriptionPayload);
        }

        /// <summary>The player is to buy the ordinary item that matches, which may be new in the shop.</summary>
        public void OnORNSubscriptionShouldMakeRecurringPaymentsInstead(ORNGameItem gameItem, ORNSubscriptionPayload? subscriptionPayload)
        {
            Log.Info("onORNSubscriptionShouldMakeRecurringPaymentsInstead:" + gameItem.ID);
            LoadItems(_ => sOnPaymentListener?.onShouldMakePurchaseInsteadOfSubscriptionFailed?.Invoke(gameItem.ID, subscriptionPayload));
        }

        private static void LogPayload(ORNPaymentPayload? payload)
        {
            if (payload == null)
                return;
            Log.Info($"GetPayload:paymentPayload GetCharId:{payload.GetCharId()}, GetServerId:{payload.GetServerId()}");
            foreach (var (key, value) in payload.GetVaules())
                Log.Info($"GetPayload:paymentPayload key:{key},value:{value}");
        }
    }
}
