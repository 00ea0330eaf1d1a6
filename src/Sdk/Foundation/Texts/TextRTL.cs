using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Sdk.Foundation.Texts;

/// <summary>
/// A label for languages that run to the left. It keeps the text as it is typed; reading <see cref="text"/> gives what is drawn,
/// with joined letters and every line in the order in which it is seen.
/// </summary>
public class TextRTL : Text
{
    private string? shown;

    public override string text
    {
        get => shown ?? LogicalToVisual(content);
        set
        {
            shown = null;
            base.text = value;
        }
    }

    /// <summary>The text as it is typed.</summary>
    public string LogicalText => content;

    /// <summary>For a field that has put the text into lines by itself. Setting the text ends it.</summary>
    internal void Show(string visual)
    {
        shown = visual;
        Changed();
    }

    /// <summary>The lines that are drawn fit the present width, so the width without wrapping is that of the whole text.</summary>
    public override float PreferredWidth => VisualText.PreferredWidth(content, GetSettings());

    /// <returns>null when the label reads no tags, or they aren't closed in their turn</returns>
    public List<RichTagPair>? CheckOutRichTags(string text) => SupportsTags ? TaggedText.FindPairs(text) : null;

    /// <summary>The whole text as it is seen without wrapping.</summary>
    public string FixRTLRichTagsForDisplay(string text) => VisualText.Join(text, SupportsTags, inOrderOfReading: false);

    /// <summary>The letters as they are drawn, still in the order of reading.</summary>
    public string FixRTLRichTagsForMeasure(string text) => VisualText.Join(text, SupportsTags, inOrderOfReading: true);

    /// <returns>the last character of each line when the label wraps the text</returns>
    public List<int> CalculateLineEndings(string text) =>
        VisualText.FindLineEnds(text, Generator, GetSettings() with { Wrap = true }, RectTransform.Rect.Size);

    /// <summary>Lays a text out in the label's rectangle, with what lies outside of it.</summary>
    public void PopulateCachedTextGenerator(string text, bool wrap) =>
        Generator.Populate(text, GetSettings() with { Wrap = wrap, Overflow = true }, RectTransform.Rect.Size);

    private string LogicalToVisual(string logical) => VisualText.Arrange(logical, Generator, GetSettings(), RectTransform.Rect.Size).Text;
}
