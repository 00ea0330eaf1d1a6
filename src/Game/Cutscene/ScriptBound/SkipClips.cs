/*
 * Lets the player cut a stretch of the cutscene short, from a skip panel or a video. On entering a
 * clip, its driver hands the scripts a callback that sets the cutscene's time to the clip's end;
 * on leaving, it closes the view by its name. The callback goes through WaitingCutscene, so a late
 * or second answer does nothing.
 */
using System;
using Brimhold.Toolkit.Script;

namespace Brimhold.Game.Cutscene;

/// <summary>While it lasts the player can skip to its end.</summary>
public class CutsceneSkipClip : ABaseClip
{
    public const ushort TypeId = 1003;

    public override ushort GetIdType() => TypeId;

    public override ACutsceneDriver CreateDriver() => new CutsceneSkipClipDriver();
}

/// <summary>Shows a video over everything. When the player skips it the cutscene goes to the clip's end.</summary>
public class CutsceneVideoClip : ABaseClip
{
    public const ushort TypeId = 1007;

    public string? videoName;
    /// <summary>Whether it lies beside the program, outside the bundles.</summary>
    public bool bStreamAsset = true;

    public override ushort GetIdType() => TypeId;

    public override ACutsceneDriver CreateDriver() => new CutsceneVideoClipDriver();
}

public class CutsceneSkipClipDriver : ACutsceneDriver
{
    private const string Panel = "CusSceneSkipPanel";

    public override bool OnClipEnter(CutsceneTrack track, in FrameData frame)
    {
        var waiting = new WaitingCutscene(GetCutscene());
        // Worked out before the callback is made, since a lambda can't capture the in parameter. A
        // clip that begins at 4 and lasts 3 seconds skips to 7.
        var end = frame.clip!.GetTime() + frame.clip.GetDuration();
        LuaEventMgr.Instance.CallFunc<string, Action>((int)LuaEventDefine.LUA_OpenView, Panel, () => waiting.SetTime(end));
        return true;
    }

    public override bool OnClipLeave(CutsceneTrack track, in FrameData frame)
    {
        LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_CloseView, Panel);
        return true;
    }
}

public class CutsceneVideoClipDriver : ACutsceneDriver
{
    public override bool OnClipEnter(CutsceneTrack track, in FrameData frame)
    {
        var waiting = new WaitingCutscene(GetCutscene());
        var clip = frame.clip.Cast<CutsceneVideoClip>()!;
        var end = clip.GetTime() + clip.GetDuration();
        LuaEventMgr.Instance.CallFunc<string, string?, bool, Action<bool>>((int)LuaEventDefine.LUA_CallLuaInterface, "PlayVideoClip", clip.videoName, clip.bStreamAsset, isSkipped =>
        {
            // After false the time is left alone and the cutscene runs on. That doesn't use up the
            // one answer either.
            if (isSkipped)
                waiting.SetTime(end);
        });
        return true;
    }

    public override bool OnClipLeave(CutsceneTrack track, in FrameData frame)
    {
        LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_CloseView, "FullVideoPanel");
        return true;
    }
}
