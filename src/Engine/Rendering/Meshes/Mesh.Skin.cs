using System;
using System.Runtime.InteropServices;

namespace Brimhold.Engine;

/// <summary>Which bones move a vertex, by their place in the skin's list, and how much each: the weights add up to 1.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct BoneWeight
{
    public ushort bone0, bone1, bone2, bone3;
    public float weight0, weight1, weight2, weight3;

    /// <summary>Puts the heaviest first, so that whoever reads them can stop at the first that is 0.</summary>
    internal void Sort()
    {
        Order(ref bone0, ref weight0, ref bone1, ref weight1);
        Order(ref bone2, ref weight2, ref bone3, ref weight3);
        Order(ref bone0, ref weight0, ref bone2, ref weight2);
        Order(ref bone1, ref weight1, ref bone3, ref weight3);
        Order(ref bone1, ref weight1, ref bone2, ref weight2);
    }

    private static void Order(ref ushort bone, ref float weight, ref ushort nextBone, ref float nextWeight)
    {
        if (weight < nextWeight)
            (bone, weight, nextBone, nextWeight) = (nextBone, nextWeight, bone, weight);
    }
}

// What a mesh knows of the bones that move it.
public sealed partial class Mesh
{
    private BoneWeight[] boneWeights = [];
    private Matrix4x4[] bindPoses = [];

    /// <summary>One for each vertex; none for a mesh without bones.</summary>
    public ReadOnlySpan<BoneWeight> BoneWeights => boneWeights;

    /// <summary>For each bone, from the mesh's space to that of the bone as it was when the mesh was tied to it.</summary>
    public ReadOnlySpan<Matrix4x4> BindPoses => bindPoses;

    public void SetBones(ReadOnlySpan<BoneWeight> weights, ReadOnlySpan<Matrix4x4> poses)
    {
        foreach (ref readonly var weight in weights)
        {
            if (Math.Max(Math.Max(weight.bone0, weight.bone1), Math.Max(weight.bone2, weight.bone3)) >= poses.Length)
                throw new ArgumentException($"A vertex of \"{Name}\" hangs on a bone beyond the {poses.Length} there are", nameof(weights));
        }
        boneWeights = weights.ToArray();
        foreach (ref var weight in boneWeights.AsSpan())
            weight.Sort();
        bindPoses = poses.ToArray();
    }
}
