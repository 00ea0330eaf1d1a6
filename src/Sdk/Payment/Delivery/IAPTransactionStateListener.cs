using ORN.Core.Error;

namespace Brimhold.Sdk.Payment;

/// <summary>What has kept a purchase from being delivered.</summary>
public enum GatewayFailReason
{
    /// <summary>The gateway.</summary>
    Commit = 0,

    /// <summary>The store, which was to confirm it first.</summary>
    Acknowledge = 1,
}

/// <summary>
/// Hears how the delivery of a purchase goes. Its first notice is one of the gateway's three. A purchase that is used up in the store,
/// once the gateway has it, brings one of the other two as well.
/// </summary>
public interface IAPTransactionStateListener
{
    void OnCommitGatewayFail(ORNError error, ORNIAPTransactionHandleType type, GatewayFailReason reason, ORNIAPPurchase purchase);

    /// <summary>The gateway had this subscription before.</summary>
    void OnSubItemHasCommitted(string orderId);

    void OnConsumeFail(ORNIAPTransactionHandleType type, ORNIAPPurchase purchase);
    void OnConsumeSuccess(ORNIAPTransactionHandleType type, ORNIAPPurchase purchase);

    /// <param name="userId">Who gets the goods; null when the gateway doesn't say.</param>
    /// <param name="state"><see cref="ORNPaymentDeliveryState.PendingDeliver"/> when the player has yet to pay: then the gateway doesn't know of it.</param>
    void OnCommitGatewaySuccess(ORNIAPTransactionHandleType type, ORNIAPPurchase purchase, string? userId, ORNPaymentDeliveryState state);
}
