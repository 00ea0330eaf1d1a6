using SkiaSharp;

namespace Brimhold.Art;

/// <summary>Paper, buttons and boxes for the platform's agreement panels. What bears dark text is gold or parchment, the rest blue.</summary>
internal static class AgreementArt
{
    private const string Sliced = """{ "pixelsPerUnit": 200, "border": { "x": 38, "y": 38, "z": 38, "w": 38 } }""" + "\n";

    private static readonly SKColor parchment = new(0xFFFBF3DE), parchmentDeep = new(0xFFE2D0A8), gold = new(0xFFF2CB74), goldDeep = new(0xFFB98534),
        blue = new(0xFF5877AE), blueDeep = new(0xFF33496F), night = new(0xFF2B3A56), nightDeep = new(0xFF1B2436);

    public static void Write(string folder)
    {
        Button(folder, "agree_pure_enable", gold, goldDeep);
        Button(folder, "agree_pure_unable", new SKColor(0xFF4A566C), new SKColor(0xFF364156));
        Button(folder, "europe_bottom_one", blue, blueDeep);
        Button(folder, "unselect_bg", parchment, parchmentDeep);
        InterfaceArt.Save(folder, "agreement_sign_select_bg_yellow_g", 96, 96, Sliced, c =>
        {
            InterfaceArt.Raised(c, night, nightDeep);
            using var edge = InterfaceArt.Line(gold, 4);
            c.DrawRoundRect(4, 4, 88, 80, 24, 24, edge);
        });
        InterfaceArt.Save(folder, "agreement_sign_paper_yellow_g", 96, 96, Sliced, c => Sheet(c, parchment, new SKColor(0xFFF0E2C2)));
        InterfaceArt.Save(folder, "agreement_sign_box_yellow_g", 96, 96, null, c => Sheet(c, SKColors.White, parchment));
        InterfaceArt.Save(folder, "agreement_sign_tick_yellow_g", 96, 96, null, c =>
        {
            using var line = InterfaceArt.Line(new SKColor(0xFF3F7A45), 13);
            c.DrawLine(25, 50, 42, 67, line);
            c.DrawLine(42, 67, 73, 30, line);
        });
    }

    private static void Button(string folder, string name, SKColor top, SKColor bottom) =>
        InterfaceArt.Save(folder, $"agreement_sign_{name}_yellow_g", 96, 96, Sliced, c => InterfaceArt.Raised(c, top, bottom));

    private static void Sheet(SKCanvas c, SKColor top, SKColor bottom)
    {
        using (var paper = InterfaceArt.Fill(top, bottom, 96))
            c.DrawRoundRect(2, 2, 92, 92, 16, 16, paper);
        using var edge = InterfaceArt.Line(goldDeep, 4);
        c.DrawRoundRect(4, 4, 88, 88, 14, 14, edge);
    }
}
