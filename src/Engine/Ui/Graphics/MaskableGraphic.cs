namespace Brimhold.Engine;

/// <summary>A graphic that masks above it cut: by stencil and by rectangle.</summary>
public abstract class MaskableGraphic : Graphic, IClippable, IMaterialModifier
{
    [Stored] private bool maskable = true;

    public bool Maskable { get => maskable; set => maskable = value; }

    public RectTransform ClipTransform => RectTransform;

    public virtual Material? Modify(Material? material) => material;

    public virtual void Cull(Rect clipRect, bool valid)
    {
    }

    public virtual void SetClipRect(Rect clipRect, bool valid)
    {
    }

    public virtual void SetClipSoftness(Vector2 softness)
    {
    }
}
