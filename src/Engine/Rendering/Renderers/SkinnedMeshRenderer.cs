using System;
using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace Brimhold.Engine;

/// <summary>Draws a mesh whose vertices follow bones, in whatever pose the bones have when a camera sees it.</summary>
public class SkinnedMeshRenderer : Renderer
{
    // Arms and weapons reach beyond the box that the mesh has in its first pose.
    private const float Reach = 1.5f;

    private static Matrix4x4[] matrices = new Matrix4x4[64];
    private static Vector3[] positions = new Vector3[1024], normals = new Vector3[1024];

    [Stored] private Mesh? mesh;
    [Stored] private Transform?[] bones = [];
    [Stored] private Transform? rootBone;

    private Mesh? posed;
    private Mesh? posedFrom;
    private int posedFrame = -1;
    private Transform? followed;

    public Mesh? Mesh
    {
        get => mesh;
        set
        {
            mesh = value;
            if (isOn)
                Watch(value);
            PlacementChanged(Transform);
        }
    }

    /// <summary>In the order of the mesh's bind poses. A missing one leaves its vertices where they were modelled.</summary>
    public Transform?[] Bones
    {
        get => bones;
        set => bones = value;
    }

    /// <summary>The bone that carries all others; the figure's bounds go with it.</summary>
    public Transform? RootBone
    {
        get => rootBone;
        set
        {
            rootBone = value;
            if (isOn)
                Follow(value);
        }
    }

    /// <summary>Fills a mesh with the present pose, in the renderer's own space.</summary>
    public void Bake(Mesh into)
    {
        if (!mesh)
        {
            into.Clear();
            return;
        }
        CopyShape(mesh, into);
        Pose(mesh, into);
    }

    protected internal override void OnSwitchedOn()
    {
        base.OnSwitchedOn();
        Watch(mesh);
        Follow(rootBone);
    }

    protected internal override void OnSwitchedOff()
    {
        Follow(null);
        base.OnSwitchedOff();
    }

    protected override void OnRelease()
    {
        DestroyNow(posed);
        base.OnRelease();
    }

    private protected override Bounds ComputeBounds()
    {
        if (!mesh)
            return new Bounds(Transform.Position, default);
        var index = Array.IndexOf(bones, rootBone);
        var box = mesh.Bounds;
        box.Extents *= Reach;
        return rootBone is { destroyed: false } root && index >= 0 && index < mesh.BindPoses.Length
            ? box.Transformed(root.LocalToWorld * mesh.BindPoses[index])
            : box.Transformed(Transform.LocalToWorld);
    }

    internal override void Collect(Camera camera, DrawList list, float distance)
    {
        if (!mesh)
            return;
        // Several cameras and the sun's shadows show the same pose.
        if (posedFrame != Time.FrameCount || !ReferenceEquals(posedFrom, mesh))
        {
            if (!posed || !ReferenceEquals(posedFrom, mesh))
            {
                DestroyNow(posed);
                posed = new Mesh { Name = mesh.Name + " (posed)" };
                CopyShape(mesh, posed);
                posedFrom = mesh;
            }
            Pose(mesh, posed);
            posedFrame = Time.FrameCount;
        }
        Add(list, posed!, Transform.LocalToWorld, distance);
    }

    private void Follow(Transform? bone)
    {
        if (followed is { destroyed: false } && !ReferenceEquals(followed, Transform))
            followed.RemovePlacementListener(this);
        followed = bone;
        if (followed is { destroyed: false } && !ReferenceEquals(followed, Transform))
            followed.AddPlacementListener(this);
        PlacementChanged(Transform);
    }

    /// <summary>What stays the same in every pose.</summary>
    private static void CopyShape(Mesh from, Mesh to)
    {
        to.Clear();
        to.CopyShape(from);
        // The renderer has its own box; without one here, each new pose would have the mesh's computed.
        to.Bounds = from.Bounds;
    }

    private void Pose(Mesh from, Mesh to)
    {
        ReadOnlySpan<Vector3> points = from.Positions, directions = from.Normals;
        var weights = from.BoneWeights;
        var count = points.Length;
        if (weights.Length != count)
            return;
        // Vectors are written as four numbers, so the last one needs room behind it.
        if (positions.Length <= count)
            (positions, normals) = (new Vector3[count + 1], new Vector3[count + 1]);
        ReadBones(from.BindPoses);
        var hasNormals = directions.Length == count;
        for (var i = 0; i < count; i++)
        {
            Blend(in weights[i], out var x, out var y, out var z, out var place);
            ref readonly var point = ref points[i];
            Store(x * point.x + y * point.y + (z * point.z + place), ref positions[i]);
            if (!hasNormals)
                continue;
            ref readonly var normal = ref directions[i];
            Store(x * normal.x + y * normal.y + z * normal.z, ref normals[i]);
        }
        to.SetPositions(positions.AsSpan(0, count));
        if (hasNormals)
            to.SetNormals(normals.AsSpan(0, count));
    }

    /// <summary>From where each vertex was modelled to where its bone has taken it, in the renderer's space.</summary>
    private void ReadBones(ReadOnlySpan<Matrix4x4> bindPoses)
    {
        if (matrices.Length < bindPoses.Length)
            matrices = new Matrix4x4[bindPoses.Length];
        var toOwn = Transform.WorldToLocal;
        for (var i = 0; i < bindPoses.Length; i++)
        {
            matrices[i] = i < bones.Length && bones[i] is { destroyed: false } bone
                ? toOwn * bone.LocalToWorld * bindPoses[i]
                : Matrix4x4.Identity;
        }
    }

    /// <summary>The columns of the mean of a vertex's bone matrices.</summary>
    private static void Blend(in BoneWeight weight, out Vector128<float> x, out Vector128<float> y, out Vector128<float> z, out Vector128<float> place)
    {
        ref var first = ref Unsafe.As<Matrix4x4, Vector128<float>>(ref matrices[weight.bone0]);
        x = first * weight.weight0;
        y = Unsafe.Add(ref first, 1) * weight.weight0;
        z = Unsafe.Add(ref first, 2) * weight.weight0;
        place = Unsafe.Add(ref first, 3) * weight.weight0;
        // Most vertices hang on one or two bones; the heaviest come first.
        if (weight.weight1 == 0)
            return;
        Add(weight.bone1, weight.weight1, ref x, ref y, ref z, ref place);
        if (weight.weight2 == 0)
            return;
        Add(weight.bone2, weight.weight2, ref x, ref y, ref z, ref place);
        Add(weight.bone3, weight.weight3, ref x, ref y, ref z, ref place);
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    private static void Add(int bone, float share, ref Vector128<float> x, ref Vector128<float> y, ref Vector128<float> z, ref Vector128<float> place)
    {
        ref var first = ref Unsafe.As<Matrix4x4, Vector128<float>>(ref matrices[bone]);
        x += first * share;
        y += Unsafe.Add(ref first, 1) * share;
        z += Unsafe.Add(ref first, 2) * share;
        place += Unsafe.Add(ref first, 3) * share;
    }

    private static void Store(Vector128<float> from, ref Vector3 to) => from.StoreUnsafe(ref to.x);
}
