using System;

namespace Brimhold.Engine;

/// <summary>How a root canvas lies on the screen's pixels, and the way from the world into its space.</summary>
/// <param name="pixelsPerUnit">0 for a canvas in the world, which has no fixed place on the screen.</param>
/// <param name="origin">The pixel place of the canvas's centre.</param>
/// <param name="isParallel">Elements before or behind the canvas's plane are seen as if they lay in it.</param>
internal readonly struct PixelGrid(Matrix4x4 toCanvas, float pixelsPerUnit, Vector2 origin, bool isParallel)
{
    /// <summary>Half a pixel rounds down, and so does what falls short of it by a rounding error.</summary>
    private const float Half = 0.5f - 1 / 256f;

    public readonly Matrix4x4 ToCanvas = toCanvas;
    public readonly bool IsParallel = isParallel;

    /// <summary>Moves an upright element of its own size by less than a pixel so that its picture stays crisp.</summary>
    public void Fit(CanvasElement element, ref Matrix4x4 matrix)
    {
        if (pixelsPerUnit <= 0 || Math.Abs(matrix.m01) > 1e-4f || Math.Abs(matrix.m10) > 1e-4f)
            return;
        if (element.Fit == PixelFit.Pivot)
        {
            // Enlarged glyphs are made for their size on the screen, too; smaller ones aren't.
            if (matrix.m11 < 1 - 1e-4f)
                return;
            matrix.m03 = Snap(matrix.m03, origin.x);
            matrix.m13 = Snap(matrix.m13, origin.y);
            return;
        }
        if (!IsOne(matrix.m00) || !IsOne(matrix.m11))
            return;
        var rect = element.Transform.Rect;
        FitAxis(rect.XMin, rect.XMax, origin.x, ref matrix.m00, ref matrix.m03);
        FitAxis(rect.YMin, rect.YMax, origin.y, ref matrix.m11, ref matrix.m13);
    }

    private static bool IsOne(float scale) => Math.Abs(scale - 1) < 1e-4f;

    private void FitAxis(float min, float max, float start, ref float scale, ref float offset)
    {
        var length = max - min;
        if (length <= 0)
            return;
        var from = Snap(min + offset, start);
        var to = Snap(max + offset, start);
        // A thin line must not vanish between two pixels.
        if (to <= from)
            to = from + 1 / pixelsPerUnit;
        scale = (to - from) / length;
        offset = from - min * scale;
    }

    private float Snap(float place, float start) => (MathF.Floor(place * pixelsPerUnit + start + Half) - start) / pixelsPerUnit;
}
