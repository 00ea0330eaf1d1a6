using ORN.Base.Foundation.UI.Framework;

namespace Brimhold.Sdk.Panels;

/// <summary>Where the panels come from. null stands for one that can't be shown.</summary>
public interface IAppRatingViewFactory
{
    IMinimizedRatingView? GetMinimizedRatingView();
    IStandardRatingView? GetStandardRatingView();
    IStandardRatingPraiseView? GetStandardRatingPraiseView();
    IStandardRatingNegativeView? GetStandardRatingNegativeView();
    IStandardRatingFeedbackView? GetStandardFeedbackView();
    IStandardRatingNegativeSuccessView? GetStandardRatingNegativeSuccessView();
}

/// <summary>Asks only for stars in the store.</summary>
public interface IMinimizedRatingView
{
    void SetPresenter(MinimizedRatingUIPresenter? presenter);
    void ShowStoreInfo(string storeName);
    void CloseView();
    void ShowUIPanel();
}

/// <summary>Asks whether the player likes the game.</summary>
public interface IStandardRatingView
{
    void SetPresenter(StandardRatingUIPresenter? presenter);
    void CloseView();
    void ShowUIPanel();
}

/// <summary>Asks him who does for stars in the store.</summary>
public interface IStandardRatingPraiseView
{
    void SetPresenter(StandardRatingPraiseUIPresenter? presenter);
    void CloseView();
    void ShowUIPanel();
}

/// <summary>Asks him who doesn't whether he would say why.</summary>
public interface IStandardRatingNegativeView : IORNLoadingView
{
    void SetPresenter(StandardRatingNegativeUIPresenter? presenter);
    void CloseView();
    void ShowUIPanel();
}

/// <summary>Takes his stars and words.</summary>
public interface IStandardRatingFeedbackView : IORNLoadingView, IORNErrorView
{
    void SetPresenter(StandardRatingFeedbackUIPresenter? presenter);
    void CloseView();
    void ShowUIPanel();
}

/// <summary>Thanks him.</summary>
public interface IStandardRatingNegativeSuccessView
{
    void ShowUIPanel();
}
