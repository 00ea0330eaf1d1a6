using System;
using System.Globalization;

namespace Brimhold.Engine;

/// <summary>Where a cursor may stand in a text: never inside what a reader takes for one character.</summary>
internal static class TextSteps
{
    public static int Next(string text, int from) =>
        from >= text.Length ? text.Length : from + StringInfo.GetNextTextElementLength(text.AsSpan(from));

    public static int Previous(string text, int from)
    {
        var at = 0;
        while (at < from)
        {
            var next = Next(text, at);
            if (next >= from)
                return at;
            at = next;
        }
        return 0;
    }

    public static int NextWord(string text, int from)
    {
        while (from < text.Length && IsWord(text, from))
            from++;
        while (from < text.Length && !IsWord(text, from))
            from++;
        return from;
    }

    public static int PreviousWord(string text, int from)
    {
        while (from > 0 && !IsWord(text, from - 1))
            from--;
        while (from > 0 && IsWord(text, from - 1))
            from--;
        return from;
    }

    /// <returns>The word at a place, or the run of other characters there.</returns>
    public static (int Start, int End) WordAt(string text, int place)
    {
        if (text.Length == 0)
            return (0, 0);
        var (start, end) = (Math.Min(place, text.Length - 1), place);
        var kind = IsWord(text, start);
        while (start > 0 && IsWord(text, start - 1) == kind)
            start--;
        while (end < text.Length && IsWord(text, end) == kind)
            end++;
        return (start, end);
    }

    private static bool IsWord(string text, int index) => char.IsLetterOrDigit(text, index) || char.IsSurrogate(text[index]) || text[index] is '_' or '\'';
}
