using ORN.Base.Foundation.UI.Framework;

namespace Brimhold.Sdk.Panels;

/// <summary>Holds one rating panel in the SDK's own look. Whoever closes it closes its panel first.</summary>
public class MarloAppRatingUIContainerBehaviour : SubPanelContainer
{
    // Each of these readies its panel to be shown, and so hides it.
    public ORNMarloMinimizedRatingPanelBehaviour? MinimizedRatingPanel =>
        Host<ORNMarloMinimizedRatingPanelBehaviour>(ORNMarloMinimizedRatingPanelBehaviour.RootNodeName);

    public ORNMarloStandardRatingPanelBehaviour? StandardRatingPanel =>
        Host<ORNMarloStandardRatingPanelBehaviour>(ORNMarloStandardRatingPanelBehaviour.RootNodeName);

    public ORNMarloStandardRatingPraisePanelBehaviour? PraisePanel =>
        Host<ORNMarloStandardRatingPraisePanelBehaviour>(ORNMarloStandardRatingPraisePanelBehaviour.RootNodeName);

    public ORNMarloStandardRatingNegativePanelBehaviour? NegativePanel =>
        Host<ORNMarloStandardRatingNegativePanelBehaviour>(ORNMarloStandardRatingNegativePanelBehaviour.RootNodeName);

    public ORNMarloStandardRatingNegativeSubmitPanelBehaviour? FeedbackPanel =>
        Host<ORNMarloStandardRatingNegativeSubmitPanelBehaviour>(ORNMarloStandardRatingNegativeSubmitPanelBehaviour.RootNodeName);

    public ORNMarloStandardRatingNegativeSuccessPanelBehaviour? SuccessPanel =>
        Host<ORNMarloStandardRatingNegativeSuccessPanelBehaviour>(ORNMarloStandardRatingNegativeSuccessPanelBehaviour.RootNodeName);

    protected override bool OnCleaningUpView()
    {
        if (!Child || !Child.GameObject.ActiveSelf)
            return true;
        // It tells when it is gone.
        Child.CloseUIPanel();
        return false;
    }
}
