using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>
/// Keeps the part of the sky that the camera sees filled with clouds. They drift, and those that leave the view on one side come up
/// again on the other or where the camera uncovers new sky.
/// </summary>
public class CloudMgr : Behaviour
{
    private const float Endless = 2147483648;

    public Camera? SceneCamera;

    /// <summary>The clouds' plane lies at this depth below 0; above the land it is negative.</summary>
    public float Distance = 100;

    /// <summary>How far beyond what is seen clouds are kept, along the layer's x and z.</summary>
    public float WidthExpand = 400;
    public float HeightExpand = 400;

    /// <summary>How far the middle of the view must move before the view is measured again.</summary>
    public float RefreshFactor = 200;

    /// <summary>How far the camera must move before anything is looked at.</summary>
    public float CameraMoveMin = 1000;

    /// <summary>Units per second. When both are the same, no cloud moves.</summary>
    public Vector2 MoveSpeedMin;
    public Vector2 MoveSpeedMax;

    /// <summary>Clouds on a million square units.</summary>
    public float CloudAverage = 10;
    public List<CloudInfo> CloudInfoList = [];

    /// <inheritdoc cref="CloudInstance.Start"/>
    public float CullingFactor = 2.5f;

    private readonly CloudInstance _cloudInstance = new();
    private List<CloudTransfrom> _cloudList = [];

    /// <summary>Clouds out of view, which are used again before new ones are made.</summary>
    private Queue<CloudTransfrom> _cloudCache = [];

    /// <summary>Each kind as often as its weight says.</summary>
    private List<CloudInfo> _cloudRandomList = [];
    private Random _aRandom = new(0);
    private Vector2 _moveSpeed;
    private Plane _plane;
    private Vector3 _lastCenterPos, _lastCameraPos;

    // What is in view and was before, in the layer's space; y is not used.
    private Vector3 _layerMinPos, _layerMaxPos, _lastLayerMinPos, _lastLayerMaxPos;
    private float _RefreshFactorTemp, _CameraMoveMinTemp;

    /// <summary>Millions of square units that were too small for a cloud so far.</summary>
    private float _lastArea;
    private bool _delayUpdate;

    private Vector3 LayerSize => _layerMaxPos - _layerMinPos;

    /// <summary>Takes over changed settings, and begins without clouds.</summary>
    public void InitParam()
    {
        _lastCenterPos = default;
        _cloudInstance.Clear();
        (_cloudList, _cloudRandomList, _cloudCache) = ([], [], []);
        (_RefreshFactorTemp, _CameraMoveMinTemp) = (RefreshFactor * RefreshFactor, CameraMoveMin * CameraMoveMin);
        _moveSpeed = MoveSpeedMax - MoveSpeedMin;
        _plane = new Plane(Vector3.Up, Distance);
        foreach (var kind in CloudInfoList)
        {
            kind.TakeLooks();
            for (var i = 0; i < kind.Weight; i++)
                _cloudRandomList.Add(kind);
        }
        Transform.Position = new Vector3(0, -Distance, 0);
        _delayUpdate = true;
    }

    /// <summary>Adds clouds anywhere in view.</summary>
    public void AddCloud(int num)
    {
        if (_cloudRandomList.Count == 0)
            return;
        for (var i = 0; i < num; i++)
            CreateCloud(true);
    }

    public void RemoveCloud(int num)
    {
        for (var i = 0; i < num && _cloudList.Count > 0; i++)
        {
            var picked = _aRandom.Next(_cloudList.Count);
            _cloudInstance.RemoveCloud(_cloudList[picked]);
            _cloudList.RemoveAt(picked);
        }
    }

    /// <summary>Holds for the sky that comes into view from now on.</summary>
    public void SetCloudAverage(int num) => CloudAverage = num;

    /// <inheritdoc cref="CloudInstance.Set2DMode"/>
    public void Set2DMode(bool v) => _cloudInstance.Set2DMode(v);

    /// <summary>Takes all clouds along when the camera goes on at the map's other side, so that nothing is seen to change.</summary>
    public void LocateCloud(Vector2 delta)
    {
        var way = new Vector3(delta.x, 0, delta.y);
        var localWay = Transform.InverseTransformVector(way);
        _lastCenterPos += way;
        _lastCameraPos += way;
        _layerMinPos += localWay;
        _layerMaxPos += localWay;
        foreach (var cloud in _cloudList)
        {
            cloud.Position += way;
            cloud.LocalPosition = Transform.InverseTransformPoint(cloud.Position);
        }
    }

    /// <returns>The origin when the ray doesn't meet the clouds' plane.</returns>
    public Vector3 GetIntersectionPoint(Ray ray)
    {
        var slope = Vector3.Dot(ray.Direction, _plane.Normal);
        if (Maths.Approximately(slope, 0))
            return default;
        var length = -_plane.DistanceTo(ray.Origin) / slope;
        return length > 0 ? ray.GetPoint(length) : default;
    }

    protected override void Start()
    {
        _aRandom = new Random((int)Time.RealTime);
        InitParam();
        _cloudInstance.Start(SceneCamera, CullingFactor);
    }

    protected override void Update()
    {
        if (_delayUpdate || !SceneCamera)
            return;
        var camera = SceneCamera.Transform.Position;
        if (camera != _lastCameraPos && (camera - _lastCameraPos).SqrLength > _CameraMoveMinTemp && MeasureView())
            Refresh();
        MoveClouds();
        _cloudInstance.Update();
    }

    protected override void LateUpdate()
    {
        if (!_delayUpdate || !SceneCamera)
            return;
        _layerMinPos = new Vector3(Endless, Endless, Endless);
        _layerMaxPos = -_layerMinPos;
        Transform.Rotation = Quaternion.Euler(0, SceneCamera.Transform.EulerAngles.y, 0);
        if (MeasureView())
            Refresh();
        _delayUpdate = false;
    }

    protected override void OnDestroy() => _cloudInstance.Clear();

    /// <returns>false when the middle of the view has hardly moved.</returns>
    private bool MeasureView()
    {
        float width = Screen.Width, height = Screen.Height;
        var centre = Seen(width / 2, height / 2);
        if ((_lastCenterPos - centre).SqrLength < _RefreshFactorTemp)
            return false;
        (_lastLayerMinPos, _lastLayerMaxPos) = (_layerMinPos, _layerMaxPos);
        _lastCenterPos = centre;
        _lastCameraPos = SceneCamera!.Transform.Position;
        Vector3 min = new(Endless, 0, Endless), max = -min;
        foreach (var corner in (ReadOnlySpan<Vector3>)[Seen(0, height), Seen(width, height), Seen(width, 0), Seen(0, 0)])
        {
            var local = Transform.InverseTransformPoint(corner);
            (min.x, min.z) = (MathF.Min(min.x, local.x), MathF.Min(min.z, local.z));
            (max.x, max.z) = (MathF.Max(max.x, local.x), MathF.Max(max.z, local.z));
        }
        var margin = new Vector3(WidthExpand, 0, HeightExpand);
        (_layerMinPos, _layerMaxPos) = (min - margin, max + margin);
        return true;

        Vector3 Seen(float x, float y) => GetIntersectionPoint(SceneCamera!.ScreenPointToRay(new Vector3(x, y, 0)));
    }

    /// <summary>Fills the sky that has come into view, first with the clouds that have gone out of it.</summary>
    private void Refresh()
    {
        Vector3 min = _layerMinPos, max = _layerMaxPos;
        foreach (var cloud in _cloudList)
        {
            var (x, z) = (cloud.LocalPosition.x, cloud.LocalPosition.z);
            if (x < min.x || x > max.x || z < min.z || z > max.z)
                _cloudCache.Enqueue(cloud);
        }
        FillUncovered(min, max, _lastLayerMinPos, _lastLayerMaxPos);
        if (_cloudCache.Count == 0)
            return;
        var left = _cloudCache.ToHashSet();
        foreach (var cloud in left)
            _cloudInstance.RemoveCloud(cloud);
        _cloudList.RemoveAll(left.Contains);
        _cloudCache.Clear();
    }

    private void FillUncovered(Vector3 min, Vector3 max, Vector3 lastMin, Vector3 lastMax)
    {
        if (max.z < lastMin.z || min.z > lastMax.z)
        {
            Fill(min, max);
            return;
        }
        if (min.z < lastMin.z)
            Fill(min, new(max.x, 0, lastMin.z));
        if (max.z > lastMax.z)
            Fill(new(min.x, 0, lastMax.z), max);
        if (min.x < lastMin.x)
        {
            var low = MathF.Max(min.z, lastMin.z);
            Fill(new(min.x, 0, low), new(MathF.Min(max.x, lastMin.x), 0, max.z));
            if (max.x <= lastMin.x && low == min.z)
                return;
        }
        if (max.x > lastMax.x)
            Fill(new(MathF.Max(min.x, lastMax.x), 0, min.z), new(max.x, 0, MathF.Min(max.z, lastMax.z)));
    }

    private void Fill(Vector3 min, Vector3 max)
    {
        var size = max - min;
        var area = size.x * size.z / 1_000_000 + _lastArea;
        var count = (int)(area * CloudAverage);
        if (count == 0 || _cloudRandomList.Count == 0)
        {
            _lastArea = count == 0 ? area : 0;
            return;
        }
        _lastArea = 0;
        for (var i = 0; i < count; i++)
        {
            if (!_cloudCache.TryDequeue(out var cloud))
                cloud = CreateCloud(false);
            var x = min.x + size.x * Fraction();
            Locate(cloud, new Vector3(x, min.y + cloud.LocalPosition.y, min.z + size.z * Fraction()));
        }
    }

    /// <param name="inView">Else the caller places it; only its height is chosen here.</param>
    private CloudTransfrom CreateCloud(bool inView)
    {
        var kind = _cloudRandomList[_aRandom.Next(1000) % _cloudRandomList.Count];
        var scale = kind.ScaleMin + (kind.ScaleMax - kind.ScaleMin) * Fraction();
        var cloud = new CloudTransfrom
        {
            CloudInfo = kind,
            Scale = scale,
            Scale_2D = new Vector3(scale.x * kind.Scale_2D.x, scale.z * kind.Scale_2D.y, 1),
            Rotation = Quaternion.Euler(kind.RotationMin + (kind.RotationMax - kind.RotationMin) * Fraction()),
            Rotation_2D = Quaternion.Euler(kind.Rotation_2D),
            MoveSpeed = MoveSpeedMin + _moveSpeed * Fraction(),
        };
        var x = inView ? _layerMinPos.x + Fraction() * LayerSize.x : 0;
        var y = kind.YMin + Fraction() * (kind.YMax - kind.YMin);
        var z = inView ? _layerMinPos.z + Fraction() * LayerSize.z : 0;
        Locate(cloud, new Vector3(x, y, z));
        _cloudList.Add(cloud);
        _cloudInstance.AddCloud(cloud);
        return cloud;
    }

    private void MoveClouds()
    {
        if (_moveSpeed == Vector2.Zero)
            return;
        var (delta, min, max, size) = (Time.DeltaTime, _layerMinPos, _layerMaxPos, LayerSize);
        foreach (var cloud in _cloudList)
        {
            var place = cloud.LocalPosition + new Vector3(cloud.MoveSpeed.x, 0, cloud.MoveSpeed.y) * delta;
            if (place.x < min.x || place.x > max.x)
                (place.x, place.z) = (place.x < min.x ? max.x : min.x, min.z + Fraction() * size.z);
            if (place.z < min.z || place.z > max.z)
                (place.z, place.x) = (place.z < min.z ? max.z : min.z, min.x + Fraction() * size.x);
            Locate(cloud, place);
        }
    }

    private void Locate(CloudTransfrom cloud, Vector3 local) => (cloud.LocalPosition, cloud.Position) = (local, Transform.TransformPoint(local));

    private float Fraction() => _aRandom.Next(1000) / 1000f;
}
