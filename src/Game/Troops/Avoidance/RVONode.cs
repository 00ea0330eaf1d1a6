using Brimhold.Engine;

namespace Brimhold.Game.Troops.Avoidance;

/// <summary>Somebody who walks, and keeps clear of others.</summary>
public class RVONode
{
    /// <summary>0 once it has been removed.</summary>
    public int m_nID;

    public Vector3 m_vPosition;

    /// <summary>Where it wants to go. Others take this for its velocity, too.</summary>
    public Vector3 m_vSpeed;

    /// <summary>Without one it meets nobody.</summary>
    public float m_fPhysicRadius;

    /// <summary>What it was last told to do.</summary>
    public Vector3 m_Velocity;

    internal RVONode? m_pNext, m_pPrev;

    public bool IsDestroy => m_nID < 1;

    public void Destroy()
    {
        (m_nID, m_fPhysicRadius) = (0, 0);
        m_vPosition = m_vSpeed = m_Velocity = Vector3.Zero;
        m_pNext = m_pPrev = null;
    }
}

/// <summary>A circle that stands in the way, or one corner of a polygon with the edge that leaves it.</summary>
public class RVOObstacle
{
    public bool IsCircle, IsConvex;

    /// <summary>The corner, or the circle's middle.</summary>
    public Vector3 point;

    /// <summary>To the next corner.</summary>
    public Vector3 unitDir;

    /// <summary>Of a circle.</summary>
    public float radius;

    public int id;

    /// <summary>The same for all corners of a polygon.</summary>
    public int group;

    public RVOObstacle? next, prev;

    public void Destroy()
    {
        (IsCircle, IsConvex, radius, id, group) = (false, false, 0, 0, 0);
        point = unitDir = Vector3.Zero;
        next = prev = null;
    }

    /// <returns>the place to which somebody inside gets out</returns>
    public Vector3 GetNearestPointOnPolygon(Vector3 p, float walkerRadius)
    {
        if (IsCircle)
            return point + Direction(point, p) * (1.5f * walkerRadius + radius);
        var nearest = point;
        var smallest = float.MaxValue;
        var corner = this;
        do
        {
            var onEdge = RVOMath.ProjectPointToSegment(p, corner.point, corner.next!.point);
            var sqrDistance = (onEdge - p).SqrLength;
            if (sqrDistance < smallest)
                (smallest, nearest) = (sqrDistance, onEdge);
            corner = corner.next;
        }
        while (corner != this);
        return nearest + Direction(p, nearest) * (2 * walkerRadius);
    }

    /// <summary>Whether a place on the ground lies inside the polygon.</summary>
    internal bool Contains(Vector3 p)
    {
        var isInside = false;
        var corner = this;
        do
        {
            Vector3 a = corner.point, b = corner.next!.point;
            if ((p.z < b.z) != (p.z < a.z) && p.x < a.x + (p.z - a.z) * (b.x - a.x) / (b.z - a.z))
                isInside = !isInside;
            corner = corner.next;
        }
        while (corner != this);
        return isInside;
    }

    private static Vector3 Direction(Vector3 from, Vector3 to)
    {
        var way = to - from;
        var length = way.Length;
        return length > RVOMath.RVOEPSILON ? way / length : Vector3.Zero;
    }
}
