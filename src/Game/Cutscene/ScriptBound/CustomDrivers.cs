/*
 * Passes custom clips and events to one Lua function as a flat argument array. A clip sends
 * whole-number inputs and its answer is ignored. An event sends typed inputs, and its first result
 * may be the number of an object in CutsceneRoleManager, which Bind then ties to the track. Both
 * drivers return true for clips or events of another kind too.
 */
using System;
using Brimhold.Engine;
using Brimhold.Game.Cutscene.Roles;
using Brimhold.Toolkit.Script;
using Framework.AT.Runtime;

namespace Brimhold.Game.Cutscene;

/// <summary>Hands custom clips to the scripts when they begin.</summary>
public class CutsceneCustomClipDriver : ACutsceneDriver
{
    private const int MostInputs = 5;

    public override bool OnClipEnter(CutsceneTrack track, in FrameData frame)
    {
        if (frame.clip is not CutsceneCustomClip clip)
            return true;
        var count = clip.GetArgvCount();
        // A clip with six inputs is logged and never reaches the scripts, yet it still counts as
        // handled.
        if (count > MostInputs)
        {
            EngineLog.Error("CutsceneCustomClipDriver.OnClipEnter: 输入参数数量超过5个，暂不支持");
            return true;
        }
        // Three fixed values come first, the last being the length of all repeats together. With
        // two inputs the array has five places, and the inputs lie at 3 and 4.
        var arguments = new object?[3 + count];
        (arguments[0], arguments[1], arguments[2]) = (clip.customType, GetCutsceneID(), clip.GetDuration() * clip.GetRepeatCount());
        for (var i = 0; i < count; i++)
            arguments[3 + i] = clip.GetInInt(i, 0);
        LuaEventMgr.Instance.InvokeFunc((int)LuaEventDefine.LUA_CallLuaCustomTypeInterface, arguments);
        return true;
    }
}

/// <summary>Hands custom events to the scripts, which may answer with the actor of the event's group.</summary>
public class CutsceneCustomEventDriver : ACutsceneDriver
{
    public override bool OnEventTrigger(CutsceneTrack track, IBaseEvent happens)
    {
        if (happens is not CutsceneCustomEvent custom)
            return true;
        try
        {
            var results = LuaEventMgr.Instance.InvokeFunc((int)LuaEventDefine.LUA_CallLuaCustomTypeInterface, Arguments(custom));
            // The answer matters only if the event's first output is an object id. Anything but a
            // long becomes 0, which the role manager never gives out, so Bind finds no actor and
            // logs an error.
            if (results is [var answer, ..] && custom.GetOutVarType(0) == EVariableType.eObjId)
                Bind(track, custom, answer is long id ? (int)id : 0);
        }
        catch (Exception e)
        {
            // A script that throws costs a warning only, and the event still counts as handled.
            EngineLog.Warn(e.Message);
        }
        return true;
    }

    private object?[] Arguments(CutsceneCustomEvent custom)
    {
        var count = custom.GetInArgvCount();
        // Two places in front, one behind: with two inputs they lie at 2 and 3, and the flag at 4.
        var arguments = new object?[count + 3];
        (arguments[0], arguments[1]) = (custom.customType, GetCutsceneID());
        for (var i = 0; i < count; i++)
        {
            // An unknown type sends null instead of being left out, so later inputs keep their
            // places.
            arguments[i + 2] = custom.GetVarType(i) switch
            {
                EVariableType.eInt => custom.GetInInt(i, 0),
                EVariableType.eFloat => custom.GetInFloat(i, 0),
                EVariableType.eString => custom.GetInString(i, null),
                EVariableType.eBool => custom.GetInBool(i, false),
                EVariableType.eVec2 => custom.GetInVec2(i),
                EVariableType.eVec3 => custom.GetInVec3(i),
                EVariableType.eVec4 => custom.GetInVec4(i),
                EVariableType.eObjId => custom.GetInObjId(i),
                _ => (object?)null,
            };
        }
        // Whether it is being edited.
        arguments[^1] = false;
        return arguments;
    }

    private static void Bind(CutsceneTrack track, CutsceneCustomEvent custom, int registryId)
    {
        var objId = new ObjId(registryId, 0);
        // Written before the lookup, so the output holds the number even when no actor has it.
        custom.SetOutArgv(track, 0, objId);
        if (CutsceneRoleManager.Instance.GetObject(registryId) is { } actor)
            track.BindTrackData(objId, actor, false);
        else
            EngineLog.Error($"CutsceneCustomEventDriver: 未找到角色 ObjId={registryId}");
    }
}
