using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Runtime;

namespace HexTiles;

/// <summary>
/// Makes the objects of roads, rivers, banks, lakes and holes. Objects that aren't shown any more wait here, switched off, for the
/// next unit of their kind, and keep materials, curves and buffers.
/// </summary>
public static partial class SplineManager
{
    /// <summary>River bed, river bank, flat. A row is a key: in-tangent, its weight, out-tangent, its weight, time, value; weights count for nothing.</summary>
    private static readonly List<float[,]> CurveKeyframes =
    [
        new[,]
        {
            { 0, 0, 0, 0, 0, 0 },
            { 0.0262286f, 0.333333f, 0.0262286f, 0.459799f, 0.140434f, 0 },
            { 0, 0.333333f, 0, 0.333333f, 0.205618f, -2 },
            { 0, 0.333333f, 0, 0.333333f, 0.832814f, -2 },
            { -0.0347582f, 0.339956f, -0.0347582f, 0.333333f, 0.906719f, 0 },
            { 0, 0, 0, 0, 1, 0 },
        },
        new[,]
        {
            { 0, 0, 0, 0, 0, -9.90947f },
            { 11.262f, 0.0991047f, 0.428539f, 0.259723f, 0.476518f, -2.34141f },
            { -0.203494f, 0.333333f, -0.203494f, 1, 0.675825f, -2.34141f },
            { 0.318538f, 0.333333f, 0.318538f, 0.159195f, 0.678038f, 0 },
            { 0, 0, 0, 0, 1, 0 },
        },
        new float[,]
        {
            { 0, 0, 0, 0, 0, 0 },
            { 0, 0, 0, 0, 1, 0 },
        },
    ];

    private static readonly Dictionary<SceneUnit.SceneUnitType, List<GameObject>> SplineList = [];

    // Filled and emptied by RecycleSplineGo, which runs often.
    private static readonly List<RamSpline> ribbons = [];
    private static readonly List<CustomLakePolygon> polygons = [];

    static SplineManager() => GameSession.Ended += Clear;

    /// <summary>Ends the objects that wait. The map does it when it is left.</summary>
    internal static void Clear()
    {
        foreach (var free in SplineList.Values)
        {
            foreach (var obj in free)
                EngineObject.Destroy(obj);
        }
        SplineList.Clear();
    }

    /// <returns>An object that was given back, switched on; null when there is none or it has ended with its scene.</returns>
    public static GameObject? GetSplineGo(SceneUnit.SceneUnitType type)
    {
        if (!SplineList.TryGetValue(type, out var free) || free.Count == 0)
            return null;
        var last = free[^1];
        free.RemoveAt(free.Count - 1);
        if (!last)
            return null;
        last.SetActive(true);
        return last;
    }

    /// <summary>Takes the object out of sight and its shape off it, so that the next unit can't show it.</summary>
    public static void RecycleSplineGo(SceneUnit.SceneUnitType type, GameObject obj)
    {
        if (!SplineList.TryGetValue(type, out var free))
            SplineList[type] = free = [];
        free.Add(obj);
        obj.SetActive(false);
        obj.GetComponentsInChildren(true, ribbons);
        foreach (var ribbon in ribbons)
            ribbon.Clear();
        ribbons.Clear();
        obj.GetComponentsInChildren(true, polygons);
        foreach (var polygon in polygons)
        {
            polygon.Clear();
            polygon.DropMesh();
        }
        polygons.Clear();
    }

    public static Curve GetAnimationCurve(int idx)
    {
        var table = CurveKeyframes[idx];
        var keys = new CurveKey[table.GetLength(0)];
        for (var i = 0; i < keys.Length; i++)
            keys[i] = new CurveKey(table[i, 4], table[i, 5], table[i, 0], table[i, 2]);
        return new Curve(keys);
    }

    /// <summary>Makes the object show a ribbon.</summary>
    /// <param name="shader">For a new material when none is given.</param>
    public static RamSpline AttachSpline(GameObject go, Shader? shader, Material? mat)
    {
        var spline = go.AddComponent<RamSpline>();
        go.Layer = Layers.Water;
        AddRenderer(go, mat ?? (shader ? new Material(shader) : null));
        return spline;
    }

    internal static void AddRenderer(GameObject go, Material? material)
    {
        go.AddComponent<MeshFilter>();
        var renderer = go.AddComponent<MeshRenderer>();
        renderer.CastShadows = renderer.ReceiveShadows = false;
        if (material)
            renderer.SharedMaterial = material;
    }

    /// <summary>Its own material, since it takes over the look of the ground around it.</summary>
    private static Material? CopyOfTerrainObject() => HexTileMap.TerrainObject ? new Material(HexTileMap.TerrainObject) : null;

    private static GameObject AddChild(GameObject parent, string name)
    {
        var child = new GameObject(name) { Layer = Layers.Water };
        child.Transform.SetParent(parent.Transform, false);
        return child;
    }

    private static Vector3 OnGround(Vector3 place) => new(place.x, 0, place.z);
}
