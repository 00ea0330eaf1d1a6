using System;
using System.Collections.Generic;
using Brimhold.Engine;
using ORN.Base.Foundation.Extensions.Components;
using ORN.Foundation.Wrappers.Helpers;

namespace Brimhold.Sdk.Agreement;

/// <summary>What both looks of the panel with the player's choices do with their parts.</summary>
/// <param name="isYellow">Whether the template is in the light theme.</param>
/// <param name="whileOpen">Runs what a touch leads to, unless the panel goes already.</param>
internal sealed class EuropePanelParts(GameObject panel, Func<bool> isYellow, Func<IEuropeAgreementInformingPresenter?> presenter, Action<Action> whileOpen)
{
    public const string Root = "AgreementSigningDialogEuropeRoot";

    private const string Names = "AgreementSigningDialogEurope.", Left = "Action.Top.Left.Action", Right = "Action.Top.Right.Action", Bottom = "Action.Bottom.Action";
    private const string Images = "ORNSDK/Images/AgreementSigning/agreement_sign_";

    private readonly PolicyCheckboxes boxes = new(Names);

    private GameObject? Row => panel.FindBelow(Names + "Signing.TwoAgreements");
    private GameObject? BoxArea => panel.FindBelow(Names + "PolicyCheckboxes");

    /// <summary>At each showing: what the last one has left goes.</summary>
    public void Bind()
    {
        AgreementPanelParts.ClearRows(Row, Find<Text>("Title"), Find<Text>("Message"), BoxArea?.Transform);
        if (Row?.GetComponent<HorizontalGroup>() is { } group)
            group.ChildAlignment = AgreementPanelParts.MiddleStart;
        Bind(Left, view => view.OnLeftButtonClick());
        Bind(Right, view => view.OnRightButtonClick());
        Bind(Bottom, view => view.OnBottomButtonClick());
        AgreementPanelParts.OnTap(panel, Names + "Close", () => whileOpen(() => presenter()?.OnCloseClicked()), isOnce: false);
        Paint(Left, Color.Black);
        Paint(Right, isYellow() ? Color.Black : Color.White);
    }

    public void Show(EuropeInformingViewContent content, ORNAgreementSigningFile? agreements, List<ORNAgreementSigningOption>? options, List<string>? ticked)
    {
        Write("Title", content.Title);
        Write("Message", content.Content);
        Write(Left + ".Text", content.LeftBtnText);
        Write(Right + ".Text", content.RightBtnText);
        boxes.Show(BoxArea, options, Find<Text>("Title")?.Font, ticked,
            (option, isOn) => presenter()?.OnPolicyCheckedChanged(option.ItemId ?? "", isOn),
            url => WebviewDialogHelper.Show(url, null, null, null, null, null, null, null, 0, 0, true));
        AgreementPanelParts.AddRows(Row, agreements?.GetAgreements(), AgreementPanelParts.OnPaper, agreement => whileOpen(() => presenter()?.OnAgreementClicked(agreement)));
    }

    public void ArrangeForSettings() => Arrange(canClose: true, hasBoxes: true);

    /// <param name="hasMore">The lower button leads to the boxes, instead of signing.</param>
    public void ArrangeForStart(bool hasMore, string bottomText)
    {
        Arrange(canClose: false, hasBoxes: !hasMore);
        var picture = (hasMore ? "unselect_bg_" : "europe_bottom_one_") + (isYellow() ? "yellow_g" : "slategrey");
        AgreementPanelParts.SetPicture(Find<Image>(Bottom), BuiltIn.Load<Sprite>(Images + picture));
        Write(Bottom + ".Text", bottomText);
        Paint(Bottom, hasMore ? Color.Black : Color.White);
        if (!hasMore)
            AgreementPanelParts.ScrollTo(panel, 0);
    }

    public void TickAll()
    {
        foreach ((var box, _) in boxes.All)
            box.IsOn = true;
    }

    public void EnableBottomButton(bool isEnabled)
    {
        if (Find<Button>(Bottom) is { } button)
            button.Interactable = isEnabled;
    }

    /// <param name="canClose">In the settings one can close the panel; at the start there is the lower button in its place.</param>
    private void Arrange(bool canClose, bool hasBoxes)
    {
        Find<Button>("Close")?.GameObject.SetActive(canClose);
        panel.FindBelow(Names + "Action.Bottom")?.SetActive(!canClose);
        BoxArea?.SetActive(hasBoxes);
        // Boxes need more room; in a wide window only above the lower button.
        if ((ApplicationHelper.IsPortrait() || !canClose) && panel.FindBelow(Root)?.Transform is RectTransform root)
            root.OffsetMin = new Vector2(60, hasBoxes ? 200 : 295);
    }

    private void Bind(string button, Action<IEuropeAgreementInformingPresenter> tapped)
    {
        if (Find<Button>(button) is { } found)
            found.Interactable = true;
        AgreementPanelParts.OnTap(panel, Names + button, () => whileOpen(() =>
        {
            if (presenter() is { } listener)
                tapped(listener);
        }), isOnce: true);
    }

    private void Paint(string button, Color color)
    {
        if (Find<Text>(button + ".Text") is { } label)
            label.Color = color;
    }

    private void Write(string name, string text) => AgreementPanelParts.Write(panel, Names + name, text);

    private T? Find<T>(string name) where T : Component => AgreementPanelParts.Find<T>(panel, Names + name);
}
