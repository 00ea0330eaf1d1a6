using System;

namespace Brimhold.Engine;

/// <summary>
/// Where the marks over and under letters stand. A typeface keeps a mark where it fits a small letter without other marks. Here it gets
/// out of the way of what already stands there: tall letters, and marks before it, as the tone in ที่ does. All characters of a text go
/// through it, one after the other. Lengths are in em.
/// </summary>
public struct MarkStack
{
    /// <summary>Air between stacked marks.</summary>
    private const float Gap = 0.06f;

    /// <summary>These two hang on to their letter.</summary>
    private const int Cedilla = 0x327, Ogonek = 0x328;

    private FontGlyph? letter;

    /// <summary>Upper edge of the highest mark; 0 when there is none.</summary>
    private float top;

    /// <summary>Lower edge of the letter and its marks.</summary>
    private float bottom;

    /// <returns>a mark's way from where its glyph would stand</returns>
    /// <param name="next">The character behind it; 0 when there is none.</param>
    public Vector2 Place(Font font, char character, char next, FontStyle style = FontStyle.Normal) =>
        Place(font.Glyph(character, style), character, style, RingOf(next, font, style));

    /// <summary>In น้ำ the ring belongs to the last character, but the tone stands above it.</summary>
    /// <returns>the ring's upper edge; 0 without one</returns>
    internal static float RingOf(char next, Font font, FontStyle style) => next == '\u0E33' ? font.Glyph(0xE4D, style).Top : 0;

    internal Vector2 Place(FontGlyph glyph, int character, FontStyle style, float ring)
    {
        if (!LineBreaks.IsMark(character))
        {
            (letter, top, bottom) = (glyph, 0, Math.Min(glyph.Bottom, 0));
            return default;
        }
        var shift = default(Vector2);
        if (letter is null || glyph.IsBlank)
            return shift;
        var thai = character is >= 0xE00 and <= 0xEFF;
        if (thai && letter.Top > 0.65f)
        {
            // The long stroke at the right of ป, ฝ and ฟ: the mark stands left of it.
            shift.x = Math.Min(0, letter.Right - (style.HasFlag(FontStyle.Bold) ? 0.18f : 0.12f) - (letter.Advance + glyph.Right));
        }
        else if (!thai)
        {
            shift.x = (letter.Left + letter.Right - glyph.Left - glyph.Right) / 2 - letter.Advance;
        }

        if (glyph.Bottom > 0.3f)
        {
            var below = top > 0 ? top : thai ? ring : letter.Top;
            shift.y = Math.Max(0, below + Gap - glyph.Bottom);
            top = glyph.Top + shift.y;
        }
        else if (glyph.Top < 0.1f && character is not (Cedilla or Ogonek))
        {
            shift.y = Math.Min(0, bottom - Gap - glyph.Top);
            bottom = glyph.Bottom + shift.y;
        }
        return shift;
    }
}
