/*
 * Holds a frame's pixels with the bottom row first, as OpenGL reads them, and turns the rows over
 * both for single lookups and for the PNG file.
 */
using System;
using System.IO;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Brimhold.Engine;

/// <summary>A finished frame, read back.</summary>
[HiddenFromScripts]
public sealed class Picture(int width, int height, Color32[] rows)
{
    public int Width => width;

    public int Height => height;

    /// <summary>Counted from the upper left corner.</summary>
    public Color32 this[int x, int y] => rows[(height - 1 - y) * width + x];

    public void SavePng(string path)
    {
        using var bitmap = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Opaque));
        // A view of the bitmap's own memory, so the copies below fill the bitmap directly.
        var target = MemoryMarshal.Cast<byte, Color32>(bitmap.GetPixelSpan());
        // With a height of 3, picture row 0 comes from stored row 2.
        for (var y = 0; y < height; y++)
            rows.AsSpan((height - 1 - y) * width, width).CopyTo(target[(y * width)..]);
        if (Path.GetDirectoryName(Path.GetFullPath(path)) is { } folder)
            Directory.CreateDirectory(folder);
        using var encoded = bitmap.Encode(SKEncodedImageFormat.Png, 90);
        using var file = File.Create(path);
        encoded.SaveTo(file);
    }
}
