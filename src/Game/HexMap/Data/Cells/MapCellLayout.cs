namespace HexTiles;

/// <summary>How the map's cells lie. Counting, distances and neighbours follow it, see <see cref="HexTileMap.MapCellLayout"/>.</summary>
public enum MapCellLayout
{
    /// <summary>Hexagons with a corner at the top, in rows along x. Odd rows are shifted by half a cell towards +x.</summary>
    Hex = 0,
    HexRect = 1,

    /// <summary>Squares, each with eight neighbours.</summary>
    Rectangle = 2,
}
