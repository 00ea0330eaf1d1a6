using System.Linq;
using Brimhold.Engine;
using Brimhold.Engine.Tests.Assets;
using Brimhold.Game.Battle;
using Brimhold.Game.Tests.Startup;
using Brimhold.Game.Ui;
using Xunit;

namespace Brimhold.Game.Tests.Samples;

public sealed class FirstTroopTests(PackedSample sample) : IClassFixture<PackedSample>
{
    [Fact]
    public void TheFirstTroopTakesACampAndGoesWithTheLandWhenThePlayerLeavesOnItsWay()
    {
        using var stage = new StartStage(sample);
        using var log = new LogLines();
        stage.Enter();
        stage.Visit("The land");
        var guard = GameObject.FindFirst<TroopEntity>()!;
        var home = guard.Transform.Position;

        // The realm's clock isn't the game's: nobody may be at the camp sooner than it lets them.
        Time.Scale = 3;
        Send();
        stage.WaitFor(() => GameObject.FindAll<TroopEntity>().Count() == 2, "the bandits to come out");
        stage.WaitFor(() => StartStage.Find("Notice/Title") is { } told && told.GetComponent<Text>()!.text == "The camp is taken", "the end of the fight");
        Assert.InRange(Vector3.Distance(home, guard.Transform.Position), 40, 200);
        stage.WaitFor(() => GameObject.FindAll<TroopEntity>().Count() == 1, "the bandits to go");
        Send();
        stage.WaitFor(() => GameObject.FindAll<TroopEntity>().Count() == 2, "the next march");
        Time.Scale = 1;

        stage.Touch(StartStage.Find("Back")!.Transform);
        stage.WaitForCity();
        Assert.Empty(GameObject.FindAll<TroopEntity>());
        Assert.DoesNotContain(log.Lines, l => l.Contains("traceback") || l.Contains("Exception"));

        static void Send() => GameObject.FindAll<UIDynamicImage>().Single(i => i.CurrentSprite == "SignSword").GetComponentInParent<Button>()!.Clicked.Raise();
    }
}
