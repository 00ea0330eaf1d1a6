using System;
using System.Globalization;
using Brimhold.Toolkit.Script;

namespace Brimhold.Game.Cutscene;

/// <summary>Somebody talks: the cutscene stands still until the scripts say that the talk is over.</summary>
public class PlotTalkEvent : ABaseEvent
{
    public const ushort TypeId = 1001;

    public int plotId;

    public override ushort GetIdType() => TypeId;

    public override ACutsceneDriver CreateDriver() => new PlotTalkEventDriver();
}

/// <summary>The player is shown how something is done, while the cutscene stands still.</summary>
public class UIGuideEvent : ABaseEvent
{
    public const ushort TypeId = 1002;

    public int guideGroupId;

    public override ushort GetIdType() => TypeId;

    public override ACutsceneDriver CreateDriver() => new UIGuideEventDriver();
}

/// <summary>The cutscene stands still until the player has done a step of a guide.</summary>
public class GuideFinishEvent : ABaseEvent
{
    public const ushort TypeId = 1003;

    public int guideStepId;

    public override ushort GetIdType() => TypeId;

    public override ACutsceneDriver CreateDriver() => new GuideFinishEventDriver();
}

/// <summary>The cutscene stands still until somebody resumes it.</summary>
public class GuideIndexFinishEvent : ABaseEvent
{
    public const ushort TypeId = 1004;

    /// <summary>For the authors.</summary>
    public int guideIndex;

    public override ushort GetIdType() => TypeId;

    public override ACutsceneDriver CreateDriver() => new GuideIndexFinishEventDriver();
}

/// <summary>Opens something that the player answers. Another one of the same cutscene waits meanwhile.</summary>
public abstract class ATalkEventDriver : ACutsceneDriver
{
    /// <summary>Without an answer to wait for, since the scripts know nothing of it or have failed, it goes on at once.</summary>
    private protected void Wait(string what, int id)
    {
        var waiting = new WaitingCutscene(GetCutscene());
        GetCutscene()?.GetPlayable()?.PauseForTalk();
        if (LuaEventMgr.Instance.InvokeFunc((int)LuaEventDefine.LUA_CallLuaInterface, what, id, (Action)waiting.Resume) is null)
            waiting.Resume();
    }
}

public class PlotTalkEventDriver : ATalkEventDriver
{
    public override bool OnEventTrigger(CutsceneTrack track, IBaseEvent happens)
    {
        Wait("PlotTalk", happens.Cast<PlotTalkEvent>()!.plotId);
        return true;
    }
}

public class UIGuideEventDriver : ATalkEventDriver
{
    public override bool OnEventTrigger(CutsceneTrack track, IBaseEvent happens)
    {
        Wait("UIGuide", happens.Cast<UIGuideEvent>()!.guideGroupId);
        return true;
    }
}

public class GuideFinishEventDriver : ACutsceneDriver
{
    private const string StepFinished = "GuideTrigger_StepFinish";

    public override bool OnEventTrigger(CutsceneTrack track, IBaseEvent happens)
    {
        var awaited = happens.Cast<GuideFinishEvent>()!.guideStepId;
        var waiting = new WaitingCutscene(GetCutscene());
        var handle = 0;
        Pause();
        var results = LuaEventMgr.Instance.InvokeFunc((int)LuaEventDefine.LUA_CallLuaInterface, "AddMsgListener", StepFinished, (Action<int>)OnStep);
        if (results is [{ } answer, ..] && int.TryParse(Convert.ToString(answer, CultureInfo.InvariantCulture), out handle))
            return true;
        waiting.Resume();
        return false;

        void OnStep(int step)
        {
            if (step != awaited)
                return;
            LuaEventMgr.Instance.InvokeFunc((int)LuaEventDefine.LUA_CallLuaInterface, "RemoveMsgListener", StepFinished, handle);
            waiting.Resume();
        }
    }
}

public class GuideIndexFinishEventDriver : ACutsceneDriver
{
    public override bool OnEventTrigger(CutsceneTrack track, IBaseEvent happens)
    {
        Pause();
        return true;
    }
}
