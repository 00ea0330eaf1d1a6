/*
 * Sells a subscription through Apple's store. GetReceipt fetches the store's receipt and passes it
 * to CheckSubscription, and HandleResult either refuses or goes on to SubscribeToInternal. There
 * is no separate path for a change: result.changeable is only recorded and reported, and the same
 * placeholder offer is used in both cases.
 */
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <summary>For Apple's store, which has one receipt for everything and changes subscriptions by itself.</summary>
public sealed class SubscriberIOS(ORNConfiguration configuration, IAPPlatformClient platformClient)
    : BaseSubscriber(configuration, platformClient, ORNPaymentType.IOS, new IOSSubscriptionGatewayService())
{
    private const string TAG = "SubscriberIOS";
    private const string NoReceipt = "120323", CheckFailed = "120324";

    /// <summary>The store knows its offers itself, but an empty one would stop the purchase.</summary>
    private static readonly OfferTokenResult anyOffer = new("iOS_placehold", true);

    private protected override void GetReceipt(SubscriptionRequest request) => PlatformClient.QueryReceipt((error, receipt) =>
    {
        // Without a receipt the gateway isn't asked. The stage is closed as failed first, then the
        // caller gets the store's error wrapped in NoReceipt.
        if (error.IsOccurred())
        {
            request.Flow?.OnStageOut(ORNPaymentFlowStage.CheckAvailable, false,
                new ORNCheckAvailableOutContext { OffersFormLocal = GetOffers(request.Item), SDKErrorCode = NoReceipt });
            request.Failed(ORNError.Error(NoReceipt, error), null);
            return;
        }
        // A receipt that is null without an error is sent as empty text.
        CheckSubscription(request, receipt ?? "", (checkError, result) => HandleResult(request, checkError, result));
    });

    private void HandleResult(SubscriptionRequest request, ORNError error, CheckSubscriptionResult? result)
    {
        UniformLogger.Info(TAG, $"HandleResult error : {error.GetCode()} - {error.GetMessage()}");
        if (error.IsOccurred() || result == null)
        {
            // A real error gets the code CheckFailed around its underlying exception. If only the
            // result is missing, the error says "none" and is passed on as it is.
            Refuse(request, error.IsOccurred() ? ORNError.Error(CheckFailed, error.GetUnderlyingException()) : error, result);
            return;
        }
        LogChoice(request, result, anyOffer, "", result.changeable);
        // Kept in the context for the delivery, which treats a subscription booked before
        // differently when it was a change.
        request.Context.Changeable = result.changeable;
        request.Flow?.OnStageOut(ORNPaymentFlowStage.CheckAvailable, true, new ORNCheckAvailableOutContext
        {
            Available = "false",
            Changeable = result.changeable.ToString(),
            OfferFormServer = anyOffer.OfferToken,
            IsNormal = anyOffer.IsNormal.ToString(),
        });
        // Neither a promotion token nor an old purchase's token is passed, even for a change, as
        // the store handles that itself.
        SubscribeToInternal(request, anyOffer.OfferToken, "", "");
    }
}
