/*
 * Turns the text into a row of units, one for each character, emoji or inline sprite. ReadUnits
 * walks the text and the tag list side by side: where a tag starts, it skips it and lets ApplyTag
 * change the style in force; elsewhere AddUnit appends a unit, which then gets its glyph, advance
 * and line break. Units, sprites and links stay in fields that each run fills anew. Text, tags,
 * font and settings must be set before, and the tags must be in order of their start.
 */
using System;
using System.Collections.Generic;
using System.Text;

namespace Brimhold.Engine;

/// <summary>The text as a row of characters, each with its glyph and style; tags are gone.</summary>
public sealed partial class TextGenerator
{
    /// <summary>Lines may break before and after an inline sprite and an emoji as they do around a Chinese character.</summary>
    private const int LikeIdeograph = 0x4E00;

    private readonly Stack<Style> styles = [];
    private readonly List<Sprite> sprites = [];
    /// <summary>
    /// Reused from one text to the next, so entries from unitCount on may be leftovers.
    /// </summary>
    private Unit[] units = new Unit[32];
    private int unitCount;

    private struct Unit
    {
        /// <summary>null when nothing is drawn.</summary>
        public FontGlyph? Glyph;
        /// <summary>Place in the text.</summary>
        public int Index;
        public float Size, Advance;
        /// <summary>A mark's way from where its glyph would stand, in em.</summary>
        public Vector2 Shift;
        public Color32 Color;
        public LineBreak Before;
        public bool IsBlank, IsNewLine, IsTall;
        /// <summary>No line begins with it, not even where a word has to be cut.</summary>
        public bool StaysBehind;
        /// <summary>An inline sprite's number, counted from 1.</summary>
        public int Sprite;
    }

    private record struct Style(FontStyle Font, float Size, Color32 Color, Font Family);

    private void ReadUnits(float fontSize)
    {
        unitCount = 0;
        sprites.Clear();
        links.Clear();
        styles.Clear();
        var style = new Style(settings.Style, fontSize, settings.Color, font);
        var tag = 0;
        // The character before, as line breaking sees it; -1 at the start and after a line feed,
        // where no break is judged. Style tags leave it alone, so a word that changes colour
        // halfway still holds together.
        var before = -1;
        var marks = default(MarkStack);
        var hasPictures = Emoji.MayBeIn(text);
        var isQuoting = false;
        for (var i = 0; i < text.Length;)
        {
            if (tag < tags.Count && tags[tag].Start == i)
            {
                i += tags[tag].Length;
                ApplyTag(tags[tag++], ref style, ref before);
                continue;
            }
            // Half a surrogate pair reads as the replacement character.
            Rune.DecodeFromUtf16(text.AsSpan(i), out var rune, out var length);
            var character = rune.Value;
            // A picture may lengthen the step, so that several code points become one unit.
            var picture = hasPictures ? Emoji.Read(text.AsSpan(i), character, ref length) : null;
            if (picture != null)
                character = LikeIdeograph;
            ref var unit = ref AddUnit(i, style);
            i += length;
            if (character == '\n')
            {
                unit.IsNewLine = unit.IsBlank = true;
                before = -1;
                continue;
            }
            // A plain quotation mark opens and closes in turn.
            var sign = character != '"' ? character : (isQuoting = !isQuoting) ? '“' : '”';
            if (before >= 0)
                unit.Before = LineBreaks.Between(before, sign, i < text.Length ? text[i] : 0);
            unit.StaysBehind = LineBreaks.StaysBehind(sign) || LineBreaks.IsMark(character);
            before = sign;
            if (character == '\t')
            {
                unit.IsBlank = true;
                unit.Advance = style.Family.Glyph(' ', style.Font).Advance * 4 * style.Size;
                continue;
            }
            if (LineBreaks.IsInvisible(character))
            {
                // Of the invisible characters just the zero-width space counts as blank; all of
                // them stay without glyph and advance.
                unit.IsBlank = character == 0x200B;
                continue;
            }
            // A no-break space borrows the blank's glyph, but IsBlank stays false for it, since
            // that looks at the character itself.
            var glyph = picture ?? style.Family.Glyph(character == 0xA0 ? ' ' : character, style.Font);
            unit.Glyph = glyph;
            unit.IsBlank = LineBreaks.IsBlank(character);
            unit.IsTall = LineBreaks.IsThai(character);
            unit.Shift = marks.Place(glyph, character, style.Font, MarkStack.RingOf(i < text.Length ? text[i] : '\0', style.Family, style.Font));
            // A mark keeps the advance 0, so the next letter stands where it would without the
            // mark.
            if (!LineBreaks.IsMark(character))
                unit.Advance = glyph.Advance * style.Size;
        }
    }

    private ref Unit AddUnit(int index, in Style style)
    {
        if (unitCount == units.Length)
            Array.Resize(ref units, unitCount * 2);
        // Growing replaces the array, so a reference from an earlier call must not be written to
        // after this one.
        ref var unit = ref units[unitCount++];
        unit = new Unit { Index = index, Size = style.Size, Color = style.Color };
        return ref unit;
    }

    private void ApplyTag(TextTag tag, ref Style style, ref int before)
    {
        if (tag.Closing)
        {
            if (tag.Kind == TagKind.Link)
            {
                // An open link has the length -1; the closing tag ends the innermost one. Each
                // closing tag needs its opening one before it, or this index and the Pop below
                // fail.
                var open = links.FindLastIndex(link => link.Length < 0);
                links[open] = links[open] with { Length = tag.Start - links[open].Start };
            }
            style = styles.Pop();
            return;
        }
        var value = text.AsSpan()[tag.Value];
        if (tag.Kind == TagKind.Sprite)
        {
            // An unknown sprite leaves no unit. Sprites return before the Push, as they have
            // nothing to close.
            if (RichTextAssets.FindSprite(value.ToString()) is not { } sprite)
                return;
            ref var unit = ref AddUnit(tag.Start, style);
            sprites.Add(sprite);
            unit.Sprite = sprites.Count;
            // As high as the font size, with the width in proportion: 64 by 32 pixels at size 20
            // advance by 40.
            unit.Advance = style.Size * sprite.Rect.width / Math.Max(sprite.Rect.height, 1);
            unit.Before = before < 0 ? LineBreak.None : LineBreaks.Between(before, LikeIdeograph, 0);
            before = LikeIdeograph;
            return;
        }
        styles.Push(style);
        switch (tag.Kind)
        {
            case TagKind.Bold:
                style.Font |= FontStyle.Bold;
                break;
            case TagKind.Italic:
                style.Font |= FontStyle.Italic;
                break;
            case TagKind.Color:
                // The alpha comes from the label, not from the tag around: 0.5 in a label with
                // alpha 128 gives about 0.25, however deeply colours are nested.
                Color.TryParse(value, out var color);
                // The label's own alpha still counts, so that a faded label fades as a whole.
                style.Color = color with { a = color.a * settings.Color.a / 255 };
                break;
            case TagKind.Size:
                TextMarkup.TryReadSize(value, style.Size, out var size);
                style.Size = size;
                break;
            case TagKind.Font:
                // An unknown font keeps the one in force; the style was pushed all the same, so
                // the closing tag still matches.
                style.Family = RichTextAssets.FindFont(value.ToString()) ?? style.Family;
                break;
            case TagKind.Link:
                // Starts behind the opening tag: one at 4 with 8 characters, closed at 17, gives
                // start 12 and length 5. Tags inside the link count too.
                links.Add(new TextLink(value.ToString(), tag.Start + tag.Length, -1));
                break;
        }
    }
}
