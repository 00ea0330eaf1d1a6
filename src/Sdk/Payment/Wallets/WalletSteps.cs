using System;
using ORN.Core.Error;

namespace Brimhold.Sdk.Payment;

/// <summary>The steps that all wallets have, with their reports.</summary>
internal static class WalletSteps
{
    /// <summary>There is no order to pay.</summary>
    public static void RefuseOrder(string code, string cause, ORNPaymentFlowStages walletFlow)
    {
        walletFlow.OnStageOut(ORNPaymentFlowStage.CreateOrder, false, new ORNCreateOrderOutContext { SDKErrorCode = code, UnderlyingErrorCode = cause });
        walletFlow.OnEnd(false, new ORNEndContext { SDKErrorCode = code, UnderlyingErrorCode = cause });
    }

    /// <param name="payInfo">The signed order.</param>
    public static void Pay(Action<string, PayResultDelegate> pay, string payInfo, string quantity, string userId, string gameId, string commitPayload,
        ORNPaymentFlowStages walletFlow, Action<ORNError> finished)
    {
        walletFlow.OnStageIn(ORNPaymentFlowStage.Pay, true,
            new ORNPayInContext { Quantity = quantity, AccountId = userId, GameId = gameId, DevelopPayload = commitPayload });
        pay(payInfo, (error, _) =>
        {
            string code = error.GetCode(), cause = error.GetBaseErrorCode();
            walletFlow.OnStageOut(ORNPaymentFlowStage.Pay, error.IsNone(), new ORNPayOutContext { SDKErrorCode = code, UnderlyingErrorCode = cause });
            walletFlow.OnEnd(error.IsNone(), new ORNEndContext { SDKErrorCode = code, UnderlyingErrorCode = cause });
            finished(error);
        });
    }
}
