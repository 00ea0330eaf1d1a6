/*
 * Answers a WorldKDTree's questions: whom a circle touches, who is nearest, who stands in a box
 * and who is in view. Each search starts at the root and reads a leaf's points through the tree's
 * permutation, which turns places in its order into walkers' numbers. The circle goes down by
 * recursion, the nearest by a heap of waiting nodes, the other two by a queue that Begin fills and
 * OpensLeaf refills. These stores are shared, so one question must end before the next begins.
 */
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.Troops.Avoidance;

/// <summary>Looks through a tree. One is used for all questions, one after another.</summary>
internal sealed class KDQuery
{
    private readonly Queue<KDNode> queue = new();
    private readonly MinHeap<KDNode> nearest = new(64);

    /// <summary>By the number of points that they keep.</summary>
    private readonly SortedList<int, KSmallestHeap<int>> _heaps = [];

    public void Radius(WorldKDTree tree, Vector3 p, float radius, List<int> result)
    {
        if (tree.RootNode is { } root)
            Radius(tree, root, p, radius, result);
    }

    private static void Radius(WorldKDTree tree, KDNode node, Vector3 p, float radius, List<int> result)
    {
        while (!node.Leaf)
        {
            // Walkers have a size too, so the largest radius widens the reach. With radius 2 and a
            // largest radius of 1 it is 3: at away 4 only the positive child is searched, at -4
            // only the negative one, and at 1 both, the positive one by recursion.
            float away = p[node.partitionAxis] - node.partitionCoordinate, reach = radius + tree.LargestRadius;
            if (away > reach)
            {
                node = node.positiveChild!;
                continue;
            }
            if (away >= -reach)
                Radius(tree, node.positiveChild!, p, radius, result);
            node = node.negativeChild!;
        }
        for (var i = node.start; i < node.end; i++)
        {
            var index = tree.permutation[i];
            var point = tree.points[index];
            if ((point.m_vPosition - p).SqrLength <= RVOMath.sqr(radius + point.m_fPhysicRadius))
                result.Add(index);
        }
    }

    public void KNearest(WorldKDTree tree, Vector3 p, int k, List<int> indices, List<float>? sqrDistances)
    {
        if (k < 1 || tree.RootNode is not { } root)
            return;
        if (!_heaps.TryGetValue(k, out var found))
            _heaps.Add(k, found = new KSmallestHeap<int>(k));
        found.Clear();
        nearest.Clear();
        nearest.PushObj(root, 0);
        while (nearest.nodesCount > 0)
        {
            var node = nearest.PopObj(out var sqrDistance);
            // Nodes come out nearest box first, so once k points are held and this box lies beyond
            // the worst of them, no waiting node can improve the result.
            if (found.Full && sqrDistance > found.HeadValue)
                break;
            if (!node.Leaf)
            {
                Offer(node.negativeChild!, p);
                Offer(node.positiveChild!, p);
                continue;
            }
            for (var i = node.start; i < node.end; i++)
                found.PushObj(tree.permutation[i], (tree.points[tree.permutation[i]].m_vPosition - p).SqrLength);
        }
        found.FlushResult(indices, sqrDistances);
    }

    public void Interval(WorldKDTree tree, Vector3 min, Vector3 max, List<int> result)
    {
        var box = new KDBounds(min, max);
        Begin(tree);
        while (queue.TryDequeue(out var node))
        {
            if (!node.bounds.Overlaps(box) || !OpensLeaf(node))
                continue;
            for (var i = node.start; i < node.end; i++)
            {
                var place = tree.points[tree.permutation[i]].m_vPosition;
                // The point counts as a box without size, so one right on the border is inside.
                if (box.Overlaps(new KDBounds(place, place)))
                    result.Add(tree.permutation[i]);
            }
        }
    }

    public void Culling(WorldKDTree tree, in Matrix4x4 clip, List<int> result)
    {
        Begin(tree);
        while (queue.TryDequeue(out var node))
        {
            if (!OpensLeaf(node))
                continue;
            for (var i = node.start; i < node.end; i++)
            {
                var point = tree.points[tree.permutation[i]];
                var reach = Vector3.One * point.m_fPhysicRadius;
                if (new BoundBox(point.m_vPosition - reach, point.m_vPosition + reach).IsInView(clip))
                    result.Add(tree.permutation[i]);
            }
        }
    }

    private void Begin(WorldKDTree tree)
    {
        // With no root the queue stays empty, and the caller's loop ends at once.
        queue.Clear();
        if (tree.RootNode is { } root)
            queue.Enqueue(root);
    }

    /// <returns>false for an inner node, whose children now wait</returns>
    private bool OpensLeaf(KDNode node)
    {
        if (node.Leaf)
            return true;
        if (node.negativeChild!.Count > 0)
            queue.Enqueue(node.negativeChild);
        if (node.positiveChild!.Count > 0)
            queue.Enqueue(node.positiveChild);
        return false;
    }

    /// <summary>
    /// Ranks a node by the squared distance from p to its box, which is 0 when p is inside. If only
    /// x lies outside, at 7 for a box from 0 to 4, it is 9.
    /// </summary>
    private void Offer(KDNode node, Vector3 p)
    {
        if (node.Count > 0)
            nearest.PushObj(node, (node.bounds.ClosestPoint(p) - p).SqrLength);
    }
}
