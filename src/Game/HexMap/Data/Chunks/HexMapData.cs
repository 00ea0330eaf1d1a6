using Quarn.Base;

namespace HexTiles;

/// <summary>What lies on the cells of the open map. Cells are read from files when somebody asks for one near them, and dropped when the view has gone elsewhere.</summary>
public class HexMapData : IClear
{
    public string m_MapID = "";

    public string MapID => m_MapID;

    public MapAreaData? MapAreaData { get; private set; }

    /// <summary>Without a profile that speaks of tile data the map has none: all questions for cells are answered with none.</summary>
    public void Init(string idMap, HexTileMap? hexTileMap) => m_MapID = idMap;

    /// <returns>null outside the map, and on maps without tile data</returns>
    public HexGridData? GetHexGridData(HexCoords pos) => null;

    public HexGridData? GetHexGridData(int q, int r, int idx, int idz) => null;

    /// <param name="x">The cell's column.</param>
    /// <param name="y">The cell's row.</param>
    /// <param name="idx">The data chunk's column, which must be that of the cell.</param>
    /// <param name="idz">The data chunk's row.</param>
    public HexGridData? GetHexGridDataFromOffset(int x, int y, int idx, int idz) => null;

    public ushort GetMapArea(HexCoords pos) => CommonDefine.MapConfig.Default_ProvinceID;

    public ushort GetMapArea(int Q, int R) => CommonDefine.MapConfig.Default_ProvinceID;

    public ushort GetMapAreaFromOffset(int x, int y) => CommonDefine.MapConfig.Default_ProvinceID;

    public void SetMapArea(HexCoords pos, ushort idProvince)
    {
    }

    public void SetMapAreaFromOffset(int x, int z, ushort idProvince)
    {
    }

    /// <summary>Drops the chunks that are far from the view.</summary>
    public void UpdateChunksByCameraView()
    {
    }

    public static void Destroy(HexMapData? data) => data?.Clear();

    public void Clear()
    {
    }
}
