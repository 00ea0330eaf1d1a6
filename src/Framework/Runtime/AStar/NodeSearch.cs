using System;
using System.Collections.Generic;

namespace Quarn.Runtime.Driving.AStar;

/// <summary>
/// The search behind <see cref="AStar"/> and <see cref="AStarJobSystem"/>: eight ways, also past blocked corners.
/// It only reads the map, so several can run on one map at a time, and keeps its storage for the next search.
/// </summary>
internal sealed class NodeSearch
{
    private const int Straight = 10, Diagonal = 14;

    /// <summary>The cell is blocked, has no node, or is done.</summary>
    private const int Closed = -1;

    /// <param name="Before">The parent's index in the cache.</param>
    /// <param name="Place">The slot in the open list.</param>
    public record struct NodeCache(Node Node, Node? Parent, int Before, short GCost, short HCost, int Place);

    /// <param name="Run">The search that wrote it: one of an earlier search counts as unknown, so that nothing must be cleared.</param>
    /// <param name="Index">Of the cell's node in the cache, or <see cref="Closed"/>.</param>
    private record struct Cell(int Run, int Index);

    private record struct OpenNode(int Index, int FCost);

    private Cell[] cells = [];
    private int run;
    private NodeCache[] cache = new NodeCache[32];
    private int count;

    // The first one is taken out by moving the beginning, so nobody's slot changes.
    private OpenNode[] open = new OpenNode[32];
    private int first, end;

    /// <summary>All nodes that the last search has touched.</summary>
    public ReadOnlySpan<NodeCache> Touched => cache.AsSpan(0, count);

    /// <summary>Adds the way from the first step to the goal to <paramref name="path"/>.</summary>
    /// <returns>false when there is none.</returns>
    public bool Run(Dictionary<int, Node> map, Node start, Node goal, int mapLength, int mapWidth, List<Node> path)
    {
        Reset();
        if (!start.Walkable || !goal.Walkable)
            return false;
        if (cells.Length < mapLength * mapWidth)
            (cells, run) = (new Cell[mapLength * mapWidth], 0);
        run++;
        Open(new NodeCache(start, null, 0, 0, 0, 0));
        while (first < end)
        {
            var index = open[first++].Index;
            var node = cache[index].Node;
            if (node.ID == goal.ID)
            {
                Trace(index, path);
                return true;
            }
            int x = node.X, y = node.Y;
            if ((uint)x < (uint)mapLength && (uint)y < (uint)mapWidth)
                cells[x + mapLength * y] = new Cell(run, Closed);
            int lastX = Math.Min(x + 1, mapLength - 1), lastY = Math.Min(y + 1, mapWidth - 1);
            for (var nextX = Math.Max(x - 1, 0); nextX <= lastX; nextX++)
            {
                for (var nextY = Math.Max(y - 1, 0); nextY <= lastY; nextY++)
                {
                    var key = nextX + mapLength * nextY;
                    var cell = cells[key];
                    var steps = nextX == x || nextY == y ? Straight : Diagonal;
                    if (cell.Run != run)
                        Discover(map, key, index, steps, goal);
                    else if (cell.Index != Closed)
                        Improve(cell.Index, index, steps);
                }
            }
        }
        return false;
    }

    private void Discover(Dictionary<int, Node> map, int key, int from, int steps, Node goal)
    {
        if (!map.TryGetValue(key, out var next) || !next.Walkable)
        {
            cells[key] = new Cell(run, Closed);
            return;
        }
        cells[key] = new Cell(run, count);
        ref var before = ref cache[from];
        Open(new NodeCache(next, before.Node, from, CostOf(before.GCost, next, steps), Estimate(next, goal), end));
    }

    private void Improve(int index, int from, int steps)
    {
        ref var known = ref cache[index];
        ref var before = ref cache[from];
        var cost = CostOf(before.GCost, known.Node, steps);
        if (cost >= known.GCost)
            return;
        (known.GCost, known.Parent, known.Before) = (cost, before.Node, from);
        open[known.Place].FCost = cost + known.HCost;
        SiftUp(known.Place);
    }

    private void Open(in NodeCache entry)
    {
        if (count == cache.Length)
        {
            Array.Resize(ref cache, count * 2);
            Array.Resize(ref open, count * 2); // a node is opened once
        }
        cache[count] = entry;
        open[end++] = new OpenNode(count++, entry.GCost + entry.HCost);
        SiftUp(end - 1);
    }

    /// <summary>
    /// Lets the smaller of two children change places with a dearer parent. Since the first entry is taken out by moving all others up,
    /// this is not quite a heap; the order in which equal ways are found depends on it.
    /// </summary>
    private void SiftUp(int slot)
    {
        var waiting = open.AsSpan(first, end - first);
        var place = slot - first;
        while (place > 0)
        {
            var parent = (place - 1) / 2;
            var child = 2 * parent + 1;
            if (child + 1 < waiting.Length && waiting[child + 1].FCost < waiting[child].FCost)
                child++;
            if (waiting[child].FCost >= waiting[parent].FCost)
                return;
            (waiting[parent], waiting[child]) = (waiting[child], waiting[parent]);
            cache[waiting[parent].Index].Place = first + parent;
            cache[waiting[child].Index].Place = first + child;
            place = parent;
        }
    }

    private void Trace(int step, List<Node> path)
    {
        // The first in the cache is the start.
        for (; step != 0; step = cache[step].Before)
            path.Add(cache[step].Node);
        path.Reverse();
    }

    /// <summary>Lets go of the last map.</summary>
    public void Reset()
    {
        Array.Clear(cache, 0, count);
        count = first = end = 0;
    }

    private static short Estimate(Node a, Node b)
    {
        var x = Math.Abs(a.X - b.X);
        var y = Math.Abs(a.Y - b.Y);
        return Cap(Diagonal * Math.Min(x, y) + Straight * Math.Abs(x - y));
    }

    private static short CostOf(int before, Node next, int steps) => Cap(before + steps * next.TerrainCost / 10);

    /// <summary>Costs beyond the range of 16 bits stay at its end instead of turning negative, which would make them the best.</summary>
    private static short Cap(int cost) => (short)Math.Min(cost, short.MaxValue);
}
