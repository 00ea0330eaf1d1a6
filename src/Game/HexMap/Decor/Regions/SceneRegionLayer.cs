using System;
using System.Collections.Generic;
using System.Diagnostics;
using Brimhold.Engine;

namespace HexTiles;

/// <summary>
/// Keeps the decorations around the view: the tiles that are near bring their regions, and regions go when none of their tiles is
/// near any more. One layer has roads, banks and holes, another one the placed templates, also beyond the map's edge.
/// </summary>
public class SceneRegionLayer : HexMapLayer
{
    /// <summary>How long building may take in one frame, in milliseconds.</summary>
    private const double LongestBuild = 2;

    private readonly Dictionary<Vector2Int, SceneRegion> m_regions = [];
    private readonly Dictionary<SceneBorderSide, SceneBorder> m_borders = [];
    private readonly Dictionary<Vector2Int, SceneTile> m_activeTileIndics = [];
    private long buildStart;

    public RegionSubType RegionSubType { get; private set; }

    /// <summary>Holds the objects of all units.</summary>
    public GameObject RuntimePartsRoot { get; private set; } = null!;

    /// <summary>A region's file has come: there may be more to show, although the view hasn't moved.</summary>
    public bool Dirty { get; set; }

    /// <summary>The scene tiles of the map itself.</summary>
    internal static TileRange MapTiles => new(0, 0,
        (WorldMapDesc.tileResoX - 1) / CommonDefine.MapConfig.SceneTileSize, (WorldMapDesc.tileResoZ - 1) / CommonDefine.MapConfig.SceneTileSize);

    /// <summary>Those of the map and of the strips around it.</summary>
    internal static TileRange AllTiles
    {
        get
        {
            var (border, side) = (CommonDefine.MapConfig.BorderSize, CommonDefine.MapConfig.SceneTileSize);
            return new TileRange(-border / side, -border / side,
                (WorldMapDesc.tileResoX - 1 + border) / side, (WorldMapDesc.tileResoZ - 1 + border) / side);
        }
    }

    /// <summary>Roads and banks are built when they are shown, which takes time. Templates are only asked for.</summary>
    internal bool HasBuiltEnough =>
        RegionSubType == RegionSubType.River && Stopwatch.GetElapsedTime(buildStart).TotalMilliseconds > LongestBuild;

    public static SceneRegionLayer Create(HexTileMap map, RegionSubType subType, float bufferRange)
    {
        var layer = Create<SceneRegionLayer>(map, $"Layer - {subType}", bufferRange);
        layer.RegionSubType = subType;
        layer.LayerType = subType == RegionSubType.River ? LayerType.RiverNet : LayerType.Plant;
        (layer.lodLevel_b, layer.lodLevel_e) = (0, 1);
        layer.RuntimePartsRoot = AddChild(layer.Transform, "runtime_parts");
        return layer;
    }

    public override void SetVisible(bool isShow) => ShowUnlessBarred(isShow, RecycleAllActiveChunk);

    public override void UpdateChunksByCameraView(bool bForce) => UpdateTilesByCameraView();

    public override void MapUpdate(bool bForce)
    {
        if (Dirty)
        {
            Dirty = false;
            UpdateTilesByCameraView();
        }
        if (Time.FrameCount % 2 != 0)
            return;
        buildStart = Stopwatch.GetTimestamp();
        foreach (var region in m_regions.Values)
            region.MapUpdate();
        foreach (var border in m_borders.Values)
            border.MapUpdate();
    }

    public override void Release()
    {
        RecycleAllActiveChunk();
        if (RegionSubType == RegionSubType.River)
            SplineManager.Clear();
    }

    /// <summary>Gives back all tiles, and with them all units.</summary>
    public void RecycleAllActiveChunk()
    {
        foreach (var tile in m_activeTileIndics.Values)
            SceneTile.Destroy(tile);
        m_activeTileIndics.Clear();
        foreach (var region in m_regions.Values)
            SceneRegion.Destroy(region);
        m_regions.Clear();
        foreach (var border in m_borders.Values)
            SceneRegion.Destroy(border);
        m_borders.Clear();
    }

    private void UpdateTilesByCameraView()
    {
        var near = FindNearTiles();
        for (var x = near.MinX; x <= near.MaxX; x++)
        {
            for (var z = near.MinZ; z <= near.MaxZ; z++)
                ShowTile(x, z);
        }
        foreach (var (index, tile) in m_activeTileIndics)
        {
            // Tiles go later than they come, or small movements to and fro would build them again and again.
            if (Math.Max(near.MinX - index.x, index.x - near.MaxX) <= BufferRange
                && Math.Max(near.MinZ - index.y, index.y - near.MaxZ) <= BufferRange)
                continue;
            m_activeTileIndics.Remove(index); // doesn't disturb the walk
            SceneTile.Destroy(tile);
        }
        UpdateRegions(m_regions, near);
        UpdateRegions(m_borders, near);
    }

    /// <summary>The rectangle of tiles around the view, widened by the buffer.</summary>
    private TileRange FindNearTiles()
    {
        var view = MapTrapezoidManager.Instance;
        Vector2 a = GetTileIndexByWorldPos(view.pointOnMap_lb), b = GetTileIndexByWorldPos(view.pointOnMap_rb);
        Vector2 c = GetTileIndexByWorldPos(view.pointOnMap_lt), d = GetTileIndexByWorldPos(view.pointOnMap_rt);
        var buffer = new Vector2(BufferRange, BufferRange);
        var min = Vector2Int.Floor(Vector2.Min(Vector2.Min(a, b), Vector2.Min(c, d)) - buffer);
        var max = Vector2Int.Floor(Vector2.Max(Vector2.Max(a, b), Vector2.Max(c, d)) + buffer);
        var all = AllTiles;
        return new TileRange(
            Math.Clamp(min.x, all.MinX, all.MaxX), Math.Clamp(min.y, all.MinZ, all.MaxZ),
            Math.Clamp(max.x, all.MinX, all.MaxX), Math.Clamp(max.y, all.MinZ, all.MaxZ));
    }

    private Vector2 GetTileIndexByWorldPos(Vector3 worldPos)
    {
        var cell = worldMap.QuantizeVector3ToOffset(worldPos);
        return new Vector2(cell.x, cell.y) / CommonDefine.MapConfig.SceneTileSize;
    }

    /// <summary>A tile whose region has no file yet waits for it.</summary>
    private void ShowTile(int x, int z)
    {
        var index = new Vector2Int(x, z);
        if (m_activeTileIndics.ContainsKey(index))
            return;
        if (GetRegionByTileIdx(x, z) is { } region && region.GetSceneTileProto(x, z) is { } proto)
            m_activeTileIndics.Add(index, SceneTile.Create(x, z, proto, region));
    }

    /// <summary>Opens the region on first use. The strips beyond the map's edge have plants only.</summary>
    private SceneRegion? GetRegionByTileIdx(int x, int z)
    {
        if (SceneBorder.GetSceneBorderSide(x, z, out var side))
        {
            if (RegionSubType != RegionSubType.Plant)
                return null;
            if (!m_borders.TryGetValue(side, out var border))
                m_borders.Add(side, border = SceneBorder.Create(this, side));
            return border;
        }
        var index = new Vector2Int(x, z) / SceneRegion.TilePreRegion;
        if (!m_regions.TryGetValue(index, out var region))
            m_regions.Add(index, region = SceneRegion.Create(this, index));
        return region;
    }

    private static void UpdateRegions<TKey, TRegion>(Dictionary<TKey, TRegion> regions, in TileRange near)
        where TKey : notnull
        where TRegion : SceneRegion
    {
        foreach (var (key, region) in regions)
        {
            region.UpdateTilesByCameraView();
            if (region.ActiveTiles > 0 || region.IsTileInView(near))
                continue;
            regions.Remove(key); // doesn't disturb the walk
            SceneRegion.Destroy(region);
        }
    }
}
