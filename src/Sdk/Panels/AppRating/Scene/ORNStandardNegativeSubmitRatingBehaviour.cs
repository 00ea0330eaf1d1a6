/*
 * Takes a rating of one to five stars and a text in a dialog that stands in the game's scene. Bind
 * wires the buttons through RatingDialogParts and then empties the field and the stars; each press
 * of a star goes through RatingButtonPress, which keeps the number and repaints the row.
 */
using System.Linq;
using Brimhold.Engine;
using ORN.Base.Foundation.UI.Framework;

namespace Brimhold.Sdk.Panels;

/// <summary>Takes stars and words, of which none are left from the time before.</summary>
public class ORNStandardNegativeSubmitRatingBehaviour()
    : SceneRatingDialog(RatingDialogParts.Submit, "AppRating_Standard_Negative_Submit_Dialog_Enter", "AppRating_Standard_Negative_Submit_Dialog_Exit"),
        IStandardRatingFeedbackView
{
    private const string Pictures = "ORNSDK/Images/AppRating/apprating_star_";

    private StandardRatingFeedbackUIPresenter? presenter;
    private int rate;

    public virtual void SetPresenter(StandardRatingFeedbackUIPresenter? presenter) => this.presenter = presenter;

    protected override void Bind()
    {
        // The rating goes in as a function, so confirming sends the stars lit then, not those of
        // this moment.
        Parts.TakeFeedback(presenter, () => rate, Close);
        if (Parts.Find("TextView")?.GetComponent<InputField>() is { } field)
            field.text = "";
        // From right to left they stand from the fifth to the first.
        foreach ((var number, var star) in Stars())
        {
            RightToLeft.PlaceLast(star.Transform, !RightToLeft.IsOn);
            PanelParts.OnClick(star, () => RatingButtonPress(number));
        }
        RatingButtonPress(0);
    }

    private void RatingButtonPress(int number)
    {
        rate = number;
        var theme = PanelParts.StyleType == "SlateGrey" ? "slategrey" : "yellow_g";
        // After a press on 3, places 1 to 3 are lit and 4 and 5 plain; 0 lights none.
        foreach ((var place, var star) in Stars())
            RatingStars.Show(star, Pictures + (place <= rate ? "hightlight_" : "nomal_") + theme);
    }

    /// <summary>
    /// A star the template lacks is left out and the others keep their numbers: without Rating2
    /// these are 1, 3, 4 and 5.
    /// </summary>
    private (int Number, Button Star)[] Stars() =>
        [.. Enumerable.Range(1, 5).Select(i => (i, Parts.Find($"Rating{i}")?.GetComponent<Button>()!)).Where(star => star.Item2)];
}
