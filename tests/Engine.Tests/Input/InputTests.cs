using System.Collections.Generic;
using Xunit;

namespace Brimhold.Engine.Tests;

public class InputTests
{
    [Fact]
    public void TapsThatPileUpDuringASlowFrameAreAllSeenAtTheirOwnPlaces()
    {
        using var stage = new Stage();
        for (var x = 10; x <= 20; x += 10)
        {
            InputQueue.PointerMoved(x, 5);
            InputQueue.ButtonDown(0, x, 5);
            InputQueue.PointerMoved(x + 3, 5);
            InputQueue.ButtonUp(0, x + 3, 5);
        }

        var seen = new List<string>();
        for (var frame = 0; frame < 6; frame++)
        {
            stage.Frame();
            if (Input.ButtonPressed(0))
                seen.Add($"down {Input.Pointer.x}");
            if (Input.ButtonReleased(0))
                seen.Add($"up {Input.Pointer.x}");
        }

        Assert.Equal(["down 10", "up 13", "down 20", "up 23"], seen);
        Assert.False(Input.ButtonHeld(0));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void OfABurstTheLatestClicksCountAndNothingIsClickedAfterwards(bool byFinger)
    {
        using var stage = new Stage();
        for (var x = 1; x <= 60; x++)
        {
            if (byFinger)
            {
                InputQueue.TouchBegan(x, x, 5);
                InputQueue.TouchEnded(x, x, 5);
            }
            else
            {
                InputQueue.ButtonDown(0, x, 5);
                InputQueue.ButtonUp(0, x, 5);
            }
        }
        var seen = new List<float>();
        for (var frame = 0; frame < 30; frame++)
        {
            stage.Frame();
            if (Input.ButtonPressed(0))
                seen.Add(Input.Pointer.x);
            Assert.True(frame < 10 || !Input.ButtonHeld(0));
        }
        Assert.Equal([57, 58, 59, 60], seen);
    }

    [Fact]
    public void KeysTypedBeforeAClickGetAFrameOfTheirOwn()
    {
        using var stage = new Stage();
        InputQueue.KeyDown(KeyCode.A, KeyModifiers.Shift);
        InputQueue.Text("A");
        InputQueue.KeyUp(KeyCode.A);
        InputQueue.ButtonDown(0, 1, 1);

        stage.Frame();
        Assert.Equal([new KeyEvent(KeyCode.A, '\0', KeyModifiers.Shift), new KeyEvent(KeyCode.None, 'A', KeyModifiers.None)], Input.KeyEvents.ToArray());
        Assert.True(Input.KeyPressed(KeyCode.A) && Input.KeyHeld(KeyCode.A) && Input.KeyReleased(KeyCode.A));
        Assert.False(Input.ButtonPressed(0));

        stage.Frame();
        Assert.True(Input.ButtonPressed(0));
        Assert.False(Input.KeyHeld(KeyCode.A));
        Assert.Equal(0, Input.KeyEvents.Length);
    }

    [Fact]
    public void FingersKeepTheirIdsAndTheFirstOneIsThePointer()
    {
        using var stage = new Stage();
        InputQueue.TouchBegan(7, 10, 10);
        InputQueue.TouchBegan(8, 50, 50);
        stage.Frame();
        Assert.Equal([TouchPhase.Began, TouchPhase.Began], [Input.Touch(0).Phase, Input.Touch(1).Phase]);
        Assert.True(Input.ButtonPressed(0));

        InputQueue.TouchMoved(7, 12, 10);
        InputQueue.TouchMoved(7, 15, 10);
        InputQueue.TouchMoved(8, 60, 50);
        InputQueue.TouchEnded(8, 60, 50);
        stage.Frame();
        Assert.Equal(new Touch(7, new(15, 10), new(5, 0), TouchPhase.Moved), Input.Touch(0));
        Assert.Equal(new Touch(8, new(60, 50), new(10, 0), TouchPhase.Ended), Input.Touch(1));
        Assert.Equal(new Vector2(15, 10), Input.Pointer);
        Assert.True(Input.ButtonHeld(0));

        InputQueue.TouchEnded(7, 15, 10);
        stage.Frame();
        Assert.Equal(1, Input.TouchCount);
        Assert.True(Input.ButtonReleased(0));
        stage.Frame();
        Assert.Equal(0, Input.TouchCount);
    }

    [Fact]
    public void DirectionKeysGiveAnAxisWithAndWithoutAWay()
    {
        using var stage = new Stage();
        InputQueue.KeyDown(KeyCode.D);
        stage.Frame(1, 0.1f);
        Assert.Equal(1, Input.RawAxis("Horizontal"));
        Assert.Equal(0.3f, Input.Axis("Horizontal"), 3);
        stage.Frame(5, 0.1f);
        Assert.Equal(1, Input.Axis("Horizontal"));

        InputQueue.KeyUp(KeyCode.D);
        InputQueue.KeyDown(KeyCode.Left);
        stage.Frame(1, 0.1f);
        Assert.Equal(-0.3f, Input.Axis("Horizontal"), 3);
    }
}
