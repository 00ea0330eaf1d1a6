using ORN.Base.Foundation.UI.Framework;

namespace Brimhold.Sdk.Panels;

/// <summary>The base of the rating dialogs for games that place them in their scene. They say and do what the panels in the SDK's own look do.</summary>
public abstract class SceneRatingDialog : ScenePanel
{
    private readonly string name;

    /// <param name="name">See <see cref="RatingDialogParts"/>; it is also the name of their clips.</param>
    /// <param name="enterState">The animator's state for coming, as the next is for going.</param>
    protected SceneRatingDialog(string name, string enterState, string exitState) : base(enterState, exitState, name) => this.name = name;

    private protected RatingDialogParts Parts => new(GameObject, name, Do);

    public virtual void CloseView() => Leave();

    /// <summary>Games rely on hearing it twice.</summary>
    protected override void OnDismissed()
    {
        base.OnDismissed();
        LifeCycle?.OnDismiss();
    }
}

public class ORNMinimizedRatingBehaviour()
    : SceneRatingDialog(RatingDialogParts.Minimized, "AppRating_Minimized_Dialog_Enter", "AppRating_Minimized_Dialog_Exit"), IMinimizedRatingView
{
    private MinimizedRatingUIPresenter? presenter;

    public virtual void SetPresenter(MinimizedRatingUIPresenter? presenter) => this.presenter = presenter;
    public virtual void ShowStoreInfo(string storeName) => Parts.ShowStore(storeName);

    /// <summary>Whoever closes it doesn't want to rate.</summary>
    public override void Close() => Do(() => presenter?.OnRatingNegative());

    protected override void Bind() => Parts.Minimize(presenter);
}

/// <remarks>The state for going is spelled differently in the templates.</remarks>
public class ORNStandardRatingBehaviour()
    : SceneRatingDialog(RatingDialogParts.Standard, "AppRating_Standard_Dialog_Enter", "App_Rating_Standard_Dialog_Exit"), IStandardRatingView
{
    private StandardRatingUIPresenter? presenter;

    public virtual void SetPresenter(StandardRatingUIPresenter? presenter) => this.presenter = presenter;

    protected override void Bind() => Parts.AskWhetherLiked(presenter, Close);
}

public class ORNStandardPraiseRatingBehaviour()
    : SceneRatingDialog(RatingDialogParts.Praise, "AppRating_Standard_Praise_Dialog_Enter", "AppRating_Standard_Praise_Dialog_Exit"), IStandardRatingPraiseView
{
    private StandardRatingPraiseUIPresenter? presenter;

    public virtual void SetPresenter(StandardRatingPraiseUIPresenter? presenter) => this.presenter = presenter;

    protected override void Bind() => Parts.AskForPraise(presenter, Close);
}

public class ORNStandardNegativeRatingBehaviour()
    : SceneRatingDialog(RatingDialogParts.Negative, "AppRating_Standard_Negative_Dialog_Enter", "AppRating_Standard_Negative_Dialog_Exit"), IStandardRatingNegativeView
{
    private StandardRatingNegativeUIPresenter? presenter;

    public virtual void SetPresenter(StandardRatingNegativeUIPresenter? presenter) => this.presenter = presenter;

    protected override void Bind() => Parts.AskForReasons(presenter, Close);
}

public class ORNStandardNegativeSubmitSuccessBehaviour()
    : SceneRatingDialog(RatingDialogParts.Success, "AppRating_Standard_Negative_Submit_Success_Dialog_Enter", "AppRating_Standard_Negative_Submit_Success_Dialog_Exit"),
        IStandardRatingNegativeSuccessView
{
    protected override void Bind() => Parts.Thank(Close);
}
