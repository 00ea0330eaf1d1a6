using System;
using System.IO;
using Xunit;

namespace Brimhold.Play.Tests;

/// <summary>The first evening as a new player goes it: wherever the steward's hand points.</summary>
public sealed class EveningTests : IDisposable
{
    private const string Hand = "GuidePanel(Clone)/Tap", Arrow = "GuidePanel(Clone)/Arrow";

    /// <summary>Where the skills of the three heroes are.</summary>
    private static readonly string[] skills =
        ["tap 142 600", "tap 167 600", "tap 192 600", "tap 260 600", "tap 285 600", "tap 310 600", "tap 50 600", "tap 75 600"];

    private readonly string data = Directory.CreateTempSubdirectory("brimhold-evening-").FullName;

    public void Dispose() => Directory.Delete(data, true);

    [Fact]
    public void ANewPlayerIsLedThroughTheEveningAndGoesOnAfterAKill()
    {
        using (var game = new PlayedGame(data))
        {
            Enter(game);
            game.Touch("CusSceneSkipPanel(Clone)/Skip");
            Follow(game, "101");
            game.See("waits for 104");
            game.Do("key Escape"); // closes the cards, and the steward begins anew
            Follow(game, "101", "104", "105");
            game.See("waits for built");
            Assert.Empty(game.Errors);
        }
        using (var game = new PlayedGame(data))
        {
            Enter(game);
            Follow(game, "102", "201");
            game.See("waits for meeting");
            Follow(game, "201");
            Follow(game, "211", "212");
            game.DoUntil("waits for 213", skills);
            game.Touch(Hand);
            Follow(game, "202", "221");
            game.See("waits for exploring");
            game.Touch(Arrow);
            Follow(game, "200");
            // The first touch may only end the steward's writing.
            game.See("waits for a touch");
            game.DoUntil("waits for a touch", "tap 180 300");
            game.Do("key Down"); // around what he says
            game.DoUntil("waits for 103", "key Return");
            game.Touch(Hand);
            game.See("has nothing more to show");
            Assert.Empty(game.Errors);
        }
    }

    [Fact]
    public void WhoeverWouldRatherLookAroundAloneIsLeftAlone()
    {
        using var game = new PlayedGame(data);
        Enter(game);
        game.Touch("CusSceneSkipPanel(Clone)/Skip");
        game.See("waits for 101");
        game.Touch("GuidePanel(Clone)/Leave");
        game.Do("tap 310 440"); // there, once more: a double touch is no answer
        game.Touch("GuidePanel(Clone)/Leave");
        game.Touch("Actions/Build");
        game.Touch("BuildPanel(Clone)/Panel/Close");
        Assert.Empty(game.Errors);
    }

    private static void Enter(PlayedGame game)
    {
        game.See("sdk_userid"); // the platform has given him a name
        game.Touch("Panel/Name/Enter");
        game.Touch("Panel/Servers/Rows/Row");
    }

    /// <summary>Touches the buttons with these numbers, one after the other, as soon as the hand points at each.</summary>
    private static void Follow(PlayedGame game, params ReadOnlySpan<string> buttons)
    {
        foreach (var button in buttons)
        {
            game.See($"waits for {button}");
            game.Touch(Hand);
        }
    }
}
