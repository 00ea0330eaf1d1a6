using System;

namespace Brimhold.Engine;

/// <summary>
/// A white line close around a widget, with a dark one on the widget's rim, so that it shows on any ground. It belongs to the widget,
/// so it moves, fades and vanishes with that.
/// </summary>
internal sealed class FocusRing : MaskableGraphic, ILayoutIgnorer
{
    private const int CornerPoints = 9;
    private const int Points = 4 * CornerPoints;

    // In units. Lists leave no more room between their rows, and at their sides.
    private const float Outside = 3, White = 4.5f, Dark = 2.5f, SmallestCorner = 8;

    private static readonly Color32 white = new(255, 255, 255), dark = new(16, 22, 38);

    public bool IgnoreLayout => true;

    public static FocusRing Create(Transform widget)
    {
        var made = new GameObject("Focus ring", typeof(RectTransform)) { Layer = widget.GameObject.Layer, Flags = ObjectFlags.NeverSaved };
        made.Transform.SetParent(widget, false);
        var ring = made.AddComponent<FocusRing>();
        ring.RaycastTarget = false;
        WidgetFactory.Stretch(ring, 0, 0, 0, 0);
        return ring;
    }

    /// <summary>Window and panel may get another size, and the lines stay sharp. What was copied with a marked widget isn't marked.</summary>
    protected internal override void LateUpdate()
    {
        if (EventSystem.Current?.IsMarkedBy(this) == true)
            MarkVerticesDirty();
        else
            DestroyNow(GameObject);
    }

    protected override void BuildMesh(MeshBuilder builder)
    {
        var root = Canvas!.RootCanvas;
        var scale = root.ScaleFactor * MathF.Abs(RectTransform.LossyScale.x / root.Transform.LossyScale.x);
        if (!(scale > 0)) // a panel that is about to unfold
            return;
        // Whole pixels, and half of one on each side of an edge to smooth it.
        var (outer, line, rim) = (Pixels(Outside, 1), Pixels(White, 2), Pixels(Dark, 1));
        var (rect, corner) = Shape();
        if (Element.ClipOwner is { RectTransform: var list })
        {
            // Rows may be as wide as their list, and the outermost are half seen.
            var room = outer / scale;
            Vector3 a = Transform.InverseTransformPoint(list.TransformPoint(list.Rect.Min)), b = Transform.InverseTransformPoint(list.TransformPoint(list.Rect.Max));
            Vector3 low = Vector3.Min(a, b), high = Vector3.Max(a, b); // a widget may be turned or mirrored
            rect = Rect.MinMax(MathF.Max(rect.XMin, low.x + room), MathF.Max(rect.YMin, low.y + room),
                MathF.Min(rect.XMax, high.x - room), MathF.Min(rect.YMax, high.y - room));
        }
        corner = MathF.Min(MathF.Max(corner, SmallestCorner), MathF.Min(rect.width, rect.height) / 2);
        AddLoop(outer + 0.5f, white, 0);
        AddLoop(outer - 0.5f, white, 255);
        AddLoop(outer - line + 0.5f, white, 255);
        AddLoop(outer - line - 0.5f, dark, 255);
        AddLoop(outer - line - rim + 0.5f, dark, 255);
        AddLoop(outer - line - rim - 0.5f, dark, 0);

        float Pixels(float units, float least) => MathF.Max(MathF.Round(units * scale), least);

        void AddLoop(float distance, Color32 color, byte alpha)
        {
            for (var i = 0; i < Points; i++)
            {
                var quarter = i / CornerPoints;
                var (sin, cos) = MathF.SinCos(MathF.PI / 2 * (quarter + i % CornerPoints / (CornerPoints - 1f)));
                var reach = corner + distance / scale;
                var x = (quarter is 0 or 3 ? rect.XMax - corner : rect.XMin + corner) + cos * reach;
                var y = (quarter < 2 ? rect.YMax - corner : rect.YMin + corner) + sin * reach;
                var at = builder.AddVertex(new Vector3(x, y, 0), color with { a = alpha }, default);
                if (at < Points)
                    continue;
                var next = i < Points - 1 ? at + 1 : at + 1 - Points;
                builder.AddTriangle(at - Points, at, next);
                builder.AddTriangle(next, next - Points, at - Points);
            }
        }
    }

    /// <summary>A sliced picture's border is a little wider than its round corner. What keeps its proportions is mostly a medal, or a check box.</summary>
    private (Rect Place, float Corner) Shape() => Transform.Parent!.GetComponent<Image>() switch
    {
        { Type: ImageType.Sliced, Sprite: { } sprite } image => (RectTransform.Rect, 0.7f * sprite.Border.x / image.PixelsPerUnit),
        { PreserveAspect: true, Sprite: { } sprite } image => (image.Proportioned(RectTransform.Rect, sprite), Transform.Parent.GetComponent<Toggle>() ? 0 : float.MaxValue),
        _ => (RectTransform.Rect, 0),
    };
}
