using System;
using System.Collections.Generic;
using Brimhold.Sdk.Services;
using ORN.Core.Components;
using ORN.Core.Error;

namespace Brimhold.Sdk.Payment
{
    public delegate void ORNPaymentInited(ORNError error);

    public interface ORNPaymentItemsListener
    {
        void OnPaymentItemsLoadFinished(ORNError error, List<ORNGameItem>? gameItems);
        void OnLoadCachePaymentItemsFinished(List<ORNGameItem> gameItems);
    }

    public interface ORNPurchaseListener;

    public interface IORNPurchaseOptionalListener;

    public interface ORNInAppPurchase;

    /// <summary>There is no shop yet, which callers hear at once.</summary>
    public class ORNInAppPurchaseImpl : FutureModule, ORNInAppPurchase
    {
        public void Initialize(ORNPaymentInited? paymentInited, ORNPurchaseListener? purchaseListener, IORNPurchaseOptionalListener? purchaseOptionalListener) =>
            paymentInited?.Invoke(ORNError.Error("no_shop"));

        /// <returns>true when a load was running already, which then doesn't call the listener</returns>
        public bool LoadItems(List<string>? needItems, ORNPaymentItemsListener? listener)
        {
            listener?.OnPaymentItemsLoadFinished(ORNError.Error("no_shop"), null);
            return false;
        }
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
