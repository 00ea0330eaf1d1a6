using System;
using System.IO;
using SkiaSharp;

namespace Brimhold.Art;

/// <summary>The pictures of particles. They are white and grey, because each particle brings its own colour.</summary>
internal static class EffectArt
{
    private const int Cell = 128, Fine = 4;

    public static void Write(string folder)
    {
        Sheet(folder, "Flames", Flame);
        Sheet(folder, "Smoke", Puff);
        WriteGlow(folder, "Glow");
        Save(folder, "Spark", 32, c => Round(c, 16, 16, [0xFF, 0xFF, 0x50, 0], [0, 0.3f, 0.5f, 1]));
    }

    /// <summary>Light that fades from its middle on.</summary>
    public static void WriteGlow(string folder, string name) =>
        Save(folder, name, 128, c => Round(c, 64, 64, [0xFF, 0x9C, 0x3C, 0x0C, 0], [0, 0.25f, 0.5f, 0.75f, 1]));

    public static void WriteNotes(string folder) => Sheet(folder, "Notes", Note);

    /// <summary>Four different ones of a kind, two in each row.</summary>
    private static void Sheet(string folder, string name, Action<SKCanvas, Random> draw) => Save(folder, name, Cell * 2, canvas =>
    {
        for (var i = 0; i < 4; i++)
        {
            canvas.Save();
            canvas.Translate(i % 2 * Cell, i / 2 * Cell);
            draw(canvas, new Random(i * 7 + 3));
            canvas.Restore();
        }
    });

    /// <summary>A tongue of flat faces, lighter in its heart.</summary>
    private static void Flame(SKCanvas canvas, Random random)
    {
        var lean = Around(random, 10);
        SKPoint tip = new(64 + lean * 1.6f, 6), foot = new(64, 122), heart = new(64 + lean * 0.3f, 84);
        SKPoint[] edge =
        [
            tip, new(80 + lean + Around(random, 5), 40), new(98 + Around(random, 5), 74), new(92 + Around(random, 4), 104), foot,
            new(36 + Around(random, 4), 104), new(30 + Around(random, 5), 74), new(48 + lean + Around(random, 5), 44),
        ];
        for (var i = 0; i < edge.Length; i++)
            Face(canvas, heart, edge[i], edge[(i + 1) % edge.Length], 0.84f + 0.12f * random.NextSingle());
        Face(canvas, new(64 + lean * 0.5f, 52), new(78, 90), new(50, 90), 1);
        Face(canvas, new(64, 112), new(50, 90), new(78, 90), 1);
    }

    /// <summary>A lump of smoke with light from above.</summary>
    private static void Puff(SKCanvas canvas, Random random)
    {
        const int corners = 9;
        var heart = new SKPoint(64 + Around(random, 8), 58 + Around(random, 8));
        var inner = new SKPoint[corners];
        var outer = new SKPoint[corners];
        for (var i = 0; i < corners; i++)
        {
            var (s, c) = MathF.SinCos((i + Around(random, 0.25f)) * MathF.Tau / corners);
            var reach = 50 + Around(random, 9);
            outer[i] = new SKPoint(64 + c * reach, 64 + s * reach);
            inner[i] = new SKPoint(heart.X + c * reach * 0.5f, heart.Y + s * reach * 0.5f);
        }
        for (var i = 0; i < corners; i++)
        {
            var next = (i + 1) % corners;
            float Light(SKPoint a, SKPoint b) => 0.86f - 0.26f * ((a.Y + b.Y) / 2 - 64) / 64 + Around(random, 0.04f);
            Face(canvas, heart, inner[i], inner[next], Light(heart, inner[i]));
            Face(canvas, inner[i], outer[i], outer[next], Light(outer[i], outer[next]));
            Face(canvas, inner[i], outer[next], inner[next], Light(inner[i], outer[next]) + 0.03f);
        }
    }

    private static void Note(SKCanvas canvas, Random random)
    {
        using var ink = new SKPaint { Color = SKColors.White, IsAntialias = true };
        using var line = new SKPaint { Color = SKColors.White, IsAntialias = true, IsStroke = true, StrokeWidth = 7, StrokeCap = SKStrokeCap.Round };
        var pair = random.Next(2) == 0;
        void Head(float x, float y)
        {
            canvas.Save();
            canvas.Translate(x, y);
            canvas.RotateDegrees(-24);
            canvas.DrawOval(0, 0, 15, 11, ink);
            canvas.Restore();
            canvas.DrawLine(x + 12, y - 4, x + 12, y - 62, line);
        }
        if (pair)
        {
            Head(34, 98);
            Head(82, 90);
            line.StrokeWidth = 13;
            canvas.DrawLine(46, 34, 94, 26, line);
            return;
        }
        Head(54, 98);
        line.StrokeWidth = 9;
        canvas.DrawLine(66, 36, 84, 54, line);
        canvas.DrawLine(84, 54, 82, 68, line);
    }

    private static float Around(Random random, float reach) => (random.NextSingle() * 2 - 1) * reach;

    // Without smooth edges, which would leave seams between neighbours; the whole picture is made smaller afterwards.
    private static void Face(SKCanvas canvas, SKPoint a, SKPoint b, SKPoint c, float light)
    {
        var grey = (byte)(255 * Math.Clamp(light, 0, 1));
        using var outline = new SKPathBuilder();
        outline.MoveTo(a);
        outline.LineTo(b);
        outline.LineTo(c);
        outline.Close();
        using var path = outline.Detach();
        using var paint = new SKPaint { Color = new SKColor(grey, grey, grey) };
        canvas.DrawPath(path, paint);
    }

    private static void Round(SKCanvas canvas, float middle, float radius, byte[] alphas, float[] places)
    {
        using var paint = new SKPaint
        {
            Shader = SKShader.CreateRadialGradient(new SKPoint(middle, middle), radius, Array.ConvertAll(alphas, a => SKColors.White.WithAlpha(a)), places, SKShaderTileMode.Clamp),
        };
        canvas.DrawCircle(middle, middle, radius, paint);
    }

    internal static void Save(string folder, string name, int size, Action<SKCanvas> draw)
    {
        using var large = SKSurface.Create(new SKImageInfo(size * Fine, size * Fine, SKColorType.Rgba8888, SKAlphaType.Premul));
        large.Canvas.Clear(SKColors.Transparent);
        large.Canvas.Scale(Fine);
        draw(large.Canvas);
        using var picture = large.Snapshot();
        using var small = new SKBitmap(new SKImageInfo(size, size, SKColorType.Rgba8888, SKAlphaType.Premul));
        picture.ScalePixels(small.PeekPixels(), new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        using var plain = new SKBitmap(new SKImageInfo(size, size, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        small.PeekPixels().ReadPixels(plain.PeekPixels());
        using var data = plain.Encode(SKEncodedImageFormat.Png, 100);
        using var file = File.Create(Path.Combine(folder, name + ".png"));
        data.SaveTo(file);
    }
}
