namespace Brimhold.Sdk.Payment;

/// <summary>How far the goods of a purchase have come.</summary>
public enum ORNPaymentDeliveryState
{
    None = 0,

    /// <summary>The gateway has the purchase, and the goods are there or will be.</summary>
    RequestAck = 1,
    Processing = 2,

    /// <summary>They were there before.</summary>
    Delivered = 3,

    /// <summary>The player has yet to pay.</summary>
    PendingDeliver = 4,
    Fail = 5,
    Other = 6,
}
