using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>A character as it lies in its font's texture, for those who place glyphs themselves. In pixels, measured from the base line upwards.</summary>
public struct CharacterInfo
{
    public int Advance, Size, MinX, MinY, MaxX, MaxY;
    public Vector2 UvBottomLeft, UvTopLeft, UvTopRight, UvBottomRight;
}

public sealed partial class Font
{
    private static readonly HashSet<Font> requested = [];
    private Material? material;

    static Font() => GlyphAtlas.Shared.Rebuilt += GlyphsMoved;

    /// <summary>Raised after a font's characters have moved: their texture coordinates must be asked for again.</summary>
    public static event Action<Font>? TextureRebuilt;

    /// <summary>Draws with the texture that the font's characters are in.</summary>
    public Material Material
    {
        get
        {
            if (!material)
            {
                material = new Material("UI/Default") { Name = Name, Flags = ObjectFlags.KeepWhenUnused };
                material.SetTexture("_MainTex", GlyphAtlas.Shared.Texture);
            }
            return material!;
        }
    }

    /// <summary>Makes sure that the characters are in the texture.</summary>
    public void RequestCharacters(string text, int size, FontStyle style = FontStyle.Normal)
    {
        requested.Add(this);
        foreach (var character in text)
            GlyphAtlas.Shared.Get(Glyph(character, style), GlyphAtlas.DrawingSize(size));
        GlyphAtlas.Shared.Upload();
    }

    /// <returns>false when neither this font nor a fallback has the character.</returns>
    public bool TryGetCharacter(char character, out CharacterInfo info, int size, FontStyle style = FontStyle.Normal)
    {
        requested.Add(this);
        info = default;
        if (!HasCharacter(character))
            return false;
        var glyph = Glyph(character, style);
        var picture = GlyphAtlas.Shared.Get(glyph, GlyphAtlas.DrawingSize(size));
        GlyphAtlas.Shared.Upload();
        var uv = picture.Uv;
        info = new CharacterInfo
        {
            Advance = (int)MathF.Round(glyph.Advance * size),
            Size = size,
            MinX = picture.Left,
            MinY = picture.Bottom,
            MaxX = picture.Left + picture.Width,
            MaxY = picture.Bottom + picture.Height,
            UvBottomLeft = new Vector2(uv.x, uv.y),
            UvTopLeft = new Vector2(uv.x, uv.w),
            UvTopRight = new Vector2(uv.z, uv.w),
            UvBottomRight = new Vector2(uv.z, uv.y),
        };
        return true;
    }

    internal static void Reset()
    {
        requested.Clear();
        TextureRebuilt = null;
    }

    private static void GlyphsMoved()
    {
        foreach (var font in (List<Font>)[.. requested])
        {
            font.material?.SetTexture("_MainTex", GlyphAtlas.Shared.Texture);
            foreach (var listener in Delegate.EnumerateInvocationList(TextureRebuilt))
            {
                try
                {
                    listener(font);
                }
                catch (Exception e)
                {
                    EngineLog.Exception(e, $"telling that the glyphs of {font.Name} have moved");
                }
            }
        }
    }
}
