using System;
using SkiaSharp;
using static Brimhold.Art.InterfaceArt;

namespace Brimhold.Art;

/// <summary>What leads new players: a pointing hand, what shines where it taps and slides, and the steward who explains.</summary>
internal static class GuideArt
{
    private static readonly SKColor night = new(0xFF131B33), blue = new(0xFF33466A), blueLight = new(0xFF5877AE), gold = new(0xFFE6B75A), goldLight = new(0xFFFFE2A0),
        goldDeep = new(0xFFB98534), parchment = new(0xFFF5EDDB), parchmentDeep = new(0xFFD9CBA8), skin = new(0xFFEFC09A), skinDeep = new(0xFFD99E78),
        beard = new(0xFFEDE6DA), beardDeep = new(0xFFCFC6B8), red = new(0xFF9C332E), redDeep = new(0xFF7A2530);

    public static void Write(string folder)
    {
        void Picture(string name, int width, int height, string? import, Action<SKCanvas> draw) => Save(folder, name, width, height, import, draw);

        Picture("GuideHand", 200, 300, """{ "pixelsPerUnit": 200, "mips": true }""" + "\n", Hand);
        Picture("GuideRing", 256, 256, """{ "pixelsPerUnit": 200, "mips": true }""" + "\n", Ring);
        Picture("GuideTrail", 256, 64, null, Trail);
        Picture("GuideArrow", 160, 200, """{ "pixelsPerUnit": 200, "mips": true }""" + "\n", Arrow);
        Picture("GuideTail", 64, 48, null, Tail);
        Picture("GuideSteward", 400, 440, """{ "pixelsPerUnit": 200, "mips": true }""" + "\n", Steward);
    }

    /// <summary>Points upwards; its tip is at (80, 12).</summary>
    private static void Hand(SKCanvas c)
    {
        // Outlines first, so that only the edge of the whole has one.
        using (var edge = Line(night, 14))
            Fingers(edge, edge);
        using (var glove = Fill(parchment, parchmentDeep, 230, 10))
        using (var thumb = Plain(new SKColor(0xFFEADFC4)))
            Fingers(glove, thumb);
        using (var crease = Line(new SKColor(0xFFB5A67F), 5))
        {
            c.DrawLine(104, 122, 104, 150, crease);
            c.DrawLine(136, 130, 136, 154, crease);
        }
        using (var edge = Plain(night))
            c.DrawRoundRect(43, 216, 130, 78, 18, 18, edge);
        using (var cuff = Fill(blueLight, blue, 290, 222))
            c.DrawRoundRect(50, 223, 116, 64, 12, 12, cuff);
        using var band = Plain(gold);
        c.DrawRoundRect(50, 223, 116, 16, 8, 8, band);

        void Fingers(SKPaint paint, SKPaint thumbPaint)
        {
            c.DrawRoundRect(56, 110, 106, 116, 34, 34, paint);
            c.DrawRoundRect(62, 12, 36, 150, 18, 18, paint);
            c.DrawRoundRect(96, 92, 36, 80, 18, 18, paint);
            c.DrawRoundRect(128, 104, 34, 74, 17, 17, paint);
            c.Save();
            c.RotateDegrees(-38, 52, 170);
            c.DrawRoundRect(34, 110, 34, 92, 17, 17, thumbPaint);
            c.Restore();
        }
    }

    private static void Ring(SKCanvas c)
    {
        using (var glow = new SKPaint
        {
            IsAntialias = true,
            Shader = SKShader.CreateRadialGradient(new SKPoint(128, 128), 126,
                [goldLight.WithAlpha(0), goldLight.WithAlpha(20), goldLight.WithAlpha(150), goldLight.WithAlpha(0)], [0, 0.55f, 0.82f, 1], SKShaderTileMode.Clamp),
        })
            c.DrawCircle(128, 128, 126, glow);
        using var line = Line(goldLight, 8);
        c.DrawCircle(128, 128, 102, line);
    }

    /// <summary>Grows from nothing on the left to a light on the right.</summary>
    private static void Trail(SKCanvas c)
    {
        using var light = new SKPaint
        {
            IsAntialias = true,
            Shader = SKShader.CreateLinearGradient(new SKPoint(0, 0), new SKPoint(256, 0), [gold.WithAlpha(0), gold.WithAlpha(235), goldLight], [0, 0.7f, 1], SKShaderTileMode.Clamp),
        };
        using var shape = new SKPathBuilder();
        shape.MoveTo(0, 32);
        shape.LineTo(224, 6);
        shape.ArcTo(new SKRect(198, 6, 250, 58), -90, 180, false);
        shape.Close();
        using var path = shape.Detach();
        using var edge = new SKPaint
        {
            IsAntialias = true,
            IsStroke = true,
            StrokeWidth = 7,
            Shader = SKShader.CreateLinearGradient(new SKPoint(40, 0), new SKPoint(256, 0), [night.WithAlpha(0), night.WithAlpha(150)], [0, 1], SKShaderTileMode.Clamp),
        };
        c.DrawPath(path, edge);
        c.DrawPath(path, light);
    }

    /// <summary>Points downwards.</summary>
    private static void Arrow(SKCanvas c)
    {
        using (var path = Wordmark.Polygon(52, 10, 108, 10, 108, 92, 150, 92, 80, 190, 10, 92, 52, 92))
        {
            using (var edge = Line(night, 18))
                c.DrawPath(path, edge);
            using (var face = Fill(goldLight, goldDeep, 190, 10))
                c.DrawPath(path, face);
            using var shine = Line(gold, 4);
            c.DrawPath(path, shine);
        }
    }

    /// <summary>Leads from a tip down to whom it speaks of. Its upper edge lies under the tip's own.</summary>
    private static void Tail(SKCanvas c)
    {
        using (var path = Wordmark.Polygon(4, 0, 32, 44, 60, 0))
        {
            using var face = Plain(new SKColor(0xFFE2D0A8));
            c.DrawPath(path, face);
        }
        using var line = Line(goldDeep, 4);
        c.DrawLine(4, 2, 32, 44, line);
        c.DrawLine(60, 2, 32, 44, line);
    }

    /// <summary>The old steward of the hold, down to the chest.</summary>
    private static void Steward(SKCanvas c)
    {
        using (var cloak = Fill(red, redDeep, 440, 270))
        {
            using var shoulders = new SKPathBuilder();
            shoulders.MoveTo(20, 440);
            shoulders.CubicTo(30, 330, 90, 292, 200, 288);
            shoulders.CubicTo(310, 292, 370, 330, 380, 440);
            shoulders.Close();
            using var path = shoulders.Detach();
            c.DrawPath(path, cloak);
        }
        using (var fur = Plain(beard))
        using (var furDeep = Plain(beardDeep))
        {
            for (var i = 0; i < 9; i++)
            {
                var across = (i - 4) / 4f;
                c.DrawCircle(200 + across * 132, 312 + across * across * 44, 26, i % 2 == 0 ? fur : furDeep);
            }
        }
        using (var neck = Plain(skinDeep))
            c.DrawRect(168, 236, 64, 60, neck);
        using (var hair = Plain(beardDeep))
            c.DrawRoundRect(104, 104, 192, 160, 70, 70, hair);
        using (var face = Fill(skin, skinDeep, 290, 130))
            c.DrawRoundRect(124, 96, 152, 176, 66, 66, face);
        using (var beard = Fill(GuideArt.beard, beardDeep, 360, 210))
        {
            using var shape = new SKPathBuilder();
            shape.MoveTo(120, 190);
            shape.CubicTo(140, 226, 168, 214, 200, 208);
            shape.CubicTo(232, 214, 260, 226, 280, 190);
            shape.CubicTo(290, 290, 240, 340, 200, 364);
            shape.CubicTo(160, 340, 110, 290, 120, 190);
            shape.Close();
            using var path = shape.Detach();
            c.DrawPath(path, beard);
        }
        using (var mouth = Line(red, 7))
            c.DrawArc(new SKRect(180, 218, 220, 242), 20, 140, false, mouth);
        using (var eye = Plain(new SKColor(0xFF2A2430)))
        {
            c.DrawCircle(168, 166, 9, eye);
            c.DrawCircle(232, 166, 9, eye);
        }
        using (var brow = Line(beard, 11))
        {
            c.DrawLine(150, 142, 182, 140, brow);
            c.DrawLine(218, 140, 250, 142, brow);
        }
        using (var nose = Plain(skinDeep))
            c.DrawOval(200, 190, 14, 18, nose);
        using (var cap = Fill(blue, night, 120, 30))
        {
            using var shape = new SKPathBuilder();
            shape.MoveTo(104, 116);
            shape.CubicTo(110, 30, 180, 20, 224, 26);
            shape.CubicTo(288, 32, 296, 90, 296, 116);
            shape.Close();
            using var path = shape.Detach();
            c.DrawPath(path, cap);
        }
        using (var band = Fill(goldLight, goldDeep, 132, 100))
            c.DrawRoundRect(96, 100, 208, 30, 14, 14, band);
        using var pin = Plain(goldLight);
        c.DrawCircle(200, 340, 17, pin);
        using var stone = Plain(blueLight);
        c.DrawCircle(200, 340, 9, stone);
    }
}
