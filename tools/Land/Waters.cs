using System;
using System.Collections.Generic;

namespace Brimhold.Lands;

/// <summary>Lets rain run down: the sea, lakes where it gathers, and rivers where enough of it flows.</summary>
internal static class Waters
{
    private const float RiverFrom = 1100;
    private const int ShortestRiver = 22;
    private const int SmallestLake = 220;

    public static List<River> Run(Land land)
    {
        var heights = land.Heights;
        var order = new int[heights.Length];
        var below = new int[heights.Length];
        var surface = new float[heights.Length];
        var count = Flood(land, order, below, surface);
        FillLakes(land, order.AsSpan(0, count), surface);
        var drained = new float[heights.Length];
        for (var i = count - 1; i >= 0; i--)
        {
            var tile = order[i];
            drained[tile] += Climate.Rain(tile);
            drained[below[tile]] += drained[tile];
        }
        return Trace(land, order.AsSpan(0, count), below, drained);
    }

    /// <summary>From the land's edge inwards, always at the lowest shore: each tile is reached from the one into which it drains.</summary>
    /// <returns>The count of land tiles in <paramref name="order"/>.</returns>
    private static int Flood(Land land, int[] order, int[] below, float[] surface)
    {
        var heights = land.Heights;
        Array.Fill(below, -1);
        var sea = new Stack<int>();
        var shores = new PriorityQueue<int, float>();
        for (var tile = 0; tile < heights.Length; tile++)
        {
            // The ocean beyond the map is deep.
            int x = tile % Land.Size, y = tile / Land.Size;
            var edge = Math.Min(Math.Min(x, Land.Size - 1 - x), Math.Min(y, Land.Size - 1 - y));
            if (edge < 80 && heights[tile] < 0)
                heights[tile] += (-4 - heights[tile]) * (1 - edge / 80f);
            if (edge > 0)
                continue;
            heights[tile] = -4;
            below[tile] = tile;
            sea.Push(tile);
        }
        while (sea.TryPop(out var tile))
        {
            land.Forms[tile] = Landform.Sea;
            surface[tile] = 0;
            if (Land.IsEdge(tile) && !TouchesInside(tile))
                continue;
            foreach (var next in Neighbours(tile))
            {
                if (below[next] >= 0)
                    continue;
                below[next] = tile;
                if (heights[next] <= 0)
                    sea.Push(next);
                else
                    shores.Enqueue(next, heights[next]);
            }
        }
        var count = 0;
        while (shores.TryDequeue(out var tile, out var level))
        {
            surface[tile] = level;
            land.Forms[tile] = Landform.Meadow;
            order[count++] = tile;
            foreach (var step in Land.Around(tile))
            {
                var next = tile + step;
                if (below[next] >= 0)
                    continue;
                below[next] = tile;
                shores.Enqueue(next, MathF.Max(heights[next], level + 0.0002f));
            }
        }
        return count;
    }

    private static bool TouchesInside(int tile) => tile % Land.Size is > 0 and < Land.Size - 1 || tile / Land.Size is > 0 and < Land.Size - 1;

    private static IEnumerable<int> Neighbours(int tile)
    {
        foreach (var step in Land.Around(tile).ToArray())
        {
            var next = tile + step;
            if ((uint)next < Land.Size * Land.Size && Math.Abs(next % Land.Size - tile % Land.Size) <= 1)
                yield return next;
        }
    }

    /// <summary>Hollows that are wide enough keep their water; the others are levelled.</summary>
    private static void FillLakes(Land land, ReadOnlySpan<int> order, float[] surface)
    {
        var seen = new HashSet<int>();
        var found = new List<int>();
        foreach (var first in order)
        {
            if (surface[first] - land.Heights[first] < 0.1f || !seen.Add(first))
                continue;
            found.Clear();
            found.Add(first);
            for (var i = 0; i < found.Count; i++)
            {
                foreach (var step in Land.Around(found[i]))
                {
                    var next = found[i] + step;
                    if (surface[next] - land.Heights[next] >= 0.02f && land.Forms[next] != Landform.Sea && seen.Add(next))
                        found.Add(next);
                }
            }
            if (found.Count < SmallestLake)
                continue;
            foreach (var tile in found)
                land.Forms[tile] = Landform.Lake;
        }
        foreach (var tile in order)
            land.Heights[tile] = surface[tile];
    }

    private static List<River> Trace(Land land, ReadOnlySpan<int> order, int[] below, float[] drained)
    {
        // How far a drop has come at most decides which arm of a fork keeps the name.
        var length = new int[below.Length];
        var springs = new List<int>();
        for (var i = order.Length - 1; i >= 0; i--)
        {
            var tile = order[i];
            if (drained[tile] < RiverFrom)
                continue;
            if (length[tile] == 0)
                springs.Add(tile);
            length[below[tile]] = Math.Max(length[below[tile]], length[tile] + 1);
        }
        var ways = new Dictionary<int, int>(springs.Count);
        foreach (var spring in springs)
        {
            var steps = 0;
            for (var tile = spring; land.Forms[tile] != Landform.Sea; tile = below[tile])
                steps++;
            ways[spring] = steps;
        }
        springs.Sort((a, b) => ways[a] != ways[b] ? ways[b].CompareTo(ways[a]) : a.CompareTo(b));
        var rivers = new List<River>();
        var tiles = new List<int>();
        var taken = new HashSet<int>();
        foreach (var spring in springs)
        {
            tiles.Clear();
            var tile = spring;
            for (; land.Forms[tile] != Landform.Sea && !taken.Contains(tile); tile = below[tile])
                tiles.Add(tile);
            tiles.Add(tile);
            if (tiles.Count < ShortestRiver)
                continue;
            var widths = new float[tiles.Count];
            for (var i = 0; i < widths.Length; i++)
            {
                var at = i == widths.Length - 1 ? tiles[Math.Max(i - 1, 0)] : tiles[i];
                widths[i] = 0.25f + 0.0055f * MathF.Sqrt(drained[at]);
                if (land.Forms[tiles[i]] != Landform.Sea)
                    taken.Add(tiles[i]);
                if (!IsWater(land.Forms[tiles[i]]))
                    land.RiverTiles[tiles[i]] = true;
            }
            rivers.Add(new River([.. tiles], widths));
        }
        return rivers;
    }

    private static bool IsWater(Landform form) => form <= Landform.Lake;
}
