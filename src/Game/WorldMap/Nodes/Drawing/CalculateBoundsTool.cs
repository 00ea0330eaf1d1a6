using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>Measures the meshes of an object by their vertices.</summary>
public class CalculateBoundsTool
{
    public Bounds GetMeshBounds(GameObject gameObject, Mesh? mesh) => Measure(gameObject, mesh, null);

    /// <summary>Measures in the space of another object.</summary>
    public Bounds GetMeshBounds(GameObject gameObject, Mesh? mesh, GameObject parentObject) => Measure(gameObject, mesh, parentObject);

    public Bounds GetMeshBounds(GameObject gameObject, Mesh? mesh, bool localPositon, GameObject parentObject) =>
        Measure(gameObject, mesh, localPositon ? parentObject : null);

    /// <summary>Goes round all meshes of the object and what is active below it, skinned ones in their present pose.</summary>
    /// <param name="localPositon">In the object's own space instead of the world's.</param>
    public Bounds CalculatePreciseBounds(GameObject gameObject, bool localPositon)
    {
        Bounds? all = null;
        foreach (var filter in gameObject.GetComponentsInChildren<MeshFilter>())
            Add(filter.GameObject, filter.Mesh);
        var skins = gameObject.GetComponentsInChildren<SkinnedMeshRenderer>();
        if (skins.Length == 0)
            return all ?? default;
        var pose = new Mesh();
        foreach (var skin in skins)
        {
            skin.Bake(pose);
            Add(skin.GameObject, pose);
        }
        EngineObject.DestroyNow(pose);
        return all ?? default;

        void Add(GameObject owner, Mesh? mesh)
        {
            var bounds = GetMeshBounds(owner, mesh, localPositon, gameObject);
            if (all is { } known)
            {
                known.Encapsulate(bounds);
                bounds = known;
            }
            all = bounds;
        }
    }

    private static Bounds Measure(GameObject owner, Mesh? mesh, GameObject? space)
    {
        if (!mesh || mesh.Positions.IsEmpty)
            return default;
        var toSpace = space == null ? owner.Transform.LocalToWorld : space.Transform.WorldToLocal * owner.Transform.LocalToWorld;
        var first = toSpace.MultiplyPoint3x4(mesh.Positions[0]);
        Vector3 min = first, max = first;
        foreach (var vertex in mesh.Positions)
        {
            var point = toSpace.MultiplyPoint3x4(vertex);
            min = Vector3.Min(min, point);
            max = Vector3.Max(max, point);
        }
        return Bounds.MinMax(min, max);
    }
}
