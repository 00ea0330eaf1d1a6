using System;

namespace Brimhold.Engine;

/// <summary>Conversions between the screen and UI rectangles. A screen point is in pixels from the lower left; no camera means a screen overlay.</summary>
public static class RectTools
{
    /// <returns>false when the ray through the point misses the rectangle's plane.</returns>
    public static bool ScreenToLocal(RectTransform rect, Vector2 screenPoint, Camera? camera, out Vector2 local) => throw new NotImplementedException();

    /// <returns>false when the ray through the point misses the rectangle's plane.</returns>
    public static bool ScreenToWorld(RectTransform rect, Vector2 screenPoint, Camera? camera, out Vector3 world) => throw new NotImplementedException();

    public static Vector2 WorldToScreen(Camera? camera, Vector3 world) => throw new NotImplementedException();

    public static bool Contains(RectTransform rect, Vector2 screenPoint, Camera? camera) => throw new NotImplementedException();

    /// <summary>The box around a rectangle and all rectangles below it, in the space of another transform.</summary>
    public static Bounds RelativeBounds(Transform space, Transform target) => throw new NotImplementedException();

    public static Bounds RelativeBounds(Transform target) => RelativeBounds(target, target);
}
