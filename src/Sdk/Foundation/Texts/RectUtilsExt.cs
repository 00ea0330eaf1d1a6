using System;
using Brimhold.Engine;

namespace Brimhold.Sdk.Foundation.Texts;

/// <summary>Tests with rectangles that forgive what rounding does: three decimals count.</summary>
public static class RectUtilsExt
{
    public static float Round(float value) => (int)(value * 1000) / 1000f;

    public static bool ApproximatelyRounded(float a, float b)
    {
        (a, b) = (Round(a), Round(b));
        return Math.Abs(b - a) < Math.Max(0.000001f * Math.Max(Math.Abs(a), Math.Abs(b)), 8 * float.Epsilon);
    }

    /// <summary>All four edges belong to the rectangle.</summary>
    public static bool ContainsInclusive(Rect rect, Vector2 point) => IsWithin(point.x, rect.XMin, rect.XMax) && IsWithin(point.y, rect.YMin, rect.YMax);

    private static bool IsWithin(float value, float low, float high) =>
        (value >= low && value <= high) || ApproximatelyRounded(value, low) || ApproximatelyRounded(value, high);
}
