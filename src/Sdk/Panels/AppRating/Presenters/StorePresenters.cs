/*
 * Turns answers on the rating panels into steps given by the models. Each answer closes its own
 * view first, then tells the game, and last has the next panel made where there is one. The
 * minimized panel opens the store before it tells the game, and the praise panel leaves the store
 * to the service's Like.
 */
using System;
using Brimhold.Sdk.Services;

namespace Brimhold.Sdk.Panels;

// What the panels that end in the store need, and what their buttons do.

public sealed record MinimizedRatingUIModel(ORNDistributorAppStore DistributorAppStore, Action? OpenStore, Action? OnLike, Action? OnDislike, Action? OnInStoreRating);

public class MinimizedRatingUIPresenter(IMinimizedRatingView view, MinimizedRatingUIModel model)
{
    /// <summary>
    /// A store without a name is shown with an empty one, since the view takes no null.
    /// </summary>
    public void OnBindData() => view.ShowStoreInfo(model.DistributorAppStore.Name ?? "");

    public void OnRatingPositive()
    {
        view.CloseView();
        model.OpenStore?.Invoke();
        model.OnLike?.Invoke();
        model.OnInStoreRating?.Invoke();
    }

    public void OnRatingNegative()
    {
        view.CloseView();
        model.OnDislike?.Invoke();
    }
}

public sealed record StandardRatingUIModel(Action? OnLike, Action? OnDislike, Action? ShowStandardRatingPraiseView, Action? ShowStandardRatingNegativeView);

public class StandardRatingUIPresenter(IStandardRatingView view, StandardRatingUIModel model)
{
    public void OnRatingPositive()
    {
        view.CloseView();
        model.OnLike?.Invoke();
        model.ShowStandardRatingPraiseView?.Invoke();
    }

    public void OnRatingNegative()
    {
        view.CloseView();
        model.OnDislike?.Invoke();
        model.ShowStandardRatingNegativeView?.Invoke();
    }
}

public sealed record StandardRatingPraiseUIModel(ORNStandardAppRating AppRating, Action? OnInStoreRating);

public class StandardRatingPraiseUIPresenter(IStandardRatingPraiseView view, StandardRatingPraiseUIModel model)
{
    public void OnConfirm()
    {
        view.CloseView();
        // The result of Like is ignored, so OnInStoreRating follows whatever it says. OnLike isn't
        // called here because the panel before has already reported it.
        model.AppRating.Like(_ => model.OnInStoreRating?.Invoke());
    }
}
