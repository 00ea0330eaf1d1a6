using System.Collections.Generic;
using Xunit;

namespace Brimhold.Engine.Tests;

/// <summary>What the recognisers report for mouse, wheel and fingers, in the order of their reports.</summary>
public class GestureTests
{
    private readonly List<string> reports = [];

    [Fact]
    public void AClickIsAFingerThatComesAndGoes()
    {
        using var stage = Watch();
        InputQueue.ButtonDown(0, 100, 100);
        InputQueue.PointerMoved(104, 100);
        InputQueue.ButtonUp(0, 104, 100);
        stage.Frame(3);
        Assert.Equal(["down 100", "up 104"], reports);
    }

    [Fact]
    public void ADragStartsBeyondASmallDistanceAndLosesNoneOfIt()
    {
        using var stage = Watch();
        InputQueue.ButtonDown(0, 100, 100);
        stage.Frame();
        InputQueue.PointerMoved(109, 100);
        stage.Frame();
        InputQueue.PointerMoved(130, 100);
        stage.Frame(2);
        InputQueue.PointerMoved(125, 100);
        stage.Frame();
        InputQueue.ButtonUp(0, 125, 100);
        stage.Frame();
        Assert.Equal(["down 100", "drag Started 0/0", "drag Updated 30/30", "drag Updated -5/25", "drag Ended 0/25", "up 125"], reports);
    }

    [Fact]
    public void NotchesThatFollowEachOtherAreOnePinchThatNeverEndsInAClick()
    {
        using var stage = Watch();
        InputQueue.PointerMoved(40, 40);
        InputQueue.Wheel(0, 1);
        stage.Frame();
        stage.Frame(2, 0.1f);
        InputQueue.Wheel(0, -2);
        stage.Frame();
        Assert.Equal(["down 40", "pinch Started 0", "pinch Updated 50", "pinch Updated -100"], reports);

        stage.Frame(4, 0.1f);
        // The finger leaves while the pinch still runs: the scene takes that for no click.
        Assert.Equal(["up 40", "pinch Ended 0"], reports[4..]);
    }

    [Fact]
    public void APressRightAfterZoomingDrags()
    {
        using var stage = Watch();
        InputQueue.Wheel(0, 1);
        stage.Frame();
        reports.Clear();
        InputQueue.ButtonDown(0, 10, 10);
        stage.Frame();
        InputQueue.PointerMoved(40, 10);
        stage.Frame();
        Assert.Equal(["down 10", "up 10", "pinch Ended 0", "drag Started 0/0", "drag Updated 30/30"], reports);
    }

    [Fact]
    public void TwoFingersEndTheDragAndPinchUntilBothHaveGone()
    {
        using var stage = Watch();
        InputQueue.TouchBegan(1, 100, 0);
        stage.Frame();
        InputQueue.TouchMoved(1, 120, 0);
        stage.Frame();
        InputQueue.TouchBegan(2, 200, 0);
        stage.Frame();
        InputQueue.TouchMoved(2, 230, 0);
        stage.Frame();
        InputQueue.TouchEnded(1, 120, 0);
        stage.Frame();
        InputQueue.TouchMoved(2, 300, 0);
        stage.Frame();
        InputQueue.TouchEnded(2, 300, 0);
        stage.Frame();
        Assert.Equal([
            "down 100", "drag Started 0/0", "drag Updated 20/20",
            "down 200", "drag Ended 0/20",
            "pinch Started 0", "pinch Updated 30",
            "up 120", "up 300", "pinch Ended 0"], reports);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void SwitchedOffInTheMiddleGesturesEndAndTheNextOnesAreWhole(bool staysDown)
    {
        using var stage = Watch();
        var watcher = GameObject.Find("watcher")!;
        InputQueue.TouchBegan(1, 0, 0);
        stage.Frame();
        InputQueue.TouchMoved(1, 20, 0);
        stage.Frame();
        reports.Clear();
        SwitchOffAndOn(1);
        Assert.Equal(["drag Ended 0/20"], reports);

        InputQueue.TouchBegan(1, 0, 0);
        InputQueue.TouchBegan(2, 50, 0);
        stage.Frame();
        InputQueue.TouchMoved(2, 80, 0);
        stage.Frame();
        reports.Clear();
        SwitchOffAndOn(1, 2);
        Assert.Equal(["pinch Ended 0"], reports);

        reports.Clear();
        InputQueue.TouchBegan(1, 7, 0);
        InputQueue.TouchEnded(1, 7, 0);
        stage.Frame(3);
        Assert.Equal(["down 7", "up 7"], reports);

        void SwitchOffAndOn(params long[] fingers)
        {
            watcher.SetActive(false);
            if (staysDown)
                watcher.SetActive(true);
            foreach (var finger in fingers)
                InputQueue.TouchEnded(finger, 80, 0);
            stage.Frame(3);
            watcher.SetActive(true);
        }
    }

    private Stage Watch()
    {
        var stage = new Stage();
        var watcher = new GameObject("watcher");
        watcher.AddComponent<PinchRecogniser>().Recognised.Add(p => reports.Add($"pinch {p.Phase} {p.Delta}"));
        watcher.AddComponent<FingerDown>().Recognised.Add(f => reports.Add($"down {f.Position.x}"));
        watcher.AddComponent<FingerUp>().Recognised.Add(f => reports.Add($"up {f.Position.x}"));
        watcher.AddComponent<DragRecogniser>().Recognised.Add(d => reports.Add($"drag {d.Phase} {d.Move.x}/{d.TotalMove.x}"));
        return stage;
    }
}
