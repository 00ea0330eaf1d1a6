using System;
using System.Collections.Generic;
using ORN.Core.Configuration;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <param name="resultCode">1: paid, 2: the player doesn't want to, -1: it has failed</param>
public delegate void ORNGeneralPayResultDelegate(int resultCode);

/// <summary>The cashier's desk that takes the place of stores and wallets while the game is being reviewed.</summary>
public class MockGeneralPayment(ORNConfiguration configuration)
{
    internal const int Paid = 1, Cancelled = 2, Failed = -1;

    private const string TAG = "MockGeneralPayment";

    private ORNMockPurchaseDialog? purchaseDialog;

    /// <summary>The game's own panel. Without one nothing can be bought.</summary>
    public void SetPurchaseDialog(ORNMockPurchaseDialog? dialog) => purchaseDialog = dialog;

    public void ShowPanel(string? userId, ORNGameItem currentItem, string payloadValue, ORNGeneralPayResultDelegate? handler)
    {
        if (purchaseDialog is not { } dialog || !dialog)
        {
            UniformLogger.Warn(TAG, "The game has no dialog to ask the player with");
            handler?.Invoke(Failed);
            return;
        }
        currentItem.GetPurchase().SetCurrency(ORNCurrency.Currency.RMB);
        dialog.Show(currentItem.title, "￥" + ReadPrice(currentItem, purchase => purchase.GetFormattedPrice()), () => Pay(userId, currentItem, payloadValue, handler), () => handler?.Invoke(Cancelled));
    }

    public void Pay(string? userId, ORNGameItem currentItem, string payloadValue, ORNGeneralPayResultDelegate? handler)
    {
        if (configuration.ComplianceReviewConfiguration is not { } review)
        {
            UniformLogger.Warn(TAG, "不处于合规性审查，不能进行模拟支付。");
            handler?.Invoke(Failed);
            return;
        }
        GeneralPaymentGatewayService.GetApprovalAppNotify(review.WalletId, userId ?? "", configuration.GameId, currentItem.ID, "1", "CNY", payloadValue,
            error => handler?.Invoke(error.IsNone() ? Paid : Failed));
    }

    /// <summary>A price that isn't there keeps nobody from paying: the publisher knows it.</summary>
    internal static string ReadPrice(ORNGameItem item, Func<ORNGameItemPurchase, string> format)
    {
        try
        {
            return format(item.GetPurchase());
        }
        catch (Exception e) when (e is KeyNotFoundException or FormatException)
        {
            UniformLogger.Warn(TAG, $"{item.ID} has no price", e);
            return "Unknown";
        }
    }
}
