using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;
using Quarn.Runtime;

namespace HexTiles;

/// <summary>Knows which part of the map's ground the camera sees, and answers whether something lies in it.</summary>
public class MapTrapezoidManager : TSingleton<MapTrapezoidManager>
{
    /// <summary>Smaller moves of the camera add up until they matter.</summary>
    private const float LeastMove = 8;

    /// <summary>Where the view's corners and its centre meet the ground, in the world. Where one sees the sky, it is the farthest ground below it.</summary>
    public Vector3 pointOnMap_lb, pointOnMap_rb, pointOnMap_lt, pointOnMap_rt, pointOnMap_c;

    /// <summary>How far the corners of what counts as seen lie outside the view, in world units.</summary>
    public int ViewTrapezoidExt = 8;

    /// <summary>The rectangle around the view on the ground: x, and z as y.</summary>
    public Rect ViewRect;

    /// <summary>By how much <see cref="ViewRect"/> is larger on each side, in world units.</summary>
    public int ViewRectExt = 5;

    /// <summary>The cell in the middle of the view.</summary>
    public HexCoords HexCoordsOnMap_c;

    /// <summary>How many cells it is from there to the farthest corner.</summary>
    public int EyeHexRange;

    public CullMode ViewCullMode;

    private readonly Vector2[] _viewTrapezoid = new Vector2[4];
    private readonly Vector2[] _rectCorners = new Vector2[4];
    private HexTileMap? _worldMap;
    private Transform? _cameraTransform;
    private Vector3 m_lastCameraPos;
    private Vector3 m_lastCameraEulerAngles;

    /// <summary>Changes with the window's shape and with what the lens takes in.</summary>
    private Matrix4x4 lastProjection;

    public void InitMap(HexTileMap worldMap)
    {
        _worldMap = worldMap;
        _cameraTransform = worldMap.MainCamera ? worldMap.MainCamera.Transform : null;
        m_lastCameraPos = new Vector3(float.PositiveInfinity, 0, 0); // the first look counts wherever the camera stands
    }

    /// <returns>whether the view was measured anew: the camera has turned or gone far enough, takes in more or less than before, or it is forced</returns>
    public bool UpdateCameraView(bool bForce)
    {
        if (_worldMap == null || _cameraTransform == null || _worldMap.MainCamera is not { } camera)
            return false;
        var (position, angles) = (_cameraTransform.Position, _cameraTransform.LocalEulerAngles);
        var projection = camera.ProjectionMatrix;
        var isLensNew = camera.enabled && projection != lastProjection;
        if (!bForce && Vector3.Distance(position, m_lastCameraPos) <= LeastMove && angles == m_lastCameraEulerAngles && !isLensNew)
            return false;
        (m_lastCameraPos, m_lastCameraEulerAngles, lastProjection) = (position, angles, projection);
        pointOnMap_lb = GroundAt(camera, new Vector3(0, 0, 0));
        pointOnMap_rb = GroundAt(camera, new Vector3(1, 0, 0));
        pointOnMap_lt = GroundAt(camera, new Vector3(0, 1, 0));
        pointOnMap_rt = GroundAt(camera, new Vector3(1, 1, 0));
        pointOnMap_c = GroundAt(camera, new Vector3(0.5f, 0.5f, 0));
        MeasureShapes();
        MeasureCells(_worldMap);
        return true;
    }

    /// <summary>Where the ray through a point of the view meets the ground.</summary>
    /// <returns>false when it doesn't; the point is (0, 0, 0) then</returns>
    public bool GetPointOnMapByViewPort(out Vector3 point, Camera camera, Vector3 viewport)
    {
        var ray = RayThrough(camera, viewport);
        var ground = _worldMap!.Transform;
        if (MathKit.RayPlaneIntersection(out point, ray, ground.Up, ground.Position) && Vector3.Dot(point - ray.Origin, ray.Direction) >= 0)
            return true;
        point = default;
        return false;
    }

    public bool PointInView(Vector3 point) => MathKit.PointInPolygon(point, _viewTrapezoid);

    /// <param name="rect">On the ground: x, and z as y.</param>
    public bool Overlaps(Rect rect)
    {
        if (ViewCullMode == CullMode.Rect)
            return ViewRect.Overlaps(rect);
        _rectCorners[0] = new Vector2(rect.XMin, rect.YMin);
        _rectCorners[1] = new Vector2(rect.XMax, rect.YMin);
        _rectCorners[2] = new Vector2(rect.XMax, rect.YMax);
        _rectCorners[3] = new Vector2(rect.XMin, rect.YMax);
        var center = rect.Center;
        return PointInView(new Vector3(center.x, 0, center.y))
            || rect.Contains(new Vector2(pointOnMap_c.x, pointOnMap_c.z))
            || MathKit.IsTrapezoidIntersectRect(_viewTrapezoid, _rectCorners);
    }

    /// <param name="delta">How many cells farther than the farthest corner still count as seen.</param>
    public bool InView(HexCoords hexCoords, int delta) => HexCoordsOnMap_c.Distance(hexCoords) <= EyeHexRange + delta;

    protected override void OnDispose()
    {
        base.OnDispose();
        _worldMap = null;
        _cameraTransform = null;
    }

    private static Ray RayThrough(Camera camera, Vector3 viewport) => Seeing(camera).ViewportPointToRay(viewport);

    /// <summary>While the map's camera is off, the client's main camera takes its place.</summary>
    private static Camera Seeing(Camera camera)
    {
        // Asking for the main camera switches it on, and a script that has switched it off wants something else to be seen.
        if (camera.enabled || CameraMgr.Instance.GetCameraByType(E_Camera_Def.SceneCamera) == camera)
            return camera;
        return CameraMgr.Instance.GetEnableMainCamera() ?? camera;
    }

    /// <summary>A view to the horizon would reach over the whole land, so it ends where the camera's sight does.</summary>
    private Vector3 GroundAt(Camera camera, Vector3 viewport)
    {
        var ray = RayThrough(camera, viewport);
        if (GetPointOnMapByViewPort(out var point, camera, viewport) && Vector3.Distance(point, ray.Origin) <= camera.Far)
            return point;
        var ground = _worldMap!.Transform;
        return new Plane(ground.Up, ground.Position).ClosestPoint(ray.GetPoint(camera.Far));
    }

    private void MeasureShapes()
    {
        _viewTrapezoid[0] = Outside(pointOnMap_lb);
        _viewTrapezoid[1] = Outside(pointOnMap_lt);
        _viewTrapezoid[2] = Outside(pointOnMap_rt);
        _viewTrapezoid[3] = Outside(pointOnMap_rb);
        var min = Vector3.Min(Vector3.Min(pointOnMap_lb, pointOnMap_rb), Vector3.Min(pointOnMap_lt, pointOnMap_rt));
        var max = Vector3.Max(Vector3.Max(pointOnMap_lb, pointOnMap_rb), Vector3.Max(pointOnMap_lt, pointOnMap_rt));
        ViewRect = Rect.MinMax(min.x - ViewRectExt, min.z - ViewRectExt, max.x + ViewRectExt, max.z + ViewRectExt);
    }

    private Vector2 Outside(Vector3 corner)
    {
        var away = (corner - pointOnMap_c).Normalized * ViewTrapezoidExt;
        return new Vector2(corner.x + away.x, corner.z + away.z);
    }

    private void MeasureCells(HexTileMap map)
    {
        HexCoordsOnMap_c = map.QuantizeVector3ToHexCoords(pointOnMap_c);
        EyeHexRange = 0;
        foreach (var corner in (ReadOnlySpan<Vector3>)[pointOnMap_lb, pointOnMap_rb, pointOnMap_lt, pointOnMap_rt])
            EyeHexRange = Math.Max(EyeHexRange, HexCoordsOnMap_c.Distance(map.QuantizeVector3ToHexCoords(corner)));
    }
}
