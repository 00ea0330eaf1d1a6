/*
 * Settles how a letter is coloured at its four corners and where its shadow or outline copies lie,
 * for code that pushes a text's letters one by one.
 */
using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

/// <summary>The colours of a letter, from which its own may differ.</summary>
internal readonly struct CornerColors
{
    public readonly Color32 LeftUp, LeftDown, RightUp, RightDown;

    public CornerColors(in HudTitleAttribute look) =>
        (LeftUp, LeftDown, RightUp, RightDown) = (look.clrLeftUp, look.clrLeftDown, look.clrRightUp, look.clrRightDown);

    /// <summary>Colours that the text brings count more.</summary>
    public CornerColors(in HudTitleAttribute look, HUDTextParse parser) : this(look)
    {
        if (!parser.HasRichColor)
            return;
        // The upper corners take the outer colour and the lower ones the last, so two differing
        // colours run into each other down the letter.
        LeftUp = RightUp = parser.m_topColor;
        LeftDown = RightDown = parser.m_richColor;
    }

    public CornerColors(Color32 all) => LeftUp = LeftDown = RightUp = RightDown = all;

    public CornerColors Of(in HUDCharInfo unit) => unit.bCustomColor ? new CornerColors(unit.CustomColor) : this;
}

/// <summary>Where the copies behind each letter lie.</summary>
internal static class TextShadow
{
    public static Copies Of(in HudTitleAttribute look) => new(look);

    public ref struct Copies(in HudTitleAttribute look)
    {
        private readonly float x = look.m_fOffsetX, y = look.m_fOffsetY;
        private readonly int count = look.Style switch { HUDFontEffect.None => 0, HUDFontEffect.Outline => 4, _ => 1 };
        private int at = -1;

        /// <summary>
        /// An outline goes through (x, y), (x, -y), (-x, y) and (-x, -y). A single shadow stops
        /// after the first.
        /// </summary>
        public readonly (float X, float Y) Current => (at < 2 ? x : -x, at % 2 == 0 ? y : -y);

        /// <summary>
        /// Hands out a copy.
        /// </summary>
        public readonly Copies GetEnumerator() => this;

        public bool MoveNext() => ++at < count;
    }
}
