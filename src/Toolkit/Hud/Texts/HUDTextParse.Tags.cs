/*
 * Turns the tags that ParseText meets into units, colours and links. ReadTag picks a reader by the
 * tag's code and hands it the text from the '[' on; the reader answers with the tag's length,
 * brackets included, or 0. A reader that answers 0 must have pushed and popped nothing, since the
 * tag is then read again as letters. Colours lie on the stack m_colors, and a letter takes the
 * topmost when it is pushed, so the order of tags and letters counts.
 */
using System;
using System.Globalization;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

// A tag is '[', a code and '#', then what the code asks for, then ']'. One that can't be read stands in the text as it is written.
public partial class HUDTextParse
{
    /// <summary>
    /// Also the index at which a tag's content begins, counted from its '['.
    /// </summary>
    private const int CodeLength = 3;

    /// <returns>the last character that belongs to the tag</returns>
    private int ReadTag(string text, int at)
    {
        // From here on m_szText no longer matches the letters, so ParseText builds it anew from
        // m_ValidChars at the end.
        m_bCharDirty = true;
        if (at + 2 >= text.Length || text[at + 2] != '#')
            return at;
        var code = text[at + 1];
        if (code == '9')
            return at;
        var rest = text.AsSpan(at);
        var length = code switch
        {
            '0' => ReadColorEnd(rest),
            '1' or '2' => ReadColor(rest),
            '4' => ReadIcon(rest),
            '5' => ReadNamedIcon(rest),
            '6' => ReadAnimation(rest),
            '7' => ReadLink(rest),
            '8' => ReadSpace(rest),
            _ => 0,
        };
        // ParseText steps on by one itself: "[0#]" at 5 has length 4, so 8 is returned and reading
        // goes on at 9.
        if (length > 0)
            return at + length - 1;
        // The bracket alone is pushed. ParseText then goes on with the character after it, so the
        // rest comes out as ordinary text.
        push_char('[');
        return at;
    }

    private int ReadColorEnd(ReadOnlySpan<char> tag)
    {
        if (tag.Length <= CodeLength || tag[CodeLength] != ']')
            return 0;
        // The letters that follow take the colour that was set before, if one is left.
        PopColor();
        return CodeLength + 1;
    }

    /// <summary>Three digits each for red, green and blue, with code 1 for alpha before them.</summary>
    private int ReadColor(ReadOnlySpan<char> tag)
    {
        // The code is checked again because ReadColorOfLink passes on any bracket it finds in a
        // link.
        if (tag.Length <= CodeLength || tag[0] != '[' || tag[2] != '#' || tag[1] is not ('1' or '2'))
            return 0;
        var hasAlpha = tag[1] == '1';
        // Index of the closing bracket: 12 for [2#255128000], 15 with alpha.
        var end = CodeLength + (hasAlpha ? 12 : 9);
        if (tag.Length <= end || tag[end] != ']' || tag[CodeLength..end].ContainsAnyExceptInRange('0', '9'))
            return 0;
        var at = CodeLength;
        var alpha = hasAlpha ? ReadPart(tag, ref at) : (byte)255;
        // C# evaluates the arguments from left to right, and each call moves the index on by
        // three, so red, green and blue must be read in this order.
        var color = new Color32(ReadPart(tag, ref at), ReadPart(tag, ref at), ReadPart(tag, ref at), alpha);
        m_colors.Add(color);
        HasRichColor = true;
        m_richColor = color;
        // A count of 1 means that no other colour is open around this one. A later colour of that
        // kind replaces it.
        if (!hasAlpha && m_colors.Count == 1)
            m_topColor = color;
        return end + 1;
    }

    /// <summary>
    /// The caller has made sure of three digits. 300 becomes 255 and doesn't wrap around.
    /// </summary>
    private static byte ReadPart(ReadOnlySpan<char> tag, ref int at)
    {
        var value = (tag[at] - '0') * 100 + (tag[at + 1] - '0') * 10 + (tag[at + 2] - '0');
        at += 3;
        return (byte)Math.Min(value, 255);
    }

    private int ReadIcon(ReadOnlySpan<char> tag)
    {
        Span<int> numbers = stackalloc int[4];
        // The numbers are sprite, width, height and the space that is taken off behind the icon,
        // as in [4#12;20;20;3].
        var end = ReadNumbers(tag, numbers);
        // At least something must stand between the brackets.
        if (end <= CodeLength)
            return 0;
        push_icon(numbers[0], numbers[1], numbers[2], numbers[3]);
        return end + 1;
    }

    private int ReadNamedIcon(ReadOnlySpan<char> tag)
    {
        var length = tag[CodeLength..].IndexOf(']');
        if (length < 0)
            return 0;
        var name = tag.Slice(CodeLength, length).ToString();
        var sprite = CAtlasMng.instance.GetSprite(name)?.m_nNameID ?? 0;
        // The tag counts as read even so, and its name doesn't show up as text.
        if (sprite == 0)
            CAtlasMng.instance.TellOnce($"A text should show the sprite {name}, which is in no atlas");
        push_icon(sprite, 0, 0, 0);
        return CodeLength + length + 1;
    }

    private int ReadAnimation(ReadOnlySpan<char> tag)
    {
        // The first ']' alone settles the tag's length; what ReadNumbers returns isn't needed for
        // it.
        var length = tag[CodeLength..].IndexOf(']');
        if (length < 0)
            return 0;
        Span<int> numbers = stackalloc int[3];
        ReadNumbers(tag, numbers);
        push_gif(numbers[0], numbers[1], numbers[2]);
        return CodeLength + length + 1;
    }

    /// <summary>Room of a width and a height, as in [8#20-10].</summary>
    private int ReadSpace(ReadOnlySpan<char> tag)
    {
        var end = tag.IndexOf(']');
        var between = tag.IndexOf('-');
        // The places are checked before the text is cut at them. NumberStyles.None takes no sign
        // or blank, so [8#-5], with nothing before its '-', isn't read.
        if (end < 0 || between < 0 || between > end
            || !int.TryParse(tag[CodeLength..between], NumberStyles.None, CultureInfo.InvariantCulture, out var width)
            || !int.TryParse(tag[(between + 1)..end], NumberStyles.None, CultureInfo.InvariantCulture, out var height))
            return 0;
        push_space(width, height);
        return end + 1;
    }

    /// <summary>Numbers with ';' between them. More than are wanted are left out.</summary>
    /// <returns>where the tag ends; 0 when something else stands there</returns>
    private static int ReadNumbers(ReadOnlySpan<char> tag, Span<int> numbers)
    {
        var number = 0;
        for (var i = CodeLength; i < tag.Length; i++)
        {
            if (tag[i] == ']')
                return i;
            // An empty place keeps what the caller put there: over zeros, 12;;5 gives 12, 0 and 5.
            // Surplus numbers must still be digits.
            if (tag[i] == ';')
                number++;
            else if (!char.IsAsciiDigit(tag[i]))
                return 0;
            else if (number < numbers.Length)
                numbers[number] = (int)Math.Min(numbers[number] * 10L + tag[i] - '0', int.MaxValue);
        }
        return 0;
    }

    /// <summary>
    /// A tag is [7#link] or [7#link;about]. What is said about the link runs to the next ']', so it
    /// can't hold a bracket of that kind.
    /// </summary>
    private int ReadLink(ReadOnlySpan<char> tag)
    {
        var end = FindLinkEnd(tag);
        if (end < 0)
            return 0;
        var link = tag[CodeLength..end];
        var about = default(ReadOnlySpan<char>);
        if (tag[end] == ';')
        {
            var length = tag[(end + 1)..].IndexOf(']');
            if (length < 0)
                return 0;
            about = tag.Slice(end + 1, length);
            // Moves from the ';' to the closing bracket.
            end += length + 1;
        }
        push_link(link, about);
        return end + 1;
    }

    /// <summary>At its first ';', or at the bracket that closes it and no tag inside it.</summary>
    private static int FindLinkEnd(ReadOnlySpan<char> tag)
    {
        var open = 0;
        for (var i = CodeLength; i < tag.Length; i++)
        {
            if (tag[i] == ';' || (tag[i] == ']' && open == 0))
                return i;
            open += tag[i] switch { '[' => 1, ']' => -1, _ => 0 };
        }
        // The brackets don't match, as in [7#a[b], so the first ']' ends the link, which is then
        // "a[b".
        var first = tag[CodeLength..].IndexOf(']');
        return first < 0 ? -1 : CodeLength + first;
    }

    private void push_link(ReadOnlySpan<char> link, ReadOnlySpan<char> about)
    {
        var kind = UIHyperlinkType.None;
        // "U:Shop" gives an underline and the description "Shop". Another letter before the ':' is
        // cut off too, but gives no underline.
        if (about.Length >= 3 && about[1] == ':')
        {
            kind = about[0] switch { 'F' or 'f' => UIHyperlinkType.Underline_Flash, 'U' or 'u' => UIHyperlinkType.Underline, _ => UIHyperlinkType.None };
            about = about[2..];
        }
        // A link with a bracket in it gets an empty m_szLink; its letters are still pushed as
        // units below.
        var isPlain = !link.Contains('[');
        m_CustomObj.Add(new UIFontCustomObject
        {
            m_type = UIFontUnitType.UnitType_Link,
            m_szLink = isPlain ? link.ToString() : "",
            m_szCustomDesc = about.ToString(),
            m_HyperlinkType = kind,
        });
        for (var i = 0; i < link.Length; i++)
        {
            // Colours go onto the same stack as those of the text, so one that isn't ended within
            // the link holds for the text after it. Tags other than colours come out as letters.
            var length = link[i] == '[' ? ReadColorOfLink(link[i..]) : 0;
            if (length > 0)
                i += length - 1;
            else
                push_link_char(link[i]);
        }
    }

    /// <summary>Links know two more colour tags: [RRGGBB] and [-].</summary>
    private int ReadColorOfLink(ReadOnlySpan<char> tag)
    {
        if (tag.StartsWith("[-]"))
        {
            PopColor();
            return 3;
        }
        if (tag.StartsWith("[0#") && tag.Length > CodeLength)
        {
            PopColor();
            return CodeLength + 1;
        }
        if (tag.Length >= 8 && tag[7] == ']' && uint.TryParse(tag[1..7], NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var rgb))
        {
            // FF8000 gives 255, 128 and 0. HasRichColor and m_richColor stay as they are.
            m_colors.Add(new Color32((byte)(rgb >> 16), (byte)(rgb >> 8), (byte)rgb));
            return 8;
        }
        return ReadColor(tag);
    }

    private void PopColor()
    {
        // An end without an open colour changes nothing.
        if (m_colors.Count > 0)
            m_colors.RemoveAt(m_colors.Count - 1);
    }
}
