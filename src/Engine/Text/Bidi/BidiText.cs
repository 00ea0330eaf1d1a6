using System;
using System.Collections.Generic;
using System.Globalization;
using System.Linq;
using System.Text;

namespace Brimhold.Engine;

/// <summary>A character as it is drawn.</summary>
/// <param name="Character">Joined with its neighbours and, where it runs to the left, mirrored.</param>
/// <param name="Level">Even: it runs to the right, odd: to the left.</param>
/// <param name="Index">Its place in the paragraph's source; that of the first one if it stands for several.</param>
/// <param name="Length">How many characters of the source it stands for.</param>
public readonly record struct BidiCharacter(char Character, byte Level, BidiClass Class, int Index, int Length);

/// <summary>A text without breaks, and how its characters are seen.</summary>
public sealed class BidiParagraph
{
    private readonly List<BidiCharacter> logical;
    /// <summary>For each character the first one of what a reader takes for one: a letter with its marks, a family of emoji.</summary>
    private readonly int[] unitOf;

    /// <param name="baseLevel">0 begins at the left, 1 at the right; null: the first letter decides.</param>
    public BidiParagraph(string source, int? baseLevel = null)
    {
        Source = source;
        var resolved = new BidiLevels(source, baseLevel);
        BaseLevel = resolved.BaseLevel;
        logical = Shape(source, resolved);
        unitOf = new int[source.Length];
        for (int i = 0, length; i < source.Length; i += length)
        {
            length = StringInfo.GetNextTextElementLength(source, i);
            unitOf.AsSpan(i, length).Fill(i);
        }
        Characters = Order(logical);
    }

    public string Source { get; }

    public int BaseLevel { get; }

    /// <summary>In the order of reading.</summary>
    public IReadOnlyList<BidiCharacter> Logical => logical;

    /// <summary>From left to right.</summary>
    public BidiCharacter[] Characters { get; }

    public string VisualText => string.Create(Characters.Length, Characters, static (text, characters) =>
    {
        for (var i = 0; i < text.Length; i++)
            text[i] = characters[i].Character;
    });

    /// <summary>A part of the paragraph that stands in a line of its own, from left to right.</summary>
    /// <param name="from">Places in the source, as is the next one.</param>
    /// <param name="withBlanks">Also those that hang over the line's end.</param>
    public BidiCharacter[] GetLine(int from, int to, bool withBlanks = false)
    {
        var end = to;
        while (end > from && char.IsWhiteSpace(Source[end - 1]))
            end--;
        var line = logical.FindAll(c => c.Index >= from && c.Index < (withBlanks ? to : end));
        for (var i = 0; i < line.Count; i++)
        {
            if (line[i].Index >= end)
                line[i] = line[i] with { Level = (byte)BaseLevel };
        }
        return Order(line);
    }

    private static List<BidiCharacter> Shape(string source, BidiLevels resolved)
    {
        var shaped = new List<BidiCharacter>(source.Length);
        var swallowed = -1;
        for (var i = 0; i < source.Length; i++)
        {
            if (i == swallowed)
                continue;
            var level = resolved.Levels[i];
            var taken = -1;
            var character = level % 2 == 0 ? source[i] : BidiClasses.MirrorOf(ArabicJoining.Shape(source, resolved.Levels, i, out taken));
            swallowed = taken >= 0 ? taken : swallowed;
            shaped.Add(new BidiCharacter(character, level, resolved.Classes[i], i, taken >= 0 ? 2 : 1));
        }
        return shaped;
    }

    /// <summary>
    /// Turns round everything from the highest level down to the lowest odd one. What belongs together keeps its order: a mark is
    /// drawn onto the letter that it comes after.
    /// </summary>
    private BidiCharacter[] Order(List<BidiCharacter> characters)
    {
        var groups = new List<Range>(characters.Count);
        for (int i = 0, end; i < characters.Count; i = end)
        {
            for (end = i + 1; end < characters.Count && BelongsTo(characters[end - 1], characters[end]);)
                end++;
            groups.Add(i..end);
        }
        int LevelOf(int group) => characters[groups[group].Start.Value].Level;
        var highest = characters.Count == 0 ? 0 : characters.Max(c => c.Level);
        var order = Enumerable.Range(0, groups.Count).ToArray();
        for (var level = highest; level > 0; level--)
        {
            for (int i = 0, end; i < order.Length; i = end)
            {
                end = i + 1;
                if (LevelOf(order[i]) < level)
                    continue;
                while (end < order.Length && LevelOf(order[end]) >= level)
                    end++;
                Array.Reverse(order, i, end - i);
            }
        }
        var ordered = new List<BidiCharacter>(characters.Count);
        foreach (var group in order)
            ordered.AddRange(characters.GetRange(groups[group].Start.Value, groups[group].End.Value - groups[group].Start.Value));
        return [.. ordered];
    }

    private bool BelongsTo(BidiCharacter before, BidiCharacter next) => before.Level == next.Level && unitOf[before.Index] == unitOf[next.Index];
}

/// <summary>Puts texts that run to the left, and their numbers and foreign words, into the order in which a label draws them.</summary>
public static class BidiText
{
    private static readonly char[] separators = ['\n', '\r', '\u001C', '\u001D', '\u001E', '\u0085', '\u2029'];

    /// <returns>At least one. Between two of them lies one separator.</returns>
    public static List<BidiParagraph> Split(string text, int? baseLevel = null) =>
        text.Split(separators).Select(paragraph => new BidiParagraph(paragraph, baseLevel)).ToList();

    /// <summary>Without any such letter a text is drawn as it stands.</summary>
    public static bool RunsToLeft(string text)
    {
        foreach (var character in text)
        {
            if (character >= 0x590 && BidiClasses.Of(character) is BidiClass.R or BidiClass.AL or BidiClass.AN or BidiClass.RLE or BidiClass.RLO or BidiClass.RLI)
                return true;
        }
        return false;
    }

    public static string ToVisual(string text)
    {
        var visual = new StringBuilder(text.Length);
        var at = 0;
        foreach (var paragraph in Split(text))
        {
            visual.Append(paragraph.VisualText);
            at += paragraph.Source.Length;
            if (at < text.Length)
                visual.Append(text[at++]);
        }
        return visual.ToString();
    }

    /// <returns>The bracket or sign that is seen in its place in a text that runs to the left; the character itself if there is none.</returns>
    public static char Mirror(char character) => BidiClasses.MirrorOf(character);
}
