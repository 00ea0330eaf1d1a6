using System;
using System.Collections.Generic;
using System.Linq;
using System.Text;
using System.Text.RegularExpressions;
using Brimhold.Engine;
using Brimhold.Sdk.Foundation.Texts;
using ORN.Foundation.Log;

namespace ORN.Core.UI;

/// <summary>
/// A label with links: <c>&lt;a href=name&gt;words&lt;/a&gt;</c> shows the words in colour, and a touch on them tells the name.
/// It puts Arabic texts in order by itself.
/// </summary>
public partial class ORNHyperlinkText : Text, IPointerClick
{
    private const string TAG = "ORNHyperlinkText";
    private const string DEFAULT_COLOR_START_TAG = "<color=#1A73E8>", DEFAULT_COLOR_END_TAG = "</color>";
    private const string DEFAULT_BOLDFACES_START_TAG = "<b>", DEFAULT_BOLDFACES_END_TAG = "</b>";
    private const string DEFAULT_ITALICS_START_TAG = "<i>", DEFAULT_ITALICS_END_TAG = "</i>";

    /// <summary>How far above and below its letters a link still feels a finger.</summary>
    private const float Slack = 10;

    private static readonly StringBuilder s_TextBuilder = new();

    private readonly List<HyperlinkInfo> m_HrefInfos = [];
    private string m_OutputText = "";
    private VisualText drawn;
    private float measuredWidth = -1, preferredWidth = -1, preferredHeight;
    private Dictionary<string, ORNHyperlinkTextStyle>? hyperlinkTextStyles;

    /// <summary>Tells the name of the link that was touched.</summary>
    public UiEvent<string> onHrefClick { get; set; } = new();

    /// <summary>The text with its markup.</summary>
    public string GetHyperlinkInfo => text;

    /// <summary>The links of the text as it is drawn.</summary>
    public IReadOnlyList<HyperlinkInfo> Links => m_HrefInfos;

    // Layouts ask several times, and a page has hundreds of these.
    public override float PreferredWidth => preferredWidth >= 0 ? preferredWidth : preferredWidth = VisualText.PreferredWidth(m_OutputText, GetSettings());

    public override float PreferredHeight
    {
        get
        {
            var width = RectTransform.Rect.width;
            if (width == measuredWidth)
                return preferredHeight;
            measuredWidth = width;
            return preferredHeight = VisualText.PreferredHeight(m_OutputText, GetSettings(), width);
        }
    }

    /// <summary>A hash and six or eight hexadecimal digits.</summary>
    public static bool IsColorString(string? input) => !string.IsNullOrEmpty(input) && ColorText().IsMatch(input);

    public void SetTextCustom(string? textValue) => text = textValue ?? "";

    public void SetHyperlinkTextStyles(Dictionary<string, ORNHyperlinkTextStyle>? styles)
    {
        hyperlinkTextStyles = styles;
        Changed();
    }

    public override void MarkVerticesDirty()
    {
        base.MarkVerticesDirty();
        m_OutputText = GetOutputText(text);
        measuredWidth = preferredWidth = -1;
    }

    /// <summary>Puts tags for colour and style in the place of the links, and notes where these are.</summary>
    public virtual string GetOutputText(string outputText)
    {
        if (UniformLogger.IsEnable())
            UniformLogger.Debug(TAG, "OnPointerClick outputText(src)：" + LogMask.Address(outputText));
        m_HrefInfos.Clear();
        if (string.IsNullOrEmpty(outputText))
            return outputText;
        try
        {
            s_TextBuilder.Clear();
            int copied = 0, styleTags = 0;
            var colorTag = DEFAULT_COLOR_START_TAG;
            foreach (Match match in Href().Matches(outputText))
            {
                (var name, var words) = (match.Groups[1].Value, match.Groups[2].Value);
                s_TextBuilder.Append(outputText, copied, match.Index - copied);
                copied = match.Index + match.Length;
                if (name.Length == 0 || name.Any(char.IsWhiteSpace))
                {
                    // A link that leads nowhere is no link, but its words are still to be read.
                    s_TextBuilder.Append(words);
                    continue;
                }
                var style = hyperlinkTextStyles?.GetValueOrDefault(name);
                // A colour stays for the links that follow.
                if (IsColorString(style?.CustomColor))
                    colorTag = $"<color={style!.CustomColor}>";
                bool isBold = style is { EnableBoldface: true }, isItalic = style is { EnableItalics: true };
                var opening = (isBold ? DEFAULT_BOLDFACES_START_TAG : "") + (isItalic ? DEFAULT_ITALICS_START_TAG : "");
                var closing = (isItalic ? DEFAULT_ITALICS_END_TAG : "") + (isBold ? DEFAULT_BOLDFACES_END_TAG : "");
                s_TextBuilder.Append(colorTag).Append(opening);
                m_HrefInfos.Add(Locate(name, words, colorTag, styleTags + opening.Length));
                s_TextBuilder.Append(words).Append(closing).Append(DEFAULT_COLOR_END_TAG);
                styleTags += opening.Length + closing.Length;
            }
            var result = s_TextBuilder.Append(outputText, copied, outputText.Length - copied).ToString();
            UniformLogger.Debug(TAG, "OnPointerClick outputText(result)：" + result);
            return result;
        }
        catch (Exception e)
        {
            UniformLogger.Exception(TAG, "GetOutputText Exception", e);
            return outputText;
        }
    }

    public virtual void OnClicked(PointerEvent e)
    {
        UniformLogger.Debug(TAG, $"OnPointerClick：{e.Position}");
        if (!RectTools.ScreenToLocal(RectTransform, e.Position, e.PressCamera, out var point))
            return;
        UniformLogger.Debug(TAG, $"OnPointerClick lp：{point}");
        if (m_HrefInfos.Find(info => info.boxes.Exists(box => Contains(box, point))) is { } touched)
            onHrefClick.Raise(touched.name);
    }

    public bool Contains(Rect rect, Vector2 point)
    {
        UniformLogger.Debug(TAG, $"OnPointerClick rect xMin:{rect.XMin}, xMax:{rect.XMax}, yMin:{rect.YMin}, yMax:{rect.YMax}");
        return point.y >= rect.YMin - Slack && point.y < rect.YMax + Slack && point.x >= rect.XMin && point.x < rect.XMax;
    }

    public static float MinXMin(List<Rect> boxes) => boxes.Select(box => box.XMin).DefaultIfEmpty().Min();
    public static float MinYMin(List<Rect> boxes) => boxes.Select(box => box.YMin).DefaultIfEmpty().Min();
    public static float MaxXMax(List<Rect> boxes) => boxes.Select(box => box.XMax).DefaultIfEmpty().Max();
    public static float MaxYMax(List<Rect> boxes) => boxes.Select(box => box.YMax).DefaultIfEmpty().Max();

    public void OnHyperlinkTextInfo(string info) => UniformLogger.Debug(TAG, "超链接信息：" + LogMask.Address(info));

    protected override void Awake() => UniformLogger.Debug(TAG, "ORNHyperlinkText awake");

    protected override void OnEnable() => onHrefClick.Add(OnHyperlinkTextInfo);

    protected override void OnDisable() => onHrefClick.Remove(OnHyperlinkTextInfo);

    protected override void BuildMesh(MeshBuilder builder)
    {
        base.BuildMesh(builder);
        FindBoxes(builder.Vertices);
    }

    protected override void LayOut(TextGenerator generator)
    {
        var settings = GetSettings();
        drawn = VisualText.Arrange(m_OutputText, generator, settings, RectTransform.Rect.Size);
        generator.Populate(drawn.Text, settings, RectTransform.Rect.Size);
    }

    /// <summary>Notes a link whose words come next.</summary>
    /// <param name="colorTag">The one in force.</param>
    /// <param name="styleTags">How many characters the tags for bold and italic letters take so far, its own opening ones included.</param>
    private HyperlinkInfo Locate(string name, string words, string colorTag, int styleTags)
    {
        var done = m_HrefInfos.Count;
        var spaces = s_TextBuilder.ToString().Count(c => c == ' ');
        var before = s_TextBuilder.Length - colorTag.Length * (done + 1) - DEFAULT_COLOR_END_TAG.Length * done - styleTags - spaces;
        var letters = words.Length - words.Count(c => c == ' ');
        return new HyperlinkInfo
        {
            name = name,
            startIndex = Math.Max(0, 4 * (before - 1 < 3 ? before - 1 : before + 1)),
            endIndex = 4 * (before - 1 + letters) + 8,
            Words = new Range(s_TextBuilder.Length, s_TextBuilder.Length + words.Length),
        };
    }

    /// <summary>One box for each stretch of a link's letters in a line.</summary>
    private void FindBoxes(ReadOnlySpan<UiVertex> vertices)
    {
        foreach (var info in m_HrefInfos)
            info.boxes.Clear();
        HyperlinkInfo? open = null;
        var line = 0;
        for (var i = 0; i < drawn.Letters.Count; i++)
        {
            if (line + 1 < Generator.Lines.Length && i >= Generator.Lines[line + 1].Start)
            {
                line++;
                open = null;
            }
            var vertex = Generator.Characters[i].Vertex;
            if (vertex < 0)
                continue;
            (var low, var high) = (vertices[vertex].Position, vertices[vertex + 2].Position);
            var place = drawn.Letters[i].Place;
            var link = m_HrefInfos.Find(info => place >= info.Words.Start.Value && place < info.Words.End.Value);
            if (link != null && link == open)
            {
                var box = link.boxes[^1];
                (var bottom, var top) = (Math.Min(box.YMin, low.y), Math.Max(box.YMax, high.y));
                link.boxes[^1] = new Rect(box.x, bottom, Math.Max(box.XMax, high.x) - box.x, top - bottom);
            }
            else
            {
                link?.boxes.Add(new Rect(low.x, low.y, high.x - low.x, high.y - low.y));
            }
            open = link;
        }
    }

    // A name is everything up to the bracket, quotes too. One that is empty or has a blank in it is none.
    [GeneratedRegex("<a href=([^>]*)>(.*?)</a>", RegexOptions.Singleline)]
    private static partial Regex Href();

    [GeneratedRegex("^#([0-9a-fA-F]{6}|[0-9a-fA-F]{8})$")]
    private static partial Regex ColorText();

    /// <summary>A link of the drawn text.</summary>
    public class HyperlinkInfo
    {
        /// <summary>Counted in vertices, four for each letter, roughly: <see cref="boxes"/> tell where the link is.</summary>
        public int startIndex, endIndex;
        public string name = "";

        /// <summary>In the label's own space.</summary>
        public readonly List<Rect> boxes = [];

        internal Range Words;
    }

    /// <summary>How a link looks.</summary>
    public class ORNHyperlinkTextStyle
    {
        /// <summary>Such as <c>#1A73E8</c>.</summary>
        public string? CustomColor { get; set; }
        public bool EnableBoldface { get; set; }
        public bool EnableItalics { get; set; }
    }
}
