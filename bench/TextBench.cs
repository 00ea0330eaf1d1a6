/*
 * Times the text generator on one line and on a wrapped paragraph, and once more with the mesh
 * made from the result. The other side only asks the font for glyph widths of the same text. Both
 * sides repeat their work 200 times per measured action, and the generator and the mesh are reused
 * throughout.
 */
using System;
using Brimhold.Engine;
using SkiaSharp;

namespace Brimhold.Bench;

/// <summary>Laying out texts, against asking the font library for nothing but the widths of their glyphs.</summary>
public static class TextBench
{
    private const int Rounds = 200;
    private const string Line = "March 12,450 troops to the Iron Gate, arriving in 02:31";

    public static void Run()
    {
        using var host = new EngineHost(new HostOptions { Graphics = false });
        using var font = new SKFont(SKFontManager.Default.MatchFamily("Noto Sans"), 24);
        var generator = new TextGenerator();
        // Ten lines of 55 characters and nine spaces between them: 559 characters.
        var paragraph = string.Join(' ', System.Linq.Enumerable.Repeat(Line, 10));
        var settings = new TextSettings { FontSize = 24, Overflow = true };
        Against("One line, laid out", Line, () => generator.Populate(Line, settings, new Vector2(2000, 40)));
        Against("A paragraph, wrapped", paragraph, () => generator.Populate(paragraph, settings, new Vector2(400, 400)));
        var mesh = new MeshBuilder();
        Against("One line, laid out and made into a mesh", Line, () =>
        {
            generator.Populate(Line, settings, new Vector2(2000, 40));
            // The mesh is reused, so without this it would hold the lines of earlier repeats too.
            mesh.Clear();
            generator.AddTo(mesh);
        });

        void Against(string what, string text, Action work)
        {
            // Made once per comparison, so the font's side isn't charged for memory.
            var widths = new float[text.Length];
            Measure.Ratio(what, () => Repeat(work), () => Repeat(() => font.GetGlyphWidths(text, widths, [], null)), 51);
        }
    }

    private static void Repeat(Action work)
    {
        for (var i = 0; i < Rounds; i++)
            work();
    }
}
