/*
 * Builds a fan of triangles around the pivot, with the middle of the texture's visible part at its
 * centre.
 */
using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>Shows a texture in a circle, for portraits.</summary>
public class UIDynamicCircleRawImage : UIDynamicRawImage
{
    /// <summary>How many straight edges the circle has.</summary>
    public int segements = 30;

    protected override void BuildMesh(MeshBuilder builder)
    {
        if (!Texture)
            return;
        var count = Math.Max(3, segements);
        // The centre lies on the pivot, so a width of 100 with the pivot at 0.5 gives a radius of
        // 50.
        var radius = RectTransform.Rect.width * RectTransform.Pivot.x;
        var (uv, color) = (UvRect, Color);
        builder.AddVertex(Vector3.Zero, color, uv.Center);
        for (var i = 0; i < count; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / count);
            builder.AddVertex(new Vector3(radius * cos, radius * sin, 0), color, uv.Center + new Vector2(cos * uv.width / 2, sin * uv.height / 2));
        }
        for (var i = 1; i < count; i++)
            builder.AddTriangle(i, 0, i + 1);
        // Closes the circle from the last rim vertex to the first.
        builder.AddTriangle(count, 0, 1);
    }
}
