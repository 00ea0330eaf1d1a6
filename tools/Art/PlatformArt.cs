using SkiaSharp;

namespace Brimhold.Art;

/// <summary>The signs in the platform's panels, in the style of the game's. A page's own colour may lie behind them, so some come in dark and in light.</summary>
internal static class PlatformArt
{
    private static readonly SKColor ink = new(0xFF1B2436), parchment = new(0xFFF5EDDB), gold = new(0xFFE6B75A);

    public static void Write(string folder)
    {
        foreach (var (ending, color) in new[] { ("black", ink), ("white", parchment) })
        {
            Sign(folder, "brower_close_" + ending, c => Stroke(c, color, 30, 30, 66, 66, float.NaN, 66, 30, 30, 66));
            Sign(folder, "brower_back_" + ending, c => Stroke(c, color, 54, 26, 32, 48, 54, 70));
            Sign(folder, "brower_home_" + ending, c => Home(c, color));
        }
        InterfaceArt.Save(folder, "brower_loading", 128, 128, null, Ring);
        InterfaceArt.Save(folder, "brower_error_icon", 192, 192, null, Torn);
        InterfaceArt.Save(folder, "brower_processbar_bg", 32, 12, null, c =>
        {
            using var gold = InterfaceArt.Fill(new SKColor(0xFFFFE2A0), PlatformArt.gold, 12);
            c.DrawRect(0, 0, 32, 12, gold);
        });
        InterfaceArt.Save(folder, "brower_sheet", 96, 96, """{ "pixelsPerUnit": 200, "border": { "x": 36, "y": 36, "z": 36, "w": 36 } }""" + "\n",
            c => InterfaceArt.Plate(c, 96, 96, 22, parchment, parchment, new SKColor(0xFFB98534), 4, 0xFF));
        // Title and page are one sheet, with a line between them.
        InterfaceArt.Save(folder, "brower_header", 32, 84, null, c =>
        {
            using var line = InterfaceArt.Plain(gold);
            c.DrawRect(0, 81, 32, 3, line);
        });
        InterfaceArt.Save(folder, "brower_reload_bg", 96, 96, """{ "pixelsPerUnit": 200, "border": { "x": 38, "y": 38, "z": 38, "w": 38 } }""" + "\n",
            c => InterfaceArt.Raised(c, new SKColor(0xFFF2CB74), new SKColor(0xFFB98534)));
    }

    /// <summary>The stars that players give the game, in the light theme: not yet given, and given.</summary>
    public static void WriteStars(string folder)
    {
        InterfaceArt.Save(folder, "apprating_star_nomal_yellow_g", 128, 128, null, c => Star(c, new SKColor(0xFF3A4A69), new SKColor(0xFF2A3650), new SKColor(0xFF7E8CA8)));
        InterfaceArt.Save(folder, "apprating_star_hightlight_yellow_g", 128, 128, null, c => Star(c, new SKColor(0xFFFFE2A0), gold, new SKColor(0xFF8A5A22)));
    }

    private static void Star(SKCanvas c, SKColor top, SKColor bottom, SKColor edge)
    {
        const float middle = 64, outer = 50, inner = 23;
        using var path = new SKPathBuilder();
        for (var i = 0; i < 10; i++)
        {
            var (sin, cos) = System.MathF.SinCos(i * System.MathF.PI / 5);
            var reach = i % 2 == 0 ? outer : inner;
            var at = new SKPoint(middle + sin * reach, middle + 4 - cos * reach);
            if (i == 0)
                path.MoveTo(at.X, at.Y);
            else
                path.LineTo(at.X, at.Y);
        }
        path.Close();
        using var outline = path.Detach();
        using var line = InterfaceArt.Line(edge, 12);
        c.DrawPath(outline, line);
        using var fill = InterfaceArt.Fill(top, bottom, 128);
        c.DrawPath(outline, fill);
    }

    private static void Sign(string folder, string name, System.Action<SKCanvas> draw) => InterfaceArt.Save(folder, name, 96, 96, null, draw);

    /// <param name="points">A value that is no number lifts the pen.</param>
    private static void Stroke(SKCanvas c, SKColor color, params float[] points)
    {
        using var line = InterfaceArt.Line(color, 8);
        using var path = new SKPathBuilder();
        var down = false;
        for (var i = 0; i < points.Length;)
        {
            if (float.IsNaN(points[i]))
            {
                (down, i) = (false, i + 1);
                continue;
            }
            if (down)
                path.LineTo(points[i], points[i + 1]);
            else
                path.MoveTo(points[i], points[i + 1]);
            (down, i) = (true, i + 2);
        }
        using var outline = path.Detach();
        c.DrawPath(outline, line);
    }

    private static void Home(SKCanvas c, SKColor color)
    {
        Stroke(c, color, 22, 50, 48, 26, 74, 50);
        Stroke(c, color, 30, 48, 30, 72, 66, 72, 66, 48);
    }

    /// <summary>Three quarters of a circle whose tail fades; it is turned while one waits.</summary>
    private static void Ring(SKCanvas c)
    {
        using var sweep = new SKPaint
        {
            IsAntialias = true,
            IsStroke = true,
            StrokeWidth = 10,
            StrokeCap = SKStrokeCap.Round,
            Shader = SKShader.CreateSweepGradient(new SKPoint(64, 64), [gold.WithAlpha(0), gold, new SKColor(0xFFFFE2A0)], [0, 0.6f, 0.78f]),
        };
        c.DrawArc(new SKRect(14, 14, 114, 114), 8, 270, false, sweep);
    }

    /// <summary>A scroll with a tear in it, for a page that didn't come.</summary>
    private static void Torn(SKCanvas c)
    {
        using (var sheet = InterfaceArt.Fill(parchment, new SKColor(0xFFE2D0A8), 170, 24))
            c.DrawRoundRect(46, 24, 100, 140, 12, 12, sheet);
        using (var edge = InterfaceArt.Line(gold, 5))
            c.DrawRoundRect(46, 24, 100, 140, 12, 12, edge);
        using var tear = new SKPaint { BlendMode = SKBlendMode.Clear, IsStroke = true, StrokeWidth = 9, IsAntialias = true };
        using var path = new SKPathBuilder();
        path.MoveTo(40, 104);
        foreach (var (x, y) in new[] { (66, 88), (84, 110), (104, 84), (122, 106), (154, 86) })
            path.LineTo(x, y);
        using var outline = path.Detach();
        c.DrawPath(outline, tear);
        using var mark = InterfaceArt.Line(new SKColor(0xFFB98534), 5);
        c.DrawLine(66, 52, 126, 52, mark);
        c.DrawLine(66, 68, 108, 68, mark);
        c.DrawLine(66, 136, 120, 136, mark);
    }
}
