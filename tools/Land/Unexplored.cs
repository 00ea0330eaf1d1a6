using System.Collections.Generic;
using System.Globalization;
using System.IO;
using System.Linq;
using System.Text;

namespace Brimhold.Lands;

/// <summary>
/// Writes for the scripts which land nobody has explored: <c>require "unexplored"</c>. That is what no alliance holds, but for the province
/// where the player lives and those around it. Fog lies on squares of tiles, also at sea, where it belongs to the nearest province.
/// </summary>
internal static class Unexplored
{
    private const int Square = 5, Side = Land.Size / Square;

    /// <summary>Squares from a coast to open water.</summary>
    private const int Offshore = 9;

    public static void Write(Land land, string folder)
    {
        var provinces = ProvinceOfSquares(land);
        var runs = Enumerable.Range(0, land.Provinces.Count).Select(_ => new List<int>()).ToArray();
        for (int first = 0, next; first < provinces.Length; first = next)
        {
            for (next = first + 1; next < provinces.Length && provinces[next] == provinces[first] && next % Side != 0; next++)
            {
            }
            runs[provinces[first]].AddRange([first, next - first]);
        }
        var home = land.ProvinceOf[land.Places[0].Tile];
        var text = new StringBuilder();
        text.Append(CultureInfo.InvariantCulture, $$"""
            -- Provinces that lie in fog, by their number: those beside them, and their squares row by row, as first and count.
            local fog = { side = {{Side}}, square = {{Square}}, provinces = {} }
            local p = fog.provinces

            """);
        for (var i = 1; i < runs.Length; i++)
        {
            if (land.Provinces[i].Alliance == 0 && i != home && !land.Provinces[i].Neighbours.Contains(home) && runs[i].Count > 0)
                text.Append($"p[{i}]={{beside={{{string.Join(',', land.Provinces[i].Neighbours.Order())}}},squares={{{string.Join(',', runs[i])}}}}}\n");
        }
        text.Append("return fog\n");
        File.WriteAllText(Path.Combine(folder, "unexplored.lua"), text.ToString());
    }

    private static int[] ProvinceOfSquares(Land land)
    {
        var provinces = new int[Side * Side];
        var away = new int[provinces.Length];
        var queue = new Queue<int>();
        for (var i = 0; i < provinces.Length; i++)
        {
            provinces[i] = land.ProvinceOf[i % Side * Square + Square / 2 + (i / Side * Square + Square / 2) * Land.Size];
            if (provinces[i] > 0)
                queue.Enqueue(i);
        }
        while (queue.TryDequeue(out var from))
        {
            Spread(from, from - 1, from % Side > 0);
            Spread(from, from + 1, from % Side < Side - 1);
            Spread(from, from - Side, from >= Side);
            Spread(from, from + Side, from < provinces.Length - Side);
        }
        return provinces;

        void Spread(int from, int to, bool isOnMap)
        {
            if (!isOnMap || provinces[to] > 0 || away[from] == Offshore)
                return;
            (provinces[to], away[to]) = (provinces[from], away[from] + 1);
            queue.Enqueue(to);
        }
    }
}
