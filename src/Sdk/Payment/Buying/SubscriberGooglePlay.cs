/*
 * Sells a subscription by one of the store's offers once the gateway has had its say. GetReceipt
 * queries the purchases the store knows, packs them into one receipt and hands it to
 * CheckSubscription. The result leads to Refuse, to Begin for a new subscription, or to Change
 * when an existing one is to be replaced. Begin and Change both pick an offer token, report the
 * CheckAvailable stage and go on to SubscribeToInternal, but Change first queries the store again
 * for the purchase that ends. The steps share their state only through the request, so it has to
 * be passed along.
 */
using System;
using System.Collections.Generic;
using ORN.Base.Foundation.ORNObject;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <summary>For the stores of Android phones, which sell a subscription by offers and can change one for another.</summary>
public sealed class SubscriberGooglePlay(ORNConfiguration configuration, IAPPlatformClient platformClient, ORNPaymentType paymentType)
    : BaseSubscriber(configuration, platformClient, paymentType, new AndroidSubscriptionGatewayService())
{
    private const string TAG = "SubscriberGooglePlay";
    private const string OldPurchaseMissing = "120326";

    /// <summary>
    /// A null or empty list of purchases doesn't stop the purchase: GetAndroidReceipt makes it an
    /// empty receipt and the check goes ahead.
    /// </summary>
    private protected override void GetReceipt(SubscriptionRequest request) => PlatformClient.Query((_, purchases) =>
        CheckSubscription(request, GetAndroidReceipt(purchases), (error, result) =>
        {
            // A missing result counts as a refusal even without an error, because the steps below
            // read it.
            if (error.IsOccurred() || result == null)
            {
                Refuse(request, error, result);
                return;
            }
            // Set before the store is asked. IAPPurchaseProcessTask reads it from its context at
            // delivery, to tell a changed subscription from one that was simply booked before.
            request.Context.Changeable = result.changeable;
            if (result.changeable)
                Change(request, result);
            else
                Begin(request, result);
        }));

    private void Begin(SubscriptionRequest request, CheckSubscriptionResult result)
    {
        // An empty promotionID, or one that fits no offer of the item, gives the normal offer.
        var offer = GetOfferTokenFromTag(request.Item, result.promotionID);
        LogChoice(request, result, offer, "", false);
        request.Flow?.OnStageOut(ORNPaymentFlowStage.CheckAvailable, true, Describe(request, result, offer) with
        {
            Changeable = "false",
            UnderlyingErrorCode = ORNError.NoneError().GetReadableUniqueCode(),
        });
        // The promotion token belongs to the gateway's offer, so it is left out when the normal
        // one took its place. The last argument is empty because no old subscription ends here;
        // Change passes the old purchase's token there.
        SubscribeToInternal(request, offer.OfferToken, offer.IsNormal ? "" : result.promotionToken, "");
    }

    /// <summary>The store has to know which subscription ends.</summary>
    private void Change(SubscriptionRequest request, CheckSubscriptionResult result) => PlatformClient.Query((_, purchases) =>
    {
        // linkedProductID names the product to be replaced. Without its purchase there is no token
        // to give the store, so a null list and a list without that sku both end here.
        if (purchases?.Find(purchase => purchase.sku == result.linkedProductID) is not { } old)
        {
            UniformLogger.Warn(TAG, $"find item ({result.linkedProductID}) oldpurchase fail");
            Fail(OldPurchaseMissing, Describe(request, result, null));
            return;
        }
        UniformLogger.Info(TAG, "UpgradesOrDowngrades start");
        var offer = GetOfferTokenFromTag(request.Item, result.promotionID);
        LogChoice(request, result, offer, result.linkedProductID, true);
        // Checked before the success report below, so that CheckAvailable is left once, either as
        // failed or as passed.
        if (string.IsNullOrEmpty(offer.OfferToken))
        {
            Fail(NoOffer, Describe(request, result, offer));
            return;
        }
        request.Flow?.OnStageOut(ORNPaymentFlowStage.CheckAvailable, true, Describe(request, result, offer));
        SubscribeToInternal(request, offer.OfferToken, offer.IsNormal ? "" : result.promotionToken, old.token);

        // Closes the CheckAvailable stage and then tells the caller. There is no purchase to name
        // yet, hence the null, and the underlying code is that of "no error" because neither the
        // store nor the gateway has failed.
        void Fail(string code, ORNCheckAvailableOutContext report)
        {
            request.Flow?.OnStageOut(ORNPaymentFlowStage.CheckAvailable, false,
                report with { SDKErrorCode = code, UnderlyingErrorCode = ORNError.NoneError().GetReadableUniqueCode() });
            request.Failed(ORNError.Error(code), null);
        }
    });

    /// <summary>
    /// Offer is null when the change stopped before one was chosen; its token and IsNormal are then
    /// reported as empty text. Begin overrides Changeable, since the value here fits Change.
    /// </summary>
    private static ORNCheckAvailableOutContext Describe(SubscriptionRequest request, CheckSubscriptionResult result, OfferTokenResult? offer) => new()
    {
        Available = "false",
        Changeable = "true",
        OfferFormServer = result.promotionID,
        OffersFormLocal = GetOffers(request.Item),
        OfferTokenFindFormLocal = offer?.OfferToken ?? "",
        IsNormal = offer?.IsNormal.ToString() ?? "",
        LinkProductId = result.changeable ? result.linkedProductID : "",
    };

    /// <summary>The offer that the gateway names, or the plain one.</summary>
    private static OfferTokenResult GetOfferTokenFromTag(ORNGameItem item, string? offerTag)
    {
        var purchase = item.GetPurchase();
        // An offer fits when one of its tags equals the gateway's; the first such offer wins. For
        // the tag "spring" and offers tagged "trial" and "spring", the second one's token comes
        // back with IsNormal false. If neither had it, the normal token would come back with
        // IsNormal true.
        var offer = string.IsNullOrEmpty(offerTag) ? null : purchase.GetOffers()?.Find(offer => offer.GetOfferTags()?.Contains(offerTag) == true);
        UniformLogger.Info(TAG, $"GetOfferTokenFromTag {(offer == null ? "not find" : "find")} offerTag({offerTag}) in sku info");
        return offer == null ? new(purchase.GetNormalOfferToken(), true) : new(offer.GetOfferToken(), false);
    }

    /// <summary>What the store has signed for each purchase.</summary>
    private static string GetAndroidReceipt(List<ORNIAPPurchase>? purchases)
    {
        // No purchases give empty text, while a list whose proofs are all empty or unreadable
        // gives "[]".
        if (purchases is not { Count: > 0 })
            return "";
        var receipt = new JArray();
        foreach (var purchase in purchases)
        {
            // The try stands inside the loop, so one unreadable proof is left out and the others
            // still reach the receipt.
            try
            {
                if (!string.IsNullOrEmpty(purchase.originalJson))
                    receipt.Add(JsonText.ParseObject(purchase.originalJson));
            }
            catch (Exception e)
            {
                // Not with its message, which quotes the text.
                UniformLogger.Warn(TAG, $"The proof of {purchase.orderId} can't be read: {e.GetType().Name}");
            }
        }
        return receipt.ToString(Formatting.None);
    }
}
