using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>Lets pointers meet the graphics of the canvas beside it. A nested canvas needs a raycaster of its own.</summary>
[Needs(typeof(Canvas))]
public class GraphicRaycaster : Raycaster
{
    /// <summary>How far an element of a screen overlay may come forward and still be touched.</summary>
    private const float OverlayDepth = 100000;

    private Canvas? canvas;

    public Canvas Canvas => canvas ??= GetComponent<Canvas>()!;

    public override Camera? EventCamera => Canvas.EventCamera;

    /// <summary>The nearest canvas that brings its own place in the drawing order.</summary>
    public Canvas SortingCanvas
    {
        get
        {
            var at = Canvas;
            while (!at.OverrideSorting && !at.IsRoot)
                at = at.Transform.Parent!.GetComponentInParent<Canvas>()!;
            return at;
        }
    }

    public override void Raycast(PointerEvent pointer, List<PointerHit> hits)
    {
        if (!Canvas || !Canvas.IsActiveAndEnabled)
            return;
        var camera = EventCamera;
        var point = new Vector3(pointer.Position.x, pointer.Position.y, 0);
        var ray = camera ? camera.ScreenPointToRay(point) : new Ray(point - Vector3.Forward * OverlayDepth, Vector3.Forward);
        var sorting = SortingCanvas;
        var graphics = Canvas.Graphics;
        for (var i = graphics.Count - 1; i >= 0; i--)
        {
            var graphic = graphics[i];
            if (!graphic.IsActiveAndEnabled || !graphic.RaycastTarget || !Meets(ray, graphic.RectTransform) || !graphic.HitTest(pointer.Position, camera))
                continue;
            hits.Add(new PointerHit
            {
                GameObject = graphic.GameObject,
                Raycaster = this,
                Distance = camera ? Vector3.Dot(camera.Transform.Forward, graphic.Transform.Position - camera.Transform.Position) : 0,
                SortingLayer = sorting.SortingLayer,
                SortingOrder = sorting.SortingOrder,
            });
        }
    }

    /// <summary>Sorts out nearly all graphics before the hit tests, each of which would start from the screen again.</summary>
    private static bool Meets(in Ray ray, RectTransform rect)
    {
        var toLocal = rect.WorldToLocal;
        var origin = toLocal.MultiplyPoint3x4(ray.Origin);
        var way = toLocal.MultiplyVector(ray.Direction);
        var distance = -origin.z / way.z;
        return distance >= 0 && rect.Rect.Contains(new Vector2(origin.x + way.x * distance, origin.y + way.y * distance));
    }
}
