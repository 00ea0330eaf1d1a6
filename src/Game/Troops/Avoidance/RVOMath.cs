using System;
using Brimhold.Engine;

namespace Brimhold.Game.Troops.Avoidance;

/// <summary>Geometry on the ground: x and z count as a plane, whose left and right are as seen from above.</summary>
public static class RVOMath
{
    public const float RVOEPSILON = 0.00001f;

    private const float SmallestSpeed = 0.001f;

    public static float sqr(float s) => s * s;

    public static float det(Vector3 a, Vector3 b) => a.x * b.z - a.z * b.x;

    /// <returns>positive when c lies left of the way from a to b</returns>
    public static float leftOf(Vector3 a, Vector3 b, Vector3 c) => det(a - c, b - a);

    public static float distSqPointLineSegment(Vector3 a, Vector3 b, Vector3 c) => (ProjectPointToSegment(c, a, b) - c).SqrLength;

    public static Vector3 ProjectPointToSegment(Vector3 p, Vector3 a, Vector3 b)
    {
        var way = b - a;
        var sqrLength = way.SqrLength;
        return sqrLength == 0 ? a : a + way * Math.Clamp(Vector3.Dot(p - a, way) / sqrLength, 0, 1);
    }

    public static bool IsZeroXZ(Vector3 v) => MathF.Abs(v.x) <= SmallestSpeed && MathF.Abs(v.z) <= SmallestSpeed;

    /// <returns>whether a matrix brings a place into the view</returns>
    public static bool PositionInView(in Matrix4x4 clip, Vector3 w, float factor)
    {
        var seen = clip.MultiplyPoint(w);
        return MathF.Abs(seen.x) < factor && MathF.Abs(seen.y) < factor && seen.z <= factor;
    }

    internal static Vector3 RightOf(Vector3 direction) => new(direction.z, 0, -direction.x);

    internal static Vector3 LeftOf(Vector3 direction) => new(-direction.z, 0, direction.x);

    internal static Vector3 OnGround(Vector3 v) => v with { y = 0 };
}
