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

    internal static readonly ColliderSet Colliders = new(), FlatColliders = new();

    /// <summary>Off, the physics waits for <see cref="Step"/>. The hooks of the fixed steps go on all the same.</summary>
    public static bool StepsItself { get; set; } = true;

    /// <summary>
    /// Lets time pass for colliders: behaviours hear what theirs have begun and ceased to touch. As nothing is moved by forces,
    /// it doesn't matter how much time it is.
    /// </summary>
    /// <param name="seconds">With 0 nothing happens.</param>
    public static void Step(float seconds)
    {
        if (seconds > 0)
            Contacts.Update();
    }

    /// <summary>The nearest collider on a ray.</summary>
    public static bool Raycast(Ray ray, out RayHit hit, float distance = float.PositiveInfinity, int layers = UsualLayers)
    {
        var search = new Nearest(ray, layers);
        Colliders.Tree.Raycast(ray.Origin, ray.Direction, distance, ref search);
        hit = search.Hit;
        return hit.Collider is not null;
    }

    public static bool Raycast(Vector3 origin, Vector3 direction, out RayHit hit, float distance = float.PositiveInfinity, int layers = UsualLayers) =>
        Raycast(new Ray(origin, direction), out hit, distance, layers);

    /// <summary>Fills the list with every collider on a ray, the nearest first.</summary>
    public static void RaycastAll(Ray ray, List<RayHit> hits, float distance = float.PositiveInfinity, int layers = UsualLayers)
    {
        hits.Clear();
        var search = new All(ray, layers, hits);
        Colliders.Tree.Raycast(ray.Origin, ray.Direction, distance, ref search);
        hits.Sort(static (a, b) => a.Distance.CompareTo(b.Distance));
    }

    /// <summary>Fills the list with the colliders that a ball touches or holds, in no certain order.</summary>
    public static void OverlapSphere(Vector3 center, float radius, List<Collider> touched, int layers = UsualLayers)
    {
        touched.Clear();
        var search = new Overlaps(center, radius, layers, touched);
        var reach = Vector3.One * radius;
        Colliders.Tree.Overlap(center - reach, center + reach, ref search);
    }

    public static Collider[] OverlapSphere(Vector3 center, float radius, int layers = UsualLayers)
    {
        var touched = new List<Collider>();
        OverlapSphere(center, radius, touched, layers);
        return touched.ToArray();
    }

    internal static void StepByItself()
    {
        if (StepsItself)
            Step(Time.FixedStep);
    }

    internal static void Reset()
    {
        Colliders.Clear();
        FlatColliders.Clear();
        StepsItself = true;
    }

    private static bool IsAsked(Collider collider, int layers) => (layers >> collider.GameObject.Layer & 1) != 0;

    private static bool Meet(Collider collider, in Ray ray, ref float reach, out RayHit hit)
    {
        // The way counts the same in both spaces, since the direction is transformed with its length.
        var toLocal = collider.Transform.WorldToLocal;
        if (!collider.RaycastLocal(toLocal.MultiplyPoint3x4(ray.Origin), toLocal.MultiplyVector(ray.Direction), ref reach, out var normal))
        {
            hit = default;
            return false;
        }
        // Normals go over by the transposed inverse, or a stretched shape would bend them.
        var turned = toLocal.Transpose.MultiplyVector(normal).Normalized;
        if (Vector3.Dot(turned, ray.Direction) > 0)
            turned = -turned;
        hit = new RayHit(collider, ray.GetPoint(reach), turned, reach);
        return true;
    }

    private struct Nearest(Ray ray, int layers) : IBoxVisitor<AnyCollider>
    {
        public RayHit Hit;

        public void Visit(AnyCollider item, ref float reach)
        {
            var collider = (Collider)item;
            if (IsAsked(collider, layers) && Meet(collider, ray, ref reach, out var found))
                Hit = found;
        }
    }

    private readonly struct All(Ray ray, int layers, List<RayHit> hits) : IBoxVisitor<AnyCollider>
    {
        public void Visit(AnyCollider item, ref float reach)
        {
            var collider = (Collider)item;
            var own = reach;
            if (IsAsked(collider, layers) && Meet(collider, ray, ref own, out var found))
                hits.Add(found);
        }
    }

    private readonly struct Overlaps(Vector3 center, float radius, int layers, List<Collider> touched) : IBoxVisitor<AnyCollider>
    {
        public void Visit(AnyCollider item, ref float reach)
        {
            var collider = (Collider)item;
            if (IsAsked(collider, layers) && collider.Touches(center, radius))
                touched.Add(collider);
        }
    }
}
