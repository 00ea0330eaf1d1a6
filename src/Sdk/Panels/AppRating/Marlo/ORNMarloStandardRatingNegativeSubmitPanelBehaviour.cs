using System;
using Brimhold.Engine;
using ORN.Base.Foundation.UI.Framework;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Panels;

/// <summary>Takes stars and words. The back key leaves it open, so that nobody loses what he has written.</summary>
public class ORNMarloStandardRatingNegativeSubmitPanelBehaviour()
    : MarloAppRatingPanel(RatingDialogParts.Submit, "AppRating_Standard_Negative_Submit_Dialog_Enter", "AppRating_Standard_Negative_Submit_Dialog_Exit"),
        IStandardRatingFeedbackView
{
    public const string RootNodeName = "AppRatingStandardNegativeSubmitDialogRoot";

    private const int Stars = 5;

    private StandardRatingFeedbackUIPresenter? presenter;

    /// <summary>The stars that the player gives; 0 until he touches one.</summary>
    public int RatingRange { get; private set; }

    public virtual void SetPresenter(StandardRatingFeedbackUIPresenter? presenter) => this.presenter = presenter;

    public override bool OnBackKey() => true;

    protected override void OnBindData()
    {
        Parts.TakeFeedback(presenter, () => RatingRange, CloseUIPanel);
        foreach (var star in FindStars())
            PanelParts.OnClick(star, () => UpdateRatingRangeButtons(star));
        UpdateRatingRangeButtons(null);
    }

    private Button[] FindStars() => Parts.Find("Ratings")?.GetComponentsInChildren<Button>(true) ?? [];

    /// <param name="touched">null lights none.</param>
    private void UpdateRatingRangeButtons(Button? touched)
    {
        var stars = FindStars();
        var place = touched ? Array.IndexOf(stars, touched) : -1;
        // Where one reads from right to left, the first star is the last one of the row.
        RatingRange = place < 0 ? 0 : RightToLeft.IsOn ? Stars - place : place + 1;
        for (var i = 0; i < stars.Length; i++)
            RatingStars.Light(stars[i], place >= 0 && (RightToLeft.IsOn ? i >= place : i <= place));
        UniformLogger.Debug(nameof(ORNMarloStandardRatingNegativeSubmitPanelBehaviour), $"RatingRange:{RatingRange}");
    }
}

internal static class RatingStars
{
    public static void Light(Button star, bool isLit)
    {
        var pictures = ORNUIModuleManager.Instance.GetDynamicAssetsProvider();
        Show(star, (isLit ? pictures?.AppRatingStarHighLightIconPath() : pictures?.AppRatingStarNormalIconPath()) ?? "");
    }

    public static void Show(Button star, string path)
    {
        if (star.GetComponent<Image>() is { } image)
            image.Sprite = ORNUIFramework.Instance.AssetLoader?.LoadAsset<Sprite>(path);
    }
}
