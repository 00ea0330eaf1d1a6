using System;

namespace Brimhold.Engine;

[Flags]
public enum FontStyle
{
    Normal = 0,
    Bold = 1,
    Italic = 2,
    BoldItalic = 3,
}

/// <summary>Where a text stands in its rectangle, row by row.</summary>
public enum TextAnchor
{
    UpperLeft,
    UpperCenter,
    UpperRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    LowerLeft,
    LowerCenter,
    LowerRight,
}

/// <summary>How a <see cref="TextGenerator"/> lays out a text. Lengths are in the units of the label, as are all results.</summary>
public struct TextSettings
{
    public TextSettings()
    {
    }

    /// <summary>null is the built-in font.</summary>
    public Font? Font = null;
    public float FontSize = 14;
    public FontStyle Style = FontStyle.Normal;
    public Color32 Color = new(255, 255, 255, 255);
    public TextAnchor Anchor = TextAnchor.UpperLeft;
    /// <summary>A multiple of the font's own line height.</summary>
    public float LineSpacing = 1;
    /// <summary>Breaks lines at the width of the rectangle; otherwise they run on beyond it.</summary>
    public bool Wrap = true;
    /// <summary>Also makes the lines that lie below the rectangle.</summary>
    public bool Overflow = false;
    /// <summary>Reads tags; otherwise they are shown as they stand.</summary>
    public TextTags Tags = TextTags.Plain;
    /// <summary>Takes the largest size between <see cref="MinSize"/> and <see cref="MaxSize"/> at which everything fits.</summary>
    public bool BestFit = false;
    public int MinSize = 10;
    public int MaxSize = 40;
    /// <summary>The point of the rectangle that is the origin of all positions: (0, 0) lower left, (1, 1) upper right.</summary>
    public Vector2 Pivot = new(0.5f, 0.5f);
    /// <summary>Screen pixels for each unit. Glyphs are made for this size and stand on whole pixels.</summary>
    public float PixelsPerUnit = 1;
    /// <summary>How much larger than that the label is seen. Glyphs are made for it too, but no line breaks elsewhere.</summary>
    public float Enlarged = 1;
}

public enum TextTags
{
    None,
    /// <summary><c>b</c>, <c>i</c>, <c>color</c> and <c>size</c>.</summary>
    Plain,
    /// <summary>Also <c>link</c>, <c>sprite</c> and <c>font</c>.</summary>
    Rich,
}

/// <summary>A line of a laid out text.</summary>
public struct TextLine
{
    /// <summary>Its first character, as an index of the whole text.</summary>
    public int Start;
    /// <summary>The upper edge, measured upwards from the pivot.</summary>
    public float Top;
    public float Height;
    public float Width;
}

/// <summary>Where a character (UTF-16 unit) of a laid out text stands. Tags and line breaks have no width.</summary>
public struct TextCharacter
{
    /// <summary>Where a cursor before this character stands, measured from the pivot.</summary>
    public float CursorX;
    public float Width;
    /// <summary>The first of its four vertices in the mesh that was made last; -1 when nothing is drawn.</summary>
    public int Vertex;
}
