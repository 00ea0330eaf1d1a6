/*
 * Starts a cutscene from a place in the sample, once touching through its talks and once skipping
 * it, and checks that both ways lead back to the place. The camera's position tells the phases
 * apart: it leaves its usual place, moves again for the second talk and returns at the end. Begin
 * and Ends are shared by both ways.
 */
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Cutscene;
using Brimhold.Game.Tests.Startup;
using Xunit;

namespace Brimhold.Game.Tests.Cutscene;

/// <summary>A cutscene that the sample's scripts start, as a player sees it.</summary>
public sealed class SampleCutsceneTests(PackedSample sample) : IClassFixture<PackedSample>
{
    [Fact]
    public void ThePlayerHearsATaleToItsEndOrSkipsIt()
    {
        using var stage = new StartStage(sample);
        using var log = new LogLines();
        stage.Enter();
        stage.Visit("Hours of light");

        var usual = Place();
        Begin();
        var castle = Place();
        Assert.NotEqual(usual, castle);
        Touch();
        stage.WaitFor(() => StartStage.Find("TalkPanel"), "the second talk");
        Assert.NotEqual(castle, Place());
        // One touch isn't enough for the second talk: its panel is still there afterwards and goes
        // with the next.
        Touch();
        Assert.True(StartStage.Find("TalkPanel"));
        Touch();
        Ends();

        Begin();
        stage.Touch(StartStage.Find("Skip")!.Transform);
        Ends();
        Assert.Empty(log.Errors);

        Vector3 Place() => Camera.Main!.Transform.Position;

        void Begin()
        {
            stage.Touch(StartStage.Find("Controls")!.Transform.Last());
            stage.WaitFor(() => StartStage.Find("TalkPanel"), "the first talk");
            Assert.False(StartStage.Find("PlaceScreen"));
        }

        void Touch() => stage.Touch(StartStage.Find("TalkPanel")!.Transform.Find("Touch")!);

        void Ends()
        {
            stage.WaitFor(() => StartStage.Find("PlaceScreen"), "the end of the tale");
            // A few frames let anything that comes late show itself before its absence is checked.
            stage.Frame(3);
            Assert.False(CutsceneModule.HasCutscenePlaying(null));
            // What the place has said when the player came isn't said again.
            Assert.False(StartStage.Find("TalkPanel") || StartStage.Find("Skip") || StartStage.Find("Notice"));
            // The camera need not be back exactly, only within 5 units of where it was.
            Assert.True((Place() - usual).Length < 5);
        }
    }
}
