/*
 * Holds two replaceable halves of the repayment feature, one that announces the items and one that
 * takes the payment, and forwards each public call to whichever is in place. Both begin as bridge
 * versions that hand the work to native code; EnableInternalPaymentProxy and SetRepayment replace
 * them independently of each other. The managed item side keeps what NoticeFraudGameItems gave it,
 * so SendFraudGameItemsNotice has something to post again only after that call. OnInit puts both
 * bridge versions back, so a replacement has to come after it.
 */
using System;
using System.Collections.Generic;
using System.Globalization;
using System.Linq;
using Brimhold.Sdk.Payment;
using ORN.Bridge.Common;
using ORN.Core.Components.VO;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace ORN.Core.Components;

/// <summary>
/// Lets players pay again for what they got through a fraud: it tells the SDK's native side of the items for that, and sells them at its
/// request. Until the game has a shop, the native side sees to both itself.
/// </summary>
public class PaymentComponent : IComponent
{
    private const string TAG = "PaymentComponent";

    private LoadItemsProxy loadItemsProxy = new ExternalLoadItemsProxy();
    private IRepayment? repayment = new ExternalRepayment();

    /// <param name="error">None when the item is paid.</param>
    public delegate void OnRepaymentResultDelegate(ORNError error, string itemId);

    public interface LoadItemsProxy
    {
        /// <summary>Tells of the items once more.</summary>
        void SendFraudGameItemsNotice();
        void NoticeFraudGameItems(List<ORNGameItem>? inAppItems);
    }

    public interface IRepayment
    {
        void Initialize();
        void Pay(string itemId, int number, OnRepaymentResultDelegate? onRepaymentResultDelegate);
        void Destroy();
    }

    public void OnInit(ComponentManager manager, ComponentInitializationParameters parameters) =>
        (loadItemsProxy, repayment) = (new ExternalLoadItemsProxy(), new ExternalRepayment());

    /// <summary>
    /// The destroyed repayment stays in place. PayItem can still use it, because it calls
    /// Initialize before each payment.
    /// </summary>
    public void Reset() => repayment?.Destroy();

    public void EnableInternalPaymentProxy() => loadItemsProxy = new InternalLoadItemsProxy();

    public void SetRepayment(IRepayment repayment) => this.repayment = repayment;

    public void PayItem(string itemId, int number, OnRepaymentResultDelegate? onRepaymentResultDelegate)
    {
        UniformLogger.Info(TAG, $"Pay Item : {itemId} number: {number}");
        // Called before each payment, so an implementation has to bear repeated calls. The set-up
        // need not be finished on return: Repayment answers a Pay that comes too early with
        // 120303.
        repayment?.Initialize();
        repayment?.Pay(itemId, number, onRepaymentResultDelegate);
    }

    public void SendFraudGameItemsNotice() => loadItemsProxy.SendFraudGameItemsNotice();

    public void NoticeFraudGameItems(List<ORNGameItem>? inAppItems) => loadItemsProxy.NoticeFraudGameItems(inAppItems);

    private sealed class ExternalLoadItemsProxy : LoadItemsProxy
    {
        public void SendFraudGameItemsNotice() => ORNBridge.ExecuteCommonBridge("payment://paymentV2/item/notify_fraud_items",
            new Dictionary<string, string> { ["payment_type"] = nameof(ORNPaymentType.IOS) }, null);

        public void NoticeFraudGameItems(List<ORNGameItem>? inAppItems)
        {
        }
    }

    private sealed class InternalLoadItemsProxy : LoadItemsProxy
    {
        private const int RepaymentItem = 11;

        /// <summary>
        /// Already filtered and described for the notification. The list is replaced as a whole and
        /// not changed in place, so one that was posted earlier keeps its contents.
        /// </summary>
        private List<Dictionary<string, string>> fraudGameItemsT = [];

        public void NoticeFraudGameItems(List<ORNGameItem>? inAppItems)
        {
            // Null or empty input posts nothing and leaves the earlier list as it was, ready to be
            // sent again.
            if (inAppItems is not { Count: > 0 })
            {
                UniformLogger.Debug(TAG, "NoticeGameItems item size: 0");
                return;
            }
            // If three items come in and none has category 11, the list becomes empty and is
            // posted all the same. A later SendFraudGameItemsNotice then only logs.
            fraudGameItemsT = [.. inAppItems.Where(item => item.category == RepaymentItem).Select(Describe)];
            Post();
        }

        public void SendFraudGameItemsNotice()
        {
            if (fraudGameItemsT.Count > 0)
                Post();
            else
                UniformLogger.Debug(TAG, "SendFraudGameItemsNotice item size: 0");
        }

        /// <summary>
        /// With an in-store price, the amount goes out as a bare number such as 4.99, always with a
        /// point because of the invariant culture, and symbol and code travel apart. Without one,
        /// the price is the text of the price tag, the symbol is empty and the code comes from the
        /// standard price, so a receiver can't count on a number.
        /// </summary>
        private static Dictionary<string, string> Describe(ORNGameItem item)
        {
            var pricing = item.GetPricing();
            var isInStore = pricing.IsInStorePriceAvailable();
            return new()
            {
                ["productId"] = item.ID,
                ["price"] = isInStore ? pricing.GetInStorePrice().GetAmount().ToString(CultureInfo.InvariantCulture) : pricing.GetPriceTag().GetText() ?? "",
                ["currencySymbol"] = isInStore ? item.GetPurchase().GetPlatformPriceCurrencySymbol() ?? "" : "",
                ["currencyCode"] = (isInStore ? pricing.GetInStorePrice() : pricing.GetStandardPrice(null)).GetCurrency() ?? "",
            };
        }

        private void Post() => ComponentManager.NotificationCenterCmpt().PostNotificationEasy(NotificationNames.FraudItemsLoaded, fraudGameItemsT);
    }

    private sealed class ExternalRepayment : IRepayment
    {
        public void Initialize() => UniformLogger.Debug(TAG, "external repayment");

        public void Pay(string itemId, int number, OnRepaymentResultDelegate? onRepaymentResultDelegate) =>
            ORNBridge.ExecuteCommonBridge("payment://paymentV2/item/fraud_pay", new Dictionary<string, string>
            {
                ["productId"] = itemId,
                ["number"] = number.ToString(CultureInfo.InvariantCulture),
                ["payment_type"] = ((int)ORNPaymentType.IOS).ToString(CultureInfo.InvariantCulture),
            }, result =>
            {
                // A null result ends here, and the delegate isn't called.
                if (result == null)
                    return;
                ORNError error;
                string paidItem;
                // Both parts are read even if the answer tells of a failure. One with an error but
                // no data throws KeyNotFoundException, and is told as 1001 with an empty item ID.
                try
                {
                    var answer = (Dictionary<string, Dictionary<string, string>>)result;
                    (error, paidItem) = (ORNError.Error(answer["error"]["code"], answer["error"]["message"]), answer["data"]["productId"]);
                }
                catch (Exception e) when (e is InvalidCastException or KeyNotFoundException)
                {
                    UniformLogger.Error(TAG, "PayItem error ", e);
                    (error, paidItem) = (ORNError.Error("1001"), "");
                }
                // Stands outside the try block, so that an exception from the delegate isn't taken
                // for a malformed answer.
                onRepaymentResultDelegate?.Invoke(error, paidItem);
            });

        /// <summary>
        /// Nothing is held between payments, so there is nothing to release.
        /// </summary>
        public void Destroy()
        {
        }
    }
}
