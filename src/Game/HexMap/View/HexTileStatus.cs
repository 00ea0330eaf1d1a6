using System.Collections.Generic;

namespace HexTiles;

/// <summary>How near a cell is shown.</summary>
public enum MapLodType
{
    /// <summary>In view, with all that stands on it.</summary>
    MAP_LOD_1 = 0,
    MAP_LOD_2 = 1,

    /// <summary>Not shown.</summary>
    MAP_LOD_3 = 2,
    MAP_MAX_LOD = MAP_LOD_3,
}

/// <summary>Keeps marks of cells, several bits for each.</summary>
public class HexTileStatus
{
    /// <summary>The cell is left out of the view from far above.</summary>
    public const int TILE_STATUS_MAP_VIEW = 1;

    /// <summary>Something that isn't part of the land stands on the cell, so nothing else is shown there.</summary>
    public const int TILE_STATUS_COVER = 2;

    private readonly Dictionary<HexCoords, int> m_dicTileStatus = [];
    private HexTileMap? m_map;

    public static HexTileStatus Create(HexTileMap map)
    {
        var made = new HexTileStatus();
        made.Init(map);
        return made;
    }

    public void Init(HexTileMap map) => m_map = map;

    public void Release()
    {
        m_map = null;
        m_dicTileStatus.Clear();
    }

    /// <returns>whether the cell has any of these bits</returns>
    public bool GetTileStatus(HexCoords hex, int status) => (m_dicTileStatus.GetValueOrDefault(hex) & status) != 0;

    /// <returns>whether the cell's bits have changed</returns>
    public bool SetTileStatus(HexCoords hex, int status, bool bAdd)
    {
        var old = m_dicTileStatus.GetValueOrDefault(hex);
        var bits = bAdd ? old | status : old & ~status;
        m_dicTileStatus[hex] = bits;
        return bits != old;
    }
}
