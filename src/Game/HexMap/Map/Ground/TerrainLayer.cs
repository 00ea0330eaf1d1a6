/*
 * Divides the map into squares and holds a ground node and a water object for those near the view.
 * Each camera update measures the window of squares, drops what lies outside it, then adds what is
 * missing within the map's bounds. Ground nodes load themselves once switched on; water comes from
 * a pool through a callback, which checks the window again because the view may have moved
 * meanwhile. The dictionaries are keyed by square, so one that is present isn't made again.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace HexTiles;

/// <summary>Keeps the ground and the water below it around the view, both in large squares.</summary>
public class TerrainLayer : HexMapLayer
{
    /// <summary>What part of a square must be out of sight for it not to count as seen.</summary>
    private const float Tolerance = 0.15f;

    /// <summary>Water shows where the ground has holes.</summary>
    private const float WaterHeight = -1;

    /// <summary>
    /// The key holds the square's x and z, with z in the vector's y. A node is entered before it
    /// has anything to draw.
    /// </summary>
    private readonly Dictionary<Vector2Int, TerrainNode> _activeChunkDict = [];
    private readonly Dictionary<Vector2Int, GameObject> _activeWaterDict = [];
    /// <summary>
    /// Squares whose water was asked for and hasn't been answered. An index is never in here and in
    /// _activeWaterDict at once.
    /// </summary>
    private readonly HashSet<Vector2Int> _activeWaterLoadDict = [];
    private readonly List<Vector2Int> _delChunkList = [];
    private Transform TerrainRoot = null!, WaterRoot = null!;
    /// <summary>
    /// One lower bound serves both axes; the upper bounds are exclusive, like the ends of the
    /// window.
    /// </summary>
    private int terrainMin, terrainMaxX, terrainMaxZ;
    private Window window;

    /// <summary>The squares that are kept; the ends don't belong to them.</summary>
    private readonly record struct Window(int MinX, int MinZ, int EndX, int EndZ)
    {
        public bool Contains(Vector2Int index) => index.x >= MinX && index.x < EndX && index.y >= MinZ && index.y < EndZ;
    }

    private static float Size => CommonDefine.MapConfig.TerrainSize;

    public static TerrainLayer Create(HexTileMap map, float bufferRange)
    {
        var layer = Create<TerrainLayer>(map, "Layer - Terrain", bufferRange);
        layer.OnCreate();
        return layer;
    }

    /// <summary>The ground below a place; beside the map that of its nearest square. null while it isn't kept.</summary>
    public TerrainNode? GetTerrainNode(Vector3 place)
    {
        var index = GetChunkIndexByWorldPos(place);
        // A bare cast would round towards zero and put -0.3 into square 0 instead of -1. The upper
        // bound is exclusive, hence the - 1.
        var x = Math.Clamp((int)MathF.Floor(index.x), terrainMin, terrainMaxX - 1);
        var z = Math.Clamp((int)MathF.Floor(index.z), terrainMin, terrainMaxZ - 1);
        return _activeChunkDict.GetValueOrDefault(new Vector2Int(x, z));
    }

    public override void SetVisible(bool isShow) => ShowUnlessBarred(isShow, RecycleAllActiveChunk);

    public override void UpdateChunksByCameraView(bool bForce)
    {
        // Kept in a field because OnWater compares late arrivals with the newest window.
        window = Measure();
        DropWhatIsOutside();
        // The profile only decides what is added. Squares already shown stay until they leave the
        // window or everything is recycled.
        var profile = worldMap.CurrentProfile;
        for (var x = Math.Max(window.MinX, terrainMin); x < Math.Min(window.EndX, terrainMaxX); x++)
        {
            for (var z = Math.Max(window.MinZ, terrainMin); z < Math.Min(window.EndZ, terrainMaxZ); z++)
            {
                var index = new Vector2Int(x, z);
                if (profile is { ShowMapTerrain: true } && !_activeChunkDict.ContainsKey(index))
                    ShowGround(index);
                if (profile is { ShowWater: true } && !_activeWaterDict.ContainsKey(index))
                    LoadWater(index, profile.WaterAreaAssetPath ?? "");
            }
        }
    }

    public override void Release() => RecycleAllActiveChunk();

    private void OnCreate()
    {
        LayerType = LayerType.Terrain;
        TerrainRoot = AddChild(Transform, "terrain_root").Transform;
        WaterRoot = AddChild(Transform, "water_root").Transform;
        const float border = CommonDefine.MapConfig.TerrainBorderSize;
        var isSquare = HexTileMap.MapCellLayout == MapCellLayout.Rectangle;
        var column = HexTileMap.tileDiameter * (isSquare ? 1 : HexMetrics.hexWidthToHeigh);
        var row = HexTileMap.tileDiameter * (isSquare ? 1 : HexMetrics.hexDiameterToRectHeight);
        // With a border of 5 and a Size of 50, -0.1 becomes square -1; without a border the first
        // square is 0.
        terrainMin = (int)MathF.Floor(-border / Size);
        // For 10 columns that are 10 apart, with the same border, (10 * 9.5 + 5) / 50 = 2, so the
        // last square is 1. The minimum of 1 keeps square 0 even on a tiny map.
        terrainMaxX = Math.Max(1, (int)MathF.Ceiling((column * (WorldMapDesc.tileResoX - 0.5f) + border) / Size));
        terrainMaxZ = Math.Max(1, (int)MathF.Ceiling((row * (WorldMapDesc.tileResoZ - 0.5f) + border) / Size));
    }

    /// <summary>In squares, between whole numbers.</summary>
    private Vector3 GetChunkIndexByWorldPos(Vector3 worldPos) => worldMap.Transform.InverseTransformPoint(worldPos) / Size;

    private Window Measure()
    {
        var view = MapTrapezoidManager.Instance;
        // All four corners are compared, since which one reaches furthest along an axis depends on
        // how the view lies over the map.
        var a = GetChunkIndexByWorldPos(view.pointOnMap_lb);
        var b = GetChunkIndexByWorldPos(view.pointOnMap_rb);
        var c = GetChunkIndexByWorldPos(view.pointOnMap_lt);
        var d = GetChunkIndexByWorldPos(view.pointOnMap_rt);
        // A fraction is dropped: 1.9 widens the window by one square on each side.
        var buffer = (int)BufferRange;
        return new Window(
            (int)Utils.GetRoundMin(MathF.Min(MathF.Min(a.x, b.x), MathF.Min(c.x, d.x)), Tolerance) - buffer,
            (int)Utils.GetRoundMin(MathF.Min(MathF.Min(a.z, b.z), MathF.Min(c.z, d.z)), Tolerance) - buffer,
            (int)Utils.GetRoundMax(MathF.Max(MathF.Max(a.x, b.x), MathF.Max(c.x, d.x)), Tolerance) + buffer,
            (int)Utils.GetRoundMax(MathF.Max(MathF.Max(a.z, b.z), MathF.Max(c.z, d.z)), Tolerance) + buffer);
    }

    private void DropWhatIsOutside()
    {
        // Indexes are gathered first and removed in a second loop, so the dictionary doesn't
        // change while it is enumerated.
        foreach (var index in _activeChunkDict.Keys)
        {
            if (!window.Contains(index))
                _delChunkList.Add(index);
        }
        foreach (var index in _delChunkList)
        {
            _activeChunkDict.Remove(index, out var node);
            TerrainNode.Destroy(node);
        }
        // The water uses the same list next. An index left over could be listed twice, and its
        // second removal would yield null for Recycle.
        _delChunkList.Clear();
        foreach (var index in _activeWaterDict.Keys)
        {
            if (!window.Contains(index))
                _delChunkList.Add(index);
        }
        foreach (var index in _delChunkList)
        {
            _activeWaterDict.Remove(index, out var water);
            ResLoadManager.Instance.Recycle(water);
        }
        _delChunkList.Clear();
    }

    private void ShowGround(Vector2Int index)
    {
        var node = TerrainNode.Create(index.x, index.y, TerrainRoot);
        // Entered at once, so that updates during the node's loading don't create a second one for
        // this square.
        _activeChunkDict[index] = node;
        node.SetActive(true);
    }

    private void LoadWater(Vector2Int index, string path)
    {
        // Add returns false while an earlier request is pending, so a square has one under way at
        // most. It comes before the request in case the callback runs immediately.
        if (path.Length > 0 && _activeWaterLoadDict.Add(index))
            ResLoadManager.Instance.LoadAssetFromPool(path, true, water => OnWater(index, water));
    }

    private void OnWater(Vector2Int index, GameObject? water)
    {
        // Done even when nothing arrived, so that a later update can ask again.
        _activeWaterLoadDict.Remove(index);
        if (!water)
            return;
        // The layer was hidden or the view moved on during loading. Nothing would hold this
        // object, so it goes straight back to the pool.
        if (!isVisible || !window.Contains(index))
        {
            ResLoadManager.Instance.Recycle(water);
            return;
        }
        _activeWaterDict[index] = water;
        water.Transform.SetParent(WaterRoot, false);
        // The square's centre: index (2, 0) with a Size of 100 gives (250, -1, 50).
        water.Transform.LocalPosition = new Vector3((index.x + 0.5f) * Size, WaterHeight, (index.y + 0.5f) * Size);
        // The turn brings the object's own y axis onto the map's z axis, so the scale in x and y
        // spans the square's width and depth.
        water.Transform.LocalEulerAngles = new Vector3(90, 0, 0);
        water.Transform.LocalScale = new Vector3(Size, Size, 1);
        water.SetActive(true);
    }

    /// <summary>
    /// Pending water requests stay noted in _activeWaterLoadDict; OnWater deals with their answers.
    /// </summary>
    private void RecycleAllActiveChunk()
    {
        foreach (var node in _activeChunkDict.Values)
            TerrainNode.Destroy(node);
        _activeChunkDict.Clear();
        foreach (var water in _activeWaterDict.Values)
            ResLoadManager.Instance.Recycle(water);
        _activeWaterDict.Clear();
    }
}
