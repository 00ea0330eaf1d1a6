using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Sdk.Foundation.Texts;

/// <summary>
/// Shows a field's text in the order in which it is seen, while all places count as it is typed. In a word that runs to the left the
/// cursor stands behind a letter when it stands left of it.
/// </summary>
internal sealed class FieldLayoutRTL : FieldLayout
{
    /// <summary>They are never drawn and decide which way a text runs that has lost its beginning.</summary>
    private const string ToLeft = "\u200F", ToRight = "\u200E";

    private readonly TextGenerator drawn = new();
    private List<DrawnLetter> letters = [];

    /// <summary>For each place of the shown text the beginning of its character, which may be a whole family of emoji.</summary>
    private int[] starts = [];
    private string text = "";

    /// <summary>What the label draws.</summary>
    public string DrawnText { get; private set; } = "";

    /// <summary>How the paragraph runs that a place lies in.</summary>
    public static bool RunsLeftAt(string text, int place)
    {
        var start = place == 0 ? 0 : text.LastIndexOf('\n', Math.Min(place, text.Length) - 1) + 1;
        var end = text.IndexOf('\n', start);
        return BidiText.Split(end < 0 ? text[start..] : text[start..end])[0].BaseLevel == 1;
    }

    public override void Fit(string newText, TextSettings settings, Vector2 size, int cursor, bool manyLines)
    {
        // A field for one line shows what stands before the first break.
        var lineBreak = manyLines ? -1 : newText.IndexOf('\n');
        if (lineBreak >= 0)
            newText = newText[..lineBreak];
        text = newText;
        cursor = Math.Min(cursor, text.Length);
        // Steps up and down are measured in the order of reading, in which a line that runs to the left is its own mirror image.
        var read = RunsLeftAt(newText, cursor) ? settings with { Anchor = NativeRTLHelper.TransformRTLAlignment(settings.Anchor) } : settings;
        base.Fit(Join(newText), read, size, cursor, manyLines);
        ShownText = newText.Substring(First, ShownText.Length);
        starts = FindCharacters(ShownText);
        var mark = RunsLeftAt(newText, First) ? ToLeft : ToRight;
        var visual = VisualText.Arrange(mark + ShownText, drawn, settings with { Wrap = manyLines }, size, withBlanks: true);
        // Without the mark, places count from the first letter that is shown.
        letters = visual.Letters.ConvertAll(letter => letter.Place < 0 ? letter : letter with { Place = letter.Place - 1 });
        DrawnText = visual.Text;
        // The lines are broken already.
        drawn.Populate(DrawnText, settings with { Wrap = false }, size);
    }

    public override bool GoesLeft(int place) => RunsLeftAt(text, Math.Min(place, text.Length));

    public override int PlaceAt(Vector2 point)
    {
        var lines = drawn.Lines;
        var line = 0;
        while (line < lines.Length - 1 && point.y < lines[line].Top - lines[line].Height)
            line++;
        var end = line + 1 < lines.Length ? lines[line + 1].Start - 1 : DrawnText.Length;
        var nearest = -1;
        var distance = float.PositiveInfinity;
        for (var i = lines[line].Start; i < end; i++)
        {
            if (letters[i].Place < 0)
                continue;
            var at = drawn.Characters[i];
            var away = Math.Max(at.CursorX - point.x, point.x - at.CursorX - at.Width);
            if (away >= distance)
                continue;
            (nearest, distance) = (i, away);
        }
        if (nearest < 0)
            return First + StartOf(line);
        var letter = drawn.Characters[nearest];
        var isLeftHalf = point.x < letter.CursorX + letter.Width / 2;
        var place = letters[nearest].Place;
        return First + (isLeftHalf == letters[nearest].RunsLeft ? EndOf(place) : starts[place]);
    }

    public override Rect CursorAt(int place, float width)
    {
        place = Math.Clamp(place - First, 0, ShownText.Length);
        int before = Find(place - 1), after = Find(place);
        // Between two lines the cursor stands where the next letter will.
        var beginsLine = before < 0 || (after >= 0 && LineOf(after) != LineOf(before));
        var at = beginsLine ? after : before;
        var number = at >= 0 ? LineOf(at) : EmptyLineAt(place);
        var line = drawn.Lines[number];
        var x = drawn.Characters[at >= 0 ? at : Math.Min(line.Start, DrawnText.Length)].CursorX;
        if (at >= 0 && letters[at].RunsLeft == beginsLine)
            x = RightEdgeOf(at);
        return new Rect(x - width / 2, line.Top - line.Height, width, line.Height);
    }

    public override void AddRange(int from, int to, List<Rect> result)
    {
        (from, to) = (from - First, to - First);
        for (var number = 0; number < drawn.Lines.Length; number++)
        {
            var line = drawn.Lines[number];
            var end = number + 1 < drawn.Lines.Length ? drawn.Lines[number + 1].Start : DrawnText.Length;
            Rect? run = null;
            for (var i = line.Start; i < end; i++)
            {
                if (letters[i].Place < from || letters[i].Place >= to || drawn.Characters[i].Width == 0)
                    continue;
                var letter = drawn.Characters[i];
                if (run is { } open && Math.Abs(open.XMax - letter.CursorX) < 0.01f)
                {
                    run = new Rect(open.x, open.y, letter.CursorX + letter.Width - open.x, open.height);
                    continue;
                }
                if (run is { } done)
                    result.Add(done);
                run = new Rect(letter.CursorX, line.Top - line.Height, letter.Width, line.Height);
            }
            if (run is { } last)
                result.Add(last);
        }
    }

    /// <summary>The letters as they are drawn, so that lines break where they do in the end, each still in its place.</summary>
    private static string Join(string text)
    {
        var joined = text.ToCharArray();
        var offset = 0;
        foreach (var paragraph in BidiText.Split(text))
        {
            foreach (var letter in paragraph.Logical)
            {
                joined[offset + letter.Index] = letter.Character;
                // What a letter has taken into itself takes no room.
                for (var i = 1; i < letter.Length; i++)
                    joined[offset + letter.Index + i] = '\u2060';
            }
            offset += paragraph.Source.Length + 1;
        }
        return new string(joined);
    }

    /// <returns>where a letter of the shown text is drawn; one that has gone into another letter, or belongs to it, is drawn there</returns>
    private int Find(int place)
    {
        if (place < 0 || place >= ShownText.Length || ShownText[place] == '\n')
            return -1;
        place = starts[place];
        var found = -1;
        for (var i = 0; i < letters.Count; i++)
        {
            if (letters[i].Place >= 0 && letters[i].Place <= place && (found < 0 || letters[i].Place > letters[found].Place))
                found = i;
        }
        return found;
    }

    /// <summary>The place behind a letter, those that have gone into it, and the rest of what a reader takes for one character.</summary>
    private int EndOf(int place)
    {
        var end = place + 1;
        while (end < ShownText.Length && (starts[end] != end || (ShownText[end] != '\n' && !letters.Exists(letter => letter.Place == end))))
            end++;
        return end;
    }

    /// <summary>Of all that a reader takes for one character, which keeps its order.</summary>
    private float RightEdgeOf(int character)
    {
        while (character + 1 < letters.Count && letters[character + 1].Place is >= 0 and var next && starts[next] == starts[letters[character].Place])
            character++;
        return drawn.Characters[character].CursorX + drawn.Characters[character].Width;
    }

    private int LineOf(int character)
    {
        var line = drawn.Lines.Length - 1;
        while (line > 0 && drawn.Lines[line].Start > character)
            line--;
        return line;
    }

    /// <summary>The line of a place with a break on both sides.</summary>
    private int EmptyLineAt(int place)
    {
        var text = place;
        while (text > 0 && ShownText[text - 1] == '\n')
            text--;
        return Math.Min((text == 0 ? 0 : LineOf(Find(text - 1))) + place - text, drawn.Lines.Length - 1);
    }

    /// <summary>The place in a line without letters.</summary>
    private int StartOf(int line)
    {
        for (var place = 0; place < ShownText.Length; place++)
        {
            var isEmptyLine = ShownText[place] == '\n' && (place == 0 || ShownText[place - 1] == '\n');
            if (isEmptyLine && EmptyLineAt(place) == line)
                return place;
        }
        return ShownText.Length;
    }
}
