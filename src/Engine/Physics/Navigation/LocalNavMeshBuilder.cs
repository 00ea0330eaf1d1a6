using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>
/// Finds out where one can walk around its object, from the drawn meshes and the colliders there. It does so when it is first needed,
/// when asked to, and, in the background, when its object has moved on. What moves later, such as a door, wants a <see cref="Rebuild"/>.
/// </summary>
public class LocalNavMeshBuilder : Behaviour
{
    private const int MostCells = 4_000_000;

    /// <summary>A box from the origin to (1, 1, 1), three corners a triangle. The bits of a corner's number are its x, y and z.</summary>
    private static readonly byte[] boxTriangles =
        [2, 6, 7, 2, 7, 3, 0, 1, 5, 0, 5, 4, 0, 2, 3, 0, 3, 1, 4, 5, 7, 4, 7, 6, 0, 4, 6, 0, 6, 2, 1, 3, 7, 1, 7, 5];

    [Stored] private Vector3 size = new(60, 20, 60);
    [Stored] private float cellSize = 0.2f;
    [Stored] private float walkerRadius = 0.4f;
    [Stored] private float walkerHeight = 1.8f;
    [Stored] private float stepHeight = 0.4f;
    [Stored] private float steepestSlope = 45;
    [Stored] private int layers = ~Engine.Layers.Mask("IgnoreRaycast", "TransparentFX", "Water", "UI", "UI3D", "Player");

    private readonly List<AnyCollider> colliders = [];
    private NavMesh? mesh;
    private Vector3 center;
    private bool isStale, hasStarted, isCoarse;
    private JobHandle running;
    private Work? work;

    /// <summary>Of the box around the object that is looked at.</summary>
    public Vector3 Size { get => size; set => size = value; }

    /// <summary>How finely the surroundings are looked at. Half the walker's radius is a good measure.</summary>
    public float CellSize { get => cellSize; set => cellSize = value; }

    public float WalkerRadius { get => walkerRadius; set => walkerRadius = value; }

    public float WalkerHeight { get => walkerHeight; set => walkerHeight = value; }

    public float StepHeight { get => stepHeight; set => stepHeight = value; }

    /// <summary>Degrees.</summary>
    public float SteepestSlope { get => steepestSlope; set => steepestSlope = value; }

    /// <summary>One bit for each layer whose objects count.</summary>
    public int Layers { get => layers; set => layers = value; }

    /// <summary>The ground as it was found last.</summary>
    public NavMesh? Mesh
    {
        get
        {
            Navigation.Update();
            return mesh;
        }
    }

    /// <summary>Looks at everything anew before the next question about the ground.</summary>
    public void Rebuild() => isStale = true;

    protected internal override void OnEnable()
    {
        isStale = true;
        Navigation.Add(this);
    }

    protected internal override void Start()
    {
        // Somebody may have asked while the scene was still being made.
        isStale = true;
        hasStarted = true;
    }

    protected internal override void OnDisable()
    {
        Navigation.Remove(this);
        work = null;
        Show(null);
    }

    /// <summary>Asked before each question about the ground, so it does nothing most of the time.</summary>
    internal void Follow()
    {
        if (isStale)
        {
            isStale = false;
            work = null;
            Begin().Execute();
            End();
            return;
        }
        if (work is not null)
        {
            if (running.IsCompleted)
                End();
            return;
        }
        var way = Transform.Position - center;
        if (!hasStarted || (MathF.Abs(way.x) < size.x / 4 && MathF.Abs(way.z) < size.z / 4 && MathF.Abs(way.y) < size.y / 4))
            return;
        running = Begin().Schedule();
    }

    private Work Begin()
    {
        center = Transform.Position;
        var wanted = MathF.Max(cellSize, 0.02f);
        var cell = MathF.Max(wanted, MathF.Sqrt(MathF.Abs(size.x * size.z) / MostCells));
        if (cell > wanted && !isCoarse)
            EngineLog.Warn($"The navigation mesh around \"{Name}\" would have more than {MostCells} cells; it gets larger ones");
        isCoarse = cell > wanted;
        var area = new Bounds(center, size);
        work = new Work(new WalkerSize(area, cell, walkerRadius, walkerHeight, stepHeight, steepestSlope), Collect(area));
        return work;
    }

    private void End()
    {
        Show(work!.Result);
        work = null;
    }

    private void Show(NavMesh? next)
    {
        if (mesh is not null)
            Navigation.Remove(mesh);
        mesh = next;
        if (mesh is not null)
            Navigation.Add(mesh);
    }

    private NavSources Collect(Bounds area)
    {
        var sources = new NavSources();
        foreach (var renderer in GameObject.FindAll<MeshRenderer>())
        {
            if (renderer.isOn && Counts(renderer) && renderer.GetComponent<MeshFilter>()?.Mesh is { } drawn && area.Intersects(renderer.Bounds))
                Add(sources, drawn, renderer.Transform.LocalToWorld);
        }
        colliders.Clear();
        var search = new Search(colliders);
        PhysicsWorld.Colliders.Tree.Overlap(area.Min, area.Max, ref search);
        foreach (var collider in colliders)
        {
            if (collider.IsTrigger || !Counts(collider))
                continue;
            if (collider is BoxCollider box)
                AddBox(sources, box.LocalBounds, collider.Transform.LocalToWorld);
            else if (collider is MeshCollider { Mesh: { } solid })
                Add(sources, solid, collider.Transform.LocalToWorld);
        }
        return sources;
    }

    /// <summary>Figures that walk are no part of the ground.</summary>
    private bool Counts(Component part) => (layers >> part.GameObject.Layer & 1) != 0 && !part.GetComponentInParent<NavAgent>();

    private static void Add(NavSources sources, Mesh shape, in Matrix4x4 place)
    {
        var positions = shape.Positions;
        // A mirrored shape has its triangles the other way round.
        var (second, third) = place.Determinant < 0 ? (2, 1) : (1, 2);
        for (var part = 0; part < shape.SubMeshCount; part++)
        {
            var indices = shape.GetTriangles(part);
            for (var i = 0; i + 2 < indices.Length; i += 3)
            {
                sources.Corners.Add(place.MultiplyPoint3x4(positions[indices[i]]));
                sources.Corners.Add(place.MultiplyPoint3x4(positions[indices[i + second]]));
                sources.Corners.Add(place.MultiplyPoint3x4(positions[indices[i + third]]));
            }
        }
        sources.Ends.Add(sources.Corners.Count);
    }

    private static void AddBox(NavSources sources, Bounds box, in Matrix4x4 place)
    {
        foreach (var corner in boxTriangles)
            sources.Corners.Add(place.MultiplyPoint3x4(box.Min + Vector3.Scale(box.Size, new Vector3(corner & 1, corner >> 1 & 1, corner >> 2))));
        sources.Ends.Add(sources.Corners.Count);
    }

    private readonly struct Search(List<AnyCollider> found) : IBoxVisitor<AnyCollider>
    {
        public void Visit(AnyCollider item, ref float reach) => found.Add(item);
    }

    private sealed class Work(WalkerSize walker, NavSources sources)
    {
        public NavMesh? Result { get; private set; }

        public void Execute()
        {
            var field = new FloorField(walker, sources);
            // A roof or the top of a crate is no place to go to.
            Result = new NavMesh(FloorOutline.Build(field), field, walker.Radius * walker.Radius * 16);
        }

        public JobHandle Schedule() => new Job { Work = this }.Schedule();
    }

    private struct Job : IJob
    {
        public Work Work;

        public readonly void Execute() => Work.Execute();
    }
}
