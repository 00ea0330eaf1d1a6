using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Sdk.Foundation.Texts;

/// <param name="Place">Where the character stands in the text that was given; -1 for tags and breaks.</param>
internal readonly record struct DrawnLetter(int Place, bool RunsLeft);

/// <summary>
/// A text as a label draws it: Arabic letters joined, everybody's words in his own direction, and each wrapped line in order by
/// itself. The label only has to write from left to right.
/// </summary>
/// <param name="Letters">One for each character.</param>
internal readonly record struct VisualText(string Text, List<DrawnLetter> Letters)
{
    private static readonly TextGenerator measuring = new();

    /// <param name="generator">Finds the lines. What was in it is lost.</param>
    /// <param name="settings">Tags are read when these say so.</param>
    /// <param name="withBlanks">Keeps blanks at the end of a line, as someone who is writing expects it.</param>
    public static VisualText Arrange(string text, TextGenerator generator, in TextSettings settings, Vector2 size, bool withBlanks = false)
    {
        if (!withBlanks && !BidiText.RunsToLeft(text))
            return AsItStands(text);
        var tagged = TaggedText.Read(text, settings.Tags != TextTags.None);
        var paragraphs = BidiText.Split(tagged.Plain);
        var measured = new TaggedText.Writer(tagged);
        WriteParagraphs(paragraphs, measured, inOrderOfReading: true);
        var lineEnds = FindLineEnds(measured.Finish(), generator, settings, size);

        var writer = new TaggedText.Writer(tagged);
        int line = 0, offset = 0;
        foreach (var paragraph in paragraphs)
        {
            if (offset > 0)
                writer.EndLine();
            var end = offset + paragraph.Source.Length;
            for (int from = offset, to; ; from = to)
            {
                to = line < lineEnds.Count ? Math.Min(end, NextLetter(measured.Letters, lineEnds[line], end)) : end;
                line++;
                foreach (var character in paragraph.GetLine(from - offset, to - offset, withBlanks))
                    writer.Write(character.Character, character, offset);
                if (to >= end)
                    break;
                writer.EndLine();
            }
            offset = end + 1;
        }
        var visual = writer.Finish();
        return new VisualText(visual, writer.Letters.ConvertAll(letter => letter.Place < 0 ? letter : letter with { Place = tagged.Places[letter.Place] }));
    }

    /// <summary>The label breaks the lines by itself.</summary>
    private static VisualText AsItStands(string text)
    {
        var letters = new List<DrawnLetter>(text.Length);
        for (var i = 0; i < text.Length; i++)
            letters.Add(new DrawnLetter(i, false));
        return new VisualText(text, letters);
    }

    /// <summary>The width without wrapping.</summary>
    public static float PreferredWidth(string text, in TextSettings settings)
    {
        var drawn = BidiText.RunsToLeft(text) ? Join(text, settings.Tags != TextTags.None, inOrderOfReading: false) : text;
        measuring.Populate(drawn, settings with { BestFit = false, Wrap = false }, default);
        return measuring.PreferredWidth;
    }

    /// <summary>The height of all lines at a width.</summary>
    public static float PreferredHeight(string text, TextSettings settings, float width)
    {
        settings.BestFit = false;
        var size = new Vector2(width, 0);
        var drawn = BidiText.RunsToLeft(text) ? Arrange(text, measuring, settings, size).Text : text;
        measuring.Populate(drawn, settings, size);
        return measuring.PreferredHeight;
    }

    /// <param name="inOrderOfReading">For measuring: joined letters have other widths, but lines break where a reader expects it.</param>
    public static string Join(string text, bool withTags, bool inOrderOfReading)
    {
        var tagged = TaggedText.Read(text, withTags);
        var writer = new TaggedText.Writer(tagged);
        WriteParagraphs(BidiText.Split(tagged.Plain), writer, inOrderOfReading);
        return writer.Finish();
    }

    /// <returns>the last character of each line when the text is wrapped</returns>
    public static List<int> FindLineEnds(string text, TextGenerator generator, in TextSettings settings, Vector2 size)
    {
        generator.Populate(text, settings with { Overflow = true }, size);
        var lines = generator.Lines;
        var ends = new List<int>(lines.Length);
        for (var i = 1; i < lines.Length; i++)
            ends.Add(lines[i].Start - 1);
        ends.Add(text.Length - 1);
        return ends;
    }

    private static void WriteParagraphs(List<BidiParagraph> paragraphs, TaggedText.Writer writer, bool inOrderOfReading)
    {
        var offset = 0;
        foreach (var paragraph in paragraphs)
        {
            if (offset > 0)
                writer.EndLine();
            foreach (var character in inOrderOfReading ? paragraph.Logical : paragraph.Characters)
            {
                var isMirrored = inOrderOfReading && character.Level % 2 == 1;
                writer.Write(isMirrored ? BidiText.Mirror(character.Character) : character.Character, character, offset);
            }
            offset += paragraph.Source.Length + 1;
        }
    }

    /// <returns>the place of the letter that follows after a character of the measured text</returns>
    private static int NextLetter(List<DrawnLetter> letters, int character, int otherwise)
    {
        for (var i = character + 1; i < letters.Count; i++)
        {
            if (letters[i].Place >= 0)
                return letters[i].Place;
        }
        return otherwise;
    }
}
