using Brimhold.Engine;
using Brimhold.Game.Gestures;
using Brimhold.Toolkit.Script;

namespace Brimhold.Game.ScriptApi;

/// <summary>
/// What the scripts call: the names, the order of arguments and the results here are their interface.
/// Catches nothing; a failure goes back to the calling script.
/// </summary>
public static partial class LuaHelper
{
    /// <summary>Chooses the map that all operations are about, and gives it the scripts' listeners.</summary>
    public static void SetLODSceneMode(bool lodMode)
    {
        if (ShownMap.Choose(lodMode))
            SwitchTouchListen();
    }

    public static bool GetLODSceneMode() => ShownMap.IsLod;

    /// <param name="eventid">A <see cref="LuaEventDefine"/>.</param>
    public static void RegisterFunc(int eventid, LuaFunction func) => LuaEventMgr.Instance.RegisterFunc(eventid, func);

    public static void UnRegisterFunc(int eventid) => LuaEventMgr.Instance.UnRegisterFunc(eventid);

    private static void SwitchTouchListen()
    {
        if (!InputDispatcher.HasInstance())
            return;
        var hex = InputDispatcher.Instance.SceneGesture;
        var lod = DistantMap;
        if (ShownMap.IsLod)
        {
            Move(ref hex.onDownAction, ref lod.onDownAction);
            Move(ref hex.onUpAction, ref lod.onUpAction);
            Move(ref hex.onDragAction, ref lod.onDragAction);
            Move(ref hex.onPinchAction, ref lod.onPinchAction);
        }
        else
        {
            Move(ref lod.onDownAction, ref hex.onDownAction);
            Move(ref lod.onUpAction, ref hex.onUpAction);
            Move(ref lod.onDragAction, ref hex.onDragAction);
            Move(ref lod.onPinchAction, ref hex.onPinchAction);
        }

        static void Move<T>(ref T? from, ref T? to) where T : System.Delegate
        {
            to = (T?)System.Delegate.Combine(to, from);
            from = null;
        }
    }
}
