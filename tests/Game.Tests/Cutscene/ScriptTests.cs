/*
 * Checks what passes between cutscenes and Lua scripts: events such as PlotTalkEvent call a Lua
 * function and hold the cutscene until it answers. The constructor defines functions that write
 * their calls into the global heard; call and open also keep their last argument, often a
 * callback, in answers. A test registers them with On, steps the cutscene by 0.25 seconds a frame
 * and runs answers[n] as the script's answer.
 */
using System;
using Brimhold.Engine;
using Brimhold.Game.Cutscene;
using Brimhold.Toolkit.Script;
using Xunit;

namespace Brimhold.Game.Tests.Cutscene;

public sealed class ScriptTests : IDisposable
{
    private readonly CutsceneStage stage = new();
    private readonly LuaHost lua = new();

    public ScriptTests() => lua.Run(
        """
        heard, answers = '', {}
        function call(what, ...)
            local arguments = { ... }
            heard = heard .. what .. ' ' .. tostring(arguments[1]) .. ','
            answers[#answers + 1] = arguments[#arguments]
            if what == 'AddMsgListener' then return 12 end
        end
        function open(view, skip) heard = heard .. 'open,' answers[#answers + 1] = skip end
        function close(view) heard = heard .. 'close,' end
        """, "scripts");

    public void Dispose()
    {
        // The event manager is a shared instance that outlives the test. Its listeners are
        // functions of this Lua state, so they go before the state is disposed.
        LuaEventMgr.Instance.RemoveAllListeners();
        stage.Dispose();
        lua.Dispose();
    }

    [Fact]
    public void ATalkHoldsTheCutsceneUntilTheScriptsAnswer()
    {
        On(LuaEventDefine.LUA_CallLuaInterface, "call");
        stage.Write("dusk", [new PlotTalkEvent { plotId = 7 }, At(0.5f, new UIGuideEvent { guideGroupId = 8 }), new ProbeClip("a", 0, 2)]);
        var playing = stage.Play("dusk");
        stage.Frame(3);
        // The talk begins in the first frame, and the time stays at 0.25 through the other two.
        Assert.Equal(("PlotTalk 7,", 0.25f), (Heard, playing.GetTime()));
        lua.Run("answers[1]()", "test");
        stage.Frame(3);
        Assert.Equal(("PlotTalk 7,UIGuide 8,", 0.5f), (Heard, playing.GetTime()));
        // The first talk says once more that it is over.
        lua.Run("answers[1]()", "test");
        stage.Frame(3);
        // The repeated answer belongs to a talk that is over, so it mustn't release the guide that
        // holds now. Only answers[2] does, and three frames then lead from 0.5 to 1.25.
        Assert.Equal(0.5f, playing.GetTime());
        lua.Run("answers[2]()", "test");
        stage.Frame(3);
        Assert.Equal(1.25f, playing.GetTime());
    }

    [Fact]
    public void TalksOfOneFrameComeOneAfterTheOther()
    {
        On(LuaEventDefine.LUA_CallLuaInterface, "call");
        // All these events are due in the first frame, which reaches 0.25. Talks and guides wait
        // while another one holds the cutscene, but GuideFinishEvent gets its listener at once.
        stage.Write("dusk", [new PlotTalkEvent { plotId = 1 }, new CutsceneSetCamera()], [new UIGuideEvent { guideGroupId = 2 }, new GuideFinishEvent()],
            [At(0.1f, new PlotTalkEvent { plotId = 3 }), At(0.2f, new PlotTalkEvent { plotId = 4 }), new ProbeClip("a", 0, 2)]);
        var playing = stage.Play("dusk");
        stage.Frame(3);
        const string First = "PlotTalk 1,AddMsgListener GuideTrigger_StepFinish,";
        Assert.Equal((First, 0.25f), (Heard, playing.GetTime()));
        lua.Run("answers[1]()", "test");
        stage.Frame(3);
        Assert.Equal((First + "UIGuide 2,", 0.5f), (Heard, playing.GetTime()));
        // A plain Resume ends a hold just as an answer does, and the next talk in line follows.
        playing.Resume();
        stage.Frame(3);
        Assert.Equal((First + "UIGuide 2,PlotTalk 3,", 0.75f), (Heard, playing.GetTime()));
        // The player skips the rest.
        playing.SetTime(2);
        // The jump doesn't wait for an answer to talk 3, and talk 4 is told within SetTime,
        // without a further frame.
        Assert.Equal(First + "UIGuide 2,PlotTalk 3,PlotTalk 4,", Heard);
    }

    /// <summary>
    /// In the first case nothing listens, in the second Lua's own error function raises an error.
    /// Nobody could answer then, so the cutscene runs on to 3 * 0.25 = 0.75.
    /// </summary>
    [Theory]
    [InlineData(null)]
    [InlineData("error")]
    public void WithoutAnAnswerToWaitForACutsceneGoesOn(string? function)
    {
        if (function is not null)
            On(LuaEventDefine.LUA_CallLuaInterface, function);
        stage.Write("dusk", [new PlotTalkEvent(), new UIGuideEvent(), new GuideFinishEvent(), new ProbeClip("a", 0, 2)]);
        var playing = stage.Play("dusk");
        stage.Frame(3);
        Assert.Equal(0.75f, playing.GetTime());
    }

    [Fact]
    public void ALateAnswerLeavesTheNextCutsceneAlone()
    {
        On(LuaEventDefine.LUA_CallLuaInterface, "call");
        stage.Write("dusk", [new PlotTalkEvent(), new ProbeClip("a", 0, 2)]);
        stage.Play("dusk");
        stage.Frame();
        stage.Manager.StopAllCutscenes();
        stage.Frame();
        var next = stage.Play("dusk");
        stage.Frame();
        // This answer comes from the stopped cutscene. The next one waits for its own talk, to
        // which answers[2] belongs, and stays at 0.25.
        lua.Run("answers[1]()", "test");
        stage.Frame(3);
        Assert.Equal(0.25f, next.GetTime());
    }

    [Fact]
    public void ACutsceneWaitsForOneStepOfAGuide()
    {
        On(LuaEventDefine.LUA_CallLuaInterface, "call");
        stage.Write("dusk", [new GuideFinishEvent { guideStepId = 5 }, new ProbeClip("a", 0, 2)]);
        var playing = stage.Play("dusk");
        stage.Frame(2);
        lua.Run("answers[1](4)", "test");
        stage.Frame(2);
        // Step 4 isn't the one waited for, so the cutscene stays held and the listener remains.
        Assert.Equal(0.25f, playing.GetTime());
        lua.Run("answers[1](5)", "test");
        stage.Frame(2);
        Assert.Equal(("AddMsgListener GuideTrigger_StepFinish,RemoveMsgListener GuideTrigger_StepFinish,", 0.75f), (Heard, playing.GetTime()));
        // The second call was RemoveMsgListener, whose last argument is the 12 that call returned
        // for AddMsgListener.
        Assert.Equal(12L, lua.Run("return answers[2]", "test")[0]);
    }

    [Fact]
    public void AnEventThatLeadsToTheEndHappensOnce()
    {
        stage.Write("dusk", [new PlotTalkEvent { plotId = 1 }, At(1, new PlotTalkEvent { plotId = 2 }), new ProbeClip("a", 0, 2)]);
        var playing = stage.Play("dusk");
        lua.Set("finish", (Action)(() => playing.SetTime(2)));
        // Here the script jumps to the end from within the event. The jump makes the talk at 1
        // happen, which calls finish again, and neither talk may be told a second time.
        On(LuaEventDefine.LUA_CallLuaInterface, "function(...) call(...) finish() end");
        stage.Frame(2);
        Assert.Equal("PlotTalk 1,PlotTalk 2,", Heard);
        Assert.Equal(["1 Start", "1 Pause", "1 Stop", "1 Destroy"], stage.Heard);
    }

    [Fact]
    public void ThePlayerSkipsWhatCanBeSkippedAlsoDuringATalk()
    {
        On(LuaEventDefine.LUA_CallLuaInterface, "call");
        On(LuaEventDefine.LUA_OpenView, "open");
        On(LuaEventDefine.LUA_CloseView, "close");
        var skip = new CutsceneSkipClip { baseProp = { duration = 1 } };
        stage.Write("dusk", [skip, At(0.5f, new PlotTalkEvent()), new ProbeClip("a", 0, 2)]);
        var playing = stage.Play("dusk");
        stage.Frame(3);
        // The view was opened before the talk, so answers[1] is its skip function. It leads to the
        // end of the skip clip at 1, where the time stays, as the talk has had no answer.
        lua.Run("answers[1]()", "test");
        stage.Frame(3);
        Assert.Equal(("open,PlotTalk 0,close,", 1f), (Heard, playing.GetTime()));
    }

    private string Heard => (string)lua.Run("return heard", "test")[0]!;

    /// <summary>
    /// Takes any Lua expression that yields a function, so a name will do as well as a whole
    /// function literal.
    /// </summary>
    private void On(LuaEventDefine id, string function) =>
        LuaEventMgr.Instance.RegisterFunc((int)id, (LuaFunction)lua.Run($"return {function}", "test")[0]!);

    private static ABaseEvent At(float time, ABaseEvent happens)
    {
        happens.baseProp.time = time;
        return happens;
    }
}
