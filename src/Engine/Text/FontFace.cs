using System;
using System.Collections.Generic;
using SkiaSharp;

namespace Brimhold.Engine;

/// <summary>A glyph of one typeface with its measures in em, which hold for every size.</summary>
internal sealed class FontGlyph(FontFace face, ushort index, float advance, SKRect box)
{
    private static int lastId;

    public readonly FontFace Face = face;
    public readonly ushort Index = index;
    /// <summary>Numbers all glyphs of all typefaces.</summary>
    public readonly int Id = ++lastId;
    public readonly float Advance = advance;
    /// <summary>The drawn part, from the origin to the right and upwards. Empty for blanks.</summary>
    public readonly float Left = box.Left, Right = box.Right, Bottom = -box.Bottom, Top = -box.Top;

    public bool IsBlank => Right <= Left;
}

/// <summary>One typeface of the system, or of a font file. Widths are those of the unhinted outlines, so lines break alike at every scale.</summary>
internal sealed class FontFace
{
    private const float MeasureSize = 1024;

    /// <summary>CBDT, COLR and sbix.</summary>
    private static readonly uint[] colorTables = [0x43424454, 0x434F4C52, 0x73626978];

    private static readonly Dictionary<(string family, FontStyle style), FontFace?> systemFaces = [];

    private readonly Dictionary<ushort, FontGlyph> glyphs = [];
    private readonly SKTypeface typeface;
    private readonly bool embolden;
    private readonly SKFont measure;
    private SKFont? drawing;
    private HarfBuzzSharp.Font? shaping;

    public FontFace(SKTypeface typeface, FontStyle style)
    {
        this.typeface = typeface;
        embolden = style.HasFlag(FontStyle.Bold) && typeface.FontWeight < (int)SKFontStyleWeight.SemiBold;
        var skew = style.HasFlag(FontStyle.Italic) && typeface.FontSlant == SKFontStyleSlant.Upright ? -0.2f : 0;
        measure = new SKFont(typeface, MeasureSize, 1, skew) { Hinting = SKFontHinting.None, LinearMetrics = true, Embolden = embolden };
        var metrics = measure.Metrics;
        Ascent = -metrics.Ascent / MeasureSize;
        Descent = (metrics.Descent + metrics.Leading) / MeasureSize;
        IsColored = Array.Exists(colorTables, table => typeface.GetTableSize(table) > 0);
    }

    public float Ascent { get; }

    public float Descent { get; }

    /// <summary>Whether its glyphs are pictures with colours of their own.</summary>
    public bool IsColored { get; }

    /// <returns>null when the system has no such family.</returns>
    public static FontFace? OfSystem(string family, FontStyle style)
    {
        if (systemFaces.TryGetValue((family, style), out var face))
            return face;
        var typeface = SKFontManager.Default.MatchFamily(family, SkiaStyle(style));
        face = typeface == null ? null : new FontFace(typeface, style);
        systemFaces.Add((family, style), face);
        return face;
    }

    /// <returns>A face of whatever family of the system has the character, or null.</returns>
    public static FontFace? ForCharacter(int character, FontStyle style)
    {
        var typeface = SKFontManager.Default.MatchCharacter(null, SkiaStyle(style), ["zh-Hans", "en"], character);
        return typeface == null ? null : OfSystem(typeface.FamilyName, style) is { } face && face.Has(character) ? face : new FontFace(typeface, style);
    }

    public bool Has(int character) => measure.GetGlyph(character) != 0;

    /// <returns>null when the typeface lacks the character.</returns>
    public FontGlyph? Find(int character)
    {
        var index = measure.GetGlyph(character);
        return index == 0 ? null : Glyph(index);
    }

    /// <returns>The one glyph that stands for all of these characters together; null when there is none.</returns>
    public FontGlyph? FindWhole(ReadOnlySpan<char> characters)
    {
        shaping ??= OpenForShaping();
        using var buffer = new HarfBuzzSharp.Buffer { Flags = HarfBuzzSharp.BufferFlags.RemoveDefaultIgnorables };
        buffer.AddUtf16(characters);
        buffer.GuessSegmentProperties();
        shaping.Shape(buffer);
        var found = buffer.GetGlyphInfoSpan();
        return found.Length == 1 && found[0].Codepoint != 0 ? Glyph((ushort)found[0].Codepoint) : null;
    }

    private unsafe HarfBuzzSharp.Font OpenForShaping()
    {
        using var stream = typeface.OpenStream(out var index);
        var bytes = new byte[stream.Length];
        stream.Read(bytes, bytes.Length);
        fixed (byte* data = bytes)
        {
            // A copy of its own: a blob made from a stream points to memory that the runtime moves, and the process ends at some later text.
            using var blob = new HarfBuzzSharp.Blob((nint)data, bytes.Length, HarfBuzzSharp.MemoryMode.Duplicate);
            using var face = new HarfBuzzSharp.Face(blob, index);
            return new HarfBuzzSharp.Font(face);
        }
    }

    /// <summary>The sign for a character that no font has.</summary>
    public FontGlyph Missing => Glyph(0);

    private FontGlyph Glyph(ushort index)
    {
        if (glyphs.TryGetValue(index, out var glyph))
            return glyph;
        float[] widths = [0];
        SKRect[] boxes = [default];
        measure.GetGlyphWidths([index], widths, boxes, null);
        var box = boxes[0];
        glyph = new FontGlyph(this, index, widths[0] / MeasureSize,
            new SKRect(box.Left / MeasureSize, box.Top / MeasureSize, box.Right / MeasureSize, box.Bottom / MeasureSize));
        glyphs.Add(index, glyph);
        return glyph;
    }

    /// <summary>The typeface set up for drawing at a size in pixels; valid until the next call.</summary>
    public SKFont ForDrawing(float size)
    {
        // Hinting aligns the horizontal strokes to pixels and leaves the widths alone.
        drawing ??= new SKFont(typeface, size, 1, measure.SkewX)
        {
            Hinting = SKFontHinting.Slight,
            Edging = SKFontEdging.Antialias,
            Embolden = embolden,
        };
        drawing.Size = size;
        return drawing;
    }

    private static SKFontStyle SkiaStyle(FontStyle style) => style switch
    {
        FontStyle.Bold => SKFontStyle.Bold,
        FontStyle.Italic => SKFontStyle.Italic,
        FontStyle.BoldItalic => SKFontStyle.BoldItalic,
        _ => SKFontStyle.Normal,
    };
}
