using System;

namespace Brimhold.Engine;

public sealed partial class TextGenerator
{
    private MeshBuilder? mesh;
    private bool meshIsCurrent, hasColors;

    /// <summary>Four for each drawn glyph, from the lower left clockwise; none for tags and blanks.</summary>
    public ReadOnlySpan<UiVertex> Vertices
    {
        get
        {
            mesh ??= new MeshBuilder();
            if (!meshIsCurrent)
            {
                mesh.Clear();
                AddTo(mesh);
                meshIsCurrent = true;
            }
            return mesh.Vertices;
        }
    }

    /// <summary>
    /// Adds the text's quads to a mesh that is drawn with <see cref="GlyphAtlas.Texture"/>; those of emoji follow and bring a texture of their own.
    /// </summary>
    public void AddTo(MeshBuilder builder)
    {
        var atlas = GlyphAtlas.Shared;
        DrawGlyphs(atlas);
        for (var i = 0; i < drawnLines; i++)
            AddLine(lineUnits[i], atlas, builder, colored: false);
        if (!hasColors)
            return;
        var texture = builder.Texture;
        builder.Texture = atlas.ColorTexture;
        for (var i = 0; i < drawnLines; i++)
            AddLine(lineUnits[i], atlas, builder, colored: true);
        builder.Texture = texture;
    }

    /// <summary>A full atlas moves to a new texture, and all glyphs of a text must lie in one: so they are drawn before any is placed.</summary>
    private void DrawGlyphs(GlyphAtlas atlas)
    {
        int version;
        var attempts = 0;
        do
        {
            version = atlas.Version;
            hasColors = false;
            for (var i = 0; i < drawnLines; i++)
            {
                for (var u = lineUnits[i].First; u < lineUnits[i].End; u++)
                {
                    if (units[u].Glyph is not { IsBlank: false } glyph)
                        continue;
                    atlas.Get(glyph, DrawingSize(units[u].Size * SeenScale), glyph.Face.IsColored);
                    hasColors |= glyph.Face.IsColored;
                }
            }
        }
        while (version != atlas.Version && ++attempts < 3);
        atlas.Upload();
    }

    private void AddLine(in LineUnits line, GlyphAtlas atlas, MeshBuilder builder, bool colored)
    {
        var scale = SeenScale;
        var (left, baseLine) = (Snap(line.Left, scale), Snap(line.BaseLine, scale));
        var x = 0f;
        for (var i = line.First; i < line.End; i++)
        {
            ref var unit = ref units[i];
            var at = x;
            x += unit.Advance;
            if (unit.Sprite > 0)
            {
                if (colored)
                    continue;
                AddSprite(sprites[unit.Sprite - 1], new Rect(left + at, baseLine - unit.Size * 0.15f, unit.Advance, unit.Size), unit.Color.a, builder);
                continue;
            }
            if (unit.Glyph is not { IsBlank: false } glyph || glyph.Face.IsColored != colored)
                continue;
            var pixels = unit.Size * scale;
            var drawn = DrawingSize(pixels);
            var picture = atlas.Get(glyph, drawn, colored);
            // Small differences in size are left out, so that texture pixels meet screen pixels.
            var stretch = pixels > drawn + 1 ? pixels / drawn : 1;
            var shift = MathF.Round(at * scale + unit.Shift.x * pixels) + picture.Left * stretch;
            // Away from the letter, so that a stacked mark never touches the one below it.
            var lift = unit.Shift.y > 0 ? MathF.Ceiling(unit.Shift.y * pixels) : MathF.Floor(unit.Shift.y * pixels);
            var bottom = lift + picture.Bottom * stretch;
            var place = new Rect(
                left + shift / scale, baseLine + bottom / scale, picture.Width * stretch / scale, picture.Height * stretch / scale);
            characters[unit.Index].Vertex = builder.VertexCount;
            builder.AddQuad(place, colored ? new Color32(255, 255, 255, unit.Color.a) : unit.Color, picture.Uv);
        }
    }

    /// <summary>Enlarged texts keep to whole sizes: panels are enlarged by any amount, and each size costs room in the atlas.</summary>
    private float DrawingSize(float pixels) => GlyphAtlas.DrawingSize(settings.Enlarged > 1 ? MathF.Round(pixels) : pixels);

    private static void AddSprite(Sprite sprite, Rect place, byte alpha, MeshBuilder builder)
    {
        var texture = builder.Texture;
        builder.Texture = sprite.Texture;
        builder.AddQuad(place, new Color32(255, 255, 255, alpha), sprite.OuterUv);
        builder.Texture = texture;
    }
}
