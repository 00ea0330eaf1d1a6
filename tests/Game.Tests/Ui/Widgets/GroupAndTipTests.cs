using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Ui;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Ui;

public sealed class GroupAndTipTests : IDisposable
{
    private readonly UiStage stage = new();

    public void Dispose() => stage.Dispose();

    private UISelectItem AddItem(Component parent, int index) =>
        UiStage.Add<Image>(parent, $"tab{index}", index * 100, 0, 100, 50).GameObject.AddComponent<UISelectItem>();

    [Fact]
    public void OneTabOfAGroupIsSelected()
    {
        var group = UiStage.Add<RectTransform>(stage.Canvas, "tabs", 0, 0, 300, 50).GameObject;
        var items = Enumerable.Range(0, 3).Select(i => AddItem(group.Transform, i)).ToArray();
        items[1].IsDefault = true;
        var tabs = group.AddComponent<UISelectGroup>();
        var reports = new List<string>();
        tabs.OnSelected.AddListener((now, before) => reports.Add($"{before}>{now}"));
        reports.Clear();
        tabs.Show();
        tabs.Hide();
        tabs.Show();
        Assert.Equal(["0>1", "1>0", "0>1"], reports);

        // Clicks select, unless the tab is closed; they are always told.
        var clicks = 0;
        items[2].m_OnClick.Add(() => clicks++);
        tabs.InvalidTabItemClick(2, true);
        stage.Frame(20);
        stage.Tap(250, 20);
        Assert.Equal((1, 1), (clicks, tabs.OnSelected.Value));
        tabs.InvalidTabItemClick(2, false);
        stage.Frame(20);
        stage.Tap(250, 20);
        tabs.SelectItem(2);
        Assert.Equal((2, "1>2"), (clicks, reports[^1]));
        Assert.Equal("False False True", string.Join(" ", items.Select(i => i.Selected)));

        // Collected again, every tab stands there once.
        EngineObject.DestroyNow(items[0].GameObject);
        tabs.ReCollect();
        Assert.Equal((2, 0, 1), (tabs.Count, items[1].Index, items[2].Index));
        Assert.Same(items[2].GameObject, tabs.GetSelectItem);
        tabs.SelectItem(7);
        Assert.Equal(-1, tabs.OnSelected.Value);
        Assert.Null(tabs.GetSelectItem);
    }

    [Fact]
    public void AGroupFindsItsTabsAlsoWhileItIsHidden()
    {
        var window = UiStage.Add<RectTransform>(stage.Canvas, "window", 0, 0, 300, 50).GameObject;
        var group = UiStage.Add<RectTransform>(window.Transform, "tabs", 0, 0, 300, 50).GameObject;
        var items = Enumerable.Range(0, 3).Select(i => AddItem(group.Transform, i)).ToArray();
        items[1].GameObject.SetActive(false);
        var tabs = group.AddComponent<UISelectGroup>();
        group.SetActive(false);
        tabs.Show();
        Assert.Equal((2, items[0].GameObject), (tabs.Count, tabs.GetSelectItem));
        window.SetActive(false);
        tabs.ReCollect();
        tabs.SelectItem(1);
        Assert.Equal((2, items[2].GameObject), (tabs.Count, tabs.GetSelectItem));
    }

    [Fact]
    public void AnElementGrowsAndShrinks()
    {
        var rect = UiStage.Add<RectTransform>(stage.Canvas, "box", 0, 0, 100, 50);
        var filter = rect.GameObject.AddComponent<UISizeFilter>();
        filter.TargetSize = new Vector2(300, 50);
        stage.Frame();
        var calls = "";
        filter.DoMove(true, () => calls += "f");
        filter.DoMove(false, () => calls += "g");
        Assert.Equal("f", calls);
        stage.Frame(3);
        Assert.Equal(("fg", 100f), (calls, rect.Rect.width));
        filter.DoMove(true, null);
        stage.Frame(1, 0); // no time, no way
        Assert.Equal(100, rect.Rect.width);
        stage.Frame(2);
        Assert.Equal((300, 50), (rect.Rect.width, rect.Rect.height));

        // A direction that the target leaves out stays as it is.
        filter.TargetSize = new Vector2(200, 0);
        filter.DoMove(false, () => calls += "h");
        stage.Frame(3);
        filter.DoMove(true, () => calls += "i");
        stage.Frame(3);
        Assert.Equal(("fghi", 200, 50), (calls, rect.Rect.width, rect.Rect.height));
    }

    [Fact]
    public void AnElementThatHangsOnBothSidesTellsWhenItHasGrown()
    {
        var parent = UiStage.Add<RectTransform>(stage.Canvas, "parent", 0, 0, 3333.3f, 77.7f);
        var rect = UiStage.Add<RectTransform>(parent, "box", 0, 0, 10, 10);
        (rect.AnchorMin, rect.AnchorMax, rect.SizeDelta) = (new Vector2(0.1f, 0.1f), new Vector2(0.9f, 0.9f), new Vector2(-2433.3f, -7.1f));
        var filter = rect.GameObject.AddComponent<UISizeFilter>();
        for (var width = 250f; width < 260; width += 0.37f)
        {
            filter.TargetSize = new Vector2(width, 60.1f);
            foreach (var grows in new[] { true, false })
            {
                var hasEnded = false;
                filter.DoMove(grows, () => hasEnded = true);
                stage.Frame(3);
                Assert.True(hasEnded, $"{rect.Rect.width} of {width}");
            }
        }
    }

    [Theory]
    [InlineData(200, 200)]
    [InlineData(0, -1)]
    public void ATextAsksForRoomUpToALimit(float limit, float preferred)
    {
        var label = UiStage.Add<RichText>(stage.Canvas, "text", 0, 0, 100, 50);
        label.Wrap = false;
        var element = label.GameObject.AddComponent<LayoutElement>();
        using var content = new Engine.Tests.Assets.ContentFolder();
        content.Write("Label.template.json", $$"""
            { "objects": [ { "name": "Label", "components": [ { "type": "RectTransform" }, { "type": "RichText" }, { "type": "LayoutElement" },
              { "type": "TextPreferred", "fields": { "_maxpreferredWidth": {{limit}} } } ] } ] }
            """);
        var bundle = Engine.Assets.OpenLoose(content.Path);
        var text = EngineObject.Copy(bundle.Load<GameObject>("Label")!, stage.Canvas.Transform).GetComponent<TextPreferred>()!;
        text.text = "A text that is far longer than the two hundred units that it may take";
        Assert.Equal(preferred, text.GetComponent<LayoutElement>()!.PreferredWidth);
        bundle.Unload(true);
    }

    private sealed class Handler : Behaviour, ISubmit, IPointerClick, IPointerDown, IPointerUp
    {
        public string Calls = "";

        public void OnSubmitted(EventData e) => Calls += "submit ";
        public void OnClicked(PointerEvent e) => Calls += "click ";
        public void OnPressed(PointerEvent e) => Calls += "down ";
        public void OnReleased(PointerEvent e) => Calls += "up ";
    }

    [Fact]
    public void AVeilLetsTouchesThroughOnce()
    {
        var button = UiStage.Add<Image>(stage.Canvas, "button", 0, 0, 100, 100).GameObject.AddComponent<Button>();
        var toggle = UiStage.Add<Image>(stage.Canvas, "toggle", 100, 0, 100, 100).GameObject.AddComponent<Toggle>();
        var handler = button.GameObject.AddComponent<Handler>();
        UiStage.Add<Image>(stage.Canvas, "veil", 0, 0, 200, 100).GameObject.AddComponent<UITouchPass>();
        var clicks = 0;
        button.Clicked.Add(() => clicks++);
        stage.Frame();
        stage.Tap(50, 50);
        stage.Tap(150, 50);
        Assert.Equal(("down up submit click ", 1, true), (handler.Calls, clicks, toggle.IsOn));
    }

    private sealed class ReleaseProbe : Behaviour, IPointerUp
    {
        public int Count;

        public void OnReleased(PointerEvent e) => Count++;
    }

    [Fact]
    public void WhatWasPressedThroughAVeilIsLetGo()
    {
        var pressed = UiStage.Add<Image>(stage.Canvas, "pressed", 0, 0, 100, 100).GameObject.AddComponent<Handler>();
        var other = UiStage.Add<Image>(stage.Canvas, "other", 100, 0, 100, 100).GameObject.AddComponent<Handler>();
        var waiting = UiStage.Add<Image>(stage.Canvas, "waiting", 200, 0, 100, 100).GameObject.AddComponent<ReleaseProbe>();
        var veil = UiStage.Add<Image>(stage.Canvas, "veil", 0, 0, 300, 100).GameObject.AddComponent<UITouchPass>();
        stage.Frame();
        void Slide(float x, float y) => stage.Drag(new Vector2(50, 50), new Vector2(x, y), 3);

        Slide(150, 50);
        Slide(50, 300);
        Slide(250, 50);
        Assert.Equal(("down up down up down up ", "", 1), (pressed.Calls, other.Calls, waiting.Count));

        pressed.Calls = "";
        foreach (var end in new Action[] { () => veil.GameObject.SetActive(false), () => EngineObject.DestroyNow(veil.GameObject) })
        {
            veil.GameObject.SetActive(true);
            stage.Frame();
            stage.Drag(new Vector2(50, 50), new Vector2(50, 50), 1, release: false);
            end();
            Assert.Equal("down up ", pressed.Calls);
            InputQueue.ButtonUp(0, 50, 50);
            stage.Frame();
            Assert.Equal("down up ", pressed.Calls);
            pressed.Calls = "";
        }
    }
}
