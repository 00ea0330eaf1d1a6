using Brimhold.Sdk.Agreement;
using ORN.Core.Configuration;
using ORN.Core.Error;

namespace Brimhold.Sdk.Payment;

public delegate void OnInitializedDelegate();

/// <summary>Runs purchases in the player's store, from the game's request to its callback. Main thread only.</summary>
public class ORNInAppPurchaseClient
{
    private ORNPurchaseListener? purchaseListener;

    /// <param name="paymentChannel">The store's name at the publisher.</param>
    /// <param name="listener">Hears how purchases end.</param>
    /// <param name="onInitializedDelegate">May be called before this returns.</param>
    public void Initialize(ORNConfiguration configuration, ORNPaymentType paymentType, string paymentChannel, IAPItemsCacheManager cacheManager,
        IAPPlatformClient platformClient, ORNPurchaseListener? listener, OnInitializedDelegate? onInitializedDelegate)
    {
        purchaseListener = listener;
        onInitializedDelegate?.Invoke();
    }

    public void StartQueryPurchasesSchedule()
    {
    }

    public void Destroy() => purchaseListener = null;

    public void SetPurchaseOptionalListener(IORNPurchaseOptionalListener? listener)
    {
    }

    public void SetSubscriptionListener(ORNSubscriptionListener? listener)
    {
    }

    public void SetGameSupportMultipleRoles(bool gameSupportMultipleRoles)
    {
    }

    public void SetPurchaseDialog(ORNMockPurchaseDialog? dialog)
    {
    }

    public void Pay(ORNGameItem currentItem, int quantity, ORNPurchaseRestriction? restriction, ORNPaymentPayload? payload) => Refuse(payload);

    public void SubscribeTo(ORNGameItem currentItem, ORNPurchaseRestriction? restriction, ORNPaymentPayload? payload) => Refuse(payload);

    private void Refuse(ORNPaymentPayload? payload) => purchaseListener?.OnORNPurchaseFailed(
        ORNError.Error("120303"), ORNIAPTransactionHandleType.Processor, ORNPurchaseFailureType.Purchase, null, payload);
}
