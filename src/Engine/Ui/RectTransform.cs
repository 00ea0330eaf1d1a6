using System;

namespace Brimhold.Engine;

public enum RectEdge
{
    Left,
    Right,
    Top,
    Bottom,
}

public enum RectAxis
{
    Horizontal,
    Vertical,
}

/// <summary>
/// The place of a UI element: a rectangle tied by its anchors to the rectangle above it.
/// Offsets, size delta, anchored position and local position are views of one state; setters act in the order of calls.
/// </summary>
public sealed class RectTransform : Transform
{
    [Stored] private Vector2 anchorMin = new(0.5f, 0.5f);
    [Stored] private Vector2 anchorMax = new(0.5f, 0.5f);
    [Stored] private Vector2 pivot = new(0.5f, 0.5f);
    [Stored] private Vector2 anchoredPosition;
    [Stored] private Vector2 sizeDelta = new(100, 100);

    public Vector2 AnchorMin { get => anchorMin; set => anchorMin = value; }

    public Vector2 AnchorMax { get => anchorMax; set => anchorMax = value; }

    public Vector2 Pivot { get => pivot; set => pivot = value; }

    public Vector2 AnchoredPosition { get => anchoredPosition; set => anchoredPosition = value; }

    public Vector3 AnchoredPosition3D { get; set; }

    public Vector2 SizeDelta { get => sizeDelta; set => sizeDelta = value; }

    /// <summary>The lower left corner relative to the lower left anchor.</summary>
    public Vector2 OffsetMin { get; set; }

    /// <summary>The upper right corner relative to the upper right anchor.</summary>
    public Vector2 OffsetMax { get; set; }

    /// <summary>The rectangle in the object's own space; its origin is the pivot.</summary>
    public Rect Rect => default;

    /// <summary>Fills four corners: lower left, upper left, upper right, lower right.</summary>
    public void GetWorldCorners(Vector3[] corners) => throw new NotImplementedException();

    public void GetLocalCorners(Vector3[] corners) => throw new NotImplementedException();

    /// <summary>Ties the rectangle to one edge of its parent, at that distance and with that size.</summary>
    public void PlaceByEdge(RectEdge edge, float inset, float size) => throw new NotImplementedException();

    /// <summary>Gives the rectangle that size along one axis, whatever its anchors.</summary>
    public void SetSize(RectAxis axis, float size) => throw new NotImplementedException();
}
