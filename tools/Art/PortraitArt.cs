using System;
using System.IO;
using SkiaSharp;
using static Brimhold.Art.InterfaceArt;

namespace Brimhold.Art;

/// <summary>People of the hold, painted wider than a portrait is: players who have no picture of their own cut theirs out of these.</summary>
internal static class PortraitArt
{
    private const int Width = 720, Height = 540;

    private static readonly SKColor skin = new(0xFFEFC09A), skinDeep = new(0xFFD99E78), brown = new(0xFFB77B52), brownDeep = new(0xFF96603E), dark = new(0xFF2A2430),
        gold = new(0xFFE6B75A), goldLight = new(0xFFFFE2A0), goldDeep = new(0xFFB98534), steel = new(0xFFC3CCDB), steelDeep = new(0xFF7D8AA3);

    public static void Write(string folder)
    {
        Directory.CreateDirectory(folder);
        Paint("Queen", 0xFF3B2F63, 0xFFE08E6D, 0xFF4A3A70, c =>
        {
            Shoulders(c, 0xFF7B2C4A, 0xFF541D36);
            Hair(c, 0xFF6B2E1E, 92, 216, 270);
            Face(c, skin, skinDeep, 0xFF6B2E1E);
            Fringe(c, 0xFF7E3A26);
            Spikes(c, 108, 96, 184, 5, 46);
            Jewel(c, 0xFF5877AE);
        });
        Paint("Knight", 0xFF5E88B5, 0xFFE7DDBE, 0xFF4D6B52, c =>
        {
            Shoulders(c, 0xFF8995AB, 0xFF56627A);
            Face(c, skin, skinDeep, 0xFF4A3326);
            using (var helmet = Fill(steel, steelDeep, 250, 20))
            {
                c.DrawPath(Outline(p =>
                {
                    p.MoveTo(92, 268);
                    p.CubicTo(84, 90, 120, 20, 200, 18);
                    p.CubicTo(280, 20, 316, 90, 308, 268);
                    p.LineTo(272, 282);
                    p.LineTo(270, 146);
                    p.LineTo(212, 146);
                    p.LineTo(206, 212);
                    p.LineTo(194, 212);
                    p.LineTo(188, 146);
                    p.LineTo(130, 146);
                    p.LineTo(128, 282);
                    p.Close();
                }), helmet);
            }
            using var plume = Fill(new(0xFFC9443C), new(0xFF8A2A2C), 90, -40);
            c.DrawPath(Outline(p =>
            {
                p.MoveTo(196, 24);
                p.CubicTo(190, -40, 250, -66, 316, -20);
                p.CubicTo(286, -18, 262, 0, 214, 26);
                p.Close();
            }), plume);
        });
        Paint("Ranger", 0xFF23403C, 0xFF8FB46A, 0xFF1C3330, c =>
        {
            Shoulders(c, 0xFF3E6B45, 0xFF28472F);
            Hood(c, 0xFF4C8053, 0xFF2B4C33);
            Face(c, brown, brownDeep, 0xFF2B1D18);
            Fringe(c, 0xFF2B1D18);
        });
        Paint("Wizard", 0xFF151C3D, 0xFF5A4B8C, 0xFF10152E, c =>
        {
            Shoulders(c, 0xFF3A4C86, 0xFF222D55);
            Face(c, skin, skinDeep, 0xFFE5E0EC);
            Beard(c, 0xFFF1EDF5, 0xFFC5BFD3, 430);
            using (var hat = Fill(new(0xFF5068AC), new(0xFF28345F), 130, -80))
            {
                c.DrawPath(Outline(p =>
                {
                    p.MoveTo(100, 124);
                    p.CubicTo(150, 60, 170, -20, 232, -72);
                    p.CubicTo(226, -20, 262, 50, 300, 124);
                    p.Close();
                }), hat);
                c.DrawOval(200, 122, 156, 20, hat);
            }
            using var star = Plain(goldLight);
            c.DrawCircle(196, 56, 9, star);
            c.DrawCircle(236, 88, 6, star);
            c.DrawCircle(216, 4, 5, star);
        });
        Paint("Smith", 0xFF2A1B22, 0xFFD9713A, 0xFF3A2329, c =>
        {
            Shoulders(c, 0xFF7A5738, 0xFF4E3623);
            Face(c, brown, brownDeep, 0xFF8C3B22);
            Beard(c, 0xFFB04E2B, 0xFF7E3520, 330);
            using var cloth = Fill(new(0xFFD9CBA8), new(0xFFA8966E), 130, 70);
            c.DrawRoundRect(108, 76, 184, 50, 24, 24, cloth);
        });
        Paint("Fox", 0xFF8EC0D6, 0xFFF3E7C4, 0xFF7FA36A, Fox);

        void Paint(string name, uint top, uint bottom, uint hills, Action<SKCanvas> who) => Save(folder, name, Width, Height, """{ "pixelsPerUnit": 200 }""" + "\n", c =>
        {
            using (var sky = Fill(new(top), new(bottom), Height * 0.86f))
                c.DrawRect(0, 0, Width, Height, sky);
            using (var light = Plain(new SKColor(0xFFFFF3D6).WithAlpha(70)))
            {
                c.DrawCircle(560, 120, 62, light);
                c.DrawCircle(560, 120, 44, light);
            }
            using (var far = Plain(new SKColor(hills).WithAlpha(120)))
                c.DrawPath(Outline(p => p.AddPoly([new(0, 400), new(110, 270), new(210, 380), new(330, 250), new(470, 390), new(600, 280), new(720, 390), new(720, 540), new(0, 540)])), far);
            using (var near = Plain(new(hills)))
                c.DrawPath(Outline(p => p.AddPoly([new(0, 450), new(160, 400), new(330, 460), new(520, 410), new(720, 470), new(720, 540), new(0, 540)])), near);
            c.Translate(160, 102);
            who(c);
        });
    }

    private static SKPath Outline(Action<SKPathBuilder> draw)
    {
        using var builder = new SKPathBuilder();
        draw(builder);
        return builder.Detach();
    }

    private static void Shoulders(SKCanvas c, uint top, uint bottom)
    {
        using var cloak = Fill(new(top), new(bottom), 440, 280);
        c.DrawPath(Outline(p =>
        {
            p.MoveTo(10, 440);
            p.CubicTo(22, 330, 90, 294, 200, 288);
            p.CubicTo(310, 294, 378, 330, 390, 440);
            p.Close();
        }), cloak);
    }

    private static void Hair(SKCanvas c, uint color, float left, float width, float height)
    {
        using var hair = Plain(new(color));
        c.DrawRoundRect(left, 62, width, height, 90, 90, hair);
    }

    private static void Face(SKCanvas c, SKColor skin, SKColor deep, uint brows)
    {
        using (var neck = Plain(deep))
            c.DrawRoundRect(166, 236, 68, 76, 24, 24, neck);
        using (var face = Fill(skin, deep, 300, 130))
            c.DrawRoundRect(124, 88, 152, 186, 70, 70, face);
        using (var eye = Plain(dark))
        {
            c.DrawCircle(168, 176, 9, eye);
            c.DrawCircle(232, 176, 9, eye);
        }
        using (var brow = Line(new(brows), 9))
        {
            c.DrawLine(152, 152, 182, 149, brow);
            c.DrawLine(218, 149, 248, 152, brow);
        }
        using (var nose = Plain(deep))
            c.DrawOval(200, 200, 10, 15, nose);
        using var mouth = Line(new(0xFFA04A3E), 6);
        c.DrawArc(new SKRect(180, 222, 220, 244), 20, 140, false, mouth);
    }

    private static void Fringe(SKCanvas c, uint color)
    {
        using var hair = Plain(new(color));
        c.DrawPath(Outline(p =>
        {
            p.MoveTo(118, 170);
            p.CubicTo(112, 84, 160, 66, 204, 68);
            p.CubicTo(262, 70, 288, 106, 282, 170);
            p.CubicTo(262, 126, 232, 112, 196, 110);
            p.CubicTo(160, 112, 134, 132, 118, 170);
            p.Close();
        }), hair);
    }

    private static void Beard(SKCanvas c, uint top, uint bottom, float length)
    {
        using var beard = Fill(new(top), new(bottom), length, 210);
        c.DrawPath(Outline(p =>
        {
            p.MoveTo(120, 190);
            p.CubicTo(140, 232, 168, 222, 200, 216);
            p.CubicTo(232, 222, 260, 232, 280, 190);
            p.CubicTo(292, 290, 240, length - 24, 200, length);
            p.CubicTo(160, length - 24, 108, 290, 120, 190);
            p.Close();
        }), beard);
        using var mouth = Line(new(0xFFA04A3E), 6);
        c.DrawArc(new SKRect(182, 224, 218, 244), 20, 140, false, mouth);
    }

    private static void Hood(SKCanvas c, uint top, uint bottom)
    {
        using var hood = Fill(new(top), new(bottom), 320, 20);
        c.DrawPath(Outline(p =>
        {
            p.MoveTo(70, 330);
            p.CubicTo(70, 120, 110, 40, 200, 12);
            p.CubicTo(290, 40, 330, 120, 330, 330);
            p.Close();
        }), hood);
        using var shade = Plain(new(0xFF1E3526));
        c.DrawRoundRect(108, 72, 184, 230, 86, 86, shade);
    }

    /// <summary>A crown, or what is worn like one.</summary>
    private static void Spikes(SKCanvas c, float left, float bottom, float width, int count, float height)
    {
        using var gold = Fill(goldLight, goldDeep, bottom + 10, bottom - height);
        c.DrawPath(Outline(p =>
        {
            p.MoveTo(left, bottom);
            for (var i = 0; i < count; i++)
            {
                p.LineTo(left + width * i / count, bottom - height * 0.45f);
                p.LineTo(left + width * (i + 0.5f) / count, bottom - height * (i == count / 2 ? 1.5f : 1.1f));
            }
            p.LineTo(left + width, bottom - height * 0.45f);
            p.LineTo(left + width, bottom);
            p.Close();
        }), gold);
    }

    private static void Jewel(SKCanvas c, uint color)
    {
        using var gold = Plain(PortraitArt.gold);
        c.DrawCircle(200, 336, 16, gold);
        using var stone = Plain(new(color));
        c.DrawCircle(200, 336, 9, stone);
    }

    private static void Fox(SKCanvas c)
    {
        Shoulders(c, 0xFF33466A, 0xFF1E2C4A);
        using var fur = Fill(new(0xFFE58A43), new(0xFFC2632B), 300, 40);
        using var white = Plain(new(0xFFFBF1E2));
        using var dark = Plain(PortraitArt.dark);
        c.DrawPath(Outline(p => p.AddPoly([new(88, 10), new(186, 96), new(108, 170)])), fur);
        c.DrawPath(Outline(p => p.AddPoly([new(312, 10), new(214, 96), new(292, 170)])), fur);
        c.DrawPath(Outline(p => p.AddPoly([new(106, 46), new(158, 96), new(118, 128)])), dark);
        c.DrawPath(Outline(p => p.AddPoly([new(294, 46), new(242, 96), new(282, 128)])), dark);
        c.DrawPath(Outline(p =>
        {
            p.MoveTo(200, 78);
            p.CubicTo(290, 80, 326, 160, 322, 204);
            p.CubicTo(280, 250, 240, 290, 200, 306);
            p.CubicTo(160, 290, 120, 250, 78, 204);
            p.CubicTo(74, 160, 110, 80, 200, 78);
            p.Close();
        }), fur);
        c.DrawPath(Outline(p =>
        {
            p.MoveTo(78, 204);
            p.CubicTo(120, 192, 172, 214, 200, 252);
            p.CubicTo(228, 214, 280, 192, 322, 204);
            p.CubicTo(280, 250, 240, 290, 200, 306);
            p.CubicTo(160, 290, 120, 250, 78, 204);
            p.Close();
        }), white);
        c.DrawOval(200, 288, 19, 14, dark);
        c.DrawCircle(152, 184, 11, dark);
        c.DrawCircle(248, 184, 11, dark);
        Jewel(c, 0xFFC9443C);
    }
}
