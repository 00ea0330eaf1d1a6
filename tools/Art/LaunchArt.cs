using System;
using System.Collections.Generic;
using System.IO;
using SkiaSharp;

namespace Brimhold.Art;

/// <summary>
/// The picture of the launch screen: the hold on its cliff at nightfall. What matters lies in its middle, which a tall phone shows; the
/// widest window shows all of it.
/// </summary>
internal static class LaunchArt
{
    private const int Side = 2048;
    /// <summary>How far it goes on at both sides of a square.</summary>
    private const int Beside = 1536;
    /// <summary>What is stored of its height: the first picture waits for every pixel.</summary>
    private const int Pixels = 1280;
    private const float Horizon = 1190;

    private static readonly SKColor window = new(0xFFFFD27A);
    private static readonly SKRect whole = new(-Beside, 0, Side + Beside, Side);

    public static void Write(string folder)
    {
        using var picture = Surface(whole, SKAlphaType.Opaque);
        Draw(picture.Canvas, picture.Canvas, picture.Canvas);
        Save(picture, Path.Combine(folder, "LaunchPicture.jpg"), SKEncodedImageFormat.Jpeg);
    }

    /// <summary>The same picture in three layers, which the first screen moves against each other. Its template has the place of each.</summary>
    public static void WriteLayers(string folder)
    {
        using var far = Surface(whole, SKAlphaType.Opaque);
        using var hold = Surface(new SKRect(408, 528, Side - 408, 1680), SKAlphaType.Premul);
        using var near = Surface(whole with { Top = 1152 }, SKAlphaType.Premul);
        Draw(far.Canvas, hold.Canvas, near.Canvas);
        Save(far, Path.Combine(folder, "LoginFar.jpg"), SKEncodedImageFormat.Jpeg);
        Save(hold, Path.Combine(folder, "LoginHold.webp"), SKEncodedImageFormat.Webp);
        Save(near, Path.Combine(folder, "LoginNear.webp"), SKEncodedImageFormat.Webp);
    }

    private static SKSurface Surface(SKRect part, SKAlphaType alpha)
    {
        const float scale = Pixels / (float)Side;
        var surface = SKSurface.Create(new SKImageInfo((int)(part.Width * scale), (int)(part.Height * scale), SKColorType.Rgba8888, alpha));
        surface.Canvas.Scale(scale);
        surface.Canvas.Translate(-part.Left, -part.Top);
        return surface;
    }

    private static void Save(SKSurface surface, string path, SKEncodedImageFormat format)
    {
        using var image = surface.Snapshot();
        using var data = image.Encode(format, 92);
        using var file = File.Create(path);
        data.SaveTo(file);
    }

    private static void Draw(SKCanvas far, SKCanvas hold, SKCanvas near)
    {
        // What lies beside the square has chances of its own.
        Random random = new(7), beside = new(5);
        Sky(far, random, beside);
        Range(far, random, beside, Horizon + 6, 330, 260, 9, new SKColor(0xFF8C80AC), new SKColor(0xFF6D689C), new SKColor(0xFFF3D9C9), 0.30f);
        Glow(far, 700, Horizon, 900, new SKColor(0x66FFC98A));
        Range(far, random, beside, Horizon + 40, 250, 230, 11, new SKColor(0xFF66659A), new SKColor(0xFF4A4E83), new SKColor(0xFFD8C3CC), 0.22f);
        Lake(far, random, beside);
        Shore(far, random, beside);
        Cliff(hold, random);
        Castle(hold);
        Village(hold, random);
        Foreground(near, random, beside);
    }

    /// <summary>A place at the left or at the right of the square.</summary>
    private static float Aside(Random random)
    {
        var x = random.NextSingle() * 2 * Beside;
        return x < Beside ? x - Beside : x - Beside + Side;
    }

    private static void Sky(SKCanvas c, Random random, Random beside)
    {
        using (var sky = new SKPaint
        {
            Shader = SKShader.CreateLinearGradient(new SKPoint(0, 0), new SKPoint(0, Horizon + 20),
                [new SKColor(0xFF0B1128), new SKColor(0xFF16204A), new SKColor(0xFF33407A), new SKColor(0xFF75659A), new SKColor(0xFFD98F7E), new SKColor(0xFFFFC982)],
                [0, 0.28f, 0.55f, 0.76f, 0.91f, 1], SKShaderTileMode.Clamp),
        })
            c.DrawRect(whole, sky);
        for (var i = 0; i < 420 + 630; i++)
        {
            var chance = i < 420 ? random : beside;
            var height = chance.NextSingle();
            var (x, y) = (i < 420 ? chance.NextSingle() * Side : Aside(chance), height * height * 820);
            var size = 0.8f + 1.9f * MathF.Pow(chance.NextSingle(), 4);
            using var star = Plain(new SKColor(0xFF, 0xF4, 0xDC, (byte)((1 - y / 900) * (90 + chance.Next(150)))));
            c.DrawCircle(x, y, size, star);
        }
        foreach (var (x, y, size) in new[] { (742f, 330f, 9f), (1180f, 215f, 7f), (1392f, 398f, 8f), (300f, 260f, 8f), (1760f, 300f, 9f), (930f, 520f, 6f),
            (-240f, 470f, 7f), (-820f, 240f, 9f), (-1240f, 560f, 7f), (2260f, 520f, 7f), (2680f, 230f, 8f), (3290f, 430f, 9f) })
        {
            Glow(c, x, y, size * 4, new SKColor(0x66FFF0C8));
            using var light = Plain(new SKColor(0xFFFFF6DE));
            Shape(c, light, x - size, y, x, y - 1.4f, x + size, y, x, y + 1.4f);
            Shape(c, light, x, y - size, x + 1.4f, y, x, y + size, x - 1.4f, y);
        }
        Moon(c, 1290, 560, 92);
        foreach (var (x, y, width, alpha) in new[] { (640f, 790f, 520f, 60), (1480f, 720f, 620f, 46), (1080f, 935f, 700f, 74), (250f, 905f, 520f, 66), (1800f, 900f, 480f, 66), (760f, 1010f, 460f, 90) })
            Cloud(c, random, x, y, width, (byte)alpha);
        foreach (var (x, y, width, alpha) in new[] { (-300f, 740f, 560f, 50), (-900f, 860f, 640f, 60), (-1350f, 690f, 480f, 40), (2380f, 760f, 600f, 50), (2960f, 640f, 520f, 40), (3300f, 850f, 620f, 60) })
            Cloud(c, beside, x, y, width, (byte)alpha);
    }

    private static void Moon(SKCanvas c, float x, float y, float radius)
    {
        Glow(c, x, y, radius * 5.5f, new SKColor(0x3CD8DCFF));
        Glow(c, x, y, radius * 2.2f, new SKColor(0x70FFF3D6));
        using (var disc = new SKPaint
        {
            IsAntialias = true,
            Shader = SKShader.CreateLinearGradient(new SKPoint(x, y - radius), new SKPoint(x, y + radius), [new SKColor(0xFFFFF8E4), new SKColor(0xFFF6DDAE)], SKShaderTileMode.Clamp),
        })
            c.DrawCircle(x, y, radius, disc);
        using var sea = Plain(new SKColor(0x30C79E6A));
        c.DrawCircle(x - radius * 0.32f, y - radius * 0.22f, radius * 0.26f, sea);
        c.DrawCircle(x + radius * 0.28f, y + radius * 0.30f, radius * 0.18f, sea);
        c.DrawCircle(x + radius * 0.12f, y - radius * 0.45f, radius * 0.12f, sea);
    }

    private static void Cloud(SKCanvas c, Random random, float x, float y, float width, byte alpha)
    {
        for (var i = 0; i < 4; i++)
        {
            var part = width * (1 - i * 0.2f);
            var left = x - part / 2 + (random.NextSingle() - 0.5f) * width * 0.35f;
            using var paint = Plain(new SKColor(0xFF, (byte)(205 + i * 10), (byte)(178 + i * 8), (byte)(alpha * (1 - i * 0.12f))));
            Shape(c, paint, left, y - i * 11, left + part * 0.2f, y - 9 - i * 11, left + part * 0.75f, y - 11 - i * 11, left + part, y - i * 11, left + part * 0.6f, y + 4 - i * 11);
        }
    }

    /// <summary>Mountains side by side, each with a bright flank towards the moon, a dark one and some snow.</summary>
    private static void Range(SKCanvas c, Random random, Random beside, float foot, float high, float wide, int count, SKColor lit, SKColor dark, SKColor snow, float snowPart)
    {
        for (var i = -count; i < 2 * count; i++)
        {
            var chance = i >= 0 && i < count ? random : beside;
            var x = (i + 0.5f) * Side / count + (chance.NextSingle() - 0.5f) * 90;
            var height = high * (0.62f + 0.5f * chance.NextSingle());
            var half = wide * (0.8f + 0.4f * chance.NextSingle());
            var top = foot - height;
            var fold = x - half * (0.1f + 0.2f * chance.NextSingle());
            using var litPaint = Fade(lit, Mix(lit, new SKColor(0xFFF0B28E), 0.35f), top, foot);
            using var darkPaint = Fade(dark, Mix(dark, new SKColor(0xFFC98A86), 0.3f), top, foot);
            Shape(c, darkPaint, x, top, fold + half * 0.1f, top + height * 0.45f, fold, foot, x - half, foot);
            Shape(c, litPaint, x, top, x + half * 0.45f, top + height * 0.42f, x + half, foot, fold, foot, fold + half * 0.1f, top + height * 0.45f);
            using var shade = Plain(dark.WithAlpha(90));
            Shape(c, shade, x + half * 0.2f, top + height * 0.5f, x + half * 0.45f, top + height * 0.42f, x + half * 0.62f, foot, x + half * 0.3f, foot);
            using var cap = Plain(snow);
            using var capShade = Plain(Mix(snow, dark, 0.45f));
            var (s, w) = (height * snowPart, half * snowPart);
            Shape(c, capShade, x, top, x - w, top + s, x - w * 0.55f, top + s * 0.8f, x - w * 0.2f, top + s * 1.25f);
            Shape(c, cap, x, top, x - w * 0.2f, top + s * 1.25f, x + w * 0.25f, top + s * 0.85f, x + w * 0.5f, top + s * 1.2f, x + w * 0.95f, top + s * 0.95f);
        }
    }

    private static void Lake(SKCanvas c, Random random, Random beside)
    {
        using (var water = new SKPaint
        {
            Shader = SKShader.CreateLinearGradient(new SKPoint(0, Horizon + 30), new SKPoint(0, 1760),
                [new SKColor(0xFFE8A983), new SKColor(0xFF8A6F9B), new SKColor(0xFF35437C), new SKColor(0xFF16204A)], [0, 0.2f, 0.55f, 1], SKShaderTileMode.Clamp),
        })
            c.DrawRect(whole with { Top = Horizon + 30 }, water);
        for (var i = 0; i < 300 + 150; i++)
        {
            var chance = i < 300 ? random : beside;
            var depth = MathF.Pow(chance.NextSingle(), 1.6f);
            var y = Horizon + 38 + depth * 520;
            var inMoonlight = i < 300 && i % 3 != 0;
            var x = inMoonlight ? 1290 + (chance.NextSingle() - 0.5f) * (70 + depth * 260) : i < 300 ? chance.NextSingle() * Side : Aside(chance);
            var length = (14 + 60 * chance.NextSingle()) * (0.4f + depth);
            using var glint = Plain((inMoonlight ? new SKColor(0xFFFFF0C8) : new SKColor(0xFFFFC99A)).WithAlpha((byte)(inMoonlight ? 60 + chance.Next(120) : 26 + chance.Next(50))));
            Shape(c, glint, x - length, y, x, y - 1.2f - depth * 2.2f, x + length, y, x, y + 1.2f + depth * 2.2f);
        }
    }

    private static void Shore(SKCanvas c, Random random, Random beside)
    {
        using var far = Fade(new SKColor(0xFF4B4C80), new SKColor(0xFF2F3768), Horizon, Horizon + 130);
        Shape(c, far, -760, Horizon + 66, -480, Horizon + 30, -220, Horizon + 10, 0, Horizon + 4, 160, Horizon - 16, 380, Horizon + 14, 560, Horizon + 34,
            700, Horizon + 62, 420, Horizon + 92, 0, Horizon + 120, -400, Horizon + 98);
        Shape(c, far, 2760, Horizon + 74, 2500, Horizon + 34, 2240, Horizon + 2, Side, Horizon - 10, 1840, Horizon + 2, 1660, Horizon + 26, 1480, Horizon + 52,
            1700, Horizon + 82, Side, Horizon + 110, 2420, Horizon + 104);
        Shape(c, far, -Beside, Horizon + 10, -1180, Horizon + 26, -860, Horizon + 96, -1140, Horizon + 150, -Beside, Horizon + 190);
        Shape(c, far, Side + Beside, Horizon + 6, 3260, Horizon + 30, 2900, Horizon + 110, 3200, Horizon + 160, Side + Beside, Horizon + 200);
        foreach (var (x, y, size) in new[] { (-330f, 60f, 19f), (-284f, 72f, 22f), (-232f, 66f, 20f), (-1340f, 84f, 20f), (-1288f, 98f, 22f),
            (2360f, 62f, 20f), (2412f, 74f, 22f), (3330f, 92f, 21f), (3384f, 104f, 24f) })
            House(c, x, Horizon + y, size);
        for (var i = 0; i < 70 + 90; i++)
        {
            var (chance, left) = (i < 70 ? random : beside, i % 2 == 0);
            var x = i >= 70 ? (left ? -640 : 2060) + chance.NextSingle() * 600 : left ? chance.NextSingle() * 480 : 1640 + chance.NextSingle() * 408;
            Pine(c, x, Horizon + 40 + chance.NextSingle() * 50, 26 + chance.NextSingle() * 26, new SKColor(0xFF343C70), new SKColor(0xFF272E5C));
        }
    }

    /// <summary>The rock that carries the hold, with facets that catch the moon.</summary>
    private static void Cliff(SKCanvas c, Random random)
    {
        using var body = Fade(new SKColor(0xFF3A4476), new SKColor(0xFF141B3C), 1060, 1660);
        Shape(c, body, 700, 1150, 748, 1092, 860, 1066, 1010, 1056, 1180, 1070, 1262, 1104, 1300, 1176, 1338, 1290, 1400, 1420, 1500, 1530, 1560, 1640, 420, 1640, 520, 1520, 600, 1400, 650, 1270);
        (float[] Points, uint Color)[] facets =
        [
            ([1010, 1056, 1180, 1070, 1150, 1190, 1060, 1240], 0xFF56619A),
            ([1180, 1070, 1262, 1104, 1300, 1176, 1236, 1270, 1150, 1190], 0xFF6D78AE),
            ([1300, 1176, 1338, 1290, 1290, 1400, 1236, 1270], 0xFF5C67A0),
            ([1060, 1240, 1150, 1190, 1236, 1270, 1180, 1420, 1090, 1390], 0xFF434E86),
            ([1338, 1290, 1400, 1420, 1360, 1540, 1290, 1400], 0xFF4A558E),
            ([1236, 1270, 1290, 1400, 1250, 1560, 1180, 1420], 0xFF38427A),
            ([1400, 1420, 1500, 1530, 1560, 1640, 1400, 1640, 1360, 1540], 0xFF333D72),
            ([860, 1066, 1010, 1056, 1060, 1240, 930, 1270], 0xFF465188),
            ([748, 1092, 860, 1066, 930, 1270, 800, 1300], 0xFF333D70),
            ([930, 1270, 1060, 1240, 1090, 1390, 960, 1470], 0xFF333D72),
            ([800, 1300, 930, 1270, 960, 1470, 820, 1520], 0xFF283160),
            ([700, 1150, 748, 1092, 800, 1300, 690, 1360], 0xFF28315F),
            ([960, 1470, 1090, 1390, 1180, 1420, 1250, 1560, 1120, 1640, 980, 1640], 0xFF262F5C),
            ([690, 1360, 800, 1300, 820, 1520, 660, 1560], 0xFF1F2750),
        ];
        foreach (var (points, color) in facets)
        {
            using var face = Plain(new SKColor(color));
            Shape(c, face, points);
        }
        // The road up to the gate.
        using (var road = new SKPaint { IsAntialias = true, IsStroke = true, StrokeWidth = 11, StrokeJoin = SKStrokeJoin.Round, Color = new SKColor(0xFFD9A878) })
        using (var way = Outline(false, 985, 1126, 1090, 1168, 1010, 1232, 1150, 1296, 1030, 1374, 1190, 1452, 1090, 1560))
            c.DrawPath(way, road);
        for (var i = 0; i < 44; i++)
        {
            var x = 640 + random.NextSingle() * 760;
            var y = 1330 + MathF.Abs(x - 1010) * 0.18f + random.NextSingle() * 260;
            Pine(c, x, y, 34 + random.NextSingle() * 34, new SKColor(0xFF27305E), new SKColor(0xFF1A2148));
        }
    }

    private static void Castle(SKCanvas c)
    {
        // From behind to the front: towers first, then walls before them.
        Tower(c, 1000, 1072, 92, 330, 150);
        Tower(c, 905, 1080, 58, 222, 104);
        Tower(c, 1092, 1080, 62, 250, 112);
        Wall(c, 842, 1092, 1168, 108);
        Tower(c, 838, 1108, 66, 168, 96);
        Tower(c, 1172, 1106, 70, 184, 100);
        Wall(c, 770, 1124, 1240, 62);
        Tower(c, 768, 1136, 50, 112, 72);
        Tower(c, 1244, 1134, 52, 118, 74);
        using var gate = Plain(new SKColor(0xFF1A1F3E));
        c.DrawRoundRect(958, 1080, 56, 70, 28, 28, gate);
        Glow(c, 986, 1116, 90, new SKColor(0x90FFC36A));
        using var light = Plain(window);
        c.DrawRoundRect(966, 1088, 40, 60, 20, 20, light);
        using var bars = new SKPaint { IsAntialias = true, IsStroke = true, StrokeWidth = 3, Color = new SKColor(0xFF6A4A3A) };
        for (var i = 0; i < 3; i++)
            c.DrawLine(976 + i * 10, 1086, 976 + i * 10, 1148, bars);
    }

    /// <param name="roof">Height of the pointed roof on top of the stone.</param>
    private static void Tower(SKCanvas c, float x, float foot, float width, float height, float roof)
    {
        var (half, top) = (width / 2, foot - height);
        using var dark = Fade(new SKColor(0xFF6B6C97), new SKColor(0xFF474D7D), top, foot);
        using var lit = Fade(new SKColor(0xFFE8D3C0), new SKColor(0xFF9F93A9), top, foot);
        Shape(c, dark, x - half, foot, x - half, top, x, top, x, foot);
        Shape(c, lit, x, foot, x, top, x + half, top, x + half, foot);
        using var ledge = Plain(new SKColor(0xFF3C4272));
        using var ledgeLit = Plain(new SKColor(0xFFF6E4CC));
        Shape(c, ledge, x - half - 6, top + 14, x - half - 6, top, x, top, x, top + 14);
        Shape(c, ledgeLit, x, top + 14, x, top, x + half + 6, top, x + half + 6, top + 14);
        using var roofDark = Plain(new SKColor(0xFF2F5590));
        using var roofLit = Plain(new SKColor(0xFF5F95D2));
        Shape(c, roofDark, x - half - 10, top + 2, x, top - roof, x + width * 0.08f, top + 2);
        Shape(c, roofLit, x + width * 0.08f, top + 2, x, top - roof, x + half + 10, top + 2);
        using (var pole = new SKPaint { IsAntialias = true, IsStroke = true, StrokeWidth = 3, Color = new SKColor(0xFFE8B95A) })
            c.DrawLine(x, top - roof + 4, x, top - roof - 34, pole);
        using var flag = Plain(new SKColor(0xFFE8B95A));
        Shape(c, flag, x, top - roof - 34, x + 34, top - roof - 26, x, top - roof - 14);
        for (var y = top + 34; y < foot - 40; y += 52)
        {
            var side = (int)((y - top) / 52) % 2 == 0 ? 0.2f : -0.3f;
            Glow(c, x + width * side, y + 8, 26, new SKColor(0x70FFB85A));
            using var pane = Plain(window);
            c.DrawRoundRect(x + width * side - 4.5f, y, 9, 18, 4.5f, 4.5f, pane);
        }
    }

    private static void Wall(SKCanvas c, float left, float foot, float right, float height)
    {
        var top = foot - height;
        using var face = new SKPaint
        {
            IsAntialias = true,
            Shader = SKShader.CreateLinearGradient(new SKPoint(left, top), new SKPoint(right, foot), [new SKColor(0xFF50568A), new SKColor(0xFFB7A6B4)], SKShaderTileMode.Clamp),
        };
        c.DrawRect(left, top, right - left, height + 30, face);
        for (var x = left; x + 14 <= right; x += 26)
            c.DrawRect(x, top - 14, 14, 15, face);
        using var line = Plain(new SKColor(0x3818203E));
        c.DrawRect(left, top + 10, right - left, 5, line);
    }

    /// <summary>Lights of houses by the water.</summary>
    private static void Village(SKCanvas c, Random random)
    {
        foreach (var (x, y, size) in new[] { (610f, 1452f, 30f), (664f, 1476f, 36f), (560f, 1492f, 34f), (720f, 1512f, 34f), (1420f, 1508f, 32f), (1474f, 1534f, 36f), (1366f, 1548f, 30f), (500f, 1536f, 30f) })
            House(c, x, y, size);
        for (var i = 0; i < 34; i++)
        {
            var left = i % 2 == 0;
            var x = left ? 430 + random.NextSingle() * 330 : 1330 + random.NextSingle() * 240;
            Pine(c, x, 1540 + random.NextSingle() * 70, 44 + random.NextSingle() * 36, new SKColor(0xFF1E2650), new SKColor(0xFF141B3C));
        }
    }

    private static void House(SKCanvas c, float x, float y, float size)
    {
        using var wall = Plain(new SKColor(0xFF5B5A86));
        using var wallLit = Plain(new SKColor(0xFFC9AFA8));
        using var roof = Plain(new SKColor(0xFF6E3348));
        using var roofLit = Plain(new SKColor(0xFFB7584F));
        c.DrawRect(x - size / 2, y, size / 2, size * 0.6f, wall);
        c.DrawRect(x, y, size * 0.6f, size * 0.6f, wallLit);
        Shape(c, roof, x - size * 0.62f, y + 2, x - size * 0.15f, y - size * 0.6f, x + size * 0.1f, y + 2);
        Shape(c, roofLit, x + size * 0.1f, y + 2, x - size * 0.15f, y - size * 0.6f, x + size * 0.5f, y - size * 0.55f, x + size * 0.74f, y + 2);
        Glow(c, x + size * 0.3f, y + size * 0.3f, size * 1.3f, new SKColor(0x66FFB85A));
        using var pane = Plain(window);
        c.DrawRect(x + size * 0.2f, y + size * 0.16f, size * 0.2f, size * 0.26f, pane);
    }

    private static void Foreground(SKCanvas c, Random random, Random beside)
    {
        // Beside what a phone shows the bank falls to a bay, and rises again towards the sides of the widest window.
        static float Bay(float away) => away < 0.8f ? 0 : 0.5f - 0.5f * MathF.Cos((away - 0.8f) / 1.7f * MathF.Tau);
        const int step = 128;
        List<float> bank = [220, 1486, 460, 1552, 760, 1612, 1040, 1632, 1320, 1612, 1600, 1550, 1850, 1480];
        for (var x = Side - step; x <= Side + Beside; x += step)
        {
            var y = 1486 + 285 * Bay(x * 2f / Side - 1);
            bank.InsertRange(0, [Side - x, y]);
            bank.AddRange([x, y]);
        }
        // As dark as the feet of its trees, which would show as steps.
        using (var near = Fade(new SKColor(0xFF151C3E), new SKColor(0xFF0B1024), 1540, 1640))
            Shape(c, near, [.. bank, Side + Beside, Side, -Beside, Side]);
        for (var i = -83; i < 110 + 83; i++)
        {
            var chance = i is >= 0 and < 110 ? random : beside;
            // Taller towards the sides, like curtains that open on the hold.
            var t = (i + chance.NextSingle()) / 110;
            var x = t * Side;
            var away = MathF.Abs(t - 0.5f) * 2;
            var (side, bay) = (MathF.Pow(MathF.Min(away, 0.8f), 2.2f), Bay(away));
            var height = 54 + side * (330 - 200 * bay) + chance.NextSingle() * 50;
            var foot = 1668 - side * 60 + bay * 190 + chance.NextSingle() * 60;
            Pine(c, x, foot, height, new SKColor(0xFF10162F), new SKColor(0xFF0B1024));
        }
        using var bottom = new SKPaint
        {
            Shader = SKShader.CreateLinearGradient(new SKPoint(0, 1600), new SKPoint(0, 1860), [new SKColor(0x000A0E1F), new SKColor(0xFF0A0E1F)], SKShaderTileMode.Clamp),
        };
        c.DrawRect(whole with { Top = 1600 }, bottom);
    }

    private static void Pine(SKCanvas c, float x, float foot, float height, SKColor lit, SKColor dark)
    {
        // Where many stand, their feet are one dark ground.
        using var litPaint = Fade(lit, dark, foot - height * 0.5f, foot);
        using var darkPaint = Plain(dark);
        var width = height * 0.34f;
        for (var i = 0; i < 3; i++)
        {
            var (top, low, half) = (foot - height * (1 - i * 0.24f), foot - height * (0.5f - i * 0.25f), width * (0.55f + i * 0.22f));
            Shape(c, darkPaint, x, top, x - half, low, x + half * 0.1f, low);
            Shape(c, litPaint, x, top, x + half * 0.1f, low, x + half, low);
        }
    }

    private static void Glow(SKCanvas c, float x, float y, float radius, SKColor color)
    {
        using var paint = new SKPaint
        {
            Shader = SKShader.CreateRadialGradient(new SKPoint(x, y), radius, [color, color.WithAlpha((byte)(color.Alpha / 4)), color.WithAlpha(0)], [0, 0.4f, 1], SKShaderTileMode.Clamp),
        };
        c.DrawCircle(x, y, radius, paint);
    }

    private static SKPaint Plain(SKColor color) => new() { IsAntialias = true, Color = color };

    private static SKPaint Fade(SKColor top, SKColor bottom, float from, float to) => new()
    {
        IsAntialias = true,
        Shader = SKShader.CreateLinearGradient(new SKPoint(0, from), new SKPoint(0, to), [top, bottom], SKShaderTileMode.Clamp),
    };

    private static SKColor Mix(SKColor a, SKColor b, float t) =>
        new((byte)(a.Red + (b.Red - a.Red) * t), (byte)(a.Green + (b.Green - a.Green) * t), (byte)(a.Blue + (b.Blue - a.Blue) * t), a.Alpha);

    private static void Shape(SKCanvas c, SKPaint paint, params float[] points)
    {
        using var outline = Outline(true, points);
        c.DrawPath(outline, paint);
    }

    private static SKPath Outline(bool close, params float[] points)
    {
        using var path = new SKPathBuilder();
        path.MoveTo(points[0], points[1]);
        for (var i = 2; i < points.Length; i += 2)
            path.LineTo(points[i], points[i + 1]);
        if (close)
            path.Close();
        return path.Detach();
    }
}
