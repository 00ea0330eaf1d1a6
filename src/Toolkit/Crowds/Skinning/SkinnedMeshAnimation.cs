using System;
using Brimhold.Engine;

namespace Game.GPUSkinning;

/// <summary>
/// A model whose movements were worked out in advance, for crowds: its meshes, its materials, and the places of all bones in all frames,
/// once as a texture for drawing and once as numbers for what hangs on a bone.
/// </summary>
public class SkinnedMeshAnimation : DataAsset
{
    /// <summary>How the shader is told which frames each figure shows.</summary>
    public const string FrameInfoPropertyName = "VTFSkinning_Frame_LeftFrame_RightFrame_Percent";

    private static int m_GPUBoneAnimTextureID = -1, m_BoneAnimTex_Size_BoneNumID = -1;

    /// <summary>Only so many of <see cref="SkinnedMeshDatas"/> are used.</summary>
    public int SkinMeshCount;

    public SkinnedMeshAnimationData?[]? SkinnedMeshDatas;

    /// <summary>The layer on which all figures with this model are drawn.</summary>
    public int RenderLayer;

    public static int GPUBoneAnimTextureID => m_GPUBoneAnimTextureID >= 0 ? m_GPUBoneAnimTextureID : m_GPUBoneAnimTextureID = Shader.PropertyId("BoneAnimTex");

    public static int BoneAnimTex_Size_BoneNumID =>
        m_BoneAnimTex_Size_BoneNumID >= 0 ? m_BoneAnimTex_Size_BoneNumID : m_BoneAnimTex_Size_BoneNumID = Shader.PropertyId("BoneAnimTex_Size_BoneNum");

    /// <summary>The meshes that are used; some may be missing.</summary>
    internal ReadOnlySpan<SkinnedMeshAnimationData?> Parts => SkinnedMeshDatas.AsSpan(0, Math.Clamp(SkinMeshCount, 0, SkinnedMeshDatas?.Length ?? 0));

    public static int CalFrameCount(int fps, float clipLength) => (int)(fps * clipLength) + 1;

    public void Init()
    {
        foreach (var part in Parts)
            part?.Init();
    }

    protected override void OnEnable() => Init();

    protected override void OnRelease()
    {
        foreach (var part in Parts)
            part?.Release();
    }
}

/// <inheritdoc/>
public class OpenSkinnedMeshAnimation : SkinnedMeshAnimation;
