using System;
using System.Collections.Generic;
using SkiaSharp;

namespace Brimhold.Engine;

/// <summary>
/// A family of glyphs. Characters that it lacks come from the system's other fonts, so that every language appears.
/// </summary>
public sealed partial class Font : EngineObject
{
    public const string BuiltInName = "Arial.ttf";

    /// <summary>The text families that look well together, in order of preference; each brings its own scripts.</summary>
    private static readonly string[] families =
    [
        "Noto Sans", "Noto Sans CJK SC", "Noto Sans Thai", "Noto Sans Arabic", "Noto Sans Hebrew", "Noto Sans Devanagari",
        "Noto Sans Symbols", "Noto Sans Symbols2", "Noto Sans Math", "DejaVu Sans",
    ];

    private static readonly Dictionary<string, Font> known = new(StringComparer.OrdinalIgnoreCase);
    private static bool toldOfNone;

    /// <summary>Faces by style: the font's own, then the preferred families, then what the system found for single characters.</summary>
    private readonly List<FontFace>[] faces = new List<FontFace>[4];
    private readonly int[] nextFamily = new int[4];
    private readonly Dictionary<int, FontGlyph>[] glyphs = [[], [], [], []];
    private readonly SKTypeface? file;
    private readonly string? family;

    private Font(string name, string? family, SKTypeface? file)
    {
        Name = name;
        this.family = family;
        this.file = file;
        if (file != null)
        {
            // A font file brings a design of its own, with its own room for a line.
            var own = Faces(FontStyle.Normal)[0];
            Ascent = own.Ascent;
            Descent = own.Descent;
        }
    }

    /// <summary>The built-in font, which also goes by the name <c>Arial.ttf</c>.</summary>
    public static Font Default => Find(BuiltInName)!;

    /// <summary>
    /// Height above and below the base line, in em. The same for all fonts of the system,
    /// so that boxes have one size on every machine, whatever fonts it has.
    /// </summary>
    public float Ascent { get; } = 0.93f;

    public float Descent { get; } = 0.24f;

    public float LineHeight => Ascent + Descent;

    /// <returns>The built-in font or a font of the system by its family name; null when there is none.</returns>
    public static Font? Find(string name)
    {
        if (known.TryGetValue(name, out var font) && font != null)
            return font;
        var builtIn = name.Equals(BuiltInName, StringComparison.OrdinalIgnoreCase);
        if (!builtIn && FontFace.OfSystem(name, FontStyle.Normal) == null)
            return null;
        return known[name] = new Font(name, builtIn ? null : name, null);
    }

    /// <summary>A font from the bytes of a TrueType or OpenType file.</summary>
    /// <returns>null when they are none.</returns>
    public static Font? FromFile(string name, ReadOnlySpan<byte> bytes)
    {
        using var data = SKData.CreateCopy(bytes);
        return SKTypeface.FromData(data) is { } typeface ? new Font(name, null, typeface) : null;
    }

    /// <summary>Whether the font itself or a fallback of it can draw the character.</summary>
    public bool HasCharacter(char character) => Glyph(character, FontStyle.Normal).Index != 0;

    /// <summary>Never null: a character that no font has gets the sign for that.</summary>
    internal FontGlyph Glyph(int character, FontStyle style)
    {
        var known = glyphs[(int)style];
        if (!known.TryGetValue(character, out var glyph))
            known.Add(character, glyph = Search(character, style) ?? Faces(style)[0].Missing);
        return glyph;
    }

    private FontGlyph? Search(int character, FontStyle style)
    {
        var candidates = Faces(style);
        for (var i = 0; i < candidates.Count || AddFamily(candidates, style); i++)
        {
            if (candidates[i].Find(character) is { } glyph)
                return glyph;
        }
        if (FontFace.ForCharacter(character, style) is not { } other)
            return null;
        candidates.Add(other);
        return other.Find(character);
    }

    /// <summary>At least one. More are opened when a character needs them.</summary>
    private List<FontFace> Faces(FontStyle style)
    {
        if (faces[(int)style] is { } ready)
            return ready;
        ready = faces[(int)style] = [];
        if (file != null)
            ready.Add(new FontFace(file, style));
        else if (family != null && FontFace.OfSystem(family, style) is { } own)
            ready.Add(own);
        if (ready.Count == 0 && !AddFamily(ready, style))
            ready.Add(LastResort(style));
        return ready;
    }

    /// <summary>A machine without any of the families mostly has a font of some kind.</summary>
    private static FontFace LastResort(FontStyle style)
    {
        var face = new FontFace(SKTypeface.Default, style);
        if (!face.Has('a') && !toldOfNone)
            EngineLog.Error($"This system has no fonts, so no text can be seen. A family such as {families[0]} must be installed");
        toldOfNone |= !face.Has('a');
        return face;
    }

    /// <returns>false when all the preferred families that the system has are there already.</returns>
    private bool AddFamily(List<FontFace> to, FontStyle style)
    {
        ref var next = ref nextFamily[(int)style];
        while (next < families.Length)
        {
            if (FontFace.OfSystem(families[next++], style) is not { } face)
                continue;
            to.Add(face);
            return true;
        }
        return false;
    }
}
