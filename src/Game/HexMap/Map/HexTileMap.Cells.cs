using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Runtime;

namespace HexTiles;

// What lies on cells, and how they are marked. Without the layer that a question is for, the answer is "no" and nothing is marked.
public partial class HexTileMap
{
    /// <summary>How far a city's cells can lie from each other.</summary>
    private const int CityRange = 4;

    private List<Vector2Int>? _posCacheLst;

    private OutlineLayer? Outlines => GetMapLayer(LayerType.OutLine) as OutlineLayer;

    private HexGridMapLayer? Units => GetMapLayer(LayerType.Res) as HexGridMapLayer;

    /// <summary>The data of a cell; for a city's cell that of the city's centre.</summary>
    public HexGridData? GetFieldInfoByHex(int q, int r)
    {
        var cell = HexCoords.CreateFromQR(q, r);
        var data = GetData(cell);
        if (data is not { tileType: TileType.City })
            return data;
        foreach (var near in cell.CoordinateRange(CityRange))
        {
            if (GetData(near) is { tileType: TileType.City, isBuildingCenter: 1 } center && center.idBuilding == data.idBuilding)
                return center;
        }
        return data;
    }

    public HexGridData? GetFieldInfoByWorld(Vector3 position)
    {
        var cell = QuantizeVector3ToHexCoords(position);
        return GetFieldInfoByHex(cell.Q, cell.R);
    }

    public MapLandformType GetMapLandform(HexCoords cell) => (MapLandformType)(GetData(cell)?.surfaceMap ?? 0);

    public ushort GetFieldProvince(int q, int r) => HexMapData?.GetMapArea(q, r) ?? CommonDefine.MapConfig.Default_ProvinceID;

    /// <summary>A landform that at least so many free cells around the view's centre have, else -1.</summary>
    public int GetLandFormInView(int viewRadius, int num)
    {
        Span<int> counts = stackalloc int[byte.MaxValue + 1];
        Span<byte> found = stackalloc byte[byte.MaxValue + 1];
        counts.Clear();
        var kinds = 0;
        foreach (var cell in MapTrapezoidManager.Instance.HexCoordsOnMap_c.CoordinateRange(viewRadius))
        {
            if (GetData(cell) is not { LogicTileType: TileType.NormalTile or TileType.Road } data)
                continue;
            if (GetTileStatus(cell, HexTileStatus.TILE_STATUS_COVER))
                continue;
            if (counts[data.surfaceMap]++ == 0)
                found[kinds++] = data.surfaceMap;
        }
        foreach (var landform in found[..kinds])
        {
            if (counts[landform] >= num)
                return landform;
        }
        return -1;
    }

    /// <summary>The cells in view, as steps (q, r) from the view's centre. The next call fills the same list anew.</summary>
    public List<Vector2Int> GetVisibleGrids()
    {
        _posCacheLst ??= [];
        _posCacheLst.Clear();
        if (Units is not { } layer)
        {
            Log.Warn("地图GridLayer还未初始化，拿不到数据");
            return _posCacheLst;
        }
        var center = MapTrapezoidManager.Instance.HexCoordsOnMap_c;
        foreach (var unit in layer.GridUnitDict.Values)
        {
            if (unit.LodType == MapLodType.MAP_LOD_1)
                _posCacheLst.Add(new Vector2Int(unit.HexPos.Q - center.Q, unit.HexPos.R - center.R));
        }
        return _posCacheLst;
    }

    /// <param name="type">One of the highlights of <see cref="OutlineObject"/>.</param>
    /// <param name="isReset">Forgets first what this highlight has shown.</param>
    public void SetTileHighLight(ushort type, int q, int r, bool isShow, int range, bool isReset) =>
        Outlines?.SetTileHighLightAt(type, HexCoords.CreateFromQR(q, r).CoordinateRange(range), isShow, isReset);

    public void SetTileHighLight(ushort type, List<HexCoords>? lstPos, bool isShow, bool isReset) =>
        Outlines?.SetTileHighLightAt(type, lstPos, isShow, isReset);

    public bool IsTileHighLight(ushort type, HexCoords cell) => Outlines?.IsTileHighLightAt(type, cell) ?? false;

    public void OnSelectTile()
    {
        if (SelectedTile != HexCoords.zero)
            SetTileHighLight(OutlineObject.TYPE_SELECT, SelectedTile.Q, SelectedTile.R, isShow: true, range: 0, isReset: true);
    }

    /// <param name="status">Bits of <see cref="HexTileStatus"/>; any of them will do.</param>
    public bool GetTileStatus(HexCoords cell, int status) => Units?.GetTileStatus(cell.Q, cell.R, status) ?? false;

    /// <param name="lstPos">When the first one is a city's cell, the list is filled with all cells of that city instead.</param>
    /// <param name="tileStatus">Bits of <see cref="HexTileStatus"/>.</param>
    /// <param name="bAdd">Sets the bits, else clears them.</param>
    public void SetTileStatus(List<HexCoords> lstPos, int tileStatus, bool bAdd)
    {
        if (Units is not { } layer)
            return;
        if (lstPos.Count > 0 && GetData(lstPos[0]) is { tileType: TileType.City } city)
        {
            var cells = lstPos[0].CoordinateRange(CityRange);
            lstPos.Clear();
            foreach (var cell in cells)
            {
                if (GetData(cell) is { tileType: TileType.City } part && part.idBuilding == city.idBuilding)
                    lstPos.Add(cell);
            }
        }
        foreach (var cell in lstPos)
            layer.SetTileStatus(cell.Q, cell.R, tileStatus, bAdd);
    }

    /// <summary>Marks the cells around one as those that the view from far above leaves out.</summary>
    public void SetMapViewStatus(int q, int r, int range, bool bAdd)
    {
        if (Units is not { } layer)
            return;
        foreach (var cell in HexCoords.CreateFromQR(q, r).CoordinateRange(range))
            layer.SetTileStatus(cell.Q, cell.R, HexTileStatus.TILE_STATUS_MAP_VIEW, bAdd);
    }

    private HexGridData? GetData(HexCoords cell) => HexMapData?.GetHexGridData(cell);
}
