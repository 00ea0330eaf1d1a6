using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Crowds;
using Brimhold.Toolkit.Hud;
using Brimhold.Toolkit.Render;
using Brimhold.Toolkit.Ui;

namespace Brimhold.Game.Gestures;

/// <summary>
/// Turns fingers into clicks, drags and pinches of the scene, and tells what lies under a point of the screen:
/// troops first, then other objects, then the ground. Phases are 1 started, 2 updated and 3 ended.
/// </summary>
public class SceneGestureManager : Behaviour
{
    private const float PickDistance = 1000;
    private const float PinchScale = 0.03f;

    /// <summary>How many pixels a finger may move and still click.</summary>
    private const float LongestClick = 10;

    /// <summary>A finger came down on something.</summary>
    public Action<InputClickData>? onDownAction;

    /// <summary>A click: a finger went up over something, and nothing had been dragged.</summary>
    public Action<InputClickData>? onUpAction;

    /// <summary>
    /// Phase, way, and the point of the ground. While a drag lasts the way leads from its start over the ground (x, z);
    /// at its end it is the whole way in pixels.
    /// </summary>
    public Action<int, Vector2, Vector3>? onDragAction;

    /// <summary>Phase, and how far the fingers have moved apart.</summary>
    public Action<int, float>? onPinchAction;

    /// <summary>The direction of the keys, turned as the camera looks.</summary>
    public Action<Vector3>? onMoveAction;

    private readonly Plane aPlane = new(Vector3.Up, 0);
    private readonly List<SceneObject> candidates = [];

    /// <summary>The fingers that came down on the scene and are still there, the turning wheel included, and where they did.</summary>
    private readonly Dictionary<long, Vector2> fingers = [];

    private Vector2 _dragDelta;
    private bool _bDown;
    private bool _bDisableUp;
    private bool _bDrag;
    private bool _pinching;

    /// <summary>A pinch that began where nothing lies. Others may zoom by it, so it can bring something under a finger that rests.</summary>
    private bool pinchesNothing;

    private int _playerLayerMask;
    private int _sceneLayerMask;
    private InputClickData _clickData;
    private Camera? _mainCamera;
    private Quaternion _mainQuaternion = Quaternion.Identity;
    private Vector3 LastPos;
    private Camera? SceneCamera;

    internal bool IsDragging => _bDrag;

    internal bool IsPinching => _pinching || pinchesNothing;

    protected override void Awake()
    {
        _playerLayerMask = 1 << Layers.Player;
        _sceneLayerMask = 1 << Layers.Default | 1 << Layers.Building;
        SynSceneCameraProperty();
    }

    // Fingers that leave while no gestures are heard are never told.
    protected override void OnDisable() => fingers.Clear();

    /// <returns>Whether there is anything at the point.</returns>
    public bool TryGet3DWorldPos(Vector3 pos, out InputClickData data, float maxDistance)
    {
        _bDown = _get3DWorldPos(new Vector2(pos.x, pos.y), maxDistance);
        data = _clickData;
        return _bDown;
    }

    public InputClickData Get3DWorldPosInfo(Vector2 screenPosition, float maxDistance)
    {
        _get3DWorldPos(screenPosition, maxDistance);
        return _clickData;
    }

    /// <summary>The ground at the point, whatever stands on it.</summary>
    public InputClickData GetMapWorldPosInfo(Vector2 screenPosition)
    {
        RefreshCamera();
        _clickData = new InputClickData { objType = (byte)ObjectType.Map };
        if (_mainCamera && GroundPoint(_mainCamera, screenPosition, out var point))
            _clickData.pos = point;
        return _clickData;
    }

    /// <summary>Clicks as a finger would.</summary>
    public InputClickData ClickMapByScreenPos(Vector2 screenPosition, float maxDistance)
    {
        _bDown = _get3DWorldPos(screenPosition, maxDistance);
        // Handlers may pick, too, and would change the record.
        var data = _clickData;
        if (_bDown)
        {
            onDownAction?.Invoke(data);
            onUpAction?.Invoke(data);
        }
        return data;
    }

    /// <summary>The point of the ground, as the scene camera sees it.</summary>
    public bool ScreenToWorldPoint(Vector2 screenPosition, out Vector3 point)
    {
        point = default;
        return SceneCamera && GroundPoint(SceneCamera, screenPosition, out point);
    }

    /// <summary>Picks in the 3D scene of the interface instead of the world, or in the world again.</summary>
    public void SetSceneGestureMainCamera(E_Camera_Def eCameraDef)
    {
        var isUi = eCameraDef == E_Camera_Def.UI3DCamera;
        _playerLayerMask = 1 << Layers.Player | (isUi ? 1 << Layers.UI3D : 0);
        _mainCamera = CameraMgr.Instance.GetCameraByType(isUi ? E_Camera_Def.UI3DCamera : E_Camera_Def.SceneCamera);
    }

    /// <summary>Takes over where the scene camera looks now, for the keys.</summary>
    public void SynSceneCameraProperty()
    {
        if (!SceneCamera)
            SceneCamera = CameraMgr.Instance.GetCameraByType(E_Camera_Def.SceneCamera);
        if (SceneCamera)
            _mainQuaternion = Quaternion.Euler(0, SceneCamera.Transform.EulerAngles.y, 0);
    }

    public void RunKeyInputStep(Vector3 direction) => onMoveAction?.Invoke(_mainQuaternion * direction);

    public void Clear()
    {
        onDownAction = onUpAction = null;
        onDragAction = null;
        onPinchAction = null;
        onMoveAction = null;
    }

    public void OnFingerDown(FingerEvent e)
    {
        // After a drag nobody clicks before all fingers have gone.
        fingers.Remove(e.FingerId);
        if (fingers.Count == 0)
            _bDisableUp = false;
        fingers.Add(e.FingerId, e.Position);
        _bDown = _get3DWorldPos(e.Position, PickDistance);
        if (_bDown)
            onDownAction?.Invoke(_clickData);
    }

    public void OnFingerUp(FingerEvent e)
    {
        // One that holds a button may leave after another one has touched the scene.
        if (!fingers.Remove(e.FingerId, out var start) || _bDisableUp || IsPinching)
            return;
        // Two fingers that move side by side neither drag nor pinch.
        if (Vector2.Distance(start, e.Position) > LongestClick)
            return;
        // A sign over a unit is nearer to the player than anything that stands behind it.
        if (HUDTitleRender.Instance.CheckAndRunHudClick(e.Position) || !_get3DWorldPos(e.Position, PickDistance))
            return;
        onUpAction?.Invoke(_clickData);
    }

    /// <summary>A finger has gone whose release is not for the scene.</summary>
    internal void OnFingerUpElsewhere(FingerEvent e) => fingers.Remove(e.FingerId);

    public void OnFingerDrag(DragGesture g)
    {
        if (_pinching)
            return;
        switch (g.Phase)
        {
            case GesturePhase.Started when _bDown:
                _bDisableUp = _bDrag = true;
                DragPoint(g.StartPosition, out LastPos);
                _dragDelta = default;
                onDragAction?.Invoke(1, _dragDelta, LastPos);
                break;
            case GesturePhase.Started:
                // Others may move the land by it, so something else may lie there when its finger is back.
                _bDisableUp = true;
                break;
            case GesturePhase.Updated when _bDrag && g.Move != Vector2.Zero && DragPoint(g.Position, out var point):
                _dragDelta = new Vector2(point.x - LastPos.x, point.z - LastPos.z);
                onDragAction?.Invoke(2, _dragDelta, point);
                break;
            case GesturePhase.Ended when _bDrag:
                _bDrag = false;
                DragPoint(g.Position, out var last);
                onDragAction?.Invoke(3, g.TotalMove, last);
                break;
        }
    }

    public void OnFingerPinch(PinchGesture g)
    {
        switch (g.Phase)
        {
            case GesturePhase.Started when _bDown:
                _pinching = true;
                onPinchAction?.Invoke(1, g.Delta);
                break;
            case GesturePhase.Started:
                pinchesNothing = true;
                break;
            case GesturePhase.Updated when _pinching:
                onPinchAction?.Invoke(2, g.Delta * PinchScale);
                break;
            case GesturePhase.Ended:
                _pinching = pinchesNothing = false;
                onPinchAction?.Invoke(3, g.Delta);
                break;
        }
    }

    private void RefreshCamera()
    {
        if (!_mainCamera || !_mainCamera.enabled)
            _mainCamera = CameraMgr.Instance.GetEnableMainCamera();
    }

    private bool _get3DWorldPos(Vector2 screenPosition, float maxDistance)
    {
        RefreshCamera();
        _clickData.Reset();
        if (!_mainCamera)
            return false;
        var ray = _mainCamera.ScreenPointToRay(new Vector3(screenPosition.x, screenPosition.y, 0));
        if (PhysicsWorld.Raycast(ray, out var hit, maxDistance, _playerLayerMask))
        {
            _clickData.pos = hit.Point;
            if (hit.Collider.GetComponent<ITroopTarget>() is { } target)
            {
                (_clickData.objId, _clickData.objType) = target.Troop;
                return true;
            }
        }
        if (!PhysicsWorld.Raycast(ray, out hit, maxDistance, _sceneLayerMask))
            return false;
        if (FindObject(hit.Collider) is { } found)
        {
            _clickData = new InputClickData { objId = found.m_id, pos = hit.Point, objType = found.m_type };
            return true;
        }
        _clickData.objType = (byte)ObjectType.Map;
        if (aPlane.Raycast(ray, out var distance))
            _clickData.pos = ray.GetPoint(distance);
        return true;
    }

    /// <summary>The fighter that was hit, else the nearest object upwards that has a number.</summary>
    private SceneObject? FindObject(Collider collider)
    {
        if (collider.GetComponent<IClickTarget>() is { } target && target.CheckClick())
            return (SceneObject)target;
        SceneObject? found = null;
        for (var at = collider.Transform; at && found is null; at = at.Parent)
        {
            at.GameObject.GetComponents(candidates);
            found = candidates.Find(static c => c.m_id != 0);
        }
        candidates.Clear();
        return found;
    }

    /// <summary>Unlike a pick, a drag doesn't look for another camera when its own one has gone.</summary>
    private bool DragPoint(Vector2 screenPosition, out Vector3 point)
    {
        point = default;
        return _mainCamera && _mainCamera.enabled && GroundPoint(_mainCamera, screenPosition, out point);
    }

    private bool GroundPoint(Camera camera, Vector2 screenPosition, out Vector3 point)
    {
        var ray = camera.ScreenPointToRay(new Vector3(screenPosition.x, screenPosition.y, 0));
        var found = aPlane.Raycast(ray, out var distance);
        point = found ? ray.GetPoint(distance) : default;
        return found;
    }
}
