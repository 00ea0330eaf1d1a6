/*
 * Defines the rating panels as thin shells around RatingDialogParts, which is told by a name which
 * dialog it works on. Each class gives the base its dialog name and its two animator states, keeps
 * the presenter it was given and, when data is bound, hands that presenter to the matching method
 * of Parts. The panels decide nothing themselves: answers go to the presenter, which closes the
 * view and leads on. They differ mainly in what the back key does.
 */
using ORN.Base.Foundation.UI.Framework;

namespace Brimhold.Sdk.Panels;

/// <summary>The base of the rating panels in the SDK's own look.</summary>
/// <param name="name">See <see cref="RatingDialogParts"/>.</param>
/// <param name="enterState">The animator's state for coming, as the next is for going.</param>
public abstract class MarloAppRatingPanel(string name, string enterState, string exitState) : MovingSubPanel(enterState, exitState)
{
    /// <summary>
    /// Made anew at each access, so whatever one instance holds is gone in the next. State that
    /// must last belongs in the panel, as the presenter does.
    /// </summary>
    private protected RatingDialogParts Parts => new(GameObject, name, Do);

    public virtual void CloseView() => CloseUIPanel();

    /// <summary>The key never gets past the panel.</summary>
    public override bool OnBackKey()
    {
        CloseUIPanel();
        return true;
    }

    /// <summary>The parts are found when they are filled.</summary>
    protected override void OnBindObject()
    {
    }
}

public class ORNMarloMinimizedRatingPanelBehaviour()
    : MarloAppRatingPanel(RatingDialogParts.Minimized, "AppRating_Minimized_Dialog_Enter", "AppRating_Minimized_Dialog_Exit"), IMinimizedRatingView
{
    /// <summary>
    /// The container looks for the panel by this name, so it has to match the template.
    /// </summary>
    public const string RootNodeName = "AppRatingMinimizedDialogRoot";

    private MinimizedRatingUIPresenter? presenter;

    public virtual void SetPresenter(MinimizedRatingUIPresenter? presenter) => this.presenter = presenter;
    public virtual void ShowStoreInfo(string storeName) => Parts.ShowStore(storeName);

    /// <summary>
    /// Going back counts as a negative answer here: the presenter closes the view and reports a
    /// dislike, where the base would only close. Without a presenter nothing closes, yet the key is
    /// still used up.
    /// </summary>
    public override bool OnBackKey()
    {
        Do(() => presenter?.OnRatingNegative());
        return true;
    }

    /// <summary>
    /// Passes on the presenter held at this moment. One that is set after the binding doesn't reach
    /// the parts, so SetPresenter has to come first.
    /// </summary>
    protected override void OnBindData() => Parts.Minimize(presenter);
}

/// <remarks>The state for going is spelled differently in the templates.</remarks>
public class ORNMarloStandardRatingPanelBehaviour()
    : MarloAppRatingPanel(RatingDialogParts.Standard, "AppRating_Standard_Dialog_Enter", "App_Rating_Standard_Dialog_Exit"), IStandardRatingView
{
    public const string RootNodeName = "AppRatingStandardDialogRoot";

    private StandardRatingUIPresenter? presenter;

    public virtual void SetPresenter(StandardRatingUIPresenter? presenter) => this.presenter = presenter;

    /// <summary>
    /// CloseUIPanel goes along as a way out past the presenter: taking it reports neither a like
    /// nor a dislike.
    /// </summary>
    protected override void OnBindData() => Parts.AskWhetherLiked(presenter, CloseUIPanel);
}

public class ORNMarloStandardRatingPraisePanelBehaviour()
    : MarloAppRatingPanel(RatingDialogParts.Praise, "AppRating_Standard_Praise_Dialog_Enter", "AppRating_Standard_Praise_Dialog_Exit"), IStandardRatingPraiseView
{
    public const string RootNodeName = "AppRatingStandardPraiseDialogRoot";

    private StandardRatingPraiseUIPresenter? presenter;

    public virtual void SetPresenter(StandardRatingPraiseUIPresenter? presenter) => this.presenter = presenter;

    protected override void OnBindData() => Parts.AskForPraise(presenter, CloseUIPanel);
}

/// <remarks>The back key leaves it open.</remarks>
public class ORNMarloStandardRatingNegativePanelBehaviour()
    : MarloAppRatingPanel(RatingDialogParts.Negative, "AppRating_Standard_Negative_Dialog_Enter", "AppRating_Standard_Negative_Dialog_Exit"), IStandardRatingNegativeView
{
    public const string RootNodeName = "AppRatingStandardNegativeDialogRoot";

    private StandardRatingNegativeUIPresenter? presenter;

    public virtual void SetPresenter(StandardRatingNegativeUIPresenter? presenter) => this.presenter = presenter;

    public override bool OnBackKey() => true;

    protected override void OnBindData() => Parts.AskForReasons(presenter, CloseUIPanel);
}

public class ORNMarloStandardRatingNegativeSuccessPanelBehaviour()
    : MarloAppRatingPanel(RatingDialogParts.Success, "AppRating_Standard_Negative_Submit_Success_Dialog_Enter", "AppRating_Standard_Negative_Submit_Success_Dialog_Exit"),
        IStandardRatingNegativeSuccessView
{
    public const string RootNodeName = "AppRatingStandardNegativeSubmitSuccessDialogRoot";

    /// <summary>
    /// Needs no presenter, as there is nothing left to answer or report; closing is all it can do.
    /// </summary>
    protected override void OnBindData() => Parts.Thank(CloseUIPanel);
}
