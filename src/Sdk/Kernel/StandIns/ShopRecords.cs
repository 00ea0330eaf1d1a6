namespace Brimhold.Sdk.Payment;

/// <summary>What a player may spend: 0 for as much as he likes, -1 for nothing.</summary>
public class ORNPurchaseRestriction
{
    public float Single { get; set; }
    public float Daily { get; set; }
    public float Monthly { get; set; }
}

/// <summary>How far the goods of a purchase have come.</summary>
public enum ORNPaymentDeliveryState
{
    None = 0,
    RequestAck = 1,
    Processing = 2,
    Delivered = 3,
    PendingDeliver = 4,
    Fail = 5,
    Other = 6,
}
