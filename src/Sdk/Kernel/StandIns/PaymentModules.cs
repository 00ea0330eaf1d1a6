using System;
using System.Collections.Generic;
using Brimhold.Sdk.Services;
using ORN.Core.Components;
using ORN.Core.Error;
using ORN.Core.UI;

namespace Brimhold.Sdk.Payment
{
    public interface ORNInAppPurchase
    {
        void SetGameSupportMultipleRoles(bool gameSupportMultipleRoles);
        void SetPreferStandardPriceWhenFailover(bool isPreferStandardPriceWhenFailover);
        void SetSubscriptionListener(ORNSubscriptionListener? subscriptionListener);
        void SetPurchaseDialog(ORNMockPurchaseDialog? purchaseDialog);
        void Pay(ORNGameItem currentItem, ORNPurchaseRestriction? restriction, ORNPaymentPayload? payload);
        void SubscribeTo(ORNGameItem currentItem, ORNPurchaseRestriction? restriction, ORNPaymentPayload? payload);
        int GetPurchaseLimit();
        bool IsAvailable();
        void RestoreCompletedTransactions(ORNRestoreCompletedTransactionsDelegate? restoreCompletedTransactionsDelegate);
    }

    /// <summary>The shop starts and has nothing to sell yet.</summary>
    public class ORNInAppPurchaseImpl : FutureModule, ORNInAppPurchase
    {
        private ORNPurchaseListener? purchaseListener;

        /// <summary>How the start ends.</summary>
        internal static ORNError StartResult { get; set; } = ORNError.NoneError();

        public void Initialize(ORNPaymentInited? paymentInited, ORNPurchaseListener? purchaseListener, IORNPurchaseOptionalListener? purchaseOptionalListener)
        {
            this.purchaseListener = purchaseListener;
            paymentInited?.Invoke(StartResult);
        }

        /// <returns>true when a load was running already, which then doesn't call the listener</returns>
        public bool LoadItems(List<string>? needItems, ORNPaymentItemsListener? listener)
        {
            listener?.OnLoadCachePaymentItemsFinished([]);
            listener?.OnPaymentItemsLoadFinished(ORNError.NoneError(), []);
            return false;
        }

        public void SetGameSupportMultipleRoles(bool gameSupportMultipleRoles)
        {
        }

        public void SetPreferStandardPriceWhenFailover(bool isPreferStandardPriceWhenFailover)
        {
        }

        public void SetSubscriptionListener(ORNSubscriptionListener? subscriptionListener)
        {
        }

        public void SetPurchaseDialog(ORNMockPurchaseDialog? purchaseDialog)
        {
        }

        public void Pay(ORNGameItem currentItem, ORNPurchaseRestriction? restriction, ORNPaymentPayload? payload) => Refuse(payload);

        public void SubscribeTo(ORNGameItem currentItem, ORNPurchaseRestriction? restriction, ORNPaymentPayload? payload) => Refuse(payload);

        public int GetPurchaseLimit() => 0;

        public bool IsAvailable() => false;

        public void RestoreCompletedTransactions(ORNRestoreCompletedTransactionsDelegate? restoreCompletedTransactionsDelegate) =>
            restoreCompletedTransactionsDelegate?.Invoke(ORNError.NoneError());

        private void Refuse(ORNPaymentPayload? payload) => purchaseListener?.OnORNPurchaseFailed(
            ORNError.Error("no_shop"), ORNIAPTransactionHandleType.Processor, ORNPurchaseFailureType.Setup, null, payload);
    }
}

namespace ORN.Core.Components
{
    /// <summary>There is no shop yet.</summary>
    public class PaymentComponent : IComponent
    {
        public void PayItem(string itemId, int number, Action<ORNError, string>? resultDelegate) => resultDelegate?.Invoke(ORNError.Error("no_shop"), itemId);

        public void SendFraudGameItemsNotice()
        {
        }
    }
}
