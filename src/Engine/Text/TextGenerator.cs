using System;

namespace Brimhold.Engine;

/// <summary>
/// Lays out a text in a rectangle, for a label or for anybody who wants to know how much room it takes.
/// Results stay valid until the next <see cref="Populate"/>; glyphs are only drawn when <see cref="Vertices"/> is read.
/// </summary>
public sealed class TextGenerator
{
    public void Populate(string? text, in TextSettings settings, Vector2 size)
    {
    }

    /// <summary>The width of the longest line when nothing wraps.</summary>
    public float PreferredWidth { get; private set; }

    /// <summary>The height of all lines at the width that was given.</summary>
    public float PreferredHeight { get; private set; }

    /// <summary>The size in use: the one asked for, or what best fit found.</summary>
    public float FontSize { get; private set; }

    /// <summary>How many UTF-16 units of the text fit into the rectangle, tags and blanks included: its length when everything fits.</summary>
    public int VisibleCharacters { get; private set; }

    /// <summary>At least one, also for an empty text.</summary>
    public ReadOnlySpan<TextLine> Lines => default;

    /// <summary>One for each UTF-16 unit, and a last one for the cursor behind the text.</summary>
    public ReadOnlySpan<TextCharacter> Characters => default;

    /// <summary>Four for each drawn glyph, from the lower left clockwise; none for tags and blanks.</summary>
    public ReadOnlySpan<UiVertex> Vertices => default;
}
