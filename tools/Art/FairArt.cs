using System;
using System.IO;
using System.Numerics;
using SkiaSharp;
using static Brimhold.Art.InterfaceArt;
using static Brimhold.Art.Paint;

namespace Brimhold.Art;

/// <summary>The midsummer fair: a wheel of fortune, a window with the evening behind it, and a lock of rings.</summary>
internal static class FairArt
{
    private const int Wide = 1600, High = 600;

    private static readonly SKColor gold = new(0xFFE8B95A), goldLight = new(0xFFFFE6A6), goldDeep = new(0xFFB98534), parchment = new(0xFFF4E9CF);

    public static void Write(string folder)
    {
        const string OneToOne = """{ "pixelsPerUnit": 100 }""" + "\n", Smooth = """{ "pixelsPerUnit": 100, "mips": true }""" + "\n";
        Save(folder, "FairWheel", 1024, 1024, Smooth, Wheel);
        Save(folder, "FairPointer", 120, 150, null, Pointer);
        Save(folder, "FairStar", 96, 96, null, c => Star(c, 48, 50, 40, gold));
        Save(folder, "FairDisc", 128, 128, null, c => c.DrawCircle(64, 64, 63, Plain(SKColors.White)));
        Save(folder, "FairLantern", 96, 128, null, Lantern);
        Save(folder, "FairGlow", 128, 128, null, c => Glow(c, 64, new SKColor(0xC0FFD890), new SKColor(0x50FFC060)));
        Save(folder, "FairSpark", 64, 64, null, c => Glow(c, 32, SKColors.White, new SKColor(0x38FFFFFF)));
        Save(folder, "FairKite", 160, 220, null, Kite);
        Save(folder, "FairLock", 96, 96, null, c => Lock(c, false));
        Save(folder, "FairLockOpen", 96, 96, null, c => Lock(c, true));
        Save(folder, "FairCrown", 96, 96, null, c =>
        {
            c.Scale(1.5f);
            HudArt.Crown(c);
        });
        Save(folder, "FairHero", 96, 96, null, Hero);
        Save(folder, "FairRibbon", 64, 64, null, Ribbon);
        Save(folder, "FairFlourish", 260, 64, null, Flourish);
        Save(folder, "FairSky", 1040, High, OneToOne, Sky);
        Save(folder, "FairPeaks", Wide, High, OneToOne, Peaks);
        Save(folder, "FairHills", Wide, High, OneToOne, Hills);
        Save(folder, "FairTrees", Wide, High, OneToOne, Trees);
        // Only the left half: the other one is its mirror image.
        Save(folder, "FairArch", 500, 580, OneToOne, c => Arch(c, Plain(SKColors.White)));
        Save(folder, "FairArchFrame", 520, 600, OneToOne, ArchFrame);
        for (var i = 0; i < 3; i++)
            Ring(i).Save(Path.Combine(folder, $"FairRing{i}.glb"));
        Podium().Save(Path.Combine(folder, "FairPodium.glb"));
        FairGrounds.Write(folder);
    }

    private static void Wheel(SKCanvas c)
    {
        SKColor[] tones = [new(0xFF2F4A7C), new(0xFFF0E2C0), new(0xFFB9423C), new(0xFFF0E2C0), new(0xFF3F7A55), new(0xFFF0E2C0), new(0xFF7A4A86), new(0xFFF0E2C0)];
        // It turns, so no light may fall on it from one side.
        void Round(float radius, SKColor inside, SKColor outside, float from)
        {
            using var paint = new SKPaint
            {
                IsAntialias = true,
                Shader = SKShader.CreateRadialGradient(new SKPoint(512, 512), radius, [inside, outside], [from, 1], SKShaderTileMode.Clamp),
            };
            c.DrawCircle(512, 512, radius, paint);
        }
        Round(506, new SKColor(0xFFF2CB74), goldDeep, 0.92f);
        Round(450, new SKColor(0xFF5C3A1C), new SKColor(0xFF8A5A22), 0.97f);
        var face = new SKRect(512 - 438, 512 - 438, 512 + 438, 512 + 438);
        for (var i = 0; i < 8; i++)
        {
            using var slice = new SKPaint
            {
                IsAntialias = true,
                Shader = SKShader.CreateRadialGradient(new SKPoint(512, 512), 438, [Darker(tones[i], 0.78f), tones[i], Darker(tones[i], 0.92f)], [0.2f, 0.75f, 1], SKShaderTileMode.Clamp),
            };
            // The first slice lies at the top, under the pointer.
            c.DrawArc(face, i * 45 - 112.5f, 45, true, slice);
        }
        using (var spoke = Line(gold, 9))
        {
            for (var i = 0; i < 8; i++)
            {
                var (s, k) = MathF.SinCos((i * 45 - 112.5f) * MathF.PI / 180);
                c.DrawLine(512, 512, 512 + k * 440, 512 + s * 440, spoke);
            }
        }
        for (var i = 0; i < 24; i++)
        {
            var (s, k) = MathF.SinCos(i * MathF.Tau / 24);
            using var lamp = Plain(i % 2 == 0 ? new SKColor(0xFFFFF6D8) : new SKColor(0xFFD8604C));
            using var edge = Plain(new SKColor(0xFF8A5A22));
            c.DrawCircle(512 + k * 477, 512 + s * 477, 15, edge);
            c.DrawCircle(512 + k * 477, 512 + s * 477, 11, lamp);
        }
        Round(108, new SKColor(0xFFB98534), new SKColor(0xFF8A5A22), 0.9f);
        Round(100, new SKColor(0xFFFFDF8A), new SKColor(0xFFE0AE52), 0.3f);
        Star(c, 512, 512, 58, new SKColor(0xFF8A5A22));
    }

    private static void Pointer(SKCanvas c)
    {
        Shape(c, new SKColor(0xFF7A2622), 8, 18, 112, 18, 60, 148);
        Shape(c, new SKColor(0xFFD8504A), 14, 14, 106, 14, 60, 134);
        Shape(c, new SKColor(0xFFB23A36), 60, 14, 106, 14, 60, 134);
        Disc(c, 60, 32, 24, goldLight, goldDeep);
    }

    private static void Star(SKCanvas c, float x, float y, float radius, SKColor color)
    {
        var points = new float[20];
        for (var i = 0; i < 10; i++)
        {
            var (s, k) = MathF.SinCos(i * MathF.PI / 5);
            var r = i % 2 == 0 ? radius : radius * 0.46f;
            (points[2 * i], points[2 * i + 1]) = (x + s * r, y - k * r);
        }
        Shape(c, color, points);
    }

    private static void Lock(SKCanvas c, bool isOpen)
    {
        c.Save();
        if (isOpen)
            c.RotateDegrees(-38, 28, 42);
        using (var bow = Line(new SKColor(0xFFC9D3E6), 10))
            c.DrawArc(new SKRect(28, 14, 68, 62), 180, 180, false, bow);
        c.Restore();
        using (var body = Fill(new SKColor(0xFFF2CB74), goldDeep, 88, 42))
            c.DrawRoundRect(16, 42, 64, 46, 10, 10, body);
        using var hole = Plain(new SKColor(0xFF5C3A1C));
        c.DrawCircle(48, 60, 8, hole);
        Shape(c, new SKColor(0xFF5C3A1C), 48, 58, 55, 78, 41, 78);
    }

    private static void Lantern(SKCanvas c)
    {
        using var wire = Line(new SKColor(0xFF8A5A22), 5);
        c.DrawArc(new SKRect(28, 4, 68, 50), 180, 180, false, wire);
        using (var paper = Fill(new SKColor(0xFFFFF2D0), new SKColor(0xFFF2C070), 112, 24))
            c.DrawOval(48, 68, 38, 44, paper);
        using var rib = Line(new SKColor(0x66B98534), 3);
        c.DrawOval(48, 68, 19, 44, rib);
        c.DrawLine(48, 24, 48, 112, rib);
        using var rim = Plain(new SKColor(0xFF8A5A22));
        c.DrawRoundRect(30, 20, 36, 9, 4, 4, rim);
        c.DrawRoundRect(30, 107, 36, 9, 4, 4, rim);
    }

    private static void Kite(SKCanvas c)
    {
        Shape(c, new SKColor(0xFFD8504A), 80, 2, 156, 80, 80, 216, 4, 80);
        Shape(c, new SKColor(0xFFB23A36), 80, 80, 156, 80, 80, 216);
        Shape(c, new SKColor(0xFFF2CB74), 80, 80, 80, 2, 156, 80);
        using var stick = Line(new SKColor(0xFF7A4A30), 4);
        c.DrawLine(80, 6, 80, 210, stick);
        c.DrawLine(8, 80, 152, 80, stick);
    }

    private static void Glow(SKCanvas c, float radius, SKColor core, SKColor halo)
    {
        using var light = new SKPaint
        {
            Shader = SKShader.CreateRadialGradient(new SKPoint(radius, radius), radius - 1, [core, halo, halo.WithAlpha(0)], [0, 0.4f, 1], SKShaderTileMode.Clamp),
        };
        c.DrawRect(0, 0, radius * 2, radius * 2, light);
    }

    private static void Hero(SKCanvas c)
    {
        Shape(c, new SKColor(0xFFB9423C), 48, 92, 16, 66, 14, 18, 48, 8, 82, 18, 80, 66);
        Shape(c, new SKColor(0xFF96322E), 48, 92, 48, 8, 82, 18, 80, 66);
        Star(c, 48, 48, 25, gold);
    }

    private static void Ribbon(SKCanvas c)
    {
        using var face = Fill(new SKColor(0xFFC2534B), new SKColor(0xFF8A2F35), 64);
        c.DrawRect(0, 0, 64, 64, face);
        using var line = Plain(gold);
        c.DrawRect(0, 4, 64, 3, line);
        c.DrawRect(0, 57, 64, 3, line);
    }

    /// <summary>The left half of an ornament.</summary>
    private static void Flourish(SKCanvas c)
    {
        using var stem = Line(gold, 4);
        using (var path = new SKPathBuilder())
        {
            path.MoveTo(4, 32);
            path.CubicTo(70, 32, 90, 8, 130, 12);
            path.CubicTo(166, 16, 160, 52, 132, 46);
            path.CubicTo(112, 40, 122, 22, 140, 28);
            using var curl = path.Detach();
            c.DrawPath(curl, stem);
        }
        c.DrawLine(150, 32, 230, 32, stem);
        foreach (var x in new[] { 178f, 206f })
            Shape(c, gold, x - 8, 32, x, 24, x + 8, 32, x, 40);
        Shape(c, goldLight, 236, 32, 260, 10, 260, 54);
    }

    private static void Sky(SKCanvas c)
    {
        using (var air = new SKPaint
        {
            Shader = SKShader.CreateLinearGradient(new SKPoint(0, 0), new SKPoint(0, High),
                [new SKColor(0xFF131A3A), new SKColor(0xFF3A3F7C), new SKColor(0xFFB0708E), new SKColor(0xFFF2B47E)], [0, 0.35f, 0.68f, 1], SKShaderTileMode.Clamp),
        })
            c.DrawRect(0, 0, 1040, High, air);
        var random = new Random(5);
        for (var i = 0; i < 90; i++)
        {
            using var star = Plain(SKColors.White.WithAlpha((byte)random.Next(60, 210)));
            c.DrawCircle(random.Next(1040), random.Next(230), random.NextSingle() * 1.4f + 0.5f, star);
        }
        using (var glow = new SKPaint
        {
            Shader = SKShader.CreateRadialGradient(new SKPoint(690, 150), 170, [new SKColor(0x66FFF2D0), new SKColor(0x00FFF2D0)], [0, 1], SKShaderTileMode.Clamp),
        })
            c.DrawCircle(690, 150, 170, glow);
        using var moon = Plain(new SKColor(0xFFFFF2D0));
        c.DrawCircle(690, 150, 52, moon);
    }

    private static void Peaks(SKCanvas c)
    {
        var random = new Random(3);
        for (var x = -40; x < Wide; x += random.Next(120, 200))
        {
            var (top, half) = (random.Next(200, 330), random.Next(130, 210));
            Shape(c, new SKColor(0xFF7C6A9C), x - half, High, x, top, x + half, High);
            Shape(c, new SKColor(0xFF5E5387), x, top, x + half, High, x + half * 0.15f, High, x + half * 0.1f, top + 150);
            Shape(c, new SKColor(0xFFF0D6CC), x - half * 0.2f, top + (High - top) * 0.2f, x, top, x + half * 0.2f, top + (High - top) * 0.2f, x + half * 0.05f, top + 46, x - 6, top + 66);
        }
    }

    private static void Hills(SKCanvas c)
    {
        void Slope(SKColor color, float height, float swing, float length, float shift)
        {
            using var path = new SKPathBuilder();
            path.MoveTo(0, High);
            for (var x = 0; x <= Wide; x += 10)
                path.LineTo(x, height + MathF.Sin(x / length + shift) * swing + MathF.Sin(x / length * 2.7f) * swing * 0.3f);
            path.LineTo(Wide, High);
            path.Close();
            using var outline = path.Detach();
            using var paint = Fill(color, Darker(color, 0.72f), High, height - swing);
            c.DrawPath(outline, paint);
        }
        Slope(new SKColor(0xFF4C5F86), 420, 26, 150, 1);
        // A village in the dusk.
        var random = new Random(8);
        for (var i = 0; i < 15; i++)
        {
            float x = random.Next(60, Wide - 60), y = 452 + random.Next(20);
            Shape(c, new SKColor(0xFFCDBFA6), x - 16, y + 26, x - 16, y, x + 16, y, x + 16, y + 26);
            Shape(c, new SKColor(0xFF9A4A44), x - 21, y, x, y - 18, x + 21, y);
            Shape(c, new SKColor(0xFFFFD98A), x - 4, y + 16, x - 4, y + 7, x + 4, y + 7, x + 4, y + 16);
        }
        Slope(new SKColor(0xFF3A5A5A), 490, 18, 110, 2.4f);
    }

    private static void Trees(SKCanvas c)
    {
        using (var ground = Fill(new SKColor(0xFF23413F), new SKColor(0xFF142828), High, 548))
            c.DrawRect(0, 552, Wide, 48, ground);
        var random = new Random(12);
        for (var x = 20; x < Wide; x += random.Next(60, 150))
        {
            var high = random.Next(110, 210);
            for (var tier = 0; tier < 3; tier++)
            {
                var (y, half) = (High - 34 - high * tier * 0.28f, high * (0.3f - tier * 0.075f));
                Shape(c, new SKColor(0xFF1F3D3C), x - half, y, x, y - high * 0.42f, x + half, y);
                Shape(c, new SKColor(0xFF173030), x, y, x, y - high * 0.42f, x + half, y);
            }
        }
        // Lanterns on a rope between the trees.
        using var rope = Line(new SKColor(0xFF0E1C1E), 3);
        for (var x = 0; x < Wide; x += 200)
        {
            using (var path = new SKPathBuilder())
            {
                path.MoveTo(x, 400);
                path.QuadTo(x + 100, 470, x + 200, 400);
                using var line = path.Detach();
                c.DrawPath(line, rope);
            }
            foreach (var t in new[] { 0.2f, 0.5f, 0.8f })
            {
                var (at, y) = (x + 200 * t, 400 + 140 * t * (1 - t));
                using var glow = new SKPaint
                {
                    Shader = SKShader.CreateRadialGradient(new SKPoint(at, y + 13), 46, [new SKColor(0x90FFC870), new SKColor(0x00FFC870)], [0, 1], SKShaderTileMode.Clamp),
                };
                c.DrawCircle(at, y + 13, 46, glow);
                using var lantern = Plain(new SKColor(0xFFFFDFA0));
                c.DrawOval(at, y + 13, 9, 12, lantern);
            }
        }
    }

    private static void Arch(SKCanvas c, SKPaint paint, float inset = 0)
    {
        using var path = new SKPathBuilder();
        path.MoveTo(500 + 2 * inset, 580 - inset);
        path.LineTo(inset, 580 - inset);
        path.LineTo(inset, 230);
        path.CubicTo(inset + 10, 90, 300, 30 + inset, 500 + 2 * inset, inset);
        using var outline = path.Detach();
        c.DrawPath(outline, paint);
        paint.Dispose();
    }

    private static void ArchFrame(SKCanvas c)
    {
        c.Translate(20, 14);
        Arch(c, Line(new SKColor(0xFF5C3A1C), 24));
        Arch(c, Line(goldDeep, 17));
        Arch(c, Line(gold, 9));
    }

    /// <summary>A flat ring round the origin that faces along z, with a beam of gold from its middle upwards.</summary>
    private static Solid Ring(int index)
    {
        const int Steps = 72;
        const float Depth = 0.16f;
        var (inner, outer) = (0.42f + index * 0.62f, 1 + index * 0.62f);
        var solid = new Solid();
        Vector3[] tones = [Rgb(0x2F4A7C), Rgb(0x3F62A0), Rgb(0x5877AE)];
        for (var i = 0; i < Steps; i++)
        {
            Vector3 At(int step, float radius, float z)
            {
                var (s, k) = MathF.SinCos(step * MathF.Tau / Steps);
                return new Vector3(-s * radius, k * radius, -z);
            }
            var isBeam = i is < 3 or >= Steps - 3;
            var color = isBeam ? Rgb(0xF2CB74) : tones[index] * (i / 6 % 2 == 0 ? 1 : 0.88f);
            var (near, far) = (isBeam ? -Depth * 1.5f : -Depth, Depth);
            solid.Quad(At(i, inner, near), At(i, outer, near), At(i + 1, outer, near), At(i + 1, inner, near), color);
            solid.Quad(At(i, outer, near), At(i, outer, far), At(i + 1, outer, far), At(i + 1, outer, near), color * 0.75f);
            solid.Quad(At(i + 1, inner, near), At(i + 1, inner, far), At(i, inner, far), At(i, inner, near), color * 0.6f);
        }
        return solid;
    }

    private static Solid Podium()
    {
        var solid = new Solid();
        solid.Column(new Vector3(0, -0.3f, 0), 0.2f, 1.05f, 1.02f, 32, Rgb(0x5C4A78));
        solid.Column(new Vector3(0, -0.1f, 0), 0.1f, 0.9f, 0.88f, 32, Rgb(0xE8B95A));
        solid.Column(new Vector3(0, -0.04f, 0), 0.05f, 0.78f, 0.78f, 32, Rgb(0x8A6CB0));
        return solid;
    }
}
