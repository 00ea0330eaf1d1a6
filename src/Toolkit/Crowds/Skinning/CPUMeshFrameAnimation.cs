using System;
using Brimhold.Engine;

namespace Game.GPUSkinning;

/// <summary>A movement stored as a whole mesh for each frame.</summary>
[Serializable]
public class CPUMeshFrameAnimation
{
    public string Name = "";
    public bool IsLooping;

    /// <summary>Seconds.</summary>
    public float Length;

    public CPUMeshAnimationFrame[] Frames = [];
    public Vector3[] normals = [];
    public Vector4[] tangents = [];
    public int[] Indices = [];
    public Vector2[] uv0 = [];

    /// <summary>Plays the clip on the object and keeps what its skin looks like in each frame.</summary>
    public void BakeAnimation(GameObject target, AnimationClip clip, SkinnedMeshRenderer smr, int fps)
    {
        Frames = new CPUMeshAnimationFrame[SkinnedMeshAnimation.CalFrameCount(fps, clip.Length)];
        var baked = new Mesh();
        for (var i = 0; i < Frames.Length; i++)
        {
            clip.Sample(target, Math.Min(clip.Length, clip.Length * i / Frames.Length));
            smr.Bake(baked);
            Frames[i] = new CPUMeshAnimationFrame { vertices = baked.Positions.ToArray() };
        }
        EngineObject.DestroyNow(baked);
        (IsLooping, Name, Length) = (clip.IsLooping, clip.Name, clip.Length);
        if (!smr.Mesh)
            return;
        Indices = smr.Mesh.GetTriangles().ToArray();
        uv0 = smr.Mesh.GetUvs(0);
        normals = smr.Mesh.Normals.ToArray();
        tangents = smr.Mesh.Tangents.ToArray();
    }
}

[Serializable]
public class CPUMeshAnimationFrame
{
    public Vector3[] vertices = [];
}

/// <summary>A bone and how much it moves a vertex. Those that move it most come first.</summary>
[Serializable]
public struct BoneWeightSortData : IComparable<BoneWeightSortData>
{
    public int index;
    public float weight;

    // Equal weights are in no order, but a comparison must not contradict itself.
    public readonly int CompareTo(BoneWeightSortData other) => other.weight.CompareTo(weight);
}
