using System;
using SkiaSharp;

namespace Brimhold.Art;

/// <summary>A short film in the manner of a shadow play: night falls over a castle, a dragon comes, looks and leaves, and morning returns.</summary>
internal static class Film
{
    private const int Width = 640, Height = 360, Rate = 20;
    private const float Length = 20;

    // The sky above and below over the length of the film.
    private static readonly (float Time, uint Top, uint Bottom)[] skies =
    [
        (0, 0xFF3E6FA8, 0xFFF6D79A), (2.5f, 0xFF51498A, 0xFFF09A5A), (5, 0xFF1A2148, 0xFF5A4A84), (13, 0xFF161C40, 0xFF41497E),
        (16, 0xFF3C5A94, 0xFFF2A878), (18.5f, 0xFF4E8CC4, 0xFFFBE3AC), (20, 0xFF3E6FA8, 0xFFF6D79A),
    ];

    public static void Write(string path, string sound)
    {
        using var surface = SKSurface.Create(new SKImageInfo(Width, Height, SKColorType.Rgba8888, SKAlphaType.Premul));
        var pixels = new byte[Width * Height * 4];
        Encoder.Film(path, Width, Height, Rate, sound, output =>
        {
            for (var frame = 0; frame < Length * Rate; frame++)
            {
                Draw(surface.Canvas, frame / (float)Rate);
                unsafe
                {
                    fixed (byte* to = pixels)
                        surface.ReadPixels(new SKImageInfo(Width, Height, SKColorType.Rgba8888), (nint)to, Width * 4, 0, 0);
                }
                output.Write(pixels);
            }
        });
    }

    private static void Draw(SKCanvas canvas, float time)
    {
        var (top, bottom) = Sky(time);
        using (var sky = new SKPaint { Shader = SKShader.CreateLinearGradient(new(0, 0), new(0, 290), [top, bottom], SKShaderTileMode.Clamp) })
            canvas.DrawRect(0, 0, Width, Height, sky);
        var dark = Smooth(time, 3.4f, 5.5f) * (1 - Smooth(time, 13.5f, 16));
        Stars(canvas, time, dark);
        Orb(canvas, time);
        for (var layer = 0; layer < 4; layer++)
        {
            var color = Mix(Mix(bottom, top, 0.25f + layer * 0.2f), new SKColor(0xFF10152C), 0.22f + layer * 0.22f);
            Hills(canvas, layer, color, time);
            if (layer == 1)
                Castle(canvas, 424, 206, Mix(color, new SKColor(0xFF10152C), 0.35f), time, dark);
            if (layer == 2 && time is > 5.5f and < 14)
                Dragon(canvas, time - 5.5f);
        }
        Trees(canvas, time);
        // The light of an old lamp is never quite still.
        using var flicker = new SKPaint { Color = SKColors.Black.WithAlpha((byte)(10 + 9 * MathF.Sin(time * 31) * MathF.Sin(time * 13))) };
        canvas.DrawRect(0, 0, Width, Height, flicker);
        using var edge = new SKPaint
        {
            Shader = SKShader.CreateRadialGradient(new(320, 180), 400, [SKColors.Black.WithAlpha(0), SKColors.Black.WithAlpha(130)], [0.55f, 1], SKShaderTileMode.Clamp),
        };
        canvas.DrawRect(0, 0, Width, Height, edge);
    }

    private static (SKColor Top, SKColor Bottom) Sky(float time)
    {
        var i = 0;
        while (skies[i + 1].Time < time)
            i++;
        var part = (time - skies[i].Time) / (skies[i + 1].Time - skies[i].Time);
        return (Mix(new(skies[i].Top), new(skies[i + 1].Top), part), Mix(new(skies[i].Bottom), new(skies[i + 1].Bottom), part));
    }

    private static void Stars(SKCanvas canvas, float time, float dark)
    {
        var random = new Random(3);
        using var light = new SKPaint { IsAntialias = true };
        for (var i = 0; i < 70; i++)
        {
            float x = random.NextSingle() * Width, y = random.NextSingle() * 190, size = 0.6f + random.NextSingle() * 1.2f;
            light.Color = SKColors.White.WithAlpha((byte)(dark * (150 + 90 * MathF.Sin(time * 3 + i))));
            canvas.DrawCircle(x, y, size, light);
        }
    }

    /// <summary>The sun goes down, the moon passes, the sun comes back.</summary>
    private static void Orb(SKCanvas canvas, float time)
    {
        Disc(150, 110 + time * 44, 27, new SKColor(0xFFFFE8A8));
        var moon = (time - 4.5f) / 10;
        Disc(90 + moon * 330, 150 - 100 * MathF.Sin(moon * MathF.PI), 17, new SKColor(0xFFEFF3FF));
        Disc(150, 110 + (20 - time) * 44, 27, new SKColor(0xFFFFE8A8));

        void Disc(float x, float y, float radius, SKColor color)
        {
            if (y > 320)
                return;
            using var glow = new SKPaint { Shader = SKShader.CreateRadialGradient(new(x, y), radius * 4, [color.WithAlpha(110), color.WithAlpha(0)], SKShaderTileMode.Clamp) };
            canvas.DrawCircle(x, y, radius * 4, glow);
            using var face = Ink(color);
            canvas.DrawCircle(x, y, radius, face);
        }
    }

    private static void Hills(SKCanvas canvas, int layer, SKColor color, float time)
    {
        using var outline = new SKPathBuilder();
        outline.MoveTo(0, Height);
        var shift = 2.5f * (layer + 1) * MathF.Sin(time * MathF.Tau / Length);
        for (var x = 0; x <= Width; x += 8)
        {
            var at = (x + shift) * (0.011f - layer * 0.001f) + layer * 2.3f;
            outline.LineTo(x, 196 + layer * 38 - 24 * MathF.Sin(at) - 11 * MathF.Sin(at * 2.3f + layer));
        }
        outline.LineTo(Width, Height);
        outline.Close();
        Fill(canvas, outline, color);
    }

    private static void Castle(SKCanvas canvas, float x, float y, SKColor color, float time, float dark)
    {
        using var ink = Ink(color);
        canvas.DrawRect(x - 62, y - 36, 124, 90, ink);
        foreach (var (place, width, height) in new[] { (-52f, 22f, 74f), (52f, 22f, 74f), (-17f, 26f, 104f), (20f, 18f, 84f) })
        {
            canvas.DrawRect(x + place - width / 2, y - height, width, height + 24, ink);
            Shape(canvas, color, x + place - width * 0.72f, y - height, x + place, y - height - width * 1.5f, x + place + width * 0.72f, y - height);
        }
        for (var i = -4; i <= 4; i++)
            canvas.DrawRect(x + i * 11 - 3, y - 42, 6, 8, ink);
        var wave = MathF.Sin(time * 5) * 3;
        Shape(canvas, new SKColor(0xFFC8463C), x - 17, y - 158, x + 9, y - 153 + wave, x - 17, y - 147);
        canvas.DrawRect(x - 18, y - 158, 1.6f, 18, ink);
        using var lamp = Ink(new SKColor(0xFFFFD27A).WithAlpha((byte)(255 * dark)));
        foreach (var (left, up) in new[] { (-55f, 52f), (49f, 52f), (-20f, 84f), (-20f, 62f), (17f, 64f), (-34f, 20f), (0f, 20f), (30f, 20f) })
            canvas.DrawRect(x + left, y - up, 6, 9, lamp);
    }

    /// <summary>It comes from the right, stays a moment to breathe fire at the moon, and goes on to the left.</summary>
    private static void Dragon(SKCanvas canvas, float time)
    {
        var x = 720 - 150 * time + 190 * Smooth(time, 2.2f, 4.4f) - 60 * Smooth(time, 5, 8);
        var y = 118 + 16 * MathF.Sin(time * 1.6f);
        var flap = MathF.Sin(time * 6.5f);
        var ink = new SKColor(0xFF151230);
        canvas.Save();
        canvas.Translate(x, y);
        canvas.Scale(1.25f);
        var breath = Smooth(time, 3, 3.4f) * (1 - Smooth(time, 4.6f, 5));
        for (var i = 0; i < 9 && breath > 0; i++)
        {
            var reach = (i / 9f + time * 1.7f) % 1;
            using var fire = Ink(Mix(new(0xFFFFF0A0), new(0xFFE8501E), reach).WithAlpha((byte)(220 * breath * (1 - reach))));
            canvas.DrawCircle(-62 - reach * 70, -16 - reach * 26 + 5 * MathF.Sin(i * 9 + time * 20), 3 + reach * 11, fire);
        }
        // The far wing, the body with neck and tail, the near wing.
        Shape(canvas, Mix(ink, new(0xFF4A4A86), 0.4f), -8, -4, 14, -70 * flap - 8, 40, -44 * flap, 66, -52 * flap + 6, 26, 2);
        Shape(canvas, ink, -63, -15, -52, -24, -44, -22, -30, -8, -8, -10, 18, -5, 44, 3, 78, -8 - 4 * flap, 96, -16 - 6 * flap, 90, -4 - 5 * flap, 76, 2, 40, 12, 8, 10, -18, 8, -34, 2, -46, -12, -52, -11);
        Shape(canvas, ink, -48, -23, -40, -32, -42, -20);
        Shape(canvas, Mix(ink, new(0xFF5A3A6A), 0.35f), -12, -4, 0, -84 * flap - 4, 26, -56 * flap + 2, 48, -66 * flap + 8, 56, -30 * flap + 6, 26, 4);
        using var eye = Ink(new SKColor(0xFFFFC84A));
        canvas.DrawCircle(-51, -18.5f, 1.5f, eye);
        canvas.Restore();
    }

    private static void Trees(SKCanvas canvas, float time)
    {
        var random = new Random(8);
        for (var i = 0; i < 26; i++)
        {
            float x = i * 27 - 12 + random.NextSingle() * 18, size = 34 + random.NextSingle() * 40, lean = MathF.Sin(time * 1.2f + i) * 1.5f;
            var foot = 372 - MathF.Abs(x - 320) * 0.03f;
            var color = new SKColor(0xFF0C1024);
            Shape(canvas, color, x - size * 0.3f, foot, x + lean, foot - size, x + size * 0.3f, foot);
            Shape(canvas, color, x - size * 0.23f, foot - size * 0.42f, x + lean * 1.4f, foot - size * 1.3f, x + size * 0.23f, foot - size * 0.42f);
        }
    }

    private static void Shape(SKCanvas canvas, SKColor color, params ReadOnlySpan<float> points)
    {
        using var outline = new SKPathBuilder();
        outline.MoveTo(points[0], points[1]);
        for (var i = 2; i < points.Length; i += 2)
            outline.LineTo(points[i], points[i + 1]);
        outline.Close();
        Fill(canvas, outline, color);
    }

    private static void Fill(SKCanvas canvas, SKPathBuilder outline, SKColor color)
    {
        using var path = outline.Detach();
        using var ink = Ink(color);
        canvas.DrawPath(path, ink);
    }

    private static SKPaint Ink(SKColor color) => new() { Color = color, IsAntialias = true };

    private static SKColor Mix(SKColor a, SKColor b, float part)
    {
        byte Channel(byte from, byte to) => (byte)(from + (to - from) * Math.Clamp(part, 0, 1));
        return new SKColor(Channel(a.Red, b.Red), Channel(a.Green, b.Green), Channel(a.Blue, b.Blue));
    }

    private static float Smooth(float time, float from, float to)
    {
        var part = Math.Clamp((time - from) / (to - from), 0, 1);
        return part * part * (3 - 2 * part);
    }
}
