using Brimhold.Sdk.Agreement;

namespace Brimhold.Sdk.Payment;

/// <summary>Whether it is the purchase that the player is making, or one that was left over.</summary>
public enum ORNIAPTransactionHandleType
{
    Processor = 0,
    Scheduler = 1,
    Unspecified = 2,
}

/// <summary>Where a purchase has failed.</summary>
public enum ORNPurchaseFailureType
{
    Setup = 0,
    Purchase = 1,
    Gateway = 2,
    Canceled = 3,
}

/// <summary>How a purchase has ended, for the game.</summary>
public class ORNPurchaseResult
{
    public ORNPaymentDeliveryState deliveryState;
    public ORNGameItem? item;

    /// <summary>Who gets the goods.</summary>
    public string? userId;
    public string traceId = "";
    public int quantity;
    public ORNPaymentPayload? payload;
    public ORNPurchaseRestriction? restriction;

    public ORNPaymentDeliveryState GetDeliveryState() => deliveryState;
    public void SetDeliveryState(ORNPaymentDeliveryState state) => deliveryState = state;
    public void SetItem(ORNGameItem? item) => this.item = item;
    public string? GetUserId() => userId;
    public void SetUserId(string? userId) => this.userId = userId;
    public void SetTraceId(string traceId) => this.traceId = traceId;
    public void SetQuantity(int quantity) => this.quantity = quantity;
    public void SetPayload(ORNPaymentPayload? payload) => this.payload = payload;
    public void SetPurchaseRestriction(ORNPurchaseRestriction? restriction) => this.restriction = restriction;
}
