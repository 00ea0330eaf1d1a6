using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>Where a ray has met a collider.</summary>
public readonly record struct RayHit(Collider Collider, Vector3 Point, Vector3 Normal, float Distance)
{
    public Transform Transform => Collider.Transform;
}

/// <summary>All enabled colliders, for questions about what lies where. Without a mask, all layers but <c>IgnoreRaycast</c> are asked.</summary>
public static class PhysicsWorld
{
    public const int UsualLayers = ~(1 << Layers.IgnoreRaycast);

    private static readonly BoxTree<Collider> tree = new();
    private static readonly List<Collider> stale = [];

    /// <summary>The nearest collider on a ray.</summary>
    public static bool Raycast(Ray ray, out RayHit hit, float distance = float.PositiveInfinity, int layers = UsualLayers)
    {
        Update();
        var search = new Nearest(ray, layers);
        tree.Raycast(ray.Origin, ray.Direction, distance, ref search);
        hit = search.Hit;
        return hit.Collider is not null;
    }

    public static bool Raycast(Vector3 origin, Vector3 direction, out RayHit hit, float distance = float.PositiveInfinity, int layers = UsualLayers) =>
        Raycast(new Ray(origin, direction), out hit, distance, layers);

    /// <summary>Fills the list with every collider on a ray, the nearest first.</summary>
    public static void RaycastAll(Ray ray, List<RayHit> hits, float distance = float.PositiveInfinity, int layers = UsualLayers)
    {
        hits.Clear();
        Update();
        var search = new All(ray, layers, hits);
        tree.Raycast(ray.Origin, ray.Direction, distance, ref search);
        hits.Sort(static (a, b) => a.Distance.CompareTo(b.Distance));
    }

    /// <summary>Fills the list with the colliders that a ball touches or holds, in no certain order.</summary>
    public static void OverlapSphere(Vector3 center, float radius, List<Collider> touched, int layers = UsualLayers)
    {
        touched.Clear();
        Update();
        var search = new Overlaps(center, radius, layers, touched);
        Vector3 reach = Vector3.One * radius;
        tree.Overlap(center - reach, center + reach, ref search);
    }

    public static Collider[] OverlapSphere(Vector3 center, float radius, int layers = UsualLayers)
    {
        var touched = new List<Collider>();
        OverlapSphere(center, radius, touched, layers);
        return touched.ToArray();
    }

    internal static void Refresh(Collider collider)
    {
        if (collider.staleSlot != Collider.None) return;
        collider.staleSlot = stale.Count;
        stale.Add(collider);
    }

    internal static void Remove(Collider collider)
    {
        TakeOut(collider);
        if (collider.staleSlot == Collider.None) return;
        Collider last = stale[^1];
        stale[collider.staleSlot] = last;
        last.staleSlot = collider.staleSlot;
        stale.RemoveAt(stale.Count - 1);
        collider.staleSlot = Collider.None;
    }

    internal static void Reset()
    {
        tree.Clear();
        stale.Clear();
    }

    /// <summary>Brings the tree up to date with all that has moved since the last question.</summary>
    private static void Update()
    {
        foreach (Collider collider in stale)
        {
            collider.staleSlot = Collider.None;
            Bounds bounds = collider.Bounds;
            Vector3 min = bounds.Min, max = bounds.Max;
            // Also false for what is not a number: such a place can't be found, and would harm the others in the tree.
            if (!(bounds.Extents.SqrLength > 0 && min.SqrLength < 1e30f && max.SqrLength < 1e30f)) TakeOut(collider);
            else if (collider.leaf == Collider.None) collider.leaf = tree.Add(collider, min, max);
            else tree.Move(collider.leaf, min, max);
        }
        stale.Clear();
    }

    private static void TakeOut(Collider collider)
    {
        if (collider.leaf == Collider.None) return;
        tree.Remove(collider.leaf);
        collider.leaf = Collider.None;
    }

    private static bool IsAsked(Collider collider, int layers) => (layers >> collider.GameObject.Layer & 1) != 0;

    private static bool Meet(Collider collider, in Ray ray, ref float reach, out RayHit hit)
    {
        // The way counts the same in both spaces, since the direction is transformed with its length.
        Matrix4x4 toLocal = collider.Transform.WorldToLocal;
        if (!collider.RaycastLocal(toLocal.MultiplyPoint3x4(ray.Origin), toLocal.MultiplyVector(ray.Direction), ref reach, out Vector3 normal))
        {
            hit = default;
            return false;
        }
        // Normals go over by the transposed inverse, or a stretched shape would bend them.
        Vector3 turned = toLocal.Transpose.MultiplyVector(normal).Normalized;
        if (Vector3.Dot(turned, ray.Direction) > 0) turned = -turned;
        hit = new RayHit(collider, ray.GetPoint(reach), turned, reach);
        return true;
    }

    private struct Nearest(Ray ray, int layers) : IBoxVisitor<Collider>
    {
        public RayHit Hit;

        public void Visit(Collider collider, ref float reach)
        {
            if (IsAsked(collider, layers) && Meet(collider, ray, ref reach, out RayHit found)) Hit = found;
        }
    }

    private readonly struct All(Ray ray, int layers, List<RayHit> hits) : IBoxVisitor<Collider>
    {
        public void Visit(Collider collider, ref float reach)
        {
            float own = reach;
            if (IsAsked(collider, layers) && Meet(collider, ray, ref own, out RayHit found)) hits.Add(found);
        }
    }

    private readonly struct Overlaps(Vector3 center, float radius, int layers, List<Collider> touched) : IBoxVisitor<Collider>
    {
        public void Visit(Collider collider, ref float reach)
        {
            if (IsAsked(collider, layers) && collider.Touches(center, radius)) touched.Add(collider);
        }
    }
}
