/*
 * Builds and searches a tree of polygon edges, so that a walker's scanner gets the edges around
 * him without a look at each one. Build picks an edge by BestSplit, shares the others out to its
 * left and right, cutting those that cross its line, and does the same with both halves. Visit
 * goes down the walker's own side first and crosses a line only if it is within range. The results
 * gather in the scanner, whose Begin must have set the walker beforehand.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.Troops.Avoidance;

// The edges of polygons. Each edge parts the plane: what lies left of its line is in one branch, the rest in the other.
public partial class WorldKDTree
{
    private const int MostPooledLists = 4;

    private sealed record ObstacleTreeNode(RVOObstacle obstacle, ObstacleTreeNode? left, ObstacleTreeNode? right);

    private readonly Stack<List<RVOObstacle>> m_vObsListPool = new();
    private ObstacleTreeNode? m_obstacleTree;

    /// <param name="split">Called for a corner that cuts an edge in two, which then belongs to the same polygon.</param>
    internal void BuildObstacleTree(List<RVOObstacle> corners, Func<RVOObstacle, Vector3, RVOObstacle> split)
    {
        var edges = TakeList();
        // Build works on a copy, so split may add corners to the caller's list meanwhile.
        edges.AddRange(corners);
        m_obstacleTree = Build(edges, split);
        Return(edges);
    }

    /// <summary>Tells a scanner all edges that are near enough to its walker, and the polygons in which he stands.</summary>
    internal void QueryObstacles(ScanerObser scan, float rangeSq) => Visit(m_obstacleTree, scan, rangeSq);

    private static void Visit(ObstacleTreeNode? node, ScanerObser scan, float rangeSq)
    {
        if (node is null || scan.IsInside(node.obstacle))
            return;
        var place = scan.pNode!.m_vPosition;
        Vector3 a = node.obstacle.point, b = node.obstacle.next!.point;
        var side = RVOMath.leftOf(a, b, place);
        Visit(side >= 0 ? node.left : node.right, scan, rangeSq);
        // The size of side is the distance to the line times the edge's length, so squares compare
        // without a root or a division. For an edge of length 4 at distance 3, side is 12, and a
        // rangeSq of 9 gives 144 against 144: out of range, as is everything beyond the line.
        if (RVOMath.sqr(side) >= rangeSq * RVOMath.OnGround(b - a).SqrLength)
            return;
        if (side >= 0 && node.obstacle.Contains(place))
            scan.Enter(node.obstacle);
        // From its right an edge is always offered, from its left only when the walker stands in
        // its polygon.
        if (side < 0 || scan.IsInside(node.obstacle))
            scan.Insert(node.obstacle, RVOMath.distSqPointLineSegment(a, b, place), rangeSq);
        Visit(side >= 0 ? node.right : node.left, scan, rangeSq);
    }

    private ObstacleTreeNode? Build(List<RVOObstacle> edges, Func<RVOObstacle, Vector3, RVOObstacle> split)
    {
        if (edges.Count == 0)
            return null;
        var edge = edges[BestSplit(edges)];
        Vector3 a = edge.point, b = edge.next!.point;
        List<RVOObstacle> left = TakeList(), right = TakeList();
        foreach (var other in edges)
        {
            if (other == edge)
                continue;
            Vector3 begin = other.point, end = other.next!.point;
            float from = RVOMath.leftOf(a, b, begin), to = RVOMath.leftOf(a, b, end);
            if (from >= -RVOMath.RVOEPSILON && to >= -RVOMath.RVOEPSILON)
            {
                left.Add(other);
            }
            else if (from <= RVOMath.RVOEPSILON && to <= RVOMath.RVOEPSILON)
            {
                right.Add(other);
            }
            else
            {
                // For a line along x through z 0, an edge from (1, 1) to (1, -3) is cut a quarter
                // of the way, at (1, 0). The divisor is not 0, as the ends lie on opposite sides.
                var cut = begin + (end - begin) * (RVOMath.det(b - a, begin - a) / RVOMath.det(b - a, begin - end));
                // The edge itself is filed where it begins and the returned corner where it ends,
                // so split must return the second part.
                var rest = split(other, cut);
                (from > 0 ? left : right).Add(other);
                (from > 0 ? right : left).Add(rest);
            }
        }
        var node = new ObstacleTreeNode(edge, Build(left, split), Build(right, split));
        Return(left);
        Return(right);
        return node;
    }

    /// <summary>The edge that leaves the smaller rest on its fuller side; the earlier one of equals.</summary>
    private static int BestSplit(List<RVOObstacle> edges)
    {
        var best = 0;
        (int Most, int Least) smallest = (edges.Count, edges.Count);
        for (var i = 0; i < edges.Count; i++)
        {
            int left = 0, right = 0;
            Vector3 a = edges[i].point, b = edges[i].next!.point;
            for (var j = 0; j < edges.Count; j++)
            {
                if (i == j)
                    continue;
                float from = RVOMath.leftOf(a, b, edges[j].point), to = RVOMath.leftOf(a, b, edges[j].next!.point);
                // The same tests as in Build, so the counts match its lists: an edge along the
                // line is left, and one that crosses it counts on both sides.
                var isLeft = from >= -RVOMath.RVOEPSILON && to >= -RVOMath.RVOEPSILON;
                var isRight = !isLeft && from <= RVOMath.RVOEPSILON && to <= RVOMath.RVOEPSILON;
                left += isRight ? 0 : 1;
                right += isLeft ? 0 : 1;
                // The counts only grow, so this edge can no longer win.
                if (Pair(left, right).CompareTo(smallest) >= 0)
                    break;
            }
            if (Pair(left, right).CompareTo(smallest) < 0)
                (smallest, best) = (Pair(left, right), i);
        }
        return best;
    }

    private static (int Most, int Least) Pair(int a, int b) => (Math.Max(a, b), Math.Min(a, b));

    private List<RVOObstacle> TakeList() => m_vObsListPool.TryPop(out var list) ? list : [];

    private void Return(List<RVOObstacle> list)
    {
        // Emptied here, so that TakeList can hand it out as it is; the caller must not use it
        // afterwards.
        list.Clear();
        if (m_vObsListPool.Count < MostPooledLists)
            m_vObsListPool.Push(list);
    }
}
