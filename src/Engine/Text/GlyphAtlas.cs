using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>A glyph as drawn for one size in pixels: where its picture stands from the origin, and where it lies in the texture.</summary>
internal readonly record struct GlyphPicture(short Left, short Bottom, short Width, short Height, Vector4 Uv)
{
    public bool IsBlank => Width == 0;
}

/// <summary>
/// The picture of every glyph that is in use, in one texture that all texts share, so that they can be drawn together; emoji have a second
/// one, with colours. When either is full, all glyphs move to new textures. The old ones stay until the texts drawn with them have moved too.
/// </summary>
public sealed class GlyphAtlas
{
    private const int FirstSize = 1024;
    private const int LargestSize = 4096;
    /// <summary>Larger glyphs are drawn at this size and stretched.</summary>
    private const float LargestGlyph = 256;

    private readonly Dictionary<long, GlyphPicture> pictures = [];
    private readonly GlyphShelves shelves = new(), colorShelves = new();
    private Texture2D? texture, colorTexture;

    private GlyphAtlas()
    {
    }

    public static GlyphAtlas Shared { get; } = new();

    /// <summary>Raised after all glyphs have moved: texture coordinates taken before no longer fit <see cref="Texture"/>.</summary>
    public event Action? Rebuilt;

    /// <summary>Grows with every move to a new texture.</summary>
    public int Version { get; private set; }

    public Texture2D Texture
    {
        get
        {
            // At first, and when somebody has destroyed it with everything else.
            if (texture == null)
                Move(FirstSize, FirstSize);
            return texture!;
        }
    }

    /// <summary>Holds the emoji. It is made with the first of them.</summary>
    public Texture2D ColorTexture
    {
        get
        {
            var side = Texture.Width;
            if (colorTexture is { IsDestroyed: true })
                Move(side, FirstSize);
            return colorTexture ??= Make(colorShelves.Side, TextureFormat.Rgba8);
        }
    }

    /// <summary>The size in pixels that glyphs are drawn at for a wanted size; callers stretch by the difference.</summary>
    internal static float DrawingSize(float wanted) => Math.Clamp(MathF.Round(wanted * 4) / 4, 1, LargestGlyph);

    /// <param name="size">One of <see cref="DrawingSize"/>.</param>
    /// <param name="colored">Whether it goes to the texture with colours; in the other one a coloured glyph is its shape.</param>
    internal GlyphPicture Get(FontGlyph glyph, float size, bool colored = false)
    {
        // Making the texture may forget the pictures.
        _ = colored ? ColorTexture : Texture;
        var key = (long)glyph.Id << 16 | (colored ? 1L << 15 : 0) | (long)(size * 4);
        if (pictures.TryGetValue(key, out var picture))
            return picture;
        picture = glyph.IsBlank ? default : Draw(glyph, size, colored);
        pictures[key] = picture;
        return picture;
    }

    /// <summary>Sends glyphs drawn since the last call to the graphics card.</summary>
    internal void Upload()
    {
        Texture.Apply();
        if (colorTexture is { IsDestroyed: false })
            colorTexture.Apply();
    }

    private GlyphPicture Draw(FontGlyph glyph, float size, bool colored)
    {
        var places = colored ? colorShelves : shelves;
        // An empty border keeps neighbours out when the text is turned or stretched.
        var area = GlyphPainter.Paint(glyph, size, 1, colored, out var pixels);
        if (!places.TryPlace(area.Width, area.Height, out var x, out var y))
        {
            var larger = Math.Min(places.Side * 2, LargestSize);
            Move(colored ? shelves.Side : larger, colored ? larger : colorShelves.Side);
            // Those who heard of the move may have drawn glyphs of their own.
            GlyphPainter.Paint(glyph, size, 1, colored, out pixels);
            if (!places.TryPlace(area.Width, area.Height, out x, out y))
                return default;
        }
        (colored ? ColorTexture : Texture).SetBlock(x, y, area.Width, area.Height, pixels);
        float side = places.Side;
        return new GlyphPicture((short)area.Left, (short)area.Bottom, (short)area.Width, (short)area.Height,
            new Vector4(x / side, y / side, (x + area.Width) / side, (y + area.Height) / side));
    }

    private void Move(int side, int colorSide)
    {
        // Texts drawn with the old textures are built anew in the next layout phase.
        EngineObject.Destroy(texture, 0.5f);
        EngineObject.Destroy(colorTexture, 0.5f);
        texture = Make(side, TextureFormat.Alpha8);
        colorTexture = null;
        pictures.Clear();
        shelves.Clear(side);
        colorShelves.Clear(colorSide);
        Version++;
        Rebuilt?.Invoke();
    }

    private static Texture2D Make(int side, TextureFormat format) =>
        new(side, side, format) { Name = "Glyphs", Flags = ObjectFlags.KeepWhenUnused };
}
