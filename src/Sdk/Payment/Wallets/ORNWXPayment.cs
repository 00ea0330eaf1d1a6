using System;
using Brimhold.Sdk.Account;
using Brimhold.Sdk.Agreement;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <summary>Sells items for money from the player's WeChat account.</summary>
public interface ORNWXPayment
{
    /// <inheritdoc cref="ORNAlipayPayment.SetPurchaseDialog"/>
    void SetPurchaseDialog(ORNMockPurchaseDialog? purchaseDialog);
    ORNGeneralPaymentItemsLoader GetGeneralPaymentItemsLoader();

    /// <inheritdoc cref="BaseGeneralPayment.Pay"/>
    /// <param name="wxAppId">The game's id at the wallet. The first one counts.</param>
    void Pay(ORNGameItem currentItem, string wxAppId, ORNPurchaseRestriction? restriction, ORNPaymentPayload? payload,
        ORNGeneralPayResultListener? generalPayResultListener);
}

public class ORNWXPaymentImpl : BaseGeneralPayment, ORNWXPayment
{
    private WechatPay? pay;
    private string wxAppId = "";

    public void Pay(ORNGameItem currentItem, string wxAppId, ORNPurchaseRestriction? restriction, ORNPaymentPayload? payload,
        ORNGeneralPayResultListener? generalPayResultListener)
    {
        this.wxAppId = wxAppId;
        Pay(currentItem, restriction, payload, generalPayResultListener);
    }

    public override void Destroy()
    {
        pay?.Destroy();
        pay = null;
    }

    protected override string GetGeneralPaymentType() => GeneralPaymentType.WECHAT;
    protected override string GetPaymentChannel() => "wechat";

    protected override ORNPaymentFlowStages CreatePaymentWalletFlow(string gameItemID) =>
        new ORNPaymentFlowStagesForOOAPCreator(ORNPaymentType.WX).Create(new() { ItemID = gameItemID });

    protected override void PayInternal(WalletPayment payment)
    {
        pay ??= new WechatPay(Configuration, wxAppId);
        pay.Pay(payment.UserId, payment.Item.ID, payment.Item.title, FormatPrice(payment.Item), Quantity, payment.Payload, payment.Flow,
            error => Finish(payment, error, "120807"));
    }
}

/// <summary>The game's connection with the wallet, for all payments. Each has its own player.</summary>
public class WechatPay(ORNConfiguration configuration, string appID)
{
    private const string TAG = "WechatPay";

    private readonly WechatPayHelper wechatPayHelper = new(appID);

    /// <param name="finished">Hears none when the player has paid.</param>
    public void Pay(string userId, string itemId, string itemName, string price, string quantity, ORNPaymentPayload? payload, ORNPaymentFlowStages walletFlow,
        Action<ORNError> finished)
    {
        walletFlow.OnStageIn(ORNPaymentFlowStage.CreateOrder, true, new ORNCreateOrderInContext { Subject = itemName, Price = price, Quantity = quantity });
        var commitPayload = IAPPayload.GenerateInAppItemPayload(configuration, userId, payload);
        new PaymentService().GetWeChatOrder(userId, configuration.GameId, itemId, itemName, price, quantity, commitPayload, (error, success, order) =>
        {
            if (error.IsOccurred())
            {
                WalletSteps.RefuseOrder(error.GetCode(), error.GetBaseErrorCode(), walletFlow);
                finished(error);
                return;
            }
            if (!success || order == null)
            {
                UniformLogger.Error(TAG, "服务器请求错误 baseCode : " + error.GetBaseErrorCode());
                WalletSteps.RefuseOrder("120803", error.GetReadableUniqueCode(), walletFlow);
                finished(ORNError.Error("120803", ORNError.Error(error.GetBaseErrorCode())));
                return;
            }
            walletFlow.OnStageOut(ORNPaymentFlowStage.CreateOrder, true, new ORNCreateOrderOutContext());
            WalletSteps.Pay(wechatPayHelper.Pay, order, quantity, userId, configuration.GameId, commitPayload, walletFlow, finished);
        });
    }

    public void Destroy() => wechatPayHelper.Destory();
}
