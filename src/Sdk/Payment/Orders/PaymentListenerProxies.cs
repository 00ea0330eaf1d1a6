using System;
using System.Collections.Generic;
using ORN.Core.Components;
using ORN.Core.Error;
using ORN.Core.UI;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

// Between the SDK and the game's listeners: what the game throws is logged and doesn't keep a purchase from going on.

public sealed class ORNPaymentItemsListenerProxy(ORNPaymentItemsListener? proxy) : ORNPaymentItemsListener
{
    public void OnPaymentItemsLoadFinished(ORNError error, List<ORNGameItem>? gameItems)
    {
        EventComponent.LogError(error);
        GameListener.Tell(nameof(ORNPaymentItemsListener), proxy, game => game.OnPaymentItemsLoadFinished(error, gameItems));
    }

    public void OnLoadCachePaymentItemsFinished(List<ORNGameItem> gameItems) =>
        GameListener.Tell(nameof(ORNPaymentItemsListener), proxy, game => game.OnLoadCachePaymentItemsFinished(gameItems));
}

public sealed class ORNPurchaseListenerProxy(ORNPurchaseListener? proxy) : ORNPurchaseListener
{
    public void OnORNAquirePurchaseRestrictionAction(
        ORNPurchaseRestrictionRuleImposedOn restrictionRuleImposedOn, ORNUIGeneralAction? showRestrictionAction, ORNPaymentPayload? paymentPayload) =>
        Tell(game => game.OnORNAquirePurchaseRestrictionAction(restrictionRuleImposedOn, showRestrictionAction, paymentPayload));

    public void OnORNPurchaseSuccess(
        ORNIAPTransactionHandleType handleType, ORNIAPPurchase purchase, ORNPurchaseResult result, ORNPaymentPayload? paymentPayload) =>
        Tell(game => game.OnORNPurchaseSuccess(handleType, purchase, result, paymentPayload));

    public void OnORNPurchaseFailed(
        ORNError error, ORNIAPTransactionHandleType handleType, ORNPurchaseFailureType type, ORNIAPPurchase? purchase, ORNPaymentPayload? paymentPayload) =>
        Tell(game => game.OnORNPurchaseFailed(error, handleType, type, purchase, paymentPayload));

    public void OnORNPurchaseCanceled() => Tell(game => game.OnORNPurchaseCanceled());

    public void OnORNPurchaseFailedDueToThePendingPurchaseOfTheSameItem(ORNError error, ORNGameItem? currentGameItem, ORNPaymentPayload? paymentPayload) =>
        Tell(game => game.OnORNPurchaseFailedDueToThePendingPurchaseOfTheSameItem(error, currentGameItem, paymentPayload));

    private void Tell(Action<ORNPurchaseListener> what) => GameListener.Tell(nameof(ORNPurchaseListener), proxy, what);
}

public sealed class ORNPurchaseOptionalListenerProxy(IORNPurchaseOptionalListener? proxy) : IORNPurchaseOptionalListener
{
    public void OnORNPurchaseRedeliveryFinished(
        ORNIAPTransactionHandleType handleType, ORNIAPPurchase purchase, ORNPurchaseResult result, ORNPaymentPayload? paymentPayload) =>
        GameListener.Tell(nameof(IORNPurchaseOptionalListener), proxy,
            game => game.OnORNPurchaseRedeliveryFinished(handleType, purchase, result, paymentPayload));

    public void OnORNPurchaseRedeliveryFailed(
        ORNError error, ORNIAPTransactionHandleType handleType, ORNPurchaseFailureType type, ORNIAPPurchase? purchase, ORNPaymentPayload? paymentPayload) =>
        GameListener.Tell(nameof(IORNPurchaseOptionalListener), proxy,
            game => game.OnORNPurchaseRedeliveryFailed(error, handleType, type, purchase, paymentPayload));
}

public sealed class ORNSubscriptionListenerProxy(ORNSubscriptionListener? proxy) : ORNSubscriptionListener
{
    public void OnORNAlreadySubscribed(ORNGameItem gameItem, ORNGameItem? insteadConsumableItem, ORNSubscriptionPayload? subscriptionPayload) =>
        GameListener.Tell(nameof(ORNSubscriptionListener), proxy, game => game.OnORNAlreadySubscribed(gameItem, insteadConsumableItem, subscriptionPayload));

    public void OnORNSubscriptionShouldMakeRecurringPaymentsInstead(ORNGameItem gameItem, ORNSubscriptionPayload? subscriptionPayload) =>
        GameListener.Tell(nameof(ORNSubscriptionListener), proxy,
            game => game.OnORNSubscriptionShouldMakeRecurringPaymentsInstead(gameItem, subscriptionPayload));
}

internal static class GameListener
{
    public static void Tell<T>(string tag, T? game, Action<T> what) where T : class
    {
        if (game == null)
            return;
        try
        {
            what(game);
        }
        catch (Exception e)
        {
            Report(tag, e);
        }
    }

    /// <summary>Testers may have the logger throw such an exception on. A purchase goes on all the same.</summary>
    private static void Report(string tag, Exception thrown)
    {
        try
        {
            UniformLogger.GameCallbackError(tag, thrown);
        }
        catch (Exception e) when (e == thrown)
        {
            // It is in the log.
        }
    }
}
