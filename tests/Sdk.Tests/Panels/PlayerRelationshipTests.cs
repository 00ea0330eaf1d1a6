using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Sdk.Panels;
using Brimhold.Sdk.Tests.Foundation.Ui;
using ORN.Core.Error;
using Xunit;

namespace Brimhold.Sdk.Tests.Panels;

/// <summary>The panel on a template that has its parts and no looks.</summary>
public sealed class PlayerRelationshipTests : IDisposable, IPlayerRelationshipService
{
    private const string Names = "ORN.PlayerRelationshipPanel.";

    private readonly PanelStage stage = new();
    private readonly List<string> reported = [];
    private readonly ORNPlayerRelationshipPanelBehaviour panel;

    public PlayerRelationshipTests()
    {
        var root = Add(stage.Ui.Canvas.GameObject, "Root");
        root.SetActive(false);
        ((RectTransform)root.Transform).SizeDelta = new Vector2(600, 800);
        foreach (var text in (string[])["Title", "Description", "Awards.Description", "Question.Description"])
            Add(root, text, typeof(Text));
        foreach (var button in (string[])["Close", "Button.Never", "Button.ThinkOver"])
            Add(Add(root, button, typeof(Button)), "Label", typeof(Text));
        var award = Add(root, "Awards.Item");
        Add(award, "Awards.Item.Icon", typeof(RawImage));
        Add(award, "Awards.Item.Loading");
        var service = Add(root, "IMs.Item");
        Add(service, "IM.Icon.Icon", typeof(RawImage));
        Add(Add(service, "IM.Info.Account.Panel"), "IM.Info.Account", typeof(Text));
        Add(service, "Button.Copy", typeof(Button));
        Add(Add(service, "Button.Link", typeof(Button)), "Label", typeof(Text));
        var options = Add(root, "Question.Panel", typeof(GridGroup));
        ((RectTransform)options.Transform).SizeDelta = new Vector2(420, 100);
        var grid = options.GetComponent<GridGroup>()!;
        (grid.Constraint, grid.ConstraintCount, grid.Padding) = (GridConstraint.FixedColumns, 4, new Padding(10, 10, 0, 0));
        Add(options, "Question.Options.Item", typeof(Toggle));
        Add(root, "View", typeof(VerticalGroup));
        var strip = Add(root, "Bottom");
        ((RectTransform)strip.Transform).SizeDelta = new Vector2(600, 100);
        strip.SetActive(false);
        Add(Add(root, "Toast.Root"), "Toast.Text", typeof(Text));
        panel = root.AddComponent<ORNPlayerRelationshipPanelBehaviour>();
        panel.DestroyOnClosed = false;
    }

    public void Dispose() => stage.Dispose();

    void IPlayerRelationshipService.ReportPlayerRelationshipPanelAction(string messageId, string clickId, ORNPlayerRelationshipRecordPanelActionCallback callback)
    {
        reported.Add($"{messageId} {clickId}");
        callback(ORNError.NoneError());
    }

    private static GameObject Add(GameObject parent, string name, params Type[] components)
    {
        var made = new GameObject(Names + name, [typeof(RectTransform), .. components]);
        made.Transform.SetParent(parent.Transform, false);
        return made;
    }

    private GameObject[] Shown(string name) => [.. panel.GetComponentsInChildren<RectTransform>(true).Where(part => part.Name == Names + name + "(Clone)").Select(part => part.GameObject)];

    private static Button ButtonOf(GameObject at, string name) => at.GetComponentsInChildren<Button>(true).First(button => button.Name == Names + name);

    [Fact]
    public void EachActionIsReportedAndNothingPilesUp()
    {
        ORNPlayerRelationshipIM Service(string name, ORNPlayerRelationshipIM.IMStyle style) => new()
        {
            Type = style,
            OfficialAccount = name,
            LocalizedOfficialAccountLabel = "At ",
            LocalizedCopySuccessLabel = "{0} is copied",
            OfficialAccountUrl = "file:///bin/sh",
            BtnCopy = new() { ClickId = "copy " + name },
            BtnOfficialAccount = new() { ClickId = "link " + name },
        };
        panel.SetPresenter(new PlayerRelationshipPanelPresenter(panel, new PlayerRelationshipPanelModel(this, new ORNPlayerRelationshipPanel
        {
            MessageId = "m",
            Type = ORNPlayerRelationshipPanel.PanelType.NeedConfirm,
            IMs = [Service("hall", ORNPlayerRelationshipIM.IMStyle.Both), Service("tower", ORNPlayerRelationshipIM.IMStyle.Copy)],
            Question = new() { Options = [new() { ClickId = "far" }, new() { ClickId = "cold" }] },
            BtnNever = new() { ClickId = "never" },
        }, null)));
        for (var i = 0; i < 2; i++)
        {
            panel.ShowUIPanel();
            stage.Seconds(0.1f);
            Assert.Equal((2, 2), (Shown("IMs.Item").Length, Shown("Question.Options.Item").Length));
            Assert.Equal(900, ((RectTransform)panel.Transform).Rect.height);
            Assert.Equal(100, PanelStage.Find(Names + "View") is { } ? panel.GetComponentsInChildren<GridGroup>(true)[0].CellSize.x : 0);
            if (i == 0)
                panel.CloseUIPanel();
        }
        reported.Clear();
        var services = Shown("IMs.Item");
        Assert.False(ButtonOf(services[1], "Button.Link").GameObject.ActiveSelf);
        ButtonOf(services[1], "Button.Copy").Clicked.Raise();
        Assert.Equal(("tower", "At tower is copied"), (Clipboard.Text, PanelStage.Find(Names + "Toast.Text")!.GetComponent<Text>()!.text));
        ButtonOf(services[0], "Button.Link").Clicked.Raise();
        ButtonOf(panel.GameObject, "Button.Never").Clicked.Raise();
        stage.Seconds(2.2f);
        Assert.Null(PanelStage.Find(Names + "Toast.Text"));
        Shown("Question.Options.Item")[1].GetComponent<Toggle>()!.IsOn = true;
        Assert.Equal(["m copy tower", "m link hall", "m never", "m cold"], reported);
        Assert.False(panel.GameObject.ActiveSelf);
    }

    [Fact]
    public void PicturesThatComeLateFindNoRowsOfTheTimeBefore()
    {
        var faults = new List<string>();
        void Hear(string text, string stack, LogKind kind)
        {
            if (kind == LogKind.Exception)
                faults.Add(text);
        }
        var invitation = new ORNPlayerRelationshipPanel { Awards = new() { AwardImageURLs = ["http://127.0.0.1:1/cheese.png"] } };
        EngineLog.Logged += Hear;
        try
        {
            panel.ShowUIPanel();
            panel.ShowData(invitation);
            panel.ShowData(invitation);
            var award = Shown("Awards.Item")[^1];
            stage.Ui.Stage.Until(() => !award.ActiveSelf);
        }
        finally
        {
            EngineLog.Logged -= Hear;
        }
        Assert.Empty(faults);
    }
}
