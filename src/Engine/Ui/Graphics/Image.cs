using System;

namespace Brimhold.Engine;

public enum ImageType
{
    Simple,
    /// <summary>Borders keep their size, the middle stretches.</summary>
    Sliced,
    /// <summary>Borders keep their size, the middle repeats.</summary>
    Tiled,
    /// <summary>Only a share of the picture shows.</summary>
    Filled,
}

public enum FillMethod
{
    /// <summary>Origins: 0 left, 1 right.</summary>
    Horizontal,
    /// <summary>Origins: 0 bottom, 1 top.</summary>
    Vertical,
    /// <summary>A quarter turn about a corner. Origins: 0 lower left, 1 upper left, 2 upper right, 3 lower right.</summary>
    Radial90,
    /// <summary>A half turn about the middle of an edge. Origins: 0 bottom, 1 left, 2 top, 3 right.</summary>
    Radial180,
    /// <summary>A full turn about the centre, starting at the middle of an edge. Origins: 0 bottom, 1 right, 2 top, 3 left.</summary>
    Radial360,
}

/// <summary>Draws a sprite in its rectangle; without one a plain rectangle.</summary>
public partial class Image : MaskableGraphic, ILayoutElement, IRaycastFilter
{
    [Stored] private Sprite? sprite;
    [Stored] private ImageType type;
    [Stored] private bool preserveAspect;
    [Stored] private bool fillCenter = true;
    [Stored] private FillMethod fillMethod = FillMethod.Radial360;
    [Stored] private int fillOrigin;
    [Stored] private float fillAmount = 1;
    [Stored] private bool fillClockwise = true;
    [Stored] private float pixelsPerUnitMultiplier = 1;
    [Stored] private float alphaHitThreshold;
    private Sprite? overrideSprite;

    public Sprite? Sprite { get => sprite; set => SetSprite(ref sprite, value); }

    /// <summary>Drawn in the place of <see cref="Sprite"/> until it is null again, as a pressed button does.</summary>
    public Sprite? OverrideSprite { get => overrideSprite; set => SetSprite(ref overrideSprite, value); }

    public ImageType Type { get => type; set => Set(ref type, value); }

    /// <summary>Simple and filled images keep the sprite's proportions inside the rectangle.</summary>
    public bool PreserveAspect { get => preserveAspect; set => Set(ref preserveAspect, value); }

    /// <summary>Sliced and tiled images also draw what lies within the borders.</summary>
    public bool FillCenter { get => fillCenter; set => Set(ref fillCenter, value); }

    public FillMethod FillMethod { get => fillMethod; set => Set(ref fillMethod, value); }

    /// <summary>Where filling starts; the meaning depends on the method.</summary>
    public int FillOrigin { get => fillOrigin; set => Set(ref fillOrigin, value); }

    /// <summary>The share that is shown, 0 to 1.</summary>
    public float FillAmount { get => fillAmount; set => Set(ref fillAmount, Maths.Clamp01(value)); }

    public bool FillClockwise { get => fillClockwise; set => Set(ref fillClockwise, value); }

    /// <summary>Makes the borders and tiles smaller.</summary>
    public float PixelsPerUnitMultiplier { get => pixelsPerUnitMultiplier; set => Set(ref pixelsPerUnitMultiplier, Math.Max(0.01f, value)); }

    /// <summary>Sprite pixels in each unit of the canvas.</summary>
    public float PixelsPerUnit => ShownSprite ? ShownSprite.PixelsPerUnit / Canvas.SpritePixelsPerUnit * pixelsPerUnitMultiplier : 1;

    /// <summary>A pointer meets the image only where the sprite is at least this opaque; 0 switches the test off.</summary>
    public float AlphaHitThreshold { get => alphaHitThreshold; set => alphaHitThreshold = value; }

    public override Texture MainTexture => ShownSprite ? ShownSprite.Texture : Texture2D.White;

    public virtual float MinWidth => 0;

    public virtual float PreferredWidth => PreferredSize.x;

    public virtual float FlexibleWidth => -1;

    public virtual float MinHeight => 0;

    public virtual float PreferredHeight => PreferredSize.y;

    public virtual float FlexibleHeight => -1;

    public virtual int LayoutPriority => 0;

    /// <summary>The sprite's own size; a picture that stretches or repeats only needs its borders.</summary>
    private Vector2 PreferredSize
    {
        get
        {
            if (!ShownSprite)
                return default;
            var border = ShownSprite.Border;
            var size = type is ImageType.Sliced or ImageType.Tiled ? new Vector2(border.x + border.z, border.y + border.w) : ShownSprite.Rect.Size;
            return size / PixelsPerUnit;
        }
    }

    public virtual void CalculateHorizontal()
    {
    }

    public virtual void CalculateVertical()
    {
    }

    public override void SetNativeSize()
    {
        if (!ShownSprite)
            return;
        RectTransform.AnchorMax = RectTransform.AnchorMin;
        RectTransform.SizeDelta = ShownSprite.Rect.Size / PixelsPerUnit;
    }

    public virtual bool Accepts(Vector2 screenPoint, Camera? camera)
    {
        if (alphaHitThreshold <= 0 || !ShownSprite)
            return true;
        if (!RectTools.ScreenToLocal(RectTransform, screenPoint, camera, out var local))
            return false;
        var pixel = PixelAt(local, ShownSprite);
        return ShownSprite.Texture.GetPixel((int)pixel.x, (int)pixel.y).a >= alphaHitThreshold;
    }

    private Sprite? ShownSprite => overrideSprite ? overrideSprite : sprite;

    private void SetSprite(ref Sprite? field, Sprite? value)
    {
        if (ReferenceEquals(field, value))
            return;
        var before = ShownSprite;
        field = value;
        var now = ShownSprite;
        if (!before || !now || !before.Rect.Size.Equals(now.Rect.Size))
            MarkLayoutDirty();
        MarkVerticesDirty();
        MarkMaterialDirty();
    }

    protected void Set<T>(ref T field, T value)
    {
        if (System.Collections.Generic.EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        MarkVerticesDirty();
    }
}
