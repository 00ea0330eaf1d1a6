using System.Collections.Generic;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <summary>What the publisher sells to a player, and which limits he has met.</summary>
public class LoadItemsResult(List<ORNGameItem>? gameInAppItems, List<ORNGameItem>? gameSubsItems, int purchaseLimit)
{
    public List<ORNGameItem>? GetInAppItems() => gameInAppItems;
    public List<ORNGameItem>? GetSubsItems() => gameSubsItems;

    /// <returns>flags of <see cref="ORNPaymentPurchaseLimitation"/></returns>
    public int GetPurchaseLimit() => purchaseLimit;
}

/// <summary>Asks the publisher for its items, and for the player's limits until it has heard them once.</summary>
public class IAPCardsLoader
{
    private const string TAG = "IAPCardsLoader";
    private const int Unknown = -1;

    private readonly PaymentService service = new();
    private int limitState = Unknown;

    /// <param name="cache">The items are those of the last time.</param>
    public delegate void ORNPaymentCardsLoadedDelegate(ORNError error, LoadItemsResult loadItemsResult, bool cache);

    public void LoadItems(string gameId, string userId, string channelName, ORNPaymentCardsLoadedDelegate loaded)
    {
        UniformLogger.Debug(TAG, "LoadItems");
        service.LoadItems(userId, channelName, gameId, (error, inAppItems, subsItems, cache) =>
        {
            if (limitState != Unknown)
            {
                UniformLogger.Debug(TAG, "had limitState");
                loaded(error, new(inAppItems, subsItems, limitState), cache);
                return;
            }
            service.RequestLimitState(userId, channelName, 0, 0, 0, (limitError, limits) =>
            {
                UniformLogger.Debug(TAG, "RequestLimitState response " + (limitError.IsNone() ? "success" : "fail"));
                if (limitError.IsNone())
                    limitState = ORNGeneralPaymentItemsLoader.ProcessorUserLimitationResponse(limits);
                loaded(error, new(inAppItems, subsItems, limitState == Unknown ? 0 : limitState), cache);
            });
        });
    }
}
