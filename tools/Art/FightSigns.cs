using System;
using SkiaSharp;
using static Brimhold.Art.InterfaceArt;

namespace Brimhold.Art;

/// <summary>The heroes' faces and the signs of their skills, on squares of 96, saved twice as large.</summary>
internal static class FightSigns
{
    private static readonly SKColor steel = new(0xFFDCE6F2), steelDeep = new(0xFFA0B0C4), gold = new(0xFFE8B95A), goldLight = new(0xFFFFE6A6), wood = new(0xFF8A5A38), cream = new(0xFFF5EDDB),
        skin = new(0xFFF0C49A), skinDeep = new(0xFFDDA97C), dark = new(0xFF33291F), red = new(0xFFC8463C), flame = new(0xFFFF8A2A), flameLight = new(0xFFFFD86A), flameDeep = new(0xFFE2502A),
        green = new(0xFF4F9152), greenDeep = new(0xFF3A7040), blue = new(0xFF3F6CA8), life = new(0xFF8EE08A);

    public static void Write(string folder)
    {
        void Sign(string name, Action<SKCanvas> draw) => Save(folder, name, 192, 192, """{ "pixelsPerUnit": 400, "mips": true }""" + "\n", c =>
        {
            c.Scale(2);
            draw(c);
        });

        Sign("FightFaceKnight", c => Face(c, blue, () =>
        {
            Shape(c, red, 44, 2, 54, 2, 60, 22, 38, 22);
            Shape(c, steel, 24, 46, 26, 26, 38, 15, 58, 15, 70, 26, 72, 46, 62, 40, 34, 40);
            Shape(c, steelDeep, 24, 46, 34, 40, 34, 64, 27, 58);
            Shape(c, steelDeep, 72, 46, 62, 40, 62, 64, 69, 58);
            Shape(c, steelDeep, 45, 38, 51, 38, 50, 54, 46, 54);
        }));
        Sign("FightFaceArcher", c => Face(c, green, () =>
        {
            Shape(c, new SKColor(0xFFC9763A), 28, 50, 30, 30, 48, 24, 66, 30, 68, 50, 58, 36, 38, 38);
            Shape(c, greenDeep, 20, 66, 20, 34, 34, 14, 48, 6, 62, 14, 76, 34, 76, 66, 66, 50, 62, 32, 48, 25, 34, 32, 30, 50);
        }));
        Sign("FightFaceMage", c => Face(c, red, () =>
        {
            Shape(c, new SKColor(0xFF3B2A20), 23, 70, 22, 36, 32, 17, 48, 12, 64, 17, 74, 36, 73, 70, 67, 46, 58, 32, 38, 32, 29, 46);
            Shape(c, gold, 27, 34, 48, 26, 69, 34, 68, 40, 48, 32, 28, 40);
            Dot(c, flame, 48, 31, 5);
        }));

        Sign("SkillShieldBlow", c =>
        {
            Burst(c, 70, 30, 26);
            Shape(c, gold, 12, 22, 38, 14, 64, 22, 62, 56, 38, 86, 14, 56);
            Shape(c, blue, 18, 27, 38, 21, 38, 77, 20, 54);
            Shape(c, new SKColor(0xFF5583C0), 58, 27, 38, 21, 38, 77, 56, 54);
        });
        Sign("SkillWideBlow", c =>
        {
            Arc(c, flameLight.WithAlpha(120), 50, 58, 38, 16);
            Arc(c, cream, 50, 58, 40, 6);
            Sword(c, 50, 60, 0.62f, 0);
        });
        Sign("SkillGreatBlow", c =>
        {
            Burst(c, 48, 74, 40);
            Sword(c, 48, 44, 0.98f, 180);
        });
        Sign("SkillFireArrow", c =>
        {
            Tongue(c, 66, 26, 1.25f);
            Arrow(c, 14, 84, 70, 28, wood);
        });
        Sign("SkillLongShot", c =>
        {
            foreach (var shift in new[] { -18f, 18f })
            {
                using var air = Line(cream.WithAlpha(110), 4);
                c.DrawLine(20 + shift * 0.7f, 76 + shift * 0.7f, 54 + shift * 0.7f, 42 + shift * 0.7f, air);
            }
            Arrow(c, 10, 86, 84, 12, wood);
        });
        Sign("SkillArrowRain", c =>
        {
            foreach (var (x, y) in new[] { (26f, 4f), (52f, 14f), (78f, 2f) })
                Arrow(c, x, y, x - 8, y + 62, wood);
            using var ground = Line(gold, 5);
            c.DrawOval(46, 82, 36, 8, ground);
        });
        Sign("SkillHeal", c =>
        {
            Dot(c, life.WithAlpha(60), 48, 48, 42);
            Shape(c, life, 38, 14, 58, 14, 58, 38, 82, 38, 82, 58, 58, 58, 58, 82, 38, 82, 38, 58, 14, 58, 14, 38, 38, 38);
            Shape(c, cream, 43, 20, 53, 20, 53, 43, 76, 43, 76, 48, 20, 48, 20, 43, 43, 43);
        });
        Sign("SkillFire", c =>
        {
            foreach (var (x, y, width) in new[] { (20f, 80f, 10f), (30f, 70f, 13f) })
                Dot(c, flameDeep.WithAlpha(150), x, y, width);
            Dot(c, flameDeep, 54, 44, 31);
            Dot(c, flame, 57, 41, 24);
            Dot(c, flameLight, 61, 37, 13);
        });
        Sign("SkillStorm", c =>
        {
            Tongue(c, 24, 52, 1.15f);
            Tongue(c, 72, 52, 1.15f);
            Tongue(c, 48, 40, 1.7f);
            using var ground = Line(gold, 5);
            c.DrawOval(48, 84, 40, 8, ground);
        });
    }

    private static void Face(SKCanvas c, SKColor coat, Action headgear)
    {
        Shape(c, coat, 12, 96, 18, 80, 38, 74, 58, 74, 78, 80, 84, 96);
        Shape(c, skinDeep, 40, 64, 56, 64, 56, 78, 40, 78);
        using (var face = Fill(skin, skinDeep, 76, 40))
            c.DrawOval(48, 48, 20, 24, face);
        foreach (var x in new[] { 40f, 56f })
            Dot(c, dark, x, 50, 2.8f);
        using (var mouth = Line(new SKColor(0xFFA8644A), 2.4f))
            c.DrawLine(43, 61, 53, 61, mouth);
        headgear();
    }

    private static void Dot(SKCanvas c, SKColor color, float x, float y, float radius)
    {
        using var paint = Plain(color);
        c.DrawCircle(x, y, radius, paint);
    }

    private static void Arc(SKCanvas c, SKColor color, float x, float y, float radius, float width)
    {
        using var paint = Line(color, width);
        using var path = new SKPathBuilder();
        path.AddArc(new SKRect(x - radius, y - radius, x + radius, y + radius), 195, 150);
        using var outline = path.Detach();
        c.DrawPath(outline, paint);
    }

    private static void Sword(SKCanvas c, float x, float y, float size, float turn)
    {
        c.Save();
        c.Translate(x, y);
        c.RotateDegrees(turn);
        c.Scale(size);
        Shape(c, steel, 0, -44, 9, -30, 9, 18, -9, 18, -9, -30);
        Shape(c, steelDeep, 0, -44, 9, -30, 9, 18, 0, 18);
        Shape(c, gold, -22, 18, 22, 18, 22, 26, -22, 26);
        Shape(c, wood, -5, 26, 5, 26, 5, 40, -5, 40);
        Dot(c, gold, 0, 43, 6);
        c.Restore();
    }

    private static void Arrow(SKCanvas c, float fromX, float fromY, float toX, float toY, SKColor shaft)
    {
        c.Save();
        c.Translate(toX, toY);
        c.RotateDegrees(MathF.Atan2(toY - fromY, toX - fromX) * 180 / MathF.PI);
        var length = MathF.Sqrt((toX - fromX) * (toX - fromX) + (toY - fromY) * (toY - fromY));
        using (var line = Line(shaft, 6))
            c.DrawLine(-length + 4, 0, -8, 0, line);
        Shape(c, steel, 4, 0, -16, -10, -11, 0, -16, 10);
        Shape(c, red, -length + 16, 0, -length + 6, -10, -length - 4, -10, -length + 4, 0, -length - 4, 10, -length + 6, 10);
        c.Restore();
    }

    private static void Tongue(SKCanvas c, float x, float y, float size)
    {
        c.Save();
        c.Translate(x, y);
        c.Scale(size);
        Shape(c, flameDeep, 0, -28, 8, -10, 14, -14, 18, 8, 10, 24, -10, 24, -18, 8, -12, -6, -6, -2);
        Shape(c, flame, 1, -14, 7, 0, 12, 8, 7, 22, -7, 22, -12, 8, -5, 4);
        Shape(c, flameLight, 0, 2, 6, 12, 4, 21, -4, 21, -6, 12);
        c.Restore();
    }

    /// <summary>Where a blow lands.</summary>
    private static void Burst(SKCanvas c, float x, float y, float radius)
    {
        var points = new float[32];
        foreach (var (size, color) in new[] { (1f, flame), (0.66f, flameLight) })
        {
            for (var i = 0; i < 16; i++)
            {
                var (s, cos) = MathF.SinCos(i * MathF.Tau / 16 + 0.2f);
                var far = radius * size * (i % 2 == 0 ? 1 : 0.5f);
                (points[i * 2], points[i * 2 + 1]) = (x + cos * far, y + s * far);
            }
            Shape(c, color, points);
        }
    }
}
