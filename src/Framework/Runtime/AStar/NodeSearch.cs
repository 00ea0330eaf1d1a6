using System;
using System.Collections.Generic;

namespace Quarn.Runtime.Driving.AStar;

/// <summary>
/// The search behind <see cref="AStar"/> and <see cref="AStarJobSystem"/>: eight ways, also past blocked corners.
/// It only reads the map, so several can run on one map at a time, and keeps its storage for the next search.
/// </summary>
internal sealed class NodeSearch
{
    private const short Normal = 10; // terrain cost, and the length of a straight step
    private const int Diagonal = 14;
    private const int Closed = -1;

    /// <param name="Place">The slot in the open list, or <see cref="Closed"/>.</param>
    public record struct NodeCache(Node Node, Node? Parent, short GCost, short HCost, int Place)
    {
        public readonly int FCost => GCost + HCost;
    }

    private readonly Dictionary<int, int> found = new(32); // a node's id → its index in the cache
    private NodeCache[] cache = new NodeCache[32];

    // Indexes into the cache. The first one is taken out by moving the beginning, so nobody's slot changes.
    private int[] open = new int[32];
    private int first, end;

    /// <summary>All nodes that the last search has touched.</summary>
    public ReadOnlySpan<NodeCache> Touched => cache.AsSpan(0, found.Count);

    /// <summary>Adds the way from the first step to the goal to <paramref name="path"/>.</summary>
    /// <returns>false when there is none.</returns>
    public bool Run(Dictionary<int, Node> map, Node start, Node goal, int mapLength, int mapWidth, List<Node> path)
    {
        Reset();
        if (!start.Walkable || !goal.Walkable)
            return false;
        Open(new NodeCache(start, null, 0, 0, 0));
        while (first < end)
        {
            var index = open[first++];
            cache[index].Place = Closed;
            var current = cache[index];
            if (current.Node.ID == goal.ID)
            {
                Trace(current, start, path);
                return true;
            }
            for (var x = current.Node.X - 1; x <= current.Node.X + 1; x++)
            {
                for (var y = current.Node.Y - 1; y <= current.Node.Y + 1; y++)
                {
                    if ((uint)x < (uint)mapLength && (uint)y < (uint)mapWidth
                        && map.TryGetValue(x + mapLength * y, out var next) && next.Walkable && next != current.Node)
                        Visit(next, current, goal);
                }
            }
        }
        return false;
    }

    private void Visit(Node next, in NodeCache current, Node goal)
    {
        var known = found.TryGetValue(next.ID, out var index);
        if (known && cache[index].Place == Closed)
            return;
        var cost = Cap(current.GCost + Distance(current.Node, next, next.TerrainCost));
        if (!known)
            Open(new NodeCache(next, current.Node, cost, Distance(next, goal, Normal), end));
        else if (cost < cache[index].GCost)
        {
            cache[index].GCost = cost;
            cache[index].Parent = current.Node;
            SiftUp(cache[index].Place);
        }
    }

    private void Open(in NodeCache entry)
    {
        var index = found.Count;
        if (index == cache.Length)
        {
            Array.Resize(ref cache, index * 2);
            Array.Resize(ref open, index * 2); // a node is opened once
        }
        found.Add(entry.Node.ID, index);
        cache[index] = entry;
        open[end++] = index;
        SiftUp(end - 1);
    }

    /// <summary>
    /// Lets the smaller of two children change places with a dearer parent. Since the first entry is taken out by moving all others up,
    /// this is not quite a heap; the order in which equal ways are found depends on it.
    /// </summary>
    private void SiftUp(int slot)
    {
        var place = slot - first;
        while (place > 0)
        {
            var parent = first + (place - 1) / 2;
            var child = parent + (place - 1) / 2 + 1;
            if (child + 1 < end && Cost(child + 1) < Cost(child))
                child++;
            if (Cost(child) >= Cost(parent))
                return;
            (open[parent], open[child]) = (open[child], open[parent]);
            cache[open[parent]].Place = parent;
            cache[open[child]].Place = child;
            place = parent - first;
        }
    }

    private int Cost(int slot) => cache[open[slot]].FCost;

    private void Trace(NodeCache step, Node start, List<Node> path)
    {
        while (step.Node.ID != start.ID)
        {
            path.Add(step.Node);
            step = cache[found[step.Parent!.ID]];
        }
        path.Reverse();
    }

    /// <summary>Lets go of the last map.</summary>
    public void Reset()
    {
        Array.Clear(cache, 0, found.Count);
        found.Clear();
        first = end = 0;
    }

    private static short Distance(Node a, Node b, short terrainCost)
    {
        var x = Math.Abs(a.X - b.X);
        var y = Math.Abs(a.Y - b.Y);
        var steps = Diagonal * Math.Min(x, y) + Normal * Math.Abs(x - y);
        return Cap((long)steps * terrainCost / 10);
    }

    /// <summary>Costs beyond the range of 16 bits stay at its end instead of turning negative, which would make them the best.</summary>
    private static short Cap(long cost) => (short)Math.Min(cost, short.MaxValue);
}
