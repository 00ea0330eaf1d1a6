using System;

namespace Brimhold.Engine;

/// <summary>A rectangle of a texture, as images and sprite renderers show it.</summary>
public sealed class Sprite : EngineObject
{
    private Sprite(Texture2D texture, Rect rect, Vector2 pivot, float pixelsPerUnit, Vector4 border)
    {
        Texture = texture;
        Rect = rect;
        Pivot = pivot;
        PixelsPerUnit = pixelsPerUnit;
        Border = border;
    }

    public Texture2D Texture { get; }

    /// <summary>In pixels from the texture's lower left.</summary>
    public Rect Rect { get; }

    /// <summary>0 to 1 within the rectangle.</summary>
    public Vector2 Pivot { get; }

    /// <summary>Widths in pixels that don't stretch: left, bottom, right, top.</summary>
    public Vector4 Border { get; }

    public float PixelsPerUnit { get; }

    /// <summary>Left, bottom, right, top of the whole rectangle in texture coordinates.</summary>
    public Vector4 OuterUv => Inset(default);

    /// <summary>The same without the borders.</summary>
    public Vector4 InnerUv => Inset(Border);

    public static Sprite Create(Texture2D texture, Rect rect, Vector2 pivot, float pixelsPerUnit = 100, Vector4 border = default)
    {
        ArgumentNullException.ThrowIfNull(texture);
        if (!(pixelsPerUnit > 0))
            throw new ArgumentOutOfRangeException(nameof(pixelsPerUnit));
        return new Sprite(texture, rect, pivot, pixelsPerUnit, border) { Name = texture.Name };
    }

    private Vector4 Inset(Vector4 by)
    {
        float width = Texture.Width, height = Texture.Height;
        return new Vector4(
            (Rect.x + by.x) / width,
            (Rect.y + by.y) / height,
            (Rect.x + Rect.width - by.z) / width,
            (Rect.y + Rect.height - by.w) / height);
    }
}
