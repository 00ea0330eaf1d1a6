using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>Lets pointers meet the graphics of the canvas beside it. A nested canvas needs a raycaster of its own.</summary>
[Needs(typeof(Canvas))]
public class GraphicRaycaster : Raycaster
{
    private Canvas? canvas;

    public Canvas Canvas => canvas ??= GetComponent<Canvas>()!;

    public override Camera? EventCamera => Canvas.EventCamera;

    public override void Raycast(PointerEvent pointer, List<PointerHit> hits)
    {
        if (!Canvas || !Canvas.IsActiveAndEnabled)
            return;
        var camera = EventCamera;
        var sorting = SortingCanvas();
        var graphics = Canvas.Graphics;
        for (var i = graphics.Count - 1; i >= 0; i--)
        {
            var graphic = graphics[i];
            if (!graphic.IsActiveAndEnabled || !graphic.RaycastTarget || !graphic.HitTest(pointer.Position, camera))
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

    /// <summary>The nearest canvas that brings its own place in the drawing order.</summary>
    private Canvas SortingCanvas()
    {
        var at = Canvas;
        while (!at.OverrideSorting && !at.IsRoot)
            at = at.Transform.Parent!.GetComponentInParent<Canvas>()!;
        return at;
    }
}
