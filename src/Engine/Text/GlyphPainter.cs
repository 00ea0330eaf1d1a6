using System;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Brimhold.Engine;

/// <summary>Where a glyph's picture stands from the pen, in pixels, with its empty border.</summary>
internal readonly record struct GlyphArea(int Left, int Bottom, int Width, int Height);

/// <summary>Draws single glyphs into memory, as coverage with rows from below.</summary>
internal static class GlyphPainter
{
    private static byte[] block = [];

    /// <param name="border">Empty pixels on each side.</param>
    /// <param name="pixels">Valid until the next call.</param>
    public static GlyphArea Paint(FontGlyph glyph, float size, int border, out ReadOnlySpan<byte> pixels)
    {
        pixels = default;
        if (glyph.IsBlank)
            return default;
        var font = glyph.Face.ForDrawing(size);
        SKRect[] boxes = [default];
        font.GetGlyphWidths([glyph.Index], [], boxes, null);
        var left = (int)MathF.Floor(boxes[0].Left) - border;
        var top = (int)MathF.Floor(boxes[0].Top) - border;
        var width = (int)MathF.Ceiling(boxes[0].Right) + border - left;
        var height = (int)MathF.Ceiling(boxes[0].Bottom) + border - top;

        using var bitmap = new SKBitmap(new SKImageInfo(width, height, SKColorType.Alpha8, SKAlphaType.Premul));
        bitmap.Erase(SKColors.Transparent);
        using (var canvas = new SKCanvas(bitmap))
        using (var paint = new SKPaint())
        {
            paint.Color = SKColors.White;
            ushort[] indices = [glyph.Index];
            using var text = SKTextBlob.Create(MemoryMarshal.AsBytes(indices.AsSpan()), SKTextEncoding.GlyphId, font);
            canvas.DrawText(text, -left, -top, paint);
        }

        // Skia's rows run downwards, a texture's run upwards.
        if (block.Length < width * height)
            block = new byte[width * height * 2];
        var rows = bitmap.GetPixelSpan();
        for (var row = 0; row < height; row++)
            rows.Slice(row * bitmap.RowBytes, width).CopyTo(block.AsSpan((height - 1 - row) * width));
        pixels = block.AsSpan(0, width * height);
        return new GlyphArea(left, -(top + height), width, height);
    }
}
