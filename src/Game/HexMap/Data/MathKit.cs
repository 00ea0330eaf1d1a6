using System;
using Brimhold.Engine;

namespace HexTiles;

/// <summary>Small geometry for what the camera sees. Shapes lie on the ground: their y is the world's z.</summary>
public static class MathKit
{
    /// <returns>false for a ray along the plane. A plane behind the ray is met, too.</returns>
    public static bool RayPlaneIntersection(out Vector3 intersection, Ray ray, Vector3 planeNormal, Vector3 planePoint) =>
        LinePlaneIntersection(out intersection, ray.Origin, ray.Direction, planeNormal, planePoint);

    /// <param name="lineVec">Of length 1.</param>
    public static bool LinePlaneIntersection(out Vector3 intersection, Vector3 linePoint, Vector3 lineVec, Vector3 planeNormal, Vector3 planePoint)
    {
        intersection = default;
        var slope = Vector3.Dot(lineVec, planeNormal);
        if (slope == 0)
            return false;
        intersection = linePoint + SetVectorLength(lineVec, Vector3.Dot(planePoint - linePoint, planeNormal) / slope);
        return true;
    }

    public static Vector3 SetVectorLength(Vector3 vector, float length) => vector.Normalized * length;

    /// <summary>Points on the edge may count either way.</summary>
    public static bool PointInPolygon(Vector3 point, Vector2[] polygon)
    {
        var inside = false;
        var b = polygon.Length > 0 ? polygon[^1] : default;
        foreach (var a in polygon)
        {
            if (a.y <= point.z != b.y <= point.z && point.x > a.x + (point.z - a.y) * (b.x - a.x) / (b.y - a.y))
                inside = !inside;
            b = a;
        }
        return inside;
    }

    /// <summary>Whether the outlines cross. One shape within the other doesn't.</summary>
    public static bool IsTrapezoidIntersectRect(Vector2[] trapezoid, Vector2[] rectCorners)
    {
        for (var i = 0; i < trapezoid.Length; i++)
        {
            if (IsLineIntersectRect(trapezoid[i], trapezoid[(i + 1) % trapezoid.Length], rectCorners))
                return true;
        }
        return false;
    }

    public static bool IsLineIntersectRect(Vector2 pointA, Vector2 pointB, Vector2[] rectCorners)
    {
        for (var i = 0; i < rectCorners.Length; i++)
        {
            if (IsLineIntersectLine(pointA, pointB, rectCorners[i], rectCorners[(i + 1) % rectCorners.Length]))
                return true;
        }
        return false;
    }

    /// <summary>Whether two segments cross or touch. Parallel ones never do.</summary>
    public static bool IsLineIntersectLine(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4)
    {
        var d = (p2.y - p1.y) * (p3.x - p4.x) - (p2.x - p1.x) * (p3.y - p4.y);
        if (d == 0)
            return false;
        var e1 = (p2.x - p1.x) * (p1.y - p3.y) - (p2.y - p1.y) * (p1.x - p3.x);
        var e2 = (p1.x - p3.x) * (p3.y - p4.y) - (p1.y - p3.y) * (p3.x - p4.x);
        var (least, most) = (MathF.Min(0, d), MathF.Max(0, d));
        return least <= e1 && e1 <= most && least <= e2 && e2 <= most;
    }
}
