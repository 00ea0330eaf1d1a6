using System;

namespace Brimhold.Engine;

/// <summary>Looks at an item that a query came near to.</summary>
internal interface IBoxVisitor<in T>
{
    /// <param name="reach">How far the query still goes; a visitor that has found something may shorten it.</param>
    void Visit(T item, ref float reach);
}

/// <summary>
/// Moving boxes, sorted into a balanced binary tree of the boxes around them. Each item's box is kept a little larger than asked
/// for, and reaches ahead of a moving item, so that most moves change nothing.
/// </summary>
internal sealed class BoxTree<T> where T : class
{
    private struct Node
    {
        public Vector3 Min, Max;
        /// <summary>Of an item's own box, when it was last told.</summary>
        public Vector3 Center;
        public int Parent, Left, Right;
        /// <summary>0 for an item, -1 for a free node.</summary>
        public int Height;
        public T? Item;
    }

    private const int None = -1, MaxDepth = 128;
    private const float MarginPart = 0.1f, LeastMargin = 0.05f, StepsAhead = 5;

    private Node[] nodes = new Node[64];
    private int root = None, free = None, used;

    public int Count { get; private set; }

    /// <returns>the item's number, for moving and removing it</returns>
    public int Add(T item, Vector3 min, Vector3 max)
    {
        var leaf = Take();
        nodes[leaf].Item = item;
        nodes[leaf].Height = 0;
        nodes[leaf].Center = (min + max) * 0.5f;
        Loosen(leaf, min, max);
        Insert(leaf);
        Count++;
        return leaf;
    }

    public void Move(int leaf, Vector3 min, Vector3 max)
    {
        ref var node = ref nodes[leaf];
        Vector3 center = (min + max) * 0.5f, ahead = (center - node.Center) * StepsAhead;
        node.Center = center;
        // A box that is much too large, because its item has shrunk or stopped, would go on to catch queries that miss it.
        var spare = Extent(node.Max - node.Min) - 2 * (Extent(max - min) + Extent(ahead) + 3 * LeastMargin);
        if (spare <= 0 && Holds(node.Min, min) && Holds(max, node.Max))
            return;
        Detach(leaf);
        Loosen(leaf, Vector3.Min(min, min + ahead), Vector3.Max(max, max + ahead));
        Insert(leaf);
    }

    public void Remove(int leaf)
    {
        Detach(leaf);
        Release(leaf);
        Count--;
    }

    public void Clear()
    {
        Array.Clear(nodes);
        (root, free, used, Count) = (None, None, 0, 0);
    }

    /// <summary>Visits what the ray comes near to, roughly from near to far.</summary>
    public void Raycast<TVisitor>(Vector3 origin, Vector3 direction, float reach, ref TVisitor visitor)
        where TVisitor : struct, IBoxVisitor<T>, allows ref struct
    {
        if (root == None)
            return;
        var inverse = Slabs.Invert(direction);
        Span<(int Node, float Entry)> waiting = stackalloc (int, float)[MaxDepth];
        var count = 0;
        if (Enter(root, origin, inverse, reach, out var start))
            waiting[count++] = (root, start);
        while (count > 0)
        {
            (var at, var entry) = waiting[--count];
            if (entry > reach)
                continue;
            ref var node = ref nodes[at];
            if (node.Height == 0)
            {
                visitor.Visit(node.Item!, ref reach);
                continue;
            }
            var left = Enter(node.Left, origin, inverse, reach, out var leftEntry);
            var right = Enter(node.Right, origin, inverse, reach, out var rightEntry);
            // The nearer one goes on top of the stack.
            if (left && right && leftEntry < rightEntry)
            {
                waiting[count++] = (node.Right, rightEntry);
                waiting[count++] = (node.Left, leftEntry);
                continue;
            }
            if (left)
                waiting[count++] = (node.Left, leftEntry);
            if (right)
                waiting[count++] = (node.Right, rightEntry);
        }
    }

    /// <summary>Visits every item whose box may touch the given one.</summary>
    public void Overlap<TVisitor>(Vector3 min, Vector3 max, ref TVisitor visitor) where TVisitor : struct, IBoxVisitor<T>, allows ref struct
    {
        if (root == None)
            return;
        Span<int> waiting = stackalloc int[MaxDepth];
        var count = 0;
        var reach = float.PositiveInfinity;
        waiting[count++] = root;
        while (count > 0)
        {
            ref var node = ref nodes[waiting[--count]];
            if (!Holds(node.Min, max) || !Holds(min, node.Max))
                continue;
            if (node.Height == 0)
            {
                visitor.Visit(node.Item!, ref reach);
                continue;
            }
            waiting[count++] = node.Left;
            waiting[count++] = node.Right;
        }
    }

    private bool Enter(int at, Vector3 origin, Vector3 inverse, float reach, out float entry)
    {
        ref var node = ref nodes[at];
        return Slabs.Enter(node.Min, node.Max, origin, inverse, reach, out entry, out _);
    }

    private static bool Holds(Vector3 low, Vector3 high) => low.x <= high.x && low.y <= high.y && low.z <= high.z;

    private void Loosen(int leaf, Vector3 min, Vector3 max)
    {
        var margin = (max - min) * MarginPart + new Vector3(LeastMargin, LeastMargin, LeastMargin);
        nodes[leaf].Min = min - margin;
        nodes[leaf].Max = max + margin;
    }

    private int Take()
    {
        if (free != None)
        {
            var again = free;
            free = nodes[again].Parent;
            return again;
        }
        if (used == nodes.Length)
            Array.Resize(ref nodes, used * 2);
        return used++;
    }

    private void Release(int at)
    {
        nodes[at] = new Node { Parent = free, Height = -1 };
        free = at;
    }

    private static float Extent(Vector3 size) => MathF.Abs(size.x) + MathF.Abs(size.y) + MathF.Abs(size.z);

    private static float Area(Vector3 min, Vector3 max)
    {
        var size = max - min;
        return size.x * size.y + size.y * size.z + size.z * size.x;
    }

    private float AreaWith(int at, in Node leaf) => Area(Vector3.Min(nodes[at].Min, leaf.Min), Vector3.Max(nodes[at].Max, leaf.Max));

    private void Insert(int leaf)
    {
        if (root == None)
        {
            root = leaf;
            nodes[leaf].Parent = None;
            return;
        }
        // Down the side that grows least, until pairing up here costs less than going on.
        var added = nodes[leaf];
        var sibling = root;
        while (nodes[sibling].Height > 0)
        {
            ref var node = ref nodes[sibling];
            var together = AreaWith(sibling, added);
            var inherited = together - Area(node.Min, node.Max);
            float left = inherited + Growth(node.Left, added), right = inherited + Growth(node.Right, added);
            if (together < left && together < right)
                break;
            sibling = left < right ? node.Left : node.Right;
        }

        int parent = Take(), above = nodes[sibling].Parent;
        nodes[parent].Parent = above;
        nodes[parent].Item = null;
        nodes[parent].Left = sibling;
        nodes[parent].Right = leaf;
        nodes[sibling].Parent = nodes[leaf].Parent = parent;
        Replace(above, sibling, parent);
        Refit(parent);
    }

    private float Growth(int at, in Node leaf)
    {
        var with = AreaWith(at, leaf);
        return nodes[at].Height == 0 ? with : with - Area(nodes[at].Min, nodes[at].Max);
    }

    private void Detach(int leaf)
    {
        var parent = nodes[leaf].Parent;
        if (parent == None)
        {
            root = None;
            return;
        }
        int above = nodes[parent].Parent, sibling = nodes[parent].Left == leaf ? nodes[parent].Right : nodes[parent].Left;
        nodes[sibling].Parent = above;
        Replace(above, parent, sibling);
        Release(parent);
        Refit(above);
    }

    private void Replace(int above, int old, int next)
    {
        if (above == None)
            root = next;
        else if (nodes[above].Left == old)
            nodes[above].Left = next;
        else
            nodes[above].Right = next;
    }

    private void Refit(int at)
    {
        while (at != None)
        {
            at = Balance(at);
            Enclose(at);
            at = nodes[at].Parent;
        }
    }

    private void Enclose(int at)
    {
        ref Node node = ref nodes[at], left = ref nodes[node.Left], right = ref nodes[node.Right];
        node.Min = Vector3.Min(left.Min, right.Min);
        node.Max = Vector3.Max(left.Max, right.Max);
        node.Height = 1 + Math.Max(left.Height, right.Height);
    }

    /// <summary>Lifts the higher side when the two differ by more than one level.</summary>
    /// <returns>the node that now stands at this place</returns>
    private int Balance(int at)
    {
        int left = nodes[at].Left, right = nodes[at].Right;
        var tilt = nodes[right].Height - nodes[left].Height;
        if (Math.Abs(tilt) <= 1)
            return at;

        var lifted = tilt > 0 ? right : left;
        var above = nodes[at].Parent;
        int high = nodes[lifted].Left, low = nodes[lifted].Right;
        if (nodes[high].Height < nodes[low].Height)
            (high, low) = (low, high);
        nodes[lifted].Parent = above;
        Replace(above, at, lifted);
        // The lower grandchild moves over to the node that goes down.
        nodes[lifted].Left = at;
        nodes[lifted].Right = high;
        nodes[at].Parent = lifted;
        if (tilt > 0)
            nodes[at].Right = low;
        else
            nodes[at].Left = low;
        nodes[low].Parent = at;
        Enclose(at);
        return lifted;
    }
}

internal static class Slabs
{
    /// <summary>One divided by each step. A ray along an axis gets the tiniest slope, which keeps the arithmetic free of infinity times zero.</summary>
    public static Vector3 Invert(Vector3 direction) => new(Invert(direction.x), Invert(direction.y), Invert(direction.z));

    private static float Invert(float step) => 1 / (MathF.Abs(step) > 1e-18f ? step : 1e-18f);

    /// <summary>Where a ray enters and leaves a box; the entry is 0 or more.</summary>
    /// <param name="inverse">One divided by each step of the direction.</param>
    public static bool Enter(Vector3 min, Vector3 max, Vector3 origin, Vector3 inverse, float reach, out float entry, out float exit)
    {
        float x1 = (min.x - origin.x) * inverse.x, x2 = (max.x - origin.x) * inverse.x;
        float y1 = (min.y - origin.y) * inverse.y, y2 = (max.y - origin.y) * inverse.y;
        float z1 = (min.z - origin.z) * inverse.z, z2 = (max.z - origin.z) * inverse.z;
        entry = MathF.Max(MathF.Max(MathF.Min(x1, x2), MathF.Min(y1, y2)), MathF.Max(MathF.Min(z1, z2), 0));
        exit = MathF.Min(MathF.Min(MathF.Max(x1, x2), MathF.Max(y1, y2)), MathF.Max(z1, z2));
        return entry <= exit && entry <= reach;
    }
}
