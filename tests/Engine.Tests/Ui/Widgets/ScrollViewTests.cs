using System.Collections.Generic;
using Xunit;

namespace Brimhold.Engine.Tests;

public class ScrollViewTests
{
    private readonly List<(Vector2 Position, Vector2 Velocity)> news = [];

    /// <summary>A view of 100 x 200 over a content of 100 x 1000 that hangs from the top.</summary>
    private ScrollView Make(UiStage ui, ScrollMovement movement = ScrollMovement.Elastic)
    {
        var view = UiStage.Add<Image>(ui.Canvas, "view", 0, 0, 100, 200).GameObject.AddComponent<ScrollView>();
        var content = UiStage.Add<RectTransform>(view, "content", 0, 0, 0, 0);
        content.Pivot = new Vector2(0, 1);
        content.AnchorMin = new Vector2(0, 1);
        content.AnchorMax = Vector2.One;
        content.AnchoredPosition = default;
        content.SizeDelta = new Vector2(0, 1000);
        view.Content = content;
        view.Movement = movement;
        view.PositionChanged.Add(p => news.Add((p, view.Velocity)));
        ui.Frame(2);
        news.Clear();
        return view;
    }

    /// <summary>Down through all rows and on to what stands below the list, and back up.</summary>
    [Fact]
    public void AListFollowsTheArrowKeys()
    {
        using var ui = new UiStage();
        var view = Make(ui);
        UiStage.Place(view, ui.Canvas.Transform, 0, 100, 100, 200);
        view.GameObject.AddComponent<RectMask>();
        for (var i = 0; i < 10; i++)
            UiStage.Add<Image>(view.Content!, $"row {i}", 0, 900 - 100 * i, 100, 90).GameObject.AddComponent<Button>();
        UiStage.Add<Image>(ui.Canvas, "below", 0, 0, 100, 50).GameObject.AddComponent<Button>();
        ui.Frame();
        for (var i = 0; i < 10; i++)
            Choose(KeyCode.Down, $"row {i}");
        Choose(KeyCode.Down, "below");
        for (var i = 9; i >= 0; i--)
            Choose(KeyCode.Up, $"row {i}");

        void Choose(KeyCode key, string expected)
        {
            ui.Press(key);
            Assert.Equal(expected, ui.Events.Selected?.Name);
            ui.Frame(40);
            if (expected != "below")
                Assert.InRange(ui.Events.Selected!.Transform.Position.y, 99.5f, 210.5f);
        }
    }

    [Fact]
    public void AFlickGlidesOnAndARestBeforeTheReleaseDoesNot()
    {
        using var ui = new UiStage();
        var view = Make(ui);
        ui.Drag(new(50, 50), new(50, 150), 10);
        var released = view.Content!.AnchoredPosition.y;
        Assert.InRange(released, 85, 100);
        Assert.All(news, n => Assert.True(n.Velocity.y > 0));
        Assert.Equal(0, view.Content.AnchoredPosition.x);
        ui.Frame(30);
        Assert.True(view.Content.AnchoredPosition.y > released + 50);
        ui.Frame(300);
        Assert.Equal(0, view.Velocity.y);

        view.VerticalPosition = 1;
        ui.Drag(new(50, 50), new(50, 150), 10, release: false);
        ui.Frame(20);
        InputQueue.ButtonUp(0, 50, 150);
        ui.Frame();
        var rested = view.Content.AnchoredPosition.y;
        ui.Frame(60);
        Assert.Equal(rested, view.Content.AnchoredPosition.y, 0);
    }

    [Theory]
    [InlineData(ScrollMovement.Elastic, 20, 100, 0)]
    [InlineData(ScrollMovement.Clamped, 0, 0, 0)]
    [InlineData(ScrollMovement.Unrestricted, 140, 150, 150)]
    public void BeyondTheEdgeTheMovementTypeDecides(ScrollMovement movement, float least, float most, float afterwards)
    {
        using var ui = new UiStage();
        var view = Make(ui, movement);
        view.Inertia = false;
        ui.Drag(new(50, 190), new(50, 30), 16, release: false);
        Assert.InRange(-view.Content!.AnchoredPosition.y, least, most);
        InputQueue.ButtonUp(0, 50, 30);
        ui.Frame(120);
        Assert.Equal(-afterwards, view.Content.AnchoredPosition.y, 0);
    }

    [Fact]
    public void MovesMadeByCodeAreToldOnceAndWithoutVelocity()
    {
        using var ui = new UiStage();
        var view = Make(ui);
        view.VerticalPosition = 0.25f;
        Assert.Empty(news);
        ui.Frame(3);
        Assert.Equal([(new Vector2(0, 0.25f), default)], news);
        Assert.Equal(600, view.Content!.AnchoredPosition.y, 2);

        // Also one that is taken back at once: somebody may have followed it.
        news.Clear();
        view.Content.AnchoredPosition = new Vector2(0, 5000);
        ui.Frame(3);
        Assert.Equal([(new Vector2(0, 0), default)], news);
        view.Content.AnchoredPosition = new Vector2(0, 5000);
        ui.Frame(3);
        Assert.Equal(2, news.Count);
    }

    [Fact]
    public void TheWheelMovesSmoothlyWithAVelocityAndStopsAtTheEnd()
    {
        using var ui = new UiStage();
        var view = Make(ui);
        view.WheelStep = 100;
        InputQueue.PointerMoved(50, 50);
        InputQueue.Wheel(0, -1);
        ui.Frame();
        Assert.InRange(view.Content!.AnchoredPosition.y, 10, 60);
        Assert.True(news[^1].Velocity.y > 0);
        ui.Frame(60);
        Assert.Equal(100, view.Content.AnchoredPosition.y, 1);
        Assert.Equal(0, view.Velocity.y);
        InputQueue.Wheel(0, 30);
        ui.Frame(60);
        Assert.Equal(0, view.Content.AnchoredPosition.y, 1);
    }

    [Fact]
    public void BarsShowTheVisibleShareAndMoveTheContent()
    {
        using var ui = new UiStage();
        var view = Make(ui);
        var bar = UiStage.Add<Image>(ui.Canvas, "bar", 100, 0, 20, 200).GameObject.AddComponent<ScrollBar>();
        bar.Direction = TrackDirection.BottomToTop;
        bar.Handle = UiStage.Add<RectTransform>(bar, "handle", 0, 0, 0, 0);
        view.VerticalBar = bar;
        view.VerticalBarVisibility = BarVisibility.AutoHide;
        ui.Frame();
        Assert.Equal((0.2f, 1f), (bar.Size, bar.Value));

        ui.Drag(new(110, 190), new(110, 110), 4);
        Assert.Equal(0.5f, view.VerticalPosition, 2);

        view.Content!.SizeDelta = new Vector2(0, 150);
        ui.Frame();
        Assert.False(bar.GameObject.ActiveSelf);
        ui.Frame(60);
        Assert.Equal(0, view.Content.AnchoredPosition.y, 0);
    }

    [Fact]
    public void ItCanBeSwitchedOffWhileItIsDragged()
    {
        using var ui = new UiStage();
        var view = Make(ui);
        ui.Drag(new(50, 50), new(50, 80), 2, release: false);
        view.enabled = false;
        var place = view.Content!.AnchoredPosition;
        InputQueue.PointerMoved(50, 150);
        ui.Frame();
        view.enabled = true;
        InputQueue.PointerMoved(50, 170);
        ui.Frame(5);
        Assert.Equal(place, view.Content.AnchoredPosition);
    }

    [Fact]
    public void ADragGoesOnFromWhereCodeHasMovedTheContent()
    {
        using var ui = new UiStage();
        var view = Make(ui);
        ui.Drag(new(50, 50), new(50, 100), 5, release: false);
        view.Content!.AnchoredPosition = new Vector2(0, 500);
        InputQueue.PointerMoved(50, 110);
        ui.Frame();
        Assert.Equal(510, view.Content.AnchoredPosition.y, 1);
        Assert.InRange(view.Velocity.y, 300, 700);
    }

    [Fact]
    public void ASecondFingerTakesTheDragOver()
    {
        using var ui = new UiStage();
        var view = Make(ui);
        InputQueue.TouchBegan(1, 50, 20);
        ui.Frame();
        InputQueue.TouchMoved(1, 50, 60);
        ui.Frame();
        InputQueue.TouchMoved(1, 50, 80);
        ui.Frame();
        InputQueue.TouchBegan(2, 20, 180);
        ui.Frame();
        foreach (var (finger, y, expected) in new[] { (2, 160, 20), (1, 85, 20), (2, 170, 30), (1, 90, 30) })
        {
            InputQueue.TouchMoved(finger, 50, y);
            ui.Frame();
            Assert.Equal(expected, view.Content!.AnchoredPosition.y, 1);
        }
    }

    /// <summary>Twenty rows in a layout, of which the player sees the last ones, and then a search leaves two.</summary>
    [Fact]
    public void ContentThatBecomesShortIsSeenAtOnce()
    {
        using var ui = new UiStage();
        var view = Make(ui);
        view.Content!.GameObject.AddComponent<VerticalGroup>().ChildControlHeight = false;
        view.Content.GameObject.AddComponent<SizeFitter>().VerticalFit = FitMode.PreferredSize;
        for (var i = 0; i < 20; i++)
            UiStage.Add<Image>(view.Content, "row", 0, 0, 100, 50);
        // The place counts although the rows aren't laid out yet.
        view.Content.AnchoredPosition = new Vector2(0, 700);
        ui.Frame(2);
        Assert.Equal(700, view.Content.AnchoredPosition.y, 1);
        for (var i = 2; i < 20; i++)
            view.Content.GetChild(i).GameObject.SetActive(false);
        ui.Frame(2);
        Assert.Equal(0, view.Content.AnchoredPosition.y, 1);
    }
}
