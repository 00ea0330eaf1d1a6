using System;

namespace Brimhold.Engine;

/// <summary>What a camera can see: the room between six planes.</summary>
/// <param name="culling">From the world to clip space, see <see cref="Camera.CullingMatrix"/>.</param>
public readonly struct Frustum(in Matrix4x4 culling)
{
    private readonly Vector4 left = culling.GetRow(3) + culling.GetRow(0), right = culling.GetRow(3) - culling.GetRow(0);
    private readonly Vector4 bottom = culling.GetRow(3) + culling.GetRow(1), top = culling.GetRow(3) - culling.GetRow(1);
    private readonly Vector4 near = culling.GetRow(3) + culling.GetRow(2), far = culling.GetRow(3) - culling.GetRow(2);

    /// <summary>false only when no part of the box can be seen; some boxes beside a corner count as seen.</summary>
    public bool Sees(in Bounds box)
    {
        Vector3 center = box.Center, extents = box.Extents;
        return InFront(left, center, extents) && InFront(right, center, extents) && InFront(bottom, center, extents)
            && InFront(top, center, extents) && InFront(near, center, extents) && InFront(far, center, extents);
    }

    private static bool InFront(in Vector4 plane, Vector3 center, Vector3 extents) =>
        plane.x * center.x + plane.y * center.y + plane.z * center.z + plane.w
        + MathF.Abs(plane.x) * extents.x + MathF.Abs(plane.y) * extents.y + MathF.Abs(plane.z) * extents.z >= 0;
}
