/*
 * Runs RuleEngine on small JSON rule files that the constructor writes to a temporary folder, then
 * looks at what its callbacks report. Messages gather in told, log lines in log, and the final
 * report in result, so most checks read these three fields after feeding the engine orders and
 * clock times. Begin carries a field through the order the engine wants: create it with enemies,
 * place the player's heroes, then push the begin order. The tests cover the course of a fight,
 * refused input, a retry after a failed placement, and rules that don't load.
 */
using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Brimhold.Rules;
using Newtonsoft.Json.Linq;
using Xunit;

namespace Brimhold.Game.Tests.Battle;

public sealed class RulesTests : IDisposable
{
    private const long Field = 7;
    private const ulong Player = 42;

    /// <summary>
    /// xUnit makes a new instance of the class for each test case, so a test can overwrite the rule
    /// files here without changing what another one loads.
    /// </summary>
    private readonly string folder = Directory.CreateTempSubdirectory("brimhold-rules-").FullName;
    private readonly RuleEngine engine = new();
    private readonly List<string> told = [], log = [];
    private JObject? result;

    /// <summary>
    /// The callbacks are attached before Init, so whatever it reports about the rules lands in log.
    /// The heroes only refer to skills written just before: hero 1 attacks with 1 and may be
    /// ordered to use 3, hero 2 attacks with 2 and has no skill to order.
    /// </summary>
    public RulesTests()
    {
        File.WriteAllText(folder + "/skills.json", """
            [ { "id": 1, "damage": 30 }, { "id": 2, "range": 4, "damage": 20, "flight": 100 },
              { "id": 3, "range": 4, "shape": "circle", "radius": 1, "damage": 10, "burn": 10, "burnTimes": 4, "cooldown": 5000 } ]
            """);
        File.WriteAllText(folder + "/heroes.json", """[ { "id": 1, "health": 300, "attack": 1, "skills": [3] }, { "id": 2, "health": 150, "attack": 2 } ]""");
        engine.Log = (level, line) => log.Add($"{level} {line}");
        engine.Message = (player, kind, text) => told.Add($"{player} {(MessageKind)kind} {text}");
        engine.Ended = text => result = JObject.Parse(text);
        Assert.True(engine.Init(folder));
    }

    public void Dispose() => Directory.Delete(folder, true);

    /// <summary>A fight of three against three goes the same way, however often it is asked to go on.</summary>
    [Fact]
    public void AFightIsDecidedAndNobodyStandsInsideAnother()
    {
        // Plays one whole fight with the clock moving on by the given milliseconds, and returns
        // each message in order. It empties told and result first, as both still hold the fight
        // before.
        string[] Fight(int every)
        {
            told.Clear();
            result = null;
            Begin(3);
            var cells = new Dictionary<int, (int, int)>();
            // The clock begins anew with each fight.
            engine.Update(1000);
            // The loop ends when the Ended callback fills result. The index read outlives each
            // step, so Follow sees every message once and in order, even if one update brings
            // many.
            for (var (time, read) = (1000, 0); result is null; time += every)
            {
                Assert.True(time < 200000, "The fight never ends");
                engine.Update(time);
                for (; read < told.Count; read++)
                    Follow(told[read]);
            }
            return [.. told];

            void Follow(string line)
            {
                // At most three pieces, so that spaces inside the JSON don't cut it apart.
                var parts = line.Split(' ', 3);
                var content = JObject.Parse(parts[2]);
                if (parts[1] == "Fell")
                    cells.Remove((int)content["unit"]!);
                if (parts[1] != "Walks")
                    return;
                var cell = ((int)content["q"]!, (int)content["r"]!);
                // Checked before the unit's own entry is replaced, so a step onto the cell it
                // already holds fails too. A unit is known here only from its first Walks line on,
                // and a fallen one frees its cell.
                Assert.DoesNotContain(cell, cells.Values);
                cells[(int)content["unit"]!] = cell;
            }
        }

        var first = Fight(16);
        // Steps of 16 and of 1500 must give the same lines in the same order, so what happens may
        // depend on the fight's time but not on how often Update is called.
        Assert.Equal(first, Fight(1500));
        Assert.Equal((Field, Player), ((long)result!["field"]!, (ulong)result["winner"]!));
        Assert.Equal(0, engine.FieldCount);
    }

    [Fact]
    public void AnOrderedSkillBurnsAllAroundItsAim()
    {
        // The enemies 11 and 12 start at q -4 and -3 in the same row. A circle of radius 1 around
        // 11 therefore takes in both, which is where the two burning units come from.
        Begin(2);
        engine.Update(0);
        Assert.True(engine.PushInput(Field, Player, """{ "unit": 1, "skill": 3, "target": 11 }"""));
        for (var time = 0; time < 6000; time += 50)
            engine.Update(time);
        var burning = told.Where(static l => l.Contains("Burns") && l.Contains("\"time\":2000")).ToArray();
        Assert.Equal(2, burning.Length);
        Assert.Equal(2, told.Count(static l => l.Contains("Burns") && l.Contains("\"time\":0")));
    }

    /// <summary>All of it comes from scripts, which may send anything.</summary>
    [Theory]
    [InlineData("")]
    [InlineData("[1]")]
    [InlineData("{ \"unit\": 1, \"skill\": 2 }")]
    [InlineData("{ \"unit\": 11, \"skill\": 3 }")]
    [InlineData("{ \"unit\": 99 }")]
    [InlineData("{ \"unit\": 1, \"skill\": 3, \"q\": -2147483648 }")]
    public void WhatCantBeDoneIsRefusedWithALine(string order)
    {
        // The fight has begun, with hero unit 1 and enemy unit 11. Skill 2 isn't among the hero's
        // skills, 11 belongs to the other side, and 99 is nobody.
        Begin(1);
        Assert.False(engine.PushInput(Field, Player, order));
        Assert.False(engine.PlaceHeroes(Field, Player, """{ "heroes": [ { "unit": 5, "hero": 1, "q": 0, "r": 0 } ] }"""));
        Assert.Equal(0, engine.CreateField(Field, "{}"));
        // One warning for each of the three refusals: the order, heroes placed after the
        // beginning, and a second field with a number in use.
        Assert.Equal(3, log.Count(static l => l.StartsWith("Warning", StringComparison.Ordinal)));
        // Fields ended this way vanish without a report, so result stays null even when the clock
        // goes on.
        engine.EndFieldsOf(Player);
        engine.Update(99999);
        Assert.Equal((0, true), (engine.FieldCount, result is null));
    }

    [Fact]
    public void HeroesWhoCantAllBePlacedCanBePlacedAgain()
    {
        const string first = """{ "unit": 1, "hero": 1, "q": 0, "r": 0 }""";
        // A refused creation must not keep the number, since the next line uses it again. A null
        // entry is an error, but a null list counts as no enemies.
        Assert.Equal(0, engine.CreateField(Field, """{ "enemies": [null] }"""));
        Assert.Equal(Field, engine.CreateField(Field, """{ "enemies": null }"""));
        // The first hero is valid and the second has an unknown rule. Placing unit 1 on the same
        // cell afterwards works only if the failed call left nothing of it behind.
        Assert.False(engine.PlaceHeroes(Field, Player, $$"""{ "heroes": [{{first}}, { "unit": 2, "hero": 99 }] }"""));
        Assert.True(engine.PlaceHeroes(Field, Player, $$"""{ "heroes": [{{first}}] }"""));
    }

    [Fact]
    public void RulesThatContradictThemselvesAreRefused()
    {
        File.WriteAllText(folder + "/heroes.json", """[ { "id": 1, "attack": 9 } ]""");
        Assert.False(engine.Init(folder));
        Assert.False(engine.Init(folder + "/nowhere"));
        // The constructor had loaded good rules, yet after a failed Init no field can be created.
        Assert.Equal(0, engine.CreateField(Field, "{}"));
        // The first line of the log, so this also needs the constructor's successful Init to have
        // written none.
        Assert.Contains("skill 9", log[0]);
        File.WriteAllText(folder + "/heroes.json", """
            [ { "id": 1,
                "helth": 90 } ]
            """);
        Assert.False(engine.Init(folder));
        Assert.Contains("heroes.json(2): HeroRule has no field \"helth\"", log[^1]);
    }

    /// <summary>
    /// Heroes get units from 1 and enemies from 11, so the numbers stay apart up to a count of ten.
    /// With 3, heroes stand at q 0 to 2 in row 0 and enemies at q -4 to -2 in row 8.
    /// </summary>
    private void Begin(int count)
    {
        var enemies = string.Join(",", Enumerable.Range(0, count).Select(static i => $$"""{ "unit": {{11 + i}}, "hero": 2, "q": {{i - 4}}, "r": 8 }"""));
        Assert.Equal(Field, engine.CreateField(Field, $$"""{ "enemies": [{{enemies}}] }"""));
        var heroes = string.Join(",", Enumerable.Range(0, count).Select(static i => $$"""{ "unit": {{1 + i}}, "hero": 1, "q": {{i}}, "r": 0 }"""));
        Assert.True(engine.PlaceHeroes(Field, Player, $$"""{ "heroes": [{{heroes}}] }"""));
        Assert.True(engine.PushInput(Field, Player, """{ "begin": true }"""));
    }
}
