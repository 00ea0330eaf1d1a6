using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>
/// Chooses the part of a text field's text that fits its label and holds the cursor, and tells which place of the text
/// stands where. Places count in the whole text; points are in the label's own space. A field for another kind of script
/// brings a layout of its own.
/// </summary>
[HiddenFromScripts]
public class FieldLayout
{
    private readonly TextGenerator whole = new();
    private readonly TextGenerator shown = new();
    private string text = "";
    private int first, end;
    private int firstLine;

    /// <summary>For the label.</summary>
    public string ShownText { get; protected set; } = "";

    /// <summary>Where the shown part begins in the whole text.</summary>
    protected int First => first;

    public virtual void Fit(string newText, TextSettings settings, Vector2 size, int cursor, bool manyLines)
    {
        text = newText;
        settings.Wrap = manyLines;
        whole.Populate(text, settings, size);
        if (manyLines)
            FitLines(size.y, cursor);
        else
            FitLine(size.x, cursor);
        ShownText = first == 0 && end == text.Length ? text : text[first..end];
        shown.Populate(ShownText, settings, size);
    }

    /// <summary>The place nearest to a point; a point above or below all lines counts for the first or last one.</summary>
    public virtual int PlaceAt(Vector2 point)
    {
        var lines = shown.Lines;
        var line = 0;
        while (line < lines.Length - 1 && point.y < lines[line].Top - lines[line].Height)
            line++;
        return first + PlaceInLine(shown, ShownText, line, point.x);
    }

    /// <summary>Whether what follows in the text stands further left.</summary>
    public virtual bool GoesLeft(int place) => false;

    /// <summary>The same place in the next line or the one before; the text's end or start beyond them.</summary>
    public int PlaceInNeighbourLine(int place, int step)
    {
        var line = LineOf(whole, place) + step;
        if (line < 0)
            return 0;
        return line >= whole.Lines.Length ? text.Length : PlaceInLine(whole, text, line, CursorX(whole, text, place, line - step));
    }

    public int LineStart(int place) => whole.Lines[LineOf(whole, place)].Start;

    public int LineEnd(int place) => LastPlace(whole, text, LineOf(whole, place));

    public virtual Rect CursorAt(int place, float width)
    {
        var index = Math.Clamp(place - first, 0, ShownText.Length);
        var number = LineOf(shown, index);
        var line = shown.Lines[number];
        return new Rect(CursorX(shown, ShownText, index, number) - width / 2, line.Top - line.Height, width, line.Height);
    }

    /// <summary>Adds a rectangle for each line that has a part of the range.</summary>
    public virtual void AddRange(int from, int to, List<Rect> result)
    {
        from = Math.Clamp(from - first, 0, ShownText.Length);
        to = Math.Clamp(to - first, 0, ShownText.Length);
        for (var i = LineOf(shown, from); from < to && i < shown.Lines.Length; i++)
        {
            var line = shown.Lines[i];
            var last = LastPlace(shown, ShownText, i);
            var left = CursorX(shown, ShownText, from, i);
            var right = to > last ? shown.Characters[last].CursorX + shown.Characters[last].Width : shown.Characters[to].CursorX;
            // An empty line that is selected still shows a little.
            right = Math.Max(right, left + line.Height * 0.2f);
            result.Add(new Rect(left, line.Top - line.Height, right - left, line.Height));
            from = i + 1 < shown.Lines.Length ? shown.Lines[i + 1].Start : to;
        }
    }

    /// <returns>for each place where that begins which a reader takes for one character</returns>
    protected static int[] FindCharacters(string text)
    {
        var starts = new int[text.Length];
        for (int i = 0, next; i < text.Length; i = next)
        {
            next = TextSteps.Next(text, i);
            starts.AsSpan(i, next - i).Fill(i);
        }
        return starts;
    }

    private void FitLine(float width, int cursor)
    {
        (firstLine, end) = (0, text.Length);
        var places = whole.Characters;
        if (places[text.Length].CursorX - places[0].CursorX <= width)
        {
            first = 0;
            return;
        }
        first = Math.Min(first, cursor);
        while (first < cursor && places[cursor].CursorX - places[first].CursorX > width)
            first = TextSteps.Next(text, first);
        // After deleting, the text fills the room again.
        while (first > 0 && places[text.Length].CursorX - places[TextSteps.Previous(text, first)].CursorX <= width)
            first = TextSteps.Previous(text, first);
        end = first;
        while (end < text.Length && places[TextSteps.Next(text, end)].CursorX - places[first].CursorX <= width)
            end = TextSteps.Next(text, end);
    }

    private void FitLines(float height, int cursor)
    {
        var lines = whole.Lines;
        var cursorLine = LineOf(whole, cursor);
        var room = Math.Max(1, (int)(height / lines[0].Height + 0.1f));
        firstLine = Math.Clamp(firstLine, cursorLine - room + 1, cursorLine);
        firstLine = Math.Clamp(firstLine, 0, Math.Max(0, lines.Length - room));
        first = lines[firstLine].Start;
        end = firstLine + room < lines.Length ? lines[firstLine + room].Start : text.Length;
        // A break at the end would make one line more.
        if (end < text.Length && end > first && text[end - 1] == '\n')
            end--;
    }

    private static int LineOf(TextGenerator layout, int place)
    {
        var line = layout.Lines.Length - 1;
        while (line > 0 && layout.Lines[line].Start > place)
            line--;
        return line;
    }

    /// <summary>Before the line break, or before the character that the next line begins with.</summary>
    private static int LastPlace(TextGenerator layout, string text, int line)
    {
        if (line + 1 >= layout.Lines.Length)
            return text.Length;
        var next = layout.Lines[line + 1].Start;
        return next > layout.Lines[line].Start ? TextSteps.Previous(text, next) : next;
    }

    private static float CursorX(TextGenerator layout, string text, int place, int line) =>
        place > LastPlace(layout, text, line) ? layout.Characters[LastPlace(layout, text, line)].CursorX : layout.Characters[place].CursorX;

    private static int PlaceInLine(TextGenerator layout, string text, int line, float x)
    {
        var places = layout.Characters;
        var last = LastPlace(layout, text, line);
        for (var place = layout.Lines[line].Start; place < last;)
        {
            var next = TextSteps.Next(text, place);
            var right = next <= last ? places[next].CursorX : places[place].CursorX + places[place].Width;
            if (x < (places[place].CursorX + right) / 2)
                return place;
            place = next;
        }
        // Where no blank ends the line, the place behind its last character is the beginning of the next line.
        var isLetter = last < text.Length && places[last].Width > 0 && !char.IsWhiteSpace(text[last]);
        return isLetter && x > places[last].CursorX + places[last].Width / 2 ? TextSteps.Next(text, last) : last;
    }
}
