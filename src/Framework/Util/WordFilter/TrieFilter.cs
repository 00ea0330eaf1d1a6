using System.Collections.Generic;
using System.Diagnostics.CodeAnalysis;
using System.Text;

namespace Quarn.Runtime.Driving.WordFilter;

public interface IWordFilter
{
    void AddKey(string key);
    bool HasBadWord(string text);
    string FindOne(string text);
    List<string> FindAll(string text);
    string Replace(string text, char mask);
    int Count { get; }
}

/// <summary>One character's place in a tree of words.</summary>
public class TrieNode
{
    /// <summary>Whether a word ends here.</summary>
    public bool m_end;

    public Dictionary<char, TrieNode> m_values = [];

    public int Count => m_values.Count;

    public bool TryGetValue(char c, [MaybeNullWhen(false)] out TrieNode node) => m_values.TryGetValue(c, out node);

    /// <summary>The child for the character, made when it is missing.</summary>
    public TrieNode Add(char c)
    {
        if (!m_values.TryGetValue(c, out var node))
            m_values.Add(c, node = new TrieNode());
        return node;
    }
}

/// <summary>
/// Finds listed words in a text, whether either is written in traditional or in simplified characters. From each place on the
/// longest word counts, and matches don't overlap.
/// </summary>
public class TrieFilter : TrieNode, IWordFilter
{
    /// <summary>The number of listed words.</summary>
    public new int Count { get; private set; }

    public void AddKey(string key)
    {
        if (key.Length == 0)
            return;
        TrieNode node = this;
        foreach (var c in key)
            node = node.Add(CharConver.GetSimp(c));
        if (!node.m_end)
            Count++;
        node.m_end = true;
    }

    public bool HasBadWord(string text) => FindOne(text).Length > 0;

    /// <returns>The first word as the text has it; the empty text when there is none.</returns>
    public string FindOne(string text)
    {
        for (var i = 0; i < text.Length; i++)
        {
            var length = MatchAt(text, i);
            if (length > 0)
                return text.Substring(i, length);
        }
        return "";
    }

    public List<string> FindAll(string text)
    {
        var found = new List<string>();
        for (var i = 0; i < text.Length; i++)
        {
            var length = MatchAt(text, i);
            if (length == 0)
                continue;
            found.Add(text.Substring(i, length));
            i += length - 1;
        }
        return found;
    }

    /// <summary>Puts the mask in the place of every character of every word.</summary>
    public string Replace(string text, char mask)
    {
        var masked = new StringBuilder(text.Length);
        while (masked.Length < text.Length)
        {
            var length = MatchAt(text, masked.Length);
            if (length > 0)
                masked.Append(mask, length);
            else
                masked.Append(text[masked.Length]);
        }
        return masked.ToString();
    }

    private int MatchAt(string text, int start)
    {
        var longest = 0;
        TrieNode? node = this;
        for (var i = start; i < text.Length && node.TryGetValue(CharConver.GetSimp(text[i]), out node); i++)
        {
            if (node.m_end)
                longest = i - start + 1;
        }
        return longest;
    }
}
