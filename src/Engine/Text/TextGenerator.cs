using System;
using System.Collections.Generic;
using System.Runtime.InteropServices;

namespace Brimhold.Engine;

/// <summary>
/// Lays out a text in a rectangle, for a label or for anybody who wants to know how much room it takes.
/// Results stay valid until the next <see cref="Populate"/>; glyphs are only drawn when vertices are asked for.
/// </summary>
public sealed partial class TextGenerator
{
    /// <summary>The share of the width that a line must reach for a break between syllables to be left alone.</summary>
    private const float FullEnough = 0.6f;

    /// <summary>More signs of punctuation than that in a row are cut like a word.</summary>
    private const int MostHanging = 2;

    /// <summary>Room above the base line for Thai with its two storeys of marks, and the whole line's height, in em.</summary>
    private const float TallAscent = 1.1f, TallLine = 1.4f;

    private readonly List<TextTag> tags = [];
    private readonly List<TextLine> lines = [];
    private readonly List<LineUnits> lineUnits = [];
    private readonly List<TextLink> links = [];
    private TextCharacter[] characters = new TextCharacter[1];
    private Font font = null!;
    private string text = "";
    private TextSettings settings;
    private Vector2 size;
    private int drawnLines;
    private bool wordsWereCut;

    /// <summary>The part of <see cref="units"/> that stands in a line.</summary>
    private struct LineUnits
    {
        public int First, End;
        public float Left, BaseLine;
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
    public ReadOnlySpan<TextLine> Lines => CollectionsMarshal.AsSpan(lines);

    /// <summary>One for each UTF-16 unit, and a last one for the cursor behind the text.</summary>
    public ReadOnlySpan<TextCharacter> Characters => characters.AsSpan(0, text.Length + 1);

    /// <summary>The links of a rich text in order of appearance.</summary>
    public IReadOnlyList<TextLink> Links => links;

    public void Populate(string? text, in TextSettings settings, Vector2 size)
    {
        this.text = text ?? "";
        this.settings = settings;
        this.size = size;
        font = settings.Font == null ? Font.Default : settings.Font;
        TextMarkup.Find(this.text, settings.Tags, tags);
        if (settings.BestFit)
            LayBestFit();
        else
            Lay(settings.FontSize);
        meshIsCurrent = false;
    }

    /// <param name="point">Measured from the pivot.</param>
    /// <returns>The index of the link there, or -1.</returns>
    public int LinkAt(Vector2 point)
    {
        for (var i = 0; i < lines.Count; i++)
        {
            var line = lines[i];
            if (point.y > line.Top || point.y < line.Top - line.Height)
                continue;
            var end = i + 1 < lines.Count ? lines[i + 1].Start : text.Length;
            for (var c = line.Start; c < end; c++)
            {
                if (point.x < characters[c].CursorX || point.x >= characters[c].CursorX + characters[c].Width)
                    continue;
                return links.FindLastIndex(link => c >= link.Start && c < link.Start + link.Length);
            }
        }
        return -1;
    }

    private void LayBestFit()
    {
        int low = settings.MinSize, high = Math.Max(settings.MinSize, settings.MaxSize);
        Lay(high);
        if (EverythingFits())
            return;
        // The largest size that fits lies in [low, high).
        while (high - low > 1)
        {
            var middle = (low + high) / 2;
            Lay(middle);
            if (EverythingFits())
                low = middle;
            else
                high = middle;
        }
        Lay(low);
    }

    /// <summary>As much as fits, with "…" in place of the last letter. Tags stay in pairs, so none of them is seen.</summary>
    public string Shorten()
    {
        var kept = VisibleCharacters;
        var last = tags.FindLastIndex(tag => tag.Start < kept);
        // Tags behind the last letter take no room; a sprite is one itself.
        for (; last >= 0 && tags[last].Start + tags[last].Length >= kept && tags[last].Kind != TagKind.Sprite; last--)
            kept = tags[last].Start;
        kept = last >= 0 && tags[last].Start + tags[last].Length >= kept ? tags[last].Start : Math.Max(0, kept - 1);
        if (kept > 0 && char.IsHighSurrogate(text[kept - 1]))
            kept--;
        var closing = "";
        foreach (var tag in tags)
        {
            if (tag.Start >= kept)
                break;
            if (tag.Closing)
                closing = closing[(closing.IndexOf('>') + 1)..];
            else if (tag.Kind != TagKind.Sprite)
                closing = $"</{tag.Kind switch { TagKind.Bold => "b", TagKind.Italic => "i", var kind => kind.ToString().ToLowerInvariant() }}>{closing}";
        }
        return $"{text.AsSpan(0, kept)}…{closing}";
    }

    private bool EverythingFits() =>
        VisibleCharacters == text.Length && !wordsWereCut && (settings.Wrap || PreferredWidth <= size.x + Tolerance);

    /// <summary>Rounding in the widths of parents must not break a line that was measured to fit.</summary>
    private float Tolerance => 0.05f / PixelsPerUnit;

    private float PixelsPerUnit => settings.PixelsPerUnit > 0 ? settings.PixelsPerUnit : 1;

    private float SeenScale => PixelsPerUnit * Math.Max(1, settings.Enlarged);

    private void Lay(float fontSize)
    {
        FontSize = fontSize;
        ReadUnits(fontSize);
        MeasureUnwrapped();
        lineUnits.Clear();
        BreakLines(settings.Wrap ? size.x + Tolerance : float.PositiveInfinity);
        PlaceLines(fontSize);
        PlaceCharacters();
    }

    private void MeasureUnwrapped()
    {
        float longest = 0, x = 0;
        for (var i = 0; i < unitCount; i++)
        {
            ref var unit = ref units[i];
            if (unit.IsNewLine)
                x = 0;
            else
                x += unit.Advance;
            if (!unit.IsBlank)
                longest = Math.Max(longest, x);
        }
        PreferredWidth = MathF.Ceiling(longest * PixelsPerUnit) / PixelsPerUnit;
    }

    private void BreakLines(float width)
    {
        wordsWereCut = false;
        var first = 0;
        while (true)
        {
            var end = EndOfLine(first, width, out var next);
            lineUnits.Add(new LineUnits { First = first, End = end });
            if (next < 0)
                return;
            first = next;
        }
    }

    /// <param name="next">Where the next line begins; negative: there is none.</param>
    private int EndOfLine(int first, float width, out int next)
    {
        float x = 0, wordWidth = 0;
        int word = -1, syllable = -1;
        for (var i = first; i < unitCount; i++)
        {
            ref var unit = ref units[i];
            if (unit.IsNewLine)
            {
                next = i + 1;
                return i;
            }
            if (i > first && unit.Before == LineBreak.Word)
                (word, wordWidth) = (i, x);
            else if (i > first && unit.Before == LineBreak.Syllable)
                syllable = i;
            x += unit.Advance;
            // Blanks may hang over the edge; the first character stays even where it is too wide.
            if (x <= width || unit.IsBlank || i == first)
                continue;
            if (word > 0 && (syllable < word || wordWidth >= width * FullEnough))
                next = word;
            else if (syllable > 0)
                next = syllable;
            else
            {
                wordsWereCut = true;
                next = CutOfWord(first, i);
                if (next == unitCount)
                    break;
            }
            return next;
        }
        next = -1;
        return unitCount;
    }

    /// <summary>
    /// A word that is too long is cut where the line is full. What can't begin a line takes the character before it along, or hangs over
    /// the edge where there is none.
    /// </summary>
    private int CutOfWord(int first, int full)
    {
        var cut = full;
        while (cut > first + 1 && units[cut].StaysBehind)
            cut--;
        if (!units[cut].StaysBehind)
            return cut;
        for (cut = full; cut < unitCount && cut <= full + MostHanging; cut++)
        {
            if (!units[cut].StaysBehind)
                return cut;
        }
        return cut == unitCount ? cut : full;
    }

    /// <summary>Heights from the first line down, then the block's place in the rectangle.</summary>
    private void PlaceLines(float fontSize)
    {
        lines.Clear();
        drawnLines = 0;
        var visible = text.Length;
        float y = 0, shownHeight = 0;
        for (var i = 0; i < lineUnits.Count; i++)
        {
            var line = lineUnits[i];
            var (width, largest, isTall) = MeasureLine(line, fontSize);
            var height = largest * (isTall ? Math.Max(TallLine, font.LineHeight) : font.LineHeight);
            line.BaseLine = -largest * (isTall ? Math.Max(TallAscent, font.Ascent) : font.Ascent);
            lineUnits[i] = line;
            // What counts is the room for the letters, not the air around them.
            var fits = y + largest <= size.y + Tolerance;
            if (!fits && visible == text.Length)
                visible = i == 0 ? 0 : StartOf(line);
            // Half a line is better than none for a label that was made a little too low.
            if (fits && drawnLines == i || settings.Overflow || i == 0 && size.y > 0)
            {
                drawnLines = i + 1;
                shownHeight = y + height;
            }
            lines.Add(new TextLine { Start = i == 0 ? 0 : StartOf(line), Top = -y, Height = height, Width = width });
            PreferredHeight = y + height;
            y += height * settings.LineSpacing;
        }
        VisibleCharacters = visible;
        PreferredHeight = MathF.Ceiling(PreferredHeight * PixelsPerUnit) / PixelsPerUnit;

        var (column, row) = ((int)settings.Anchor % 3, (int)settings.Anchor / 3);
        var left = -settings.Pivot.x * size.x;
        var top = (1 - settings.Pivot.y) * size.y - (size.y - shownHeight) * row / 2;
        for (var i = 0; i < lines.Count; i++)
        {
            var line = lines[i];
            var place = lineUnits[i];
            line.Top += top;
            place.Left = Snap(left + (size.x - line.Width) * column / 2, PixelsPerUnit);
            place.BaseLine = Snap(line.Top + place.BaseLine, PixelsPerUnit);
            lines[i] = line;
            lineUnits[i] = place;
        }
    }

    private static float Snap(float position, float scale) => MathF.Floor(position * scale + 0.5f) / scale;

    /// <returns>The width without blanks at the end, the largest font size in the line, and whether it needs room for high marks.</returns>
    private (float width, float largest, bool isTall) MeasureLine(in LineUnits line, float fontSize)
    {
        var isTall = false;
        float x = 0, width = 0, largest = 0;
        for (var i = line.First; i < line.End; i++)
        {
            ref var unit = ref units[i];
            x += unit.Advance;
            if (!unit.IsBlank)
                width = x;
            largest = Math.Max(largest, unit.Size);
            isTall |= unit.IsTall;
        }
        if (largest == 0)
            largest = line.End < unitCount ? units[line.End].Size : fontSize;
        return (width, largest, isTall);
    }

    /// <summary>The first character of a line, together with the tags that open right before it.</summary>
    private int StartOf(in LineUnits line)
    {
        var start = line.First < unitCount ? units[line.First].Index : text.Length;
        for (var i = tags.Count - 1; i >= 0; i--)
        {
            if (tags[i].Start + tags[i].Length == start && !tags[i].Closing)
                start = tags[i].Start;
        }
        return start;
    }

    private void PlaceCharacters()
    {
        if (characters.Length <= text.Length)
            characters = new TextCharacter[Math.Max(text.Length + 1, characters.Length * 2)];
        var next = 0;
        for (var i = 0; i < lines.Count; i++)
        {
            var line = lineUnits[i];
            var x = line.Left;
            for (var u = line.First; u < line.End; u++)
            {
                ref var unit = ref units[u];
                Fill(ref next, unit.Index, x);
                characters[next++] = new TextCharacter { CursorX = x, Width = unit.Advance, Vertex = -1 };
                x += unit.Advance;
            }
            Fill(ref next, i + 1 < lines.Count ? lines[i + 1].Start : text.Length + 1, x);
        }
    }

    private void Fill(ref int next, int end, float x)
    {
        while (next < end)
            characters[next++] = new TextCharacter { CursorX = x, Vertex = -1 };
    }
}
