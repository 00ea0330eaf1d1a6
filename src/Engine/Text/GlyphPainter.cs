using System;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Brimhold.Engine;

/// <summary>Where a glyph's picture stands from the pen, in pixels, with its empty border.</summary>
internal readonly record struct GlyphArea(int Left, int Bottom, int Width, int Height);

/// <summary>Draws single glyphs into memory, as coverage or in their own colours, with rows from below.</summary>
internal static class GlyphPainter
{
    private static readonly SKPaint white = new() { Color = SKColors.White };
    private static byte[] block = [];

    private static readonly Sheet coverage = new(SKColorType.Alpha8), colors = new(SKColorType.Rgba8888);

    /// <summary>Empty between two glyphs. Making a new one each time would take as long as drawing.</summary>
    private sealed class Sheet(SKColorType kind)
    {
        public SKBitmap? Bitmap;
        public SKCanvas? Canvas;

        public void Fit(int width, int height)
        {
            if (Bitmap != null && width <= Bitmap.Width && height <= Bitmap.Height)
                return;
            var side = Math.Max(512, Math.Max(width, height));
            Bitmap = new SKBitmap(new SKImageInfo(side, side, kind, SKAlphaType.Premul));
            Bitmap.Erase(SKColors.Transparent);
            Canvas = new SKCanvas(Bitmap);
        }
    }

    /// <param name="border">Empty pixels on each side.</param>
    /// <param name="colored">Four bytes for each pixel in place of one.</param>
    /// <param name="pixels">Valid until the next call.</param>
    public static GlyphArea Paint(FontGlyph glyph, float size, int border, bool colored, out ReadOnlySpan<byte> pixels)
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

        var sheet = colored ? colors : coverage;
        sheet.Fit(width, height);
        ushort[] indices = [glyph.Index];
        using (var text = SKTextBlob.Create(MemoryMarshal.AsBytes(indices.AsSpan()), SKTextEncoding.GlyphId, font))
        {
            var canvas = sheet.Canvas!;
            canvas.Save();
            canvas.ClipRect(new SKRect(0, 0, width, height));
            canvas.DrawText(text, -left, -top, white);
            canvas.Restore();
        }

        // Skia's rows run downwards, a texture's run upwards.
        var bytes = width * (colored ? 4 : 1);
        if (block.Length < bytes * height)
            block = new byte[bytes * height * 2];
        var rows = sheet.Bitmap!.GetPixelSpan();
        for (var row = 0; row < height; row++)
        {
            var source = rows.Slice(row * sheet.Bitmap.RowBytes, bytes);
            source.CopyTo(block.AsSpan((height - 1 - row) * bytes));
            source.Clear();
        }
        if (colored)
            DivideByAlpha(MemoryMarshal.Cast<byte, Color32>(block.AsSpan(0, bytes * height)));
        pixels = block.AsSpan(0, bytes * height);
        return new GlyphArea(left, -(top + height), width, height);
    }

    /// <summary>Skia draws with the alpha multiplied in, which textures don't have.</summary>
    private static void DivideByAlpha(Span<Color32> pixels)
    {
        foreach (ref var pixel in pixels)
        {
            if (pixel.a is not (0 or 255))
                pixel = new Color32(Divided(pixel.r, pixel.a), Divided(pixel.g, pixel.a), Divided(pixel.b, pixel.a), pixel.a);
        }

        static byte Divided(byte value, byte alpha) => (byte)Math.Min(255, (value * 255 + alpha / 2) / alpha);
    }
}
