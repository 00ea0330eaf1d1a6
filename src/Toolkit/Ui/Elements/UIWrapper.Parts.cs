/*
 * Forwards reads and writes to the element's text, rich text, image or raw image, and keeps no
 * state of its own. The parts come from properties that look a missing one up again at each
 * access, so one that is added later answers from then on. Where several could answer, the choice
 * differs: text prefers the rich text, color and raycastTarget follow TypeEnum through Chosen, and
 * graying takes the image first through Picture.
 */
using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

// The texts and pictures of the element. What it doesn't have reads as a plain value, and writing it does nothing.
public partial class UIWrapper
{
    /// <summary>
    /// Masks that split an alignment into its two directions. A flag in neither mask survives both
    /// setters below.
    /// </summary>
    private const RichTextAlignment Columns = RichTextAlignment.Left | RichTextAlignment.Center | RichTextAlignment.Right;
    private const RichTextAlignment Rows = RichTextAlignment.Top | RichTextAlignment.Middle | RichTextAlignment.Bottom;

    /// <summary>A rich text goes before a plain one.</summary>
    public string text
    {
        // The cast gives both sides of ?? a common type.
        get => (RichText as TextGraphic ?? Text)?.text ?? "";
        set => (RichText as TextGraphic ?? Text)?.text = value;
    }

    /// <summary>Of the plain text.</summary>
    public TextAnchor alignment
    {
        get => Text?.Alignment ?? TextAnchor.LowerLeft;
        set => Text?.Alignment = value;
    }

    /// <summary>Of the rich text, as are the next two.</summary>
    public RichTextAlignment tmpAlignment
    {
        // The | binds tighter than ??, so the fallback is Left and Middle together.
        get => RichText?.Alignment ?? RichTextAlignment.Left | RichTextAlignment.Middle;
        set => RichText?.Alignment = value;
    }

    public RichTextAlignment horizontalAlignment
    {
        get => RichText is { } rich ? rich.Alignment & Columns : RichTextAlignment.Left;
        // Clears the old column, then adds only the column of the value: Right | Top written with
        // Center | Bottom becomes Center | Top. Without a rich text the right side is not
        // evaluated.
        set => RichText?.Alignment = RichText.Alignment & ~Columns | value & Columns;
    }

    public RichTextAlignment verticalAlignment
    {
        get => RichText is { } rich ? rich.Alignment & Rows : RichTextAlignment.Bottom;
        // The mirror case: Right | Top written with Center | Bottom becomes Right | Bottom.
        set => RichText?.Alignment = RichText.Alignment & ~Rows | value & Rows;
    }

    public string CurrentSprite
    {
        get => Image?.CurrentSprite ?? "";
        set => Image?.CurrentSprite = value;
    }

    public string CurrentTexture
    {
        get => RawImage?.CurrentTexture ?? "";
        set => RawImage?.CurrentTexture = value;
    }

    public float fillAmount
    {
        get => Image?.FillAmount ?? 0;
        set => Image?.FillAmount = value;
    }

    public float alphaHitTestMinimumThreshold
    {
        get => Image?.AlphaHitThreshold ?? 0;
        set => Image?.AlphaHitThreshold = value;
    }

    public Rect uvRect
    {
        get => RawImage?.UvRect ?? default;
        set => RawImage?.UvRect = value;
    }

    public Texture? texture
    {
        // null also when the raw image has no texture.
        get => RawImage?.Texture;
        set => RawImage?.Texture = value;
    }

    public bool _loadAsync
    {
        // A raw image that says false still decides; the image is asked only when there is no raw
        // image.
        get => RawImage?._loadAsync ?? Image?._loadAsync ?? false;
        set
        {
            RawImage?._loadAsync = value;
            Image?._loadAsync = value;
        }
    }

    public bool AutoSetNativeSize
    {
        get => RawImage?.AutoSetNativeSize ?? Image?.AutoSetNativeSize ?? false;
        set
        {
            // Only the part that the getter reads is written, unlike _loadAsync, which reaches
            // both.
            if (RawImage is { } raw)
                raw.AutoSetNativeSize = value;
            else
                Image?.AutoSetNativeSize = value;
        }
    }

    /// <summary>That of the part which <see cref="TypeEnum"/> names; black without one.</summary>
    public Color color
    {
        get => Chosen?.Color ?? Color.Black;
        set => Chosen?.Color = value;
    }

    /// <inheritdoc cref="color"/>
    public bool raycastTarget
    {
        get => Chosen?.RaycastTarget ?? false;
        set => Chosen?.RaycastTarget = value;
    }

    /// <summary>
    /// null for None and GameObject, even if the object has a picture; color then reads black and
    /// writes are dropped. TypeEnum starts as GameObject, so it has to be set first, as
    /// GetItemByKey does.
    /// </summary>
    private Graphic? Chosen => _typeEnum switch
    {
        UIWrapperDefine.ObjTypeDefine.Text => Text,
        UIWrapperDefine.ObjTypeDefine.RichText => RichText,
        UIWrapperDefine.ObjTypeDefine.Image => Image,
        UIWrapperDefine.ObjTypeDefine.RawImage => RawImage,
        _ => null,
    };

    /// <summary>
    /// With both pictures present, only the image is grayed and asked, whereas SetSingleColor
    /// reaches both.
    /// </summary>
    private Graphic? Picture => Image as Graphic ?? RawImage;

    /// <summary>Shows as much of the text as fits, and "…".</summary>
    public void SetTextWithEllipsis(string value) => Text?.SetTextWithEllipsis(value);

    /// <summary>The height that another text would need in the plain text's rectangle.</summary>
    public float GetPreferredHeight(string value) => Text?.GetPreferredHeight(value) ?? 0;

    /// <inheritdoc cref="UIDynamicImage.OnLoadSpriteFinish"/>
    public void OnLoadSpriteFinish(Action<Sprite?>? callback) => Image?.OnLoadSpriteFinish(callback);

    /// <inheritdoc cref="UIDynamicRawImage.OnLoadTextureFinish"/>
    public void OnLoadTextureFinish(Action<Texture2D?>? callback) => RawImage?.OnLoadTextureFinish(callback);

    /// <inheritdoc cref="UIDynamicImage.SetSingleColor"/>
    public void SetSingleColor(string htmlColor)
    {
        Image?.SetSingleColor(htmlColor);
        RawImage?.SetSingleColor(htmlColor);
    }

    public void SetGray() => SetGrayEx(true);

    public void SetNormal() => SetGrayEx(false);

    public void SetGrayEx(bool bo) => Picture?.SetGray(bo);

    public bool IsGray() => Picture?.IsGray() ?? false;
}
