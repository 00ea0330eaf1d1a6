using System.Collections.Generic;
using ORN.Core.Error;

namespace Brimhold.Sdk.Payment;

/// <summary>What both ways of buying say about the store.</summary>
internal static class StoreReports
{
    public const string StoreFailed = "120307";

    /// <summary>Reports how the player has left the store.</summary>
    public static void OnPaid(this ORNPaymentFlowStages? flow, ORNError error, List<ORNIAPPurchase>? purchases)
    {
        if (error.IsNone())
        {
            flow?.OnStageOut(ORNPaymentFlowStage.Pay, true,
                new ORNPayOutContext { OrderID = ORNIAPPurchase.GetOrderIds(purchases), OrderState = ORNIAPPurchase.GetOrderState(purchases) });
            return;
        }
        var underlying = error.GetReadableUniqueCode();
        flow?.OnStageOut(ORNPaymentFlowStage.Pay, false, new ORNPayOutContext { SDKErrorCode = StoreFailed, UnderlyingErrorCode = underlying });
        flow?.OnEnd(false, new ORNEndContext { SDKErrorCode = StoreFailed, UnderlyingErrorCode = underlying });
    }

    /// <summary>An error of payment with the first cause of another one.</summary>
    public static ORNError CausedBy(string code, ORNError error) =>
        ORNError.Error(code, error.GetBaseErrorCode() is "" or "0" ? error : error.GetUnderlyingException());
}
