using SkiaSharp;

namespace Brimhold.Art;

/// <summary>What the city's buttons and the cards of new houses show.</summary>
internal static class CityCards
{
    private static readonly SKColor plaster = new(0xFFF3E7CD), shade = new(0xFFD3C19C), timber = new(0xFF7A5234), dark = new(0xFF5A3B28), lamp = new(0xFFFFD678),
        steel = new(0xFFDCE6F2), steelShade = new(0xFFA9B8CC);

    public static void Write(string folder)
    {
        InterfaceArt.Save(folder, "SignHammer", 96, 96, null, Hammer);
        InterfaceArt.Save(folder, "SignDone", 96, 96, null, c => Stroke(c, 16, 20, 50, 41, 70, 77, 26));
        InterfaceArt.Save(folder, "SignCancel", 96, 96, null, c =>
        {
            Stroke(c, 15, 26, 26, 70, 70);
            Stroke(c, 15, 70, 26, 26, 70);
        });
        InterfaceArt.Save(folder, "CardCottage", 192, 192, null, c =>
        {
            using var smoke = InterfaceArt.Plain(new SKColor(0x90E8EEF6));
            c.DrawCircle(134, 22, 9, smoke);
            c.DrawCircle(146, 10, 7, smoke);
            InterfaceArt.Shape(c, shade, 122, 72, 122, 34, 138, 34, 138, 72);
            House(c, new SKColor(0xFFC85A45));
        });
        InterfaceArt.Save(folder, "CardFarmhouse", 192, 192, null, c =>
        {
            House(c, new SKColor(0xFFD9A23F));
            InterfaceArt.Shape(c, new SKColor(0xFFF0CB63), 128, 176, 132, 144, 152, 122, 172, 144, 178, 176);
            InterfaceArt.Shape(c, new SKColor(0xFFD2A640), 152, 176, 152, 122, 172, 144, 178, 176);
        });
        InterfaceArt.Save(folder, "CardWeavers", 192, 192, null, c =>
        {
            House(c, new SKColor(0xFF5B83BF));
            using var line = InterfaceArt.Line(dark, 4);
            c.DrawLine(112, 136, 180, 128, line);
            c.DrawLine(180, 122, 180, 176, line);
            InterfaceArt.Shape(c, new SKColor(0xFFC8463C), 118, 136, 142, 133, 142, 164, 118, 168);
            InterfaceArt.Shape(c, new SKColor(0xFFE8B95A), 148, 132, 172, 129, 172, 158, 148, 162);
        });
    }

    /// <param name="points">The corners of a broad line, each as x and y.</param>
    private static void Stroke(SKCanvas c, float width, params float[] points)
    {
        using var line = InterfaceArt.Line(new SKColor(0xFFF4E9CF), width);
        for (var i = 2; i < points.Length; i += 2)
            c.DrawLine(points[i - 2], points[i - 1], points[i], points[i + 1], line);
    }

    private static void Hammer(SKCanvas c)
    {
        c.RotateDegrees(38, 48, 48);
        using (var handle = InterfaceArt.Line(timber, 11))
            c.DrawLine(48, 36, 48, 88, handle);
        InterfaceArt.Shape(c, steel, 20, 12, 68, 12, 82, 24, 68, 38, 20, 38);
        InterfaceArt.Shape(c, steelShade, 20, 26, 80, 26, 68, 38, 20, 38);
    }

    /// <summary>Seen from its corner, with the door in front.</summary>
    private static void House(SKCanvas c, SKColor roof)
    {
        using (var ground = InterfaceArt.Plain(new SKColor(0x50304020)))
            c.DrawOval(98, 170, 88, 14, ground);
        InterfaceArt.Shape(c, plaster, 28, 172, 28, 102, 64, 58, 100, 102, 100, 172);
        InterfaceArt.Shape(c, shade, 100, 172, 100, 100, 168, 88, 168, 158);
        using (var beam = InterfaceArt.Line(timber, 6))
        {
            c.DrawLine(31, 104, 97, 104, beam);
            c.DrawLine(31, 104, 31, 169, beam);
            c.DrawLine(98, 104, 98, 169, beam);
        }
        InterfaceArt.Shape(c, dark, 51, 172, 51, 134, 64, 122, 77, 134, 77, 172);
        InterfaceArt.Shape(c, lamp, 120, 138, 120, 116, 146, 112, 146, 133);
        InterfaceArt.Shape(c, InterfaceArt.Darker(roof, 0.7f), 64, 44, 64, 60, 24, 110, 14, 104);
        InterfaceArt.Shape(c, InterfaceArt.Darker(roof, 0.85f), 64, 44, 64, 60, 104, 112, 112, 106);
        InterfaceArt.Shape(c, roof, 64, 44, 136, 34, 182, 92, 112, 106);
        using var tile = InterfaceArt.Line(InterfaceArt.Darker(roof, 0.85f), 3);
        for (var i = 1; i < 4; i++)
            c.DrawLine(64 + i * 12, 44 + i * 15.5f, 136 + i * 11.5f, 34 + i * 14.5f, tile);
    }
}
