using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>A way over the ground. It can be used again for the next question.</summary>
public sealed class NavPath
{
    internal readonly List<Vector3> corners = [];

    /// <summary>The places at which the way turns, with its start and its end.</summary>
    public IReadOnlyList<Vector3> Corners => corners;

    /// <summary>Whether it leads to the goal. If not, it ends where one gets nearest to it.</summary>
    public bool IsComplete { get; internal set; }

    public void Clear()
    {
        corners.Clear();
        IsComplete = false;
    }
}

/// <summary>The ground that figures can walk on, from all builders and meshes that are there, and ways over it.</summary>
public static class Navigation
{
    /// <summary>How far beside the ground a place may lie and still count as on it, unless a question says otherwise.</summary>
    public const float UsualReach = 2;

    private static readonly List<NavMesh> meshes = [];
    private static readonly List<LocalNavMeshBuilder> builders = [];
    private static readonly PathFinder finder = new();

    /// <summary>Grows when the ground changes.</summary>
    internal static int Version { get; private set; }

    /// <summary>How many triangles the last search has looked at.</summary>
    internal static int Effort => finder.Visited;

    public static void Add(NavMesh mesh)
    {
        meshes.Add(mesh);
        Version++;
    }

    public static void Remove(NavMesh mesh)
    {
        if (meshes.Remove(mesh))
            Version++;
    }

    /// <summary>The shortest way between two places.</summary>
    /// <param name="path">Gets the answer.</param>
    /// <param name="reach">How far beside the ground the two may lie.</param>
    /// <returns>false when one of them is nowhere near the ground, or they lie on different meshes</returns>
    public static bool FindPath(Vector3 from, Vector3 to, NavPath path, float reach = UsualReach)
    {
        path.Clear();
        (var mesh, var start) = Find(from, reach);
        if (mesh is null)
            return false;
        var end = mesh.Find(to, reach);
        if (end.IsNone)
            return false;
        FindPath(mesh, start, end, path);
        return true;
    }

    internal static void FindPath(NavMesh mesh, in NavPoint from, in NavPoint to, NavPath path)
    {
        var island = mesh.IslandOf(from.Triangle);
        path.IsComplete = mesh.IslandOf(to.Triangle) == island;
        finder.Find(mesh, from, path.IsComplete ? to : mesh.FindOn(island, to.Position), path.corners);
    }

    /// <summary>The nearest place on any mesh.</summary>
    internal static (NavMesh? Mesh, NavPoint Place) Find(Vector3 point, float reach)
    {
        Update();
        (NavMesh? Mesh, NavPoint Place) best = (null, NavPoint.None);
        foreach (var mesh in meshes)
        {
            var place = mesh.Find(point, reach);
            if (place.IsNone)
                continue;
            best = (mesh, place);
            reach = Vector3.Distance(place.Position, point);
        }
        return best;
    }

    internal static void Add(LocalNavMeshBuilder builder) => builders.Add(builder);

    internal static void Remove(LocalNavMeshBuilder builder) => builders.Remove(builder);

    /// <summary>Lets builders bring their meshes up to date.</summary>
    internal static void Update()
    {
        for (var i = 0; i < builders.Count; i++)
            builders[i].Follow();
    }

    internal static void Reset()
    {
        meshes.Clear();
        builders.Clear();
        NavCrowd.Reset();
        Version++;
    }
}
