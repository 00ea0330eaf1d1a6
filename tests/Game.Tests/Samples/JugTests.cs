using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Tests.Startup;
using GameApp.Effect;
using Xunit;

namespace Brimhold.Game.Tests.Samples;

public sealed class JugTests(PackedSample sample) : IClassFixture<PackedSample>
{
    [Fact]
    public void AJugBurstsUnderThePlayersFingerAndAnotherStandsThereLater()
    {
        using var stage = new StartStage(sample);
        stage.Enter();
        var jug = StartStage.Find("Jug1")!.Transform;
        var clay = jug.GetComponentInChildren<MeshFlagmentExplode>()!.Transform;
        var view = GameObject.FindFirst<TouchCamera>()!;
        view.CenterOn(jug.Position);
        stage.Frame(2);
        var camera = view.GetComponent<Camera>()!;

        for (var time = 0; time < 2; time++)
        {
            Touch(stage, camera.WorldToScreen(jug.Position + new Vector3(0, 0.6f, 0)));
            Assert.Equal(2, clay.ChildCount);
            Assert.Equal((0f, 1f), (clay.GetChild(0).LocalScale.x, clay.GetChild(1).LocalScale.x));
            stage.Frame(120);
            Assert.All(clay.GetChild(1).ToArray(), piece => Assert.Equal(0, piece.LocalScale.x));
            stage.Frame(240);
            Assert.Equal((1f, 0f), (clay.GetChild(0).LocalScale.x, clay.GetChild(1).LocalScale.x));
        }
    }

    private static void Touch(StartStage stage, Vector3 point)
    {
        InputQueue.PointerMoved(point.x, point.y);
        InputQueue.ButtonDown(0, point.x, point.y);
        stage.Frame(3);
        InputQueue.ButtonUp(0, point.x, point.y);
        stage.Frame(6);
    }
}
