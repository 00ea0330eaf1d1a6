/*
 * Checks which item of a five-item strip the centring component brings to rest, and when a new
 * choice or drag takes over. The constructor builds the view inactive on a UiStage; Start sets the
 * mode, activates it and lets 120 frames pass. Each test then sends drags, wheel turns, taps or
 * direct CenterOn calls, followed by enough frames for the motion to end. The checks read Offset,
 * and in one test the texts that the callbacks add to told.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Ui;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Ui;

/// <summary>A view of 300 x 100 pixels over five items, each 100 wide.</summary>
public sealed class UICenterOnChildTests : IDisposable
{
    private readonly UiStage stage = new();
    private readonly UICenterOnChild view;
    private readonly List<string> told = [];

    public UICenterOnChildTests()
    {
        var scroll = UiStage.Add<ScrollView>(stage.Canvas, "View", 100, 100, 300, 100);
        scroll.GameObject.AddComponent<Image>();
        scroll.Vertical = false;
        var content = UiStage.Add<RectTransform>(scroll, "Content", 0, 0, 500, 100);
        scroll.Content = content;
        for (var i = 0; i < 5; i++)
        {
            // With the pivot in its middle, item i has its centre at 100i + 50. The middle of the
            // view is at 150, so item i is centred when Offset is 100 - 100i: 100 for item 0, 0
            // for item 1, -300 for item 4.
            var item = UiStage.Add<Image>(content, $"{i}", i * 100 + 50, 50, 100, 100);
            item.RectTransform.Pivot = new Vector2(0.5f, 0.5f);
            item.GameObject.AddComponent<UICenterOnClick>();
        }
        // The object is inactive while the component is added and given its fields, so that
        // scroll, content, callbacks and mode are set before Start activates it.
        scroll.GameObject.SetActive(false);
        view = scroll.GameObject.AddComponent<UICenterOnChild>();
        (view.scroll, view.content) = (scroll, content);
        view.onCenterCallBack = item => told.Add($"to {item!.Name}");
        view.onCenterFinshed = item => told.Add($"at {item!.Name}");
    }

    public void Dispose() => stage.Dispose();

    private float Offset => MathF.Round(((RectTransform)view.content!).AnchoredPosition.x);

    private void Start(UICenterOnChild.CenterMode mode)
    {
        view.centerMode = mode;
        view.GameObject.SetActive(true);
        stage.Frame(120);
    }

    [Fact]
    public void AViewComesToRestOnItsNearestItem()
    {
        Start(UICenterOnChild.CenterMode.centerOnChild);
        // Item 1 stands in the middle from the beginning, at offset 0, and still both callbacks
        // are told.
        Assert.Equal((0f, "to 1, at 1"), (Offset, string.Join(", ", told)));
        told.Clear();

        // A drag of 140 to the left leaves the content near -140, which is 40 from the place of
        // item 2 and 60 from that of item 3.
        stage.Drag(new Vector2(350, 150), new Vector2(210, 150), 10);
        var released = Offset;
        stage.Frame(120);
        Assert.Equal((-100f, "to 2, at 2"), (Offset, string.Join(", ", told)));
        Assert.InRange(released, -160, -100);

        // The next drag takes over at once.
        view.CenterOn(view.content!.GetChild(4));
        stage.Frame(3);
        var before = Offset;
        // The pointer is held without moving, so BeginDrag is sent by hand. An offset that then
        // stays the same for 20 frames shows that the motion to item 4 has stopped.
        stage.Drag(new Vector2(350, 150), new Vector2(350, 150), 3, release: false);
        EventKinds.BeginDrag.Send(view.GameObject, new PointerEvent());
        var held = Offset;
        stage.Frame(20);
        Assert.True(held <= before);
        Assert.Equal(held, Offset);
    }

    [Fact]
    public void AfterTheWheelAnItemStandsInTheMiddle()
    {
        Start(UICenterOnChild.CenterMode.centerOnChild);
        // Content of 500 in a view of 300 fills it only from -200 to 0. The first and last items
        // rest outside that range, at 100 and -300, however many notches are turned.
        foreach (var (notches, rest, item) in new[] { (-1, -100f, "2"), (-50, -300f, "4"), (50, 100f, "0") })
        {
            InputQueue.PointerMoved(250, 150);
            InputQueue.Wheel(0, notches);
            stage.Frame(240);
            Assert.Equal((rest, item), (Offset, view.centeredObject!.Name));
        }
        // A script's choice takes over from the wheel.
        InputQueue.Wheel(0, -1);
        stage.Frame(2);
        view.CenterOn(view.content!.GetChild(3));
        stage.Frame(240);
        Assert.Equal((-200f, "3"), (Offset, view.centeredObject!.Name));
    }

    [Theory]
    [InlineData(false, -100, "2")]
    [InlineData(true, -300, "4")] // chosen by a script while it was hidden
    public void AViewThatIsHiddenInADragStillComesToRest(bool isChosen, float rest, string item)
    {
        Start(UICenterOnChild.CenterMode.centerOnChild);
        stage.Drag(new Vector2(350, 150), new Vector2(210, 150), 10, release: false);
        view.GameObject.SetActive(false);
        stage.Frame(2);
        // Left alone, content near -140 goes to item 2 at -100. A choice made while the view is
        // hidden has to win over that, hence -300 for item 4.
        if (isChosen)
            view.CenterOn(view.content!.GetChild(4));
        InputQueue.ButtonUp(0, 210, 150);
        stage.Frame(2);
        view.GameObject.SetActive(true);
        stage.Frame(120);
        Assert.Equal((rest, item), (Offset, view.centeredObject!.Name));

        // Shown again before the finger has gone: its end isn't the end of a drag any more.
        stage.Drag(new Vector2(350, 150), new Vector2(290, 150), 10, release: false);
        view.GameObject.SetActive(false);
        view.GameObject.SetActive(true);
        stage.Frame(2);
        view.CenterOn(view.content!.GetChild(0));
        stage.Frame(2);
        // Taken for the end of a drag, this release could put the nearest item in the place of
        // item 0, which was chosen before it.
        InputQueue.ButtonUp(0, 290, 150);
        stage.Frame(120);
        Assert.Equal((100f, "0"), (Offset, view.centeredObject!.Name));
    }

    [Fact]
    public void ADragThatOutlastsAPauseOfTheCentringEndsOnAnItem()
    {
        Start(UICenterOnChild.CenterMode.centerOnChild);
        stage.Drag(new Vector2(350, 150), new Vector2(290, 150), 10, release: false);
        view.enabled = false;
        view.enabled = true;
        // Only the centring was switched off and on, so the drag goes on in the scroll view: 120
        // pixels in all, which is 20 from the place of item 2.
        InputQueue.PointerMoved(230, 150);
        stage.Frame(2);
        InputQueue.ButtonUp(0, 230, 150);
        stage.Frame(120);
        Assert.Equal((-100f, "2"), (Offset, view.centeredObject!.Name));
    }

    [Fact]
    public void ATappedItemComesToTheFirstPlace()
    {
        Start(UICenterOnChild.CenterMode.centerOnItem);
        Assert.Equal(0, Offset);
        // The point is 250 pixels into the view, on item 2, which covers 200 to 300. The first
        // place means its left edge at the left of the view, so -200 and not -100.
        stage.Tap(350, 150);
        stage.Frame(120);
        Assert.Equal((-200f, "2"), (Offset, view.centeredObject!.Name));

        view.enabled = false;
        // At offset -200 the same point lies on item 4, so a tap that still worked would move the
        // content.
        stage.Tap(350, 150);
        stage.Frame(60);
        Assert.Equal(-200, Offset);
    }
}
