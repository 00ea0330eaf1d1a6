using System;
using Brimhold.Formats.Bundles;

namespace Brimhold.Engine;

/// <summary>Textures and sprites: decoded in the background, handed to the graphics card when they are first drawn.</summary>
internal static class PictureAsset
{
    /// <summary>How the texture is sampled, as <c>name.import.json</c> states it.</summary>
    private struct Sampling
    {
        public TextureFilter filter;
        public TextureWrap wrap;
        public bool mips;
    }

    private struct Cut
    {
        public Texture2D? texture;
        public Rect rect;
        public Vector2 pivot;
        public Vector4 border;
        public float pixelsPerUnit;
    }

    public static EngineObject? Build(AssetSlot slot, object data)
    {
        var sampling = new Sampling { filter = TextureFilter.Linear, wrap = TextureWrap.Clamp };
        var start = slot.Reader().Value(ref sampling, (byte[])data);
        var texture = new Texture2D(1, 1, TextureFormat.Rgba8, sampling.mips) { Filter = sampling.filter, Wrap = sampling.wrap };
        return texture.LoadImage(((byte[])data).AsSpan(start)) ? texture : throw new DamagedBundleException("the picture can't be decoded");
    }

    public static EngineObject? BuildSprite(AssetSlot slot, object data)
    {
        var cut = new Cut { pivot = new Vector2(0.5f, 0.5f), pixelsPerUnit = 100 };
        slot.Reader().Value(ref cut, (byte[])data);
        if (cut.texture is not { } texture)
            return null;
        var whole = new Rect(0, 0, texture.Width, texture.Height);
        var rect = cut.rect.width > 0 && cut.rect.height > 0 ? cut.rect.Intersect(whole) : whole;
        return Sprite.Create(texture, rect, cut.pivot, cut.pixelsPerUnit > 0 ? cut.pixelsPerUnit : 100, cut.border);
    }
}
