/*
 * Draws a crowd of animated figures that share one model, picking each figure's pose from its own
 * movement and time. Init must come first: it readies the model's materials and fills one block
 * per mesh with the bone texture. Each frame, OnRender takes the figures sorted by material type,
 * lets Collect fill the shared arrays with a batch of those in view, and hands every mesh of the
 * model to DrawPart.
 */
using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;

namespace Game.GPUSkinning;

/// <summary>Draws all figures with one moving model, each at its own moment.</summary>
public class GPUSkinningRender(GPUSkinningManager manager) : GPUSkinningRenderBase(manager)
{
    private const int matTypeCount = 2;

    private static readonly Vector4[] frames = new Vector4[GPUSkinningManager.MaxInstancedNum];

    /// <summary>One for each mesh of the model.</summary>
    private MaterialBlock[] blocks = [];

    private SkinnedMeshAnimation? _skinInfo;

    /// <summary>
    /// While this is false, the manager's RenderOf runs Init again on this same render, which
    /// leaves the registered entities in place.
    /// </summary>
    internal override bool CanDraw => _skinInfo;

    public override void Init(object info, bool bUseGPUInstancing, bool lightShadow, bool bPlayer, int nRenderLayer, E_Camera_Def drawCameraType)
    {
        LookThrough(drawCameraType, nRenderLayer);
        _skinInfo = info as SkinnedMeshAnimation;
        if (!_skinInfo)
            return;
        var parts = _skinInfo.Parts;
        blocks = new MaterialBlock[parts.Length];
        for (var i = 0; i < parts.Length; i++)
        {
            // A missing mesh gets an empty block too, so that block and mesh keep the same index.
            blocks[i] = new MaterialBlock();
            if (parts[i] is not { } part)
                continue;
            foreach (var material in part.materials)
            {
                if (material)
                    Prepare(material, bUseGPUInstancing, lightShadow);
            }
            var size = part.BoneAnimTex_Size_BoneNum;
            blocks[i].SetTexture(SkinnedMeshAnimation.GPUBoneAnimTextureID, part.GPUBoneAnimTexture);
            blocks[i].SetVector(SkinnedMeshAnimation.BoneAnimTex_Size_BoneNumID, new Vector4(size.x, size.y, size.z, 1));
        }
    }

    /// <summary>Its materials belong to the model, so there is none of its own to change.</summary>
    public override void UpdateMaterialTexture(string propertyName, Texture? tex)
    {
    }

    public override void OnRender(bool isUseInstancing)
    {
        if (!_skinInfo)
            return;
        foreach (var (type, copies) in Sort())
        {
            // Collect moves next onward and overwrites the shared arrays, so all meshes of a batch
            // must be drawn before it is called again.
            for (var next = 0; Collect(copies, ref next) is > 0 and var count;)
            {
                for (var i = 0; i < blocks.Length; i++)
                {
                    if (_skinInfo.SkinnedMeshDatas![i] is { } part && part.GPUSkinnedMesh)
                        DrawPart(part, blocks[i], type, count, isUseInstancing);
                }
            }
        }
    }

    public override void Clear()
    {
        base.Clear();
        (_skinInfo, blocks) = (null, []);
    }

    private void DrawPart(SkinnedMeshAnimationData part, MaterialBlock block, int type, int count, bool instanced)
    {
        // Worked out anew for each mesh, since each looks up the movement in its own animation
        // data.
        for (var i = 0; i < count; i++)
            frames[i] = part.CalculateFrameSegmentDataByAniNameId(Figures[i].AnimatorNameId, Figures[i].AnimatorTime);
        if (instanced)
        {
            block.SetVectors(GPUSkinningManager.MpbVtfSkinFrameVector4ID, frames.AsSpan(0, count));
            block.SetFloats(GPUSkinningManager.MpbFloatPropertyID, Floats.AsSpan(0, count));
        }
        var mesh = part.GPUSkinnedMesh!;
        for (var sub = 0; sub < mesh.SubMeshCount; sub++)
        {
            // Materials lie in pairs, one pair per sub-mesh: type 1 of sub-mesh 2 is at 1 + 2 * 2
            // = 5. The unsigned comparison below also skips negative places.
            var place = type + matTypeCount * sub;
            if ((uint)place >= (uint)part.materials.Length || part.materials[place] is not { IsDestroyed: false } material)
                continue;
            if (instanced)
            {
                Draw.Instanced(mesh, sub, material, Places, count, block, Layer, DrawCamera);
                continue;
            }
            for (var i = 0; i < count; i++)
            {
                // One block serves all copies, so its values must be set just before each draw.
                block.SetVector(GPUSkinningManager.MpbVtfSkinFrameVector4ID, frames[i]);
                block.SetFloat(GPUSkinningManager.MpbFloatPropertyID, Floats[i]);
                Draw.Mesh(mesh, Places[i], material, sub, Layer, DrawCamera, block);
            }
        }
    }
}
