using System;
using System.Collections.Generic;
using System.Runtime.InteropServices;
using Brimhold.Engine;

namespace HexTiles;

/// <summary>
/// Shows what stands on the cells around the view's centre, and remembers the cells' marks. Cells are found by the key that
/// <see cref="Utils.MakeBitInt(int, int)"/> makes of column and row.
/// </summary>
public class HexGridMapLayer : HexMapLayer
{
    private readonly Dictionary<int, int> _tileStatusDict = [];
    private readonly Dictionary<int, GridShowUnit> _gridUnitDict = [];
    private readonly List<int> _delGridList = [];
    private MapViewChunk? _viewChunk;

    /// <summary>The present map's.</summary>
    public static HexGridMapLayer? Instance { get; private set; }

    public IReadOnlyDictionary<int, GridShowUnit> GridUnitDict => _gridUnitDict;

    public static HexGridMapLayer Create(HexTileMap worldMap, float buffRange) =>
        Instance = Create<HexGridMapLayer>(worldMap, "Layer - GridRes", buffRange);

    public override void SetVisible(bool isShow)
    {
        isVisible = isShow;
        if (isShow)
            UpdateChunksByCameraView(true);
        GameObject.SetActive(isShow);
    }

    /// <param name="bForce">Reads the cells anew: while the layer was hidden, the map may have dropped their data.</param>
    public override void UpdateChunksByCameraView(bool bForce)
    {
        if (worldMap.CurrentProfile is not { } profile)
            return;
        var view = MapTrapezoidManager.Instance;
        var center = view.HexCoordsOnMap_c;
        HexCoords.ToOffsetFromAxial(center.Q, center.R, out var centerX, out var centerZ);
        var (range, buffer) = (CommonDefine.MapConfig.MapLod2Range, (int)BufferRange);
        var (minX, maxX) = (Math.Max(centerX - range, -buffer), Math.Min(centerX + range, profile.mapWidth + buffer - 1));
        var (minZ, maxZ) = (Math.Max(centerZ - range, -buffer), Math.Min(centerZ + range, profile.mapHeight + buffer - 1));
        RemoveUnitsOutside(minX, maxX, minZ, maxZ);
        for (var x = minX; x <= maxX; x++)
        {
            for (var z = minZ; z <= maxZ; z++)
                AddUnit(x, z, bForce);
        }
        var root = GetCell(Utils.MakeBitInt(centerX, centerZ));
        foreach (var unit in _gridUnitDict.Values)
        {
            // When the view's centre lies outside the map, no cell counts as seen.
            var isSeen = root != null && (unit == root || view.PointInView(unit.Pos));
            unit.SetLodType(isSeen ? MapLodType.MAP_LOD_1 : MapLodType.MAP_LOD_2);
        }
    }

    public override void MapUpdate(bool bForce)
    {
        var center = MapTrapezoidManager.Instance.HexCoordsOnMap_c;
        ReadAhead(center);
        if (_viewChunk != null)
            _viewChunk.Refresh(center);
    }

    public GridShowUnit? GetCell(int key) => _gridUnitDict.GetValueOrDefault(key);

    /// <param name="status">Bits of <see cref="HexTileStatus"/>.</param>
    /// <returns>whether the cell has any of them</returns>
    public bool GetTileStatus(int q, int r, int status) => (_tileStatusDict.GetValueOrDefault(KeyOf(q, r)) & status) != 0;

    /// <returns>whether the cell's bits have changed</returns>
    public bool SetTileStatus(int q, int r, int status, bool bAdd)
    {
        var key = KeyOf(q, r);
        ref var bits = ref CollectionsMarshal.GetValueRefOrAddDefault(_tileStatusDict, key, out _);
        var old = bits;
        var now = bits = bAdd ? old | status : old & ~status;
        if (now == old)
            return false;
        if (GetCell(key) is { } unit)
        {
            unit.ApplyData(mapData?.GetHexGridData(unit.HexPos));
            unit.RefreshStatus(now);
        }
        return true;
    }

    /// <summary>From now on, cells are also drawn for the view from far above.</summary>
    public void CreateMapViewChunk(Transform parent) =>
        _viewChunk = MapViewChunk.Create(worldMap, parent, CommonDefine.MapConfig.MapLod2Range);

    public void DestroyMapViewChunk()
    {
        if (_viewChunk != null)
            Utils.Destroy(_viewChunk.GameObject);
        _viewChunk = null;
    }

    public override void Release()
    {
        foreach (var unit in _gridUnitDict.Values)
            GridShowUnit.Destroy(unit);
        _gridUnitDict.Clear();
    }

    protected override void OnDestroy()
    {
        Release();
        DestroyMapViewChunk();
        if (ReferenceEquals(Instance, this))
            Instance = null;
    }

    private static int KeyOf(int q, int r)
    {
        HexCoords.ToOffsetFromAxial(q, r, out var x, out var z);
        return Utils.MakeBitInt(x, z);
    }

    /// <summary>Looks at one corner a frame. Where several data chunks meet, they would all be read in the same one otherwise.</summary>
    private void ReadAhead(HexCoords center)
    {
        HexCoords.ToOffsetFromAxial(center.Q, center.R, out var x, out var z);
        var reach = HexMapData.Reach;
        x += (Time.FrameCount & 1) == 0 ? reach : -reach;
        z += (Time.FrameCount & 2) == 0 ? reach : -reach;
        mapData?.GetHexGridData(HexCoords.CreateFromOffset(x, z));
    }

    private void RemoveUnitsOutside(int minX, int maxX, int minZ, int maxZ)
    {
        foreach (var (key, unit) in _gridUnitDict)
        {
            if (unit.GridIsOutRangle(minX, maxX, minZ, maxZ))
                _delGridList.Add(key);
        }
        foreach (var key in _delGridList)
        {
            _gridUnitDict.Remove(key, out var unit);
            GridShowUnit.Destroy(unit);
        }
        _delGridList.Clear();
    }

    private void AddUnit(int x, int z, bool readsAnew)
    {
        var key = Utils.MakeBitInt(x, z);
        ref var unit = ref CollectionsMarshal.GetValueRefOrAddDefault(_gridUnitDict, key, out var isThere);
        if (isThere && !readsAnew)
            return;
        var (idx, idz) = (x / CommonDefine.MapConfig.chunkDataTileCnt, z / CommonDefine.MapConfig.chunkDataTileCnt);
        unit ??= GridShowUnit.Create(Transform, _viewChunk, x, z, idx, idz, _tileStatusDict.GetValueOrDefault(key));
        unit.ApplyData(mapData?.GetHexGridDataFromOffset(x, z, idx, idz));
    }
}
