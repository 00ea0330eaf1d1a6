/*
 * Tests the widgets that react to where a tap lands, closing panels or telling nested ones about
 * it, and those that follow a finger. The constructor sets up the interface's camera, which has to
 * exist before a widget needs it. Tests place panels at known pixels, send presses, moves and
 * releases through the input queue and collect the callbacks as text, so that both their order and
 * their number are compared.
 */
using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Settings;
using Brimhold.Toolkit.Ui;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Ui;

/// <summary>The interface's camera sees an overlay as the player does.</summary>
public sealed class PointerWidgetTests : IDisposable
{
    private readonly UiStage stage = new();

    public PointerWidgetTests()
    {
        var camera = new GameObject("Camera").AddComponent<Camera>();
        (camera.Orthographic, camera.OrthographicSize) = (true, Screen.Height / 2f);
        // Half the screen's height as size and a place over its middle make one world unit equal
        // to one pixel, with the origin in the lower left corner. Points in the world and on the
        // screen then have the same numbers.
        camera.Transform.Position = new Vector3(Screen.Width / 2f, Screen.Height / 2f, -10);
        GameConfig.Instance.uiCamera = camera;
    }

    public void Dispose() => stage.Dispose();

    private T Add<T>() where T : Component => new GameObject(typeof(T).Name).AddComponent<T>();

    /// <summary>A panel from 100 to 200, whose lower half is covered by something else.</summary>
    [Theory]
    [InlineData(150, 170, 150, 170, "in", "in")]
    [InlineData(150, 120, 150, 120, "in", "in")]
    [InlineData(300, 300, 300, 300, "out", "out")]
    [InlineData(150, 170, 300, 300, "in", "")] // a finger that slides out of the panel
    [InlineData(300, 300, 150, 170, "out", "in")]
    public void ATapOutsideClosesAPanel(float x, float y, float toX, float toY, string asked, string measured)
    {
        var panel = UiStage.Add<Image>(stage.Canvas, "panel", 100, 100, 100, 100);
        UiStage.Add<Image>(panel, "row", 0, 60, 100, 40);
        // Covers y from 100 to 150, so the tap at 120 hits this image and not the panel. Both
        // widgets must still call it inside.
        UiStage.Add<Image>(stage.Canvas, "cover", 100, 100, 100, 50);
        string first = "", second = "";
        Add<ClickOutsideDetector>().Init(panel.RectTransform, () => first += "out", () => first += "in");
        Add<UIClickOutside>().Init(panel.RectTransform, () => second += "out", () => second += "in");
        var third = "";
        // Without a panel every tap of these rows counts as outside.
        Add<UIClickOutside>().Init(null, () => third += "out", () => third += "in");
        stage.Frame(2);
        InputQueue.ButtonDown(0, x, y);
        stage.Frame();
        InputQueue.PointerMoved(toX, toY);
        InputQueue.ButtonUp(0, toX, toY);
        stage.Frame();
        // The two differ when the finger slides. The first goes by the press: from 150 to 300 it
        // says "in". The second waits for the release: it says nothing for that way, but "in" for
        // a press outside that ends inside.
        Assert.Equal((asked, measured, "out"), (first, second, third));
    }

    /// <summary>Three panels within each other, of 300, 200 and 100.</summary>
    [Theory]
    [InlineData(true, 150, "-2 +1")]
    [InlineData(false, 150, "-2 +1 +0")]
    [InlineData(true, 350, "-2 -1 -0")]
    public void NestedPanelsLearnWhetherATapMetThem(bool layers, float at, string expected)
    {
        var stack = Add<UIClickOutsideMultiple>();
        stack.Init(true, layers);
        var calls = "";
        for (var i = 0; i < 3; i++)
        {
            var panel = UiStage.Add<RectTransform>(stage.Canvas, "panel", 0, 0, 300 - i * 100, 300 - i * 100);
            Assert.Equal(i + 1, stack.AddNode(panel, n => calls += $"-{n} ", n => calls += $"+{n} "));
            // Adding a panel again neither grows the stack nor replaces its callbacks by null.
            Assert.Equal(i + 1, stack.AddNode(panel, null, null));
        }
        stage.Tap(at, at);
        // The innermost panel is asked first. A tap at 150 misses the one of 100 and meets the one
        // of 200; with layers the walk ends there, without them the outermost one is told too.
        Assert.Equal(expected, calls.Trim());

        stack.RemoveNode(1, true);
        calls = "";
        stage.Tap(50, 50);
        // Two panels are left and numbered 1 and 0, and the tap at 50 meets both.
        Assert.Equal(layers ? "+1" : "+1 +0", calls.Trim());
        stack.RemoveNode(0, false);
        // Adding null changes nothing and returns the number of panels. Removing the lowest one
        // has emptied the stack with layers, but has left one panel without them.
        Assert.Equal(layers ? 0 : 1, stack.AddNode(null, null, null));
    }

    /// <summary>The first time and again after a tap elsewhere has closed it.</summary>
    [Fact]
    public void ATapThatOpensAPanelDoesNotCloseIt()
    {
        var panel = UiStage.Add<Image>(stage.Canvas, "panel", 100, 100, 100, 100);
        panel.GameObject.SetActive(false);
        // Both callbacks close the panel, so the opening tap would be noticed whether it was taken
        // as inside or outside.
        panel.GameObject.AddComponent<UIClickOutside>().Init(panel.RectTransform, () => panel.GameObject.SetActive(false), () => panel.GameObject.SetActive(false));
        var (stack, closed) = (Add<UIClickOutsideMultiple>(), 0);
        var opener = WidgetFactory.Button(stage.Canvas.Transform, "open");
        UiStage.Place(opener, stage.Canvas.Transform, 150, 150, 200, 200);
        opener.Clicked.Add(() =>
        {
            panel.GameObject.SetActive(true);
            stack.AddNode(panel.RectTransform, index =>
            {
                // The panel has to leave the stack here, because the next opening adds it again.
                stack.RemoveNode(index, false);
                closed++;
            }, null);
        });
        stage.Frame(2);
        for (var i = 0; i < 3; i++)
        {
            // The second round taps at 180, where the button and the panel overlap; the others tap
            // the button beside the panel.
            stage.Tap(i == 1 ? 180 : 300, 180);
            Assert.Equal((true, i), (panel.GameObject.ActiveSelf, closed));
            stage.Tap(500, 500);
            Assert.Equal((false, i + 1), (panel.GameObject.ActiveSelf, closed));
        }
    }

    [Fact]
    public void AnElementFollowsTheFinger()
    {
        var box = UiStage.Add<Image>(stage.Canvas, "box", 100, 100, 100, 100);
        var drag = box.GameObject.AddComponent<UIDrag>();
        var calls = "";
        (drag.onBeginDrag, drag.onEndDrag) = (() => calls += "begin ", () => calls += "end");
        stage.Frame();
        stage.Drag(new Vector2(150, 150), new Vector2(250, 350), 10);
        Assert.Equal("begin end", calls);
        // The finger moves by 100 and 200, which would bring the box from 100, 100 to 200, 300.
        // One of the ten steps is about 22 long, so the limit of 25 allows for the loss of one.
        Assert.InRange(Vector2.Distance(new Vector2(200, 300), box.RectTransform.AnchoredPosition), 0, 25); // the first way decides that it is a drag

        var slider = WidgetFactory.Slider(stage.Canvas.Transform).GameObject;
        // The factory's own Slider has to go first, so that MySlide alone handles the drag on this
        // object.
        EngineObject.DestroyNow(slider.GetComponent<Slider>());
        calls = "";
        var slide = slider.AddComponent<MySlide>();
        UiStage.Place(slide, stage.Canvas.Transform, 300, 600, 300, 40);
        (slide.onBeginDrag, slide.onEndDrag, slide.onPointDown) = (() => calls += "begin ", () => calls += "end", () => calls += "down ");
        stage.Frame();
        stage.Drag(new Vector2(350, 620), new Vector2(450, 620), 5);
        Assert.Equal("down begin end", calls);
    }
}
