using System;
using System.Collections.Generic;
using System.Globalization;
using System.Linq;
using Brimhold.Framework.Util;
using Brimhold.Sdk.Account;
using Brimhold.Sdk.Agreement;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Extensions;
using ORN.Base.Foundation.Helper;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <summary>Sells items for money from the player's Alipay account.</summary>
public interface ORNAlipayPayment
{
    ORNGeneralPaymentItemsLoader GetGeneralPaymentItemsLoader();

    /// <summary>Takes the wallet's place while the game is being reviewed.</summary>
    void SetPurchaseDialog(ORNMockPurchaseDialog? purchaseDialog);

    /// <inheritdoc cref="BaseGeneralPayment.Pay"/>
    void Pay(ORNGameItem currentItem, ORNPurchaseRestriction? restriction, ORNPaymentPayload? payload, ORNGeneralPayResultListener? generalPayResultListener);
}

public class ORNAlipayPaymentImpl : BaseGeneralPayment, ORNAlipayPayment
{
    private const string GOODS_BODY = "goodsbody";

    public override void Destroy()
    {
    }

    protected override string GetGeneralPaymentType() => GeneralPaymentType.ALIPAY;
    protected override string GetPaymentChannel() => "alipay";

    protected override ORNPaymentFlowStages CreatePaymentWalletFlow(string gameItemID) =>
        new ORNPaymentFlowStagesForOOAPCreator(ORNPaymentType.Ali).Create(new() { ItemID = gameItemID });

    protected override void PayInternal(WalletPayment payment)
    {
        var subject = payment.Item.title.Replace(" ", "", StringComparison.Ordinal);
        new AliPay(Configuration, payment.UserId, ClientSettings.Get("SDK_ALIPAY_APP_ID")).Pay(payment.Item.ID, subject, GOODS_BODY, FormatPrice(payment.Item), Quantity,
            payment.Payload, payment.Flow, error => Finish(payment, error, "120902"));
    }
}

/// <summary>One payment: an order that the publisher signs, and the wallet pays.</summary>
/// <param name="appId">The publisher's account at the wallet.</param>
public class AliPay(ORNConfiguration configuration, string userId, string appId)
{
    private const string TAG = "AliPay";

    private readonly AlipayHelper alipayHelper = new();

    /// <param name="finished">Hears none when the player has paid.</param>
    public void Pay(string itemId, string subject, string body, string price, string quantity, ORNPaymentPayload? payload, ORNPaymentFlowStages walletFlow,
        Action<ORNError> finished)
    {
        var timestamp = DateTime.Now.ToString("yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture);
        var commitPayload = IAPPayload.GenerateInAppItemPayload(configuration, userId, payload);
        walletFlow.OnStageIn(ORNPaymentFlowStage.CreateOrder, true, new ORNCreateOrderInContext { Subject = subject, Price = price, Quantity = quantity });
        new PaymentService().GetAlipayOrder(userId, configuration.GameId, itemId, subject, price, quantity, BuildOrder("[ORDERNO]", "[NOTIFYURL]", false), commitPayload,
            (error, orderNo, sign, notifyUrl) =>
            {
                if (error.IsNone() && orderNo.Length > 0)
                {
                    walletFlow.OnStageOut(ORNPaymentFlowStage.CreateOrder, true, new ORNCreateOrderOutContext());
                    WalletSteps.Pay(alipayHelper.Pay, $"{BuildOrder(orderNo, notifyUrl, true)}&sign={sign}", quantity, userId, configuration.GameId, commitPayload,
                        walletFlow, finished);
                    return;
                }
                if (error.IsNone())
                {
                    const string message = "paygateway return orderNo is empty";
                    walletFlow.OnStageOut(ORNPaymentFlowStage.CreateOrder, false, new ORNCreateOrderOutContext { Message = message });
                    walletFlow.OnEnd(false, new ORNEndContext { SDKErrorMessage = message });
                    finished(ORNError.Error("120902", message));
                    return;
                }
                WalletSteps.RefuseOrder(error.GetCode(), error.GetBaseErrorCode(), walletFlow);
                finished(error);
            });

        string BuildOrder(string orderNo, string notifyUrl, bool isEncoded) =>
            BuildOrderParam(BuildOrderParamMap(price, subject, body, orderNo, notifyUrl, timestamp), isEncoded);
    }

    internal static string BuildOrderParam(SortedDictionary<string, string> map, bool isEncoded) =>
        string.Join('&', map.Select(entry => $"{entry.Key}={(isEncoded ? URLEncodeHelper.EscapeURL(entry.Value, true) : entry.Value)}"));

    internal SortedDictionary<string, string> BuildOrderParamMap(
        string price, string subject, string body, string orderNo, string notifyUrl, string timestamp)
    {
        UniformLogger.Debug(TAG, $"an order of {timestamp}");
        return new(StringComparer.Ordinal)
        {
            ["app_id"] = appId,
            ["biz_content"] = new JObject
            {
                ["timeout_express"] = "30m",
                ["product_code"] = "QUICK_MSECURITY_PAY",
                ["total_amount"] = price,
                ["subject"] = subject,
                ["body"] = body,
                ["out_trade_no"] = orderNo,
            }.ToSimpleString(),
            ["charset"] = "utf-8",
            ["method"] = "alipay.trade.app.pay",
            ["timestamp"] = timestamp,
            ["version"] = "1.0",
            ["sign_type"] = "RSA",
            ["notify_url"] = notifyUrl,
        };
    }
}
