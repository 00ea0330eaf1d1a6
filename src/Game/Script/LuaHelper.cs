using System;
using Brimhold.Engine;

namespace Brimhold.Game.Script;

/// <summary>
/// What the scripts call: the names, the order of arguments and the results here are their interface.
/// Catches nothing; a failure goes back to the calling script.
/// </summary>
public static partial class LuaHelper
{
    /// <param name="eventid">A <see cref="LuaEventDefine"/>.</param>
    public static void RegisterFunc(int eventid, LuaFunction func) => LuaEventMgr.Instance.RegisterFunc(eventid, func);

    public static void UnRegisterFunc(int eventid) => LuaEventMgr.Instance.UnRegisterFunc(eventid);
}
