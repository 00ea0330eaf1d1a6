using System;
using System.Collections.Generic;
using System.Linq;
using System.Numerics;

namespace Brimhold.Lands;

/// <summary>
/// Ponds beside the villages of the hex map: the ground is cut out along their outline, and a bank falls from there to the water that lies
/// below all of the land. They are too small for the world map.
/// </summary>
/// <param name="Tile">In the middle.</param>
/// <param name="Outline">Counter-clockwise.</param>
internal sealed record Pond(int Tile, Vector2[] Outline)
{
    private const float Radius = 12;

    /// <summary>Few: the bank's edge is uneven between two of them.</summary>
    private const int Corners = 9;

    /// <summary>Tiles to each side that must be dry and flat.</summary>
    private const int Room = 3;

    public IEnumerable<int> Water => Within(Radius);

    /// <summary>Nothing else stands there.</summary>
    public IEnumerable<int> Shore => Within(Radius + 4.5f);

    public static List<Pond> Dig(Land land, float[] rise)
    {
        var ponds = new List<Pond>();
        foreach (var village in land.Places.Where(p => p.Kind == PlaceKind.Village))
        {
            for (var i = 0; i < 6; i++)
            {
                var angle = Noise.Hash(village.Tile, i, 141) * MathF.Tau;
                var tile = village.Tile + (int)MathF.Round(5 * MathF.Cos(angle)) + (int)MathF.Round(5 * MathF.Sin(angle)) * Land.Size;
                if (!IsOpen(land, rise, tile))
                    continue;
                var middle = HexLand.PlaceOf(tile);
                ponds.Add(new Pond(tile, [.. Enumerable.Range(0, Corners).Select(corner => Corner(tile, middle, corner))]));
                break;
            }
        }
        return ponds;
    }

    private static Vector2 Corner(int tile, Vector2 middle, int corner)
    {
        var angle = corner * MathF.Tau / Corners;
        var (x, y) = (MathF.Cos(angle), MathF.Sin(angle));
        return middle + new Vector2(x, y) * Radius * (1 + 0.2f * Noise.Smooth(x * 0.9f + tile % 97, y * 0.9f, 142, 2));
    }

    private static bool IsOpen(Land land, float[] rise, int tile)
    {
        foreach (var near in Around(tile))
        {
            if ((uint)near >= rise.Length || land.Forms[near] is not (Landform.Meadow or Landform.Steppe or Landform.Hills) || rise[near] > 0
                || land.RiverTiles[near] || land.RoadTiles[near] || land.Woods[near] || land.PlaceOf[near] >= 0)
                return false;
        }
        return true;
    }

    private static IEnumerable<int> Around(int tile)
    {
        for (var y = -Room; y <= Room; y++)
        {
            for (var x = -Room; x <= Room; x++)
                yield return tile + x + y * Land.Size;
        }
    }

    private IEnumerable<int> Within(float reach) => Around(Tile).Where(t => Vector2.Distance(HexLand.PlaceOf(t), HexLand.PlaceOf(Tile)) < reach);
}
