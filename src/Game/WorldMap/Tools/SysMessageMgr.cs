using System.Collections.Generic;

namespace OpenScripts.GameApp.LODMap.Tools.SysMessage;

/// <returns>Not looked at.</returns>
public delegate bool MessageCallback(SysMessageTypes SMT, int Result, object? aData);

public enum SysMessageTypes
{
    SMT_NONE,

    /// <summary>An object has been loaded, or is known to be missing. The result is the task's id, the data the object.</summary>
    ResourceLoaned,
    ZoomChanged,
    ShowMessage,
    ShowMessageReturn,
    ShowConfirm,
    ShowSelectNodeUI,
    OnSelectNode,
    LocateMap,
    LocateMinMap,
    ClearCache,
    ShowCellEdit,
    CellEditClosed,
    SetCamera_AreaCamera,
    ShowPresets,
    UpdateIslandPos,
    UpdateIslandPosOver,
}

/// <summary>Carries notices between the parts of the world map: at once, or after all updates of the frame. Main thread only.</summary>
public class SysMessageMgr : Singleton<SysMessageMgr>
{
    private readonly SysMessagePool aSysMessagePool = new();
    private readonly Dictionary<SysMessageTypes, MessageCallback> CallbackDic = [];

    /// <summary>A callback that is registered already moves to the end.</summary>
    public void RegiesterMessage(SysMessageTypes SMT, MessageCallback callback)
    {
        UnRegiesterMessage(SMT, callback);
        CallbackDic[SMT] = CallbackDic.GetValueOrDefault(SMT) + callback;
    }

    public void UnRegiesterMessage(SysMessageTypes SMT, MessageCallback? callback)
    {
        if (!CallbackDic.TryGetValue(SMT, out var callbacks))
            return;
        if (callbacks - callback is { } others)
            CallbackDic[SMT] = others;
        else
            CallbackDic.Remove(SMT);
    }

    /// <summary>Calls everyone before it returns.</summary>
    public void SendMessage(SysMessageTypes SMT, int Result, object? aData)
    {
        if (CallbackDic.TryGetValue(SMT, out var callbacks))
            callbacks(SMT, Result, aData);
    }

    /// <summary>Leaves the message for the next <see cref="LateUpdate"/>.</summary>
    public void PostMessage(SysMessageTypes SMT, int Result, object? aData) => aSysMessagePool.PostMessage(SMT, Result, aData);

    /// <summary>Delivers what was posted, and what the callbacks post meanwhile. When one fails, the rest waits for the next call.</summary>
    public void LateUpdate()
    {
        while (aSysMessagePool.GetSysMessage(out var type, out var result, out var data))
            SendMessage(type, result, data);
    }
}
