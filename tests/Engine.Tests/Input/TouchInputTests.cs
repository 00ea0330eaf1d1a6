/*
 * Feeds touches and mouse presses to a TouchInput and checks which gestures it reports, and in
 * which order. The constructor subscribes to its events and turns each report into a short string,
 * so a test compares plain text. A test queues input and calls After, which runs the frames and
 * returns just the reports that came during them. Fingers keep their state from one step of a test
 * to the next, so the steps can't be reordered.
 */
using System;
using System.Collections.Generic;
using Xunit;

namespace Brimhold.Engine.Tests;

/// <summary>What fingers on the scene are taken for, in the order of the reports. The screen is 720 pixels wide.</summary>
public sealed class TouchInputTests : IDisposable
{
    private readonly Stage stage = new();
    private readonly List<string> reports = [];
    private readonly TouchInput touch = new GameObject("Touch").AddComponent<TouchInput>();

    public TouchInputTests()
    {
        touch.FingerCame.Add(p => reports.Add($"came {p.x}"));
        touch.Clicked.Add(c => reports.Add($"click {c.Position.x}{(c.IsDouble ? " double" : "")}{(c.IsLongTap ? " long" : "")}"));
        touch.DragStarted.Add(d => reports.Add($"drag {d.Position.x}{(d.IsLongTap ? " long" : "")}"));
        touch.Dragged.Add(d => reports.Add($"to {d.Current.x} from {d.Start.x} less {d.Correction.x}"));
        // Momentum below 1 counts as still; the exact speed isn't tested.
        touch.DragEnded.Add(d => reports.Add($"end {d.Position.x} {(d.Momentum.Length < 1 ? "still" : "moving")}"));
        touch.PinchStarted.Add(p => reports.Add($"pinch {p.Centre.x} {p.Distance}"));
        touch.Pinched.Add(p => reports.Add($"apart {p.Distance} of {p.StartDistance} turned {MathF.Round(p.Turn)}"));
        touch.PinchEnded.Add(() => reports.Add("unpinch"));
    }

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// Clears the reports first, so whatever came before this call is lost. Pass a larger delta to
    /// let time go by in few frames, as the long taps do.
    /// </summary>
    private string[] After(int frames, float delta = 1 / 60f)
    {
        reports.Clear();
        stage.Frame(frames, delta);
        return reports.ToArray();
    }

    private void Tap(float x)
    {
        InputQueue.ButtonDown(0, x, 100);
        InputQueue.ButtonUp(0, x, 100);
    }

    [Fact]
    public void ShortPressesClickAndLongOnesTapOrDrag()
    {
        Tap(50);
        Assert.Equal(["came 50", "click 50"], After(3));
        Tap(52);
        Tap(52);
        // The first tap is near the one at 50 in place and time, which makes it a double click.
        // That uses up the pair, so the next tap is a single click again.
        Assert.Equal(["came 52", "click 52 double", "came 52", "click 52"], After(5));

        InputQueue.ButtonDown(0, 50, 100);
        // Six frames of 0.1 seconds are too short for a long tap; two more are enough.
        Assert.Equal(["came 50"], After(6, 0.1f));
        // Only the first two reports are compared, since a running drag may go on reporting. The
        // finger never moved, so there is no correction.
        Assert.Equal(["drag 50 long", "to 50 from 50 less 0"], After(2, 0.1f)[..2]);
        InputQueue.ButtonUp(0, 50, 100);
        Assert.Equal(["end 50 still"], After(1));

        touch.LongTapStartsDrag = false;
        InputQueue.ButtonDown(0, 50, 100);
        // With LongTapStartsDrag off, nothing is told while the finger is held, even after 1.2
        // seconds. The release then gives a click marked as long.
        Assert.Equal(["came 50"], After(12, 0.1f));
        InputQueue.ButtonUp(0, 50, 100);
        Assert.Equal(["click 50 long"], After(1));
    }

    [Fact]
    public void ADragTellsWhatItLostBeforeItWasOneAndHowFastItEnded()
    {
        InputQueue.ButtonDown(0, 100, 100);
        stage.Frame();
        InputQueue.PointerMoved(110, 100);
        // Ten pixels are not yet a drag, twenty are.
        Assert.Empty(After(1));
        InputQueue.PointerMoved(120, 100);
        // The drag counts from where the finger came down, and the correction holds the 20 pixels
        // that passed unnoticed. It stays at 20 for the rest of the drag.
        Assert.Equal(["drag 100", "to 120 from 100 less 20"], After(1));
        InputQueue.PointerMoved(150, 100);
        Assert.Equal(["to 150 from 100 less 20"], After(1));
        InputQueue.ButtonUp(0, 150, 100);
        Assert.Equal(["end 150 moving"], After(1));

        // One that is over before the next frame moves nothing, and is no click either.
        InputQueue.ButtonDown(0, 100, 100);
        InputQueue.ButtonUp(0, 150, 100);
        Assert.Equal(["came 100"], After(3));
    }

    [Fact]
    public void ASecondFingerPinchesAndTheLastOneDragsWithoutAClick()
    {
        InputQueue.TouchBegan(1, 100, 100);
        stage.Frame();
        InputQueue.TouchMoved(1, 130, 100);
        stage.Frame();
        InputQueue.TouchBegan(2, 230, 100);
        // The second finger ends the running drag without momentum before the pinch starts. The
        // centre is (130 + 230) / 2 = 180 and the distance 230 - 130 = 100.
        Assert.Equal(["came 230", "end 130 still", "pinch 180 100", "apart 100 of 100 turned 0"], After(1));
        InputQueue.TouchMoved(2, 130, 300);
        // The second finger is now straight above the first: 300 - 100 = 200 apart, and the line
        // between them has turned from 0 to 90 degrees.
        Assert.Equal(["apart 200 of 100 turned 90"], After(1));
        InputQueue.TouchEnded(1, 130, 100);
        Assert.Equal(["unpinch"], After(2));
        InputQueue.TouchEnded(2, 130, 300);
        // The finger left over from a pinch has been part of a gesture, so lifting it is no click.
        Assert.Empty(After(2));

        // A reset ends things, and the finger that is still there doesn't count any more.
        InputQueue.TouchBegan(3, 100, 100);
        stage.Frame();
        InputQueue.TouchMoved(3, 200, 100);
        stage.Frame();
        reports.Clear();
        // Reset reports the end at once, without waiting for a frame.
        touch.Reset();
        Assert.Equal(["end 200 still"], reports);
        InputQueue.TouchMoved(3, 300, 100);
        stage.Frame();
        InputQueue.TouchEnded(3, 300, 100);
        Assert.Empty(After(2));
        // The same finger number counts again once it has been lifted and comes down anew.
        InputQueue.TouchBegan(3, 100, 100);
        Assert.Equal(["came 100"], After(1));
    }

    [Fact]
    public void FingersOnTheInterfaceAreLeftToIt()
    {
        var canvas = WidgetFactory.Screen("Screen");
        var panel = WidgetFactory.Panel(canvas.Transform);
        panel.RectTransform.SizeDelta = new Vector2(200, 200);
        stage.Frame(2);
        var centre = new Vector2(Screen.Width / 2f, Screen.Height / 2f);
        InputQueue.TouchBegan(1, centre.x, centre.y);
        stage.Frame();
        // The finger leaves the panel, but it came down there and so still belongs to the
        // interface.
        InputQueue.TouchMoved(1, 10, 10);
        stage.Frame();
        InputQueue.TouchBegan(2, 20, 20);
        // Alone on the scene, it is no pinch.
        Assert.Equal(["came 20"], After(2));
        InputQueue.TouchEnded(1, 10, 10);
        InputQueue.TouchEnded(2, 20, 20);
        // Both fingers are lifted, yet only the one that began on the scene clicks.
        Assert.Equal(["click 20"], After(1));
    }
}
