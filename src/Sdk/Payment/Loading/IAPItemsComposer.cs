/*
 * Collects the store's details for two lists of item ids and hands them over in one callback.
 * Compose starts a deadline, makes the store ready if it isn't, and sends one query for each round
 * of pages; the answers gather in lists that belong to that call. All ways out lead through
 * Finish, where the first to arrive wins: the last answer, a failure or the deadline.
 * IAPItemsLoadingManager uses the result to fill in prices and to decide on a retry.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using ORN.Base.Foundation.Scheduler;
using ORN.Core;
using ORN.Core.Components;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <summary>Asks the store what it says of the publisher's items, a page at a time.</summary>
public class IAPItemsComposer(int iAPProductsLoadingPageSize, IAPPlatformClient platformClient)
{
    private const string TAG = "IAPItemsComposer";

    /// <summary>In seconds. By then a store that is alive has answered all pages.</summary>
    private const int Patience = 30;

    /// <param name="errors">One for each answer, also for a good one.</param>
    /// <param name="skuDetails">null when the store can't be reached.</param>
    public delegate void ORNPaymentCardsComposedDelegate(List<ORNError> errors, List<IAPClientSkuDetails>? skuDetails);

    /// <summary>Calls back once, also when the store is silent: then with what has come so far.</summary>
    public void Compose(List<string>? inAppItemIds, List<string>? subCardIds, ORNPaymentCardsComposedDelegate composed)
    {
        UniformLogger.Debug(TAG, $"Compose platformClient.IsAvailable = {platformClient.IsAvailable}");
        var isDone = false;
        var errors = new List<ORNError>();
        var found = new List<IAPClientSkuDetails>();
        // Scheduled before the store is asked, so that the time for InitBackup counts too, and a
        // Finish that comes at once has a timer to cancel.
        var deadline = ComponentManager.EngineCmpt().CreateDelayer();
        deadline.Schedule(new DelayedAction(() =>
        {
            errors.Add(ORNError.Error("120399", "The store is silent"));
            Finish(found);
        }), Patience);
        if (platformClient.IsAvailable)
        {
            QuerySkuDetails();
            return;
        }
        platformClient.InitBackup(error =>
        {
            UniformLogger.Debug(TAG, "Compose InitBackup: " + error.GetCode());
            if (error.IsNone())
            {
                QuerySkuDetails();
                return;
            }
            errors.Add(error);
            // null, unlike the empty list of a store that answered without details, tells the
            // receiver that the store wasn't reached.
            Finish(null);
        });

        void QuerySkuDetails()
        {
            UniformLogger.Info(TAG, $"QuerySkuDetails get product list - inAppItemIds : {inAppItemIds?.Count ?? 0}, subCardIds : {subCardIds?.Count ?? 0}");
            List<List<string>> inAppPages = ToPages(inAppItemIds), subPages = ToPages(subCardIds);
            // Each query carries one page of both kinds, so the longer list sets the count. With a
            // page size of 20, 45 in-app ids and 10 subscriptions make 3 and 1 pages, hence 3
            // rounds; the last two have an empty subscription page.
            var rounds = Math.Max(inAppPages.Count, subPages.Count);
            // Reached when both lists are null or empty, and also when the page size is below 1.
            // Without this exit no answer would ever come, and only the deadline would end the
            // call.
            if (rounds == 0)
            {
                errors.Add(ORNError.Error("120107", "The product list is not configured, please check."));
                Finish(found);
                return;
            }
            var answers = 0;
            for (var i = 0; i < rounds; i++)
            {
                // A for loop's variable is shared by its lambdas, so a late answer would log the
                // final i without this copy.
                var index = i;
                UniformLogger.Debug(TAG, $"QuerySkuDetails index:{index} cycleCount:{rounds}");
                platformClient.QuerySkuDetails(inAppPages.ElementAtOrDefault(i) ?? [], subPages.ElementAtOrDefault(i) ?? [], (error, details) =>
                {
                    // The receiver already holds the errors list, which a late page must not
                    // change.
                    if (isDone)
                        return;
                    if (error.IsOccurred())
                        UniformLogger.Info(TAG, $"QuerySkuDetails index:{index} error:{error.GetReadableUniqueCode()}");
                    errors.Add(error);
                    found.AddRange(details ?? []);
                    // rounds is fixed before the first query, so the count is right even if the
                    // store answers inside the call. Failed pages count too, or one failure would
                    // leave the rest waiting for the deadline.
                    if (++answers == rounds)
                        Finish(found);
                });
            }
        }

        void Finish(List<IAPClientSkuDetails>? details)
        {
            if (isDone)
                return;
            isDone = true;
            deadline.Cancel();
            UniformLogger.Info(TAG, $"OnPaymentCardsComposed skuDetailsList count : {details?.Count}");
            // An sku that came more than once keeps its first details.
            composed(errors, details?.DistinctBy(product => product.sku).ToList());
        }
    }

    /// <summary>
    /// Keeps the order of the ids; the last page may be shorter, as 45 ids at 20 a page give 20, 20
    /// and 5. null gives no pages.
    /// </summary>
    private List<List<string>> ToPages(List<string>? ids)
    {
        // Chunk throws on a size below 1; with no pages, Compose reports an error through its
        // callback instead.
        if (iAPProductsLoadingPageSize < 1)
        {
            UniformLogger.Error(TAG, "iAPProductsLoadingPageSize must > 0");
            return [];
        }
        var pages = (ids ?? []).Chunk(iAPProductsLoadingPageSize).Select(page => page.ToList()).ToList();
        if (ORNSDKRunningTimeConfig.PAYMENT_ITEMS_LOG)
            pages.ForEach(page => UniformLogger.Debug(TAG, $"[loadFlow] sub.Count : {page.Count}"));
        return pages;
    }
}

/// <summary>
/// Lets a lambda serve as a delayer's task; IAPItemsLoadingManager uses it for its retries as well.
/// </summary>
internal sealed class DelayedAction(Action action) : IDelayerTask
{
    public void Run() => action();
}
