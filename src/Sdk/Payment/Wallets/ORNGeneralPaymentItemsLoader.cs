using System.Collections.Generic;
using ORN.Core.Components;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <param name="purchaseLimit">Which limits the player has met, as flags of <see cref="ORNPaymentPurchaseLimitation"/>.</param>
public delegate void ORNGeneralPaymentLoadedItemsDelegate(ORNError error, List<ORNGameItem>? items, int purchaseLimit);

/// <summary>Loads what can be paid for with a wallet outside the store.</summary>
public class ORNGeneralPaymentItemsLoader
{
    private const string TAG = "IAPCardsLoader";

    private readonly ORNConfiguration configuration;
    private readonly string channelName;
    private readonly PaymentService service = new();

    /// <param name="channelName">The wallet's name at the publisher. While the game is being reviewed there is a channel for that instead.</param>
    public ORNGeneralPaymentItemsLoader(ORNConfiguration configuration, string channelName)
    {
        (this.configuration, this.channelName) = (configuration, channelName);
        if (!configuration.InComplianceReview())
            return;
        UniformLogger.Info(TAG, "合规性审查中，进行模拟商品列表加载");
        this.channelName = "approval";
    }

    private static string UserId => ComponentManager.SessionCmpt().CurrentSession?.GetUserId() ?? "";

    /// <summary>Calls back once. That the limits can't be loaded doesn't count as a failure.</summary>
    public void Load(ORNGeneralPaymentLoadedItemsDelegate? handler) => service.LoadItems(UserId, channelName, configuration.GameId, (error, inAppItems, subsItems, _) =>
    {
        if (error.IsOccurred())
        {
            Finish(error, null, 0);
            return;
        }
        List<ORNGameItem> items = [.. inAppItems ?? [], .. subsItems ?? []];
        service.RequestLimitState(UserId, channelName, 0, 0, 0, (_, limits) => Finish(ORNError.NoneError(), items, ProcessorUserLimitationResponse(limits)));

        void Finish(ORNError error, List<ORNGameItem>? items, int purchaseLimit)
        {
            EventComponent.LogError(error);
            GameListener.Tell(TAG, handler, tell => tell(error, items, purchaseLimit));
        }
    });

    internal static int ProcessorUserLimitationResponse(List<ORNPaymentLimitStateResult>? results)
    {
        var limit = 0;
        foreach (var result in results ?? [])
        {
            if (result.IsLimit() && result.GetLimitation() is not ORNPaymentPurchaseLimitation.Both)
                limit |= (int)result.GetLimitation();
        }
        return limit;
    }
}
