/*
 * Takes a game's request for a review through to its answer. RequestReview wraps the listener and
 * reads the mode, and with Unknown or Disable the answer follows at once. Otherwise
 * appRatingService is asked for the distributor's store, and its callback goes on to Offer, which
 * hands the game an object for the standard or the minimized way. All steps share one status
 * object, which each read of AppRatingStatus brings up to date.
 */
using System;
using ORN.Core.Components;
using ORN.Core.Components.Module;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Services;

/// <inheritdoc cref="ORNAppRating"/>
public class ORNAppRatingImpl : AbstractModuleBase, ORNAppRating
{
    private const string TAG = "ORNAppRatingImpl";

    private readonly AppRatingService appRatingService = new();
    /// <summary>
    /// Kept as long as this module, because a choice made through SetInAppRatingStatus is stored in
    /// it and would be lost with a new object.
    /// </summary>
    private readonly ORNAppRatingStatus appRatingStatus = new();

    public ORNAppRatingImpl() => UniformLogger.Debug(TAG, "Create");

    public virtual ORNAppRatingStatus AppRatingStatus
    {
        get
        {
            // Reading has an effect: the present configuration is written into the shared object.
            // While there is none, the earlier values stay, which at first means the mode Unknown.
            if (ComponentManager.DataCenterCmpt().Appconf is { } configuration)
                appRatingStatus.UpdateAppConfig(configuration);
            return appRatingStatus;
        }
    }

    public override void Destroy()
    {
    }

    public virtual void RequestReview(ORNRequestReviewListener? listener)
    {
        UniformLogger.Debug(TAG, "RequestReview");
        // The proxy accepts a null listener, so the steps that follow call it without a check.
        RequestReview("", new ORNRequestReviewListenerProxy(listener));
    }

    /// <param name="distributorName">Empty: whoever distributes the game by default.</param>
    public void GetDistributorAppStore(string distributorName, ORNGetDistributorAppStoreResultDelegate resultDelegate) =>
        appRatingService.RequestDistributorAppStore(Configuration.GameId, distributorName, resultDelegate);

    private void RequestReview(string distributorName, ORNRequestReviewListenerProxy listener)
    {
        var status = AppRatingStatus;
        UniformLogger.Debug(TAG, $"RequestReview mode : {status.GetMode()}");
        if (status.GetMode() == ORNAppRatingMode.Unknown)
        {
            UniformLogger.Error(TAG, "AppConf is null");
            listener.OnError(ORNError.Error("310105"));
            return;
        }
        if (status.GetMode() == ORNAppRatingMode.Disable)
        {
            UniformLogger.Info(TAG, "appRatingStatus Mode is Disable");
            listener.OnDisabled(status);
            return;
        }
        GetDistributorAppStore(distributorName, (error, store) =>
        {
            UniformLogger.Debug(TAG, "GetDistributorAppStore response");
            if (error.IsOccurred() || store == null)
                listener.OnError(error);
            else
                Offer(store, listener);
        });
    }

    private void Offer(ORNDistributorAppStore store, ORNRequestReviewListenerProxy listener)
    {
        // Read again, since the configuration may have changed while the store was being fetched:
        // a request begun as Standard can end as Minimized.
        var status = AppRatingStatus;
        var isEnabled = status.IsInAppRatingEnable();
        if (status.GetMode() == ORNAppRatingMode.Minimized)
        {
            UniformLogger.Info(TAG, $"appRatingStatus Mode is Minimized, IsInAppRatingEnable:{isEnabled}");
            listener.OnMinimizedModeEnabled(new ORNMinimizedAppRating(store, isEnabled));
            return;
        }
        UniformLogger.Info(TAG, $"appRatingStatus Mode is Standard, IsInAppRatingEnable:{isEnabled}");
        listener.OnStandardModeEnabled(new ORNStandardAppRating(Configuration, store, isEnabled));
    }

    /// <summary>Keeps what fails in the game's code out of the SDK.</summary>
    private sealed class ORNRequestReviewListenerProxy(ORNRequestReviewListener? listener) : ORNRequestReviewListener
    {
        public void OnStandardModeEnabled(ORNStandardAppRating appRating) => Tell(game => game.OnStandardModeEnabled(appRating));
        public void OnMinimizedModeEnabled(ORNMinimizedAppRating appRating) => Tell(game => game.OnMinimizedModeEnabled(appRating));
        public void OnDisabled(ORNAppRatingStatus status) => Tell(game => game.OnDisabled(status));

        public void OnError(ORNError error)
        {
            // Logged before the game is told, and also when it gave no listener.
            EventComponent.LogError(error);
            Tell(game => game.OnError(error));
        }

        private void Tell(Action<ORNRequestReviewListener> call)
        {
            if (listener != null)
                GameCallback.Run(TAG, () => call(listener));
        }
    }
}
