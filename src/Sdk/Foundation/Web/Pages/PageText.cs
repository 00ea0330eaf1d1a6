using System;
using System.Collections.Generic;
using System.Linq;
using System.Net;
using System.Text;
using System.Text.RegularExpressions;
using Brimhold.Engine;
using HtmlAgilityPack;

namespace Brimhold.Sdk.Foundation.Web;

public enum BlockKind
{
    Text,
    Heading,
    /// <summary>A thin line without text.</summary>
    Rule,
}

/// <param name="Text">With tags for bold and italic letters and with links, as the SDK's link labels read them.</param>
/// <param name="Level">1 is the greatest heading.</param>
public readonly partial record struct PageBlock(BlockKind Kind, string Text, int Level = 0)
{
    /// <summary>By its first letter that can be read: tags and the addresses of links say nothing about the language.</summary>
    public bool RunsToLeft => BidiText.Split(Markup().Replace(Text, ""))[0].BaseLevel == 1;

    /// <summary>Where a text leads that is nothing but a link; otherwise empty.</summary>
    public string Target => Kind == BlockKind.Text ? Link().Match(Text).Groups[1].Value : "";

    // Text that belongs to the page has a joiner after its "<".
    [GeneratedRegex("<[^>\u2060][^>]*>")]
    private static partial Regex Markup();

    [GeneratedRegex("^<a href=([^>]*)>[^<]*</a>$")]
    private static partial Regex Link();
}

/// <summary>
/// What can be read on a web page: its texts and links, without scripts, styles and pictures. A form whose fields are all filled in is a
/// link, too.
/// </summary>
public sealed class PageText
{
    /// <summary>Breaks up a "&lt;" that belongs to the text, so that it begins no tag.</summary>
    private const char Joiner = '\u2060';

    private const int DeepestElement = 500;

    private static readonly HashSet<string> silent = ["script", "style", "noscript", "template", "svg", "head", "title", "select", "textarea"];

    private static readonly HashSet<string> blockElements =
    [
        "address", "article", "aside", "blockquote", "body", "caption", "center", "dd", "details", "div", "dl", "dt", "fieldset",
        "figcaption", "figure", "footer", "form", "header", "legend", "li", "main", "menu", "nav", "ol", "p", "pre", "section", "summary",
        "table", "tr", "ul", "h1", "h2", "h3", "h4", "h5", "h6",
    ];

    private readonly List<PageBlock> blocks = [];
    private readonly StringBuilder text = new();

    /// <summary>The tags around what is being read, of which the text so far has the first ones.</summary>
    private readonly List<(string Opening, string Closing)> tags = [];
    private int begunTags;

    /// <summary>Of a list's item that has said nothing yet.</summary>
    private string mark = "";

    private readonly Dictionary<HtmlNode, int> counts = [];
    private readonly Uri address;

    private PageText(Uri address) => this.address = address;

    public string Title { get; private set; } = "";

    public IReadOnlyList<PageBlock> Content => blocks;

    /// <summary>Throws for a page whose elements lie in each other without end: to read it would take more stack than there is.</summary>
    /// <param name="address">What relative links begin with.</param>
    public static PageText Read(string html, Uri address)
    {
        var document = new HtmlDocument { OptionMaxNestedChildNodes = DeepestElement };
        document.LoadHtml(html);
        var page = new PageText(address) { Title = Clean(document.DocumentNode.SelectSingleNode("//title")?.InnerText ?? "").Trim() };
        page.Walk(document.DocumentNode);
        page.EndBlock(BlockKind.Text, 0);
        return page;
    }

    /// <summary>For what is no web page but can be read.</summary>
    public static PageText OfPlainText(string plain, Uri address)
    {
        var page = new PageText(address);
        foreach (var line in plain.Split('\n'))
            page.blocks.Add(new PageBlock(BlockKind.Text, Escape(line.TrimEnd('\r'))));
        return page;
    }

    private static string Escape(string text) => text.Replace("<", "<" + Joiner);

    /// <summary>Line breaks and rows of blanks in the source are one blank.</summary>
    private static string Clean(string source) =>
        string.Join(' ', WebUtility.HtmlDecode(source).Split((char[])[' ', '\n', '\r', '\t'], StringSplitOptions.RemoveEmptyEntries));

    private void Walk(HtmlNode node)
    {
        if (silent.Contains(node.Name) || node.GetAttributeValue("hidden", null!) != null)
            return;
        if (node is HtmlTextNode written)
        {
            Add(written.Text);
            return;
        }
        var isBlock = blockElements.Contains(node.Name);
        if (isBlock)
            EndBlock(BlockKind.Text, 0);
        switch (node.Name)
        {
            case "br":
                text.Append('\n');
                break;
            case "hr":
                EndBlock(BlockKind.Text, 0);
                blocks.Add(new PageBlock(BlockKind.Rule, ""));
                break;
            case "img":
                Add(node.GetAttributeValue("alt", ""));
                break;
            case "b" or "strong" or "th":
                Surround("<b>", node, "</b>");
                break;
            case "i" or "em":
                Surround("<i>", node, "</i>");
                break;
            case "a" when Resolve(node.GetAttributeValue("href", "")) is { } target:
                Surround($"<a href={target}>", node, "</a>");
                break;
            case "button" or "input" when IsSubmit(node):
                AddSubmit(node);
                break;
            case "input":
                break;
            case "li":
                var above = mark;
                mark += node.ParentNode is { Name: "ol" } list ? $"{Count(list)}.  " : "•  ";
                WalkChildren(node);
                if (mark.Length > 0)
                    mark = above;
                break;
            default:
                WalkChildren(node);
                break;
        }
        if (node.Name is "td" or "th")
            text.Append("    ");
        if (!isBlock)
            return;
        var isHeading = node.Name is ['h', >= '1' and <= '6'];
        EndBlock(isHeading ? BlockKind.Heading : BlockKind.Text, isHeading ? node.Name[1] - '0' : 0);
    }

    /// <summary>Terms refer to each other by these numbers.</summary>
    private int Count(HtmlNode list) => counts[list] = counts.TryGetValue(list, out var last) ? last + 1 : list.GetAttributeValue("start", 1);

    private void WalkChildren(HtmlNode node)
    {
        foreach (var child in node.ChildNodes)
            Walk(child);
    }

    private void Add(string source)
    {
        if (source.Length == 0)
            return;
        var decoded = WebUtility.HtmlDecode(source);
        var beginsBlank = char.IsWhiteSpace(decoded[0]) && text.Length > 0 && !char.IsWhiteSpace(text[^1]);
        var words = Clean(source);
        if (beginsBlank)
            text.Append(' ');
        if (words.Length == 0)
            return;
        Write(Escape(words));
        if (char.IsWhiteSpace(decoded[^1]))
            text.Append(' ');
    }

    /// <summary>Marks and tags wait until there is something to read, which may lie in blocks of its own.</summary>
    private void Write(string words)
    {
        text.Append(mark);
        mark = "";
        for (; begunTags < tags.Count; begunTags++)
            text.Append(tags[begunTags].Opening);
        text.Append(words);
    }

    private void Surround(string opening, HtmlNode node, string closing)
    {
        tags.Add((opening, closing));
        WalkChildren(node);
        CloseTags(tags.Count - 1);
        tags.RemoveAt(tags.Count - 1);
    }

    private void CloseTags(int left)
    {
        while (begunTags > left)
            text.Append(tags[--begunTags].Closing);
    }

    /// <summary>What is around several blocks is around each of them.</summary>
    private void EndBlock(BlockKind kind, int level)
    {
        CloseTags(0);
        var written = text.ToString().Trim();
        text.Clear();
        if (written.Length > 0)
            blocks.Add(new PageBlock(kind, written, level));
    }

    private static bool IsSubmit(HtmlNode node) =>
        node.Name == "button" ? node.GetAttributeValue("type", "submit") == "submit" : node.GetAttributeValue("type", "") is "submit" or "image";

    /// <summary>Only what is sent in an address, and only where nobody has to write anything.</summary>
    private void AddSubmit(HtmlNode button)
    {
        var label = Clean(button.Name == "button" ? button.InnerText : button.GetAttributeValue("value", "OK"));
        if (label.Length == 0)
            return;
        var form = button.Ancestors("form").FirstOrDefault();
        var fields = form?.Descendants("input").Where(input => !IsSubmit(input)).ToArray() ?? [];
        var isReady = form != null && !form.GetAttributeValue("method", "get").Equals("post", StringComparison.OrdinalIgnoreCase)
            && fields.All(field => field.GetAttributeValue("type", "text") == "hidden") && !form.Descendants("textarea").Any();
        if (!isReady || Resolve(form!.GetAttributeValue("action", "")) is not { } action)
        {
            Write(Escape(label));
            return;
        }
        var query = string.Join('&', fields.Append(button).Where(field => field.GetAttributeValue("name", "").Length > 0)
            .Select(field => $"{Uri.EscapeDataString(Decode(field, "name"))}={Uri.EscapeDataString(Decode(field, "value"))}"));
        Write($"<a href={action.Split('?')[0]}?{query}>{Escape(label)}</a>");
    }

    private static string Decode(HtmlNode node, string attribute) => WebUtility.HtmlDecode(node.GetAttributeValue(attribute, ""));

    /// <returns>null for a link within the page and for what is no address</returns>
    private string? Resolve(string link)
    {
        link = WebUtility.HtmlDecode(link).Trim();
        if (link.StartsWith('#'))
            return null;
        if (PageFunction.Is(link))
            return PageFunction.Escape(link);
        return Uri.TryCreate(address, link, out var target) && target.Scheme is "http" or "https" ? target.AbsoluteUri : null;
    }
}

/// <summary>
/// A link that calls a function of the game, such as <c>javascript:setTitle("Help")</c>. One call with JSON arguments is all that is
/// understood; no script runs.
/// </summary>
internal static class PageFunction
{
    private const string Scheme = "javascript:";

    public static bool Is(string link) => link.StartsWith(Scheme, StringComparison.OrdinalIgnoreCase);

    /// <summary>For a link's markup, which knows no blanks and brackets.</summary>
    public static string Escape(string link) => Scheme + Uri.EscapeDataString(link[Scheme.Length..]);

    /// <param name="arguments">A JSON array.</param>
    public static bool TryRead(string link, out string name, out string arguments)
    {
        var call = Uri.UnescapeDataString(link[Scheme.Length..]).Trim().TrimEnd(';');
        var open = call.IndexOf('(');
        (name, arguments) = ("", "");
        if (open <= 0 || !call.EndsWith(')'))
            return false;
        name = call[..open].Trim();
        // A page often says window.name or the like.
        name = name[(name.LastIndexOf('.') + 1)..];
        arguments = $"[{call[(open + 1)..^1].Replace('\'', '"')}]";
        return name.Length > 0;
    }
}
