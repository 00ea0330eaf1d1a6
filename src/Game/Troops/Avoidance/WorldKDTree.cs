using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.Troops.Avoidance;

/// <summary>
/// Finds walkers by their place. It is built anew in every frame: who has moved since is found by his new place, but looked for where he
/// was. Before the first build there is nobody.
/// </summary>
public partial class WorldKDTree(int maxPointsPerLeafNode)
{
    private const int FirstRoom = 128, FirstNodes = 64;

    private readonly List<int> m_QueryResult = new(64);
    private KDNode[] kdNodesStack = new KDNode[FirstNodes];
    private int kdNodesCount;
    private int maxPointsPerLeafNode = maxPointsPerLeafNode;
    private KDQuery? m_query;

    public int Count { get; private set; }

    internal KDNode? RootNode { get; private set; }

    internal RVONode[] points { get; private set; } = new RVONode[FirstRoom];

    /// <summary>The points' numbers in the tree's order.</summary>
    internal int[] permutation { get; private set; } = new int[FirstRoom];

    /// <summary>Those so large are found from farther away than their middle.</summary>
    internal float LargestRadius { get; private set; }

    private KDQuery Query => m_query ??= new KDQuery();

    public void Set(RVONode node, int index, bool rebuild)
    {
        SetCount(index + 1);
        points[index] = node;
        if (rebuild)
            Rebuild();
    }

    public void SetCount(int newSize)
    {
        Count = newSize;
        if (points.Length >= newSize)
            return;
        // Doubled, since the points come one by one.
        var room = Math.Max(newSize, points.Length * 2);
        (var kept, points, permutation) = (points, new RVONode[room], new int[room]);
        kept.CopyTo(points, 0);
    }

    /// <param name="maxPointsPerLeafNode">0 leaves it as it is.</param>
    public void Rebuild(int maxPointsPerLeafNode = 0)
    {
        if (maxPointsPerLeafNode > 0)
            this.maxPointsPerLeafNode = maxPointsPerLeafNode;
        for (var i = 0; i < Count; i++)
            permutation[i] = i;
        BuildTree();
    }

    public void Clear()
    {
        Array.Clear(points, 0, Count);
        RootNode = null;
        Count = 0;
    }

    /// <summary>Adds the numbers of all whom a circle touches.</summary>
    public void QueryRadius(Vector3 position, float radius, List<int> result, bool radiusIsSquared = false)
    {
        if (radius > 0)
            Query.Radius(this, position, radiusIsSquared ? MathF.Sqrt(radius) : radius, result);
    }

    /// <summary>Adds all whom a circle touches, but for those who have no size or have gone since the tree was built.</summary>
    public void QueryRadius(Vector3 position, float radius, List<RVONode> result, RVONode? except)
    {
        m_QueryResult.Clear();
        QueryRadius(position, radius, m_QueryResult);
        foreach (var index in m_QueryResult)
        {
            var found = points[index];
            if (found != except && !found.IsDestroy && found.m_fPhysicRadius > 0)
                result.Add(found);
        }
    }

    public void QueryKNearest(Vector3 position, int k, List<int> indices, List<float>? sqrDistances = null) =>
        Query.KNearest(this, position, k, indices, sqrDistances);

    public void QueryClosestPoint(Vector3 position, List<int> indices, List<float>? sqrDistances = null) =>
        Query.KNearest(this, position, 1, indices, sqrDistances);

    /// <summary>Adds all who stand in a box.</summary>
    public void QueryInterval(Vector3 min, Vector3 max, List<int> result) => Query.Interval(this, min, max, result);

    /// <summary>Adds all who are in view.</summary>
    public void QueryCulling(Matrix4x4 clip, List<int> result) => Query.Culling(this, clip, result);

    private void BuildTree()
    {
        (kdNodesCount, LargestRadius, RootNode) = (0, 0, null);
        if (Count == 0)
            return;
        Vector3 min = new(float.MaxValue, float.MaxValue, float.MaxValue), max = -min;
        for (var i = 0; i < Count; i++)
        {
            var point = points[i];
            min = Vector3.Min(min, point.m_vPosition);
            max = Vector3.Max(max, point.m_vPosition);
            if (point.m_fPhysicRadius > LargestRadius)
                LargestRadius = point.m_fPhysicRadius;
        }
        RootNode = NewNode(0, Count, new KDBounds(min, max));
        SplitNode(RootNode);
    }

    private KDNode NewNode(int start, int end, KDBounds bounds)
    {
        if (kdNodesCount == kdNodesStack.Length)
            Array.Resize(ref kdNodesStack, kdNodesCount * 2);
        var node = kdNodesStack[kdNodesCount++] ??= new KDNode();
        node.Reset(start, end, bounds);
        return node;
    }

    private void SplitNode(KDNode parent)
    {
        var size = parent.bounds.size;
        var axis = size.x < size.y ? 1 : 0;
        if (size[axis] < size.z)
            axis = 2;
        var pivot = CalculatePivot(parent, axis);
        var split = Partition(parent, pivot, axis);
        (parent.partitionAxis, parent.partitionCoordinate) = (axis, pivot);
        KDBounds below = parent.bounds, above = parent.bounds;
        below.max[axis] = above.min[axis] = pivot;
        var negative = parent.negativeChild = NewNode(parent.start, split, below);
        var positive = parent.positiveChild = NewNode(split, parent.end, above);
        // All on one spot: it could go on for ever.
        if (negative.Count == 0 || positive.Count == 0)
            return;
        if (negative.Count > maxPointsPerLeafNode)
            SplitNode(negative);
        if (positive.Count > maxPointsPerLeafNode)
            SplitNode(positive);
    }

    /// <summary>The middle, or where the points begin if all lie on one side of it.</summary>
    private float CalculatePivot(KDNode node, int axis)
    {
        var middle = (node.bounds.min[axis] + node.bounds.max[axis]) / 2;
        float largestBelow = float.MinValue, smallestAbove = float.MaxValue;
        for (var i = node.start; i < node.end; i++)
        {
            var at = points[permutation[i]].m_vPosition[axis];
            if (at < middle)
                largestBelow = MathF.Max(largestBelow, at);
            else
                smallestAbove = MathF.Min(smallestAbove, at);
            if (largestBelow > float.MinValue && smallestAbove < float.MaxValue)
                return middle;
        }
        return largestBelow > float.MinValue ? largestBelow : smallestAbove;
    }

    /// <returns>where the upper part begins</returns>
    private int Partition(KDNode node, float pivot, int axis)
    {
        int left = node.start, right = node.end - 1;
        while (true)
        {
            while (left <= right && points[permutation[left]].m_vPosition[axis] < pivot)
                left++;
            while (left <= right && points[permutation[right]].m_vPosition[axis] >= pivot)
                right--;
            if (left > right)
                return left;
            (permutation[left], permutation[right]) = (permutation[right], permutation[left]);
        }
    }
}
