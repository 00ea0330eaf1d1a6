using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Startup;
using Brimhold.Game.Tests.Startup;
using Brimhold.Game.Troops;
using Brimhold.Toolkit.Script;
using Brimhold.Toolkit.Ui;
using GameApp.Battle;
using Xunit;

namespace Brimhold.Game.Tests.Battle;

/// <summary>The sample's fight, from its first step to the second one that follows.</summary>
public sealed class FightGameTests(PackedSample sample) : IClassFixture<PackedSample>
{
    [Fact]
    public void AFightIsDecidedCanBeginAgainAndBeLeft()
    {
        using var stage = new StartStage(sample);
        using var log = new LogLines();
        stage.Enter();
        Enter();
        for (var fight = 0; fight < 2; fight++)
        {
            stage.Frame(60 * 12);
            Assert.Contains(Bars(), static b => b.FillAmount < 1);
            // The great blow is ready at first, and not once it has been used.
            var great = GameObject.FindAll<Button>().First(static b => b.Name == "Skill3");
            great.Clicked.Raise();
            stage.Frame(30);
            Assert.True(great.Transform.Find("Rest")!.GetComponent<Image>()!.FillAmount > 0.5f);
            for (var second = 0; !StartStage.Find("Result"); second++)
            {
                Assert.True(second < 200, "The fight never ends");
                stage.Frame(60);
            }
            StartStage.Click("Again");
            stage.Frame(30);
            Assert.All(Bars(), static b => Assert.Equal(1, b.FillAmount));
            Assert.Equal(9, GameObject.FindAll<BattleRoleEntity>().Length);
        }
        // Left in the middle, twice: the second time leaves no more behind than the first.
        Leave();
        var left = GameObject.FindAll<Transform>(true).Length;
        Enter();
        stage.Frame(60 * 8);
        Leave();
        Assert.Equal(left, GameObject.FindAll<Transform>(true).Length);
        Assert.Empty(log.Errors);

        void Enter()
        {
            stage.Visit("The bandits' camp");
        }

        void Leave()
        {
            StartStage.Click("Back");
            stage.WaitForCity();
            stage.Frame(10);
        }
    }

    [Fact]
    public void NobodyStrikesBeforeThePlayerHasTriedTheSkillThatTheStewardExplains()
    {
        using var stage = new StartStage(sample);
        stage.Enter();
        stage.Visit("The bandits' camp");
        stage.Frame(60 * 4);
        ScriptLuaModule.LuaModule!.Env!.Run("require('guide').pointsAt = function() return true end", "test");
        var lives = Lives();
        stage.Frame(60 * 20);
        Assert.Equal(lives, Lives());
        GameObject.FindAll<Button>().First(static b => b.Name == "Skill1").Clicked.Raise();
        stage.Frame(60 * 12);
        Assert.NotEqual(lives, Lives());
    }

    [Fact]
    public void ThePlayerCanLeadTheFightOfHisTroop()
    {
        using var stage = new StartStage(sample);
        using var log = new LogLines();
        stage.Enter();
        stage.Visit("The land");
        LeadTheNextFight();
        // He is asked first, and the fight waits. Then he comes back to where he set out. The camp isn't taken by leaving it, and he can send the troop
        // there again.
        StartStage.Click("Back");
        var lives = Lives();
        stage.Frame(60 * 20);
        Assert.Equal(lives, Lives());
        StartStage.Click("Panel/Yes");
        stage.WaitFor(() => !StartStage.Find("FightScreen") && !StartStage.Find("Curtain") && Swords().Any(), "the land");
        stage.Frame(60);
        Assert.Single(GameObject.FindAll<TroopEntity>());
        Assert.False(StartStage.Find("TakenCamp"));
        // Nor by ending the game.
        LeadTheNextFight();
        GameHelper._ReturnLoginScene();
        stage.Enter();
        stage.WaitFor(() => Player("troop") is null, "the end of the errand");
        Assert.Equal(0L, Player("taken and #player.get().taken"));
        Assert.Empty(log.Errors);

        void LeadTheNextFight()
        {
            Time.Scale = 20;
            TouchSword();
            stage.WaitFor(() => StartStage.Find("Notice/Title") is { } told && told.GetComponent<Text>()!.text == "The bandits come out", "the bandits");
            Time.Scale = 1;
            TouchSword();
            stage.WaitFor(() => StartStage.Find("FightScreen") && !StartStage.Find("Curtain"), "the camp");
            stage.Frame(60);
        }

        static object? Player(string what) => ScriptLuaModule.LuaModule!.Env!.Run($"local player = require 'player' return player.get().{what}", "test")[0];

        static void TouchSword() => Swords().Single().GetComponentInParent<Button>()!.Clicked.Raise();

        static IEnumerable<UIDynamicImage> Swords() => GameObject.FindAll<UIDynamicImage>().Where(static i => i.CurrentSprite == "SignSword");
    }

    [Fact]
    public void TheCardTellsTheLootOfTheCampAlone()
    {
        using var stage = new StartStage(sample);
        stage.Enter();
        stage.Visit("The bandits' camp");
        ScriptLuaModule.LuaModule!.Env!.Run("""
            local player = require "player"
            function bring(gold, wood, food)
                local who = setmetatable({ gold = player.get().gold + gold, wood = player.get().wood + wood, food = player.get().food + food }, { __index = player.get() })
                player.show(who)
            end
            require("fight").onEnd = function() end
            NotifyBattleResultCallback_Lua '{"winner":1}'
            bring(500, 0, 0) -- a gift
            bring(270, 180, 90)
            bring(10, 10, 10)
            """, "test");
        stage.WaitFor(() => StartStage.Find("Result"), "the card");
        Assert.Equal("+270 +180 +90", string.Join(' ', new[] { "Coin", "Wood", "Food" }.Select(static good => StartStage.Find($"Loot/{good}/Count")!.GetComponent<Text>()!.text)));

        // The enter key goes on from here, but whoever writes meanwhile keeps his cursor.
        StartStage.Click("Portrait");
        var field = StartStage.Find("Panel/Gift")!.GetComponent<InputField>()!;
        field.BeginEditing();
        stage.Frame(90);
        Assert.True(field.IsEditing);
    }

    private static float[] Lives() => [.. Bars().Select(static b => b.FillAmount)];

    private static Image[] Bars() => [.. GameObject.FindAll<Image>().Where(static i => i.Name == "Bar" && i.Transform.Parent!.Name == "Life")];
}
