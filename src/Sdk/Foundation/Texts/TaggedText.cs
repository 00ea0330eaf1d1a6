using System.Collections.Generic;
using System.Text;
using System.Text.RegularExpressions;
using Brimhold.Engine;

namespace Brimhold.Sdk.Foundation.Texts;

/// <summary>An opening and a closing tag, each with its place in the text.</summary>
public readonly record struct RichTagPair(Match Opening, Match Closing);

/// <summary>
/// A text apart from its tags, so that these don't take part when letters are put into another order: every letter knows the tags
/// around it, and they are written again around the letters wherever these come to stand.
/// </summary>
internal sealed partial class TaggedText
{
    private static readonly HashSet<string> richTextTags = ["a", "b", "i", "color", "size", "material", "quad"];

    private readonly List<RichTagPair> pairs = [];
    private readonly List<int> parents = [];
    private readonly List<int> tagOf = [];

    private TaggedText(string text, List<RichTagPair>? found)
    {
        var plain = new StringBuilder(text.Length);
        Dictionary<int, int> openings = [], closings = [];
        foreach (var pair in found ?? [])
        {
            openings[pair.Opening.Index] = closings[pair.Closing.Index] = pairs.Count;
            pairs.Add(pair);
            parents.Add(-1);
        }
        var inside = -1;
        for (var i = 0; i < text.Length;)
        {
            if (openings.TryGetValue(i, out var tag))
            {
                parents[tag] = inside;
                inside = tag;
                i += pairs[tag].Opening.Length;
            }
            else if (closings.TryGetValue(i, out tag))
            {
                inside = parents[tag];
                i += pairs[tag].Closing.Length;
            }
            else
            {
                if (text[i] == '\n' && plain.Length > 0 && plain[^1] == '\r')
                    Drop(plain); // both are one line end
                plain.Append(text[i]);
                Places.Add(i++);
                tagOf.Add(inside);
            }
        }
        Plain = plain.ToString();
    }

    public string Plain { get; }

    /// <summary>Where each letter of the plain text stands in the whole one.</summary>
    public List<int> Places { get; } = [];

    public static TaggedText Read(string text, bool withTags) => new(text, withTags ? FindPairs(text) : null);

    /// <returns>null when a tag is not closed, or not in its turn: then all of them are plain text</returns>
    public static List<RichTagPair>? FindPairs(string text)
    {
        var open = new Stack<Match>();
        var pairs = new List<RichTagPair>();
        foreach (Match match in Tag().Matches(text))
        {
            if (match.Groups[1] is { Success: true, Value: var opened } && richTextTags.Contains(opened))
            {
                open.Push(match);
            }
            else if (match.Groups[2] is { Success: true, Value: var closed } && richTextTags.Contains(closed))
            {
                if (!open.TryPop(out var opening) || opening.Groups[1].Value != closed)
                    return null;
                pairs.Add(new RichTagPair(opening, match));
            }
        }
        return open.Count == 0 ? pairs : null;
    }

    // An opening tag, a closing one, and one that stands alone, each with its name.
    [GeneratedRegex(@"<([a-zA-z]+)[^<>\/]*>|<\/[\s]*([a-zA-z]+)>|<([a-zA-z]+[\s]*\/)>")]
    private static partial Regex Tag();

    private void Drop(StringBuilder plain)
    {
        plain.Length--;
        Places.RemoveAt(Places.Count - 1);
        tagOf.RemoveAt(tagOf.Count - 1);
    }

    /// <summary>Writes letters of the plain text in any order, with their tags around them.</summary>
    public sealed class Writer(TaggedText source)
    {
        private readonly StringBuilder text = new();
        private int inside = -1;

        /// <summary>For each character written its letter in the plain text.</summary>
        public List<DrawnLetter> Letters { get; } = [];

        /// <param name="offset">Where the letter's paragraph begins.</param>
        public void Write(char character, in BidiCharacter letter, int offset)
        {
            var place = offset + letter.Index;
            Enter(source.tagOf[place]);
            text.Append(character);
            Letters.Add(new DrawnLetter(place, letter.Level % 2 == 1));
        }

        /// <summary>Tags end with their line and begin again in the next one.</summary>
        public void EndLine()
        {
            Enter(-1);
            Mark("\n");
        }

        public string Finish()
        {
            Enter(-1);
            return text.ToString();
        }

        private void Enter(int tag)
        {
            if (tag == inside)
                return;
            while (!Surrounds(inside, tag))
            {
                Mark(source.pairs[inside].Closing.Value);
                inside = source.parents[inside];
            }
            Open(tag);
            inside = tag;
        }

        private void Open(int tag)
        {
            if (tag == inside)
                return;
            Open(source.parents[tag]);
            Mark(source.pairs[tag].Opening.Value);
        }

        private bool Surrounds(int outer, int tag)
        {
            while (tag >= 0 && tag != outer)
                tag = source.parents[tag];
            return tag == outer;
        }

        private void Mark(string sign)
        {
            text.Append(sign);
            for (var i = 0; i < sign.Length; i++)
                Letters.Add(new DrawnLetter(-1, false));
        }
    }
}
