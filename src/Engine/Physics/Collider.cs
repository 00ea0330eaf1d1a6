using System;

namespace Brimhold.Engine;

/// <summary>A shape that rays and overlap questions find while it is enabled. It follows its object's transform.</summary>
public abstract class Collider : Behaviour, IPlacementListener
{
    internal const int None = -1;

    [Stored] private bool isTrigger;

    // Where the physics world keeps it: in its tree, and in its list of colliders to look at again.
    internal int leaf = None, staleSlot = None;

    /// <summary>Tells about others that enter and leave it instead of standing for something solid. Rays find it all the same.</summary>
    public bool IsTrigger { get => isTrigger; set => isTrigger = value; }

    /// <summary>In the world, along its axes.</summary>
    public Bounds Bounds => LocalBounds.Transformed(Transform.LocalToWorld);

    internal abstract Bounds LocalBounds { get; }

    /// <summary>A ray in the collider's own space. The direction may have any length; the distance counts in it.</summary>
    internal abstract bool RaycastLocal(Vector3 origin, Vector3 direction, ref float distance, out Vector3 normal);

    internal abstract bool Touches(Vector3 center, float radius);

    protected internal override void OnSwitchedOn()
    {
        Transform.AddPlacementListener(this);
        MarkStale();
    }

    protected internal override void OnSwitchedOff()
    {
        Transform.RemovePlacementListener(this);
        PhysicsWorld.Remove(this);
    }

    void IPlacementListener.PlacementChanged(Transform transform) => MarkStale();

    /// <summary>The shape or its place has changed; the world looks at it before the next question.</summary>
    protected void MarkStale()
    {
        if (IsActiveAndEnabled) PhysicsWorld.Refresh(this);
    }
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
        Bounds box = LocalBounds;
        if (box.Contains(origin)) return false;
        var inverse = new Vector3(BoxTree<Collider>.Invert(direction.x), BoxTree<Collider>.Invert(direction.y), BoxTree<Collider>.Invert(direction.z));
        if (!Slabs.Enter(box.Min, box.Max, origin, inverse, distance, out float entry, out _)) return false;
        distance = entry;
        // The side that the point lies on, or is nearest to after rounding.
        Vector3 at = origin + direction * entry - box.Center;
        float best = float.PositiveInfinity;
        for (int axis = 0; axis < 3; axis++)
        {
            float gap = MathF.Abs(box.Extents[axis] - MathF.Abs(at[axis]));
            if (gap >= best) continue;
            best = gap;
            normal = default;
            normal[axis] = at[axis] < 0 ? -1 : 1;
        }
        return true;
    }

    internal override bool Touches(Vector3 ball, float radius)
    {
        // The axes of the box as they stand in the world, each with its own length.
        Matrix4x4 place = Transform.LocalToWorld;
        Bounds box = LocalBounds;
        Vector3 middle = place.MultiplyPoint3x4(box.Center), nearest = middle;
        for (int axis = 0; axis < 3; axis++)
        {
            var edge = (Vector3)place.GetColumn(axis);
            float length = edge.Length, reach = length * box.Extents[axis];
            if (length > 0) nearest += edge / length * Maths.Clamp(Vector3.Dot(ball - middle, edge) / length, -reach, reach);
        }
        return (nearest - ball).SqrLength <= radius * radius;
    }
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
}
