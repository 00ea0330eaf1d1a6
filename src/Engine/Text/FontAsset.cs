using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>A character of a <see cref="FontAsset"/>. Lengths are in pixels at the asset's point size, without padding.</summary>
public sealed class FontAssetCharacter
{
    /// <summary>The character's entry in the mapping texture, from 0.</summary>
    public required int Index { get; init; }
    public required float Width { get; init; }
    public required float Height { get; init; }
    /// <summary>From the pen to the left edge, and from the base line up to the upper edge.</summary>
    public required float BearingX { get; init; }
    public required float BearingY { get; init; }
    public required float Advance { get; init; }
    /// <summary>That of the asset it came from, which may be a fallback.</summary>
    public required int PointSize { get; init; }
    public float Scale => 1;
}

/// <summary>
/// Glyphs at one size, with an outline if wanted, for renderers that look them up on the graphics card. All font assets share one atlas
/// and one mapping texture, which holds each character's rectangle there (x, y, width, height in pixels, without padding) in row order.
/// </summary>
public sealed class FontAsset : DataAsset
{
    private static FontAsset? usual;

    private readonly Dictionary<char, FontAssetCharacter?> characters = [];
    [Stored] private Font? font;
    [Stored] private int pointSize = 36;
    [Stored] private int padding = 2;
    [Stored] private float outline;
    [Stored] private Color32 outlineColor = new(0, 0, 0, 255);
    [Stored] private FontAsset[] fallbacks = [];
    private int known;

    /// <summary>That of the built-in font, for characters that others lack.</summary>
    public static FontAsset Default => usual ? usual : usual = new FontAsset { Name = "Default", Flags = ObjectFlags.KeepWhenUnused };

    /// <summary>null is the built-in font.</summary>
    public Font? Font { get => font; init => font = value; }

    public int PointSize { get => pointSize; init => pointSize = value; }

    public float FaceScale => 1;

    /// <summary>Pixels around each glyph, empty but for the outline.</summary>
    public int Padding { get => padding; init => padding = value; }

    /// <summary>Its width in pixels, less than the padding. Texts keep its colour, whatever their own is.</summary>
    public float Outline { get => outline; init => outline = value; }

    public IReadOnlyList<FontAsset> Fallbacks => fallbacks;

    public Texture2D Atlas => FontSheet.Picture;

    public Texture2D Mapping => FontSheet.Mapping;

    /// <summary>Characters are missing until others have been forgotten.</summary>
    public static bool IsFull => FontSheet.IsFull;

    /// <summary>Grows when all characters have been forgotten.</summary>
    public static int Version => FontSheet.Version;

    /// <summary>Makes room for others. Whoever still shows characters must look them up again.</summary>
    public static void ForgetCharacters() => FontSheet.Clear();

    /// <returns>null when neither this asset nor a fallback has the character, or when the atlas is full.</returns>
    public FontAssetCharacter? Find(char character, bool withFallbacks = true)
    {
        _ = FontSheet.Picture; // making it may forget the characters
        if (known != Version)
            characters.Clear();
        known = Version;
        if (!characters.TryGetValue(character, out var found))
            characters.Add(character, found = Add(character));
        for (var i = 0; found == null && withFallbacks && i < fallbacks.Length; i++)
            found = fallbacks[i] ? fallbacks[i].Find(character) : null;
        return found;
    }

    private FontAssetCharacter? Add(char character)
    {
        var source = font == null ? Font.Default : font;
        if (!source.HasCharacter(character))
            return null;
        var glyph = source.Glyph(character, FontStyle.Normal);
        var picture = GlyphPainter.Paint(glyph, pointSize, padding, colored: false, out var coverage);
        if (glyph.IsBlank)
            picture = new GlyphArea(-padding, -padding, 2 * padding, 2 * padding);
        var pixels = new Color32[picture.Width * picture.Height];
        if (!glyph.IsBlank)
            Paint(coverage, picture.Width, picture.Height, pixels);
        var index = FontSheet.Add(picture.Width, picture.Height, padding, pixels);
        return index < 0 ? null : new FontAssetCharacter
        {
            Index = index,
            Width = picture.Width - 2 * padding,
            Height = picture.Height - 2 * padding,
            BearingX = picture.Left + padding,
            BearingY = picture.Bottom + picture.Height - padding,
            Advance = glyph.Advance * pointSize,
            PointSize = pointSize,
        };
    }

    /// <summary>White on the outline, so that a text's colour changes the letters alone.</summary>
    private void Paint(ReadOnlySpan<byte> coverage, int width, int height, Span<Color32> pixels)
    {
        var reach = (int)MathF.Ceiling(outline);
        for (var i = 0; i < pixels.Length; i++)
        {
            float inside = coverage[i] / 255f, around = 0;
            for (var y = Math.Max(0, i / width - reach); outline > 0 && y <= Math.Min(height - 1, i / width + reach); y++)
            {
                for (var x = Math.Max(0, i % width - reach); x <= Math.Min(width - 1, i % width + reach); x++)
                {
                    var distance = new Vector2(x - i % width, y - i / width).Length;
                    around = Math.Max(around, coverage[y * width + x] / 255f * Math.Clamp(outline + 0.5f - distance, 0, 1));
                }
            }
            // Where there is nothing, the colour still counts: stretched glyphs mix it with that of their edge.
            var alpha = inside + around * (1 - inside);
            var white = outline <= 0 ? 1 : alpha > 0 ? inside / alpha : 0;
            pixels[i] = Color.Lerp(outlineColor, Color.White, white) with { a = alpha };
        }
    }
}
