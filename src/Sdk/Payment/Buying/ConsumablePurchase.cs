/*
 * Buys one consumable item through the platform's store client and answers through one of two
 * callbacks. For two of the stores it first fetches an order number from the payment service; for
 * the others it goes straight on with an empty one. The path runs from PayConsumableItem through
 * OnOrderNumber, where there is one, to PurchaseFlow and then OnPurchased. These steps are local
 * functions that share the arguments of their own call, so purchases that overlap don't mix. Steps
 * are also reported to the flow of a PurchaseContext.
 */
using System;
using System.Collections.Generic;
using System.Globalization;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <summary>Opens the store for an item that is bought once, with an order of the publisher's where the store wants one. Keeps nothing.</summary>
public class ConsumablePurchase(ORNConfiguration configuration, ORNPaymentType paymentType, IAPPlatformClient platformClient)
{
    private const string TAG = "ConsumablePurchase";
    private const string NoStore = "120303", CannotStart = "120304", NoOrderNumber = "120314", NoRuStoreOrderNumber = "122006";

    private readonly PaymentService paymentService = new();

    /// <param name="purchases">May be there with an error, too.</param>
    public delegate void OnPurchasedDelegate(ORNError error, List<ORNIAPPurchase>? purchases);

    public delegate void OnPurchaseFailedDelegate(
        ORNError error, ORNIAPTransactionHandleType handleType, ORNPurchaseFailureType type, ORNIAPPurchase? purchase);

    /// <summary>Calls one of the two.</summary>
    /// <param name="payloadMaker">Reports the purchase's steps when it is a <see cref="PurchaseContext"/>.</param>
    public void PayConsumableItem(string userId, string productID, int quantity, IPayloadMaker payloadMaker, OnPurchasedDelegate purchasedDelegate,
        OnPurchaseFailedDelegate purchaseFailedDelegate)
    {
        // Null when the payload maker is something other than a PurchaseContext; the purchase then
        // runs without reports.
        var flow = (payloadMaker as PurchaseContext)?.IAPFlow;
        if (!platformClient.IsAvailable)
        {
            const string message = "Platform Client is not Available, Please check.";
            // The store never opens here, yet the Pay stage is entered and left, both times as
            // failed, so that the report shows where the purchase stopped.
            flow?.OnStageIn(ORNPaymentFlowStage.Pay, false, Describe(""));
            flow?.OnStageOut(ORNPaymentFlowStage.Pay, false, new ORNPayOutContext { SDKErrorCode = NoStore, Message = message });
            Fail(ORNError.Error(NoStore, message));
            return;
        }
        UniformLogger.Info(TAG, "try to buy flow " + productID);
        try
        {
            if (paymentType is not (ORNPaymentType.RuStore or ORNPaymentType.Samsung))
            {
                PurchaseFlow("");
                return;
            }
            // Made inside the try, so that an exception while building the payload or sending the
            // request reaches the caller as CannotStart.
            var payload = payloadMaker.StandardPayload();
            flow?.OnStageIn(ORNPaymentFlowStage.FetchOrderId, true, new ORNFetchOrderIdInContext { Payload = payload });
            if (paymentType == ORNPaymentType.RuStore)
                paymentService.GetRuStoreOrdersSerialNumber(userId, configuration.GameId, productID, payload, OnOrderNumber);
            else
                paymentService.GetSamsungOrdersSerialNumber(userId, configuration.GameId, productID, payload, OnOrderNumber);
        }
        catch (Exception e)
        {
            UniformLogger.Warn(TAG, "PayConsumableItem", e);
            Fail(ORNError.Error(CannotStart));
        }

        // Runs when the payment service answers, which may be after PayConsumableItem has
        // returned. Without an order number the store isn't opened.
        void OnOrderNumber(ORNError error, string orderNumber, string extraA, string extraB)
        {
            if (error.IsNone())
            {
                flow?.OnStageOut(ORNPaymentFlowStage.FetchOrderId, true, new ORNFetchOrderIdOutContext { OrderNumber = orderNumber });
                PurchaseFlow(orderNumber);
                return;
            }
            var isSamsung = paymentType == ORNPaymentType.Samsung;
            string code = isSamsung ? NoOrderNumber : NoRuStoreOrderNumber, underlying = error.GetReadableUniqueCode();
            flow?.OnStageOut(ORNPaymentFlowStage.FetchOrderId, false, new ORNFetchOrderIdOutContext { SDKErrorCode = code, UnderlyingErrorCode = underlying });
            flow?.OnEnd(false, new ORNEndContext { SDKErrorCode = code, UnderlyingErrorCode = underlying });
            Fail(ORNError.Error(NoOrderNumber, $"Get {(isSamsung ? "Samsung" : "RuStore")} Orders Serial Number Error."));
        }

        void PurchaseFlow(string orderNumber)
        {
            // The client may have given the purchase up while the order number was on its way. It
            // has dropped the context by then, so the store stays closed and neither callback is
            // called.
            if (payloadMaker is PurchaseContext { IsGivenUp: true })
                return;
            flow?.OnStageIn(ORNPaymentFlowStage.Pay, true, Describe(orderNumber));
            try
            {
                // The client's FindRunning compares a purchase's developerPayload with
                // InStorePayload, so the payload handed over here must be the one the context
                // returns later.
                platformClient.PurchaseFlow(productID, quantity, ORNIAPPurchase.InApp, "", "", "", PaymentConfiguration.SharedInstance().ReplaceProrationMode, userId,
                    configuration.GameId, payloadMaker.InStorePayload(), orderNumber, OnPurchased);
            }
            catch (Exception e)
            {
                // The exception's text goes into the report only; the caller gets the bare code.
                flow?.OnStageOut(ORNPaymentFlowStage.Pay, false, new ORNPayOutContext { SDKErrorCode = StoreReports.StoreFailed, Message = e.Message });
                UniformLogger.Warn(TAG, "PurchaseFlow", e);
                Fail(ORNError.Error(StoreReports.StoreFailed));
            }
        }

        // Hands on the store's errors, too. The caller has to tell a sale from a cancellation or a
        // failure, while the other callback is for purchases that didn't get as far as the store's
        // answer.
        void OnPurchased(ORNError error, List<ORNIAPPurchase>? purchases)
        {
            flow.OnPaid(error, purchases);
            purchasedDelegate(error, purchases);
        }

        ORNPayInContext Describe(string orderNumber) => new()
        {
            Quantity = quantity.ToString(CultureInfo.InvariantCulture),
            AccountId = userId,
            GameId = configuration.GameId,
            DevelopPayload = payloadMaker.InStorePayload(),
            OrderNumber = orderNumber,
        };

        // Nothing has been bought at this point, so the purchase is null. Processor marks the
        // failure as one of the player's own request, which the client tells its main listener.
        void Fail(ORNError error) => purchaseFailedDelegate(error, ORNIAPTransactionHandleType.Processor, ORNPurchaseFailureType.Purchase, null);
    }
}
