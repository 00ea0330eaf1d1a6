namespace Brimhold.Engine;

/// <summary>A plain label. Subclasses may show another text than the stored one by overriding <see cref="text"/>.</summary>
public class Text : MaskableGraphic, ILayoutElement
{
    [Stored] private Font? font;
    [Stored] private int fontSize = 14;
    [Stored] private FontStyle fontStyle;
    [Stored] private TextAnchor alignment;
    [Stored] private bool wrap = true;
    [Stored] private bool overflow;
    [Stored] private float lineSpacing = 1;
    [Stored] private bool supportsTags = true;
    [Stored] private bool bestFit;
    [Stored] private int bestFitMinSize = 10;
    [Stored] private int bestFitMaxSize = 40;

    /// <summary>What is stored with the label.</summary>
    [Stored] protected string content = "";

    /// <summary>Drawing reads this, storage keeps the logical text. Null shows nothing.</summary>
    public virtual string text { get => content; set => content = value ?? ""; }

    public Font? Font { get => font; set => font = value; }

    public int FontSize { get => fontSize; set => fontSize = value; }

    public FontStyle FontStyle { get => fontStyle; set => fontStyle = value; }

    public TextAnchor Alignment { get => alignment; set => alignment = value; }

    /// <summary>Breaks lines at the rectangle's width; otherwise they run on beyond it.</summary>
    public bool Wrap { get => wrap; set => wrap = value; }

    /// <summary>Also draws the lines that lie below the rectangle.</summary>
    public bool Overflow { get => overflow; set => overflow = value; }

    public float LineSpacing { get => lineSpacing; set => lineSpacing = value; }

    /// <summary>Reads the tags <c>b</c>, <c>i</c>, <c>color</c> and <c>size</c>.</summary>
    public bool SupportsTags { get => supportsTags; set => supportsTags = value; }

    /// <summary>Takes the largest size between the two limits at which everything fits.</summary>
    public bool BestFit { get => bestFit; set => bestFit = value; }

    public int BestFitMinSize { get => bestFitMinSize; set => bestFitMinSize = value; }

    public int BestFitMaxSize { get => bestFitMaxSize; set => bestFitMaxSize = value; }

    /// <summary>Screen pixels for each unit of the label.</summary>
    public float PixelsPerUnit => 1;

    /// <summary>The layout that is drawn, for a rectangle of the present size.</summary>
    public TextGenerator Generator { get; } = new();

    /// <summary>How this label lays out its text.</summary>
    public TextSettings GetSettings() => new();

    public virtual float MinWidth => 0;
    public virtual float PreferredWidth => 0;
    public virtual float FlexibleWidth => -1;
    public virtual float MinHeight => 0;
    public virtual float PreferredHeight => 0;
    public virtual float FlexibleHeight => -1;
    public virtual int LayoutPriority => 0;

    public virtual void CalculateHorizontal()
    {
    }

    public virtual void CalculateVertical()
    {
    }
}
