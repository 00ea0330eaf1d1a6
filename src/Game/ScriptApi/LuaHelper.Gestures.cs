/*
 * Lets scripts subscribe to pointer gestures and unsubscribe again. For clicks, drags and pinches
 * of the scene, each call reads ShownMap.IsLod and then adds or removes the callback on either the
 * LOD camera bridge or the scene gesture manager. Interface pinches and role movement skip that
 * choice and have one fixed source each. No record of the callbacks is kept here, so a removal
 * must be given a delegate equal to the one that was added.
 */
using System;
using Brimhold.Engine;
using Brimhold.Game.Gestures;
using Brimhold.Game.WorldMap;
using Brimhold.Toolkit.Ui;

namespace Brimhold.Game.ScriptApi;

// Touches of the scene. Listeners go to the map that is shown, and move with it when another one is chosen.
public static partial class LuaHelper
{
    private static SceneGestureManager SceneGesture => InputDispatcher.Instance.SceneGesture;

    /// <summary>
    /// Looked up anew at each use. The bridge has to exist whenever ShownMap.IsLod is true, as the
    /// methods below subscribe to it without a null check.
    /// </summary>
    private static LODCameraBridge DistantMap => SceneMgr.GetInstance().LODCameraBridge!;

    /// <param name="callback">Phase (1 started, 2 updated, 3 ended) and pixels; for pinches that begin on the interface.</param>
    public static void AddListenUIPinch(Action<int, float> callback) => InputDispatcher.Instance.UIGesture.onPinchAction += callback;

    public static void RemoveListenUIPinch(Action<int, float> callback) => InputDispatcher.Instance.UIGesture.onPinchAction -= callback;

    public static void AddListenSceneClickDown(Action<InputClickData> callback)
    {
        if (ShownMap.IsLod)
            DistantMap.onDownAction += callback;
        else
            SceneGesture.onDownAction += callback;
    }

    public static void RemoveListenSceneClickDown(Action<InputClickData> callback)
    {
        // The branch follows the map shown now, not the one shown when the callback was added. The
        // pair matches only as long as listeners move along with the shown map.
        if (ShownMap.IsLod)
            DistantMap.onDownAction -= callback;
        else
            SceneGesture.onDownAction -= callback;
    }

    /// <summary>
    /// Hangs on onUpAction, while AddListenSceneClickDown hangs on onDownAction; a script that
    /// wants both ends of a press needs both.
    /// </summary>
    public static void AddListenSceneClick(Action<InputClickData> callback)
    {
        if (ShownMap.IsLod)
            DistantMap.onUpAction += callback;
        else
            SceneGesture.onUpAction += callback;
    }

    public static void RemoveListenSceneClick(Action<InputClickData> callback)
    {
        if (ShownMap.IsLod)
            DistantMap.onUpAction -= callback;
        else
            SceneGesture.onUpAction -= callback;
    }

    /// <param name="callback">Gets what <see cref="SceneGestureManager.onDragAction"/> tells.</param>
    public static void AddListenSceneDrag(Action<int, Vector2, Vector3> callback)
    {
        if (ShownMap.IsLod)
            DistantMap.onDragAction += callback;
        else
            SceneGesture.onDragAction += callback;
    }

    public static void RemoveListenSceneDrag(Action<int, Vector2, Vector3> callback)
    {
        if (ShownMap.IsLod)
            DistantMap.onDragAction -= callback;
        else
            SceneGesture.onDragAction -= callback;
    }

    /// <param name="callback">Gets what <see cref="SceneGestureManager.onPinchAction"/> tells.</param>
    public static void AddListenScenePinch(Action<int, float> callback)
    {
        if (ShownMap.IsLod)
            DistantMap.onPinchAction += callback;
        else
            SceneGesture.onPinchAction += callback;
    }

    public static void RemoveListenScenePinch(Action<int, float> callback)
    {
        if (ShownMap.IsLod)
            DistantMap.onPinchAction -= callback;
        else
            SceneGesture.onPinchAction -= callback;
    }

    /// <param name="callback">Gets the direction of the keys, turned as the camera looks.</param>
    public static void AddListenSceneRoleMove(Action<Vector3> callback) => SceneGesture.onMoveAction += callback;

    /// <summary>
    /// Takes no look at ShownMap.IsLod, just as the adding doesn't, so the two match whichever map
    /// is shown.
    /// </summary>
    public static void RemoveListenSceneRoleMove(Action<Vector3> callback) => SceneGesture.onMoveAction -= callback;
}
