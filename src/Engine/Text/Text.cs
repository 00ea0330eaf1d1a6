/*
 * Adds an anchor and a switch for tags to the base label and passes both on through GetSettings.
 */
namespace Brimhold.Engine;

/// <summary>A plain label.</summary>
public class Text : TextGraphic
{
    [Stored] private TextAnchor alignment;
    [Stored] private bool supportsTags = true;

    public TextAnchor Alignment { get => alignment; set => Set(ref alignment, value); }

    /// <summary>Reads the tags <c>b</c>, <c>i</c>, <c>color</c> and <c>size</c>.</summary>
    public bool SupportsTags { get => supportsTags; set => Set(ref supportsTags, value); }

    /// <summary>
    /// Starts from a copy of the base settings, so whatever else the base sets stays.
    /// </summary>
    public override TextSettings GetSettings() => base.GetSettings() with
    {
        Anchor = alignment,
        Tags = supportsTags ? TextTags.Plain : TextTags.None,
    };
}
