using System;
using System.Collections.Generic;

namespace Quarn.Runtime.Driving.AStar;

/// <summary>Finds ways over a grid of points, eight ways but never past the corner of an obstacle. One search at a time.</summary>
public class AStarAlgorithm : TSingleton<AStarAlgorithm>
{
    private readonly List<AStarPoint> mPathPosList = [];
    private readonly List<AStarPoint> neighbours = new(8);

    // The cheapest first, and of equal ones the one that was opened first. A point that became cheaper is in it twice.
    private readonly PriorityQueue<AStarPoint, (float Cost, int Order)> openPointList = new();

    /// <returns>
    /// The points from the goal back to the start, in a list that the next search uses again; the goal alone when it can't be reached;
    /// null when it is an obstacle or the start itself.
    /// </returns>
    public List<AStarPoint>? FindPath(AStarPoint startPoint, AStarPoint endPoint, Map2D<AStarPoint> map)
    {
        if (endPoint.IsObstacle || startPoint.Position == endPoint.Position)
            return null;
        map.Reset();
        Open(startPoint, 0);
        var opened = 1;
        while (endPoint.stage != AStarPoint.Stage.Open && openPointList.TryDequeue(out var current, out _))
        {
            if (current.stage == AStarPoint.Stage.Closed)
                continue;
            current.stage = AStarPoint.Stage.Closed;
            FindSurroundPoint(current, map);
            foreach (var next in neighbours)
            {
                if (next.stage == AStarPoint.Stage.Closed)
                    continue;
                var cost = (next.Position - current.Position).Length + current.mG;
                if (next.stage == AStarPoint.Stage.New)
                {
                    next.mH = Math.Abs(endPoint.PositionX - next.PositionX) + Math.Abs(endPoint.PositionY - next.PositionY);
                    Reach(next, current, cost);
                    Open(next, opened++);
                }
                else if (cost < next.mG)
                {
                    Reach(next, current, cost);
                    Open(next, next.order);
                }
            }
        }
        openPointList.Clear();
        mPathPosList.Clear();
        for (var point = endPoint; point != null; point = point.ParentPoint)
            mPathPosList.Add(point);
        return mPathPosList;
    }

    private static void Reach(AStarPoint point, AStarPoint parent, float cost)
    {
        point.ParentPoint = parent;
        point.mG = cost;
        point.mF = cost + point.mH;
    }

    private void Open(AStarPoint point, int order)
    {
        point.stage = AStarPoint.Stage.Open;
        point.order = order;
        openPointList.Enqueue(point, (point.mF, order));
    }

    /// <summary>The free points around one; a diagonal one only when both points beside the step are free.</summary>
    private void FindSurroundPoint(AStarPoint point, Map2D<AStarPoint> map)
    {
        neighbours.Clear();
        var above = Take(0, 1);
        var below = Take(0, -1);
        var left = Take(-1, 0);
        var right = Take(1, 0);
        if (above && left)
            Take(-1, 1);
        if (above && right)
            Take(1, 1);
        if (below && left)
            Take(-1, -1);
        if (below && right)
            Take(1, -1);

        bool Take(int stepX, int stepY)
        {
            var x = point.PositionX + stepX;
            var y = point.PositionY + stepY;
            if (x < 0 || y < 0 || map[x, y] is not { IsObstacle: false } free)
                return false;
            neighbours.Add(free);
            return true;
        }
    }
}
