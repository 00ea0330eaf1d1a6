using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Game.GPUSkinning;

[Serializable]
public class SkeletonBoneNode
{
    /// <summary>-1 for a root.</summary>
    public int parentIndex = -1;

    /// <summary>null for a leaf.</summary>
    public int[]? childrenIndices;

    public int index;

    /// <summary>Its place among the bones of the skin; -1 for what moves no vertex.</summary>
    public int smrIndex = -1;

    public Matrix4x4 bindPose = Matrix4x4.Identity;
    public string name = "";

    /// <summary>Only known while the tree is made.</summary>
    [NotStored] public Transform? transform;
}

/// <summary>All that moves with a figure, parents before children.</summary>
[Serializable]
public class SkeletonBoneTree
{
    public List<SkeletonBoneNode> Nodes = [];

    /// <summary>Collects what lies below the figure's root: the bones first, then the rest but for the skin itself.</summary>
    public void Build(SkinnedMeshRenderer smr)
    {
        Nodes.Clear();
        var own = smr.Transform;
        if (smr.RootBone is not { IsDestroyed: false } top || own.Parent is not { } figure)
        {
            EngineLog.Error("Root Bone is Null");
            return;
        }
        while (top.Parent is { } above && above != figure)
            top = above;
        var bones = smr.Bones;
        var poses = smr.Mesh ? smr.Mesh.BindPoses.ToArray() : [];
        CollectBoneNode(top, null, bones, poses, 0);
        for (var i = 0; i < figure.ChildCount; i++)
        {
            if (figure.GetChild(i) is var child && child != top && child != own)
                CollectBoneNode(child, null, bones, poses, 0);
        }
    }

    /// <param name="childrenIndex">Its place among the children of the parent.</param>
    public void CollectBoneNode(Transform cur, SkeletonBoneNode? parentNode, Transform?[] smrBones, Matrix4x4[] bindPoses, int childrenIndex)
    {
        var bone = Array.IndexOf(smrBones, cur);
        var node = new SkeletonBoneNode
        {
            smrIndex = bone,
            parentIndex = Nodes.FindIndex(n => n.transform == cur.Parent),
            index = Nodes.Count,
            bindPose = (uint)bone < (uint)bindPoses.Length ? bindPoses[bone] : Matrix4x4.Identity,
            name = cur.Name,
            transform = cur,
            childrenIndices = cur.ChildCount > 0 ? new int[cur.ChildCount] : null,
        };
        Nodes.Add(node);
        if (parentNode?.childrenIndices is { } siblings)
            siblings[childrenIndex] = node.index;
        for (var i = 0; i < cur.ChildCount; i++)
            CollectBoneNode(cur.GetChild(i), node, smrBones, bindPoses, i);
    }

    /// <returns>-1 when there is none</returns>
    public int NameToIndex(string name)
    {
        for (var i = 0; i < Nodes.Count; i++)
        {
            if (Nodes[i].name == name)
                return i;
        }
        return -1;
    }

    public SkeletonBoneNode? GetBoneByTransform(Transform t)
    {
        var found = Nodes.Find(n => n.transform == t);
        if (found is { smrIndex: < 0 })
            EngineLog.Write($"{t.Name} do not have smrIndex");
        return found;
    }
}
