/*
 * Tests what a drag does when two things could claim it: an item that can be pulled out of a
 * scrolling list, and a scroll view inside another. Each test builds its content on the shared
 * ListStage and runs frames so that the layout is done. It then moves a simulated finger step by
 * step, with a frame for each step, and checks how far the views have scrolled or what has been
 * dropped.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Settings;
using Brimhold.Toolkit.Ui;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Ui;

public sealed class ScrollRectTests : IDisposable
{
    private readonly ListStage stage = new(300, 400, 300, 100);

    public void Dispose() => stage.Dispose();

    [Fact]
    public void AnItemIsPulledOutSidewaysAndDroppedOnATarget()
    {
        // An overlay's points are those of the screen, and so are this camera's.
        var camera = new GameObject("Camera").AddComponent<Camera>();
        (camera.Orthographic, camera.OrthographicSize) = (true, Screen.Height / 2f);
        // Half the screen's height as the size, and the screen's middle as the place, make one
        // world unit one pixel.
        camera.Transform.Position = new Vector3(Screen.Width / 2f, Screen.Height / 2f, -10);
        GameConfig.Instance.uiCamera = camera;
        stage.Content.SizeDelta = new Vector2(300, 2000);
        // The item's top is 200 units below that of the content. The view ends at 450 on the
        // screen, so the item spans 150 to 250, and a finger at 200 meets its middle.
        var item = UiStage.Add<Image>(stage.Content, "item", 0, 1700, 300, 100).GameObject.AddComponent<ScrollRectItemDrag>();
        var dropped = new List<int>();
        item.Index = 7;
        item.NewItem = stage.Row;
        item.NewItemRoot = UiStage.Add<RectTransform>(stage.Ui.Canvas, "layer", 0, 0, 720, 1280);
        item.AreaTarget = UiStage.Add<Image>(stage.Ui.Canvas, "target", 500, 200, 100, 100).GameObject;
        item.OnEndDragCall = dropped.Add;
        stage.Ui.Frame(2);

        // The finger goes much further sideways than up and stays down, so the copy is still
        // there, under the finger, and the list hasn't scrolled.
        stage.Ui.Drag(new Vector2(100, 200), new Vector2(550, 250), 10, false);
        var copy = Assert.Single(item.NewItemRoot);
        Assert.Equal((550, 250, 0f), ((int)MathF.Round(copy.Position.x), (int)MathF.Round(copy.Position.y), stage.Scrolled));
        // The point lies in the middle of the target, which spans 500 to 600 by 200 to 300;
        // letting go there reports the item's Index.
        InputQueue.ButtonUp(0, 550, 250);
        stage.Ui.Frame();
        Assert.Equal([7], dropped);

        // Whoever is called to another window in the middle of it drops nothing.
        stage.Ui.Drag(new Vector2(100, 200), new Vector2(550, 250), 10, false);
        InputQueue.ButtonCancelled(0);
        stage.Ui.Frame();
        Assert.Equal([7], dropped);

        // Outside the target nothing follows; once a drag scrolls, it goes on scrolling.
        stage.Ui.Drag(new Vector2(100, 200), new Vector2(400, 250), 10);
        // Starts upwards, which makes it a scroll. The second part reaches the target without
        // lifting the finger, yet makes no copy; the 50 units upwards explain the range below.
        stage.Ui.Drag(new Vector2(100, 200), new Vector2(100, 230), 3, false);
        stage.Ui.Drag(new Vector2(100, 230), new Vector2(550, 250), 3);
        stage.Ui.Frame();
        Assert.Empty(item.NewItemRoot);
        Assert.Equal([7], dropped);
        Assert.InRange(stage.Scrolled, 10, 60);
    }

    /// <summary>A row that scrolls sideways inside a list that scrolls up and down, and the other way round.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void NestedViewsScrollInTheirOwnDirection(bool innerIsUpright)
    {
        var inner = AddInner(innerIsUpright);

        // Along, across, and along again within one drag: a finger wavers.
        Vector2 along = innerIsUpright ? new(10, 100) : new(-100, 10), across = innerIsUpright ? new(-100, 10) : new(10, 100);
        var at = new Vector2(200, 100);
        InputQueue.ButtonDown(0, at.x, at.y);
        stage.Ui.Frame();
        // Four parts along the inner view make about 400 units and two across it about 200. The
        // ranges below leave room for the steps in which a direction is still being recognised.
        foreach (var way in new[] { along, along, across, across, along, along })
        {
            for (var i = 0; i < 10; i++)
            {
                at += way / 10;
                InputQueue.PointerMoved(at.x, at.y);
                stage.Ui.Frame();
            }
        }
        InputQueue.ButtonUp(0, at.x, at.y);
        // A frame without time handles the release before either view can glide on and spoil the
        // distances.
        stage.Ui.Frame(1, 0);
        var (own, outer) = innerIsUpright ? (inner.Content!.AnchoredPosition.y, -stage.Content.AnchoredPosition.x) : (-inner.Content!.AnchoredPosition.x, stage.Content.AnchoredPosition.y);
        Assert.InRange(own, 350, 410);
        Assert.InRange(outer, 170, 210);
        // The view that isn't meant is disabled during a drag, so both must be enabled again at
        // its end.
        Assert.True(inner.enabled && stage.View.enabled);
    }

    [Fact]
    public void AListScrollsOnWhenTheRowUnderTheFingerEnds()
    {
        var inner = AddInner(false);
        InputQueue.ButtonDown(0, 200, 100);
        stage.Ui.Frame();
        for (var x = 200; x > 100; x -= 20)
        {
            InputQueue.PointerMoved(x, 100);
            stage.Ui.Frame();
        }
        // The sideways drag belongs to the inner view, so the list around it is switched off for
        // now.
        Assert.False(stage.View.enabled);
        // The finger is still down and no release will reach the destroyed row, so its end alone
        // has to switch the list on again.
        EngineObject.DestroyNow(inner.GameObject);
        stage.Ui.Frame();
        Assert.True(stage.View.enabled);
    }

    /// <summary>
    /// Gives the outer view the direction that the inner one doesn't have. The inner view covers
    /// the first 400 units of the content and so fills the whole view, wherever the finger lands.
    /// </summary>
    private ScrollView AddInner(bool isUpright)
    {
        (stage.View.Horizontal, stage.View.Vertical) = (isUpright, !isUpright);
        stage.Content.SizeDelta = new Vector2(2000, 2000);
        var inner = UiStage.Add<Image>(stage.Content, "inner", 0, 1600, 300, 400).GameObject.AddComponent<ScrollView>();
        inner.Content = UiStage.Add<RectTransform>(inner, "content", 0, 0, 2000, 2000);
        inner.Content.AnchorMin = inner.Content.AnchorMax = inner.Content.Pivot = new Vector2(0, 1);
        // Changing anchors and pivot shifts what the position means, so it is set to zero after
        // them.
        inner.Content.AnchoredPosition = default;
        (inner.Horizontal, inner.Vertical) = (!isUpright, isUpright);
        inner.GameObject.AddComponent<ScrollRectNested>().IsUpAndDown = isUpright;
        stage.Ui.Frame(2);
        return inner;
    }
}
