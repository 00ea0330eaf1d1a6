using System.Collections.Generic;
using Brimhold.Engine;
using ORN.Base.Foundation.Extensions.Components;
using ORN.Base.Foundation.UI.Framework;
using ORN.Base.Foundation.UIHelper;

namespace Brimhold.Sdk.Panels;

/// <summary>Shows the awards, the services and, to whoever never wants to come, a question.</summary>
public class ORNPlayerRelationshipPanelBehaviour : ORNUIModuleBaseBehaviour, IPlayerRelationShipPanelView
{
    private const string Names = "ORN.PlayerRelationshipPanel.";
    private const int SpaceBelow = 15;

    /// <summary>Made anew each time that data are shown.</summary>
    private readonly List<GameObject> rows = [];

    private PlayerRelationshipPanelPresenter? presenter;

    public void SetPresenter(PlayerRelationshipPanelPresenter? presenter) => this.presenter = presenter;

    public override ORNBackKeyHandler? GetUIBackKeyHandler() => () => presenter?.OnCloseClicked();

    public void ShowData(ORNPlayerRelationshipPanel panel)
    {
        // They wait for pictures of the rows that go.
        StopAllRoutines();
        rows.ForEach(row => Destroy(row));
        rows.Clear();
        Write(GameObject, "Title", panel.LocalizedTitle);
        Write(GameObject, "Description", panel.LocalizedDescription);
        Write(GameObject, "Awards.Description", panel.Awards.LocalizedEstablishedAwardDescription);
        WriteLabel(Find(GameObject, "Button.Never"), panel.BtnNever.LocalizedLabel);
        WriteLabel(Find(GameObject, "Button.ThinkOver"), panel.BtnThinkOver.LocalizedLabel);
        foreach (var address in panel.Awards.AwardImageURLs)
            AddAward(address);
        foreach (var service in panel.IMs)
            AddService(service);
        FillQuestion(panel.Question);
        ShowBottom(panel.Type == ORNPlayerRelationshipPanel.PanelType.NeedConfirm);
    }

    public void ShowQuestion() => Find(GameObject, "Question.Panel")?.SetActive(true);

    public override void ShowToast(string message) =>
        GameObjectComponentHelper.AddComponent<PlayerRelationshipToastBehaviour>(Find(GameObject, "Toast.Root"))?.Show(message);

    protected override void OnBindObject()
    {
        if (Find(GameObject, "Description") is { } description)
            GameObjectComponentHelper.AddComponent<ORNCustomizedText>(description)!.SetTextArbAlignment();
        PanelParts.OnClick(Find(GameObject, "Close")?.GetComponent<Button>(), () => presenter?.OnCloseClicked());
        PanelParts.OnClick(Find(GameObject, "Button.Never")?.GetComponent<Button>(), () => presenter?.OnNeverClicked());
        PanelParts.OnClick(Find(GameObject, "Button.ThinkOver")?.GetComponent<Button>(), () => presenter?.OnThinkOverClicked());
        foreach (var hidden in (string[])["Awards.Item", "IMs.Item", "Question.Options.Item", "Question.Panel", "Toast.Root"])
            Find(GameObject, hidden)?.SetActive(false);
    }

    protected override void OnBindData()
    {
        presenter?.OnShowData();
        LayoutRebuilder.RebuildNow(Find(GameObject, "IMs.Item")?.Transform.Parent as RectTransform);
    }

    private void AddAward(string address)
    {
        if (AddRow("Awards.Item") is not { } row)
            return;
        // One that can't be shown leaves no gap.
        StartRoutine(PictureFromWeb.Load(address, Find(row, "Awards.Item.Icon"), Find(row, "Awards.Item.Loading"), () => row.SetActive(false)));
    }

    private void AddService(ORNPlayerRelationshipIM service)
    {
        if (AddRow("IMs.Item") is not { } row)
            return;
        var hasCopy = service.Type != ORNPlayerRelationshipIM.IMStyle.Link;
        var hasLink = service.Type != ORNPlayerRelationshipIM.IMStyle.Copy;
        Find(row, "IM.Info.Account.Panel")?.SetActive(hasCopy);
        Write(row, "IM.Info.Account", service.AccountText);
        PanelParts.OnClick(Find(row, "Button.Copy")?.GetComponent<Button>(), () => presenter?.OnIMCopyClicked(service.BtnCopy.ClickId));
        var link = Find(row, "Button.Link");
        link?.SetActive(hasLink);
        WriteLabel(link, service.BtnOfficialAccount.LocalizedLabel);
        PanelParts.OnClick(link?.GetComponent<Button>(), () => presenter?.OnIMLinkClicked(service.BtnOfficialAccount.ClickId));
        var icon = Find(row, "IM.Icon.Icon");
        StartRoutine(PictureFromWeb.Load(service.IconURL, icon, Find(row, "IM.Icon.Loading"), () => icon?.SetActive(true)));
    }

    private void FillQuestion(ORNPlayerRelationshipQuestion question)
    {
        Write(GameObject, "Question.Description", question.LocalizedQuestionDescription);
        foreach (var option in question.Options)
        {
            if (AddRow("Question.Options.Item") is not { } row)
                continue;
            PanelParts.Write(row.FindBelow("ORN.PlayerRestionshipPanel.Question.Option.Label")?.GetComponent<Text>(), option.LocalizedLabel);
            row.GetComponent<Toggle>()?.ValueChanged.Add(isOn =>
            {
                if (isOn)
                    presenter?.OnQuestionOptionClicked(option.ClickId);
            });
        }
        if (Find(GameObject, "Question.Options.Item")?.Transform.Parent is not RectTransform list || list.GameObject.GetComponent<GridGroup>() is not { } grid)
            return;
        var width = (list.Rect.width - grid.Padding.Horizontal) / grid.ConstraintCount;
        grid.CellSize = new Vector2(width, grid.CellSize.y);
    }

    /// <summary>The panel grows by the height of the strip, upwards and downwards alike.</summary>
    private void ShowBottom(bool isShown)
    {
        if (Find(GameObject, "Bottom") is not { } strip || strip.ActiveSelf == isShown)
            return;
        var height = (int)((RectTransform)strip.Transform).Rect.height;
        strip.SetActive(isShown);
        if (Find(GameObject, "View")?.GetComponent<VerticalGroup>() is { } view)
            view.Padding = view.Padding with { bottom = isShown ? height + SpaceBelow : 0 };
        if (Find(GameObject, "Root")?.Transform is not RectTransform root)
            return;
        var half = new Vector2(0, isShown ? height / 2 : -(height / 2));
        root.OffsetMin -= half;
        root.OffsetMax += half;
    }

    private GameObject? AddRow(string template)
    {
        if (Find(GameObject, template) is not { } original)
            return null;
        var row = EngineObject.Copy(original, original.Transform.Parent);
        row.SetActive(true);
        rows.Add(row);
        return row;
    }

    private static GameObject? Find(GameObject at, string part) => at.FindBelow(Names + part);

    private static void Write(GameObject at, string part, string? text) => PanelParts.Write(Find(at, part)?.GetComponent<Text>(), text);

    private static void WriteLabel(GameObject? button, string? text)
    {
        if (button)
            PanelParts.Write(FindComponentInChildren<Text>(button), text);
    }
}
