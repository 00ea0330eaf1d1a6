using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>An image that a pointer meets only inside the polygon on its object.</summary>
public class UIPolygonCollider2DImage : Image
{
    private PolygonCollider2D? _polygon;

    public override bool Accepts(Vector2 screenPoint, Camera? camera)
    {
        if (!_polygon)
            _polygon = GetComponent<PolygonCollider2D>();
        return PolygonHits.Contains(_polygon, RectTransform, screenPoint, camera);
    }
}

/// <summary>Lets a pointer meet the graphic of its object only inside the polygon there.</summary>
public class UIPolygonCollider2DRaycastFilter : Behaviour, IRaycastFilter
{
    private Graphic? _graphic;
    private PolygonCollider2D? _polygon;

    public bool Accepts(Vector2 screenPoint, Camera? camera)
    {
        if (!_polygon)
            _polygon = GetComponent<PolygonCollider2D>();
        return !_graphic || PolygonHits.Contains(_polygon, _graphic.RectTransform, screenPoint, camera);
    }

    protected override void Awake() => _graphic = GetComponent<Graphic>();
}

internal static class PolygonHits
{
    /// <summary>Without a polygon the whole rectangle counts.</summary>
    public static bool Contains(PolygonCollider2D? polygon, RectTransform rect, Vector2 screenPoint, Camera? camera) =>
        !polygon || (RectTools.ScreenToWorld(rect, screenPoint, camera, out var world) && polygon.Contains((Vector2)world));
}
