/*
 * Builds rating panels from the theme's templates. Each getter passes Make a template path, a way
 * to pick its panel out of the container and the listener's matching overload; Make does the rest
 * and gives back null when a step fails. A panel comes back hidden and without a presenter, so the
 * caller sets one where the panel takes it and then calls ShowUIPanel. The newest container is
 * remembered, and IsShowing looks at that one alone.
 */
using System;
using ORN.Base.Foundation.UI.Framework;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Panels;

/// <summary>Lets a game adjust the panels, each right after it is set up.</summary>
public class ORNDidSetupAppRatingUIListener
{
    public virtual void DidSetupUI(ORNMarloMinimizedRatingPanelBehaviour panel)
    {
    }

    public virtual void DidSetupUI(ORNMarloStandardRatingPanelBehaviour panel)
    {
    }

    public virtual void DidSetupUI(ORNMarloStandardRatingNegativeSuccessPanelBehaviour panel)
    {
    }

    public virtual void DidSetupUI(ORNMarloStandardRatingPraisePanelBehaviour panel)
    {
    }

    public virtual void DidSetupUI(ORNMarloStandardRatingNegativePanelBehaviour panel)
    {
    }

    public virtual void DidSetupUI(ORNMarloStandardRatingNegativeSubmitPanelBehaviour panel)
    {
    }
}

/// <summary>Makes the panels in the SDK's own look, each in a container of its own that is open already.</summary>
public class MarloAppRatingViewFactory(ORNDidSetupAppRatingUIListener? didSetupUIListener) : IAppRatingViewFactory
{
    private const string TAG = "MarloAppRatingUI";

    /// <summary>
    /// Replaced with each new container, even one whose panel then turns out to be missing. An
    /// earlier container that is still closing no longer counts for IsShowing.
    /// </summary>
    private MarloAppRatingUIContainerBehaviour? latest;

    /// <summary>Whether the newest panel is open.</summary>
    public bool IsShowing => latest && latest.GameObject.ActiveSelf;

    /// <summary>
    /// Read anew for each panel, so a change of theme counts from the next panel on. Without a
    /// theme the path is null, and Make has to cope with that.
    /// </summary>
    private static IORNAppRatingThemeProvider? Theme => ORNUIModuleManager.Instance.GetThemeProvider()?.AppRatingThemeProvider();

    /// <summary>
    /// In the last lambda the panel has its concrete type, and by it the compiler picks the
    /// overload of DidSetupUI.
    /// </summary>
    public IMinimizedRatingView? GetMinimizedRatingView() =>
        Make(Theme?.AppRatingMinimizedRatingPanelPath, container => container.MinimizedRatingPanel, (listener, panel) => listener.DidSetupUI(panel));

    public IStandardRatingView? GetStandardRatingView() =>
        Make(Theme?.AppRatingStandardRatingPanelPath, container => container.StandardRatingPanel, (listener, panel) => listener.DidSetupUI(panel));

    public IStandardRatingPraiseView? GetStandardRatingPraiseView() =>
        Make(Theme?.AppRatingStandardPraiseRatingPanelPath, container => container.PraisePanel, (listener, panel) => listener.DidSetupUI(panel));

    public IStandardRatingNegativeView? GetStandardRatingNegativeView() =>
        Make(Theme?.AppRatingStandardNegativeRatingPanelPath, container => container.NegativePanel, (listener, panel) => listener.DidSetupUI(panel));

    public IStandardRatingFeedbackView? GetStandardFeedbackView() =>
        Make(Theme?.AppRatingStandardNegativeSubmitRatingPanelPath, container => container.FeedbackPanel, (listener, panel) => listener.DidSetupUI(panel));

    public IStandardRatingNegativeSuccessView? GetStandardRatingNegativeSuccessView() =>
        Make(Theme?.AppRatingStandardNegativeSubmitSuccessRatingPanelPath, container => container.SuccessPanel, (listener, panel) => listener.DidSetupUI(panel));

    private T? Make<T>(string? template, Func<MarloAppRatingUIContainerBehaviour, T?> part, Action<ORNDidSetupAppRatingUIListener, T> tell)
        where T : ORNUIModuleSubPanelBehaviour
    {
        UniformLogger.Debug(TAG, "GetContainerView");
        if (ORNUILoader.InstantiateUIPrefab<MarloAppRatingUIContainerBehaviour>(template) is not { } container)
        {
            UniformLogger.Error(TAG, "InstantiateUIPrefab Failed.");
            return null;
        }
        latest = container;
        // The container opens before its panel is fetched, because fetching readies the panel and
        // leaves it hidden until the caller shows it.
        container.ShowUIPanel();
        if (part(container) is not { } panel)
        {
            // Empty, it would only lie over the game.
            container.CloseUIPanel();
            return null;
        }
        // The listener hears before the caller gets the panel, so no presenter has been set by
        // this factory's caller yet.
        if (didSetupUIListener != null)
            tell(didSetupUIListener, panel);
        return panel;
    }
}
