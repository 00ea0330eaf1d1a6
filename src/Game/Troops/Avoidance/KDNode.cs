using Brimhold.Engine;

namespace Brimhold.Game.Troops.Avoidance;

public struct KDBounds(Vector3 min, Vector3 max)
{
    public Vector3 min = min, max = max;

    public readonly Vector3 size => max - min;

    public readonly Vector3 ClosestPoint(Vector3 p) => Vector3.Max(min, Vector3.Min(max, p));

    public readonly bool Overlaps(in KDBounds other) =>
        min.x <= other.max.x && min.y <= other.max.y && min.z <= other.max.z && max.x >= other.min.x && max.y >= other.min.y && max.z >= other.min.z;
}

/// <summary>A part of the tree: the points from <see cref="start"/> to before <see cref="end"/> in its order.</summary>
public class KDNode
{
    private const int NoAxis = -1;

    /// <summary>Below it lies the negative child, from it on the positive one.</summary>
    public float partitionCoordinate;

    /// <summary>0 to 2 for x, y and z.</summary>
    public int partitionAxis = NoAxis;

    public KDNode? negativeChild, positiveChild;
    public int start, end;
    public KDBounds bounds;

    public int Count => end - start;

    public bool Leaf => partitionAxis == NoAxis;

    internal void Reset(int from, int to, KDBounds box) =>
        (partitionAxis, negativeChild, positiveChild, start, end, bounds) = (NoAxis, null, null, from, to, box);
}

/// <summary>A box between two corners, which may have a place and a turn of its own.</summary>
public struct BoundBox(Vector3 a, Vector3 b)
{
    private Bounds box = Bounds.MinMax(Vector3.Min(a, b), Vector3.Max(a, b));
    private Matrix4x4 m_Transform = Matrix4x4.Identity;

    public readonly Vector3 GetMin() => box.Min;

    public readonly Vector3 GetMax() => box.Max;

    public readonly Vector3 GetCenter() => box.Center;

    public readonly Vector3 GetHalf() => box.Extents;

    public readonly Vector3 GetSize() => box.Size;

    public readonly Matrix4x4 GetTransform() => m_Transform;

    public void SetTransform(Matrix4x4 transform) => m_Transform = transform;

    public void Set(Vector3 a, Vector3 b) => box = Bounds.MinMax(Vector3.Min(a, b), Vector3.Max(a, b));

    public void Clear() => this = new BoundBox(Vector3.Zero, Vector3.Zero);

    public readonly bool RayHit(in Ray ray) => box.Transformed(m_Transform).Raycast(ray, out _);

    /// <summary>Whether a corner of it is in view.</summary>
    public readonly bool IsInView(in Matrix4x4 clip)
    {
        var seen = clip * m_Transform;
        for (var i = 0; i < 8; i++)
        {
            var side = new Vector3((i & 1) == 0 ? -1 : 1, (i & 2) == 0 ? -1 : 1, (i & 4) == 0 ? -1 : 1);
            if (RVOMath.PositionInView(seen, box.Center + Vector3.Scale(box.Extents, side), 1))
                return true;
        }
        return false;
    }
}
