using System;
using Brimhold.Engine;
using Quarn.Modular.UI;

namespace Brimhold.Toolkit.Ui;

/// <summary>
/// Places a rectangle (the target, as a rule a tip) beside another one (the anchor) and keeps it on the screen. It is exact for targets
/// that are anchored to the middle of a parent which lies as the canvas does.
/// </summary>
public static class UIAnchorHelper
{
    /// <summary>Units between the edge of the screen and what was pushed back from beyond it.</summary>
    private const float Margin = 20;

    /// <summary>Where the target goes, seen from the anchor: three rows of three.</summary>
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

    /// <summary>At corners: edges that lie on one line instead of touching, on that axis.</summary>
    public enum AlignmentMirror
    {
        None,
        Mirror_X,
        Mirror_Y,
    }

    /// <param name="ignoreChild">Only the rectangles themselves have a size, not what hangs out of them.</param>
    public static void AnchorTo(
        RectTransform target, RectTransform? anchor, Transform canvas, Alignment alignment, AlignmentMirror mirror, Vector2 offset, bool ignoreChild)
    {
        if (!anchor || target == anchor)
            return;
        var bounds = RectTools.RelativeBounds(canvas, anchor);
        var half = ignoreChild ? target.Rect.Size / 2 : (Vector2)RectTools.RelativeBounds(canvas, target).Extents;
        var anchorHalf = ignoreChild ? anchor.Rect.Size / 2 : (Vector2)bounds.Extents;
        target.AnchoredPosition = offset + (Vector2)bounds.Center
            - GetAlignmentOffset(anchorHalf.x, anchorHalf.y, alignment, mirror, true)
            - GetAlignmentOffset(half.x, half.y, alignment, mirror, false)
            + half * (target.Pivot * 2 - Vector2.One);
    }

    /// <summary>The same, and the target stays on the screen.</summary>
    /// <returns>The alignment that was asked for.</returns>
    public static Alignment AnchorToCorrect(
        RectTransform target, RectTransform? anchor, Transform canvas, Alignment alignment, AlignmentMirror mirror, Vector2 offset, bool ignoreChild)
    {
        AnchorTo(target, anchor, canvas, alignment, mirror, offset, ignoreChild);
        SetUIInsideArea(target, ignoreChild);
        return alignment;
    }

    /// <inheritdoc cref="AnchorToCorrect"/>
    public static void AnchorToCorrectEx(
        RectTransform target, RectTransform? anchor, Transform canvas, Alignment alignment, AlignmentMirror mirror, Vector2 offset, bool ignoreChild) =>
        AnchorToCorrect(target, anchor, canvas, alignment, mirror, offset, ignoreChild);

    /// <summary>Pushes the target back onto the part of the window that screens use.</summary>
    public static void SetUIInsideArea(RectTransform target, bool ignoreChild)
    {
        if (!UIRoot.HasInstance() || UIRoot.Instance.SafeAreaCenterTf is not { IsDestroyed: false } area)
            return;
        var bounds = ignoreChild ? target.GetBounds() : RectTools.RelativeBounds(UIRoot.Instance.Transform, target);
        var room = area.GetBounds();
        // A screen that uses the whole of a wide window takes the masks away.
        if (UIRoot.Instance.AreMasksHidden && area.Parent is RectTransform window)
            room = new Bounds(window.Rect.Center, window.Rect.Size);
        target.AnchoredPosition += CheckBoundsInArea(bounds, room);
    }

    /// <returns>How far the bounds must move to lie in the area. What is larger than the area begins at its lower left.</returns>
    public static Vector2 CheckBoundsInArea(Bounds bounds, Bounds area) => new(
        WayInside(bounds.Min.x, bounds.Max.x, area.Min.x, area.Max.x),
        WayInside(bounds.Min.y, bounds.Max.y, area.Min.y, area.Max.y));

    /// <summary>The way from where a rectangle would touch the anchor's middle to its own.</summary>
    /// <param name="x">Half the width.</param>
    /// <param name="y">Half the height.</param>
    public static Vector2 GetAlignmentOffset(float x, float y, Alignment alignment, AlignmentMirror mirror, bool isAnchor)
    {
        if (!Enum.IsDefined(alignment))
            return default;
        var (row, column) = ((int)alignment / 3 - 1, 1 - (int)alignment % 3);
        if (row != 0 && column != 0)
        {
            if (!Enum.IsDefined(mirror))
                return default;
            if (mirror == AlignmentMirror.Mirror_X && !isAnchor)
                x = -x;
            if (mirror == AlignmentMirror.Mirror_Y && isAnchor)
                y = -y;
        }
        return new Vector2(x * column, y * row);
    }

    /// <summary>The alignment on the other side, for bounds that stick out of an area about the origin.</summary>
    /// <param name="correct">Whether it went from above to below or back.</param>
    public static Alignment CorrectAlignment(Bounds bounds, Rect area, Alignment alignment, out bool correct)
    {
        var (row, column) = ((int)alignment / 3, (int)alignment % 3);
        correct = true;
        if (bounds.Min.y < area.YMin)
            return (Alignment)column;
        if (bounds.Max.y > area.height / 2)
            return (Alignment)(column + 6);
        correct = false;
        if (bounds.Min.x < area.XMin)
            return (Alignment)(row * 3 + 2);
        return bounds.Max.x > area.width / 2 ? (Alignment)(row * 3) : alignment;
    }

    /// <summary>The screen in units of the interface, about the origin.</summary>
    public static Rect GetScreenRect(CanvasScaler scaler)
    {
        var scale = scaler.Match == 1 ? scaler.ReferenceSize.y / Screen.Height : scaler.ReferenceSize.x / Screen.Width;
        return new Rect(scale * (-Screen.Width / 2), scale * (-Screen.Height / 2), scale * Screen.Width, scale * Screen.Height);
    }

    /// <inheritdoc cref="GetScreenRect"/>
    /// <param name="component">On the object of the canvas scaler.</param>
    public static Rect GetScreenRectCom(Component component) => component.GetComponent<CanvasScaler>() is { } scaler ? GetScreenRect(scaler) : default;

    /// <summary>The screen in pixels, about the origin.</summary>
    public static Bounds GetScreenBounds() => new(default, new Vector3(Screen.Width, Screen.Height, 0));

    private static float WayInside(float min, float max, float areaMin, float areaMax)
    {
        if (min < areaMin)
            return areaMin - min + Margin;
        return max > areaMax ? areaMax - max - Margin : 0;
    }
}
