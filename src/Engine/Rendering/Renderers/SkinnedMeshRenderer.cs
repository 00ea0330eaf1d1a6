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
        // The renderer has its own box; without one here, each new pose would make every renderer's box be computed again.
        to.Bounds = from.Bounds;
    }

    private void Pose(Mesh from, Mesh to)
    {
        var count = from.VertexCount;
        var weights = from.BoneWeights;
        if (weights.Length != count)
            return;
        if (positions.Length < count)
            (positions, normals) = (new Vector3[count], new Vector3[count]);
        ReadBones(from.BindPoses);
        var hasNormals = from.Normals.Length == count;
        for (var i = 0; i < count; i++)
        {
            var (x, y, z, place) = Blend(weights[i]);
            var point = from.Positions[i];
            Store(x * point.x + y * point.y + z * point.z + place, out positions[i]);
            if (!hasNormals)
                continue;
            var normal = from.Normals[i];
            Store(x * normal.x + y * normal.y + z * normal.z, out normals[i]);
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
    private static (Vector128<float> X, Vector128<float> Y, Vector128<float> Z, Vector128<float> Place) Blend(in BoneWeight weight)
    {
        ref var first = ref Column(weight.bone0);
        var (x, y, z, place) = (first, Unsafe.Add(ref first, 1), Unsafe.Add(ref first, 2), Unsafe.Add(ref first, 3));
        if (weight.weight0 >= 1)
            return (x, y, z, place);
        (x, y, z, place) = (x * weight.weight0, y * weight.weight0, z * weight.weight0, place * weight.weight0);
        Add(weight.bone1, weight.weight1);
        Add(weight.bone2, weight.weight2);
        Add(weight.bone3, weight.weight3);
        return (x, y, z, place);

        void Add(int bone, float share)
        {
            if (share == 0)
                return;
            ref var column = ref Column(bone);
            x += column * share;
            y += Unsafe.Add(ref column, 1) * share;
            z += Unsafe.Add(ref column, 2) * share;
            place += Unsafe.Add(ref column, 3) * share;
        }
    }

    private static ref Vector128<float> Column(int bone) => ref Unsafe.As<Matrix4x4, Vector128<float>>(ref matrices[bone]);

    private static void Store(Vector128<float> from, out Vector3 to) => to = new Vector3(from[0], from[1], from[2]);
}
