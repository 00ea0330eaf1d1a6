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
    public float Scale => 1;
}

/// <summary>
/// Glyphs at one size for renderers that look them up on the graphics card: an atlas, and a mapping texture that holds
/// each character's rectangle there (x, y, width, height in pixels, padding included) in row order.
/// </summary>
public sealed class FontAsset : DataAsset
{
    private const int AtlasSize = 1024, MappingSize = 64;

    private readonly Dictionary<char, FontAssetCharacter?> characters = [];
    [Stored] private Font? font;
    [Stored] private int pointSize = 36;
    [Stored] private int padding = 2;
    [Stored] private FontAsset[] fallbacks = [];
    private Texture2D? atlas, mapping;
    private int x, y, rowHeight, count;

    /// <summary>null is the built-in font.</summary>
    public Font? Font { get => font; init => font = value; }

    public int PointSize { get => pointSize; init => pointSize = value; }

    public float FaceScale => 1;

    /// <summary>Empty pixels around each glyph.</summary>
    public int Padding { get => padding; init => padding = value; }

    public IReadOnlyList<FontAsset> Fallbacks => fallbacks;

    public Texture2D Atlas => atlas ??= new Texture2D(AtlasSize, AtlasSize, TextureFormat.Alpha8) { Name = Name };

    public Texture2D Mapping => mapping ??= new Texture2D(MappingSize, MappingSize, TextureFormat.RgbaHalf) { Name = Name, Filter = TextureFilter.Point };

    /// <returns>null when neither this asset nor a fallback has the character, or when the atlas is full.</returns>
    public FontAssetCharacter? Find(char character, bool withFallbacks = true)
    {
        if (!characters.TryGetValue(character, out var found))
            characters.Add(character, found = Add(character));
        for (var i = 0; found == null && withFallbacks && i < fallbacks.Length; i++)
            found = fallbacks[i].Find(character);
        return found;
    }

    protected override void OnRelease()
    {
        DestroyNow(atlas);
        DestroyNow(mapping);
    }

    private FontAssetCharacter? Add(char character)
    {
        var source = font == null ? Font.Default : font;
        if (!source.HasCharacter(character))
            return null;
        var glyph = source.Glyph(character, FontStyle.Normal);
        var picture = GlyphPainter.Paint(glyph, pointSize, padding, colored: false, out var pixels);
        if (x + picture.Width > AtlasSize)
            (x, y, rowHeight) = (0, y + rowHeight, 0);
        if (y + picture.Height > AtlasSize || count == MappingSize * MappingSize)
        {
            EngineLog.Warn($"The font asset {Name} has no room for '{character}'");
            return null;
        }
        Atlas.SetBlock(x, y, picture.Width, picture.Height, pixels);
        Atlas.Apply();
        Span<Half> rectangle = [(Half)x, (Half)y, (Half)picture.Width, (Half)picture.Height];
        Mapping.SetBlock(count % MappingSize, count / MappingSize, 1, 1, System.Runtime.InteropServices.MemoryMarshal.AsBytes(rectangle));
        Mapping.Apply();
        x += picture.Width;
        rowHeight = Math.Max(rowHeight, picture.Height);
        return new FontAssetCharacter
        {
            Index = count++,
            Width = picture.Width - 2 * padding,
            Height = picture.Height - 2 * padding,
            BearingX = picture.Left + padding,
            BearingY = picture.Bottom + picture.Height - padding,
            Advance = glyph.Advance * pointSize,
        };
    }
}
