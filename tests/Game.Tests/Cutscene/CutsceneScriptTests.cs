/*
 * Runs a cutscene of two parts through the started sample and its Lua scripts, and counts how
 * often the script's end callback comes. The changed content has to be released before the start,
 * accepted in the message box and loaded up to the login screen before Lua can play it.
 */
using Brimhold.Game.Tests.Startup;
using Brimhold.Toolkit.Script;
using Xunit;

namespace Brimhold.Game.Tests.Cutscene;

/// <summary>What the sample's scripts make of cutscenes that they play.</summary>
public sealed class CutsceneScriptTests
{
    [Fact]
    public void ACutsceneIsOverAfterItsLastPartAndItsLastTalk()
    {
        using var sample = new PackedSample();
        sample.Release("opening/TwoParts.cutscene.json", """
            { "parts": [
                { "groups": [{ "entries": [{ "type": "CutsceneExecuteAT", "time": 0.2, "nodeGuid": 1 }, { "type": "CutsceneStopCutsceneEvent", "time": 9 }] }] },
                { "groups": [{ "entries": [{ "type": "PlotTalkEvent", "time": 0.3, "plotId": 99 }] }] }],
              "agentTree": {
                "actions": [
                  { "guid": 1, "type": 201, "inPorts": [{ "varGuid": 1 }], "nextActions": [2] },
                  { "guid": 2, "type": 201, "inPorts": [{ "varGuid": 1 }] }],
                "varGuids": { "intVariables": [{ "guid": 1, "value": 2 }] } } }
            """);
        using var stage = new StartStage(sample);
        stage.WaitFor(() => StartStage.Find("MsgBox"), "the offer of the changed content");
        StartStage.Click("MsgBox/Box/OK");
        stage.WaitForLoginScreen();
        var lua = ScriptLuaModule.LuaModule!.Env!;
        // The key 99 matches the plotId in the second part. The counter is a global, so that later
        // runs can read it.
        lua.Run("""
            require "opening"
            local cutscenes = require "cutscenes"
            cutscenes.talks[99] = { { "who", "what" } }
            ends = 0
            cutscenes.play("TwoParts", function() ends = ends + 1 end)
            """, "test");

        stage.WaitFor(() => StartStage.Find("TalkPanel"), "the talk of the second part");
        // The talk stays open for 30 frames, and the end must not be reported meanwhile.
        stage.Frame(30);
        Assert.Equal(0L, lua.Run("return ends", "test")[0]);
        // The talk has one line, so one touch finishes it.
        stage.Touch(StartStage.Find("TalkPanel")!.Transform.Find("Touch")!);
        stage.Frame(3);
        Assert.Equal(1L, lua.Run("return ends", "test")[0]);
    }
}
