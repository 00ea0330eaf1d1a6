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
}
