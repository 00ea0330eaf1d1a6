using System;

namespace Brimhold.Engine;

/// <summary>
/// Something that a canvas draws. A kind of graphic overrides <see cref="BuildMesh"/>;
/// it runs in the layout phase, and only after one of the dirty marks.
/// </summary>
[Needs(typeof(RectTransform))]
public abstract class Graphic : Behaviour
{
    [Stored] private Color color = Color.White;
    [Stored] private Material? material;
    [Stored] private bool raycastTarget = true;

    public virtual Color Color { get => color; set => color = value; }

    /// <summary>Setting null brings the default material back; reading gives the one in use.</summary>
    public virtual Material Material { get => material ?? DefaultMaterial; set => material = value; }

    public virtual Material DefaultMaterial => Canvas.DefaultMaterial;

    public virtual bool RaycastTarget { get => raycastTarget; set => raycastTarget = value; }

    public virtual Texture MainTexture => Texture2D.White;

    /// <summary>The nearest canvas above, if any.</summary>
    public Canvas? Canvas => throw new NotImplementedException();

    public RectTransform RectTransform => (RectTransform)Transform;

    public virtual void MarkVerticesDirty()
    {
    }

    public virtual void MarkMaterialDirty()
    {
    }

    public virtual void MarkLayoutDirty()
    {
    }

    public virtual void MarkAllDirty()
    {
        MarkLayoutDirty();
        MarkVerticesDirty();
        MarkMaterialDirty();
    }

    /// <summary>Gives the rectangle the size that the graphic's picture has by itself.</summary>
    public virtual void SetNativeSize()
    {
    }

    /// <summary>Whether a pointer there meets the graphic: inside its rectangle, and no filter on it or above it objects.</summary>
    public virtual bool HitTest(Vector2 screenPoint, Camera? camera) => throw new NotImplementedException();

    /// <summary>Fades what is drawn to an alpha that multiplies the colour's own.</summary>
    public void FadeTo(float alpha, float seconds, bool ignoreTimeScale = false) => throw new NotImplementedException();

    protected virtual void BuildMesh(MeshBuilder builder) => throw new NotImplementedException();
}
