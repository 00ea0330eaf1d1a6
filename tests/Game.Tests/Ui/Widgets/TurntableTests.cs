using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Ui;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Ui;

public sealed class TurntableTests : IDisposable
{
    private readonly Stage stage = new();

    public void Dispose() => stage.Dispose();

    /// <summary>The wheel stops exactly where it should, after the time that the pace gives.</summary>
    [Theory]
    [InlineData(100, 0.74f)]
    [InlineData(720, 3.33f)]
    [InlineData(0, 0)]
    public void AWheelStopsOnItsPrize(float angle, float seconds)
    {
        var wheel = new GameObject("wheel").AddComponent<TurntableRotationAnimation>();
        wheel.Transform.EulerAngles = new Vector3(0, 0, 30);
        float time = 0, ended = -1;
        wheel.RotateFinishedCallback = () => ended = time;
        wheel.StartRotate(angle);
        var previous = 0f;
        for (var i = 0; i < 120 && ended < 0; i++)
        {
            stage.Frame(1, 0.05f);
            time += 0.05f;
            Assert.False(float.IsNaN(wheel.Transform.EulerAngles.z));
            var turned = Maths.Repeat(30 - wheel.Transform.EulerAngles.z, 360);
            Assert.InRange(Maths.DeltaAngle(previous, turned), -0.01f, 13.6f); // never back, never faster
            previous = turned;
        }
        Assert.InRange(ended, seconds - 0.05f, seconds + 0.15f);
        Assert.Equal(0, Maths.DeltaAngle(30 - angle, wheel.Transform.EulerAngles.z), 0.01f);
    }

    /// <summary>Scripts start the next spin when one is over, or send the wheel on when it begins to brake.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ASpinFollowsAnotherWithoutAJump(bool whenBraking)
    {
        var wheel = new GameObject("wheel").AddComponent<TurntableRotationAnimation>();
        var spins = 0;
        void Again()
        {
            if (++spins == 1)
                wheel.StartRotate(200);
        }
        if (whenBraking)
            wheel.DecelerationStartCallback = Again;
        else
            wheel.RotateFinishedCallback = Again;
        wheel.StartRotate(200);
        var previous = 0f;
        for (var i = 0; i < 200; i++)
        {
            stage.Frame(1, 0.02f);
            var turned = Maths.Repeat(-wheel.Transform.EulerAngles.z, 360);
            Assert.InRange(Maths.DeltaAngle(previous, turned), -0.01f, 5.5f);
            previous = turned;
        }
        Assert.Equal(2, spins);
        Assert.Equal(whenBraking ? 225 : 40, previous, whenBraking ? 10 : 0.1f);
    }

    private MiniGameTurnTable Puzzle(bool isReal, int solved)
    {
        var puzzle = new GameObject("puzzle").AddComponent<MiniGameTurnTable>();
        for (var i = 0; i < 3; i++)
        {
            var ring = new GameObject($"ring{i}");
            ring.Transform.SetParent(puzzle.Transform);
            puzzle.turnList.Add(ring.Transform);
            puzzle.lightList.Add(new GameObject("light"));
        }
        puzzle.InitTurn(0, solved, 100, isReal, 200, 300);
        return puzzle;
    }

    [Theory]
    [InlineData(354.6f, 350, 0)]
    [InlineData(356.2f, 0, 1)]
    [InlineData(4.9f, 0, 1)]
    [InlineData(187, 190, 0)]
    public void ARingSnapsIntoItsPlaces(float released, float snapped, int result)
    {
        var puzzle = Puzzle(false, 1);
        Assert.True(puzzle.CheckSuccess(0));
        Assert.False(puzzle.CheckAllSuccess());
        puzzle.turnList[1].LocalEulerAngles = new Vector3(0, 0, released);
        Assert.Equal(result, puzzle.EndDrag(1));
        Assert.Equal(0, Maths.DeltaAngle(snapped, puzzle.turnList[1].LocalEulerAngles.z), 0.01f);
        if (result == 0)
            return;
        puzzle.turnList[2].LocalEulerAngles = default;
        Assert.Equal(2, puzzle.EndDrag(2));
    }

    /// <summary>A quarter of the way round the puzzle's middle turns a ring by half of that.</summary>
    [Fact]
    public void ARingFollowsTheFinger()
    {
        var puzzle = Puzzle(true, 0);
        Assert.Equal(-1, puzzle.PointerDown(new PointerEvent { Position = new Vector2(Screen.Width, Screen.Height / 2f) })); // no camera, no hit
        puzzle.turnList[0].LocalEulerAngles = default;
        puzzle.Drag(0, new PointerEvent { Position = new Vector2(Screen.Width / 2f, Screen.Height) });
        Assert.Equal(0, Maths.DeltaAngle(-45, puzzle.turnList[0].LocalEulerAngles.z), 0.01f);
        puzzle.Drag(5, new PointerEvent());
    }
}
