namespace HexTiles;

public partial class HexTileMap
{
    /// <summary>How the cells of the present map lie; the last one's until a new map's profile has arrived.</summary>
    public static MapCellLayout MapCellLayout { get; set; }
}
