using System.Globalization;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <inheritdoc cref="GooglePlaySubmitFinishedDelegate"/>
public delegate void InAppItemNotifyFinished(ORNError error, ORNPaymentDeliveryState state, ORNIAPPurchase purchase);

/// <summary>Brings the proof of a purchase to the gateway in the form that its store asks for.</summary>
public class InAppItemNotifyService(ORNPaymentType paymentType)
{
    private readonly PurchaseGatewayService purchaseGatewayService = new();

    /// <param name="lackPayload">Only told for Apple's store.</param>
    public void NotifyInAppItem(ORNIAPPurchase purchase, string postUserId, string postGameId, int postServerId, string postChaId, string payload, bool lackPayload,
        InAppItemNotifyFinished finished)
    {
        var server = postServerId.ToString(CultureInfo.InvariantCulture);
        if (paymentType == ORNPaymentType.IOS)
            purchaseGatewayService.SubmitForApple(purchase, postGameId, postUserId, server, postChaId, payload, lackPayload, Finish);
        else
            purchaseGatewayService.SubmitForGooglePlay(paymentType, purchase, postGameId, postUserId, server, postChaId, payload, Finish);

        void Finish(ORNError error, ORNPaymentDeliveryState state, ORNIAPPurchase submitted)
        {
            UniformLogger.Debug("InAppItemNotifyService", $"{submitted.orderId} {state}");
            finished(error, state, submitted);
        }
    }
}
