/*
 * Takes a payment from Initialize through Pay to the answer of the purchase client, which reports
 * back through the ORNPurchaseListener methods. These go through Tell, which compares the item
 * with the current one and passes the outcome to the delegate given to Pay. The state guards the
 * set-up: Pay is refused until that has finished, and Destroy takes it back to the start. The
 * current item and its delegate are set together and cleared together.
 */
using ORN.Core.Components;
using ORN.Core.Error;
using ORN.Core.UI;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <summary>Sells items with which players pay back, one at a time, through a store client of its own.</summary>
public class Repayment : ORNPurchaseListener, PaymentComponent.IRepayment
{
    private const string TAG = "Repayment";

    private State state;
    /// <summary>
    /// Stays null when the set-up finds no store, which is why Pay checks it as well as the state.
    /// </summary>
    private ORNInAppPurchaseClient? inAppPurchaseClient;
    private IAPPlatformClient? platformClient;
    /// <summary>
    /// Empty while nothing is being paid for.
    /// </summary>
    private string currentItemId = "";
    private PaymentComponent.OnRepaymentResultDelegate? onRepaymentResultDelegate;

    private enum State
    {
        New,
        Initializing,

        /// <summary>Whether or not there is a store.</summary>
        Initialized,
    }

    private bool IsInitializeOK => state == State.Initialized;

    public void Initialize()
    {
        if (state != State.New)
        {
            UniformLogger.Debug(TAG, $"InitializeState : {state}");
            return;
        }
        state = State.Initializing;
        var configuration = ComponentManager.DataCenterCmpt().Configuration;
        var cacheManager = PaymentConfiguration.SharedInstance().GetIAPItemsCacheManager();
        // Stored before Init is called, because the callback compares its store with this field
        // and may come at once.
        var store = platformClient = new IAPPlatformClient(ORNPaymentType.IOS, configuration);
        store.Init(error =>
        {
            if (store != platformClient)
                return; // destroyed meanwhile
            if (!store.IsAvailable)
            {
                // Counts as set up, so further calls to Initialize don't look for a store again
                // until Destroy. Pay answers 120303 meanwhile, as there is no purchase client.
                state = State.Initialized;
                return;
            }
            // The error from the store's set-up is judged only once the purchase client reports
            // that it is ready. If there was one, the state goes back to New and the next
            // Initialize starts over.
            inAppPurchaseClient = new ORNInAppPurchaseClient();
            inAppPurchaseClient.Initialize(configuration, ORNPaymentType.IOS, "apple", cacheManager, store, this,
                () => state = error.IsOccurred() ? State.New : State.Initialized);
        });
    }

    public void Pay(string itemId, int number, PaymentComponent.OnRepaymentResultDelegate? onRepaymentResultDelegate)
    {
        if (!IsInitializeOK || inAppPurchaseClient == null)
        {
            onRepaymentResultDelegate?.Invoke(ORNError.Error("120303"), itemId);
            return;
        }
        (this.onRepaymentResultDelegate, currentItemId) = (onRepaymentResultDelegate, itemId);
        UniformLogger.Info(TAG, $"Repay{itemId} number: {number}");
        // Item and delegate are in place by now, so even an answer given during this call finds
        // them.
        inAppPurchaseClient.Pay(new ORNGameItem { ID = itemId }, number, null, new ORNPaymentPayload("", 0));
    }

    public void Destroy()
    {
        inAppPurchaseClient?.Destroy();
        platformClient?.Destroy();
        (inAppPurchaseClient, platformClient, state) = (null, null, State.New);
        // A payment under way is forgotten here without an answer to its delegate.
        OnPayFinish();
    }

    public void OnORNAquirePurchaseRestrictionAction(
        ORNPurchaseRestrictionRuleImposedOn restrictionRuleImposedOn, ORNUIGeneralAction? showRestrictionAction, ORNPaymentPayload? paymentPayload) =>
        Tell(nameof(OnORNAquirePurchaseRestrictionAction), currentItemId, ORNError.Error("120316"));

    /// <summary>
    /// Leaves the item and the delegate in place, unlike a cancellation or a failure, so a further
    /// answer for the same item is still passed on. The ID is that of the purchase itself, so the
    /// success of some other item is dropped by Tell.
    /// </summary>
    public void OnORNPurchaseSuccess(
        ORNIAPTransactionHandleType handleType, ORNIAPPurchase purchase, ORNPurchaseResult result, ORNPaymentPayload? paymentPayload) =>
        Tell(nameof(OnORNPurchaseSuccess), purchase.sku, ORNError.NoneError());

    public void OnORNPurchaseCanceled() => Tell(nameof(OnORNPurchaseCanceled), currentItemId, ORNError.Error("120309"), true);

    /// <summary>Without a purchase it has failed before the store sold anything, and is the current one.</summary>
    public void OnORNPurchaseFailed(
        ORNError error, ORNIAPTransactionHandleType handleType, ORNPurchaseFailureType type, ORNIAPPurchase? purchase, ORNPaymentPayload? paymentPayload) =>
        Tell(nameof(OnORNPurchaseFailed), purchase?.sku ?? currentItemId, error, true);

    public void OnORNPurchaseFailedDueToThePendingPurchaseOfTheSameItem(ORNError error, ORNGameItem? currentGameItem, ORNPaymentPayload? paymentPayload) =>
        Tell(nameof(OnORNPurchaseFailedDueToThePendingPurchaseOfTheSameItem), currentGameItem?.ID, error, true);

    /// <summary>Answers, if the item is the one that is being paid for.</summary>
    /// <param name="isEnd">Then whoever hears it can pay for the next one at once.</param>
    private void Tell(string what, string? itemId, ORNError error, bool isEnd = false)
    {
        UniformLogger.Info(TAG, $"{what} : {currentItemId}");
        if (currentItemId.Length == 0 || itemId != currentItemId)
            return;
        var tell = onRepaymentResultDelegate;
        // Cleared before the delegate is called, hence the copy. If A fails and its delegate pays
        // for B at once, clearing afterwards would wipe out B's item and delegate, and B's answer
        // would be dropped.
        if (isEnd)
            OnPayFinish();
        tell?.Invoke(error, itemId);
    }

    private void OnPayFinish() => (onRepaymentResultDelegate, currentItemId) = (null, "");
}
