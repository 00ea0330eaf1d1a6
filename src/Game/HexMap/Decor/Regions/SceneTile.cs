/*
 * Ties one tile in use to its region: creation raises the region's ActiveTiles and has it add the
 * listed units, and Clear, reached by recycling, takes both back.
 */
using Brimhold.Engine;
using Quarn.Base;
using Quarn.Runtime.Collections;

namespace HexTiles;

/// <summary>A square of cells near the view. While it is there, its region keeps the units that touch it.</summary>
public class SceneTile : IClear
{
    private SceneRegion? region;
    private int[] units = [];

    public Vector2Int TileIndex { get; private set; }

    public static SceneTile Create(int tileX, int tileZ, NewSceneTileProto proto, SceneRegion region)
    {
        var tile = ClassPoolMgr.AutoCreate<SceneTile>();
        // Must be set before the units are added: they record this index, and Clear releases them
        // by it.
        tile.TileIndex = new Vector2Int(tileX, tileZ);
        (tile.region, tile.units) = (region, proto.units ?? []);
        region.ActiveTiles++;
        foreach (var createId in tile.units)
            region.AddUnit(createId, tile.TileIndex);
        return tile;
    }

    public static void Destroy(SceneTile? tile)
    {
        if (tile != null)
            ClassPoolMgr.Recycle(tile);
    }

    public void Clear()
    {
        // Null once cleared, so a second Clear can't lower ActiveTiles twice.
        if (region is null)
            return;
        foreach (var createId in units)
            region.RemoveUnit(createId, TileIndex);
        region.ActiveTiles--;
        (region, units) = (null, []);
    }
}
