using Brimhold.Engine;

namespace Brimhold.Game.Ui;

/// <summary>Stand-in: will place a tip beside the element that it explains.</summary>
public static class UIAnchorHelper
{
    /// <summary>Where the tip goes, seen from the element.</summary>
    public enum Alignment
    {
        TopLeft,
        TopCenter,
        TopRight,
        MiddleLeft,
        MiddleCenter,
        MiddleRight,
        BottomLeft,
        BottomCenter,
        BottomRight,
    }

    public enum AlignmentMirror
    {
        None,
        Mirror_X,
        Mirror_Y,
    }

    public static Alignment AnchorToCorrect(
        RectTransform target,
        RectTransform anchor,
        Transform canvas,
        Alignment alignment,
        AlignmentMirror mirror,
        Vector2 offset,
        bool ignoreChild) => alignment;
}
