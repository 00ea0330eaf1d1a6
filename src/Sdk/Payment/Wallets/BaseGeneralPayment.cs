using System.Globalization;
using Brimhold.Sdk.Account;
using Brimhold.Sdk.Agreement;
using ORN.Core.Components;
using ORN.Core.Components.Module;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <summary>The wallets, by their names at the publisher.</summary>
public static class GeneralPaymentType
{
    public const string ALIPAY = "alipay", WECHAT = "wechat";
}

/// <summary>One payment with a wallet, from the player's tap to its end. Each has its own, which all its steps carry.</summary>
/// <param name="UserId">The player who began it.</param>
/// <param name="Listener">Hears its end, once.</param>
public sealed record WalletPayment(
    ORNGameItem Item, ORNPurchaseRestriction? Restriction, ORNPaymentPayload? Payload, string UserId, ORNGeneralPayResultListener Listener, ORNPaymentFlowStages Flow);

/// <summary>Sells items outside the store. It asks first whether a minor may buy, and leaves the order and the payment to the wallet.</summary>
public abstract class BaseGeneralPayment : AbstractModuleBase
{
    protected const string Quantity = "1";

    private const string TAG = "BaseGeneralPayment";
    private const ORNCurrency.Currency currency = ORNCurrency.Currency.RMB;

    private readonly MockGeneralPayment mockGeneralPayment;
    private ORNGeneralPaymentItemsLoader? generalPaymentItemsLoader;

    protected BaseGeneralPayment() => mockGeneralPayment = new MockGeneralPayment(Configuration);

    private string ErrorCodeForSSOTOKEN => GetGeneralPaymentType() == GeneralPaymentType.WECHAT ? "120808" : "120903";
    private string ErrorCodeForAntiAddiction => GetGeneralPaymentType() == GeneralPaymentType.WECHAT ? "120809" : "120904";

    public ORNGeneralPaymentItemsLoader GetGeneralPaymentItemsLoader() => generalPaymentItemsLoader ??= new(Configuration, GetGeneralPaymentType());

    public void SetPurchaseDialog(ORNMockPurchaseDialog? purchaseDialog) => mockGeneralPayment.SetPurchaseDialog(purchaseDialog);

    /// <param name="restriction">What a minor may spend; null for everybody else.</param>
    /// <param name="generalPayResultListener">Hears once how the payment has ended.</param>
    public void Pay(ORNGameItem currentItem, ORNPurchaseRestriction? restriction, ORNPaymentPayload? payload, ORNGeneralPayResultListener? generalPayResultListener)
    {
        var flow = CreatePaymentWalletFlow(currentItem.ID);
        var payment = new WalletPayment(currentItem, restriction, payload, CurrentSession?.GetUserId() ?? "",
            new ORNGeneralPayResultListenerProxy(generalPayResultListener), flow);
        flow.OnStart(true, new ORNStartContext());
        flow.OnStageIn(ORNPaymentFlowStage.CheckRestriction, true, ORNCheckRestrictionInContext.Of(restriction));
        if (restriction == null)
            PayUnlimited(payment, "restriction == null");
        else
            ComponentManager.SessionCmpt().RequestSSOTokenForWeb("AlipayAntiAddiction", (error, token) => CheckRestriction(payment, restriction, error.GetError(), token));
    }

    protected abstract string GetGeneralPaymentType();
    protected abstract string GetPaymentChannel();
    protected abstract ORNPaymentFlowStages CreatePaymentWalletFlow(string gameItemID);

    /// <summary>Creates the order and has the wallet pay it.</summary>
    protected abstract void PayInternal(WalletPayment payment);

    /// <summary>What the wallet charges. It reads digits and a point, and none of the commas that players see.</summary>
    protected static string FormatPrice(ORNGameItem item)
    {
        item.GetPurchase().SetCurrency(currency);
        return MockGeneralPayment.ReadPrice(item, purchase => purchase.GetPriceByCurrency(currency).ToString("0.##", CultureInfo.InvariantCulture));
    }

    /// <param name="code">What the game hears of any failure. The cause lies below it.</param>
    protected static void Finish(WalletPayment payment, ORNError error, string code)
    {
        if (error.IsNone())
            payment.Listener.OnSuccess();
        else
            payment.Listener.OnFailed(ORNError.Error(code, ORNError.Error(error.GetBaseErrorCode())));
    }

    private void CheckRestriction(WalletPayment payment, ORNPurchaseRestriction restriction, ORNError tokenError, string? webSSOToken)
    {
        if (tokenError.IsOccurred() || string.IsNullOrEmpty(webSSOToken))
        {
            Fail(payment, "120903", ErrorCodeForSSOTOKEN, tokenError, "request ssotoken error.", "request ssotoken error.");
            return;
        }
        var payMethod = Configuration.InComplianceReview() ? "Approval" : GetPaymentChannel();
        new ORNPurchaseRestrictionProcessor(Configuration.GameId, payment.UserId, payMethod, payment.Item, restriction).Process(webSSOToken, currency, (error, rule) =>
        {
            if (error.IsOccurred())
                Fail(payment, "120904", ErrorCodeForAntiAddiction, tokenError, "request Anti Addiction error.", "Request Anti Addiction error.");
            else if (rule == null || rule.RuleType == ORNPurchaseRestrictionRuleType.NULL)
                PayUnlimited(payment, "unlimited pay item");
            else
                Refuse(payment, rule);
        });
    }

    private void PayUnlimited(WalletPayment payment, string reason)
    {
        UniformLogger.Debug(TAG, reason);
        payment.Flow.OnStageOut(ORNPaymentFlowStage.CheckRestriction, true, new ORNCheckRestrictionOutContext { PurchaseRestrictionRuleType = "NULL", Message = reason });
        if (!Configuration.InComplianceReview())
        {
            PayInternal(payment);
            return;
        }
        UniformLogger.Info(TAG, "合规性审查中，进行模拟支付");
        mockGeneralPayment.ShowPanel(payment.UserId, payment.Item, IAPPayload.GenerateInAppItemPayload(Configuration, payment.UserId, payment.Payload), code =>
        {
            if (code == MockGeneralPayment.Paid)
                payment.Listener.OnSuccess();
            else
                payment.Listener.OnFailed(ORNError.Error("120902"));
        });
    }

    private static void Refuse(WalletPayment payment, ORNPurchaseRestrictionRuleImposedOn rule)
    {
        payment.Flow.OnStageOut(ORNPaymentFlowStage.CheckRestriction, true, ORNCheckRestrictionOutContext.Of(rule));
        payment.Flow.OnEnd(false, new ORNEndContext { SDKErrorMessage = "Restriction" });
        payment.Listener.OnRestriction(rule, _ => PaymentHelper.ShowRestrictionAction(rule));
    }

    /// <param name="reportedCode">Reports tell the wallets apart; the game doesn't.</param>
    private static void Fail(WalletPayment payment, string code, string reportedCode, ORNError tokenError, string message, string endMessage)
    {
        payment.Flow.OnStageOut(ORNPaymentFlowStage.CheckRestriction, false, new ORNCheckRestrictionOutContext { SDKErrorCode = reportedCode, Message = message });
        payment.Flow.OnEnd(false, new ORNEndContext
        {
            SDKErrorCode = reportedCode,
            UnderlyingErrorCode = tokenError.GetReadableUniqueCode(),
            SDKErrorMessage = endMessage,
        });
        UniformLogger.Error(TAG, message);
        payment.Listener.OnFailed(ORNError.Error(code));
    }
}
