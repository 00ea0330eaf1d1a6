using System;
using System.Runtime.InteropServices;

namespace Brimhold.Engine;

/// <summary>
/// A picture made by code or decoded from a file. Rows run from the lower left.
/// Pixels are written to a copy in memory; <see cref="Apply"/> sends what has changed to the graphics card.
/// </summary>
public sealed class Texture2D : Texture
{
    private byte[] pixels;

    public Texture2D(int width, int height, TextureFormat format = TextureFormat.Rgba8, bool mips = false)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(width, 1);
        ArgumentOutOfRangeException.ThrowIfLessThan(height, 1);
        Width = width;
        Height = height;
        Format = format;
        HasMips = mips;
        pixels = new byte[width * height * PixelSize];
    }

    public static Texture2D White { get; } = Plain("White", new Color32(255, 255, 255, 255));

    public static Texture2D Black { get; } = Plain("Black", new Color32(0, 0, 0, 255));

    /// <summary>Fully transparent.</summary>
    public static Texture2D Clear { get; } = Plain("Clear", new Color32(0, 0, 0, 0));

    public TextureFormat Format { get; private set; }

    public bool HasMips { get; }

    internal override uint GlId => 0;

    private int PixelSize => Format switch
    {
        TextureFormat.R8 or TextureFormat.Alpha8 => 1,
        TextureFormat.Rg8 => 2,
        TextureFormat.RgbaHalf => 8,
        _ => 4,
    };

    /// <summary>Decodes a picture file; the texture takes its size.</summary>
    /// <returns>false when the bytes are no picture; the texture then stays as it was.</returns>
    public bool LoadImage(ReadOnlySpan<byte> file) => false;

    public void SetPixels32(ReadOnlySpan<Color32> colors) => SetBlock(0, 0, Width, Height, MemoryMarshal.AsBytes(colors));

    public void SetPixels32(int x, int y, int width, int height, ReadOnlySpan<Color32> colors) =>
        SetBlock(x, y, width, height, MemoryMarshal.AsBytes(colors));

    public void SetPixel(int x, int y, Color color)
    {
    }

    /// <summary>Writes a block of pixels in the texture's own format, unchanged.</summary>
    public void SetBlock(int x, int y, int width, int height, ReadOnlySpan<byte> data)
    {
    }

    public Color GetPixel(int x, int y) => default;

    public Color32[] GetPixels32() => [];

    /// <summary>Makes all changes since the last call visible.</summary>
    public void Apply()
    {
    }

    private static Texture2D Plain(string name, Color32 color)
    {
        var texture = new Texture2D(1, 1) { Name = name, Flags = ObjectFlags.KeepWhenUnused };
        texture.SetPixels32([color]);
        texture.Apply();
        return texture;
    }
}
