using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Game.GPUSkinning;

/// <summary>One movement of a model for crowds.</summary>
[Serializable]
public class GPUSkinedMeshFrameAnimation
{
    public string Name = "";

    /// <summary>Seconds.</summary>
    public float Length;

    public bool IsLooping;
    public int FrameCount;

    /// <summary>The number of its first frame among all frames of the mesh.</summary>
    public int BeginIndex;

    /// <summary>Its first pixel, for movements that show one frame at a time. Below 0 two neighbours are blended.</summary>
    public float PixelSegmentation = -1;

    /// <summary>The same places as in the texture.</summary>
    public SkeletonAnimationFrame[]? FrameData;

    /// <summary>How much of the movement is over at that time, 0 to 1.</summary>
    internal float ShareOf(float time)
    {
        if (Length <= 0)
            return 0;
        var share = time / Length;
        return IsLooping ? Maths.Clamp01(share - MathF.Truncate(share)) : Math.Min(share, 1);
    }
}

/// <summary>All bones of a tree at one moment, in the tree's order.</summary>
[Serializable]
public class SkeletonAnimationFrame
{
    public SkeletonBone[] Bones = [];
}

/// <summary>Where a bone is, seen from the model's root.</summary>
[Serializable]
public struct SkeletonBone
{
    public Vector3 BonePosition;
    public Quaternion BoneRotation;
    public Vector3 BoneScale;

    internal static readonly SkeletonBone Rest = new() { BoneRotation = Quaternion.Identity, BoneScale = Vector3.One };

    public void Setting(SkeletonBoneNode node, SkeletonBoneTree tree)
    {
        if (node.transform is not { IsDestroyed: false } transform)
            return;
        var place = transform.LocalToWorld;
        (BonePosition, BoneRotation, BoneScale) = (place.Position, transform.Rotation, transform.LossyScale);
    }
}

/// <summary>The mesh as it is stored. The third and fourth texture coordinates hold bones and their weights.</summary>
[Serializable]
public class GPUSkinedMeshData
{
    public Vector3[] vertices = [];
    public Vector2[] uv0 = [];
    public Vector2[] uv1 = [];
    public Vector4[] uv2 = [];
    public Vector4[] uv3 = [];
    public Vector3[] normals = [];
    public Vector4[] tangents = [];
    public List<MeshIndices> SubMeshIndices = [];

    public void BuildMesh(ref Mesh? mesh)
    {
        if (!mesh)
            mesh = new Mesh();
        mesh.Clear();
        mesh.SetPositions(vertices);
        mesh.SetUvs(0, uv0);
        mesh.SetUvs(1, uv1);
        mesh.SetUvs(2, uv2);
        mesh.SetUvs(3, uv3);
        mesh.SetNormals(normals);
        mesh.SetTangents(tangents);
        mesh.SubMeshCount = Math.Max(1, SubMeshIndices.Count);
        for (var i = 0; i < SubMeshIndices.Count; i++)
            mesh.SetTriangles(SubMeshIndices[i].indices, i);
    }
}

/// <summary>The triangles of one sub-mesh.</summary>
[Serializable]
public class MeshIndices
{
    public int[] indices = [];
}
