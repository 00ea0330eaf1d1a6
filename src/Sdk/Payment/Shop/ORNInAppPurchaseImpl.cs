using System.Collections.Generic;
using Brimhold.Sdk.Agreement;
using ORN.Core.Components;
using ORN.Core.Components.Module;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Foundation.Log;
using ORN.Modules.Internal.Wrapper;

namespace Brimhold.Sdk.Payment;

/// <summary>Chooses the store, starts it, and brings together who loads its items and who buys them. Main thread only.</summary>
public class ORNInAppPurchaseImpl : AbstractModuleBase, ORNInAppPurchase
{
    private const string TAG = "ORNInAppPurchaseImpl";
    private const string NoStore = "120303", NotLoggedIn = "120105";

    private readonly ORNPaymentType paymentType;
    private readonly IAPPlatformClient platformClient;
    private readonly ORNInAppPurchaseClient inAppPurchaseClient = new();
    private readonly IAPItemsCacheManager cacheManager;

    /// <summary>The store's names at the publisher: for its items, and for purchases.</summary>
    private readonly string loadItemsChannelName, purchaseChannelName;

    /// <summary>That of the player for whom items were loaded last.</summary>
    private IAPItemsLoadingManager? manager;
    private string prevUserId = "";
    private ORNPurchaseListenerProxy? purchaseListener;
    private Repayment? repayment;
    private bool isDestroyed;

    public ORNInAppPurchaseImpl()
    {
        paymentType = Configuration.PaymentServiceEnumeration switch
        {
            ORNPaymentServiceEnumeration.Default => ModulesConfigWrapper.GetDefaultPaymentType(),
            >= ORNPaymentServiceEnumeration.GooglePlay and <= ORNPaymentServiceEnumeration.RuStore and var service => (ORNPaymentType)service,
            _ => ORNPaymentType.GooglePlay,
        };
        UniformLogger.Info(TAG, $"paymentType:{paymentType}");
        loadItemsChannelName = paymentType switch
        {
            ORNPaymentType.IOS => "apple",
            ORNPaymentType.Huawei => "huawei",
            ORNPaymentType.Samsung => "samsung",
            ORNPaymentType.Steam => "steam",
            ORNPaymentType.Xiaomi => "xiaomi",
            ORNPaymentType.RuStore => "rustore",
            _ => "android",
        };
        purchaseChannelName = Configuration.InComplianceReview() ? "Approval" : loadItemsChannelName;
        cacheManager = PaymentConfiguration.SharedInstance().GetIAPItemsCacheManager();
        platformClient = new IAPPlatformClient(paymentType, Configuration);
        PaymentConfiguration.Destory(); // this shop has its cache for itself
    }

    /// <summary>
    /// Starts the store. Calls back once, after which the shop can sell or not. A store that isn't ready yet is tried again whenever items are loaded,
    /// and the shop begins to sell as soon as it has started.
    /// </summary>
    public void Initialize(ORNPaymentInited? paymentInited, ORNPurchaseListener? purchaseListener, IORNPurchaseOptionalListener? purchaseOptionalListener)
    {
        repayment = new Repayment();
        ComponentManager.PaymentCmpt().EnableInternalPaymentProxy();
        ComponentManager.PaymentCmpt().SetRepayment(repayment);
        this.purchaseListener = new ORNPurchaseListenerProxy(purchaseListener);
        platformClient.StartedLater = Open;
        platformClient.Init(error =>
        {
            if (isDestroyed)
                return;
            if (platformClient.IsAvailable)
            {
                Open();
            }
            else
            {
                ComponentManager.EventCmpt().LogPayEndEvent("", paymentType.ToString(), "", "", "Initialize error:" + error.GetReadableUniqueCode());
                Tell(error);
            }
            repayment.Initialize();
        });

        void Open()
        {
            if (inAppPurchaseClient.IsInitialized)
                return;
            inAppPurchaseClient.Initialize(Configuration, paymentType, purchaseChannelName, cacheManager, platformClient, this.purchaseListener, () =>
            {
                if (paymentType != ORNPaymentType.Samsung)
                    inAppPurchaseClient.StartQueryPurchasesSchedule();
                inAppPurchaseClient.SetPurchaseOptionalListener(new ORNPurchaseOptionalListenerProxy(purchaseOptionalListener));
                Tell(ORNError.NoneError());
            });
        }

        void Tell(ORNError error)
        {
            var told = paymentInited;
            paymentInited = null;
            told?.Invoke(error);
        }
    }

    /// <inheritdoc cref="LoadItems(string, List{string}?, ORNPaymentItemsListener?)"/>
    public bool LoadItems(List<string>? needItems, ORNPaymentItemsListener? listener) => LoadItems(loadItemsChannelName, needItems, listener);

    /// <param name="needItems">Item ids; null for all.</param>
    /// <returns>true when a load was running already, which doesn't call the listener</returns>
    public bool LoadItems(string channelName, List<string>? needItems, ORNPaymentItemsListener? listener)
    {
        var proxy = new ORNPaymentItemsListenerProxy(listener);
        UniformLogger.Info(TAG, $"--- channelName:{channelName} needItems:{needItems?.Count}");
        if (CurrentSession?.GetUserId() is not { Length: > 0 } userId)
        {
            proxy.OnPaymentItemsLoadFinished(ORNError.Error(NotLoggedIn), null);
            return false;
        }
        if (userId != prevUserId)
        {
            manager?.Destroy();
            (manager, prevUserId) = (null, userId);
        }
        manager ??= new IAPItemsLoadingManager(Configuration, channelName, userId, platformClient, cacheManager);
        return manager.LoadItems(needItems, proxy);
    }

    public void SetGameSupportMultipleRoles(bool gameSupportMultipleRoles) => inAppPurchaseClient.SetGameSupportMultipleRoles(gameSupportMultipleRoles);

    public void SetPreferStandardPriceWhenFailover(bool isPreferStandardPriceWhenFailover)
    {
        UniformLogger.Info(TAG, $"setPreferStandardPriceWhenFailover:{isPreferStandardPriceWhenFailover}");
        PaymentConfiguration.SharedInstance().SetPreferStandardPriceWhenFailover(isPreferStandardPriceWhenFailover);
    }

    public void SetSubscriptionListener(ORNSubscriptionListener? subscriptionListener) =>
        inAppPurchaseClient.SetSubscriptionListener(subscriptionListener == null ? null : new ORNSubscriptionListenerProxy(subscriptionListener));

    public void SetPurchaseDialog(ORNMockPurchaseDialog? purchaseDialog) => inAppPurchaseClient.SetPurchaseDialog(purchaseDialog);

    public void Pay(ORNGameItem currentItem, ORNPurchaseRestriction? restriction, ORNPaymentPayload? payload)
    {
        if (CanBuy(payload))
            inAppPurchaseClient.Pay(currentItem, 1, restriction, payload);
    }

    public void SubscribeTo(ORNGameItem currentItem, ORNPurchaseRestriction? restriction, ORNPaymentPayload? payload)
    {
        if (CanBuy(payload))
            inAppPurchaseClient.SubscribeTo(currentItem, restriction, payload);
    }

    public int GetPurchaseLimit() => manager?.GetPurchaseLimit() ?? 0;

    public bool IsAvailable() => platformClient.IsAvailable;

    public void RestoreCompletedTransactions(ORNRestoreCompletedTransactionsDelegate? restoreCompletedTransactionsDelegate)
    {
        if (platformClient.IsAvailable)
            platformClient.RestoreCompletedTransactions(error => restoreCompletedTransactionsDelegate?.Invoke(error));
        else
            restoreCompletedTransactionsDelegate?.Invoke(ORNError.Error(NoStore));
    }

    public override void Destroy()
    {
        isDestroyed = true;
        inAppPurchaseClient.Destroy();
        manager?.Destroy();
        platformClient.Destroy();
    }

    private bool CanBuy(ORNPaymentPayload? payload)
    {
        if (inAppPurchaseClient.IsInitialized)
            return true;
        purchaseListener?.OnORNPurchaseFailed(
            ORNError.Error(NoStore), ORNIAPTransactionHandleType.Processor, ORNPurchaseFailureType.Setup, null, payload);
        return false;
    }
}
