using System;
using Brimhold.Engine;
using Brimhold.Game.Samples;
using Xunit;

namespace Brimhold.Game.Tests.Samples;

public sealed class ValleyCameraTests
{
    /// <summary>However far away it is and wherever it is led, in every window.</summary>
    [Theory]
    [InlineData(270, 480)]
    [InlineData(640, 360)]
    public void TheValleysCameraLooksAtNoPlaceBeyondTheLand(int width, int height)
    {
        using var stage = new Stage(width, height);
        Assets.OpenLoose(Checkout.Content);
        SceneManager.Load("Valley");
        stage.Frame(2);
        var view = GameObject.FindFirst<ValleyCamera>()!;
        var land = GameObject.Find("Land/Ground")!.GetComponent<Renderer>()!.Bounds;
        InputQueue.PointerMoved(width / 2f, height / 2f);
        InputQueue.Wheel(0, -50);
        foreach (var way in new[] { new Vector2(1, 1), new Vector2(-1, 1), new Vector2(-1, -1), new Vector2(1, -1) })
        {
            for (var drag = 0; drag < 4; drag++)
            {
                var middle = new Vector2(width, height) / 2;
                InputQueue.ButtonDown(0, middle.x, middle.y);
                stage.Frame();
                InputQueue.PointerMoved(middle.x + way.x * middle.x * 0.9f, middle.y + way.y * middle.y * 0.9f);
                stage.Frame();
                InputQueue.ButtonUp(0, middle.x + way.x * middle.x * 0.9f, middle.y + way.y * middle.y * 0.9f);
                stage.Frame(20);
                foreach (var x in new[] { 0, width })
                {
                    var ray = view.GetComponent<Camera>()!.ScreenPointToRay(new Vector3(x, 0, 0));
                    var seen = ray.Origin - ray.Direction * (ray.Origin.y / ray.Direction.y);
                    // Inside of the peaks, which stand at the land's edge.
                    Assert.True(MathF.Abs(seen.x - land.Center.x) < land.Extents.x - 10 && seen.z > land.Min.z + 10, $"{seen} after {way}");
                }
            }
        }
    }

    [Fact]
    public void WhatLiesUnderThePointerStaysThereWhileTheWheelZooms()
    {
        using var stage = new Stage(640, 360);
        Assets.OpenLoose(Checkout.Content);
        SceneManager.Load("Valley");
        stage.Frame(2);
        var view = GameObject.FindFirst<ValleyCamera>()!;
        foreach (var place in new[] { new Vector2(200, 100), new Vector2(420, 230) })
        {
            InputQueue.PointerMoved(place.x, place.y);
            InputQueue.Wheel(0, 0.1f);
            stage.Frame(60);
            var seen = GroundAt(place);
            foreach (var notches in new[] { 2, -2 })
            {
                var before = view.Distance;
                InputQueue.Wheel(0, notches);
                for (var frame = 0; frame < 60; frame++)
                {
                    stage.Frame();
                    Assert.True(Vector3.Distance(seen, GroundAt(place)) < 0.05f, $"{seen} is at {GroundAt(place)} after {frame} frames");
                }
                Assert.True(MathF.Abs(view.Distance - before) > 5);
            }
        }
        // Who is led to a place gets there, whatever he has zoomed to before.
        var goal = new Vector3(5, 2, 12);
        view.GoTo(goal);
        stage.Frame(200);
        Assert.True(Vector3.Distance(goal, view.Target) < 0.1f);

        Vector3 GroundAt(Vector2 screen)
        {
            var ray = view.GetComponent<Camera>()!.ScreenPointToRay(new Vector3(screen.x, screen.y, 0));
            return ray.Origin - ray.Direction * ((ray.Origin.y - view.Target.y) / ray.Direction.y);
        }
    }
}
