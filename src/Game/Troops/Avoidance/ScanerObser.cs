/*
 * Gathers what one walker's search through the obstacle tree finds: edges sorted by squared
 * distance, and the groups of polygons around him. Begin must come before each search, since it
 * sets the walker and drops the last results.
 */
using System.Collections.Generic;

namespace Brimhold.Game.Troops.Avoidance;

/// <summary>The obstacles near one walker, the nearest first.</summary>
public sealed class ScanerObser
{
    private readonly List<(float SqrDistance, RVOObstacle Obstacle)> obstacleNeighbors_ = [];

    /// <summary>The groups of the obstacles in which he stands.</summary>
    private readonly HashSet<int> obstacleInsideSets = [];

    public RVONode? pNode { get; private set; }

    internal List<(float SqrDistance, RVOObstacle Obstacle)> Neighbors => obstacleNeighbors_;

    internal bool IsInsideAny => obstacleInsideSets.Count > 0;

    internal void Begin(RVONode? node)
    {
        pNode = node;
        obstacleNeighbors_.Clear();
        obstacleInsideSets.Clear();
    }

    internal bool IsInside(RVOObstacle obstacle) => obstacleInsideSets.Contains(obstacle.group);

    internal void Enter(RVOObstacle obstacle) => obstacleInsideSets.Add(obstacle.group);

    /// <summary>
    /// Keeps the list sorted by stepping back over larger distances only, so equals stay in order
    /// of arrival: a new 4 among 1, 4 and 9 goes between 4 and 9.
    /// </summary>
    internal void Insert(RVOObstacle obstacle, float sqrDistance, float rangeSq)
    {
        if (sqrDistance >= rangeSq)
            return;
        var at = obstacleNeighbors_.Count;
        while (at > 0 && obstacleNeighbors_[at - 1].SqrDistance > sqrDistance)
            at--;
        obstacleNeighbors_.Insert(at, (sqrDistance, obstacle));
    }

    /// <returns>the nearest obstacle in which he stands</returns>
    internal RVOObstacle? FindInside()
    {
        // The list is sorted, so the first match is the nearest.
        foreach (var (_, obstacle) in obstacleNeighbors_)
        {
            if (IsInside(obstacle))
                return obstacle;
        }
        return null;
    }
}
