using Brimhold.Engine;
using Brimhold.Sdk.Services;
using ORN.Core.Error;
using ORN.Core.UI;

namespace Brimhold.Sdk.Payment;

/// <summary>Hears once how a payment has ended.</summary>
public interface ORNGeneralPayResultListener
{
    void OnSuccess();
    void OnFailed(ORNError error);
    void OnRestriction(ORNPurchaseRestrictionRuleImposedOn imposedOn, ORNUIGeneralAction showRestrictionInfoAction);
}

/// <summary>Takes the place of a wallet while the game is being reviewed.</summary>
public class ORNMockPurchaseDialog : Behaviour;

/// <summary>Pays with a wallet of its own, outside the store.</summary>
public interface ORNAlipayPayment
{
    ORNGeneralPaymentItemsLoader GetGeneralPaymentItemsLoader();
    void SetPurchaseDialog(ORNMockPurchaseDialog? purchaseDialog);
    void Pay(ORNGameItem currentItem, ORNPurchaseRestriction? restriction, ORNPaymentPayload? payload, ORNGeneralPayResultListener listener);
}

/// <inheritdoc cref="ORNAlipayPayment"/>
public interface ORNWXPayment
{
    void SetPurchaseDialog(ORNMockPurchaseDialog? purchaseDialog);
    ORNGeneralPaymentItemsLoader GetGeneralPaymentItemsLoader();
    void Pay(ORNGameItem currentItem, string wxAppId, ORNPurchaseRestriction? restriction, ORNPaymentPayload? payload, ORNGeneralPayResultListener listener);
}

/// <summary>There are no wallets yet, which callers hear at once.</summary>
public abstract class FutureWallet(string channelName) : FutureModule
{
    public ORNGeneralPaymentItemsLoader GetGeneralPaymentItemsLoader() => new(Configuration, channelName);

    public void SetPurchaseDialog(ORNMockPurchaseDialog? purchaseDialog)
    {
    }

    protected static void Refuse(ORNGeneralPayResultListener listener) => listener.OnFailed(ORNError.Error("no_shop"));
}

public class ORNAlipayPaymentImpl() : FutureWallet("alipay"), ORNAlipayPayment
{
    public void Pay(ORNGameItem currentItem, ORNPurchaseRestriction? restriction, ORNPaymentPayload? payload, ORNGeneralPayResultListener listener) =>
        Refuse(listener);
}

public class ORNWXPaymentImpl() : FutureWallet("wechat"), ORNWXPayment
{
    public void Pay(ORNGameItem currentItem, string wxAppId, ORNPurchaseRestriction? restriction, ORNPaymentPayload? payload, ORNGeneralPayResultListener listener) =>
        Refuse(listener);
}
