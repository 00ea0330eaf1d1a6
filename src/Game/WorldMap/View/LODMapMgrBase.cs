using System;
using Brimhold.Engine;
using Quarn.Modular.Job;

namespace Brimhold.Game.WorldMap;

/// <summary>
/// The world map's camera and fingers. It gives the camera its touch controls, tells scripts what they report, and asks for the map
/// to be brought up to date when the camera has moved. Points of the screen are pixels from the lower left.
/// </summary>
public class LODMapMgrBase : IJobUpdate
{
    /// <summary>The cell under a click.</summary>
    public Action<int, int>? OnCellClick;
    public Action<Vector3>? OnCameraMove;
    public Action<float>? OnMapZoomChanged;
    public Action<Vector3>? OnMapClick;
    public Action<Vector3>? OnMapClickDown;
    public Action<Vector3>? OnMapDragStart;

    /// <summary>Where the drag began, where it is, and how far the finger had gone when it was recognised.</summary>
    public Action<Vector3, Vector3, Vector3>? OnMapDragUpdate;

    /// <summary>Where the drag has ended, and how fast.</summary>
    public Action<Vector3, Vector3>? OnMapDragEnd;

    /// <summary>The middle between two fingers, and their distance.</summary>
    public Action<Vector3, float>? OnMapPinchStart;

    /// <summary>The same, then the distance at the start.</summary>
    public Action<Vector3, float, float>? OnMapPinchUpdate;
    public Action? OnMapPinchEnd;

    /// <summary>The wheel's <see cref="GesturePhase"/> and notches.</summary>
    public Action<int, float>? OnMapScroll;
    public Action<Transform>? OnTransformSelected;

    protected readonly Camera _camera;
    protected readonly TouchInput _touchInput;
    protected readonly TouchCamera _touchCamera;
    protected readonly TouchPicking _picking;

    /// <summary>All levels stand below it.</summary>
    protected readonly GameObject _rootObj;

    /// <summary>The level of detail is to be chosen anew.</summary>
    protected bool _zoomChanged;

    /// <summary>The camera's distance from the ground, as last taken over.</summary>
    protected float _zoom;
    protected float _refreshDistance = 10;

    private Vector3 _cameraPos;
    private bool isFollowing;

    public LODMapMgrBase(Camera camera)
    {
        _camera = camera;
        camera.Transform.LocalRotation = Quaternion.Euler(45, 0, 0);
        camera.Transform.Position = new Vector3(0, 600, 0);
        _touchInput = camera.GameObject.AddComponent<TouchInput>();
        _touchCamera = camera.GameObject.AddComponent<TouchCamera>();
        _picking = camera.GameObject.AddComponent<TouchPicking>();
        SetRefreshMapEnable(true);
        _touchCamera.WheelTurned.Add(turn => OnMapScroll?.Invoke((int)turn.Phase, turn.Notches));
        _touchInput.FingerCame.Add(position => OnMapClickDown?.Invoke(Point(position)));
        _touchInput.Clicked.Add(OnInputClick);
        _touchInput.DragStarted.Add(drag => OnMapDragStart?.Invoke(Point(drag.Position)));
        _touchInput.Dragged.Add(drag => OnMapDragUpdate?.Invoke(Point(drag.Start), Point(drag.Current), Point(drag.Correction)));
        _touchInput.DragEnded.Add(OnDragStop);
        _touchInput.PinchStarted.Add(pinch => OnMapPinchStart?.Invoke(Point(pinch.Centre), pinch.Distance));
        _touchInput.Pinched.Add(pinch => OnMapPinchUpdate?.Invoke(Point(pinch.Centre), pinch.Distance, pinch.StartDistance));
        _touchInput.PinchEnded.Add(() => OnMapPinchEnd?.Invoke());
        _picking.Selected = new UiEvent<Transform>();
        _picking.Selected.Add(selected => OnTransformSelected?.Invoke(selected));
        _rootObj = new GameObject("MapRoot");
    }

    public virtual void RefreshMap()
    {
    }

    public virtual void ClearMap(bool destory = true)
    {
    }

    public virtual void DoDragStop()
    {
    }

    public virtual Vector2Int ScreenPointToCell(float x, float y) => default;

    public virtual bool OnJobUpdate(float fFrame, IJobTakeData? takeData) => false;

    public void OnJobComplete(IJobTakeData? takeData)
    {
    }

    public int GetJob() => 1;

    /// <summary>Ends the map and takes the touch controls off the camera.</summary>
    /// <param name="destory">false leaves the map's objects in the scene.</param>
    public void Close(bool destory = true)
    {
        ClearMap(destory);
        EngineObject.DestroyNow(_picking);
        EngineObject.DestroyNow(_touchCamera);
        EngineObject.DestroyNow(_touchInput);
        if (destory)
            EngineObject.Destroy(_rootObj);
    }

    /// <summary>Lets go of the ground and stops the glide.</summary>
    public void StopDrag()
    {
        _touchCamera.GlideVelocity = default;
        _touchCamera.IsPinching = _touchCamera.IsDragging = false;
    }

    /// <param name="clickDurationThreshold">Seconds.</param>
    /// <param name="dragStartDistanceThresholdRelative">A part of the screen's shorter side.</param>
    public void SetDragSetting(bool LongTapStartsDrag, float clickDurationThreshold, float dragStartDistanceThresholdRelative)
    {
        _touchInput.LongTapStartsDrag = LongTapStartsDrag;
        _touchInput.ClickTime = clickDurationThreshold;
        _touchInput.DragDistance = dragStartDistanceThresholdRelative;
    }

    public void EnableSceneDrag(bool v)
    {
        _touchCamera.CanDrag = v;
        if (!v)
            _touchCamera.IsDragging = false;
    }

    /// <summary>Despite its name it only ends a pinch that is going on.</summary>
    public void EnableScenePinch(bool v)
    {
        _touchCamera.IsPinching = v;
        EngineLog.Write("-----?" + v);
    }

    public void SetZoom(float v) => _touchCamera.Zoom = v;

    public float GetZoom() => _zoom;

    public Vector3 GetCameraPos() => _cameraPos;

    public void ResetCameraBoundaries() => _touchCamera.ResetBoundaries();

    /// <summary>Whether the map follows the camera. Switched on again, it catches up with what it has missed.</summary>
    public void SetRefreshMapEnable(bool v)
    {
        if (v == isFollowing)
            return;
        isFollowing = v;
        if (!v)
        {
            _touchCamera.ZoomChanged.Remove(OnZoomChanged);
            _touchCamera.PositionChanged.Remove(OnPositionChanged);
            return;
        }
        _touchCamera.ZoomChanged.Add(OnZoomChanged);
        _touchCamera.PositionChanged.Add(OnPositionChanged);
        if (_rootObj == null)
            return;
        OnZoomChanged(_touchCamera.Zoom);
        OnPositionChanged(_touchCamera.Transform.Position);
    }

    /// <summary>How far the camera moves before the map is looked at again: the square of it.</summary>
    public void SetRefreshDistance(float distance) => _refreshDistance = distance;

    protected void OnZoomChanged(float zoom)
    {
        if (MathF.Abs(_zoom - zoom) <= 1)
            return;
        _zoom = zoom;
        _zoomChanged = true;
        RefreshMap();
        OnMapZoomChanged?.Invoke(zoom);
    }

    private static Vector3 Point(Vector2 point) => new(point.x, point.y, 0);

    private void OnPositionChanged(Vector3 position)
    {
        _cameraPos = position;
        RefreshMap();
        OnCameraMove?.Invoke(position);
    }

    private void OnInputClick(TouchClick click)
    {
        if (OnCellClick is { } listeners)
        {
            var cell = ScreenPointToCell(click.Position.x, click.Position.y);
            listeners(cell.x, cell.y);
        }
        OnMapClick?.Invoke(Point(click.Position));
    }

    private void OnDragStop(TouchDragEnd drag)
    {
        DoDragStop();
        OnMapDragEnd?.Invoke(Point(drag.Position), Point(drag.Momentum));
    }
}
