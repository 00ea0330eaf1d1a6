using System;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Brimhold.Engine;

/// <summary>Where a glyph's picture stands from the pen, in pixels, with its empty border.</summary>
internal readonly record struct GlyphArea(int Left, int Bottom, int Width, int Height);

/// <summary>Draws single glyphs into memory, as coverage with rows from below.</summary>
internal static class GlyphPainter
{
    private static readonly SKPaint White = new() { Color = SKColors.White };
    private static byte[] block = [];

    /// <summary>Empty between two glyphs. Making a new one each time would take as long as drawing.</summary>
    private static SKBitmap? sheet;
    private static SKCanvas? canvas;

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

        if (sheet == null || width > sheet.Width || height > sheet.Height)
        {
            var side = Math.Max(512, Math.Max(width, height));
            sheet = new SKBitmap(new SKImageInfo(side, side, SKColorType.Alpha8, SKAlphaType.Premul));
            sheet.Erase(SKColors.Transparent);
            canvas = new SKCanvas(sheet);
        }
        ushort[] indices = [glyph.Index];
        using (var text = SKTextBlob.Create(MemoryMarshal.AsBytes(indices.AsSpan()), SKTextEncoding.GlyphId, font))
        {
            canvas!.Save();
            canvas.ClipRect(new SKRect(0, 0, width, height));
            canvas.DrawText(text, -left, -top, White);
            canvas.Restore();
        }

        // Skia's rows run downwards, a texture's run upwards.
        if (block.Length < width * height)
            block = new byte[width * height * 2];
        var rows = sheet.GetPixelSpan();
        for (var row = 0; row < height; row++)
        {
            var source = rows.Slice(row * sheet.RowBytes, width);
            source.CopyTo(block.AsSpan((height - 1 - row) * width));
            source.Clear();
        }
        pixels = block.AsSpan(0, width * height);
        return new GlyphArea(left, -(top + height), width, height);
    }
}
