using System.Collections.Generic;
using Xunit;

namespace Brimhold.Engine.Tests;

public class ValueWidgetTests
{
    private readonly List<string> changes = [];

    [Fact]
    public void AButtonClicksOnlyWhileItAndItsGroupsMayBeUsed()
    {
        using var ui = new UiStage();
        var panel = UiStage.Add<CanvasGroup>(ui.Canvas, "panel", 0, 0, 300, 300);
        var button = UiStage.Add<Image>(panel, "button", 0, 0, 100, 100).GameObject.AddComponent<Button>();
        button.Clicked.Add(() => changes.Add("click"));
        ui.Frame();

        ui.Tap(50, 50);
        ui.Press(KeyCode.Return);
        Assert.Equal(2, changes.Count);
        Assert.True(EventKinds.Click.Send(button.GameObject, new PointerEvent()));
        Assert.Equal(3, changes.Count);

        panel.Interactable = false;
        ui.Frame(20);
        Assert.Equal(button.Colors.disabled, button.TargetGraphic!.Tint);
        ui.Tap(50, 50);
        panel.Interactable = true;
        button.Interactable = false;
        ui.Tap(50, 50);
        Assert.Equal(3, changes.Count);
    }

    /// <summary>A panel that has come with the press isn't answered by it, also not when a slow frame brings press and repeats at once.</summary>
    [Fact]
    public void AHeldEnterPressesOneButton()
    {
        using var ui = new UiStage();
        var buttons = new List<Button>();
        for (var i = 0; i < 3; i++)
        {
            var (number, button) = (i, UiStage.Add<Image>(ui.Canvas, $"{i}", 0, 100 * i, 100, 100).GameObject.AddComponent<Button>());
            button.Clicked.Add(() =>
            {
                changes.Add($"{number}");
                buttons[number + 1].Select();
            });
            buttons.Add(button);
        }
        ui.Frame();
        buttons[0].Select();
        InputQueue.KeyDown(KeyCode.Return);
        InputQueue.KeyDown(KeyCode.Return);
        ui.Frame();
        InputQueue.KeyDown(KeyCode.Return);
        ui.Frame();
        Assert.Equal(["0"], changes);
        InputQueue.KeyUp(KeyCode.Return);
        InputQueue.KeyDown(KeyCode.Return);
        ui.Frame();
        Assert.Equal(["0", "1"], changes);
    }

    [Fact]
    public void TheTargetFadesThroughTheStates()
    {
        using var ui = new UiStage();
        var button = UiStage.Add<Image>(ui.Canvas, "button", 0, 0, 100, 100).GameObject.AddComponent<Button>();
        ui.Frame();
        Color Tint() => button.TargetGraphic!.Tint;
        InputQueue.PointerMoved(50, 50);
        ui.Frame(10);
        Assert.Equal(button.Colors.highlighted, Tint());
        InputQueue.ButtonDown(0, 50, 50);
        ui.Frame(3);
        Assert.InRange(Tint().r, button.Colors.pressed.r + 0.01f, button.Colors.highlighted.r - 0.01f);
        ui.Frame(10);
        Assert.Equal(button.Colors.pressed, Tint());
        button.GameObject.SetActive(false);
        Assert.Equal(button.Colors.normal, Tint());
    }

    [Theory]
    [InlineData(KeyCode.Right, "right")]
    [InlineData(KeyCode.Up, "up")]
    [InlineData(KeyCode.Left, "middle")]
    public void ArrowKeysGoToTheNearestWidgetThatWay(KeyCode key, string expected)
    {
        using var ui = new UiStage();
        // Such as an open panel's shade, and what the panel lies over.
        UiStage.Add<Image>(ui.Canvas, "around all", -500, 0, 1000, 500).GameObject.AddComponent<Button>();
        UiStage.Add<Image>(ui.Canvas, "covered", 330, 225, 20, 20).GameObject.AddComponent<Button>();
        foreach (var (name, x, y) in new[] { ("far right", 500, 210), ("right", 320, 220), ("middle", 200, 200), ("up", 230, 400), ("down", 200, 0) })
            UiStage.Add<Image>(ui.Canvas, name, x, y, 100, 50).GameObject.AddComponent<Button>();
        ui.Events.FirstSelected = ui.Canvas.Transform.Find("middle")!.GameObject;
        ui.Frame();
        ui.Press(key);
        ui.Press(key);
        Assert.Equal(expected, ui.Events.Selected?.Name);
    }

    /// <summary>Also after what was chosen has gone, or lies behind a panel; and the ring stays with what a script then chooses.</summary>
    [Theory]
    [InlineData("", "row 1")]
    [InlineData("hide row 2", "row 1")]
    [InlineData("cover", "yes")]
    [InlineData("cover, hide panel", "row 3")]
    [InlineData("hide rows", "back")]
    public void ArrowKeysBeginWithWhatAScreenIsThereFor(string changes, string expected)
    {
        using var ui = new UiStage();
        var rows = UiStage.Add<RectTransform>(ui.Canvas, "rows", 0, 0, 400, 400);
        Add(ui.Canvas, "back", 10, 420, 40);
        for (var i = 1; i <= 3; i++)
            Add(rows, $"row {i}", 10, 400 - 100 * i, 300);
        var panel = UiStage.Add<RectTransform>(ui.Canvas, "panel", 0, 0, 600, 500);
        Add(panel, "shade", 0, 0, 600).RectTransform.SizeDelta = new Vector2(600, 500);
        Add(panel, "close", 500, 400, 40);
        Add(panel, "no", 300, 100, 150);
        Add(panel, "yes", 100, 100, 150);
        panel.GameObject.SetActive(false);
        ui.Frame();
        if (changes.Length > 0)
            rows.Find("row 2")!.GetComponent<Button>()!.Select();
        foreach (var change in changes.Split(", "))
        {
            if (change == "cover")
                panel.GameObject.SetActive(true);
            else if (change.Length > 0)
                (ui.Canvas.Transform.Find(change[5..]) ?? rows.Find(change[5..]))!.GameObject.SetActive(false);
        }
        ui.Frame();
        ui.Press(KeyCode.Down);
        Assert.Equal(expected, ui.Events.Selected?.Name);
        ui.Events.Selected!.SetActive(false);
        ui.Frame();
        var next = Add(ui.Canvas, "next", 10, 10, 100);
        ui.Frame();
        next.Select();
        ui.Frame();
        Assert.NotNull(next.Transform.Find("Focus ring"));

        static Button Add(Component parent, string name, float x, float y, float width) =>
            UiStage.Add<Image>(parent, name, x, y, width, 40).GameObject.AddComponent<Button>();
    }

    [Fact]
    public void TogglesInAGroupTakeTurns()
    {
        using var ui = new UiStage();
        var group = ui.Canvas.GameObject.AddComponent<ToggleGroup>();
        var toggles = new Toggle[3];
        for (var i = 0; i < 3; i++)
        {
            var toggle = toggles[i] = UiStage.Add<Image>(ui.Canvas, $"t{i}", i * 100, 0, 100, 100).GameObject.AddComponent<Toggle>();
            toggle.Group = group;
            toggle.ValueChanged.Add(on => changes.Add($"{toggle.Name} {on} {toggle.IsOn}"));
        }
        ui.Frame();
        ui.Tap(50, 50);
        ui.Tap(150, 50);
        ui.Tap(150, 50);
        Assert.Equal(["t0 True True", "t0 False False", "t1 True True"], changes);
        Assert.Same(toggles[1], group.Chosen);

        changes.Clear();
        toggles[2].SetSilently(true);
        toggles[2].IsOn = true;
        Assert.Empty(changes);
        Assert.Same(toggles[2], group.Chosen);
        group.TurnAllOff();
        Assert.Null(group.Chosen);
    }

    /// <summary>Toggle 1 is on at first. A number chooses a toggle; some leave the panel or the group for a while.</summary>
    [Theory]
    [InlineData("hide panel, 0, show panel", 0)]
    [InlineData("hide panel, 2, show panel", 2)]
    [InlineData("hide panel, 0, 1, show panel", 1)]
    [InlineData("hide 1, 2, show 1", 2)]
    [InlineData("hide 1, 0, 1, show 1", 1)]
    [InlineData("take 1, 2, put 1", 2)]
    [InlineData("take 0, 0, put 0", 0)]
    public void WhicheverToggleWasChosenLastStaysOn(string steps, int expected)
    {
        using var ui = new UiStage();
        var panel = UiStage.Add<ToggleGroup>(ui.Canvas, "panel", 0, 0, 300, 100);
        var toggles = new Toggle[3];
        for (var i = 0; i < 3; i++)
        {
            toggles[i] = UiStage.Add<Image>(panel, $"{i}", i * 100, 0, 100, 100).GameObject.AddComponent<Toggle>();
            toggles[i].Group = panel;
        }
        toggles[1].IsOn = true;
        foreach (var step in steps.Split(", "))
        {
            var words = step.Split(' ');
            var toggle = int.TryParse(words[^1], out var index) ? toggles[index] : null;
            if (words[0] is "hide" or "show")
                (toggle?.GameObject ?? panel.GameObject).SetActive(words[0] == "show");
            else if (words[0] is "take" or "put")
                toggle!.Group = words[0] == "put" ? panel : null;
            else
                toggle!.IsOn = true;
        }
        Assert.Equal([toggles[expected]], System.Array.FindAll(toggles, t => t.IsOn));
    }

    public static readonly TheoryData<TrackDirection, float, float, float> SliderTouches = new()
    {
        // The track is 200 long, from 100 to 300 on both axes; 150 is a quarter of the way.
        { TrackDirection.LeftToRight, 150, 200, 2.5f },
        { TrackDirection.RightToLeft, 150, 200, 7.5f },
        { TrackDirection.BottomToTop, 200, 150, 2.5f },
        { TrackDirection.TopToBottom, 200, 150, 7.5f },
    };

    [Theory, MemberData(nameof(SliderTouches))]
    public void ASliderFollowsThePointerInAllDirections(TrackDirection direction, float x, float y, float expected)
    {
        using var ui = new UiStage();
        var slider = UiStage.Add<Image>(ui.Canvas, "slider", 100, 100, 200, 200).GameObject.AddComponent<Slider>();
        var handle = UiStage.Add<RectTransform>(slider, "handle", 0, 0, 20, 20);
        handle.Pivot = new Vector2(0.5f, 0.5f);
        slider.MaxValue = 10;
        slider.Direction = direction;
        slider.Handle = handle;
        slider.ValueChanged.Add(v => changes.Add($"{v}"));
        ui.Frame();

        ui.Tap(x, y);
        Assert.Equal([$"{expected}"], changes);
        // The handle has come to the finger, and a grip beside its middle doesn't move it.
        ui.Tap(x + 5, y + 5);
        Assert.Single(changes);
        slider.WholeNumbers = true;
        ui.Drag(new(x, y), new(310, 310), 1);
        Assert.Equal(direction is TrackDirection.LeftToRight or TrackDirection.BottomToTop ? 10 : 0, slider.Value);
        slider.Value = 3.4f;
        Assert.Equal(3, slider.Value);
    }

    [Fact]
    public void AScrollBarsHandleCoversTheVisibleShare()
    {
        using var ui = new UiStage();
        var bar = UiStage.Add<Image>(ui.Canvas, "bar", 0, 0, 20, 200).GameObject.AddComponent<ScrollBar>();
        bar.Direction = TrackDirection.BottomToTop;
        bar.Handle = UiStage.Add<RectTransform>(bar, "handle", 0, 0, 0, 0);
        bar.Size = 0.5f;
        bar.Value = 1;
        ui.Frame();
        Assert.Equal((0.5f, 1f), (bar.Handle.AnchorMin.y, bar.Handle.AnchorMax.y));
        ui.Drag(new(10, 150), new(10, 100), 2);
        Assert.Equal(0.5f, bar.Value, 3);
        ui.Tap(10, 10);
        Assert.Equal(0, bar.Value);
    }
}
