using System;
using System.Linq;

namespace Brimhold.Lands;

/// <summary>What the world map needs to draw the borders of provinces as smooth lines, although they follow tiles.</summary>
internal static class Borders
{
    /// <summary>How much the tiles around one count, by their distance in columns and in rows.</summary>
    private static readonly int[] weights = [20, 15, 6, 1];

    private const int Reach = 3;

    /// <summary>A number for each province that none of its neighbours has. 0 is the sea's.</summary>
    public static byte[] Signs(Land land)
    {
        var signs = new byte[land.Provinces.Count];
        for (var province = 1; province < signs.Length; province++)
        {
            var taken = land.Provinces[province].Neighbours.Select(n => signs[n]).ToHashSet();
            while (taken.Contains(++signs[province]))
            {
            }
        }
        return signs;
    }

    /// <summary>
    /// How much of the land around a tile is its own province's, less what the strongest other one has there: 1 far from any border, and
    /// 0 on the line that rounds its steps. The sea counts for nobody.
    /// </summary>
    public static float Share(Land land, int tile)
    {
        int own = land.ProvinceOf[tile], x = tile % Land.Size, y = tile / Land.Size;
        if (own == 0 || x < Reach || y < Reach || x >= Land.Size - Reach || y >= Land.Size - Reach || IsInside(land, tile, own))
            return 1;
        Span<(int Province, int Weight)> others = stackalloc (int, int)[49];
        int count = 0, ours = 0, all = 0;
        for (var j = -Reach; j <= Reach; j++)
        {
            for (var i = -Reach; i <= Reach; i++)
            {
                var province = land.ProvinceOf[tile + i + j * Land.Size];
                var weight = weights[Math.Abs(i)] * weights[Math.Abs(j)];
                if (province == 0)
                    continue;
                all += weight;
                if (province == own)
                {
                    ours += weight;
                    continue;
                }
                var at = 0;
                while (at < count && others[at].Province != province)
                    at++;
                if (at == count)
                    others[count++] = (province, 0);
                others[at].Weight += weight;
            }
        }
        var strongest = 0;
        foreach (var (_, weight) in others[..count])
            strongest = Math.Max(strongest, weight);
        return (ours - strongest) / (float)all;
    }

    private static bool IsInside(Land land, int tile, int own)
    {
        for (var j = -Reach; j <= Reach; j++)
        {
            var row = land.ProvinceOf.AsSpan(tile - Reach + j * Land.Size, 2 * Reach + 1);
            if (row.ContainsAnyExcept((ushort)own))
                return false;
        }
        return true;
    }
}
