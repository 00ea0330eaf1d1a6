namespace Brimhold.Engine;

/// <summary>Lays rectangles out again: in the next layout phase, or now.</summary>
public static class LayoutRebuilder
{
    /// <summary>The rectangle or something that decides on its size has changed.</summary>
    public static void Mark(RectTransform? rect)
    {
    }

    /// <summary>Lays out the rectangle with all that is below it before returning.</summary>
    public static void RebuildNow(RectTransform rect)
    {
    }
}
