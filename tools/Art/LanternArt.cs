using System.IO;
using SkiaSharp;
using static Brimhold.Art.InterfaceArt;

namespace Brimhold.Art;

/// <summary>The paper lanterns of the summer night. The packing tool puts them into one atlas.</summary>
internal static class LanternArt
{
    private const int Width = 112, Height = 136;

    private static readonly SKColor flame = new(0xFFFFF6D0), ink = new(0xFF0B1022), gold = new(0xFFE6B75A);

    /// <param name="folder">What lies in it itself are the interface's pictures.</param>
    public static void Write(string folder)
    {
        var lanterns = Directory.CreateDirectory(Path.Combine(folder, "lanterns")).FullName;
        Save(lanterns, "LanternGold", Width, Height, null, c => Lantern(c, new SKColor(0xFFFFB347), new SKColor(0xFFE9862C)));
        Save(lanterns, "LanternRose", Width, Height, null, c => Lantern(c, new SKColor(0xFFFF9C7A), new SKColor(0xFFD9574E)));
        Save(lanterns, "LanternStraw", Width, Height, null, c => Lantern(c, new SKColor(0xFFFFDC85), new SKColor(0xFFDDA13F)));
        Save(lanterns, "LanternOwn", Width, Height, null, c =>
        {
            Lantern(c, new SKColor(0xFF9EE6FF), new SKColor(0xFF3F86D0));
            using var band = Line(gold, 5);
            c.DrawLine(23, 56, 89, 56, band);
        });
        Save(folder, "SignLantern", 96, 96, """{ "pixelsPerUnit": 200 }""" + "\n", c =>
        {
            c.Translate(3, -6);
            c.Scale(0.8f);
            Lantern(c, new SKColor(0xFFFFB347), new SKColor(0xFFE9862C));
        });
    }

    /// <summary>A balloon of paper on a frame, open below, lit by the flame in it.</summary>
    private static void Lantern(SKCanvas c, SKColor paper, SKColor shade)
    {
        using (var glow = new SKPaint { IsAntialias = true })
        {
            glow.Shader = SKShader.CreateRadialGradient(new SKPoint(56, 72), 56, [paper.WithAlpha(120), paper.WithAlpha(45), paper.WithAlpha(0)], [0.3f, 0.62f, 1], SKShaderTileMode.Clamp);
            c.DrawRect(0, 0, Width, Height, glow);
        }
        using var outline = new SKPathBuilder();
        outline.MoveTo(35, 112);
        outline.CubicTo(24, 88, 18, 66, 22, 46);
        outline.CubicTo(26, 24, 40, 17, 56, 17);
        outline.CubicTo(72, 17, 86, 24, 90, 46);
        outline.CubicTo(94, 66, 88, 88, 77, 112);
        outline.Close();
        using var body = outline.Detach();
        using (var rim = Line(ink.WithAlpha(150), 5))
            c.DrawPath(body, rim);
        using (var light = new SKPaint { IsAntialias = true })
        {
            light.Shader = SKShader.CreateRadialGradient(new SKPoint(56, 98), 84, [LanternArt.flame, paper, shade], [0.08f, 0.5f, 1], SKShaderTileMode.Clamp);
            c.DrawPath(body, light);
        }
        c.Save();
        c.ClipPath(body, antialias: true);
        using (var rib = Line(shade.WithAlpha(150), 2.5f))
        {
            foreach (var bend in new[] { -15f, 15f })
            {
                using var seam = new SKPathBuilder();
                seam.MoveTo(56 + bend * 0.25f, 16);
                seam.CubicTo(56 + bend * 1.5f, 40, 56 + bend * 1.3f, 84, 56 + bend * 0.6f, 114);
                using var path = seam.Detach();
                c.DrawPath(path, rib);
            }
        }
        c.Restore();
        using (var mouth = Plain(new SKColor(0xFF8A4B22)))
            c.DrawOval(56, 112, 21, 4.5f, mouth);
        using var flame = Plain(LanternArt.flame);
        c.DrawOval(56, 107, 6, 8, flame);
    }
}
