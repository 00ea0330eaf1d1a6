using System;
using Brimhold.Engine;
using Brimhold.Game.Gestures;
using Brimhold.Toolkit.Crowds;
using Brimhold.Toolkit.Ui;

namespace Brimhold.Game.WorldMap;

/// <summary>
/// Tells scripts the touches of the world map in the form in which they hear those of any other scene. Phases are 1 started, 2 updated
/// and 3 ended; points of the screen are pixels. The listeners stay when the map changes.
/// </summary>
public class LODCameraBridge
{
    private const float PickDistance = 11000;

    public Action<InputClickData>? onDownAction;
    public Action<InputClickData>? onUpAction;

    /// <summary>Phase, the way over the ground since the drag's start, and the ground under the finger.</summary>
    public Action<int, Vector2, Vector3>? onDragAction;

    /// <summary>Phase, and the distance of the two fingers in pixels; or what the wheel reports.</summary>
    public Action<int, float>? onPinchAction;

    private LODMapMgr? _mapMgr;
    private Vector3 _dragStartPos;

    /// <summary>Listens to the map that is shown now, and to no other.</summary>
    public void InitCamera()
    {
        Close();
        if (SceneMgr.GetInstance().GetLODMapMgr() is not { } map)
            return;
        _mapMgr = map;
        map.OnMapClick += OnMapClick;
        map.OnMapClickDown += OnMapClickDown;
        map.OnMapDragStart += OnMapDragStart;
        map.OnMapDragUpdate += OnMapDragUpdate;
        map.OnMapDragEnd += OnMapDragEnd;
        map.OnMapPinchStart += OnMapPinchStart;
        map.OnMapPinchUpdate += OnMapPinchUpdate;
        map.OnMapPinchEnd += OnMapPinchEnd;
        map.OnMapScroll += OnMapScroll;
    }

    public void Close()
    {
        if (_mapMgr is not { } map)
            return;
        _mapMgr = null;
        map.OnMapClick -= OnMapClick;
        map.OnMapClickDown -= OnMapClickDown;
        map.OnMapDragStart -= OnMapDragStart;
        map.OnMapDragUpdate -= OnMapDragUpdate;
        map.OnMapDragEnd -= OnMapDragEnd;
        map.OnMapPinchStart -= OnMapPinchStart;
        map.OnMapPinchUpdate -= OnMapPinchUpdate;
        map.OnMapPinchEnd -= OnMapPinchEnd;
        map.OnMapScroll -= OnMapScroll;
    }

    public void OnMapClickDown(Vector3 screenPos) => onDownAction?.Invoke(Pick(screenPos));

    public void OnMapClick(Vector3 screenPos) => onUpAction?.Invoke(Pick(screenPos));

    /// <summary>Clicks as a finger would.</summary>
    public InputClickData MapClickDownByGuide(Vector3 screenPos)
    {
        var picked = Pick(screenPos);
        onDownAction?.Invoke(picked);
        onUpAction?.Invoke(picked);
        return picked;
    }

    public void OnMapDragStart(Vector3 screenPos)
    {
        _dragStartPos = Ground(screenPos);
        onDragAction?.Invoke(1, Vector2.Zero, _dragStartPos);
    }

    public void OnMapDragUpdate(Vector3 start, Vector3 current, Vector3 correction)
    {
        if (onDragAction is not { } listeners)
            return;
        var ground = Ground(current);
        listeners(2, Way(Ground(start), ground), ground);
    }

    public void OnMapDragEnd(Vector3 stop, Vector3 finalMomentum)
    {
        var ground = Ground(stop);
        onDragAction?.Invoke(3, Way(_dragStartPos, ground), ground);
    }

    public void OnMapPinchStart(Vector3 center, float distance) => onPinchAction?.Invoke(1, distance);

    public void OnMapPinchUpdate(Vector3 center, float distance, float startDistance) => onPinchAction?.Invoke(2, distance);

    public void OnMapPinchEnd() => onPinchAction?.Invoke(3, 0);

    public void OnMapScroll(int type, float delta) => onPinchAction?.Invoke(type, delta);

    /// <summary>Drops all listeners, whose scripts have ended.</summary>
    internal void Forget()
    {
        onDownAction = onUpAction = null;
        onDragAction = null;
        onPinchAction = null;
    }

    private static Vector2 Way(Vector3 from, Vector3 to) => new(to.x - from.x, to.z - from.z);

    private InputClickData Pick(Vector3 screenPos) =>
        InputDispatcher.Instance.SceneGesture.TryGet3DWorldPos(screenPos, out var picked, PickDistance)
            ? picked
            : new InputClickData { pos = Ground(screenPos), objType = (byte)ObjectType.Map };

    private Vector3 Ground(Vector3 screenPos) =>
        (_mapMgr ?? throw new InvalidOperationException("No world map is shown")).ScreenPointToMapPoint(screenPos.x, screenPos.y);
}
