using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>
/// What plain and rich labels have in common. The layout is made anew only after a change;
/// the preferred size may be asked for at any time and is right at once.
/// </summary>
public abstract class TextGraphic : MaskableGraphic, ILayoutElement
{
    private static readonly TextGenerator measuring = new();

    // An event would copy its list of listeners whenever one of thousands of labels comes or goes.
    private static readonly HashSet<TextGraphic> shown = [];

    static TextGraphic() => GlyphAtlas.Shared.Rebuilt += static () =>
    {
        foreach (var label in shown)
            label.GlyphsMoved();
    };

    [Stored] private Font? font;
    [Stored] private int fontSize = 14;
    [Stored] private FontStyle fontStyle;
    [Stored] private bool wrap = true;
    [Stored] private bool overflow;
    [Stored] private float lineSpacing = 1;
    [Stored] private bool bestFit;
    [Stored] private int bestFitMinSize = 10;
    [Stored] private int bestFitMaxSize = 40;

    /// <summary>What is stored with the label.</summary>
    [Stored] protected string content = "";

    private Texture2D? glyphs;
    private int glyphVersion;
    private float preferredWidth, preferredHeight, measuredWidth, measuredScale;
    private string? measuredText;

    /// <summary>Drawing reads this, storage keeps the logical text, so that a subclass can show other words. Null shows nothing.</summary>
    public virtual string text
    {
        get => content;
        set
        {
            value ??= "";
            if (content == value)
                return;
            content = value;
            Changed();
        }
    }

    /// <summary>null is the built-in font.</summary>
    public Font? Font { get => font; set => Set(ref font, value); }

    public int FontSize { get => fontSize; set => Set(ref fontSize, Math.Max(1, value)); }

    public FontStyle FontStyle { get => fontStyle; set => Set(ref fontStyle, value); }

    /// <summary>Breaks lines at the rectangle's width; otherwise they run on beyond it.</summary>
    public bool Wrap { get => wrap; set => Set(ref wrap, value); }

    /// <summary>Also draws the lines that lie below the rectangle.</summary>
    public bool Overflow { get => overflow; set => Set(ref overflow, value); }

    /// <summary>A multiple of the font's own line height.</summary>
    public float LineSpacing { get => lineSpacing; set => Set(ref lineSpacing, value); }

    /// <summary>Takes the largest size between the two limits at which everything fits.</summary>
    public bool BestFit { get => bestFit; set => Set(ref bestFit, value); }

    public int BestFitMinSize { get => bestFitMinSize; set => Set(ref bestFitMinSize, Math.Max(1, value)); }

    public int BestFitMaxSize { get => bestFitMaxSize; set => Set(ref bestFitMaxSize, Math.Max(1, value)); }

    /// <summary>Screen pixels for each unit of the label.</summary>
    public float PixelsPerUnit => Canvas is { } canvas ? canvas.ScaleFactor : 1;

    /// <summary>The layout that was drawn last. Others may lay out texts with it: drawing starts anew each time.</summary>
    public TextGenerator Generator { get; } = new();

    internal override PixelFit Fit => PixelFit.Pivot;

    public override Texture MainTexture => glyphs ?? GlyphAtlas.Shared.Texture;

    public virtual float MinWidth => 0;

    /// <summary>The width of the text without wrapping.</summary>
    public virtual float PreferredWidth
    {
        get
        {
            Measure();
            return preferredWidth;
        }
    }

    public virtual float FlexibleWidth => -1;

    public virtual float MinHeight => 0;

    /// <summary>The height of the text at the rectangle's present width.</summary>
    public virtual float PreferredHeight
    {
        get
        {
            Measure();
            return preferredHeight;
        }
    }

    public virtual float FlexibleHeight => -1;

    public virtual int LayoutPriority => 0;

    public virtual void CalculateHorizontal()
    {
    }

    public virtual void CalculateVertical()
    {
    }

    /// <summary>How this label lays out its text; to be given to a <see cref="TextGenerator"/>.</summary>
    public virtual TextSettings GetSettings() => new()
    {
        Font = font,
        FontSize = fontSize,
        Style = fontStyle,
        Color = Color,
        LineSpacing = lineSpacing,
        Wrap = wrap,
        Overflow = overflow,
        BestFit = bestFit,
        MinSize = bestFitMinSize,
        MaxSize = bestFitMaxSize,
        Pivot = RectTransform.Pivot,
        PixelsPerUnit = PixelsPerUnit,
        Enlarged = Element.Enlarged,
    };

    /// <summary>For changes that may alter the text's size.</summary>
    protected void Changed()
    {
        measuredText = null;
        MarkVerticesDirty();
        MarkLayoutDirty();
    }

    protected void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        Changed();
    }

    /// <summary>Lays the text out in the present rectangle. Subclasses that fit their text in another way replace it.</summary>
    protected virtual void LayOut(TextGenerator generator) => generator.Populate(text, GetSettings(), RectTransform.Rect.Size);

    protected override void BuildMesh(MeshBuilder builder)
    {
        LayOut(Generator);
        Generator.AddTo(builder);
        // Glyphs may move to another texture later: this mesh goes with the one that they are in now.
        glyphs = GlyphAtlas.Shared.Texture;
        glyphVersion = GlyphAtlas.Shared.Version;
    }

    protected internal override void OnSwitchedOn()
    {
        base.OnSwitchedOn();
        shown.Add(this);
        GlyphsMoved();
    }

    protected internal override void OnSwitchedOff()
    {
        shown.Remove(this);
        base.OnSwitchedOff();
    }

    private void GlyphsMoved()
    {
        if (glyphs is null || glyphVersion == GlyphAtlas.Shared.Version)
            return;
        MarkVerticesDirty();
        MarkMaterialDirty();
    }

    private void Measure()
    {
        // The text may change behind the label's back, since a subclass decides on it.
        var (shown, width, scale) = (text ?? "", RectTransform.Rect.width, PixelsPerUnit);
        if (ReferenceEquals(shown, measuredText) && (width == measuredWidth || !wrap) && scale == measuredScale)
            return;
        var settings = GetSettings();
        settings.BestFit = false;
        measuring.Populate(shown, settings, new Vector2(width, 0));
        preferredWidth = measuring.PreferredWidth;
        preferredHeight = measuring.PreferredHeight;
        measuredText = shown;
        measuredWidth = width;
        measuredScale = scale;
    }
}
