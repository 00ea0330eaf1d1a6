using System;
using SkiaSharp;
using static Brimhold.Art.InterfaceArt;

namespace Brimhold.Art;

/// <summary>
/// What floats over units: plates, bars, signs, the digits of blows, and the lines of marches. The packing tool puts each folder into
/// one atlas.
/// </summary>
internal static class HudArt
{
    private const string Characters = "0123456789-+!%";

    private static readonly SKColor night = new(0xFF131B33), gold = new(0xFFE6B75A), goldLight = new(0xFFFFE2A0), goldDeep = new(0xFFB98534),
        parchment = new(0xFFF5EDDB), red = new(0xFFC8463C), steel = new(0xFFDCE6F2), ink = new(0xFF0B1022);

    public static void Write(string signs, string lines)
    {
        Save(signs, "HudTalk", 64, 64, Frame(22), Bubble);
        Save(signs, "HudPlate", 128, 44, null, c => Plate(c, new SKColor(0xFF8296C8)));
        Save(signs, "HudPlateOwn", 128, 44, null, c => Plate(c, gold));
        Save(signs, "HudPlateFoe", 128, 44, null, c => Plate(c, new SKColor(0xFFE86A54)));
        Save(signs, "HudBarBack", 8, 16, null, c => Stripe(c, 0, ink, new SKColor(0xFF28345A)));
        Save(signs, "HudBarGreen", 8, 16, null, c => Stripe(c, 2, new SKColor(0xFFA6E37C), new SKColor(0xFF4C9B45)));
        Save(signs, "HudBarRed", 8, 16, null, c => Stripe(c, 2, new SKColor(0xFFFF9B7C), new SKColor(0xFFC23A33)));
        Save(signs, "HudBarGold", 8, 16, null, c => Stripe(c, 2, goldLight, goldDeep));
        Sign(signs, "HudSword", Sword);
        Sign(signs, "HudShield", Shield);
        Sign(signs, "HudHeart", Heart);
        Sign(signs, "HudCrown", Crown);
        Sign(signs, "HudFlag", Flag);
        Sign(signs, "HudTower", Tower);
        Sign(signs, "HudWheat", Wheat);
        Sign(signs, "HudLeaf", Leaf);
        using var face = SKTypeface.FromFamilyName("Noto Sans", SKFontStyle.BoldItalic);
        for (var i = 0; i < Characters.Length; i++)
        {
            var text = Characters[i].ToString();
            Save(signs, $"HudNumber{i:00}", 60, 76, null, c => Digit(c, face, text));
        }
        Save(lines, "HudMarch", 384, 48, null, c => Way(c, gold, goldLight));
        Save(lines, "HudMarchFoe", 384, 48, null, c => Way(c, red, new SKColor(0xFFFFB09A)));
        // Its left end keeps its shape: that is the arrow's head.
        Save(lines, "HudArrow", 128, 64, """{ "border": { "x": 56, "y": 0, "z": 0, "w": 0 } }""" + "\n", c => Arrow(c, goldLight));
    }

    private static string Frame(int border) =>
        $$"""{ "border": { "x": {{border}}, "y": {{border}}, "z": {{border}}, "w": {{border}} } }""" + "\n";

    /// <summary>Drawn on 64 x 64, and as large as a line of text.</summary>
    private static void Sign(string folder, string name, Action<SKCanvas> draw) => Save(folder, name, 40, 40, null, c =>
    {
        c.Scale(40 / 64f);
        draw(c);
    });

    private static void Bubble(SKCanvas c)
    {
        using (var shade = new SKPaint { Color = new SKColor(0, 0, 0, 110), IsAntialias = true, MaskFilter = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 3) })
            c.DrawRoundRect(6, 8, 52, 50, 14, 14, shade);
        using (var paper = Fill(new SKColor(0xFFFFF9EA), new SKColor(0xFFEBDDBB), 58, 5))
            c.DrawRoundRect(5, 5, 54, 52, 14, 14, paper);
        using var edge = Line(goldDeep, 2);
        c.DrawRoundRect(6, 6, 52, 50, 13, 13, edge);
    }

    /// <summary>It fades out to both sides, so that it may be as long as the name on it.</summary>
    private static void Plate(SKCanvas c, SKColor edge)
    {
        SKPaint Fading(SKColor color, byte alpha) => new()
        {
            Shader = SKShader.CreateLinearGradient(new SKPoint(0, 0), new SKPoint(128, 0),
                [color.WithAlpha(0), color.WithAlpha(alpha), color.WithAlpha(alpha), color.WithAlpha(0)], [0, 0.24f, 0.76f, 1], SKShaderTileMode.Clamp),
        };
        using var face = Fading(night, 205);
        c.DrawRect(0, 3, 128, 38, face);
        using var line = Fading(edge, 255);
        c.DrawRect(0, 2, 128, 2, line);
        c.DrawRect(0, 40, 128, 2, line);
    }

    /// <summary>The same from end to end, since bars are stretched.</summary>
    /// <param name="rim">What is left free above and below.</param>
    private static void Stripe(SKCanvas c, float rim, SKColor top, SKColor bottom)
    {
        using (var face = Fill(top, bottom, 16 - rim, rim))
            c.DrawRect(0, rim, 8, 16 - 2 * rim, face);
        using var shine = Plain(SKColors.White.WithAlpha(60));
        c.DrawRect(0, rim + 1.5f, 8, 3, shine);
    }

    private static void Outlined(SKCanvas c, Action<SKCanvas> draw)
    {
        // A dark rim, so that a sign can be read on snow and at night alike.
        using var rim = new SKPaint { ImageFilter = SKImageFilter.CreateDilate(3, 3, SKImageFilter.CreateColorFilter(SKColorFilter.CreateBlendMode(ink, SKBlendMode.SrcIn))) };
        c.SaveLayer(rim);
        draw(c);
        c.Restore();
        draw(c);
    }

    private static void Sword(SKCanvas c) => Outlined(c, c =>
    {
        c.Save();
        c.RotateDegrees(40, 32, 32);
        Shape(c, steel, 32, 4, 38, 13, 38, 42, 26, 42, 26, 13);
        Shape(c, new SKColor(0xFFA9B8CC), 32, 4, 38, 13, 38, 42, 32, 42);
        using var guard = Line(gold, 6);
        c.DrawLine(19, 44, 45, 44, guard);
        using var grip = Line(new SKColor(0xFF8A5636), 6);
        c.DrawLine(32, 48, 32, 56, grip);
        c.Restore();
    });

    private static void Shield(SKCanvas c) => Outlined(c, c =>
    {
        Shape(c, new SKColor(0xFF5877AE), 10, 10, 54, 10, 54, 32, 46, 47, 32, 57, 18, 47, 10, 32);
        Shape(c, new SKColor(0xFF3A5383), 32, 10, 54, 10, 54, 32, 46, 47, 32, 57);
        Shape(c, goldLight, 28, 17, 36, 17, 36, 26, 45, 26, 45, 33, 36, 33, 36, 48, 28, 48, 28, 33, 19, 33, 19, 26, 28, 26);
    });

    private static void Heart(SKCanvas c) => Outlined(c, c =>
    {
        using var red = Plain(new SKColor(0xFFE2574B));
        c.DrawCircle(21, 24, 12.5f, red);
        c.DrawCircle(43, 24, 12.5f, red);
        Shape(c, new SKColor(0xFFE2574B), 10, 30, 54, 30, 32, 56);
        using var shine = Plain(new SKColor(0xFFFFB3A4));
        c.DrawCircle(19, 21, 4, shine);
    });

    internal static void Crown(SKCanvas c) => Outlined(c, c =>
    {
        Shape(c, gold, 10, 48, 8, 18, 21, 30, 32, 10, 43, 30, 56, 18, 54, 48);
        Shape(c, goldDeep, 10, 48, 54, 48, 53, 56, 11, 56);
        using var jewel = Plain(red);
        c.DrawCircle(32, 38, 5, jewel);
    });

    private static void Flag(SKCanvas c) => Outlined(c, c =>
    {
        using var pole = Line(new SKColor(0xFFB08050), 5);
        c.DrawLine(17, 8, 17, 57, pole);
        Shape(c, red, 19, 9, 54, 14, 45, 23, 54, 33, 19, 35);
        Shape(c, new SKColor(0xFF9C3129), 19, 24, 45, 23, 54, 33, 19, 35);
    });

    private static void Tower(SKCanvas c) => Outlined(c, c =>
    {
        Shape(c, parchment, 16, 56, 16, 24, 12, 24, 12, 10, 20, 10, 20, 16, 28, 16, 28, 10, 36, 10, 36, 16, 44, 16, 44, 10, 52, 10, 52, 24, 48, 24, 48, 56);
        Shape(c, new SKColor(0xFFCDBB92), 34, 56, 34, 16, 44, 16, 44, 10, 52, 10, 52, 24, 48, 24, 48, 56);
        Shape(c, new SKColor(0xFF6B4630), 26, 56, 26, 42, 32, 36, 38, 42, 38, 56);
    });

    private static void Wheat(SKCanvas c) => Outlined(c, c =>
    {
        using var stalk = Line(new SKColor(0xFFD9A441), 4);
        c.DrawLine(32, 58, 32, 16, stalk);
        using var grain = Plain(new SKColor(0xFFF2C85B));
        c.DrawOval(32, 12, 5, 8, grain);
        for (var i = 0; i < 3; i++)
        {
            foreach (var side in new[] { -1f, 1f })
            {
                c.Save();
                c.Translate(32 + side * 9, 22 + i * 10);
                c.RotateDegrees(side * 38);
                c.DrawOval(0, 0, 5, 9, grain);
                c.Restore();
            }
        }
    });

    private static void Leaf(SKCanvas c) => Outlined(c, c =>
    {
        Shape(c, new SKColor(0xFF6FB45F), 32, 6, 47, 26, 41, 26, 52, 44, 12, 44, 23, 26, 17, 26);
        Shape(c, new SKColor(0xFF4C8B49), 32, 6, 47, 26, 41, 26, 52, 44, 32, 44);
        Shape(c, new SKColor(0xFF8A5636), 28, 44, 36, 44, 36, 57, 28, 57);
    });

    /// <summary>White, so that it takes the colours of the blow; dark round it, so that it is read over everything.</summary>
    private static void Digit(SKCanvas c, SKTypeface face, string text)
    {
        using var font = new SKFont(face, 62) { Edging = SKFontEdging.Antialias, Embolden = true };
        using var outline = font.GetTextPath(text, new SKPoint(0, 0));
        var box = outline.TightBounds;
        // All stand on one line, whatever their own height.
        c.Translate(30 - box.MidX, 62);
        using (var rim = Line(ink, 11))
            c.DrawPath(outline, rim);
        using (var foot = Line(new SKColor(0xFF3A1C12), 6))
            c.DrawPath(outline, foot);
        using var paint = Fill(SKColors.White, new SKColor(0xFFE4E4E4), 0, -46);
        c.DrawPath(outline, paint);
    }

    /// <summary>Arrowheads that point to the left, where lines end. They don't reach the picture's ends, so that none is cut between two pieces.</summary>
    private static void Way(SKCanvas c, SKColor color, SKColor light)
    {
        for (var x = 8f; x < 384; x += 64)
        {
            Shape(c, ink.WithAlpha(140), x - 4, 24, x + 18, 2, x + 46, 2, x + 24, 24, x + 46, 46, x + 18, 46);
            Shape(c, color, x + 2, 24, x + 20, 6, x + 36, 6, x + 18, 24, x + 36, 42, x + 20, 42);
            Shape(c, light, x + 2, 24, x + 20, 6, x + 28, 6, x + 10, 24);
        }
    }

    private static void Arrow(SKCanvas c, SKColor color)
    {
        Shape(c, ink.WithAlpha(150), 2, 32, 52, 2, 52, 18, 128, 18, 128, 46, 52, 46, 52, 62);
        Shape(c, color, 8, 32, 48, 9, 48, 22, 128, 22, 128, 42, 48, 42, 48, 55);
        Shape(c, goldDeep, 8, 32, 48, 32, 128, 32, 128, 42, 48, 42, 48, 55);
    }
}
