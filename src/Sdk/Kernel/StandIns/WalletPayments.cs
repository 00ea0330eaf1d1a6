using System.Collections.Generic;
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

/// <param name="purchaseLimit">Which limits the player has met, as flags.</param>
public delegate void ORNGeneralPaymentLoadedItemsDelegate(ORNError error, List<ORNGameItem>? items, int purchaseLimit);

/// <summary>There is nothing to buy yet, which callers hear at once.</summary>
public class ORNGeneralPaymentItemsLoader
{
    public void Load(ORNGeneralPaymentLoadedItemsDelegate? handler) => handler?.Invoke(ORNError.Error("no_shop"), null, 0);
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
public abstract class FutureWallet : FutureModule
{
    private readonly ORNGeneralPaymentItemsLoader loader = new();

    public ORNGeneralPaymentItemsLoader GetGeneralPaymentItemsLoader() => loader;

    public void SetPurchaseDialog(ORNMockPurchaseDialog? purchaseDialog)
    {
    }

    protected static void Refuse(ORNGeneralPayResultListener listener) => listener.OnFailed(ORNError.Error("no_shop"));
}

public class ORNAlipayPaymentImpl : FutureWallet, ORNAlipayPayment
{
    public void Pay(ORNGameItem currentItem, ORNPurchaseRestriction? restriction, ORNPaymentPayload? payload, ORNGeneralPayResultListener listener) =>
        Refuse(listener);
}

public class ORNWXPaymentImpl : FutureWallet, ORNWXPayment
{
    public void Pay(ORNGameItem currentItem, string wxAppId, ORNPurchaseRestriction? restriction, ORNPaymentPayload? payload, ORNGeneralPayResultListener listener) =>
        Refuse(listener);
}
