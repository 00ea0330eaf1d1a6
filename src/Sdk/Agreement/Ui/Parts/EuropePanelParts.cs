using Brimhold.Engine;
using Brimhold.Sdk.Account;
using ORN.Base.Foundation.Extensions.Components;
using ORN.Foundation.Wrappers.Helpers;

namespace Brimhold.Sdk.Agreement;

/// <summary>What both looks of the panel with the player's choices do with their parts.</summary>
/// <param name="isYellow">Whether the template is in the light theme.</param>
internal readonly struct EuropePanelParts(GameObject panel, bool isYellow)
{
    public const string Root = "AgreementSigningDialogEuropeRoot", Names = "AgreementSigningDialogEurope.";

    private const string Images = "ORNSDK/Images/AgreementSigning/agreement_sign_";
    private const string ACTION_BOTTOM_ONE_BG_YELLOWG_PATH = Images + "europe_bottom_one_yellow_g", ACTION_BOTTOM_ONE_BG_SLATEGREY_PATH = Images + "europe_bottom_one_slategrey";
    private const string ACTION_BOTTOM_TWO_BG_YELLOWG_PATH = Images + "unselect_bg_yellow_g", ACTION_BOTTOM_TWO_BG_SLATEGREY_PATH = Images + "unselect_bg_slategrey";

    public GameObject? Row => panel.FindBelow(Names + "Signing.TwoAgreements");
    public GameObject? Boxes => panel.FindBelow(Names + "PolicyCheckboxes");

    /// <summary>As for the first time.</summary>
    public void Prepare()
    {
        var row = Row;
        AgreementPanelParts.ClearRows(row, Find<Text>("Title"), Find<Text>("Message"), Boxes?.Transform);
        if (row?.GetComponent<HorizontalGroup>() is { } group)
            group.ChildAlignment = AgreementPanelParts.MiddleStart;
        foreach (var name in (string[])["Top.Left", "Top.Right", "Bottom"])
        {
            if (Find<Button>($"Action.{name}.Action") is { } button)
                button.Interactable = true;
        }
        Paint("Top.Left", Color.Black);
        Paint("Top.Right", isYellow ? Color.Black : Color.White);
    }

    public void Write(EuropeInformingViewContent content)
    {
        AccountPanelParts.Write(Find<Text>("Title"), content.Title);
        AccountPanelParts.Write(Find<Text>("Message"), content.Content);
        AccountPanelParts.Write(Find<Text>("Action.Top.Left.Action.Text"), content.LeftBtnText);
        AccountPanelParts.Write(Find<Text>("Action.Top.Right.Action.Text"), content.RightBtnText);
    }

    /// <param name="canClose">In the settings one can close the panel; at the start there is the lower button in its place.</param>
    public void Arrange(bool canClose, bool hasBoxes)
    {
        Find<Button>("Close")?.GameObject.SetActive(canClose);
        panel.FindBelow(Names + "Action.Bottom")?.SetActive(!canClose);
        Boxes?.SetActive(hasBoxes);
        // Boxes need more room.
        if (ApplicationHelper.IsPortrait() && panel.FindBelow(Root)?.Transform is RectTransform root)
            root.OffsetMin = new Vector2(60, hasBoxes ? 200 : 295);
    }

    /// <param name="hasMore">The button leads to the boxes, instead of signing.</param>
    public void ShowBottomButton(bool hasMore, string text)
    {
        var path = (hasMore, isYellow) switch
        {
            (true, true) => ACTION_BOTTOM_TWO_BG_YELLOWG_PATH,
            (true, false) => ACTION_BOTTOM_TWO_BG_SLATEGREY_PATH,
            (false, true) => ACTION_BOTTOM_ONE_BG_YELLOWG_PATH,
            (false, false) => ACTION_BOTTOM_ONE_BG_SLATEGREY_PATH,
        };
        AgreementPanelParts.SetPicture(Find<Image>("Action.Bottom.Action"), path);
        AccountPanelParts.Write(Find<Text>("Action.Bottom.Action.Text"), text);
        Paint("Bottom", hasMore ? Color.Black : Color.White);
    }

    private void Paint(string button, Color color)
    {
        if (Find<Text>($"Action.{button}.Action.Text") is { } label)
            label.Color = color;
    }

    private T? Find<T>(string name) where T : Component => panel.FindBelow(Names + name)?.GetComponent<T>();
}
