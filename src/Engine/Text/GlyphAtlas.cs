using System;
using System.Collections.Generic;
using System.Runtime.InteropServices;

namespace Brimhold.Engine;

/// <summary>A glyph as drawn for one size in pixels: where its picture stands from the origin, and where it lies in the texture.</summary>
internal readonly record struct GlyphPicture(short Left, short Bottom, short Width, short Height, Vector4 Uv)
{
    public bool IsBlank => Width == 0;
}

/// <summary>
/// The picture of every glyph that is in use, in one texture that all texts share, so that they can be drawn together.
/// A full atlas moves to a new, larger texture. The old one stays until the texts drawn with it have moved too.
/// </summary>
public sealed class GlyphAtlas
{
    private const int FirstSize = 1024;
    private const int LargestSize = 4096;
    /// <summary>Larger glyphs are drawn at this size and stretched.</summary>
    private const float LargestGlyph = 256;

    private readonly Dictionary<long, GlyphPicture> pictures = [];
    private readonly List<Shelf> shelves = [];
    private Texture2D? texture;
    private int shelfTop;

    private struct Shelf
    {
        public int Y, Height, Used;
    }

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
                MoveTo(FirstSize);
            return texture!;
        }
    }

    /// <summary>The size in pixels that glyphs are drawn at for a wanted size; callers stretch by the difference.</summary>
    internal static float DrawingSize(float wanted) => Math.Clamp(MathF.Round(wanted * 4) / 4, 1, LargestGlyph);

    /// <param name="size">One of <see cref="DrawingSize"/>.</param>
    internal GlyphPicture Get(FontGlyph glyph, float size)
    {
        var target = Texture;
        var key = (long)glyph.Id << 16 | (long)(size * 4);
        if (pictures.TryGetValue(key, out var picture))
            return picture;
        picture = glyph.IsBlank ? default : Draw(glyph, size, target);
        pictures[key] = picture;
        return picture;
    }

    /// <summary>Sends glyphs drawn since the last call to the graphics card.</summary>
    internal void Upload() => Texture.Apply();

    private GlyphPicture Draw(FontGlyph glyph, float size, Texture2D target)
    {
        // An empty border keeps neighbours out when the text is turned or stretched.
        var area = GlyphPainter.Paint(glyph, size, 1, out var pixels);
        if (!TryPlace(area.Width, area.Height, out var x, out var y))
        {
            MoveTo(Math.Min(target.Width * 2, LargestSize));
            target = texture!;
            // Those who heard of the move may have drawn glyphs of their own.
            GlyphPainter.Paint(glyph, size, 1, out pixels);
            if (!TryPlace(area.Width, area.Height, out x, out y))
                return default;
        }
        target.SetBlock(x, y, area.Width, area.Height, pixels);
        float side = target.Width;
        return new GlyphPicture((short)area.Left, (short)area.Bottom, (short)area.Width, (short)area.Height,
            new Vector4(x / side, y / side, (x + area.Width) / side, (y + area.Height) / side));
    }

    /// <summary>Finds a place on a shelf of about the glyph's height, or opens a new shelf.</summary>
    private bool TryPlace(int width, int height, out int x, out int y)
    {
        var side = texture!.Width;
        foreach (ref var shelf in CollectionsMarshal.AsSpan(shelves))
        {
            if (height > shelf.Height || height * 4 < shelf.Height * 3 || shelf.Used + width > side)
                continue;
            (x, y) = (shelf.Used, shelf.Y);
            shelf.Used += width;
            return true;
        }
        (x, y) = (0, shelfTop);
        // A little room, so that glyphs of the same size with a longer tail fit too.
        var shelfHeight = Math.Min((height + 3) & ~3, side - shelfTop);
        if (width > side || height > shelfHeight)
            return false;
        shelves.Add(new Shelf { Y = shelfTop, Height = shelfHeight, Used = width });
        shelfTop += shelfHeight;
        return true;
    }

    private void MoveTo(int side)
    {
        // Texts drawn with the old texture are built anew in the next layout phase.
        EngineObject.Destroy(texture, 0.5f);
        texture = new Texture2D(side, side, TextureFormat.Alpha8) { Name = "Glyphs", Flags = ObjectFlags.KeepWhenUnused };
        pictures.Clear();
        shelves.Clear();
        shelfTop = 0;
        Version++;
        Rebuilt?.Invoke();
    }
}
