/*
 * Turns a string into an ordered list of its valid, properly nested tags. Find goes from one '<'
 * to the next and hands each to TryRead, which has TryKind look up the name and then checks the
 * value. Find pairs opening and closing tags through a shared stack, and openings left without a
 * partner are taken out again. Tags hold only positions, so they mean nothing without the string
 * that was searched.
 */
using System;
using System.Collections.Generic;
using System.Globalization;

namespace Brimhold.Engine;

/// <summary>
/// TextGenerator.Shorten writes closing tags from the lowercased member names, save for Bold and
/// Italic, so a renamed member must still match what TryKind reads.
/// </summary>
internal enum TagKind : byte
{
    Bold,
    Italic,
    Color,
    Size,
    Link,
    Font,
    /// <summary>Stands alone, without a closing tag.</summary>
    Sprite,
}

internal struct TextTag
{
    public TagKind Kind;
    public bool Closing;
    public int Start, Length;
    /// <summary>The part behind the equals sign, without quotes.</summary>
    public Range Value;
}

/// <summary>
/// Finds the tags of a text. A tag without its partner, with an unreadable value or closed in the wrong order is plain text.
/// </summary>
internal static class TextMarkup
{
    /// <summary>
    /// Indices into the tag list of openings that still wait for a partner, innermost on top. One
    /// stack serves all calls, so they must not overlap.
    /// </summary>
    private static readonly Stack<int> open = [];

    /// <summary>Fills the list in order of appearance.</summary>
    public static void Find(string text, TextTags allowed, List<TextTag> tags)
    {
        tags.Clear();
        open.Clear();
        if (allowed == TextTags.None)
            return;
        for (var start = text.IndexOf('<'); start >= 0; start = start + 1 < text.Length ? text.IndexOf('<', start + 1) : -1)
        {
            if (!TryRead(text, start, allowed, out var tag))
                continue;
            if (tag.Kind == TagKind.Sprite)
            {
                tags.Add(tag);
            }
            else if (!tag.Closing)
            {
                open.Push(tags.Count);
                tags.Add(tag);
            }
            else if (open.TryPeek(out var partner) && tags[partner].Kind == tag.Kind)
            {
                // Only the innermost opening can be closed: in the order b, i, /b, /i the /b meets
                // Italic and is passed over, /i closes Italic, and Bold is removed at the end.
                open.Pop();
                tags.Add(tag);
            }
        }
        // Taken from the last to the first, so that the indices below stay right.
        while (open.TryPop(out var alone))
            tags.RemoveAt(alone);
    }

    private static bool TryRead(string text, int start, TextTags allowed, out TextTag tag)
    {
        tag = default;
        var end = text.IndexOf('>', start);
        if (end < 0)
            return false;
        var inner = text.AsSpan(start + 1, end - start - 1);
        tag.Start = start;
        tag.Length = end - start + 1;
        if (inner.StartsWith("/"))
        {
            tag.Closing = true;
            return TryKind(inner[1..].Trim(), allowed, out tag.Kind) && tag.Kind != TagKind.Sprite;
        }
        var equals = inner.IndexOf('=');
        if (!TryKind((equals < 0 ? inner : inner[..equals]).Trim(), allowed, out tag.Kind))
            return false;
        if (tag.Kind is TagKind.Bold or TagKind.Italic)
            return equals < 0;
        if (equals < 0)
            return false;
        // With size=50% in a tag at index 0, equals is 4 within inner, so the value starts at 6
        // and ends before the bracket at 9.
        var first = start + 1 + equals + 1;
        var last = end;
        while (first < last && text[first] is ' ' or '"' or '\'')
            first++;
        while (last > first && text[last - 1] is ' ' or '"' or '\'' or '/')
            last--;
        tag.Value = first..last;
        var value = text.AsSpan(first, last - first);
        // Parsed results are dropped, as only validity counts here. The outer size of 1 can't sway
        // it, since the range is checked before a percentage is applied.
        return tag.Kind switch
        {
            TagKind.Color => Color.TryParse(value, out _),
            TagKind.Size => TryReadSize(value, 1, out _),
            _ => !value.IsEmpty,
        };
    }

    private static bool TryKind(ReadOnlySpan<char> name, TextTags allowed, out TagKind kind)
    {
        kind = default;
        if (name.Equals("b", StringComparison.OrdinalIgnoreCase))
            kind = TagKind.Bold;
        else if (name.Equals("i", StringComparison.OrdinalIgnoreCase))
            kind = TagKind.Italic;
        else if (name.Equals("color", StringComparison.OrdinalIgnoreCase))
            kind = TagKind.Color;
        else if (name.Equals("size", StringComparison.OrdinalIgnoreCase))
            kind = TagKind.Size;
        else if (allowed != TextTags.Rich)
            return false;
        else if (name.Equals("link", StringComparison.OrdinalIgnoreCase))
            kind = TagKind.Link;
        else if (name.Equals("font", StringComparison.OrdinalIgnoreCase))
            kind = TagKind.Font;
        else if (name.Equals("sprite", StringComparison.OrdinalIgnoreCase))
            kind = TagKind.Sprite;
        else
            return false;
        return true;
    }

    /// <summary>A size in units, or in percent of the size around it.</summary>
    public static bool TryReadSize(ReadOnlySpan<char> value, float outer, out float size)
    {
        var percent = value.EndsWith("%");
        // Negated as a whole so that NaN fails too. The limits apply to the number as written:
        // 150% within 20 passes as 150 and becomes 30.
        if (!float.TryParse(percent ? value[..^1] : value, NumberStyles.Float, CultureInfo.InvariantCulture, out size) || !(size > 0 && size < 10000))
            return false;
        if (percent)
            size *= outer / 100;
        return true;
    }
}
