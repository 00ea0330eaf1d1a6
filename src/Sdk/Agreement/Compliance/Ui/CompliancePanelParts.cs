using System;
using Brimhold.Engine;
using ORN.Base.Foundation.Extensions.Components;
using ORN.Base.Foundation.UI.Framework;

namespace Brimhold.Sdk.Agreement;

/// <summary>What the panels of both looks do with their parts.</summary>
internal sealed class CompliancePanelParts(GameObject panel)
{
    private const string Title = "防沉迷系统";
    private const int Groups = 3;

    private bool isHeightWanted;

    private Text? Message => panel.Transform.Find("CenterPanel")?.GameObject.FindBelow("Message")?.GetComponent<Text>();

    /// <summary>At each showing. There is no way out but through the buttons.</summary>
    public void Bind(ComplianceUIPresenter? presenter)
    {
        PanelParts.Write(panel.GetComponent<Text>("TopPanel/Title"), Title);
        panel.Transform.Find("TopPanel/CloseBtn")?.GameObject.SetActive(false);
        for (var group = 1; group <= Groups; group++)
        {
            OnClick(group, "LeftBtn", () => presenter?.OnLeftClicked());
            OnClick(group, "CenterBtn", () => presenter?.OnCenterClicked());
            OnClick(group, "RightBtn", () => presenter?.OnRightClicked());
            Row(group)?.SetActive(false);
        }
        isHeightWanted = true;
        presenter?.OnBindData();
    }

    /// <summary>Its blanks are ones at which no line breaks.</summary>
    public void Write(string? message, TextAnchor alignment)
    {
        if (Message is not { } label)
            return;
        PanelParts.Write(label, message?.Replace(' ', '\u00A0'));
        label.Alignment = alignment;
    }

    public void WriteButtons(int group, string left, string center, string right)
    {
        Row(group)?.SetActive(true);
        PanelParts.Write(Find<Text>(group, "LeftBtn/Text"), left);
        PanelParts.Write(Find<Text>(group, "CenterBtn/Text"), center);
        PanelParts.Write(Find<Text>(group, "RightBtn/Text"), right);
    }

    /// <summary>In the first frame after a showing, when the text knows its size: short messages take little room, and long ones are scrolled.</summary>
    public void AdjustHeight()
    {
        if (!isHeightWanted || Message is not { } label || panel.Transform.Find("CenterPanel") is not RectTransform center)
            return;
        isHeightWanted = false;
        var height = label.PreferredHeight switch
        {
            > 200 => 320,
            > 100 => 220,
            _ => 100,
        };
        if (center.SizeDelta.y != height)
            center.SizeDelta = new Vector2(center.SizeDelta.x, height);
        LayoutRebuilder.RebuildNow(panel.Transform as RectTransform);
        AgreementPanelParts.ScrollTo(panel, 1);
    }

    private GameObject? Row(int group) => panel.Transform.Find($"BottomPanel/Group{group}")?.GameObject;

    private T? Find<T>(int group, string part) where T : Component => Row(group)?.GetComponent<T>(part);

    private void OnClick(int group, string button, Action clicked) => PanelParts.OnClick(Find<Button>(group, button), clicked);
}
