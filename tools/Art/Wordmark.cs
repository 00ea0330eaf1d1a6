/*
 * Draws the word BRIMHOLD as vector outlines and writes it as a PNG, with a small JSON file of
 * import settings beside it. Write sets up the surface and saves the result, and Draw paints the
 * layers in between. Word lines up what Letter returns, and Letter composes each shape from
 * Upright, Bowl, Ring and Polygon. Join fuses overlapping pieces into one outline, so that the
 * stroked layers show no lines where the pieces cross.
 */
using System;
using System.IO;
using SkiaSharp;

namespace Brimhold.Art;

/// <summary>The game's name in letters of its own, gold as if cast. Letters are 100 high; stems are thick, bars thin, ends flare.</summary>
internal static class Wordmark
{
    private const float Stem = 17, Thin = 7, Gap = 19, Scale = 2.72f;
    private const int Width = 1800, Height = 480;
    /// <summary>Of what is stored, to the size drawn here: enough for a tall phone, and soon on the screen.</summary>
    private const float Size = 0.6f;
    private const int PixelWidth = (int)(Width * Size), PixelHeight = (int)(Height * Size);

    public static void Write(string folder)
    {
        using var surface = SKSurface.Create(new SKImageInfo(PixelWidth, PixelHeight, SKColorType.Rgba8888, SKAlphaType.Premul));
        // Lets Draw work in 1800 by 480 units whatever Size is. Together with Scale, one letter
        // unit becomes 2.72 * 0.6 = 1.632 pixels.
        surface.Canvas.Scale(Size);
        Draw(surface.Canvas);
        using var bitmap = new SKBitmap(new SKImageInfo(PixelWidth, PixelHeight, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        surface.ReadPixels(bitmap.Info, bitmap.GetPixels(), bitmap.RowBytes, 0, 0);
        using var data = bitmap.Encode(SKEncodedImageFormat.Png, 100);
        using var file = File.Create(Path.Combine(folder, "Wordmark.png"));
        data.SaveTo(file);
        File.WriteAllText(Path.Combine(folder, "Wordmark.import.json"), """{ "pixelsPerUnit": 120, "mips": true }""" + "\n");
    }

    private static void Draw(SKCanvas c)
    {
        using var word = Word();
        var bounds = word.TightBounds;
        // The outline runs from -6, the serif of B, to 622, so it is 628 * 2.72 = 1708 wide and
        // leaves about 46 on either side. These are canvas units, so the move has to come before
        // the scale.
        c.Translate((Width - bounds.Width * Scale) / 2 - bounds.Left * Scale, 56);
        c.Scale(Scale);

        using (var shadow = new SKPaint { IsAntialias = true, Color = new SKColor(0xC0060A18), MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 7) })
        {
            c.Save();
            c.Translate(0, 5);
            c.DrawPath(word, shadow);
            c.Restore();
        }
        // Half of the stroke lies inside the letters, where the face painted next covers it; a rim
        // of 2.7 units stays outside.
        using (var edge = new SKPaint { IsAntialias = true, IsStroke = true, StrokeWidth = 5.4f, StrokeJoin = SKStrokeJoin.Round, Color = new SKColor(0xFF2A1B24) })
            c.DrawPath(word, edge);
        // The stops at 0.53 and 0.56 are only 3 units apart, so the gold jumps from dark to light
        // at mid-height.
        using (var face = new SKPaint
        {
            IsAntialias = true,
            Shader = SKShader.CreateLinearGradient(new SKPoint(0, 0), new SKPoint(0, 100),
                [new SKColor(0xFFFFF3CE), new SKColor(0xFFF7D27C), new SKColor(0xFFE0A548), new SKColor(0xFFF2C56A), new SKColor(0xFFB77A2E)],
                [0, 0.32f, 0.53f, 0.56f, 1], SKShaderTileMode.Clamp),
        })
            c.DrawPath(word, face);
        c.Save();
        // Clipped before the shift, so the clip stays on the letters while the outline moves.
        // Below a top edge 0.9 + 1.1 = 2 units of white show, above a bottom edge only 0.2.
        c.ClipPath(word, SKClipOperation.Intersect, true);
        using (var shine = new SKPaint { IsAntialias = true, IsStroke = true, StrokeWidth = 2.2f, Color = new SKColor(0xB0FFFFFF) })
        {
            c.Translate(0.5f, 0.9f);
            c.DrawPath(word, shine);
        }
        c.Restore();
        Ornament(c, bounds.MidX, 121, bounds.Width * 0.42f);
    }

    /// <summary>A line that thins out to both sides of a diamond.</summary>
    private static void Ornament(SKCanvas c, float x, float y, float half)
    {
        using var gold = new SKPaint { IsAntialias = true, Color = new SKColor(0xFFF1C970) };
        using var dark = new SKPaint { IsAntialias = true, Color = new SKColor(0x90060A18) };
        foreach (var (paint, down) in new[] { (dark, 1.4f), (gold, 0f) })
        {
            foreach (var side in new[] { -1, 1 })
            {
                Fill(c, paint, x + side * 10, y - 0.9f + down, x + side * half, y + down, x + side * 10, y + 0.9f + down);
                Fill(c, paint, x + side * 15, y + down, x + side * 18.5f, y - 3 + down, x + side * 22, y + down, x + side * 18.5f, y + 3 + down);
            }
            Fill(c, paint, x - 7, y + down, x, y - 6 + down, x + 7, y + down, x, y + 6 + down);
        }
    }

    private static void Fill(SKCanvas c, SKPaint paint, params float[] points)
    {
        using var shape = Polygon(points);
        c.DrawPath(shape, paint);
    }

    private static SKPath Word()
    {
        var word = new SKPath();
        var x = 0f;
        foreach (var letter in "BRIMHOLD")
        {
            var (shape, width) = Letter(letter);
            shape.Transform(SKMatrix.CreateTranslation(x, 0));
            word = Join(word, shape);
            x += width + Gap;
        }
        return word;
    }

    /// <summary>
    /// Width is the advance, not the drawn extent: the leg of R reaches 68 with a width of 63.
    /// Pieces begin at Stem - 1, one unit inside the stem, so that they fuse with it. Letters
    /// without a case throw.
    /// </summary>
    private static (SKPath Shape, float Width) Letter(char letter) => letter switch
    {
        'B' => (Join(Upright(0), Bowl(Stem - 1, 0, 51, 33), Bowl(Stem - 1, 45, 100, 38)), 55),
        'R' => (Join(Upright(0), Bowl(Stem - 1, 0, 55, 35), Polygon(24, 50, 39, 49, 57, 88, 68, 100, 49, 100)), 63),
        'I' => (Upright(0), Stem),
        'M' => (Join(Upright(0, Thin + 1), Upright(66), Polygon(-4, 0, 14, 0, 41, 66, 66, 0, 78, 0, 42, 96, 36, 96)), 66 + Stem),
        'H' => (Join(Upright(0), Upright(50), Polygon(Stem - 1, 46, 51, 46, 51, 46 + Thin, Stem - 1, 46 + Thin)), 50 + Stem),
        'O' => (Ring(), 80),
        'L' => (Join(Upright(0), Polygon(Stem - 1, 100 - Thin, 42, 100 - Thin, 50, 78, 54, 78, 51, 100, Stem - 1, 100)), 50),
        'D' => (Join(Upright(0), Bowl(Stem - 1, 0, 100, 58)), 74),
        _ => throw new ArgumentOutOfRangeException(nameof(letter)),
    };

    /// <summary>A stem whose ends flare into serifs.</summary>
    private static SKPath Upright(float x, float width = Stem)
    {
        const float Serif = 6;
        using var path = new SKPathBuilder();
        path.MoveTo(x - Serif, 0);
        path.LineTo(x + width + Serif, 0);
        path.QuadTo(x + width, 4, x + width, 16);
        path.LineTo(x + width, 84);
        path.QuadTo(x + width, 96, x + width + Serif, 100);
        path.LineTo(x - Serif, 100);
        path.QuadTo(x, 96, x, 84);
        path.LineTo(x, 16);
        path.QuadTo(x, 4, x - Serif, 0);
        path.Close();
        return path.Detach();
    }

    /// <summary>A half round to the right of a stem: thin above and below, thick at its side.</summary>
    private static SKPath Bowl(float x, float top, float bottom, float reach)
    {
        var outer = HalfRound(x, top, bottom, reach);
        // The right edge of the hole lies at x + reach - Stem, which makes the side exactly one
        // stem thick. Starting 1 further left lets the hole cut clean through the flat edge.
        using var inner = HalfRound(x - 1, top + Thin, bottom - Thin, reach - Stem + 1);
        return outer.Op(inner, SKPathOp.Difference);
    }

    private static SKPath HalfRound(float x, float top, float bottom, float reach)
    {
        using var path = new SKPathBuilder();
        var straight = reach * 0.3f;
        path.MoveTo(x, top);
        path.LineTo(x + straight, top);
        // The oval is centred on x + straight, so the arc starts where the line ends. For D, reach
        // 58 gives 17.4 straight and a radius of 40.6.
        path.ArcTo(new SKRect(x + straight - (reach - straight), top, x + reach, bottom), -90, 180, false);
        path.LineTo(x, bottom);
        path.Close();
        return path.Detach();
    }

    private static SKPath Ring()
    {
        using var outer = new SKPathBuilder();
        outer.AddOval(new SKRect(0, -2, 80, 102));
        using var inner = new SKPathBuilder();
        inner.AddOval(new SKRect(Stem + 1, Thin - 2, 80 - Stem - 1, 102 - Thin));
        using var whole = outer.Detach();
        using var hole = inner.Detach();
        return whole.Op(hole, SKPathOp.Difference);
    }

    /// <summary>
    /// Takes x, y pairs and closes the shape itself. At least one pair is needed, and an odd count
    /// runs past the end of the array.
    /// </summary>
    internal static SKPath Polygon(params float[] points)
    {
        using var path = new SKPathBuilder();
        path.MoveTo(points[0], points[1]);
        for (var i = 2; i < points.Length; i += 2)
            path.LineTo(points[i], points[i + 1]);
        path.Close();
        return path.Detach();
    }

    private static SKPath Join(params SKPath[] parts)
    {
        var joined = parts[0];
        for (var i = 1; i < parts.Length; i++)
            joined = joined.Op(parts[i], SKPathOp.Union);
        return joined;
    }
}
