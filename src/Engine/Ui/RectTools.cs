using System;

namespace Brimhold.Engine;

/// <summary>Conversions between the screen and UI rectangles. A screen point is in pixels from the lower left; no camera means a screen overlay.</summary>
public static class RectTools
{
    private static readonly Vector3[] corners = new Vector3[4];

    /// <returns>false when the point sees no part of the rectangle's plane.</returns>
    public static bool ScreenToLocal(RectTransform rect, Vector2 screenPoint, Camera? camera, out Vector2 local)
    {
        var hit = ScreenToWorld(rect, screenPoint, camera, out var world);
        var at = hit ? rect.InverseTransformPoint(world) : default;
        local = new Vector2(at.x, at.y);
        return hit;
    }

    /// <returns>false when the point sees no part of the rectangle's plane.</returns>
    public static bool ScreenToWorld(RectTransform rect, Vector2 screenPoint, Camera? camera, out Vector3 world)
    {
        world = default;
        var normal = rect.Forward;
        var position = rect.Position;
        Vector3 origin, direction;
        if (camera)
        {
            var ray = camera.ScreenPointToRay(new Vector3(screenPoint.x, screenPoint.y, 0));
            (origin, direction) = (ray.Origin, ray.Direction);
        }
        else
        {
            // The overlay has no eye point: it is seen along z from any distance.
            (origin, direction) = (new Vector3(screenPoint.x, screenPoint.y, 0), Vector3.Forward);
        }
        var slope = Vector3.Dot(normal, direction);
        if (MathF.Abs(slope) < 1e-6f)
            return false;
        var distance = Vector3.Dot(normal, position - origin) / slope;
        if (camera && distance < 0)
            return false;
        world = origin + direction * distance;
        return true;
    }

    /// <summary>The screen point at which a place of the world is seen.</summary>
    public static Vector2 WorldToScreen(Camera? camera, Vector3 world)
    {
        var seen = camera ? camera.WorldToScreen(world) : world;
        return new Vector2(seen.x, seen.y);
    }

    public static bool Contains(RectTransform rect, Vector2 screenPoint, Camera? camera = null) =>
        ScreenToLocal(rect, screenPoint, camera, out var local) && rect.Rect.Contains(local);

    /// <summary>The box around a rectangle and all active ones below it, in the space of another transform.</summary>
    public static Bounds RelativeBounds(Transform space, Transform target)
    {
        var min = new Vector3(float.PositiveInfinity, float.PositiveInfinity, float.PositiveInfinity);
        var max = -min;
        Enclose(target, space.WorldToLocal, ref min, ref max);
        return min.x <= max.x ? Bounds.MinMax(min, max) : default;
    }

    public static Bounds RelativeBounds(Transform target) => RelativeBounds(target, target);

    private static void Enclose(Transform at, in Matrix4x4 toSpace, ref Vector3 min, ref Vector3 max)
    {
        if (at is RectTransform rect)
        {
            rect.GetWorldCorners(corners);
            foreach (var corner in corners)
            {
                var point = toSpace.MultiplyPoint3x4(corner);
                min = Vector3.Min(min, point);
                max = Vector3.Max(max, point);
            }
        }
        for (var i = 0; i < at.ChildCount; i++)
        {
            var child = at.GetChild(i);
            if (child.GameObject.ActiveSelf)
                Enclose(child, toSpace, ref min, ref max);
        }
    }
}
