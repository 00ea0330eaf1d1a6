using Brimhold.Formats.Bundles;

namespace Brimhold.Engine;

/// <summary>Textures and sprites: decoded in the background, handed to the graphics card when they are first drawn.</summary>
internal static class PictureAsset
{
    private sealed record Decoded(byte[] Packed, (byte[] Pixels, int Width, int Height)? Picture);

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

    public static object Decode(byte[] data, PackedNames names)
    {
        var input = new PackedInput(data);
        input.Skip(input.Tag(), names);
        return new Decoded(data, PictureFile.Decode(input.Bytes(input.Left)));
    }

    public static EngineObject? Build(AssetSlot slot, object data)
    {
        var (packed, picture) = (Decoded)data;
        if (picture is not { } pixels)
            throw new DamagedBundleException("the picture can't be decoded");
        var sampling = new Sampling { filter = TextureFilter.Linear, wrap = TextureWrap.Clamp };
        slot.Reader().Value(ref sampling, packed);
        var texture = new Texture2D(1, 1, TextureFormat.Rgba8, sampling.mips) { Filter = sampling.filter, Wrap = sampling.wrap };
        texture.Adopt(pixels.Pixels, pixels.Width, pixels.Height, TextureFormat.Rgba8);
        return texture;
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
