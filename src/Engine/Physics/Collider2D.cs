using System;

namespace Brimhold.Engine;

/// <summary>An area in the plane of world x and y, surrounded by an outline. It meets other areas only, whatever their depth.</summary>
public abstract class Collider2D : AnyCollider
{
    private Vector2[] outline = [];

    /// <summary>The area's corners in the object's own space, one after the other round it.</summary>
    private protected abstract ReadOnlySpan<Vector2> Corners { get; }

    public sealed override Bounds Bounds
    {
        get
        {
            var corners = Outline();
            if (corners.IsEmpty)
                return default;
            Vector2 min = corners[0], max = min;
            foreach (var corner in corners)
                (min, max) = (Vector2.Min(min, corner), Vector2.Max(max, corner));
            return Bounds.MinMax(min, max);
        }
    }

    internal sealed override ColliderSet Set => PhysicsWorld.FlatColliders;

    /// <param name="point">In the world.</param>
    public bool Contains(Vector2 point) => Contains(Outline(), point);

    internal sealed override bool Touches(AnyCollider other)
    {
        ReadOnlySpan<Vector2> mine = Outline(), theirs = ((Collider2D)other).Outline();
        if (mine.IsEmpty || theirs.IsEmpty)
            return false;
        return Contains(mine, theirs[0]) || Contains(theirs, mine[0]) || Cross(mine, theirs);
    }

    /// <summary>The corners in the world; valid until the next call.</summary>
    private ReadOnlySpan<Vector2> Outline()
    {
        var corners = Corners;
        if (outline.Length < corners.Length)
            outline = new Vector2[corners.Length];
        var place = Transform.LocalToWorld;
        for (var i = 0; i < corners.Length; i++)
            outline[i] = (Vector2)place.MultiplyPoint3x4(corners[i]);
        return outline.AsSpan(0, corners.Length);
    }

    /// <summary>A point is inside if a line from it to the right crosses the outline an odd number of times.</summary>
    private static bool Contains(ReadOnlySpan<Vector2> outline, Vector2 point)
    {
        var inside = false;
        for (int i = 0, last = outline.Length - 1; i < outline.Length; last = i++)
        {
            Vector2 a = outline[i], b = outline[last];
            if (a.y > point.y != b.y > point.y && point.x < a.x + (point.y - a.y) / (b.y - a.y) * (b.x - a.x))
                inside = !inside;
        }
        return inside;
    }

    private static bool Cross(ReadOnlySpan<Vector2> one, ReadOnlySpan<Vector2> other)
    {
        var a = one[^1];
        foreach (var b in one)
        {
            var c = other[^1];
            foreach (var d in other)
            {
                if (MayMeet(a.x, b.x, c.x, d.x) && MayMeet(a.y, b.y, c.y, d.y) && Side(a, b, c) * Side(a, b, d) <= 0 && Side(c, d, a) * Side(c, d, b) <= 0)
                    return true;
                c = d;
            }
            a = b;
        }
        return false;
    }

    /// <summary>Edges on one line lie on neither side of each other, however far apart they are.</summary>
    private static bool MayMeet(float a, float b, float c, float d) => MathF.Max(a, b) >= MathF.Min(c, d) && MathF.Max(c, d) >= MathF.Min(a, b);

    private static float Side(Vector2 a, Vector2 b, Vector2 point) => (b.x - a.x) * (point.y - a.y) - (b.y - a.y) * (point.x - a.x);
}

/// <summary>An area of any shape, also with bays.</summary>
public sealed class PolygonCollider2D : Collider2D
{
    [Stored] private Vector2[] points = [];

    /// <summary>The corners in the object's own space, one after the other round the area. Set them again after changing one.</summary>
    public Vector2[] Points
    {
        get => points;
        set
        {
            points = value;
            MarkStale();
        }
    }

    private protected override ReadOnlySpan<Vector2> Corners => points;
}

public sealed class BoxCollider2D : Collider2D
{
    [Stored] private Vector2 center;
    [Stored] private Vector2 size = Vector2.One;

    private readonly Vector2[] corners = new Vector2[4];

    public Vector2 Center
    {
        get => center;
        set
        {
            center = value;
            MarkStale();
        }
    }

    public Vector2 Size
    {
        get => size;
        set
        {
            size = value;
            MarkStale();
        }
    }

    private protected override ReadOnlySpan<Vector2> Corners
    {
        get
        {
            var half = size / 2;
            (corners[0], corners[1], corners[2], corners[3]) =
                (center - half, center + new Vector2(-half.x, half.y), center + half, center + new Vector2(half.x, -half.y));
            return corners;
        }
    }
}
