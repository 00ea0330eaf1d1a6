/*
 * Checks how raw accelerometer readings, queued in metres per second squared, become Input.Gravity
 * and Input.Acceleration once a frame has run.
 */
using Xunit;

namespace Brimhold.Engine.Tests;

public class MotionTests
{
    [Fact]
    public void GravityPointsDownOnTheScreenAndIsZeroWithoutTheSensor()
    {
        using var stage = new Stage(64, 64);
        Input.SensesMotion = true;
        stage.Frame(2);
        Assert.Equal(Vector3.Zero, Input.Gravity);

        // Held upright, then shaken to the right for a moment.
        InputQueue.Accelerated(0, 9.80665f, 0);
        // The first reading sets both values at once: it is negated and divided by 9.80665, so (0,
        // 9.80665, 0) becomes (0, -1, 0).
        stage.Frame();
        Assert.Equal((Vector3.Down, Vector3.Down), (Input.Gravity, Input.Acceleration));
        InputQueue.Accelerated(9.80665f, 9.80665f, 0);
        stage.Frame();
        Assert.Equal(new Vector3(-1, -1, 0), Input.Acceleration);
        // Gravity is smoothed, so one frame carries it only part of the way from 0 towards -1.
        Assert.InRange(Input.Gravity.x, -0.2f, -0.05f);
        InputQueue.Accelerated(0, 0, 9.80665f);
        stage.Frame(120);
        Assert.True(Vector3.Distance(Vector3.Back, Input.Gravity) < 0.001f);

        Input.SensesMotion = false;
        InputQueue.Accelerated(0, 9.80665f, 0);
        stage.Frame();
        Assert.Equal((Vector3.Zero, Vector3.Zero), (Input.Gravity, Input.Acceleration));
    }
}
