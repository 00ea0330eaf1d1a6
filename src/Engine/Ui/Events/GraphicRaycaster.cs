using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>Lets pointers meet the graphics of the canvas beside it. Nested canvases need one of their own.</summary>
[Needs(typeof(Canvas))]
public class GraphicRaycaster : Raycaster
{
    private Canvas? canvas;

    public Canvas Canvas => canvas ??= GetComponent<Canvas>()!;

    public override Camera? EventCamera => Canvas.EventCamera;

    public override void Raycast(PointerEvent pointer, List<PointerHit> hits)
    {
    }
}
