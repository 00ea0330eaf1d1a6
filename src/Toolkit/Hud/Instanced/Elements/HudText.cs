/*
 * Lays a line of text out as glyph quads, spread over as many instances as its length needs.
 * SetText does the work: it sizes and clears the snippets, places each glyph along a pen while
 * tracking the line's bounds, then moves all quads by the offset from SetAlignment and writes
 * them. The text and the font version used are remembered, so that OnReorder can lay the line out
 * again when the fonts have changed.
 */
using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

/// <summary>A line of up to 36 characters around the component's place. Characters that no font has take no room.</summary>
[Serializable]
public class HudText : HudComponent
{
    private const int MostCharacters = 36;

    public string m_Text = "";
    public float m_FontSize = 36;

    /// <summary>Between the characters, in units of the world.</summary>
    public float m_Spacing;

    public HorizontalAlignment m_Alignment = HorizontalAlignment.Middle;
    /// <summary>
    /// The text last laid out, which differs from m_Text when SetText is called directly; OnReorder
    /// repeats this one.
    /// </summary>
    private string? shown;

    /// <summary>Of the fonts' characters that it was laid out with.</summary>
    private int version;

    public HudText() => m_HudType = HudType.Text;

    public string text
    {
        get => m_Text;
        set
        {
            m_Text = value;
            SetText(value);
        }
    }

    public void SetText(string? text)
    {
        if (!isinit || fontAsset is not { } font)
            return;
        (shown, version) = (text, FontAsset.Version);
        if (string.IsNullOrEmpty(text))
        {
            ResizeDataSnippet(0);
            return;
        }
        var characters = Math.Min(text.Length, MostCharacters);
        // Rounds up to whole snippets: 9 characters need one, 10 need two, 36 need four.
        // Characters without a glyph are counted too, so the last quads may stay empty.
        ResizeDataSnippet((characters - 1) / quadCount + 1);
        // A font size of 36 with a point size of 90 and a face scale of 1 gives 0.004, so an
        // advance of 50 font units becomes 0.2.
        float padding = font.Padding, scale = m_FontSize / 10 / font.PointSize * font.FaceScale * 0.1f;
        for (var i = 0; i < SnippetCount; i++)
        {
            var snippet = GetDataSnippet(i)!;
            snippet.ResetNineParam();
            snippet.SetTextOrImage(true);
            snippet.SetTmpParam(padding, scale);
        }

        var placed = 0;
        var pen = 0f;
        Vector2 least = new(float.MaxValue, float.MaxValue), most = new(float.MinValue, float.MinValue);
        var marks = default(MarkStack);
        for (var i = 0; i < characters; i++)
        {
            var character = text[i];
            if ((font.Find(character) ?? FontAsset.Default.Find(character)) is not { } glyph)
                continue;
            // A character of another font may have been drawn at another size.
            var size = scale * glyph.Scale * font.PointSize / glyph.PointSize;
            var shift = marks.Place(font.Font ? font.Font : Font.Default, character, i + 1 < text.Length ? text[i + 1] : '\0') * scale * font.PointSize;
            // The quad is larger than the glyph by the padding on each side: a width of 20 with a
            // padding of 5 makes 30, so its left edge starts one padding earlier.
            var left = pen + shift.x + size * (glyph.BearingX - padding);
            var top = shift.y + size * (glyph.BearingY + padding);
            var bottom = top - size * (glyph.Height + 2 * padding);
            var right = left + size * (glyph.Width + 2 * padding);
            var snippet = GetDataSnippet(placed / quadCount)!;
            snippet.SetSpriteId(placed % quadCount, glyph.Index);
            snippet.SetSpritePositon(placed % quadCount, new Vector2(left, bottom));
            snippet.SetSpriteSize(placed % quadCount, new Vector2(right - left, top - bottom));
            least = new Vector2(Math.Min(least.x, left), Math.Min(least.y, bottom));
            most = new Vector2(Math.Max(most.x, right), Math.Max(most.y, top));
            pen += m_Spacing + size * (glyph.Advance + m_Spacing);
            placed++;
        }

        // The lower bounds stop at 0, so what hangs below the baseline doesn't lift the line: from
        // -4 to 20 it moves down by 10, not 8. Without any glyph the bounds still hold their
        // extreme starting values and must not be used.
        var offset = placed == 0 ? default : SetAlignment(new Vector2(Math.Max(least.x, 0), Math.Max(least.y, 0)), most);
        for (var i = 0; i < SnippetCount; i++)
        {
            var snippet = GetDataSnippet(i)!;
            // Quads without a glyph are moved as well, but they have no size since the reset.
            for (var quad = 0; quad < quadCount; quad++)
                snippet.SetSpritePositon(quad, snippet.GetSpritePosition(quad) + offset);
            snippet.WriteParamData();
        }
    }

    /// <param name="bl">The line's lower left.</param>
    /// <param name="tr">Its upper right.</param>
    /// <returns>what moves it to its place</returns>
    public Vector2 SetAlignment(Vector2 bl, Vector2 tr)
    {
        // For corners (0, 0) and (40, 20), Left gives x 0, Middle -20 and Right -40; y is -10 in
        // each case.
        var x = m_Alignment switch
        {
            HorizontalAlignment.Left => -bl.x,
            HorizontalAlignment.Middle => -(bl.x + tr.x) / 2,
            _ => -tr.x,
        };
        return new Vector2(x, -(bl.y + tr.y) / 2);
    }

    public override void OnReorder()
    {
        // The new layout must come before the base call, which hands the instances to the batch,
        // so that they go in with current glyph indices.
        if (version != FontAsset.Version)
            SetText(shown);
        base.OnReorder();
    }

    protected override void OnAwake()
    {
        if (fontAsset is null)
            HudRendererCenter.Tell($"The texts of the label {parent!.Name} can't be drawn: it names no font");
        SetText(m_Text);
    }
}
