using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Quarn.Base;
using Quarn.Runtime;

namespace HexTiles;

/// <summary>
/// What lies on the cells of the open map. A chunk's files are read when somebody asks for one of its cells, and the chunk is
/// dropped when the view has gone elsewhere.
/// </summary>
public class HexMapData : IClear
{
    private const int ChunkSide = CommonDefine.MapConfig.chunkDataTileCnt;

    /// <summary>So many cells beyond those that are shown, data is read ahead.</summary>
    private const int Ahead = 4;

    /// <summary>How many chunks around the view stay.</summary>
    public int m_bufferRange = 1;

    /// <summary>Where the view's corners lie, counted in chunks: lower left and right, upper left and right.</summary>
    public Vector2 m_chunk_view_lf, m_chunk_view_lr, m_chunk_view_uf, m_chunk_view_ur;

    private readonly List<HexGridChunkData> m_lstRecycleUnit = [];
    private readonly Stack<HexGridData> freeCells = [];

    /// <summary>null on a map without tile data.</summary>
    private Dictionary<Vector2Int, HexGridChunkData>? _gridChunkDict;

    /// <summary>The chunk of the last answer: the next question is most often about its neighbour.</summary>
    private HexGridChunkData? lastChunk;

    private HexTileMap? m_worldMap;
    private string m_MapID = "";
    private string _mapAreaDataAssetPath = "";

    public string MapID => m_MapID;

    /// <summary>null when the map's areas are only known from its cells.</summary>
    public MapAreaData? MapAreaData { get; private set; }

    /// <summary>How far from the view's centre cells are in use. Their chunks stay, also where they lie outside the view.</summary>
    internal static int Reach => CommonDefine.MapConfig.MapLod2Range + Ahead;

    private bool HasTiles => m_worldMap != null && m_worldMap.CurrentProfile is { HaveTileData: true };

    /// <summary>Without a profile that speaks of tile data the map has none: all questions for cells are answered with none.</summary>
    public void Init(string idMap, HexTileMap? hexTileMap)
    {
        m_MapID = idMap;
        m_worldMap = hexTileMap;
        if (!HasTiles)
            return;
        _gridChunkDict = new(4);
        _mapAreaDataAssetPath = CommonDefine.PathConfig.GetMapAreaDataCfg(idMap);
        ResLoadManager.Instance.LoadMapAssetAtPath(_mapAreaDataAssetPath, asset =>
        {
            MapAreaData = asset as MapAreaData;
            if (MapAreaData == null)
                Log.Debug("[地图初始化]地图区域独立配置文件加载错误");
        }, ResourceLoadMethod.Sync, typeof(MapAreaData));
    }

    /// <returns>null outside the map, and on maps without tile data</returns>
    public HexGridData? GetHexGridData(HexCoords pos) => GetHexGridData(pos.Q, pos.R);

    /// <inheritdoc cref="GetHexGridDataFromOffset"/>
    public HexGridData? GetHexGridData(int q, int r, int idx, int idz)
    {
        HexCoords.ToOffsetFromAxial(q, r, out var x, out var z);
        return GetHexGridDataFromOffset(x, z, idx, idz);
    }

    /// <param name="x">The cell's column.</param>
    /// <param name="y">The cell's row.</param>
    /// <param name="idx">The column of the data chunk that has the cell.</param>
    /// <param name="idz">The row of that chunk.</param>
    /// <returns>null outside the map, and on maps without tile data</returns>
    public HexGridData? GetHexGridDataFromOffset(int x, int y, int idx, int idz)
    {
        if (_gridChunkDict == null || (uint)x >= (uint)WorldMapDesc.tileResoX || (uint)y >= (uint)WorldMapDesc.tileResoZ)
            return null;
        var chunk = lastChunk;
        if (chunk == null || chunk.idX != idx || chunk.idZ != idz)
            chunk = lastChunk = GetChunk(idx, idz);
        return chunk.GetHexGridData(x % ChunkSide, y % ChunkSide);
    }

    public ushort GetMapArea(HexCoords pos) => GetMapArea(pos.Q, pos.R);

    public ushort GetMapArea(int Q, int R)
    {
        HexCoords.ToOffsetFromAxial(Q, R, out var x, out var z);
        return GetMapAreaFromOffset(x, z);
    }

    /// <returns><see cref="CommonDefine.MapConfig.Default_ProvinceID"/> outside the map</returns>
    public ushort GetMapAreaFromOffset(int x, int y)
    {
        if (MapAreaData != null)
        {
            if (MapAreaData.Has(x, y))
                return MapAreaData.GetValue(x, y);
        }
        else if (GetHexGridDataFromOffset(x, y, x / ChunkSide, y / ChunkSide) is { } cell)
        {
            return cell.idProvince;
        }
        Log.Warn("获取地图map={0} 地区超范围(x={1},y={2})", m_MapID, x, y);
        return CommonDefine.MapConfig.Default_ProvinceID;
    }

    /// <summary>Only on maps that have <see cref="MapAreaData"/>.</summary>
    public void SetMapArea(HexCoords pos, ushort idProvince)
    {
        var cell = pos.ToOffset();
        SetMapAreaFromOffset(cell.x, cell.y, idProvince);
    }

    /// <inheritdoc cref="SetMapArea"/>
    public void SetMapAreaFromOffset(int x, int z, ushort idProvince)
    {
        if (MapAreaData == null)
            return;
        if (MapAreaData.Has(x, z))
            MapAreaData.SetValue(x, z, idProvince);
        else
            Log.Error("SetMapLandformFromOffset range error from x={0} z={1}", x, z);
    }

    /// <summary>Drops the chunks that are far from the view.</summary>
    public void UpdateChunksByCameraView()
    {
        if (!HasTiles || _gridChunkDict == null)
            return;
        var view = MapTrapezoidManager.Instance;
        m_chunk_view_lf = ChunkAt(view.pointOnMap_lb);
        m_chunk_view_lr = ChunkAt(view.pointOnMap_rb);
        m_chunk_view_uf = ChunkAt(view.pointOnMap_lt);
        m_chunk_view_ur = ChunkAt(view.pointOnMap_rt);
        var min = Vector2.Min(Vector2.Min(m_chunk_view_lf, m_chunk_view_lr), Vector2.Min(m_chunk_view_uf, m_chunk_view_ur));
        var max = Vector2.Max(Vector2.Max(m_chunk_view_lf, m_chunk_view_lr), Vector2.Max(m_chunk_view_uf, m_chunk_view_ur));
        var center = m_worldMap!.QuantizeVector3ToOffset(view.pointOnMap_c);
        DropOutside(
            Math.Min(Utils.GetRoundMin(min.x, 0.1f) - m_bufferRange, (center.x - Reach) / ChunkSide),
            Math.Min(Utils.GetRoundMin(min.y, 0.1f) - m_bufferRange, (center.y - Reach) / ChunkSide),
            Math.Max(Utils.GetRoundMax(max.x, 0.1f) + m_bufferRange, (center.x + Reach) / ChunkSide + 1),
            Math.Max(Utils.GetRoundMax(max.y, 0.1f) + m_bufferRange, (center.y + Reach) / ChunkSide + 1));
    }

    public static void Destroy(HexMapData? data) => data?.Clear();

    public void Clear()
    {
        if (_gridChunkDict != null)
        {
            foreach (var chunk in _gridChunkDict.Values)
                HexGridChunkData.Destroy(chunk);
            _gridChunkDict = null;
        }
        lastChunk = null;
        freeCells.Clear();
        ResLoadManager.Instance.UnLoadConfigAsset(_mapAreaDataAssetPath, MapAreaData);
        MapAreaData = null;
        _mapAreaDataAssetPath = "";
    }

    internal HexGridData Lend() => freeCells.TryPop(out var cell) ? cell : new HexGridData();

    internal void TakeBack(HexGridData cell)
    {
        cell.Clear();
        freeCells.Push(cell);
    }

    private HexGridData? GetHexGridData(int q, int r)
    {
        HexCoords.ToOffsetFromAxial(q, r, out var x, out var z);
        return GetHexGridDataFromOffset(x, z, x / ChunkSide, z / ChunkSide);
    }

    private HexGridChunkData GetChunk(int idx, int idz)
    {
        var key = new Vector2Int(idx, idz);
        if (!_gridChunkDict!.TryGetValue(key, out var chunk))
        {
            chunk = HexGridChunkData.Create(idx, idz, ChunkSide, this);
            chunk.ImportConfig();
            _gridChunkDict.Add(key, chunk);
        }
        return chunk;
    }

    private Vector2 ChunkAt(Vector3 point)
    {
        var cell = m_worldMap!.QuantizeVector3ToOffset(point);
        return new Vector2((float)cell.x / ChunkSide, (float)cell.y / ChunkSide);
    }

    /// <summary>The upper ends don't belong to what stays.</summary>
    private void DropOutside(int xMin, int zMin, int xMax, int zMax)
    {
        foreach (var chunk in _gridChunkDict!.Values)
        {
            if (chunk.idX < xMin || chunk.idX >= xMax || chunk.idZ < zMin || chunk.idZ >= zMax)
                m_lstRecycleUnit.Add(chunk);
        }
        foreach (var chunk in m_lstRecycleUnit)
        {
            _gridChunkDict.Remove(new Vector2Int(chunk.idX, chunk.idZ));
            HexGridChunkData.Destroy(chunk);
        }
        m_lstRecycleUnit.Clear();
        lastChunk = null;
    }
}
