using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Gestures;
using Brimhold.Game.Tests.Startup;
using Brimhold.Game.Troops;
using Brimhold.Toolkit.Script;
using Brimhold.Toolkit.Ui;
using Xunit;

namespace Brimhold.Game.Tests.Samples;

public sealed class FirstTroopTests(PackedSample sample) : IClassFixture<PackedSample>
{
    [Fact]
    public void TheFirstTroopTakesACampAndGoesOnWhenThePlayerLeavesOnItsWay()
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

        // Who comes back sees it on its way.
        stage.Visit("The land");
        stage.WaitFor(() => GameObject.FindAll<TroopEntity>().Count() == 2, "the march");
        var before = GameObject.FindFirst<TroopEntity>()!.Transform.Position;
        stage.Frame(30);
        Assert.InRange(Vector3.Distance(before, GameObject.FindFirst<TroopEntity>()!.Transform.Position), 0.5f, 5);
        stage.Touch(StartStage.Find("Back")!.Transform);
        stage.WaitForCity();
        // As long as the fight would last. It is won also where the script that shows fights can't be read.
        ScriptLuaModule.LuaModule!.Env!.Run("""
            package.loaded.fight, package.preload.fight = nil, function() error "unreadable" end
            require("errand").set(require("player").get().troop.camp, nil, 0)
            """, "test");
        stage.WaitFor(() => StartStage.Find("Word/Label") is { } word && word.GetComponent<Text>()!.text.EndsWith("the camp is taken!"), "word of the end");

        // It waits for the next order where it has won.
        stage.Visit("The land");
        Assert.InRange(Vector3.Distance(home, GameObject.FindFirst<TroopEntity>()!.Transform.Position), 40, 400);
        InputDispatcher.Instance.SceneGesture.onUpAction!(new InputClickData { pos = StartStage.Find("TakenCamp")!.Transform.Position });
        Assert.Equal("You have taken this camp", StartStage.Find("Notice/Title")!.GetComponent<Text>()!.text);
        stage.Touch(StartStage.Find("Back")!.Transform);
        stage.WaitForCity();
        stage.Visit("The continent");
        Assert.True(StartStage.Find("AshesOnMap"));
        Assert.Empty(log.Errors);

        static void Send() => GameObject.FindAll<UIDynamicImage>().Single(i => i.CurrentSprite == "SignSword").GetComponentInParent<Button>()!.Clicked.Raise();
    }
}
