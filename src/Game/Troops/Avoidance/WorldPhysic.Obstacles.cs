using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.Troops.Avoidance;

// What stands in the way. The key of an obstacle holds the first of its numbers, and above 32 bits the one after its last.
public partial class WorldPhysic
{
    private const int MostPooledObstacles = 32;
    private const long NoObstacle = -1;

    /// <summary>The corners of all polygons, also those that cut an edge for the tree's sake.</summary>
    private readonly List<RVOObstacle> m_vStaticObs = [];

    private readonly List<RVOObstacle> m_vCicleStaticObs = [];
    private readonly Stack<RVOObstacle> m_vObsPool = new(MostPooledObstacles);
    private int m_nStaticGenID = 1;

    /// <summary>The tree of polygons is out of date.</summary>
    private bool m_bDirtyObs;

    /// <summary>Adds a polygon. Two corners make a wall.</summary>
    /// <param name="vertices">Against the clock, seen from above.</param>
    /// <returns>its key, or -1 for less than two corners</returns>
    public long AddStaticObstacle(Vector3 position, IReadOnlyList<Vector3> vertices)
    {
        var count = vertices.Count;
        if (count < 2)
            return NoObstacle;
        var first = m_vStaticObs.Count;
        var group = m_nStaticGenID;
        for (var i = 0; i < count; i++)
        {
            Vector3 before = vertices[(i + count - 1) % count], at = vertices[i], after = vertices[(i + 1) % count];
            var corner = TakeObstacle(group);
            corner.id = m_nStaticGenID++;
            (corner.point, corner.unitDir) = (position + at, (after - at).Normalized);
            corner.IsConvex = count == 2 || RVOMath.leftOf(before, at, after) >= 0;
            m_vStaticObs.Add(corner);
        }
        for (var i = 0; i < count; i++)
            Link(m_vStaticObs[first + i], m_vStaticObs[first + (i + 1) % count]);
        m_bDirtyObs = true;
        return KeyFrom(group);
    }

    /// <summary>Adds a circle.</summary>
    /// <returns>its key, or -1 without a radius</returns>
    public long AddStaticObstacle(Vector3 position, float radius)
    {
        if (!(radius > 0))
            return NoObstacle;
        var circle = TakeObstacle(m_nStaticGenID);
        (circle.IsCircle, circle.point, circle.radius, circle.id) = (true, position, radius, m_nStaticGenID++);
        m_vCicleStaticObs.Add(circle);
        return KeyFrom(circle.id);
    }

    public void RemoveStaticObstacle(long key)
    {
        if (Remove(m_vStaticObs, key))
            m_bDirtyObs = true;
        else
            Remove(m_vCicleStaticObs, key);
    }

    /// <summary>Finds the edges within a distance from the scanner's walker, and all circles that he touches.</summary>
    private void ComputeObstacleNeighbors(ScanerObser scanner, RVONode node, float rangeSq)
    {
        if (m_bDirtyObs)
        {
            m_bDirtyObs = false;
            m_pKDTree.BuildObstacleTree(m_vStaticObs, Split);
        }
        scanner.Begin(node);
        m_pKDTree.QueryObstacles(scanner, rangeSq);
        foreach (var circle in m_vCicleStaticObs)
        {
            var reach = RVOMath.sqr(circle.radius + node.m_fPhysicRadius);
            if ((circle.point - node.m_vPosition).SqrLength > reach)
                continue;
            scanner.Enter(circle);
            scanner.Insert(circle, reach, float.PositiveInfinity);
        }
    }

    private bool Remove(List<RVOObstacle> obstacles, long key)
    {
        long low = (int)key, high = key >> 32;
        return obstacles.RemoveAll(obstacle =>
        {
            if (obstacle.id < low || obstacle.id >= high)
                return false;
            obstacle.Destroy();
            if (m_vObsPool.Count < MostPooledObstacles)
                m_vObsPool.Push(obstacle);
            return true;
        }) > 0;
    }

    private RVOObstacle Split(RVOObstacle corner, Vector3 place)
    {
        var piece = TakeObstacle(corner.group);
        (piece.id, piece.IsConvex, piece.point, piece.unitDir) = (corner.id, true, place, corner.unitDir);
        Link(piece, corner.next!);
        Link(corner, piece);
        m_vStaticObs.Add(piece);
        return piece;
    }

    private RVOObstacle TakeObstacle(int group)
    {
        var obstacle = m_vObsPool.TryPop(out var pooled) ? pooled : new RVOObstacle();
        obstacle.group = group;
        return obstacle;
    }

    private long KeyFrom(int first) => first + ((long)m_nStaticGenID << 32);

    private static void Link(RVOObstacle corner, RVOObstacle next) => (corner.next, next.prev) = (next, corner);
}
