using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>
/// Lets the raw images and effects below a <see cref="CustomUIMaskAssignStencil"/> draw only where that mask has drawn.
/// It looks for them once, when it starts.
/// </summary>
public class ChildStencilModify : Behaviour
{
    private readonly List<Material> m_matList = [];

    protected override void Start()
    {
        if (GetComponent<CustomUIMaskAssignStencil>() is not { } mask)
            return;
        foreach (var image in GetComponentsInChildren<RawImage>())
        {
            // The usual material belongs to all elements.
            if (image.Material == image.DefaultMaterial)
            {
                var own = new Material(image.Material);
                m_matList.Add(own);
                image.Material = own;
            }
            Mark(image.Material, mask.CustomStencilId);
            image.MarkMaterialDirty();
        }
        foreach (var renderer in GetComponentsInChildren<Renderer>())
        {
            if (renderer.Material is { } material)
                Mark(material, mask.CustomStencilId);
        }
    }

    protected override void OnDestroy()
    {
        foreach (var material in m_matList)
            DestroyNow(material);
        m_matList.Clear();
    }

    private static void Mark(Material material, int id)
    {
        material.SetInt("_Stencil", id);
        material.SetInt("_StencilOp", (int)StencilOperation.Keep);
        material.SetInt("_StencilComp", (int)CompareFunction.Equal);
        material.SetInt("_StencilReadMask", 255);
        material.SetInt("_StencilWriteMask", 255);
        material.SetInt("_ColorMask", 15);
    }
}
