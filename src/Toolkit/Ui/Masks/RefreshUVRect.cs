using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>
/// Tells the material of the picture beside it which part of the texture is shown, and gives it a sprite as second texture. The
/// material becomes a copy of the picture's own.
/// </summary>
public class RefreshUVRect : Behaviour
{
    public enum E_ImageType
    {
        Image = 0,
        RawImage = 1,
    }

    public Material? material;
    public Graphic? img;
    public E_ImageType imageType;

    /// <summary>Without one the material is left as it is.</summary>
    public Sprite? mask;

    /// <summary>How far the picture is moved, in units of the element.</summary>
    public float ImageOffsetX;
    public float ImageOffsetY;

    /// <summary>Scale (x, y), which follows the sizes, and offset (z, w) of the second texture.</summary>
    public Vector4 maskTiling = new(1, 1, 0.5f, 0.5f);

    private Material? copy;

    /// <summary>To be called after a change.</summary>
    public void Refresh()
    {
        if (!img || !mask || !material)
            return;
        material.SetVector("_UvRect", img switch
        {
            Image { Sprite: { IsDestroyed: false } sprite } => sprite.OuterUv,
            RawImage raw => new Vector4(raw.UvRect.XMin, raw.UvRect.YMin, raw.UvRect.XMax, raw.UvRect.YMax),
            _ => new Vector4(0, 0, 1, 1),
        });
        material.SetTexture("_MaskTex", mask.Texture);
        material.SetVector("_MaskUV", mask.OuterUv);
        // An element that has no size yet shows nothing that could be moved.
        var size = Vector2.Max(img.RectTransform.Rect.Size, new Vector2(0.01f, 0.01f));
        material.SetTextureOffset("_MainTex", new Vector2(-ImageOffsetX / size.x, -ImageOffsetY / size.y));
        maskTiling.x = Math.Min(mask.Texture.Width / size.x, 1);
        maskTiling.y = Math.Min(mask.Texture.Height / size.y, 1);
        material.SetTextureScale("_MaskTex", new Vector2(maskTiling.x, maskTiling.y));
        material.SetTextureOffset("_MaskTex", new Vector2(maskTiling.z, maskTiling.w));
    }

    protected override void Start()
    {
        // An object has one picture; templates often leave the type as it is.
        img = GetComponent<Image>();
        if (!img || imageType == E_ImageType.RawImage)
            img = GetComponent<RawImage>() ?? img;
        if (!img)
            return;
        img.Material = material = copy = new Material(img.Material);
        Refresh();
    }

    protected override void OnDestroy() => DestroyNow(copy);
}
