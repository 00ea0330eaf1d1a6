using System;

namespace Brimhold.Engine;

/// <summary>White shapes with smooth edges for widgets that bring no pictures of their own. Two pixels make one UI unit.</summary>
public static class WidgetShapes
{
    private const float PixelsPerUnit = 200;

    /// <summary>A rounded rectangle whose corners keep their size when it is sliced.</summary>
    public static Sprite Box { get; } = Draw("Box", 48, 22, static p => Length(Vector2.Max(Abs(p) - new Vector2(4, 4), default)) - 19);

    /// <summary>The outline of <see cref="Box"/>.</summary>
    public static Sprite Frame { get; } = Draw("Frame", 48, 22,
        static p => MathF.Abs(Length(Vector2.Max(Abs(p) - new Vector2(4, 4), default)) - 17.5f) - 1.5f);

    public static Sprite Circle { get; } = Draw("Circle", 64, 0, static p => Length(p) - 31);

    public static Sprite CheckMark { get; } = Draw("CheckMark", 48, 0,
        static p => MathF.Min(ToLine(p, new(-13, 0), new(-4, -10)), ToLine(p, new(-4, -10), new(14, 11))) - 3.5f);

    public static Sprite ArrowDown { get; } = Draw("ArrowDown", 48, 0,
        static p => MathF.Min(ToLine(p, new(-11, 5), new(0, -6)), ToLine(p, new(0, -6), new(11, 5))) - 3);

    /// <param name="distance">How far a point, measured from the middle, lies outside the shape; negative inside.</param>
    private static Sprite Draw(string name, int size, float border, Func<Vector2, float> distance)
    {
        var pixels = new Color32[size * size];
        for (var i = 0; i < pixels.Length; i++)
        {
            var point = new Vector2(i % size + 0.5f - size / 2f, i / size + 0.5f - size / 2f);
            pixels[i] = new Color(1, 1, 1, Maths.Clamp01(0.5f - distance(point)));
        }
        var texture = new Texture2D(size, size) { Name = name, Wrap = TextureWrap.Clamp, Flags = ObjectFlags.KeepWhenUnused };
        texture.SetPixels32(pixels);
        texture.Apply();
        var sprite = Sprite.Create(texture, new Rect(0, 0, size, size), new Vector2(0.5f, 0.5f), PixelsPerUnit, new Vector4(border, border, border, border));
        sprite.Name = name;
        sprite.Flags = ObjectFlags.KeepWhenUnused;
        return sprite;
    }

    private static float ToLine(Vector2 p, Vector2 from, Vector2 to)
    {
        var line = to - from;
        return Length(p - from - line * Maths.Clamp01(Vector2.Dot(p - from, line) / line.SqrLength));
    }

    private static float Length(Vector2 v) => v.Length;

    private static Vector2 Abs(Vector2 v) => new(MathF.Abs(v.x), MathF.Abs(v.y));
}
