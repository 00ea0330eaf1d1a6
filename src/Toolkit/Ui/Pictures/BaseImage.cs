using System;
using Brimhold.Engine;
using Brimhold.Framework.Util;

namespace Brimhold.Toolkit.Ui;

/// <summary>A plain sprite image, for shapes of their own: subclasses replace its mesh.</summary>
public class BaseImage : MaskableGraphic, ILayoutElement, IRaycastFilter
{
    /// <inheritdoc cref="UIDynamicImage._loadAsync"/>
    public bool _loadAsync = true;

    [Stored] private bool m_AutoSetNativeSize;
    [Stored] private Sprite? m_Sprite;
    [Stored] private Sprite? m_OverrideSprite;

    /// <summary>Stored, so that a copy of the image holds the sprite for itself.</summary>
    [Stored] private string? _currentSprite;

    private readonly NamedSprite named;

    public BaseImage() => named = new Loaded(this);

    /// <inheritdoc cref="UIDynamicImage.CurrentSprite"/>
    public string? CurrentSprite
    {
        get => named.Name;
        set
        {
            _currentSprite = value;
            if (value != named.Name || !named.IsThere)
                named.Show(value, _loadAsync);
        }
    }

    /// <inheritdoc cref="UIDynamicImage.AutoSetNativeSize"/>
    public bool AutoSetNativeSize { get => m_AutoSetNativeSize; set => m_AutoSetNativeSize = value; }

    public Sprite? sprite
    {
        get => m_Sprite;
        set
        {
            if (SetPropertyUtilityExt.SetClass(ref m_Sprite, value))
                MarkAllDirty();
        }
    }

    /// <summary>Drawn in the place of <see cref="sprite"/> until it is null again. Reads as what is drawn.</summary>
    public Sprite? overrideSprite
    {
        get => m_OverrideSprite ? m_OverrideSprite : m_Sprite ? m_Sprite : null;
        set
        {
            if (SetPropertyUtilityExt.SetClass(ref m_OverrideSprite, value))
                MarkAllDirty();
        }
    }

    /// <summary>Sprite pixels in each unit of the canvas.</summary>
    public float pixelsPerUnit => (overrideSprite?.PixelsPerUnit ?? 100) / 100;

    public override Texture MainTexture => overrideSprite?.Texture ?? Texture2D.White;

    public virtual float MinWidth => 0;

    public virtual float PreferredWidth => (overrideSprite?.Rect.width ?? 0) / pixelsPerUnit;

    public virtual float FlexibleWidth => -1;

    public virtual float MinHeight => 0;

    public virtual float PreferredHeight => (overrideSprite?.Rect.height ?? 0) / pixelsPerUnit;

    public virtual float FlexibleHeight => -1;

    public virtual int LayoutPriority => 0;

    /// <summary>Left, bottom, right and top of the sprite in its texture; all zero without one.</summary>
    protected Vector4 OuterUv => overrideSprite?.OuterUv ?? default;

    public virtual void CalculateHorizontal()
    {
    }

    public virtual void CalculateVertical()
    {
    }

    /// <inheritdoc cref="UIDynamicImage.OnLoadSpriteFinish"/>
    public void OnLoadFinish(Action<Sprite?>? callback) => named.OnLoadFinish(callback);

    public override void SetNativeSize()
    {
        if (overrideSprite is null)
            return;
        RectTransform.AnchorMax = RectTransform.AnchorMin;
        RectTransform.SizeDelta = new Vector2(PreferredWidth, PreferredHeight);
    }

    /// <summary>Every point of the rectangle counts.</summary>
    public virtual bool Accepts(Vector2 screenPoint, Camera? camera) => true;

    protected override void BuildMesh(MeshBuilder builder) => builder.AddQuad(RectTransform.Rect, Color, OuterUv);

    protected override void OnEnable()
    {
        if (named.Name is null && !string.IsNullOrEmpty(_currentSprite))
            named.Show(_currentSprite, _loadAsync);
    }

    protected override void OnRelease()
    {
        named.Close();
        base.OnRelease();
    }

    private sealed class Loaded(BaseImage image) : NamedSprite(image)
    {
        protected override Sprite? Shown { get => image.sprite; set => image.sprite = value; }

        protected override bool WantsNativeSize => image.m_AutoSetNativeSize;
    }
}
