using System;

namespace Brimhold.Engine;

/// <summary>
/// A triangle or a box in the world, given by its corners, the directions of its edges, and those directions across which
/// it may be told apart from another: its normals, and for a flat shape the directions across its edges.
/// </summary>
internal readonly ref struct Convex(ReadOnlySpan<Vector3> corners, ReadOnlySpan<Vector3> edges, ReadOnlySpan<Vector3> normals)
{
    private const int Corners = 8, Edges = 3, Normals = 4;

    /// <summary>Vectors that a shape needs space for.</summary>
    public const int Room = Corners + Edges + Normals;

    private readonly ReadOnlySpan<Vector3> corners = corners, edges = edges, normals = normals;

    public static Convex Box(in Matrix4x4 place, in Bounds box, Span<Vector3> room)
    {
        Span<Vector3> corners = room[..Corners], edges = room.Slice(Corners, Edges), normals = room.Slice(Corners + Edges, 3);
        for (var i = 0; i < Corners; i++)
        {
            var side = new Vector3((i & 1) * 2 - 1, (i >> 1 & 1) * 2 - 1, (i >> 2) * 2 - 1);
            corners[i] = place.MultiplyPoint3x4(box.Center + Vector3.Scale(side, box.Extents));
        }
        for (var i = 0; i < Edges; i++)
            edges[i] = (Vector3)place.GetColumn(i);
        for (var i = 0; i < Edges; i++)
            normals[i] = Vector3.Cross(edges[i], edges[(i + 1) % 3]);
        return new Convex(corners, edges, normals);
    }

    public static Convex Triangle(Vector3 a, Vector3 b, Vector3 c, Span<Vector3> room)
    {
        Span<Vector3> corners = room[..3], edges = room.Slice(Corners, Edges), normals = room.Slice(Corners + Edges, Normals);
        (corners[0], corners[1], corners[2]) = (a, b, c);
        (edges[0], edges[1], edges[2]) = (b - a, c - b, a - c);
        normals[3] = Vector3.Cross(edges[0], edges[1]);
        for (var i = 0; i < Edges; i++)
            normals[i] = Vector3.Cross(normals[3], edges[i]);
        return new Convex(corners, edges, normals);
    }

    /// <summary>Two convex shapes are apart exactly if they are so along one of these directions.</summary>
    public static bool Meet(in Convex a, in Convex b)
    {
        foreach (var normal in a.normals)
        {
            if (AreApart(a, b, normal))
                return false;
        }
        foreach (var normal in b.normals)
        {
            if (AreApart(a, b, normal))
                return false;
        }
        foreach (var edge in a.edges)
        {
            foreach (var other in b.edges)
            {
                if (AreApart(a, b, Vector3.Cross(edge, other)))
                    return false;
            }
        }
        return true;
    }

    private static bool AreApart(in Convex a, in Convex b, Vector3 direction)
    {
        // Parallel edges give no direction, only rounding.
        if (direction.SqrLength < 1e-12f)
            return false;
        (var aMin, var aMax) = Span(a.corners, direction);
        (var bMin, var bMax) = Span(b.corners, direction);
        return aMax < bMin || bMax < aMin;
    }

    private static (float Min, float Max) Span(ReadOnlySpan<Vector3> corners, Vector3 direction)
    {
        float min = float.PositiveInfinity, max = float.NegativeInfinity;
        foreach (var corner in corners)
        {
            var at = Vector3.Dot(corner, direction);
            min = MathF.Min(min, at);
            max = MathF.Max(max, at);
        }
        return (min, max);
    }
}
