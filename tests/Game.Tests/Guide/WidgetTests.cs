/*
 * Checks how guide widgets are found by number and tag, and how the layers over them pass touches
 * on. Widgets are built on a UiStage of 400 x 400, and a GuideStage on the same stage runs the
 * guide that taps are reported to. Mark makes a tagged screen with a widget numbered 7, which the
 * look-up tests then rename, move or destroy before asking GuideGuidUtl again. The last test
 * stands apart: it turns markers in a scene into script text and reads that from the log.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Game.Guide;
using Framework.Guide;
using Xunit;
using static Brimhold.Engine.Tests.UiStage;

namespace Brimhold.Game.Tests.Guide;

public sealed class WidgetTests : IDisposable
{
    private readonly UiStage ui = new(400, 400);
    private readonly GuideStage guides;

    /// <summary>
    /// The guide stage is made here because a field initializer can't refer to another instance
    /// field such as ui.
    /// </summary>
    public WidgetTests() => guides = new GuideStage(ui.Stage);

    public void Dispose() => guides.Dispose();

    [Fact]
    public void WidgetsWithOneNumberAreToldApartByTheirTags()
    {
        var (a, b) = (Mark("A"), Mark("B"));
        // With several widgets of one number, an empty tag gives the latest and an unknown tag
        // gives nothing.
        Assert.Equal([a, b, b, null], [Find("A"), Find("B"), Find(""), Find("C")]);

        // A screen is built again while the old one is still there.
        var rebuilt = Mark("A");
        // While both screens exist the older widget keeps the tag; the new one takes over when the
        // old screen is destroyed.
        Assert.Same(a, Find("A"));
        EngineObject.DestroyNow(a.Transform.Parent!.GameObject);
        Assert.Same(rebuilt, Find("A"));
        EngineObject.DestroyNow(b.GameObject);
        // One widget is left with this number, so it is found even under a tag that isn't its own.
        Assert.Same(rebuilt, Find("C"));

        static GuideGuid? Find(string tag) => GuideGuidUtl.FindGuide(7, tag);
    }

    /// <summary>As the rows of lists are, and screens that are kept.</summary>
    [Fact]
    public void AWidgetThatIsUsedAgainElsewhereLeavesItsOldPlace()
    {
        var (moved, other) = (Mark("A"), Mark("B"));
        moved.GameObject.SetActive(false);
        moved.Transform.SetParent(Mark("C").Transform.Parent, false);
        // The moved widget is still inactive here, so the search under C gives C's own widget, and
        // that one is destroyed. When the moved one wakes up it must be found under C and no
        // longer under A. Otherwise it would stand before the new widget there, as the older of
        // two wins.
        EngineObject.DestroyNow(GuideGuidUtl.FindGuide(7, "C")!.GameObject);
        moved.GameObject.SetActive(true);
        var next = Mark("A");
        Assert.Equal([next, other, moved], [GuideGuidUtl.FindGuide(7, "A"), GuideGuidUtl.FindGuide(7, "B"), GuideGuidUtl.FindGuide(7, "C")]);
    }

    [Fact]
    public void AnItemOfAListIsFoundByItsIndex()
    {
        // An index of -1 means the widget's own listIndex, which counts from 0: index 1 is the
        // second child, and null comes back while the list has one child. Another index goes
        // before the widget's own, so 0 gives the first child.
        var view = Add<ScrollView>(ui.Canvas, "List", 0, 0, 100, 100);
        view.Content = (RectTransform)Add<CanvasGroup>(view, "Content", 0, 0, 100, 100).Transform;
        var widget = view.GameObject.AddComponent<GuideGuid>();
        (widget.listViewComp, widget.listIndex) = (view, 1);
        Add<CanvasGroup>(view.Content, "First", 0, 0, 10, 10);
        Assert.Null(widget.GetWidget(-1));
        var second = Add<CanvasGroup>(view.Content, "Second", 0, 0, 10, 10);
        Assert.Equal([second.Transform, view.Content.GetChild(0)], [widget.GetWidget(-1), widget.GetWidget(0)]);
        Assert.Equal("Canvas/List/Content/Second", GuideGuidUtl.GetNodeFullPath(second.Transform));
    }

    [Fact]
    public void TheMaskLetsOnlyTheTargetBeTouched()
    {
        var clicked = new List<string>();
        // Both buttons have the number 12, so the number alone can't tell the right one; the mask
        // has to go by the place of its target. It is added after them and so lies on top.
        var (target, other) = (Button("Target", 50), Button("Other", 200));
        var mask = Add<GuideHighlightMask>(ui.Canvas, "Mask", 0, 0, 400, 400);
        mask.SetTarget((RectTransform)target.Transform);
        mask.EnablePenetrate(true, 12, -1, "Home", false);
        guides.Add(1, 10, GuideStage.Step(10, 11), GuideStage.Step(11, 0));
        // The check ignores the node, so a second matching report of the same tap would also end
        // step 11 and show up below.
        guides.IsDone = (_, input) => input is { widgetGuid: 12, widgetTag: "Home", triggerType: EUIWidgetTriggerType.Click };
        GuideStage.Fire();
        ui.Frame();

        ui.Tap(220, 60);
        Assert.Equal(10, GuideStage.System.DoingSeqNode?.Guid);
        // The target tells the guide itself, too; one tap still counts once.
        ui.Tap(60, 60);
        Assert.Equal(11, GuideStage.System.DoingSeqNode?.Guid);
        Assert.Equal(["Target"], clicked);

        // A step whose target goes away has nothing left to touch.
        EngineObject.DestroyNow(target.GameObject);
        ui.Tap(60, 60);
        Assert.Equal(["Target"], clicked);

        EventTriggerListener Button(string name, float x)
        {
            var button = Add<Image>(ui.Canvas, name, x, 50, 50, 50);
            var widget = button.GameObject.AddComponent<GuideGuid>();
            widget.guid = 12;
            var listener = EventTriggerListener.Get(button.GameObject)!;
            listener.SetGuideGuid(widget);
            listener.onClick += (clickedObject, _) => clicked.Add(clickedObject.Name);
            return listener;
        }
    }

    [Fact]
    public void TheMasksHoleFitsATargetOnAScaledScreen()
    {
        var screen = Add<CanvasGroup>(ui.Canvas, "Screen", 0, 0, 200, 200).Transform;
        screen.LocalScale = new Vector3(2, 2, 1);
        var mask = Add<GuideHighlightMask>(ui.Canvas, "Mask", 0, 0, 400, 400);
        // The shader's programs are empty. It is there for its properties, which the mask fills
        // and the test reads back.
        mask.Material = new Material(Shader.FromText("""
            #shader Hole
            #property _Center vector 0 0 0 0
            #property _SliderX float 0
            #property _SliderY float 0
            #property _MaskType int 0
            #pass UniversalForward
            #vertex
            void main() { }
            #fragment
            void main() { }
            """));
        mask.SetRootCavas(ui.Canvas, null);
        mask.SetTarget(Add<Image>(screen, "Target", 10, 20, 30, 40).RectTransform);
        ui.Frame();
        // On the doubled screen the target covers (20, 40) to (80, 120). Its middle (50, 80) is
        // (-150, -120) from the canvas middle (200, 200), and the sliders hold half its size, 30
        // and 40. Without the scale they would be 15 and 20.
        Assert.Equal(new Vector4(-150, -120, 0, 0), mask.Material.GetVector("_Center"));
        Assert.Equal((30f, 40f), (mask.Material.GetFloat("_SliderX"), mask.Material.GetFloat("_SliderY")));
    }

    [Fact]
    public void WhatLiesOverAWidgetHandsItEverything()
    {
        var clicks = 0;
        var row = Add<CanvasGroup>(ui.Canvas, "Row", 0, 0, 10, 10).GameObject;
        var button = Add<Image>(row.Transform, "Buy", 0, 0, 10, 10);
        EventTriggerListener.Get(button.GameObject)!.onClick += (_, _) => clicks++;
        var layer = Add<Image>(ui.Canvas, "Layer", 100, 100, 50, 50).GameObject.AddComponent<UIPenetrate>();
        layer.SearchListenName = "Buy";
        layer.TriggerGo = row;
        // The tap lands on the layer at (100, 100), far from the button. The button must be found
        // by name below the row and clicked though the row is inactive, and the row must stay so.
        row.SetActive(false);

        ui.Frame();
        ui.Tap(120, 120);
        Assert.Equal((1, false), (clicks, row.ActiveSelf));

        // With this component on the layer, the same tap is no longer handed on.
        layer.GameObject.AddComponent<UITouchIngore>();
        ui.Tap(120, 120);
        Assert.Equal(1, clicks);
    }

    [Fact]
    public void PlacesOfTheSmallBattleBecomeTablesForTheScripts()
    {
        using var log = new LogLines();
        var battle = new GameObject("Battle").AddComponent<GuideBattleConfig>();
        (battle.EnemyCt, battle.PlayerCt) = (new GameObject("Enemies").Transform, new GameObject("Players").Transform);
        // The places are added in the order 2, 1 but written by their Id. Height is dropped: (3,
        // 0, 4) becomes {3, 4}. A side without places gives an empty table.
        Place(2, new Vector3(3, 0, 4));
        Place(1, new Vector3(1.5f, 0, 2));
        battle.createLuaDefineCode();
        Assert.Equal("\nMiniBattleDefine.EnemyPosi={{1.5, 2},{3, 4}}\nMiniBattleDefine.PlayerPosi={}", Assert.Single(log.Lines));

        void Place(short id, Vector3 position)
        {
            var marker = new GameObject("Place").AddComponent<LandMarkGizmod>();
            marker.Id = id;
            marker.Transform.SetParent(battle.EnemyCt, false);
            marker.Transform.LocalPosition = position;
        }
    }

    private GuideGuid Mark(string tag)
    {
        var screen = Add<CanvasGroup>(ui.Canvas, "Screen", 0, 0, 100, 100);
        screen.GameObject.AddComponent<GuideTag>().SetTag(tag);
        var widget = Add<Image>(screen, "Btn", 0, 0, 10, 10).GameObject;
        // The widget is inactive while its marker is added, so the number is already set when
        // activation enters the marker under it.
        widget.SetActive(false);
        var marker = widget.AddComponent<GuideGuid>();
        marker.guid = 7;
        widget.SetActive(true);
        return marker;
    }
}
