using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Game.Cutscene;
using Brimhold.Game.Tests.Cutscene;
using Brimhold.Toolkit.Ui;
using Framework.Guide;
using Quarn.Modular.UI;
using Xunit;
using static Framework.Guide.GuideStepType;

namespace Brimhold.Game.Tests.Guide;

public sealed class PanelTests : IDisposable
{
    private readonly PanelStage stage = new();

    private GuideHighlightMask Mask => stage.Elements.BgMask!;

    private Transform Finger => stage.Elements.Fingers[0]!;

    public void Dispose() => stage.Dispose();

    [Fact]
    public void AGuideLeadsThroughAScreen()
    {
        var bought = new List<string>();
        stage.Button("Buy", 12, 100, clicked: () => bought.Add("Buy"));
        stage.Button("Sell", 13, 300, clicked: () => bought.Add("Sell"));
        stage.Run(
            stage.Tell(1, 2, "Welcome <b>home</b>"),
            stage.Step(2, 3, ClickAnywhere),
            stage.Tap(3, 4, 12, isMasked: true, mask: EMaskType.Box),
            stage.Tap(4, 5, 13),
            stage.SlideRight(5, 0));
        stage.Ui.Frame(4);

        // The first tap only completes the text.
        Assert.True(stage.Panel.IsShowingDialog);
        stage.Ui.Tap(20, 300);
        Assert.Equal((2, "Welcome <b>home</b>"), (PanelStage.At, stage.Elements.AvatarTipLabel!.text));
        stage.Ui.Tap(20, 300);
        Assert.Equal(3, PanelStage.At);

        // Through the mask, and then without one.
        stage.Ui.Frame(2);
        stage.Ui.Tap(320, 120);
        Assert.Equal(3, PanelStage.At);
        stage.Ui.Tap(120, 120);
        Assert.Equal(4, PanelStage.At);
        stage.Ui.Frame(2);
        stage.Ui.Tap(320, 120);
        Assert.Equal(5, PanelStage.At);
        Assert.Equal(["Buy", "Sell"], bought);

        stage.Ui.Drag(new Vector2(100, 300), new Vector2(100, 380), 4);
        Assert.Equal(5, PanelStage.At);
        stage.Ui.Drag(new Vector2(100, 300), new Vector2(200, 320), 4);
        Assert.Equal((0, false), (PanelStage.At, stage.Elements.GameObject.ActiveSelf));
    }

    [Fact]
    public void AnEarlierTouchCompletesNoStep()
    {
        stage.Run(
            stage.TapNear(1, 2, 200, 200, 50),
            stage.TapNear(2, 3, 200, 200, 50),
            stage.Step(3, 4, ClickAnywhere),
            stage.SlideRight(4, 0, atOnce: true));
        stage.Ui.Tap(260, 200);
        Assert.Equal(1, PanelStage.At);
        for (var step = 2; step <= 4; step++)
        {
            stage.Ui.Tap(230, 220);
            Assert.Equal(step, PanelStage.At);
        }
        // A drag is no tap, and ends this step while the finger still moves.
        stage.Ui.Drag(new Vector2(100, 100), new Vector2(150, 100), 3, release: false);
        Assert.Equal(0, PanelStage.At);
    }

    [Fact]
    public void NothingIsPointedAtThatCannotBeTouched()
    {
        var button = stage.Button("Buy", 12, 100);
        stage.Run(stage.Tap(1, 0, 12, offsetX: 5, offsetY: 7, isMasked: true, mask: EMaskType.Box));
        stage.Ui.Frame(2);
        Assert.Equal((true, new Vector3(125, 127, 0)), (Mask.GameObject.ActiveSelf, Finger.Position));

        var cover = UiStage.Add<Image>(stage.Ui.Canvas, "Cover", 0, 0, 400, 400);
        stage.Ui.Frame(2);
        Assert.Equal((false, GuidePanel.INVAILD_POS), (Mask.GameObject.ActiveSelf, Finger.LocalPosition));
        EngineObject.DestroyNow(cover.GameObject);
        stage.Ui.Frame(2);
        Assert.True(Mask.GameObject.ActiveSelf);

        // The screen is built anew.
        EngineObject.DestroyNow(button.GameObject);
        stage.Ui.Frame(2);
        Assert.False(Mask.GameObject.ActiveSelf);
        stage.Button("Buy", 12, 200);
        stage.Ui.Frame(2);
        Assert.Equal((true, new Vector3(225, 127, 0)), (Mask.GameObject.ActiveSelf, Finger.Position));
        stage.Ui.Tap(220, 120);
        Assert.Equal(0, PanelStage.At);
    }

    /// <summary>Its first node has darkened the screen, by itself or by a script, before the next one says that it isn't for this player.</summary>
    [Theory]
    [InlineData(GuideExcudeType.MaskAble)]
    [InlineData((GuideExcudeType)6001)]
    public void AGuideThatDoesNotStartLeavesNoDark(GuideExcudeType kind)
    {
        var clicks = 0;
        stage.Button("Buy", 12, 100, clicked: () => clicks++);
        stage.Guides.Then = line =>
        {
            stage.Panel.Open();
            stage.Panel.SetMaskActive(true);
        };
        var dark = stage.Deed(1, 0, kind, 1);
        (dark.bFireCheck, dark.Ops) = (true, [20]);
        stage.Run(dark, new GuideOperate { Guid = 20 });
        stage.Ui.Tap(120, 120);
        Assert.Equal((0, 1, false), (PanelStage.At, clicks, stage.Elements.GameObject.ActiveSelf));

        // What another guide shows stays, and what it leaves free stays free.
        stage.Guides.Guides[2] = stage.Guides.Guides[1];
        RefuseDuring(stage.Tap(2, 0, 12, isMasked: true));
        Assert.Equal((true, "Buy"), (Mask.IsActiveAndEnabled, Mask.GetTarget()?.Name));
        RefuseDuring(stage.Step(2, 0, WaitGameobjectActive, 99, 0));
        Assert.False(Mask.IsActiveAndEnabled);

        void RefuseDuring(BaseNode step)
        {
            var scripts = stage.Guides.Then;
            stage.Guides.Then = null;
            stage.Run(step);
            stage.Guides.Then = scripts;
            Assert.False(GuideStage.System.DoGuide(2, 0, null, true));
            stage.Ui.Frame(2);
        }
    }

    [Fact]
    public void AGuideThatDoesNotStartLeavesTheRunningOneItsWords()
    {
        var other = stage.Tell(1, 0, "Not now", speed: 0);
        (other.bFireCheck, other.Ops) = (true, [20]);
        stage.Run(other, new GuideOperate { Guid = 20 });
        stage.Guides.Guides[2] = stage.Guides.Guides[1];
        stage.Run(stage.Tell(2, 3, "Welcome", speed: 0), stage.Step(3, 0, ClickAnywhere));
        Assert.False(GuideStage.System.DoGuide(2, 0, null, true));
        stage.Ui.Frame(2);
        Assert.Equal((true, "Welcome"), (stage.Elements.AvatarTipLabel!.IsActiveAndEnabled, stage.Elements.AvatarTipLabel.text));
    }

    /// <summary>A widget that never comes, none at all, and a mask over everything while a step waits for something else.</summary>
    [Theory]
    [InlineData(ClickUI, 99)]
    [InlineData(ClickUI, 0)]
    [InlineData(WaitGameobjectActive, 12)]
    public void NoGuideKeepsThePlayerForEver(GuideStepType type, int widget)
    {
        stage.Button("Buy", 12, 100);
        // In a wide window, masks beside the screens take touches above everything. They are nothing to read.
        var sides = UiStage.MakeCanvas("Sides", stage.Ui.Canvas.Transform);
        UiStage.Place(sides, stage.Ui.Canvas.Transform, 0, 0, 400, 400);
        (sides.OverrideSorting, sides.SortingOrder) = (true, 200);
        new GameObject("Root", typeof(RectTransform)).AddComponent<UIRoot>().SafeAreaLeftTf = UiStage.Add<Image>(sides, "Left", 0, 0, 80, 400).RectTransform;
        stage.Run(stage.Deed(1, 2, GuideExcudeType.MaskAble, 1), stage.Step(2, 0, type, widget, 0));
        using var log = new LogLines();
        for (var i = 0; i < 80; i++)
            stage.Panel.Update(1);
        Assert.Equal(2, PanelStage.At);
        for (var i = 0; i < 20; i++)
            stage.Panel.Update(1);
        Assert.Equal((0, false), (PanelStage.At, stage.Elements.GameObject.ActiveSelf));
        Assert.Single(log.Errors);
    }

    [Fact]
    public void AGuideWaitsWhileThePlayerReadsOrAFilmRuns()
    {
        stage.Button("Buy", 12, 100);
        stage.Run(stage.Deed(1, 2, GuideExcudeType.MaskAble, 1), stage.Step(2, 0, WaitGameobjectActive, 12, 0));
        using var log = new LogLines();
        var window = UiStage.MakeCanvas("Window", stage.Ui.Canvas.Transform);
        UiStage.Place(window, stage.Ui.Canvas.Transform, 100, 100, 200, 200);
        (window.OverrideSorting, window.SortingOrder) = (true, 200);
        UiStage.Add<Image>(window, "Close", 150, 150, 20, 20);
        stage.Ui.Frame();
        Pass(100);
        Assert.Equal(2, PanelStage.At);
        window.GameObject.SetActive(false);

        var module = new CutsceneModule();
        module.Init();
        var films = CutsceneModule.Manager!;
        films.Shutdown();
        var written = new CutsceneStage(stage.Ui.Stage);
        written.Write("Film", [new ProbeClip("a", 0, 1000)]);
        films.RegisterCallback(written);
        var film = films.CreateCutscene("Film", null, false, true);
        films.PlayCutscene(film);
        Pass(100);
        Assert.Equal(2, PanelStage.At);

        // One that waits for the guide would wait for ever.
        films.PauseCutscene(film);
        Pass(80);
        Assert.Equal(2, PanelStage.At);
        Pass(12);
        Assert.Equal(0, PanelStage.At);
        module.Dispose();

        void Pass(int seconds)
        {
            for (var i = 0; i < seconds; i++)
                stage.Panel.Update(1);
        }
    }

    [Theory]
    [InlineData(0, "Screen/List/Content/Row0")]
    [InlineData(1, "Screen/List/Content/Row1")]
    [InlineData(-1, "Screen/List")]
    public void ItemsOfListsCountFromTheFirst(int index, string path)
    {
        var screen = UiStage.Add<CanvasGroup>(stage.Ui.Canvas, "Screen", 0, 0, 400, 400);
        var list = UiStage.Add<Image>(screen, "List", 50, 50, 200, 200).GameObject.AddComponent<ScrollView>();
        list.Content = (RectTransform)UiStage.Add<CanvasGroup>(list, "Content", 0, 0, 200, 200).Transform;
        for (var i = 0; i < 2; i++)
            UiStage.Add<Image>(list.Content, $"Row{i}", 0, i * 50, 200, 40);
        var marker = list.GameObject.AddComponent<GuideGuid>();
        (marker.guid, marker.listViewComp) = (12, list);
        GuideGuidUtl.OnAdd(marker, false);
        stage.Run(stage.Tap(1, 0, 12, item: index + 1, isMasked: true));
        stage.Ui.Frame(2);
        Assert.Equal("Canvas/" + path, GuideGuidUtl.GetNodeFullPath(Mask.GetTarget()));
    }

    /// <summary>Its cell is filled with another row as soon as the player has scrolled on.</summary>
    [Theory]
    [InlineData("")]
    [InlineData("Buy")]
    public void AnItemOfALongListIsPointedAtWhereverItIs(string below)
    {
        var view = UiStage.Add<Image>(stage.Ui.Canvas, "List", 50, 50, 200, 200).GameObject.AddComponent<ScrollView>();
        view.Content = (RectTransform)UiStage.Add<CanvasGroup>(view, "Content", 0, 0, 200, 200).Transform;
        var list = view.GameObject.AddComponent<IrregularList>();
        list.cellPrefab = UiStage.Add<Image>(stage.Ui.Canvas, "Row", 0, 0, 200, 40).GameObject;
        UiStage.Add<Image>(list.cellPrefab.Transform, "Buy", 0, 0, 40, 40);
        list.Init(null, (cell, _, _) => ((RectTransform)cell.Transform).SetSize(RectAxis.Vertical, 40));
        list.ShowList(200, true, false);
        EngineObject.DestroyNow(list.cellPrefab);
        var marker = view.GameObject.AddComponent<GuideGuid>();
        marker.guid = 12;
        GuideGuidUtl.OnAdd(marker, false);
        stage.Run(stage.Tap(1, 0, 12, item: 3, below: below, isMasked: true));
        stage.Ui.Frame(3);
        Assert.Equal(2, Item());

        for (var i = 0; i < 40; i++)
        {
            view.Content.AnchoredPosition += new Vector2(0, 100);
            stage.Ui.Frame();
            Assert.Contains(Item(), new[] { 2, -1 });
        }
        stage.Ui.Frame(200);
        Assert.Equal(2, Item());
        stage.Ui.Tap(Finger.Position.x, Finger.Position.y);
        Assert.Equal(0, PanelStage.At);

        int Item() => Mask.GetTarget() is { } target ? list.GetIndexByItem((below.Length == 0 ? target : target.Parent!).GameObject) : -1;
    }

    /// <summary>The mask lets the target be touched whatever points at it.</summary>
    [Theory]
    [InlineData(EFingerType.None)]
    [InlineData(EFingerType.Arrow)]
    [InlineData(EFingerType.Effect)]
    public void AMaskedWidgetNeedsNoFinger(EFingerType finger)
    {
        stage.Button("Buy", 12, 100);
        stage.Run(stage.Tap(1, 0, 12, finger: finger, isMasked: true));
        stage.Ui.Frame(2);
        stage.Ui.Tap(120, 120);
        Assert.Equal(0, PanelStage.At);
    }

    [Fact]
    public void AThingInTheWorldIsTouchedWhereItIsSeen()
    {
        var camera = new GameObject("Camera") { Tag = "MainCamera" }.AddComponent<Camera>();
        camera.Transform.Position = new Vector3(0, 0, -10);
        var house = new GameObject("House");
        house.Transform.Position = new Vector3(2, 0, 0);
        var marker = house.AddComponent<GuideGuid>();
        (marker.guid, marker.ConvertUIPos) = (12, true);
        GuideGuidUtl.OnAdd(marker, false);
        stage.Run(stage.Tap(1, 0, 12, "Yard", isMasked: true));
        stage.Ui.Frame(2);
        var seen = camera.WorldToScreen(house.Transform.Position);
        Assert.Equal((seen.x, seen.y), (Finger.Position.x, Finger.Position.y));
        stage.Ui.Tap(50, 50);
        Assert.Equal(1, PanelStage.At);
        stage.Ui.Tap(seen.x, seen.y);
        Assert.Equal(0, PanelStage.At);
    }

    [Fact]
    public void ACopyAboveTheMaskStandsForItsWidget()
    {
        var clicks = 0;
        stage.Button("Buy", 12, 100, clicked: () => clicks++);
        stage.Run(stage.Tap(1, 2, 12, isCopied: true, isMasked: true), stage.Step(2, 0, ClickAnywhere));
        stage.Ui.Frame(2);
        var copy = Assert.Single(stage.Elements.TargetContainer!.GetComponentsInChildren<Button>());
        Assert.Equal(new Vector3(100, 100, 0), copy.Transform.Position);
        stage.Ui.Tap(120, 120);
        stage.Ui.Frame();
        Assert.Equal((1, 2, true), (clicks, PanelStage.At, copy.IsDestroyed));
    }

    [Fact]
    public void ATapOnACopyPressesTheButtonThatWasMeant()
    {
        var bought = new List<string>();
        stage.Button("Buy", 12, 100, clicked: () => bought.Add("Buy"));
        stage.Button("Sell", 13, 300, clicked: () => bought.Add("Sell"));
        stage.Run(stage.Tap(1, 2, 12, isCopied: true, isMasked: true), stage.Tap(2, 0, 13, isCopied: true, isMasked: true));
        stage.Ui.Frame(2);
        stage.Ui.Tap(120, 120);
        Assert.Equal((2, "Buy"), (PanelStage.At, string.Join(" ", bought)));
        stage.Ui.Frame(2);
        stage.Ui.Tap(320, 120);
        Assert.Equal((0, "Buy Sell"), (PanelStage.At, string.Join(" ", bought)));
    }

    /// <summary>Also where the button tells of its clicks itself, and the next step has no mask.</summary>
    [Theory]
    [InlineData(12, false)]
    [InlineData(13, true)]
    public void ATapThroughTheMaskCompletesOneStep(int next, bool isOption)
    {
        var button = stage.Button("Buy", 12, 100);
        EventTriggerListener.Get(button.GameObject)!.SetGuideGuid(button.GetComponent<GuideGuid>());
        stage.Button("Sell", 13, 300);
        var second = stage.Tap(2, 3, next);
        second.bOption = isOption;
        stage.Run(stage.Tap(1, 2, 12, isMasked: true), second, stage.Tap(3, 0, 13));
        stage.Ui.Frame(2);
        stage.Ui.Tap(120, 120);
        Assert.Equal(2, PanelStage.At);
        stage.Ui.Frame(2);
        stage.Ui.Tap(next == 12 ? 120 : 320, 120);
        Assert.Equal(3, PanelStage.At);
    }

    /// <summary>Else a button that reports long presses would do so for ever.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhatWasPressedThroughTheMaskIsLetGo(bool copied)
    {
        stage.Button("Buy", 12, 100).GameObject.AddComponent<EventProbe>();
        stage.Button("Sell", 13, 300).GameObject.AddComponent<EventProbe>();
        stage.Run(stage.Tap(1, 2, 12, isCopied: copied, isMasked: true), stage.Tap(2, 0, 13, isCopied: copied, isMasked: true));
        stage.Ui.Frame(2);
        EventProbe.Take();
        stage.Ui.Drag(new Vector2(120, 120), new Vector2(120, 300), 3);
        Assert.Equal(["Buy down", "Buy up"], Presses());

        // The guide goes on while the finger is still there.
        stage.Ui.Drag(new Vector2(120, 120), new Vector2(120, 120), 1, release: false);
        GuideStage.System.DoNext();
        stage.Ui.Frame(2);
        InputQueue.ButtonUp(0, 120, 120);
        stage.Ui.Frame();
        Assert.Equal(["Buy down", "Buy up"], Presses());
        Assert.Equal(2, PanelStage.At);

        static string[] Presses() => Array.FindAll(EventProbe.Take().Split(", "), call => call.EndsWith(" down") || call.EndsWith(" up"));
    }

    [Fact]
    public void WhoeverPressesTheDarkTouchesNothingThatComesThere()
    {
        stage.Button("A", 11, 100);
        stage.Button("B", 12, 200, 100, () => Assert.Fail("not pressed"));
        stage.Run(
            stage.Tap(1, 2, 11, isMasked: true, mask: EMaskType.Box),
            stage.Tap(2, 0, 12, isMasked: true, mask: EMaskType.Box));
        InputQueue.PointerMoved(220, 120);
        InputQueue.ButtonDown(0, 220, 120);
        stage.Ui.Frame(2);
        GuideStage.System.DoNext();
        stage.Ui.Frame(2);
        InputQueue.ButtonUp(0, 220, 120);
        stage.Ui.Frame(2);
        Assert.Equal(2, PanelStage.At);
    }

    /// <summary>The box is 400 wide, the text 40 high.</summary>
    [Theory]
    [InlineData(45, 200)]
    [InlineData(200, 280)]
    public void ATipIsAsHighAsItsTextNeeds(int letters, float height)
    {
        var box = (RectTransform)stage.Elements.DescBgs[0]!;
        stage.Panel.CalcDescBgHeight(EDescBGType.Box, $"<color=red>{new string('a', letters)}</color>");
        Assert.Equal((400, height), (box.Rect.width, box.Rect.height));
    }

    [Fact]
    public void ATipStaysOnTheScreenAndShowsItsOwnTextAlone()
    {
        var box = (RectTransform)stage.Elements.DescBgs[0]!;
        var label = stage.Elements.AvatarTipLabel!;
        stage.Button("Buy", 12, 340, 300);
        stage.Panel.Show();
        box.SetSize(RectAxis.Horizontal, 200);
        Tip("<i>old words</i>", 1, 100);
        stage.Ui.Frame(4);
        Assert.StartsWith("<i>", label.text);
        Assert.Equal(300, box.Position.x);

        Tip("new", 0, 0);
        stage.Ui.Frame(8);
        Assert.Equal(("new", false, true), (label.text, stage.Panel.IsShowingDialog, box.GameObject.ActiveSelf));
        stage.Panel.Update(0.2f);
        Assert.True(box.GameObject.ActiveSelf);

        void Tip(string text, float speed, int hideAfter) =>
            stage.Panel.AddTipDock(EDescBGType.Box, "", text, Color.White, speed, hideAfter, default, false, 12, "", 0, "", true);
    }

    /// <summary>Else nobody with a slow machine would wait for the end.</summary>
    [Fact]
    public void ASlowFrameWritesAllThatItsTimeIsWorth()
    {
        stage.Panel.Show();
        stage.Panel.AddTipDock(EDescBGType.Box, "", "Welcome home, and come in", Color.White, 1, 0, default, false, 0, "", 0, "", false);
        stage.Ui.Frame(3);
        Assert.InRange(stage.Elements.AvatarTipLabel!.text.Length, 1, 4);
        stage.Ui.Frame(1, 1 / 6f);
        Assert.InRange(stage.Elements.AvatarTipLabel.text.Length, 10, 15);
    }

    /// <summary>Guides begin where a place has just been loaded.</summary>
    [Fact]
    public void ALongFrameBeforeATipDoesNotSlowItsWriting()
    {
        stage.Panel.Show();
        stage.Ui.Frame(1, 1 / 3f);
        stage.Panel.AddTipDock(EDescBGType.Box, "", "Welcome home, and come in", Color.White, 1, 0, default, false, 0, "", 0, "", false);
        stage.Ui.Frame(18, 1 / 60f);
        Assert.InRange(stage.Elements.AvatarTipLabel!.text.Length, 6, 12);
    }
}
