using System;

namespace Brimhold.Engine;

/// <summary>A shape that rays and overlap questions find while it is enabled. It follows its object's transform.</summary>
public abstract class Collider : AnyCollider
{
    public sealed override Bounds Bounds => LocalBounds.Transformed(Transform.LocalToWorld);

    internal sealed override ColliderSet Set => PhysicsWorld.Colliders;

    internal abstract Bounds LocalBounds { get; }

    /// <summary>A ray in the collider's own space. The direction may have any length; the distance counts in it.</summary>
    internal abstract bool RaycastLocal(Vector3 origin, Vector3 direction, ref float distance, out Vector3 normal);

    internal abstract bool Touches(Vector3 center, float radius);

    /// <param name="bounds">Those of the convex shape.</param>
    internal abstract bool Touches(in Convex shape, in Bounds bounds);
}

public sealed class BoxCollider : Collider
{
    [Stored] private Vector3 center;
    [Stored] private Vector3 size = Vector3.One;

    public Vector3 Center
    {
        get => center;
        set
        {
            center = value;
            MarkStale();
        }
    }

    public Vector3 Size
    {
        get => size;
        set
        {
            size = value;
            MarkStale();
        }
    }

    internal override Bounds LocalBounds => new(center, new Vector3(MathF.Abs(size.x), MathF.Abs(size.y), MathF.Abs(size.z)));

    /// <summary>Met from outside only: who stands in a box looks out of it.</summary>
    internal override bool RaycastLocal(Vector3 origin, Vector3 direction, ref float distance, out Vector3 normal)
    {
        normal = default;
        var box = LocalBounds;
        if (box.Contains(origin))
            return false;
        var inverse = Slabs.Invert(direction);
        if (!Slabs.Enter(box.Min, box.Max, origin, inverse, distance, out var entry, out _))
            return false;
        distance = entry;
        // The side that the point lies on, or is nearest to after rounding.
        var at = origin + direction * entry - box.Center;
        var best = float.PositiveInfinity;
        for (var axis = 0; axis < 3; axis++)
        {
            var gap = MathF.Abs(box.Extents[axis] - MathF.Abs(at[axis]));
            if (gap >= best)
                continue;
            best = gap;
            normal = default;
            normal[axis] = at[axis] < 0 ? -1 : 1;
        }
        return true;
    }

    internal override bool Touches(Vector3 ball, float radius)
    {
        // The axes of the box as they stand in the world, each with its own length.
        var place = Transform.LocalToWorld;
        var box = LocalBounds;
        Vector3 middle = place.MultiplyPoint3x4(box.Center), nearest = middle;
        for (var axis = 0; axis < 3; axis++)
        {
            var edge = (Vector3)place.GetColumn(axis);
            float length = edge.Length, reach = length * box.Extents[axis];
            if (length > 0)
                nearest += edge / length * Maths.Clamp(Vector3.Dot(ball - middle, edge) / length, -reach, reach);
        }
        return (nearest - ball).SqrLength <= radius * radius;
    }

    internal override bool Touches(in Convex shape, in Bounds bounds) =>
        Convex.Meet(shape, Convex.Box(Transform.LocalToWorld, LocalBounds, stackalloc Vector3[Convex.Room]));

    internal override bool Touches(AnyCollider other) =>
        ((Collider)other).Touches(Convex.Box(Transform.LocalToWorld, LocalBounds, stackalloc Vector3[Convex.Room]), Bounds);
}

/// <summary>The triangles of a mesh, which may be the drawn one. They are taken over when the mesh is set: set it again after changing it.</summary>
public sealed class MeshCollider : Collider
{
    [Stored] private Mesh? mesh;
    private TriangleTree? tree;

    public Mesh? Mesh
    {
        get => mesh;
        set
        {
            mesh = value;
            tree = null;
            MarkStale();
        }
    }

    private TriangleTree? Tree => tree ??= mesh == null ? null : TriangleTree.Of(mesh);

    internal override Bounds LocalBounds => Tree?.Bounds ?? default;

    internal override bool RaycastLocal(Vector3 origin, Vector3 direction, ref float distance, out Vector3 normal)
    {
        normal = default;
        return Tree is { } triangles && triangles.Raycast(origin, direction, ref distance, out normal);
    }

    internal override bool Touches(Vector3 center, float radius) =>
        Tree is { } triangles && triangles.Touches(Transform.LocalToWorld, Transform.WorldToLocal, center, radius);

    internal override bool Touches(in Convex shape, in Bounds bounds)
    {
        if (Tree is not { } triangles)
            return false;
        var test = new TriangleTest(Transform.LocalToWorld, shape, null);
        return triangles.Any(bounds.Transformed(Transform.WorldToLocal), ref test);
    }

    internal override bool Touches(AnyCollider other)
    {
        if (Tree is not { } triangles)
            return false;
        var test = new TriangleTest(Transform.LocalToWorld, default, (Collider)other);
        return triangles.Any(other.Bounds.Transformed(Transform.WorldToLocal), ref test);
    }

    /// <summary>Does a triangle touch a convex shape, or another collider?</summary>
    private readonly ref struct TriangleTest(Matrix4x4 place, Convex shape, Collider? other) : ITriangleTest
    {
        private readonly Convex shape = shape;

        public bool Holds(Vector3 a, Vector3 b, Vector3 c)
        {
            (a, b, c) = (place.MultiplyPoint3x4(a), place.MultiplyPoint3x4(b), place.MultiplyPoint3x4(c));
            var triangle = Convex.Triangle(a, b, c, stackalloc Vector3[Convex.Room]);
            if (other is null)
                return Convex.Meet(triangle, shape);
            return other.Touches(triangle, Bounds.MinMax(Vector3.Min(a, Vector3.Min(b, c)), Vector3.Max(a, Vector3.Max(b, c))));
        }
    }
}
