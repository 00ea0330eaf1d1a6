using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

// What scripts ask of the camera, and what lies where on the screen, the map and its cells.
public partial class LODMapMgr
{
    /// <summary>What makes selected objects selectable, and goes with the selection.</summary>
    private readonly List<Component> _selectedNodeCache = [];

    public void SetDefaultValue()
    {
        _touchCamera.OverZoom = 2;
        _touchCamera.OverDrag = new Vector2(5, 5);
        _touchCamera.WheelZoomsByShare = true;
        _touchCamera.TurnsByFingers = _touchCamera.TiltsByFingers = false;
        _picking.SnapAngle = 0;
        _picking.SelectsSeveral = true;
        _picking.IsListening = false;
    }

    /// <summary>The part of the screen for which the map is shown.</summary>
    public void SetScreenSize(float minX, float maxX, float minY, float maxY)
    {
        _touchCamera.ScreenArea = Rect.MinMax(minX, minY, maxX, maxY);
        _touchCamera.ApplyLimits();
        FollowView();
    }

    public void SetCamFollowFactor(float v) => _touchCamera.FollowFactor = v;

    public void SetPickingEnabled(bool v) => _picking.IsListening = v;

    public void SetMaxZoom(float v) => _touchCamera.ZoomMax = v;

    public float GetMaxZoom() => _touchCamera.ZoomMax;

    public void SetMinZoom(float v) => _touchCamera.ZoomMin = v;

    public float GetMinZoom() => _touchCamera.ZoomMin;

    public void SetCameraFarClip(float v) => _camera.Far = v;

    public float GetCameraMinY() => _touchCamera.LowestHeight;

    /// <summary>Looks at the middle of the map.</summary>
    public void CameraTranslationToCenter()
    {
        var map = _mapInfo!;
        Vector2 corner = map.BoundaryMin;
        var middle = (corner + (map.Seamless == 1 ? map.BoundaryMax : CellsEnd(map))) / 2;
        CameraTranslationTo(new Vector3(middle.x, 10, middle.y));
    }

    /// <summary>Brings a place under the middle of the screen, or under another point of it.</summary>
    public void CameraTranslationTo(Vector3 target, Vector3? screenPos = null)
    {
        // A glide that is under way would lead away from there.
        _touchCamera.GlideVelocity = default;
        _touchCamera.CenterOn(target, screenPos is { } point ? (Vector2)point : null);
    }

    /// <summary>Puts the camera somewhere; a height out of its reach is left out. The map reports its loading anew.</summary>
    public void SetCameraPosition(Vector3 pos)
    {
        if (!_touchCamera.IsLocked)
            _touchCamera.GlideVelocity = default;
        _touchCamera.Place(pos);
        ReportAgain();
    }

    public void RefreshCameraPos()
    {
        _zoomChanged = true;
        _touchCamera.ApplyLimits();
    }

    /// <summary>The camera may go as far beyond the origin as on this side of it.</summary>
    public void ExpendBoundary() => _touchCamera.BoundaryMin = -_touchCamera.BoundaryMax;

    /// <summary>Lets the camera go so far beyond the map's edge, unless the map goes on there.</summary>
    public void SetBoundaryCacheWidth(float w)
    {
        if (_mapInfo is not { Seamless: not 1 } map)
            return;
        _touchCamera.BoundaryMin = map.BoundaryMin - new Vector2(w, w);
        _touchCamera.BoundaryMax = CellsEnd(map) + new Vector2(w, w);
    }

    /// <summary>1 is the wheel's usual step.</summary>
    public void SetZoomFactor(float v) => _touchCamera.WheelFactor = v;

    public void SetTiltAngleRange(float min, float max) => (_touchCamera.TiltMin, _touchCamera.TiltMax) = (min, max);

    public void UpdateCameraTilt(float angle)
    {
        _touchCamera.Tilt(angle);
        FollowView();
    }

    /// <summary>Despite its name, true lets fingers move the camera; only requests to place it are then ignored.</summary>
    public void LockCamera(bool v)
    {
        _touchInput.Reset();
        EnableSceneDrag(v);
        _touchCamera.IsLocked = v;
    }

    public void SetTouchEnable(bool v)
    {
        if (_touchInput.enabled == v)
            return;
        _touchInput.Reset();
        _touchInput.enabled = v;
        EnableSceneDrag(v);
    }

    /// <summary>Ends what the fingers are doing.</summary>
    public void ResetData() => _touchInput.Reset();

    public bool IsAutoScrolling() => _touchCamera.IsGliding;

    /// <summary>When a drag has led over the edge of a map that goes on there, the camera goes on at the other side.</summary>
    public override void DoDragStop()
    {
        if (_mapInfo is not { Seamless: 1 } map || _delayRefresh)
            return;
        var centre = _touchCamera.ViewBound()[5];
        var target = new Vector2(Wrap(centre.x, map.BoundaryMin.x, _BoundaryMax.x), Wrap(centre.y, map.BoundaryMin.y, _BoundaryMax.y));
        if (target == centre)
            return;
        _touchCamera.CenterOn(new Vector3(target.x, 0, target.y));
        // All of it within this frame, or the player would see the map go and come.
        StopRefreshing();
        RefreshAtOnce();
        // The level for a new zoom has yet to be chosen.
        if (_zoomChanged)
            RefreshView();
        OnSeamless?.Invoke(target - centre);
    }

    /// <summary>The ground under a point of the screen.</summary>
    public Vector3 ScreenPointToMapPoint(float x, float y) => _touchCamera.GroundPoint(new Vector2(x, y));

    public override Vector2Int ScreenPointToCell(float x, float y) => CellOf(ScreenPointToMapPoint(x, y));

    public Vector2Int ScreenPointToCellWithPlane(float x, float y, Plane plane) => CellOf(_touchCamera.GroundPoint(new Vector2(x, y), plane));

    /// <param name="y">The world's z.</param>
    public Vector2Int WorldPointToCell(float x, float y) => CellOf(new Vector3(x, 0, y));

    /// <summary>The middle of a cell.</summary>
    public Vector3 CellPointToWorldPoint(int cellX, int cellY)
    {
        var size = _mapInfo!.CellSize;
        return new Vector3((cellX + 0.5f) * size, 0, (cellY + 0.5f) * size);
    }

    /// <inheritdoc cref="CellPointToWorldPoint"/>
    public (float, float, float) CellPointToWorldPointEx(int cellX, int cellY)
    {
        var point = CellPointToWorldPoint(cellX, cellY);
        return (point.x, point.y, point.z);
    }

    /// <summary>Where the camera would have to be to look at a place from that distance.</summary>
    public Vector3 WorldPositionToCameraPositionWithZoom(Vector3 pos, float zoom) => _touchCamera.PositionLookingAt(pos, zoom);

    /// <inheritdoc cref="WorldPositionToCameraPositionWithZoom"/>
    public Vector3 WorldPositionToCameraPosition(Vector3 pos) => _touchCamera.PositionLookingAt(pos);

    /// <returns>A way of that length in the direction from the first point to the second.</returns>
    public Vector2 ExtendLine(Vector2 v1, Vector2 v2, float extendDis) => (v2 - v1).Normalized * extendDis;

    /// <summary>Selects an object, giving it a box to be picked by if it has none.</summary>
    public void AddSelectedNode(GameObject aNode, Vector3 boxCenter, Vector3 boxSize)
    {
        if (aNode.GetComponent<BoxCollider>() is not { } box)
        {
            box = aNode.AddComponent<BoxCollider>();
            (box.Center, box.Size) = (boxCenter, boxSize);
            _selectedNodeCache.Add(box);
        }
        if (aNode.GetComponent<Pickable>() == null)
            _selectedNodeCache.Add(aNode.AddComponent<Pickable>());
        _picking.Select(box);
    }

    public IReadOnlyList<Collider> GetSelectedColliders() => _picking.Selection;

    public void DeselectedNode()
    {
        _picking.DeselectAll();
        foreach (var added in _selectedNodeCache)
            EngineObject.DestroyNow(added);
        _selectedNodeCache.Clear();
    }

    /// <summary>The camera sees more or less of the ground than before, although it hasn't moved.</summary>
    private void FollowView()
    {
        if (_mapLevelShowList.Count == 0)
            return;
        RefreshLandCameraBoundDifference();
        RefreshView();
    }

    private static Vector2 CellsEnd(MapInfo map) => new(map.CellWidth * map.CellSize, map.CellHeight * map.CellSize);

    private static float Wrap(float value, int min, int max) => value < min ? value + (max - min) : value > max ? value - (max - min) : value;

    private Vector2Int CellOf(Vector3 point)
    {
        var size = _mapInfo!.CellSize;
        return new((int)MathF.Floor(point.x / size), (int)MathF.Floor(point.z / size));
    }

    private void SetCamera(MapInfo map)
    {
        var info = map.CameraInfo;
        _camera.Transform.LocalRotation = Quaternion.Euler(info.CameraRotation);
        (_camera.Near, _camera.Far, _camera.FieldOfView) = (info.ClippingNear, info.ClippingFar, info.FOV);
        _camera.ClearMode = info.BackgroundType != 0 ? CameraClear.Color : CameraClear.Sky;
        _camera.Background = Color.TryParse($"#{info.BackgroundColor:X6}", out var color) ? color : Color.Black;

        (_touchCamera.ZoomMax, _touchCamera.ZoomMin) = (info.CamZoomMax, info.CamZoomMin);
        if (map.Seamless == 1)
        {
            // Half a map beyond each edge, until the drag ends.
            var half = (map.BoundaryMax - map.BoundaryMin) / 2;
            (_touchCamera.BoundaryMin, _touchCamera.BoundaryMax) = (map.BoundaryMin - half, map.BoundaryMax + half);
        }
        else
            (_touchCamera.BoundaryMin, _touchCamera.BoundaryMax) = (map.BoundaryMin, CellsEnd(map));
        _touchCamera.Zoom = info.DefaultZoom;
        // The controller doesn't report a zoom that it had before.
        OnZoomChanged(_touchCamera.Zoom);

        _picking.SnapUnit = map.UnitSize;
        _touchCamera.WheelFactor = info.MouseZoomFactor;
        _touchCamera.GlideSpeed = info.AutoScrollDistance;
        _touchCamera.GlideTimeFactor = info.AutoScrollDelay;
        _touchCamera.GlideDamping = info.AutoScrollSpeedMax;
    }
}
