using System;
using System.Linq;
using Brimhold.Engine;
using ORN.Base.Foundation.Extensions.Components;
using ORN.Base.Foundation.UI.Framework;

namespace Brimhold.Sdk.Panels;

/// <summary>
/// What the six rating panels say and what their buttons do, in either look. Parts are looked for at each showing: turning a text round for
/// a language replaces it.
/// </summary>
/// <param name="name">With which the names of the panel's parts begin.</param>
/// <param name="whileOpen">Runs an action unless the panel is going.</param>
internal sealed class RatingDialogParts(GameObject panel, string name, Action<Action> whileOpen)
{
    public const string Minimized = "AppRatingMinimizedDialog", Standard = "AppRatingStandardDialog", Praise = "AppRatingStandardPraiseDialog",
        Negative = "AppRatingStandardNegativeDialog", Submit = "AppRatingStandardNegativeSubmitDialog", Success = "AppRatingStandardNegativeSubmitSuccessDialog";

    public void Minimize(MinimizedRatingUIPresenter? presenter)
    {
        Button("Confirm", () => presenter?.OnRatingPositive(), "Rate");
        Button("Cancel", () => presenter?.OnRatingNegative(), "Rate_Later");
        Button("Close", () => presenter?.OnRatingNegative());
        presenter?.OnBindData();
    }

    public void ShowStore(string storeName) => Write("Text", string.Format(ORNBaseBehaviour.GetI18NString("Goto_Market_Tip") ?? "", storeName));

    public void AskWhetherLiked(StandardRatingUIPresenter? presenter, Action close)
    {
        Say("Text", "AppRating_If_Like");
        Button("Like", () => presenter?.OnRatingPositive(), "AppRating_Like");
        Button("Unlike", () => presenter?.OnRatingNegative(), "AppRating_Unlike");
        Button("Close", close);
    }

    public void AskForPraise(StandardRatingPraiseUIPresenter? presenter, Action close)
    {
        Say("Text", "AppRating_Rate_Tip");
        Button("Confirm", () => presenter?.OnConfirm(), "AppRating_Rate");
        Button("Close", close);
    }

    public void AskForReasons(StandardRatingNegativeUIPresenter? presenter, Action close)
    {
        Say("Text", "AppRating_Feedback_Tip");
        Button("Confirm", () => presenter?.OnShowFeedbackView(), "AppRating_Feedback");
        Button("Close", close);
    }

    /// <param name="getRating">The stars that are lit when the player is done.</param>
    public void TakeFeedback(StandardRatingFeedbackUIPresenter? presenter, Func<int> getRating, Action close)
    {
        Say("Title", "AppRating_Feedback");
        Say("Info", "AppRating_Feedback_Score");
        var field = Find("TextView")?.GetComponent<InputField>();
        if (field?.Placeholder is Text hint)
            PanelParts.WriteKey(hint, "AppRating_Input_Hint");
        Button("Confirm", () => presenter?.OnSubmit(getRating(), field?.text), "AppRating_Feedback_Confirm");
        Button("Close", close);
        RightToLeft.PlaceLast(Find("Info")?.Transform, RightToLeft.IsOn);
    }

    public void Thank(Action close)
    {
        Say("Text", "AppRating_Feedback_Success_Tip");
        Button("Confirm", close, "AppRating_Feedback_Success_Close");
        Button("Close", close);
    }

    public GameObject? Find(string part) => panel.FindBelow($"{name}.{part}");

    private void Say(string part, string key) => Write(part, ORNBaseBehaviour.GetI18NString(key));

    /// <summary>A button says it on its label.</summary>
    private void Write(string part, string? text) => PanelParts.Write(Find(part)?.GetComponentsInChildren<Text>(true).FirstOrDefault(), text);

    private void Button(string part, Action clicked, string? key = null)
    {
        PanelParts.OnClick(Find(part)?.GetComponent<Button>(), () => whileOpen(clicked));
        if (key != null)
            Say(part, key);
    }
}
