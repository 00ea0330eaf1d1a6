using System;
using System.IO;
using System.Linq;
using System.Threading;
using Brimhold.Engine;
using Brimhold.Game.Tests.Startup;
using Brimhold.Realm.Messages;
using Brimhold.Realm.Servers;
using Brimhold.Toolkit.Script;
using Xunit;

namespace Brimhold.Game.Tests.Samples;

/// <summary>What comes of a player's wishes and words when the line dies without a word, as in a tunnel.</summary>
public sealed class BadLineTests : IClassFixture<PackedSample>, IDisposable
{
    private readonly StartStage stage;
    private readonly BadLine line;

    public BadLineTests(PackedSample sample)
    {
        stage = new StartStage(sample);
        line = new BadLine(stage.Server.Options.MessagePort + 1);
        stage.WaitForLoginScreen();
        Run($$"""
            local protocol = require "protocol"
            local decode = protocol.decode
            function protocol.decode(...)
                local message, content = decode(...)
                if message == "Handover" then content.port = {{line.Port}} end
                return message, content
            end
            """);
        stage.Enter();
    }

    public void Dispose()
    {
        stage.Dispose();
        line.Dispose();
    }

    private static object?[] Run(string script) => ScriptLuaModule.LuaModule!.Env!.Run(script, "test");

    private static string Gold => StartStage.Find("Goods/Coin/Count")!.GetComponent<Text>()!.text;

    private static string? Told => StartStage.Find("Word/Label")?.GetComponent<Text>()!.text;

    private void FindTheWayBack()
    {
        stage.WaitFor(() => StartStage.Find("Lost"), "the lost connection");
        line.Mend();
        stage.WaitFor(() => !StartStage.Find("Lost"), "the way back");
        stage.Frame(2);
    }

    /// <summary>Until the realm has done what it was told. Frames run faster than the clock, so the line could be lost before a busy realm has heard all.</summary>
    private void WaitForRealm(Predicate<Player> isDone)
    {
        stage.Frame(2); // in which it is sent
        var folder = stage.Server.Options.DataFolder + "/records";
        var records = new Records(folder);
        Stage.Wait(() => Directory.GetFiles(folder, "1.player.*").Any(file => isDone(records.Read<Player>(Path.GetFileName(file))[0])));
    }

    /// <summary>Answers come in order. One that was still on its way when the line dies would be a sign of life.</summary>
    private void HearAll()
    {
        Run("heard = false; require('server').ask('Heartbeat', {}, function() heard = true end)");
        stage.WaitFor(() => Run("return heard")[0] is true, "the realm's latest answer");
    }

    /// <summary>For an answer that must come before the game's patience ends, which is counted in frames.</summary>
    private void WaitSlowly(Func<bool> done, string what) => Stage.Until(() =>
    {
        Thread.Sleep(50);
        stage.Frame();
    }, done, what);

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AHouseIsOrderedOnceWhetherTheRealmHasHeardItOrNot(bool isHeard)
    {
        stage.Touch("Build");
        stage.Touch("Cottage");
        HearAll();
        (line.HearsGame, line.HearsServer) = (isHeard, false);
        StartStage.Click("Done");
        if (isHeard)
            WaitForRealm(player => player.HasBuilt);
        stage.Frame(30);
        Assert.False(StartStage.Find("Messenger"));
        stage.Frame(60);
        Assert.True(StartStage.Find("Messenger"));
        StartStage.Click("Done");
        Assert.False(StartStage.Find("Lost"));
        stage.Frame(600); // who has just sent something soon wants to know
        Assert.True(StartStage.Find("Lost") && StartStage.Find("Placing"));

        FindTheWayBack();
        Assert.False(StartStage.Find("Messenger"));
        Assert.Equal(isHeard, Told is null);
        Assert.Equal(!isHeard, (bool)StartStage.Find("Placing")!);
        if (!isHeard)
            StartStage.Click("Done");
        stage.WaitFor(() => StartStage.Find("CityPlot") && Gold == "440", "the builders");
        Assert.False(StartStage.Find("Placing"));
    }

    [Theory]
    [InlineData(true, "claim true, explore true, march true, move true")]
    [InlineData(false, "claim false, explore false, march false, move false")]
    public void EveryWishEndsWithWhatHasComeOfIt(bool isHeard, string ends)
    {
        Run("""
            player, ended = require "player", {}
            function note(what) return function(isGranted) ended[#ended + 1] = what .. " " .. tostring(isGranted) end end
            player.march(7, 1, note "first")
            """);
        stage.WaitFor(() => Run("return player.get().troop ~= nil and require 'server'.time() > player.get().troop.arrival")[0] is true, "the troop to arrive");
        (line.HearsGame, line.HearsServer) = (isHeard, false);
        Run("""
            ended = {}
            player.claim(false, false, note "claim")
            player.march(8, 1, note "march")
            player.explore(3, note "explore")
            player.moveBuilding(1, -9, -5, note "move")
            """);
        if (isHeard)
            WaitForRealm(player => player.Buildings.Any(house => house is { Id: 1, X: -9, Z: -5 }));
        FindTheWayBack();
        Assert.Equal(ends, Run("table.sort(ended) return table.concat(ended, ', ')")[0]);
        Assert.Equal(isHeard ? "680" : "500", Run("return tostring(player.get().gold)")[0]);
        Assert.Equal(isHeard, Told is null);
    }

    [Fact]
    public void WhatIsSaidIntoADeadLineIsSaidOnceMoreUnlessTheRealmHasHeardIt()
    {
        StartStage.Click("Chat");
        Say("\u3000"); // blank to the realm, which keeps it to itself
        Say("One");
        Say(" Two ");
        stage.WaitFor(() => Lines() == "One, Two", "the first words");
        line.HearsServer = false;
        Say("Three");
        stage.Frame(30);
        line.HearsGame = false;
        Say("Four");
        Say("Five");
        FindTheWayBack();
        stage.WaitFor(() => Lines().EndsWith("Five", StringComparison.Ordinal), "the lost words");

        (line.HearsGame, line.HearsServer) = (false, false);
        Say("Six");
        FindTheWayBack();
        stage.WaitFor(() => Lines().EndsWith("Six", StringComparison.Ordinal), "the last word");
        stage.Frame(60);
        Assert.Equal("One, Two, Three, Four, Five, Six", Lines());
    }

    /// <summary>The realm lets the player in, and he hears of it only when he has given that attempt up. What he then says anew is lost once more.</summary>
    [Fact]
    public void ALateAnswerIsTheWayBackAndWhatIsLostTwiceIsSaidAgain()
    {
        StartStage.Click("Chat");
        (line.HearsGame, line.HearsServer) = (false, false);
        Say("One");
        stage.WaitFor(() => StartStage.Find("Lost"), "the lost connection");
        line.Mend();
        line.HearsServer = false;
        stage.Frame(50); // the next attempt is near
        WaitSlowly(() => line.IsKeeping, "the realm's answer");
        stage.Frame(640);
        var visits = line.Visits;
        (line.HearsGame, line.HearsServer) = (false, true);
        WaitSlowly(() => !StartStage.Find("Lost"), "the late answer");
        stage.Frame(300);
        Assert.Equal(visits, line.Visits);

        FindTheWayBack();
        stage.WaitFor(() => Lines() != "", "the lost word");
        stage.Frame(60);
        Assert.Equal("One", Lines());
    }

    private void Say(string words)
    {
        StartStage.Find("Panel/Words")!.GetComponent<InputField>()!.text = words;
        StartStage.Click("Panel/Send");
        stage.Frame(2);
    }

    private static string Lines()
    {
        var rows = StartStage.Find("Messages/Rows")!.Transform;
        return string.Join(", ", Enumerable.Range(1, rows.ChildCount - 1).Select(i => rows.GetChild(i).Find("Column/What")!.GetComponent<Text>()!.text));
    }
}
