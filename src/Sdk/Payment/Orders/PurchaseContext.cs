using Brimhold.Engine;
using Brimhold.Sdk.Agreement;
using ORN.Core.Configuration;

namespace Brimhold.Sdk.Payment;

/// <summary>Says who pays for what: to the store, which hands it back later, and to the publisher's services.</summary>
public interface IPayloadMaker
{
    string InStorePayload();
    string StandardPayload();

    /// <summary>The game's own; null when it gave none.</summary>
    ORNPaymentPayload? OriginalPayload();
}

/// <summary>One purchase that a player is making, from his tap to its end. Each has its own, which all its callbacks carry.</summary>
/// <param name="traceId">Names the purchase in reports and results.</param>
/// <param name="userId">The player who began it; another may be playing when it ends.</param>
public class PurchaseContext(string traceId, ORNGameItem gameItem, int quantity, string? userId, ORNPurchaseRestriction? restriction, ORNPaymentPayload? payload,
    ORNConfiguration configuration, ORNPaymentFlowStages? iapFlow) : IPayloadMaker
{
    private const int Subscription = 2;

    public PurchaseContext(string traceId, ORNGameItem gameItem, ORNConfiguration configuration, ORNPaymentFlowStages? iapFlow)
        : this(traceId, gameItem, 0, null, null, null, configuration, iapFlow)
    {
    }

    public string TraceId => traceId;
    public ORNGameItem GameItem => gameItem;
    public int Quantity => quantity;
    public string? UserId => userId;

    /// <summary>The subscription takes the place of another one.</summary>
    public bool Changeable { get; set; }

    /// <summary>In seconds of the game's clock, which stands still while the store covers the game.</summary>
    internal double Began { get; } = Time.UnscaledTime;

    /// <summary>Another purchase has taken its place, or the shop has closed. The store is not to open for it any more.</summary>
    internal bool IsGivenUp { get; set; }

    /// <summary>What the store has sold. How its delivery ends is how this ends.</summary>
    internal ORNIAPPurchase? Purchase { get; set; }
    public ORNPurchaseRestriction? Restriction => restriction;
    public ORNPaymentFlowStages? IAPFlow => iapFlow;

    public string GetItemId() => gameItem.ID;

    public string InStorePayload() => gameItem.type == Subscription
        ? IAPPayload.GenerateSubItemPayload(configuration, userId, configuration.GameId, payload)
        : StandardPayload();

    public string StandardPayload() => IAPPayload.GenerateInAppItemPayload(configuration, userId, payload);

    public ORNPaymentPayload? OriginalPayload() => payload;
}

/// <summary>For purchases that were left over: all that is known of them is the player.</summary>
public class DefaultPayloadMaker(string? userId, string? itemType, ORNConfiguration configuration) : IPayloadMaker
{
    public string InStorePayload() => itemType == ORNIAPPurchase.Subscription
        ? IAPPayload.GenerateSubItemPayload(configuration, userId, configuration.GameId, null)
        : StandardPayload();

    public string StandardPayload() => IAPPayload.GenerateInAppItemPayload(configuration, userId, null);

    public ORNPaymentPayload? OriginalPayload() => null;
}
