using System;
using System.Runtime.InteropServices;

namespace Brimhold.Engine;

/// <summary>
/// The glyphs of all font assets: one picture, and a texture that tells where each lies in it. So one draw can mix fonts, and a
/// character's number holds whichever font it came from.
/// </summary>
internal static class FontSheet
{
    private const int Width = 1024, Height = 2048;

    /// <summary>As many as shaders can name exactly by a half float.</summary>
    private const int MappingWidth = 64, MappingHeight = 32;

    private static Texture2D? picture, mapping;
    private static int x, y, rowHeight, count;

    /// <summary>A glyph has been left out since all were forgotten.</summary>
    public static bool IsFull { get; private set; }

    /// <summary>Grows when all glyphs have been forgotten.</summary>
    public static int Version { get; private set; }

    public static Texture2D Picture
    {
        get
        {
            Prepare();
            return picture!;
        }
    }

    public static Texture2D Mapping
    {
        get
        {
            Prepare();
            return mapping!;
        }
    }

    public static void Clear()
    {
        if (count == 0)
            return;
        Version++;
        x = y = rowHeight = count = 0;
        IsFull = false;
    }

    /// <param name="border">Pixels around the glyph that are its own, but don't count to its place.</param>
    /// <returns>the glyph's number; -1 when there is no room.</returns>
    public static int Add(int width, int height, int border, ReadOnlySpan<Color32> pixels)
    {
        Prepare();
        if (x + width > Width)
            (x, y, rowHeight) = (0, y + rowHeight, 0);
        if (y + height > Height || count == MappingWidth * MappingHeight)
        {
            if (!IsFull)
                EngineLog.Warn($"The font assets have no room for more than these {count} characters; the others are left out");
            IsFull = true;
            return -1;
        }
        picture!.SetPixels32(x, y, width, height, pixels);
        picture.Apply();
        ReadOnlySpan<Half> place = [(Half)(x + border), (Half)(y + border), (Half)(width - 2 * border), (Half)(height - 2 * border)];
        mapping!.SetBlock(count % MappingWidth, count / MappingWidth, 1, 1, MemoryMarshal.AsBytes(place));
        mapping.Apply();
        x += width;
        rowHeight = Math.Max(rowHeight, height);
        return count++;
    }

    /// <summary>Made at first use, and anew when somebody has destroyed them with everything else.</summary>
    private static void Prepare()
    {
        if (picture && mapping)
            return;
        Clear();
        picture = new Texture2D(Width, Height) { Name = "Font assets", Flags = ObjectFlags.KeepWhenUnused };
        mapping = new Texture2D(MappingWidth, MappingHeight, TextureFormat.RgbaHalf)
        {
            Name = "Places of the font assets' glyphs",
            Filter = TextureFilter.Point,
            Flags = ObjectFlags.KeepWhenUnused,
        };
    }
}
