using Brimhold.Engine;
using Brimhold.Game.Ui;
using Brimhold.Game.WorldMap;
using OpenScripts.GameApp.LODMap.Bridge;

namespace Brimhold.Game.Script;

/// <summary>
/// What the scripts call: the names, the order of arguments and the results here are their interface.
/// Catches nothing; a failure goes back to the calling script.
/// </summary>
public static partial class LuaHelper
{
    /// <summary>Whether the map that is seen from afar is the current one, or the one of hexagonal tiles.</summary>
    private static bool _lodMode;
    private static bool _lodModeInit;
    private static LODMapBridge? _lodMapBridge;
    private static IWorldMapManager? _WorldMapManager;

    /// <summary>Chooses the map that all operations are about, and gives it the scripts' listeners.</summary>
    public static void SetLODSceneMode(bool lodMode)
    {
        if (lodMode == _lodMode && _lodModeInit)
            return;
        _lodModeInit = true;
        _lodMode = lodMode;
        _lodMapBridge = lodMode ? new LODMapBridge() : null;
        _WorldMapManager = _lodMapBridge ?? (IWorldMapManager)WorldMapManager.Instance;
        SwitchTouchListen();
    }

    public static bool GetLODSceneMode() => _lodMode;

    /// <param name="eventid">A <see cref="LuaEventDefine"/>.</param>
    public static void RegisterFunc(int eventid, LuaFunction func) => LuaEventMgr.Instance.RegisterFunc(eventid, func);

    public static void UnRegisterFunc(int eventid) => LuaEventMgr.Instance.UnRegisterFunc(eventid);

    private static void SwitchTouchListen()
    {
        if (!InputDispatcher.HasInstance())
            return;
        var hex = InputDispatcher.Instance.SceneGesture;
        var lod = SceneMgr.GetInstance().LODCameraBridge;
        if (_lodMode)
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

    /// <summary>The next game begins without a map, as the first one did.</summary>
    private static void ForgetMaps()
    {
        _lodMode = _lodModeInit = false;
        _lodMapBridge = null;
        _WorldMapManager = null;
    }
}
