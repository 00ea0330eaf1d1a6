using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace HexTiles;

/// <summary>The piece of a Catmull-Rom curve between two of its points. The ends of the curve have no further neighbour and serve as their own.</summary>
internal readonly struct SplineSegment(Vector3 p0, Vector3 p1, Vector3 p2, Vector3 p3)
{
    private readonly Vector3 slope = p2 - p0, bend = 2 * p0 - 5 * p1 + 4 * p2 - p3, twist = 3 * p1 - p0 - 3 * p2 + p3;

    public static SplineSegment Of(List<Vector3> points, int pos) =>
        new(points[Math.Max(pos - 1, 0)], points[pos], points[pos + 1], points[Math.Min(pos + 2, points.Count - 1)]);

    public static SplineSegment Of(List<Vector4> points, int pos) =>
        new((Vector3)points[Math.Max(pos - 1, 0)], (Vector3)points[pos], (Vector3)points[pos + 1], (Vector3)points[Math.Min(pos + 2, points.Count - 1)]);

    public Vector3 GetCatmullRomPosition(float t) => 0.5f * (2 * p1 + slope * t + bend * (t * t) + twist * (t * t * t));

    public Vector3 GetCatmullRomTangent(float t) => 0.5f * (slope + 2 * t * bend + 3 * t * t * twist);

    /// <summary>For editing: half-way to the next point, or as far beyond the last one as that is from its neighbour.</summary>
    public static Vector4 PointAfter(ReadOnlySpan<Vector4> points, int i)
    {
        var point = points[i];
        var hasNext = i + 1 < points.Length;
        var other = hasNext ? points[i + 1] : points[Math.Max(i - 1, 0)];
        if ((Vector3)other == (Vector3)point)
            return point + new Vector4(1, 0);
        return hasNext ? (point + other) / 2 : point + (point - other);
    }
}
