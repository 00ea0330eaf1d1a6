using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Ui;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Ui;

public sealed class UIItemDragTests
{
    /// <summary>An item of a list is drawn sideways or along the list.</summary>
    [Theory]
    [InlineData(4, 0, false, 0)]
    [InlineData(200, 20, true, 0)]
    [InlineData(20, 200, false, 200)]
    public void AnItemIsPulledOutOfItsListOrScrollsIt(float x, float y, bool isCopied, float scrolled)
    {
        using var list = new ListStage(300, 400, 300, 100);
        list.Content.SizeDelta = new Vector2(300, 2000);
        var item = UiStage.Add<Image>(list.Content, "item", 0, 1700, 300, 100).GameObject.AddComponent<UIItemDrag>();
        (item.IsScroll, item.Index, item.NewItem) = (true, 7, list.Row);
        item.NewItemRoot = UiStage.Add<RectTransform>(list.Ui.Canvas, "layer", 30, 40, 500, 900);
        var ended = -1;
        item.onEndDrag = index => ended = index;
        list.Ui.Events.DragThreshold = 0;
        var from = new Vector2(200, 200);
        InputQueue.PointerMoved(from.x, from.y);
        list.Ui.Frame(2);
        var at = item.Transform.Position;
        list.Ui.Drag(from, from + new Vector2(x, y), 10, false);
        Assert.Equal(isCopied ? 1 : 0, item.NewItemRoot.ChildCount);
        if (isCopied)
        {
            // The same place of it is under the finger.
            var copy = (RectTransform)item.NewItemRoot.GetChild(0);
            var middle = ((RectTransform)item.Transform).TransformPoint(((RectTransform)item.Transform).Rect.Center);
            Assert.InRange((copy.Position - middle - new Vector3(x, y, 0)).Length, 0, 25);
        }
        Assert.InRange(list.Scrolled, scrolled - 25, scrolled + 1);
        Assert.Equal(list.Scrolled, item.Transform.Position.y - at.y, 0.01f);
        InputQueue.ButtonUp(0, from.x + x, from.y + y);
        list.Ui.Frame(2);
        Assert.Equal((7, 0), (ended, item.NewItemRoot.ChildCount));
    }

    [Fact]
    public void NothingHangsAtTheFingerWhenThePanelCloses()
    {
        using var list = new ListStage(300, 400, 300, 100);
        var item = UiStage.Add<Image>(list.Content, "item", 0, 0, 300, 400).GameObject.AddComponent<UIItemDrag>();
        (item.NewItem, item.NewItemRoot) = (list.Row, UiStage.Add<RectTransform>(list.Ui.Canvas, "layer", 0, 0, 500, 900));
        list.Ui.Frame(2);
        list.Ui.Drag(new(100, 200), new(200, 200), 5, false);
        Assert.Single(item.NewItemRoot);
        list.View.GameObject.SetActive(false);
        InputQueue.PointerMoved(250, 200);
        list.Ui.Frame(2);
        Assert.Empty(item.NewItemRoot);
    }

    /// <summary>Its data were changed, say. The list would otherwise wait for the end of the drag, away from its edge.</summary>
    [Theory]
    [InlineData(typeof(UIItemDrag))]
    [InlineData(typeof(ScrollRectItemDrag))]
    public void AListSpringsBackWhenTheItemUnderTheFingerEnds(Type kind)
    {
        using var list = new ListStage(300, 400, 300, 100);
        list.Content.SizeDelta = new Vector2(300, 2000);
        var item = UiStage.Add<Image>(list.Content, "item", 0, 1700, 300, 100).GameObject;
        var drag = item.AddComponent(kind);
        (drag as UIItemDrag)?.IsScroll = true;
        (drag as ScrollRectItemDrag)?.NewItemRoot = list.Ui.Canvas.Transform;
        list.Ui.Frame(2);
        list.Ui.Drag(new(100, 200), new(100, 20), 5, false);
        Assert.InRange(list.Scrolled, -200, -20);
        EngineObject.DestroyNow(item);
        list.Ui.Frame(120);
        Assert.Equal(0, list.Scrolled, 0.5f);
    }

    [Fact]
    public void APressOnAnItemStopsItsListAtOnce()
    {
        using var list = new ListStage(300, 400, 300, 100);
        list.Content.SizeDelta = new Vector2(300, 2000);
        UiStage.Add<Image>(list.Content, "item", 0, 0, 300, 2000).GameObject.AddComponent<UIItemDrag>().IsScroll = true;
        list.Ui.Frame(2);
        list.View.Velocity = new Vector2(0, 600);
        list.Ui.Frame(10);
        InputQueue.ButtonDown(0, 200, 200);
        list.Ui.Frame();
        var pressed = list.Scrolled;
        list.Ui.Frame(10);
        Assert.InRange(pressed, 50, 110);
        Assert.Equal(pressed, list.Scrolled);
    }
}
