/*
 * Carries one review request from the service's answer to the last panel. The service picks a mode
 * through RequestReviewListener: standard mode asks for an opinion and goes on to praise or to
 * feedback, minimized mode goes to the store's dialog or to a single panel, and a refusal or an
 * error goes to the callback. Each getter makes a view, gives it a presenter and hands that
 * presenter the steps that may follow as actions. The same rating object is passed along the whole
 * chain, and the game's delegate hears of the player's choices on the way.
 */
using System;
using Brimhold.Sdk.Services;
using ORN.Core.Error;
using ORN.Foundation.Log;
using ORN.Framework;

namespace Brimhold.Sdk.Panels;

/// <summary>What a request keeps of the settings at its beginning.</summary>
public sealed record AppRatingUIModel(ORNAppRatingUIActionDelegate? UiCallbacks, bool UseWebFeedback);

/// <summary>Leads the player through one request, from panel to panel.</summary>
public class ORNAppRatingUIController(IAppRatingViewFactory viewFactory, AppRatingUIModel model)
{
    private const string TAG = "ORNAppRatingUIController";

    private readonly ORNAppRating appRatingService = ModulesManager.ShareInstance().GetAppRating();

    private ORNAppRatingUIActionDelegate? UiCallbacks => model.UiCallbacks;

    public ORNAppRatingStatus AppRatingStatus => appRatingService.AppRatingStatus;

    /// <param name="answered">Called once, when it is known how the player is asked, if at all, and before anything is shown.</param>
    public void OnRequestReview(ORNAppRatingCallback? callback, Action? answered) =>
        appRatingService.RequestReview(new RequestReviewListener(this, callback, answered));

    /// <summary>
    /// The panels that follow are made inside the lambdas, only once the player has answered. That
    /// matters because the factory opens a container as soon as a view is asked for. After a like,
    /// for example, the presenter closes this view, calls OnLike and only then has the praise panel
    /// made. If the factory gives null, nothing is shown and the chain ends there.
    /// </summary>
    public IStandardRatingView? GetStandardRatingView(ORNStandardAppRating rating)
    {
        UniformLogger.Info(TAG, "ShowStandardRatingView");
        var view = viewFactory.GetStandardRatingView();
        view?.SetPresenter(new StandardRatingUIPresenter(view, new StandardRatingUIModel(
            () => UiCallbacks?.OnLike(),
            () => UiCallbacks?.OnDislike(),
            () => GetStandardRatingPraiseView(rating)?.ShowUIPanel(),
            () => GetStandardRatingNegativeView(rating)?.ShowUIPanel())));
        return view;
    }

    /// <summary>
    /// One panel stands for the whole conversation here, so its model carries the opinion and the
    /// visit to the store together: a positive answer reports both OnLike and OnInStoreRating.
    /// </summary>
    public IMinimizedRatingView? GetMinimizedRatingView(ORNMinimizedAppRating rating)
    {
        UniformLogger.Info(TAG, "ShowMinimizedRatingView");
        var view = viewFactory.GetMinimizedRatingView();
        view?.SetPresenter(new MinimizedRatingUIPresenter(view, new MinimizedRatingUIModel(
            rating.DistributorAppStore,
            rating.DistributorAppStore.OpenStore,
            () => UiCallbacks?.OnLike(),
            () => UiCallbacks?.OnDislike(),
            () => UiCallbacks?.OnInStoreRating())));
        return view;
    }

    private IStandardRatingPraiseView? GetStandardRatingPraiseView(ORNStandardAppRating rating)
    {
        UniformLogger.Info(TAG, "ShowStandardRatingPraiseView");
        var view = viewFactory.GetStandardRatingPraiseView();
        view?.SetPresenter(new StandardRatingPraiseUIPresenter(view, new StandardRatingPraiseUIModel(rating, () => UiCallbacks?.OnInStoreRating())));
        return view;
    }

    /// <summary>
    /// Whether players write on a web page was fixed when the request began, so a later change of
    /// the setting doesn't reach this panel.
    /// </summary>
    private IStandardRatingNegativeView? GetStandardRatingNegativeView(ORNStandardAppRating rating)
    {
        UniformLogger.Info(TAG, "ShowStandardRatingNegativeView");
        var view = viewFactory.GetStandardRatingNegativeView();
        view?.SetPresenter(new StandardRatingNegativeUIPresenter(view, new StandardRatingNegativeUIModel(
            rating, model.UseWebFeedback, () => GetStandardFeedbackView(rating)?.ShowUIPanel())));
        return view;
    }

    private IStandardRatingFeedbackView? GetStandardFeedbackView(ORNStandardAppRating rating)
    {
        UniformLogger.Info(TAG, "ShowStandardFeedbackView");
        var view = viewFactory.GetStandardFeedbackView();
        view?.SetPresenter(new StandardRatingFeedbackUIPresenter(view, new StandardRatingFeedbackUIModel(
            rating,
            () => UiCallbacks?.OnFeedbackSubmitted(),
            () => UiCallbacks?.OnFeedbackSubmittingFailed(),
            () =>
            {
                // The last panel has no presenter, so it is made and shown in one go.
                UniformLogger.Info(TAG, "ShowStandardRatingNegativeSuccessView");
                viewFactory.GetStandardRatingNegativeSuccessView()?.ShowUIPanel();
            })));
        return view;
    }

    /// <summary>
    /// Each answer calls answered before anything else. ORNAppRatingUIImpl clears its asking flag
    /// there, so a panel that can't be made or a callback that throws doesn't block later requests.
    /// </summary>
    private sealed class RequestReviewListener(ORNAppRatingUIController controller, ORNAppRatingCallback? callback, Action? answered) : ORNRequestReviewListener
    {
        public void OnStandardModeEnabled(ORNStandardAppRating appRating)
        {
            answered?.Invoke();
            controller.GetStandardRatingView(appRating)?.ShowUIPanel();
        }

        public void OnMinimizedModeEnabled(ORNMinimizedAppRating appRating)
        {
            answered?.Invoke();
            var isEnabled = controller.AppRatingStatus.IsInAppRatingEnable();
            UniformLogger.Debug(TAG, $"OnMinimizedModeEnabled enabled : {isEnabled}");
            // Both must hold, the status and the store's own ability, before the store's dialog is
            // used. With a status that is enabled and a store that can't, the SDK's panel is
            // shown.
            if (isEnabled && appRating.DistributorAppStore.CanUseInAppRattingDialog())
            {
                UniformLogger.Debug(TAG, "OnInStoreRating");
                appRating.DistributorAppStore.OpenInAppRattingDialog();
                // No outcome of the store's dialog is awaited, so a like and a store rating are
                // reported as soon as it has been asked to open, whatever the player does there.
                controller.UiCallbacks?.OnLike();
                controller.UiCallbacks?.OnInStoreRating();
                return;
            }
            UniformLogger.Debug(TAG, "ShowMinimizedRatingDialog");
            controller.GetMinimizedRatingView(appRating)?.ShowUIPanel();
        }

        /// <summary>
        /// Being disabled is not an error: the callback gets NoneError with the status that
        /// explains it, while OnError passes the error with a null status.
        /// </summary>
        public void OnDisabled(ORNAppRatingStatus status)
        {
            answered?.Invoke();
            callback?.Invoke(ORNError.NoneError(), status);
        }

        public void OnError(ORNError error)
        {
            answered?.Invoke();
            callback?.Invoke(error, null);
        }
    }
}
