namespace Brimhold.Engine;

/// <summary>A graphic that masks above it cut: by stencil and by rectangle.</summary>
public abstract class MaskableGraphic : Graphic, IClippable, IMaterialModifier
{
    [Stored] private bool maskable = true;
    private Material? stencilMaterial;

    public bool Maskable
    {
        get => maskable;
        set
        {
            maskable = value;
            Element.ClipStamp = -1;
            Element.Layer?.ClipsChanged();
            MarkMaterialDirty();
        }
    }

    /// <summary>Below a mask: a copy of the material that draws only where the masks have drawn.</summary>
    public virtual Material? Modify(Material? material)
    {
        var old = stencilMaterial;
        stencilMaterial = null;
        // A mask's own graphic takes its stencil values from the mask.
        if (material is not null && maskable && Element.MaskDepth > 0 && RectTransform.mask is null)
            stencilMaterial = StencilMaterials.Take(material, TestForMasks());
        StencilMaterials.Return(old);
        return stencilMaterial ?? material;
    }

    public virtual void SetClipRect(Rect clipRect, bool valid) => Element.SetClip(Box.Of(clipRect), valid && maskable);

    public virtual void SetClipSoftness(Vector2 softness) => Element.SetSoftness(softness);

    private StencilValues TestForMasks()
    {
        for (var at = Transform.parent; at is not null; at = at.parent)
        {
            if (at is RectTransform { mask: { } mask, elements: not null })
                return mask.TestBelow(Element.MaskDepth);
        }
        return StencilMaterials.Inside(Element.MaskDepth);
    }

    protected override void OnRelease()
    {
        StencilMaterials.Return(stencilMaterial);
        stencilMaterial = null;
    }
}
