using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Gestures;
using Brimhold.Game.Tests.Startup;
using Brimhold.Toolkit.Render;
using Brimhold.Toolkit.Ui;
using GameApp.Dungeon;
using Xunit;

namespace Brimhold.Game.Tests.Samples;

/// <summary>The cellar as a player explores it, with a finger on the screen.</summary>
public sealed class CellarTests(PackedSample sample) : IClassFixture<PackedSample>
{
    private const int Heroes = 4;

    private static Camera View => CameraMgr.Instance.GetCameraByType(E_Camera_Def.SceneCamera)!;

    private static Vector3 Leader => PlaceOf(1);

    [Fact]
    public void AFingerLeadsThePartyThroughAllRoomsToTheCrown()
    {
        using var stage = new StartStage(sample);
        using var log = new LogLines();
        stage.Enter();
        stage.Visit("The cellar");
        Lead(stage, new(0, 0, 17));
        stage.WaitFor(() => IsShut("Room1"), "the gate to close behind them");
        // Nobody has stayed outside, and nobody gets out again.
        Assert.All(Enumerable.Range(1, Heroes), id => Assert.True(PlaceOf(id).z > 10));
        Lead(stage, new(0, 0, 6));
        Assert.True(Leader.z > 9.5f);
        Touch(stage, new(-5.9f, 1.2f, 22.6f));
        stage.WaitFor(() => StartStage.Find("Bowl1"), "the leader at the bowl");
        Assert.True(IsShut("Room2"));
        // A pillar stands in the way.
        Lead(stage, new(4.6f, 0, 13));
        Assert.False(IsShut("Room2"));
        Lead(stage, new(0, 0, 17.5f));
        Lead(stage, new(14, 0, 16));
        Assert.False(StartStage.Find("Crown"));
        Touch(stage, new(18.1f, 1.6f, 18.6f));
        stage.WaitFor(() => StartStage.Find("Crown"), "the leader at the chest");
        stage.WaitFor(() => StartStage.Find("Coin/Count")!.GetComponent<Text>()!.text == "700", "what the crown brings");
        // They come out again, and don't stand in each other's way.
        stage.Frame(240);
        foreach (var place in new Vector3[] { new(13, 0, 17.5f), new(10.5f, 0, 17.5f), new(9, 0, 17.5f), new(3, 0, 17.5f), new(0, 0, 12), new(0, 0, 5) })
        {
            Touch(stage, place);
            stage.WaitFor(() => Vector3.Distance(Leader with { y = 0 }, place) < 1, $"the leader at {place}");
        }
        Assert.Equal((false, false), (IsShut("Room1"), IsShut("Room2")));
        Assert.Empty(log.Errors);
        Assert.DoesNotContain(log.Lines, l => l.Contains("NavMesh"));
    }

    [Fact]
    public void NothingOfADragIsLeftWhenThePlayerLeavesInTheMiddleOfIt()
    {
        using var stage = new StartStage(sample);
        using var log = new LogLines();
        stage.Enter();
        for (var visit = 0; visit < 2; visit++)
        {
            stage.Visit("The cellar");
            var start = Leader;
            stage.Frame(20);
            Assert.Equal(start, Leader);
            var at = View.WorldToScreen(Leader);
            InputQueue.ButtonDown(0, at.x, at.y);
            stage.Frame(2);
            InputQueue.PointerMoved(at.x + 150, at.y + 100);
            stage.Frame(20);
            Assert.NotEqual(start, Leader);
            InputQueue.KeyDown(KeyCode.Escape);
            InputQueue.KeyUp(KeyCode.Escape);
            stage.WaitForCity();
            Assert.Null(DungeonUtility.GetRoleObj(1));
            if (visit == 1)
                InputQueue.ButtonUp(0, at.x, at.y);
        }
        Assert.Empty(log.Errors);
    }

    [Fact]
    public void TheRuinOnTheLandLeadsDownAndTheWayBackLeadsToTheLand()
    {
        using var stage = new StartStage(sample);
        using var log = new LogLines();
        stage.Enter();
        stage.Visit("The land");
        var ruin = StartStage.Find("CellarRuin")!;
        InputDispatcher.Instance.SceneGesture.onUpAction!(new InputClickData { pos = ruin.Transform.Position });
        stage.WaitFor(() => DungeonUtility.GetRoleObj(1) && !StartStage.Find("Curtain"), "the cellar");
        InputQueue.KeyDown(KeyCode.Escape);
        InputQueue.KeyUp(KeyCode.Escape);
        stage.WaitFor(() => StartStage.Find("CellarRuin") && !StartStage.Find("Curtain"), "the land again");
        Assert.Empty(log.Errors);
    }

    private static Vector3 PlaceOf(int hero) => DungeonUtility.GetRoleTransform(hero)!.Position;

    private static bool IsShut(string room) => GameObject.Find($"{room}/Wall");

    /// <summary>Touches a thing once the camera has come after the leader.</summary>
    private static void Touch(StartStage stage, Vector3 thing)
    {
        stage.Frame(60);
        var at = View.WorldToScreen(thing);
        InputQueue.ButtonDown(0, at.x, at.y);
        stage.Frame(2);
        InputQueue.ButtonUp(0, at.x, at.y);
    }

    /// <summary>Drags from the leader to a place and stays there until he has come, or can't come.</summary>
    private static void Lead(StartStage stage, Vector3 goal)
    {
        var at = View.WorldToScreen(Leader);
        InputQueue.ButtonDown(0, at.x, at.y);
        stage.Frame(2);
        for (var i = 0; i < 240 && Vector3.Distance(Leader with { y = 0 }, goal) > 0.8f; i++)
        {
            at = View.WorldToScreen(goal);
            InputQueue.PointerMoved(at.x, at.y);
            stage.Frame();
            for (var id = 2; id <= Heroes; id++)
            {
                for (var other = 1; other < id; other++)
                    Assert.True(Vector3.Distance(PlaceOf(id), PlaceOf(other)) > 0.8f, $"{id} stands inside {other} at {PlaceOf(id)}");
            }
        }
        InputQueue.ButtonUp(0, at.x, at.y);
        stage.Frame();
    }
}
