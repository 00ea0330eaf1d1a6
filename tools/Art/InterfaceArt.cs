using System;
using System.IO;
using SkiaSharp;

namespace Brimhold.Art;

/// <summary>Panels, buttons and signs in one style: night blue, parchment and gold. Drawn at twice the size at which they are used.</summary>
internal static class InterfaceArt
{
    private static readonly SKColor night = new(0xFF1B2436), blue = new(0xFF2B3A56), blueLight = new(0xFF3C5078),
        gold = new(0xFFE8B95A), goldDeep = new(0xFFB98534), parchment = new(0xFFF4E9CF), green = new(0xFF5FA05A), greenDeep = new(0xFF3F7A45), red = new(0xFFC8463C);

    public static void Write(string folder)
    {
        void Picture(string name, int width, int height, string? import, Action<SKCanvas> draw) => Save(folder, name, width, height, import, draw);

        LaunchArt.WriteLayers(folder);
        CityCards.Write(folder);
        Picture("Panel", 96, 96, Sliced(40), c => Plate(c, 96, 96, 28, blue, night, gold, 4, 0xF2));
        Picture("PanelDark", 96, 96, Sliced(36), c => Plate(c, 96, 96, 24, night, new SKColor(0xFF121929), new SKColor(0xFF4A5F8A), 2, 0xD8));
        Picture("PanelParchment", 96, 96, Sliced(36), c => Plate(c, 96, 96, 22, parchment, new SKColor(0xFFE2D0A8), goldDeep, 4, 0xFF));
        Picture("Button", 96, 96, Sliced(38), c => Raised(c, new SKColor(0xFFF2CB74), goldDeep));
        Picture("ButtonGreen", 96, 96, Sliced(38), c => Raised(c, new SKColor(0xFF7DBB6C), greenDeep));
        Picture("ButtonBlue", 96, 96, Sliced(38), c => Raised(c, new SKColor(0xFF5877AE), new SKColor(0xFF33496F)));
        Picture("Field", 80, 80, Sliced(30), c => Plate(c, 80, 80, 20, new SKColor(0xFF0F1522), new SKColor(0xFF182033), new SKColor(0xFF4A5F8A), 3, 0xFF));
        Picture("Knob", 48, 48, null, c => Disc(c, 24, 24, 20, new SKColor(0xFFF2CB74), goldDeep));
        Picture("Bar", 32, 32, Sliced(15), c => Plate(c, 32, 32, 14, blueLight, blue, SKColors.Transparent, 0, 0xFF));
        Picture("Shade", 64, 64, Sliced(30), c =>
        {
            using var paint = new SKPaint { Color = new SKColor(0, 0, 0, 120), IsAntialias = true, MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 8) };
            c.DrawRoundRect(14, 14, 36, 36, 10, 10, paint);
        });
        Picture("SignCoin", 96, 96, null, Coin);
        Picture("SignWood", 96, 96, null, Wood);
        Picture("SignFood", 96, 96, null, Food);
        Picture("SignSword", 96, 96, null, Sword);
        Picture("SignCastle", 96, 96, null, Castle);
        Picture("SignFlag", 96, 96, null, Flag);
        Picture("SignScroll", 96, 96, null, Scroll);
        Picture("SignPlay", 96, 96, null, c => Shape(c, parchment, 30, 18, 78, 48, 30, 78));
        Picture("SignPause", 96, 96, null, Pause);
        Picture("SignSkip", 96, 96, null, Skip);
        Picture("Portrait", 160, 160, null, Portrait);
        Picture("Crest", 128, 128, null, Crest); // the icon of the window
        Picture("DynamicDefault", 64, 64, null, Awaited);
        Picture("Glint", 64, 64, null, c => Shape(c, SKColors.White, 32, 2, 37, 27, 62, 32, 37, 37, 32, 62, 27, 37, 2, 32, 27, 27));
    }

    /// <summary>What the launch screen needs before any bundle is open.</summary>
    public static void WriteLaunch(string folder)
    {
        Save(folder, "Panel", 96, 96, Sliced(40), c => Plate(c, 96, 96, 28, blue, night, gold, 4, 0xF2));
        Save(folder, "Button", 96, 96, Sliced(38), c => Raised(c, new SKColor(0xFFF2CB74), goldDeep));
        Save(folder, "ButtonBlue", 96, 96, Sliced(38), c => Raised(c, new SKColor(0xFF5877AE), new SKColor(0xFF33496F)));
        Save(folder, "BarTrough", 80, 60, Sliced(28), c => Plate(c, 80, 60, 28, new SKColor(0xFF0B1022), new SKColor(0xFF1B2440), goldDeep, 4, 0xE6));
        Save(folder, "BarFill", 1720, 36, null, BarFill);
        Save(folder, "BarSpark", 160, 160, null, BarSpark);
        Save(folder, "SignRepair", 96, 96, null, Repair);
        Save(folder, "SignService", 96, 96, null, Service);
        Save(folder, "SignAccount", 96, 96, null, Account);
        Save(folder, "SignMove", 128, 128, null, FourArrows);
    }

    /// <summary>Says that what lies below can be dragged.</summary>
    private static void FourArrows(SKCanvas c)
    {
        using var plate = new SKPaint { IsAntialias = true, Color = new SKColor(0xE0131B33) };
        using var rim = new SKPaint { IsAntialias = true, IsStroke = true, StrokeWidth = 4, Color = new SKColor(0xFFE6B75A) };
        using var arrow = new SKPaint { IsAntialias = true, Color = new SKColor(0xFFFFE2A0) };
        c.DrawCircle(64, 64, 60, plate);
        c.DrawCircle(64, 64, 60, rim);
        using var outline = new SKPathBuilder();
        outline.AddPoly([new(64, 18), new(80, 37), new(69, 37), new(69, 59), new(59, 59), new(59, 37), new(48, 37)], true);
        using var shape = outline.Detach();
        for (var i = 0; i < 4; i++)
        {
            c.DrawPath(shape, arrow);
            c.RotateDegrees(90, 64, 64);
        }
    }

    private static string Sliced(int border) =>
        $$"""{ "pixelsPerUnit": 200, "border": { "x": {{border}}, "y": {{border}}, "z": {{border}}, "w": {{border}} } }""" + "\n";

    internal static void Save(string folder, string name, int width, int height, string? import, Action<SKCanvas> draw)
    {
        using var bitmap = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Unpremul));
        using (var surface = SKSurface.Create(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul)))
        {
            surface.Canvas.Clear(SKColors.Transparent);
            draw(surface.Canvas);
            surface.ReadPixels(bitmap.Info, bitmap.GetPixels(), bitmap.RowBytes, 0, 0);
        }
        var path = Path.Combine(folder, name + ".png");
        using (var data = bitmap.Encode(SKEncodedImageFormat.Png, 100))
        using (var file = File.Create(path))
            data.SaveTo(file);
        File.WriteAllText(Path.ChangeExtension(path, ".import.json"), import ?? """{ "pixelsPerUnit": 200 }""" + "\n");
    }

    /// <summary>A faint glow in the place of a picture that is on its way; it looks the same in any shape.</summary>
    private static void Awaited(SKCanvas c)
    {
        using var glow = new SKPaint
        {
            Shader = SKShader.CreateRadialGradient(new SKPoint(32, 32), 32, [new SKColor(0x609CB4E0), new SKColor(0x009CB4E0)], [0, 1], SKShaderTileMode.Clamp),
        };
        c.DrawRect(0, 0, 64, 64, glow);
    }

    private static void BarFill(SKCanvas c)
    {
        using (var face = new SKPaint
        {
            IsAntialias = true,
            Shader = SKShader.CreateLinearGradient(new SKPoint(0, 0), new SKPoint(1720, 0), [goldDeep, gold, new SKColor(0xFFFFE6A6)], [0, 0.55f, 1], SKShaderTileMode.Clamp),
        })
            c.DrawRoundRect(0, 0, 1720, 36, 18, 18, face);
        using (var foot = Fill(SKColors.Transparent, new SKColor(0x66502A10), 36, 12))
            c.DrawRoundRect(0, 0, 1720, 36, 18, 18, foot);
        using var shine = Fill(SKColors.White.WithAlpha(130), SKColors.White.WithAlpha(20), 16, 4);
        c.DrawRoundRect(10, 5, 1700, 11, 6, 6, shine);
    }

    private static void BarSpark(SKCanvas c)
    {
        using var glow = new SKPaint
        {
            Shader = SKShader.CreateRadialGradient(new SKPoint(80, 80), 78, [new SKColor(0xFFFFFBEA), new SKColor(0x90FFE2A0), new SKColor(0x2CFFC86A), new SKColor(0x00FFC86A)], [0, 0.16f, 0.45f, 1], SKShaderTileMode.Clamp),
        };
        c.DrawCircle(80, 80, 78, glow);
    }

    private static void Repair(SKCanvas c)
    {
        c.RotateDegrees(45, 48, 48);
        using var steel = Plain(new SKColor(0xFFF4E9CF));
        using var shade = Plain(new SKColor(0xFFD5C49C));
        c.DrawRoundRect(40, 34, 16, 52, 8, 8, steel);
        c.DrawRoundRect(48, 34, 8, 52, 4, 4, shade);
        using var jaw = Line(new SKColor(0xFFF4E9CF), 13);
        c.DrawArc(new SKRect(30, 6, 66, 42), -45, 270, false, jaw);
    }

    private static void Service(SKCanvas c)
    {
        using var bubble = Plain(parchment);
        c.DrawRoundRect(14, 16, 68, 48, 18, 18, bubble);
        Shape(c, parchment, 30, 60, 52, 60, 28, 82);
        using var dot = Plain(blue);
        foreach (var x in new[] { 32f, 48f, 64f })
            c.DrawCircle(x, 40, 5, dot);
    }

    private static void Account(SKCanvas c)
    {
        using var figure = Plain(parchment);
        c.DrawCircle(48, 32, 17, figure);
        c.DrawRoundRect(18, 56, 60, 50, 26, 26, figure);
        using var clear = new SKPaint { BlendMode = SKBlendMode.Clear };
        c.DrawRect(0, 84, 96, 12, clear);
    }

    internal static SKPaint Fill(SKColor top, SKColor bottom, float height, float from = 0) => new()
    {
        IsAntialias = true,
        Shader = SKShader.CreateLinearGradient(new SKPoint(0, from), new SKPoint(0, height), [top, bottom], SKShaderTileMode.Clamp),
    };

    internal static SKPaint Plain(SKColor color) => new() { IsAntialias = true, Color = color };

    internal static SKPaint Line(SKColor color, float width) => new()
    {
        IsAntialias = true,
        Color = color,
        IsStroke = true,
        StrokeWidth = width,
        StrokeCap = SKStrokeCap.Round,
        StrokeJoin = SKStrokeJoin.Round,
    };

    internal static void Plate(SKCanvas c, float width, float height, float corner, SKColor top, SKColor bottom, SKColor edge, float line, byte alpha)
    {
        using (var fill = Fill(top.WithAlpha(alpha), bottom.WithAlpha(alpha), height))
            c.DrawRoundRect(1, 1, width - 2, height - 2, corner, corner, fill);
        if (line <= 0)
            return;
        using var stroke = Line(edge, line);
        c.DrawRoundRect(1 + line / 2, 1 + line / 2, width - 2 - line, height - 2 - line, corner - line / 2, corner - line / 2, stroke);
        using var inner = Line(SKColors.White.WithAlpha(28), 2);
        c.DrawRoundRect(line + 3, line + 3, width - 6 - 2 * line, height - 6 - 2 * line, corner - line, corner - line, inner);
    }

    internal static void Raised(SKCanvas c, SKColor top, SKColor bottom)
    {
        using (var foot = Plain(Darker(bottom, 0.55f)))
            c.DrawRoundRect(2, 6, 92, 88, 26, 26, foot);
        using (var face = Fill(top, bottom, 86))
            c.DrawRoundRect(2, 2, 92, 84, 26, 26, face);
        using var shine = Line(SKColors.White.WithAlpha(110), 3);
        c.DrawRoundRect(6, 6, 84, 76, 22, 22, shine);
    }

    internal static SKColor Darker(SKColor color, float by) =>
        new((byte)(color.Red * by), (byte)(color.Green * by), (byte)(color.Blue * by), color.Alpha);

    internal static void Disc(SKCanvas c, float x, float y, float radius, SKColor top, SKColor bottom)
    {
        using (var foot = Plain(Darker(bottom, 0.55f)))
            c.DrawCircle(x, y + radius * 0.1f, radius, foot);
        using (var face = Fill(top, bottom, y + radius, y - radius))
            c.DrawCircle(x, y, radius, face);
        using var shine = Line(SKColors.White.WithAlpha(120), radius * 0.1f);
        c.DrawCircle(x, y, radius * 0.78f, shine);
    }

    internal static void Shape(SKCanvas c, SKColor color, params float[] points)
    {
        using var path = new SKPathBuilder();
        path.MoveTo(points[0], points[1]);
        for (var i = 2; i < points.Length; i += 2)
            path.LineTo(points[i], points[i + 1]);
        path.Close();
        using var paint = Plain(color);
        using var outline = path.Detach();
        c.DrawPath(outline, paint);
    }

    private static void Coin(SKCanvas c)
    {
        Disc(c, 48, 46, 38, new SKColor(0xFFFFDF8A), goldDeep);
        Shape(c, goldDeep, 48, 22, 55, 39, 73, 40, 59, 51, 64, 68, 48, 58, 32, 68, 37, 51, 23, 40, 41, 39);
    }

    private static void Wood(SKCanvas c)
    {
        foreach (var (x, y) in new[] { (30f, 62f), (66f, 62f), (48f, 32f) })
        {
            using var bark = Plain(new SKColor(0xFF7A5234));
            using var ring = Line(new SKColor(0xFFB98A5A), 3);
            c.DrawCircle(x, y, 19, bark);
            using var heart = Plain(new SKColor(0xFFE3BE8C));
            c.DrawCircle(x, y, 15, heart);
            c.DrawCircle(x, y, 9, ring);
            c.DrawCircle(x, y, 3, ring);
        }
    }

    private static void Food(SKCanvas c)
    {
        using var stalk = Line(new SKColor(0xFFD9A441), 5);
        c.DrawLine(48, 88, 48, 22, stalk);
        using var grain = Plain(new SKColor(0xFFF2C85B));
        for (var i = 0; i < 4; i++)
        {
            foreach (var side in new[] { -1f, 1f })
            {
                c.Save();
                c.Translate(48 + side * 13, 30 + i * 14);
                c.RotateDegrees(side * 38);
                c.DrawOval(0, 0, 7, 13, grain);
                c.Restore();
            }
        }
        c.DrawOval(48, 16, 7, 12, grain);
    }

    private static void Sword(SKCanvas c)
    {
        c.RotateDegrees(40, 48, 48);
        Shape(c, new SKColor(0xFFDCE6F2), 48, 4, 56, 16, 56, 62, 40, 62, 40, 16);
        Shape(c, new SKColor(0xFFA9B8CC), 48, 4, 56, 16, 56, 62, 48, 62);
        using var guard = Line(gold, 9);
        c.DrawLine(28, 65, 68, 65, guard);
        using var grip = Line(new SKColor(0xFF7A4A30), 9);
        c.DrawLine(48, 70, 48, 82, grip);
        using var knob = Plain(gold);
        c.DrawCircle(48, 88, 6, knob);
    }

    private static void Castle(SKCanvas c)
    {
        Shape(c, parchment, 18, 86, 18, 42, 30, 42, 30, 50, 66, 50, 66, 42, 78, 42, 78, 86);
        Shape(c, new SKColor(0xFFD5C49C), 48, 86, 48, 50, 66, 50, 66, 42, 78, 42, 78, 86);
        SKColor roof = new(0xFF78AEE8);
        Shape(c, roof, 14, 42, 24, 16, 34, 42);
        Shape(c, roof, 62, 42, 72, 16, 82, 42);
        Shape(c, new SKColor(0xFF6B4630), 39, 86, 39, 68, 48, 60, 57, 68, 57, 86);
    }

    private static void Flag(SKCanvas c)
    {
        using var pole = Line(gold, 6);
        c.DrawLine(26, 88, 26, 12, pole);
        Shape(c, red, 29, 14, 82, 22, 66, 36, 82, 52, 29, 54);
        Shape(c, Darker(red, 0.8f), 29, 34, 68, 36, 82, 52, 29, 54);
    }

    private static void Scroll(SKCanvas c)
    {
        Shape(c, parchment, 22, 16, 74, 16, 74, 80, 22, 80);
        using var ink = Line(new SKColor(0xFF8A6B42), 4);
        for (var i = 0; i < 4; i++)
            c.DrawLine(32, 32 + i * 11, i == 3 ? 50 : 64, 32 + i * 11, ink);
        using var roll = Line(new SKColor(0xFFD5B980), 10);
        c.DrawLine(20, 16, 76, 16, roll);
        c.DrawLine(20, 80, 76, 80, roll);
    }

    private static void Pause(SKCanvas c)
    {
        using var bar = Plain(parchment);
        c.DrawRoundRect(26, 20, 16, 56, 5, 5, bar);
        c.DrawRoundRect(54, 20, 16, 56, 5, 5, bar);
    }

    private static void Skip(SKCanvas c)
    {
        Shape(c, parchment, 14, 22, 44, 48, 14, 74);
        Shape(c, parchment, 42, 22, 72, 48, 42, 74);
        using var end = Plain(parchment);
        c.DrawRoundRect(73, 22, 10, 52, 4, 4, end);
    }

    private static void Portrait(SKCanvas c)
    {
        using (var clip = new SKPathBuilder())
        {
            clip.AddCircle(80, 80, 72);
            using var round = clip.Detach();
            c.Save();
            c.ClipPath(round, SKClipOperation.Intersect, true);
        }
        using (var sky = Fill(new SKColor(0xFF7FB2D9), new SKColor(0xFFE9D9B0), 160))
            c.DrawRect(0, 0, 160, 160, sky);
        Shape(c, new SKColor(0xFF8A2F35), 18, 170, 46, 112, 114, 112, 142, 170);
        Shape(c, new SKColor(0xFFD9A98A), 62, 96, 98, 96, 96, 122, 80, 130, 64, 122);
        using (var face = Plain(new SKColor(0xFFEFC3A2)))
            c.DrawOval(80, 76, 27, 33, face);
        Shape(c, new SKColor(0xFF5A3826), 50, 80, 50, 52, 62, 36, 80, 32, 100, 36, 110, 54, 110, 80, 102, 62, 82, 56, 62, 60);
        Shape(c, gold, 54, 46, 54, 26, 66, 36, 80, 20, 94, 36, 106, 26, 106, 46);
        using (var eye = Plain(new SKColor(0xFF33261F)))
        {
            c.DrawCircle(70, 78, 3, eye);
            c.DrawCircle(91, 78, 3, eye);
        }
        using (var mouth = Line(new SKColor(0xFFA8604C), 3))
            c.DrawLine(74, 94, 87, 94, mouth);
        c.Restore();
        using var ring = Line(gold, 8);
        c.DrawCircle(80, 80, 72, ring);
        using var edge = Line(goldDeep, 2);
        c.DrawCircle(80, 80, 76.5f, edge);
    }

    private static void Crest(SKCanvas c)
    {
        c.Scale(128 / 96f);
        Shape(c, goldDeep, 48, 94, 12, 66, 10, 14, 48, 4, 86, 14, 84, 66);
        Shape(c, gold, 48, 90, 15, 64, 13, 16.5f, 48, 7, 83, 16.5f, 81, 64);
        Shape(c, blue, 48, 85, 19, 62, 17, 20, 48, 11.5f, 79, 20, 77, 62);
        Shape(c, blueLight, 48, 85, 19, 62, 17, 20, 48, 11.5f);
        c.Translate(48, 47);
        c.Scale(0.52f);
        c.Translate(-48, -50);
        Castle(c);
    }
}
