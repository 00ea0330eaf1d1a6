using Brimhold.Engine;
using Brimhold.Framework.Util;
using Brimhold.Sdk.Account;
using Brimhold.Sdk.Agreement;
using Brimhold.Sdk.Payment;
using ORN.Core.Error;
using ORN.Core.UI;

namespace Plateform;

/// <param name="resultCode">"1" for success, "-2" for a limit that was met, else the error's.</param>
public delegate void OnPaidResult(string resultCode, ORNPurchaseRestrictionRuleImposedOn? imposedOn, ORNUIGeneralAction? showRestriction);

/// <summary>Lets testers pay with the wallets outside the store, always for the same made-up character.</summary>
[HiddenFromScripts]
public class GeneralPaymentHelper : ORNGeneralPayResultListener
{
    public static readonly string WECHAT_APP_ID = ClientSettings.Get("GAME_WECHAT_APP_ID");

    private readonly ORNAlipayPayment alipay = KungfuInstance.Get().GetPreparedAliPayment();
    private readonly ORNWXPayment wechat = KungfuInstance.Get().GetPreparedWXPayment();
    private OnPaidResult? onPaidResult;

    public void SetPurchaseDialog(ORNMockPurchaseDialog? dialog)
    {
        alipay.SetPurchaseDialog(dialog);
        wechat.SetPurchaseDialog(dialog);
    }

    public void LoadAlipayItems(ORNGeneralPaymentLoadedItemsDelegate? onLoadedItems) => alipay.GetGeneralPaymentItemsLoader().Load(onLoadedItems);

    public void LoadWechatItems(ORNGeneralPaymentLoadedItemsDelegate? onLoadedItems) => wechat.GetGeneralPaymentItemsLoader().Load(onLoadedItems);

    public void PayForAlipay(ORNGameItem item, ORNPurchaseRestriction? restriction, OnPaidResult? onPaidResult)
    {
        this.onPaidResult = onPaidResult;
        alipay.Pay(item, restriction, TestPayload(), this);
    }

    public void PayForWechat(ORNGameItem item, ORNPurchaseRestriction? restriction, OnPaidResult? onPaidResult)
    {
        this.onPaidResult = onPaidResult;
        wechat.Pay(item, WECHAT_APP_ID, restriction, TestPayload(), this);
    }

    public void OnSuccess() => onPaidResult?.Invoke("1", null, null);

    public void OnFailed(ORNError error) => onPaidResult?.Invoke(error.GetCode(), null, null);

    public void OnRestriction(ORNPurchaseRestrictionRuleImposedOn imposedOn, ORNUIGeneralAction showRestrictionInfoAction)
    {
        EngineLog.Write($"############################# imposedOn:{imposedOn}");
        onPaidResult?.Invoke("-2", imposedOn, showRestrictionInfoAction);
    }

    private static ORNPaymentPayload TestPayload()
    {
        var payload = new ORNPaymentPayload("mock_char_id", 0);
        payload.SetValue("custom1", "custom_value1");
        payload.SetValue("custom2", "custom_value2");
        return payload;
    }
}
