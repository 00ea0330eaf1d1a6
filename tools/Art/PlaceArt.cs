using System;
using SkiaSharp;
using static Brimhold.Art.InterfaceArt;

namespace Brimhold.Art;

/// <summary>The signs of the places that one can visit, and of what can be done there. All are drawn on a square of 96 and saved twice as large.</summary>
internal static class PlaceArt
{
    private static readonly SKColor night = new(0xFF1B2436), blue = new(0xFF33466A), gold = new(0xFFE8B95A), goldLight = new(0xFFFFE6A6), goldDeep = new(0xFFB98534),
        parchment = new(0xFFF4E9CF), parchmentDeep = new(0xFFD5C49C), red = new(0xFFC8463C), redDeep = new(0xFF9C332E), wood = new(0xFF8A5A38), woodDeep = new(0xFF6B4630);

    public static void Write(string folder)
    {
        void Sign(string name, Action<SKCanvas> draw) => Save(folder, name, 192, 192, """{ "pixelsPerUnit": 400, "mips": true }""" + "\n", c =>
        {
            c.Scale(2);
            draw(c);
        });

        Save(folder, "Chosen", 96, 96, """{ "pixelsPerUnit": 200, "border": { "x": 38, "y": 38, "z": 38, "w": 38 } }""" + "\n", Chosen);
        Save(folder, "PanelGlass", 96, 96, """{ "pixelsPerUnit": 200, "border": { "x": 40, "y": 40, "z": 40, "w": 40 } }""" + "\n", Glass);
        Save(folder, "PanelShape", 96, 96, """{ "pixelsPerUnit": 200, "border": { "x": 40, "y": 40, "z": 40, "w": 40 } }""" + "\n", c =>
        {
            using var shape = Plain(SKColors.White);
            c.DrawRoundRect(2, 2, 92, 92, 27, 27, shape);
        });
        Sign("Medal", Medal);
        Sign("SignFire", Fire);
        Sign("SignTorch", Torch);
        Sign("SignTune", Tune);
        Sign("SignStage", Stage);
        Sign("SignCompass", Compass);
        Sign("SignStall", Stall);
        Sign("SignBook", Book);
        Sign("SignHours", Hours);
        Sign("SignGate", Gate);
        Sign("SignHelmet", Helmet);
        Sign("SignDummy", Dummy);
        Sign("SignBack", c => Arrow(c, parchment));
        Sign("SignSun", c => Sun(c, 48, 48, 1));
        Sign("SignDusk", Dusk);
        Sign("SignMoon", Moon);
        Sign("SignGlow", Glow);
        Sign("SignEdges", Edges);
        Sign("SignFocus", Focus);
        Sign("SignFrost", Frost);
    }

    /// <summary>Lies over a button that is on.</summary>
    private static void Chosen(SKCanvas c)
    {
        using (var light = Fill(new SKColor(0x78A8C8FF), new SKColor(0x306E96DC), 86))
            c.DrawRoundRect(2, 2, 92, 84, 26, 26, light);
        using var ring = Line(goldLight, 6);
        c.DrawRoundRect(5, 5, 86, 78, 23, 23, ring);
    }

    /// <summary>A panel through which one sees what lies behind.</summary>
    private static void Glass(SKCanvas c)
    {
        using (var face = Fill(new SKColor(0x8C2B3A56), new SKColor(0xA81B2436), 94))
            c.DrawRoundRect(1, 1, 94, 94, 28, 28, face);
        using var edge = Line(gold, 4);
        c.DrawRoundRect(3, 3, 90, 90, 26, 26, edge);
    }

    /// <summary>What the signs in the list of places lie on.</summary>
    private static void Medal(SKCanvas c)
    {
        using (var foot = Plain(new SKColor(0x50402810)))
            c.DrawCircle(48, 50, 45, foot);
        using (var face = Fill(blue, night, 90, 6))
            c.DrawCircle(48, 48, 44, face);
        using var ring = Line(gold, 4);
        c.DrawCircle(48, 48, 43, ring);
        using var edge = Line(goldDeep, 1.5f);
        c.DrawCircle(48, 48, 45, edge);
        using var shine = Line(SKColors.White.WithAlpha(36), 1.5f);
        c.DrawCircle(48, 48, 39, shine);
    }

    /// <summary>Fills a shape whose corners are rounded by curves: a start, then a control point and an end for each curve.</summary>
    private static void Curved(SKCanvas c, SKColor color, params ReadOnlySpan<float> points)
    {
        using var path = new SKPathBuilder();
        path.MoveTo(points[0], points[1]);
        for (var i = 2; i < points.Length; i += 4)
            path.QuadTo(points[i], points[i + 1], points[i + 2], points[i + 3]);
        path.Close();
        using var paint = Plain(color);
        using var outline = path.Detach();
        c.DrawPath(outline, paint);
    }

    private static void Fire(SKCanvas c)
    {
        using (var log = Line(wood, 11))
            c.DrawLine(22, 84, 74, 72, log);
        using (var log = Line(woodDeep, 11))
            c.DrawLine(22, 72, 74, 84, log);
        Curved(c, new SKColor(0xFFE2562A), 48, 76, 18, 76, 22, 52, 24, 40, 34, 30, 36, 40, 42, 42, 38, 24, 54, 8, 52, 26, 64, 36, 76, 48, 72, 60, 68, 76, 48, 76);
        Curved(c, new SKColor(0xFFFF9A32), 48, 76, 26, 74, 31, 54, 36, 56, 41, 52, 42, 38, 52, 28, 52, 42, 61, 50, 68, 60, 62, 70, 57, 76, 48, 76);
        Curved(c, new SKColor(0xFFFFE27A), 48, 76, 36, 74, 39, 62, 44, 58, 49, 46, 52, 56, 56, 62, 60, 72, 48, 76);
    }

    private static void Torch(SKCanvas c)
    {
        Shape(c, woodDeep, 40, 44, 56, 44, 51, 84, 45, 84);
        Shape(c, wood, 40, 44, 48, 44, 48, 84, 45, 84);
        Shape(c, gold, 35, 40, 61, 40, 58, 50, 38, 50);
        Curved(c, new SKColor(0xFFE2562A), 48, 40, 28, 40, 31, 28, 32, 20, 40, 16, 41, 22, 45, 22, 43, 12, 52, 4, 51, 14, 59, 20, 67, 28, 64, 35, 61, 40, 48, 40);
        Curved(c, new SKColor(0xFFFF9A32), 48, 40, 34, 39, 37, 29, 40, 30, 43, 28, 44, 20, 50, 14, 50, 22, 55, 26, 60, 32, 57, 37, 54, 40, 48, 40);
        Curved(c, new SKColor(0xFFFFE27A), 48, 40, 41, 39, 43, 33, 46, 30, 49, 25, 51, 30, 53, 33, 55, 38, 48, 40);
    }

    private static void Tune(SKCanvas c)
    {
        using var stem = Line(goldLight, 5);
        c.DrawLine(39, 66, 39, 24, stem);
        c.DrawLine(71, 58, 71, 16, stem);
        Shape(c, gold, 36.5f, 22, 73.5f, 12, 73.5f, 26, 36.5f, 36);
        foreach (var (x, y) in new[] { (30f, 68f), (62f, 60f) })
        {
            using var head = Plain(goldLight);
            c.Save();
            c.RotateDegrees(-22, x, y);
            c.DrawOval(x, y, 12, 9, head);
            c.Restore();
        }
    }

    private static void Stage(SKCanvas c)
    {
        using (var light = Fill(new SKColor(0xFFFFF6DC), new SKColor(0xFFBFD0EE), 72, 22))
            c.DrawRect(20, 22, 56, 50, light);
        Shape(c, new SKColor(0xFF4A6AA0), 20, 72, 34, 50, 44, 62, 58, 42, 76, 72);
        using (var sun = Plain(gold))
            c.DrawCircle(38, 38, 6, sun);
        foreach (var side in new[] { -1f, 1f })
        {
            c.Save();
            c.Scale(side, 1, 48, 0);
            Curved(c, red, 14, 18, 30, 18, 42, 20, 40, 44, 24, 54, 28, 66, 26, 76, 20, 78, 14, 76);
            Curved(c, redDeep, 14, 18, 20, 18, 24, 20, 24, 44, 18, 54, 20, 66, 19, 77, 16, 78, 14, 76);
            c.Restore();
        }
        using var rod = Line(gold, 6);
        c.DrawLine(12, 18, 84, 18, rod);
        using var floor = Line(wood, 7);
        c.DrawLine(16, 80, 80, 80, floor);
    }

    private static void Compass(SKCanvas c)
    {
        using (var ring = Line(gold, 5))
            c.DrawCircle(48, 48, 34, ring);
        using (var mark = Line(goldLight, 4))
        {
            for (var i = 0; i < 4; i++)
            {
                c.DrawLine(48, 18, 48, 23, mark);
                c.RotateDegrees(90, 48, 48);
            }
        }
        c.RotateDegrees(38, 48, 48);
        Shape(c, red, 48, 20, 57, 48, 48, 48);
        Shape(c, redDeep, 48, 20, 39, 48, 48, 48);
        Shape(c, parchment, 48, 76, 39, 48, 48, 48);
        Shape(c, parchmentDeep, 48, 76, 57, 48, 48, 48);
        using var pin = Plain(gold);
        c.DrawCircle(48, 48, 4.5f, pin);
    }

    private static void Stall(SKCanvas c)
    {
        using (var post = Line(wood, 5))
        {
            c.DrawLine(22, 40, 22, 80, post);
            c.DrawLine(74, 40, 74, 80, post);
        }
        foreach (var (x, color) in new[] { (32f, red), (44f, gold), (56f, new SKColor(0xFF7DB34C)), (66f, red) })
        {
            using var fruit = Plain(color);
            c.DrawCircle(x, 60, 6.5f, fruit);
        }
        using (var counter = Plain(wood))
            c.DrawRoundRect(16, 62, 64, 9, 3, 3, counter);
        using (var shade = Plain(woodDeep))
            c.DrawRect(20, 71, 56, 9, shade);
        for (var i = 0; i < 6; i++)
        {
            var color = i % 2 == 0 ? red : parchment;
            float top = 24 + i * 8, foot = 12 + i * 12;
            Shape(c, color, top, 18, top + 8, 18, foot + 12, 42, foot, 42);
            using var scallop = Plain(color);
            c.DrawArc(new SKRect(foot, 35, foot + 12, 49), 0, 180, true, scallop);
        }
    }

    private static void Book(SKCanvas c)
    {
        Shape(c, red, 10, 26, 46, 30, 50, 30, 86, 26, 86, 78, 50, 82, 46, 82, 10, 78);
        Curved(c, parchment, 48, 28, 34, 16, 14, 20, 14, 48, 14, 73, 34, 68, 48, 78);
        Curved(c, parchmentDeep, 48, 28, 62, 16, 82, 20, 82, 48, 82, 73, 62, 68, 48, 78);
        using var ink = Line(new SKColor(0xFF8A6B42), 3);
        for (var i = 0; i < 4; i++)
        {
            c.DrawLine(22, 32 + i * 9, 40, 35 + i * 9, ink);
            c.DrawLine(56, 35 + i * 9, i == 3 ? 65 : 74, i == 3 ? 60.5f : 32 + i * 9, ink);
        }
        Shape(c, gold, 60, 22, 68, 21, 68, 8, 64, 12, 60, 9);
    }

    /// <param name="first">Of eight rays, clockwise from the right.</param>
    private static void Sun(SKCanvas c, float x, float y, float size, int first = 0, int last = 7)
    {
        using (var ray = Line(gold, 5 * size))
        {
            for (var i = first; i <= last; i++)
            {
                var (s, k) = MathF.SinCos(i * MathF.PI / 4);
                c.DrawLine(x + k * 28 * size, y + s * 28 * size, x + k * 36 * size, y + s * 36 * size, ray);
            }
        }
        using var disc = Fill(goldLight, gold, y + 20 * size, y - 20 * size);
        c.DrawCircle(x, y, 20 * size, disc);
    }

    private static void Dusk(SKCanvas c)
    {
        c.Save();
        c.ClipRect(new SKRect(0, 0, 96, 60));
        using (var ray = Line(new SKColor(0xFFF0934A), 5))
        {
            for (var i = 1; i < 6; i++)
            {
                var (s, k) = MathF.SinCos(i * MathF.PI / 6 + MathF.PI);
                c.DrawLine(48 + k * 31, 60 + s * 31, 48 + k * 40, 60 + s * 40, ray);
            }
        }
        using (var disc = Fill(new SKColor(0xFFFFC66A), new SKColor(0xFFE8623A), 62, 36))
            c.DrawCircle(48, 60, 23, disc);
        c.Restore();
        using var line = Line(parchment, 5);
        c.DrawLine(12, 63, 84, 63, line);
        c.DrawLine(26, 74, 70, 74, line);
    }

    private static void Moon(SKCanvas c)
    {
        using (var disc = Fill(new SKColor(0xFFFFF8E0), new SKColor(0xFFE6D39C), 80, 18))
            c.DrawCircle(46, 50, 32, disc);
        using (var shadow = new SKPaint { IsAntialias = true, BlendMode = SKBlendMode.Clear })
            c.DrawCircle(60, 40, 27, shadow);
        Star(c, 66, 34, 9, goldLight);
        Star(c, 80, 56, 6, goldLight);
    }

    private static void Hours(SKCanvas c)
    {
        c.Save();
        c.ClipRect(new SKRect(0, 0, 47, 96));
        Sun(c, 48, 48, 1, 3, 5);
        c.Restore();
        c.Save();
        c.ClipRect(new SKRect(49, 0, 96, 96));
        using (var disc = Fill(new SKColor(0xFFDCE6F8), new SKColor(0xFF9CB0D8), 70, 26))
            c.DrawCircle(48, 48, 22, disc);
        using (var sea = Plain(new SKColor(0x60506A9C)))
        {
            c.DrawCircle(58, 42, 5, sea);
            c.DrawCircle(55, 57, 3.5f, sea);
        }
        c.Restore();
        Star(c, 78, 26, 8, parchment);
        Star(c, 84, 50, 5, parchment);
        Star(c, 74, 70, 6, parchment);
    }

    private static void Star(SKCanvas c, float x, float y, float size, SKColor color)
    {
        var waist = size * 0.26f;
        Shape(c, color, x, y - size, x + waist, y - waist, x + size, y, x + waist, y + waist, x, y + size, x - waist, y + waist, x - size, y, x - waist, y - waist);
    }

    private static void Gate(SKCanvas c)
    {
        Curved(c, parchmentDeep, 18, 84, 18, 60, 18, 44, 18, 14, 44, 14, 70, 14, 70, 44, 70, 60, 70, 84);
        Curved(c, night, 27, 84, 27, 60, 27, 46, 27, 23, 44, 23, 61, 23, 61, 46, 61, 60, 61, 84);
        Shape(c, wood, 27, 84, 27, 36, 40, 44, 40, 92);
        using (var latch = Plain(gold))
            c.DrawCircle(36, 66, 2.5f, latch);
        using var way = Line(goldLight, 7);
        c.DrawLine(50, 62, 80, 62, way);
        c.DrawLine(70, 51, 82, 62, way);
        c.DrawLine(70, 73, 82, 62, way);
    }

    private static void Helmet(SKCanvas c)
    {
        SKColor steel = new(0xFFE4EAF2), steelDeep = new(0xFFA9B5C8);
        Curved(c, redDeep, 46, 26, 40, 8, 54, 8, 76, 4, 86, 24, 92, 36, 86, 50, 78, 30, 46, 26);
        Curved(c, red, 46, 26, 36, 6, 54, 6, 74, 4, 84, 22, 70, 14, 46, 26);
        Curved(c, steel, 18, 56, 16, 22, 48, 21, 48, 40, 48, 56);
        Curved(c, steelDeep, 48, 56, 48, 40, 48, 21, 80, 22, 78, 56);
        Shape(c, steel, 18, 56, 36, 58, 40, 68, 38, 88, 22, 78);
        Shape(c, steelDeep, 78, 56, 60, 58, 56, 68, 58, 88, 74, 78);
        Shape(c, steel, 44, 56, 48, 56, 48, 76, 44, 72);
        Shape(c, steelDeep, 48, 56, 52, 56, 52, 72, 48, 76);
        using var band = Line(gold, 7);
        c.DrawLine(19, 55, 77, 55, band);
    }

    /// <summary>A man of straw with a target, on whom one learns to strike.</summary>
    private static void Dummy(SKCanvas c)
    {
        using (var post = Line(wood, 8))
        {
            c.DrawLine(48, 30, 48, 88, post);
            c.DrawLine(32, 88, 64, 88, post);
            c.DrawLine(13, 42, 83, 42, post);
        }
        using (var head = Fill(goldLight, gold, 30, 8))
            c.DrawCircle(48, 19, 12, head);
        foreach (var (radius, color) in new[] { (25f, goldDeep), (22f, parchment), (15.5f, red), (8.5f, parchment), (3.5f, redDeep) })
        {
            using var ring = Plain(color);
            c.DrawCircle(48, 54, radius, ring);
        }
    }

    private static void Arrow(SKCanvas c, SKColor color)
    {
        using var way = Line(color, 11);
        c.DrawLine(24, 48, 76, 48, way);
        c.DrawLine(22, 48, 44, 27, way);
        c.DrawLine(22, 48, 44, 69, way);
    }

    private static void Glow(SKCanvas c)
    {
        using (var light = new SKPaint
        {
            Shader = SKShader.CreateRadialGradient(new SKPoint(44, 52), 40, [new SKColor(0xC0FFE6A6), new SKColor(0x00FFE6A6)], [0, 1], SKShaderTileMode.Clamp),
        })
            c.DrawCircle(44, 52, 40, light);
        Star(c, 44, 52, 34, goldLight);
        Star(c, 74, 24, 14, parchment);
    }

    private static void Edges(SKCanvas c)
    {
        using (var picture = new SKPaint
        {
            IsAntialias = true,
            Shader = SKShader.CreateRadialGradient(new SKPoint(48, 48), 42, [parchment, parchment, new SKColor(0xFF3A3226)], [0, 0.4f, 1], SKShaderTileMode.Clamp),
        })
            c.DrawRoundRect(16, 20, 64, 56, 8, 8, picture);
        using var frame = Line(gold, 5);
        c.DrawRoundRect(16, 20, 64, 56, 8, 8, frame);
    }

    private static void Focus(SKCanvas c)
    {
        Curved(c, parchment, 8, 48, 48, 6, 88, 48, 48, 90, 8, 48);
        using (var iris = Fill(new SKColor(0xFF6E9ADB), new SKColor(0xFF34558F), 66, 30))
            c.DrawCircle(48, 48, 18, iris);
        using (var pupil = Plain(night))
            c.DrawCircle(48, 48, 8, pupil);
        using var shine = Plain(SKColors.White);
        c.DrawCircle(54, 42, 4, shine);
    }

    private static void Frost(SKCanvas c)
    {
        using var ice = Line(new SKColor(0xFFDCEBFF), 5);
        for (var i = 0; i < 6; i++)
        {
            c.DrawLine(48, 48, 48, 12, ice);
            c.DrawLine(48, 28, 38, 19, ice);
            c.DrawLine(48, 28, 58, 19, ice);
            c.RotateDegrees(60, 48, 48);
        }
    }
}
