using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Game.GPUSkinning;

/// <summary>One mesh of a model for crowds, with its movements.</summary>
[Serializable]
public class SkinnedMeshAnimationData
{
    /// <summary>Frames in a second of animations that are stored pixel by pixel.</summary>
    private const int PixelRate = 30;
    private const int RowsPerBone = 3;

    /// <summary>Noted by whoever made the model.</summary>
    public int Layer;

    /// <summary>Two for each sub-mesh, one after the other, from which each figure's material type chooses.</summary>
    public Material?[] materials = [];

    /// <summary>Movements stored as whole meshes. Nothing draws them.</summary>
    public CPUMeshFrameAnimation[] CPUAnimations = [];

    public GPUSkinedMeshFrameAnimation?[] GPUAnimations = [];
    public SkeletonBoneTree BoneTree = new();

    /// <summary>By the number of their name.</summary>
    [NotStored] public Dictionary<int, int> GPUAnimationNameToIndex = [];

    /// <summary>Four numbers of half precision for each pixel.</summary>
    public byte[]? BoneAnimTextureData;

    public Vector3Int BoneAnimTex_Size_BoneNum = new(1, 1, 1);
    public GPUSkinedMeshData? MeshData;

    [NotStored] public Mesh? GPUSkinnedMesh;
    [NotStored] public Texture2D? GPUBoneAnimTexture;
    [NotStored] public bool IsInit;

    // Figures that march in step ask for the same movement again and again.
    private int _animatorIndex = -1, _animatorNameId = -1;
    private int namesOf = -1;

    public void Init()
    {
        if (IsInit)
            return;
        if (BoneAnimTextureData is { Length: > 0 })
        {
            EngineObject.DestroyNow(GPUBoneAnimTexture);
            var (width, height) = (BoneAnimTex_Size_BoneNum.x, BoneAnimTex_Size_BoneNum.y);
            GPUBoneAnimTexture = new Texture2D(width, height, TextureFormat.RgbaHalf) { Filter = TextureFilter.Point };
            GPUBoneAnimTexture.SetBlock(0, 0, width, height, BoneAnimTextureData);
            GPUBoneAnimTexture.Apply();
            NumberNames();
        }
        MeshData?.BuildMesh(ref GPUSkinnedMesh);
        IsInit = true;
    }

    /// <returns>-1 when there is none</returns>
    public int GetAnimationIndexByNameId(int AnimationNameId)
    {
        // Numbers of names begin anew with each game, and the model may outlive one.
        if (namesOf != GPUSkinningManager.NamesVersion && GPUBoneAnimTexture is not null)
            NumberNames();
        if (AnimationNameId == _animatorNameId)
            return _animatorIndex;
        if (!GPUAnimationNameToIndex.TryGetValue(AnimationNameId, out var index))
            return -1;
        (_animatorNameId, _animatorIndex) = (AnimationNameId, index);
        return index;
    }

    /// <returns>-1 when there is none</returns>
    public int GetBoneIndexByName(string boneName) => BoneTree.NameToIndex(boneName);

    public Vector4 CalculateFrameSegmentDataByAniNameId(int animationNameId, float time) =>
        CalculateFrameSegmentData(GetAnimationIndexByNameId(animationNameId), time);

    /// <summary>
    /// What the shader needs to show that moment: two frames and how far it is from one to the other; or, with w above 0, the first pixel of
    /// the only frame.
    /// </summary>
    public Vector4 CalculateFrameSegmentData(int animationIndex, float time)
    {
        if (Find(animationIndex) is not { } animation)
            return default;
        if (animation.PixelSegmentation >= 0)
        {
            var last = (int)(animation.Length * PixelRate);
            var frame = (int)(time * PixelRate);
            if (animation.IsLooping)
                frame = last > 0 ? frame % last : 0;
            else if (time >= animation.Length)
                frame = last;
            var first = animation.PixelSegmentation;
            return new Vector4(first + frame * BoneAnimTex_Size_BoneNum.z * RowsPerBone, first, 0, first + 1);
        }
        var place = animation.ShareOf(time) * (animation.FrameCount - 1);
        var left = MathF.Floor(place);
        return new Vector4(left + animation.BeginIndex, Math.Min(left + 1, animation.FrameCount - 1) + animation.BeginIndex, place - left, 0);
    }

    /// <summary>Where a bone is at that moment, seen from the model's root.</summary>
    /// <returns>false when there is no such movement</returns>
    public bool SampleBoneWorldMatrixFromFrameData(
        int animationIndex, float time, int boneIndex, out Vector3 position, out Quaternion rotation, out Vector3 scale)
    {
        (position, rotation, scale) = (Vector3.Zero, Quaternion.Identity, Vector3.One);
        if (Find(animationIndex) is not { FrameData: { } frames } animation)
            return false;
        var place = animation.ShareOf(time) * (animation.FrameCount - 1);
        var left = (int)MathF.Floor(place);
        var (from, to) = (BoneAt(left), BoneAt(Math.Min(left + 1, animation.FrameCount - 1)));
        var share = Maths.Clamp01(place - left);
        position = Vector3.Lerp(from.BonePosition, to.BonePosition, share);
        rotation = Quaternion.Slerp(from.BoneRotation, to.BoneRotation, share);
        scale = Vector3.Lerp(from.BoneScale, to.BoneScale, share);
        return true;

        SkeletonBone BoneAt(int frame) =>
            (uint)frame < (uint)frames.Length && (uint)boneIndex < (uint)frames[frame].Bones.Length ? frames[frame].Bones[boneIndex] : SkeletonBone.Rest;
    }

    /// <returns>Identity when there is no such movement.</returns>
    public Matrix4x4 SampleBoneWorldMatrixFromFrameData(int animationIndex, float time, int boneIndex) =>
        SampleBoneWorldMatrixFromFrameData(animationIndex, time, boneIndex, out var position, out var rotation, out var scale)
            ? Matrix4x4.TRS(position, rotation, scale)
            : Matrix4x4.Identity;

    /// <summary>The smallest texture for so many pixels whose sides are powers of two, as high as wide or half as high.</summary>
    public static void CalculateTextureSize(int numPixels, out int texWidth, out int texHeight)
    {
        texWidth = texHeight = 1;
        while ((long)texWidth * texHeight < numPixels)
        {
            texWidth *= 2;
            if ((long)texWidth * texHeight < numPixels)
                texHeight *= 2;
        }
    }

    internal void Release()
    {
        EngineObject.DestroyNow(GPUSkinnedMesh);
        EngineObject.DestroyNow(GPUBoneAnimTexture);
    }

    private GPUSkinedMeshFrameAnimation? Find(int index) => (uint)index < (uint)GPUAnimations.Length ? GPUAnimations[index] : null;

    private void NumberNames()
    {
        namesOf = GPUSkinningManager.NamesVersion;
        (_animatorIndex, _animatorNameId) = (-1, -1);
        GPUAnimationNameToIndex.Clear();
        for (var i = 0; i < GPUAnimations.Length; i++)
        {
            if (GPUAnimations[i] is not { } animation)
                continue;
            var name = GPUSkinningManager.GetNameId(animation.Name);
            if (!GPUAnimationNameToIndex.TryAdd(name, i))
                EngineLog.Error($"{animation.Name} has two animation in table index == {GPUAnimationNameToIndex[name]} & {i}");
        }
    }
}
