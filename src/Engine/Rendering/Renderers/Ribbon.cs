using System;

namespace Brimhold.Engine;

/// <summary>A place on the middle line of a ribbon.</summary>
internal struct RibbonPoint
{
    public Vector3 Position;
    public float Width;
    public Color32 Color;
    /// <summary>The texture's place along the ribbon.</summary>
    public float Along;
}

/// <summary>Bands through points, turned towards whoever looks at them.</summary>
internal static class Ribbon
{
    /// <summary>Writes one quad between each two points.</summary>
    public static void Write(ReadOnlySpan<RibbonPoint> points, Camera camera, Span<QuadVertex> quads)
    {
        var eye = camera.Transform.Position;
        var ahead = camera.Orthographic ? camera.Transform.Forward : Vector3.Zero;
        var last = points.Length - 1;
        QuadVertex lower = default, upper = default;
        for (var i = 0; i <= last; i++)
        {
            ref readonly var point = ref points[i];
            var along = points[Math.Min(i + 1, last)].Position - points[Math.Max(i - 1, 0)].Position;
            var across = Vector3.Cross(along, camera.Orthographic ? ahead : point.Position - eye).Normalized * (point.Width / 2);
            var nextLower = new QuadVertex(point.Position - across, point.Color, new Vector2(point.Along, 0));
            var nextUpper = new QuadVertex(point.Position + across, point.Color, new Vector2(point.Along, 1));
            if (i > 0)
            {
                var quad = quads.Slice((i - 1) * 4, 4);
                (quad[0], quad[1], quad[2], quad[3]) = (lower, upper, nextUpper, nextLower);
            }
            (lower, upper) = (nextLower, nextUpper);
        }
    }
}
