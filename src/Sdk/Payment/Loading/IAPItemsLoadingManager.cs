using System;
using System.Collections.Generic;
using ORN.Base.Foundation.Scheduler;
using ORN.Core.Components;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <summary>
/// Loads the shop of one player: the publisher's items with the store's prices. While one of them can't be reached it uses what it has kept,
/// tells the game so, and tries again for some minutes.
/// </summary>
public class IAPItemsLoadingManager(
    ORNConfiguration configuration, string channelName, string userId, IAPPlatformClient platformClient, IAPItemsCacheManager cacheManager)
{
    private const string TAG = "ItemsLoadingManager";
    private const int Retries = 11;

    private readonly IAPCardsLoader cardsLoader = new();
    private readonly IAPItemsComposer composer = new(configuration.IAPProductsLoadingPageSize, platformClient);
    private readonly string gameId = configuration.GameId;
    private IDelayer? delayer;
    private ORNPaymentItemsListener? listener;
    private int count;
    private bool isLoading, isInterrupted;
    private int purchaseLimit;

    /// <summary>The publisher's list has come in this load, and need not be asked for again.</summary>
    private bool isLoadedFromORN;

    /// <summary>It has just come, so that what is known goes to the game although the load isn't at its first attempt.</summary>
    private bool isSuccessTime;

    /// <param name="needs">Item ids; null or empty for all.</param>
    /// <returns>true when a load was running already, which doesn't call the listener</returns>
    public bool LoadItems(List<string>? needs, ORNPaymentItemsListener? listener)
    {
        if (isLoading)
        {
            UniformLogger.Debug(TAG, "LoadItems isLoading");
            return true;
        }
        UniformLogger.Debug(TAG, "LoadItems start");
        (isLoading, isLoadedFromORN, this.listener) = (true, false, listener);
        cacheManager.Reset();
        cacheManager.NeedItems = needs;
        LoadItemsInternal();
        return false;
    }

    /// <summary>Ends a load that is running, too. What is still on its way is dropped: the next player's shop has the same cache.</summary>
    public void Destroy()
    {
        isInterrupted = true;
        delayer?.Cancel();
    }

    /// <returns>flags of <see cref="ORNPaymentPurchaseLimitation"/></returns>
    public int GetPurchaseLimit() => purchaseLimit;

    private void LoadItemsInternal()
    {
        if (isLoadedFromORN)
            Compose();
        else
            cardsLoader.LoadItems(gameId, userId, channelName, OnPaymentCardsLoaded);
    }

    private void OnPaymentCardsLoaded(ORNError error, LoadItemsResult result, bool cache)
    {
        UniformLogger.Debug(TAG, $"OnPaymentCardsLoaded cache ：{cache}");
        if (isInterrupted)
            return;
        if (error.IsNone() && !(cache && count > 0))
        {
            if (!cache)
                isLoadedFromORN = isSuccessTime = true;
            cacheManager.Cache(result.GetInAppItems(), result.GetSubsItems());
            purchaseLimit = result.GetPurchaseLimit();
            Compose();
            return;
        }
        UniformLogger.Debug(TAG, $"OnPaymentCardsLoaded Error, 第 {count} 次获取点卡列表失败，");
        OnLoadCachePaymentItemsFinished();
        RetryOrFinish(error);
    }

    private void Compose() => composer.Compose(cacheManager.GetInAppItemIds(), cacheManager.GetSubsItemIds(), OnPaymentCardsComposed);

    private void OnPaymentCardsComposed(List<ORNError> errors, List<IAPClientSkuDetails>? details)
    {
        UniformLogger.Debug(TAG, $"OnPaymentCardsComposed errors.count : {errors.Count} ， skuDetails.count : {details?.Count}");
        if (isInterrupted)
            return;
        var error = errors.Find(error => error.IsOccurred()) ?? ORNError.NoneError();
        var storage = new SkuDetailStorage(gameId, channelName);
        if (details is { Count: > 0 })
        {
            storage.CacheSkuDetails(details);
            FillPrices(details);
            if (isLoadedFromORN)
            {
                OnPaymentItemsLoadFinished(error);
            }
            else
            {
                OnLoadCachePaymentItemsFinished();
                RetryOrFinish(error);
            }
            ComponentManager.PaymentCmpt().NoticeFraudGameItems(cacheManager.GetInAppItems());
            return;
        }
        if ((count == 0 || isSuccessTime) && storage.GetCacheSkuDetails() is { } kept)
            FillPrices(kept);
        OnLoadCachePaymentItemsFinished();
        if (isLoadedFromORN && error.IsNone())
            OnPaymentItemsLoadFinished(error);
        else
            RetryOrFinish(error);
    }

    /// <summary>Without a price that can't be read there is still a shop.</summary>
    private void FillPrices(List<IAPClientSkuDetails> details)
    {
        try
        {
            cacheManager.FillPlatformPriceInfo(details);
        }
        catch (Exception e)
        {
            UniformLogger.Exception(TAG, "The store's prices can't be read", e);
        }
    }

    private void OnLoadCachePaymentItemsFinished()
    {
        if ((count != 0 && !isSuccessTime) || listener == null)
            return;
        isSuccessTime = false;
        var items = cacheManager.GetInAppItems();
        items.AddRange(cacheManager.GetSubsItems());
        listener.OnLoadCachePaymentItemsFinished([.. items]);
    }

    private void RetryOrFinish(ORNError error)
    {
        if (!RetryLoad())
            OnPaymentItemsLoadFinished(error);
    }

    /// <summary>The first time at once, then after some seconds, and later less often.</summary>
    private bool RetryLoad()
    {
        count++;
        UniformLogger.Debug(TAG, $"RetryLoad count : {count}");
        if (count > Retries)
            return false;
        if (count == 1)
        {
            LoadItemsInternal();
            return true;
        }
        delayer = ComponentManager.EngineCmpt().CreateDelayer(); // one that is running its task takes no other
        delayer.Schedule(new DelayedAction(() =>
        {
            UniformLogger.Warn(TAG, $"retry load items time : {count}");
            LoadItemsInternal();
        }), count < 4 ? 3 : 20);
        return true;
    }

    /// <summary>The game gets a list of its own: the cache empties its one before the next load.</summary>
    private void OnPaymentItemsLoadFinished(ORNError error)
    {
        UniformLogger.Info(TAG, "onLoadFinished");
        (count, isLoading) = (0, false);
        listener?.OnPaymentItemsLoadFinished(error, [.. cacheManager.LoadAllGameItems()]);
    }
}
