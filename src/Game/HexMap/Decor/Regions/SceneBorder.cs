using Quarn.Runtime.Collections;

namespace HexTiles;

/// <summary>The sides of the map. The strips at the top and at the bottom have the corners.</summary>
public enum SceneBorderSide
{
    Left = 0,
    Top = 1,
    Right = 2,
    Bottom = 3,
}

/// <summary>The plants of the strip beyond one side of the map.</summary>
public class SceneBorder : SceneRegion
{
    public static SceneBorder Create(SceneRegionLayer layer, SceneBorderSide side)
    {
        var border = ClassPoolMgr.AutoCreate<SceneBorder>();
        border.Open(layer, TilesOf(side), CommonDefine.PathConfig.GetBorderCfg(layer.worldMap.MapID, (int)side, bBinary: true));
        return border;
    }

    /// <returns>false for a tile on the map and for one beyond the strips</returns>
    public static bool GetSceneBorderSide(int x, int z, out SceneBorderSide side)
    {
        for (side = SceneBorderSide.Left; side <= SceneBorderSide.Bottom; side++)
        {
            if (TilesOf(side).Overlaps(new TileRange(x, z, x, z)))
                return true;
        }
        return false;
    }

    private static TileRange TilesOf(SceneBorderSide side)
    {
        var (all, map) = (SceneRegionLayer.AllTiles, SceneRegionLayer.MapTiles);
        return side switch
        {
            SceneBorderSide.Left => map with { MinX = all.MinX, MaxX = map.MinX - 1 },
            SceneBorderSide.Top => all with { MinZ = map.MaxZ + 1 },
            SceneBorderSide.Right => map with { MinX = map.MaxX + 1, MaxX = all.MaxX },
            _ => all with { MaxZ = map.MinZ - 1 },
        };
    }
}
