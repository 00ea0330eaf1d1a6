/*
 * Makes rectangles and components under a parent and measures them from that parent's lower left
 * corner.
 */
namespace Brimhold.Engine.Tests.Ui;

/// <summary>Short ways to make UI objects for tests.</summary>
internal static class UiBuilder
{
    public static Canvas Canvas(string name = "Canvas") => new GameObject(name, typeof(Canvas)).GetComponent<Canvas>()!;

    public static RectTransform Rect(Component parent, string name = "Rect", params System.Type[] components)
    {
        // RectTransform comes first, so that the object has one before the other components are
        // added.
        var made = new GameObject(name, [typeof(RectTransform), .. components]);
        // False keeps the local values instead of the place in the world.
        made.Transform.SetParent(parent.Transform, false);
        return (RectTransform)made.Transform;
    }

    /// <summary>
    /// The component is added last, when parent, place and size are already set.
    /// </summary>
    public static T Add<T>(Component parent, Vector2 position = default, Vector2? size = null) where T : Component
    {
        var rect = Rect(parent, typeof(T).Name);
        rect.AnchoredPosition = position;
        rect.SizeDelta = size ?? new Vector2(100, 100);
        return rect.GameObject.AddComponent<T>();
    }

    /// <summary>The rectangle in the space of a parent, from its lower left corner.</summary>
    public static Rect In(this RectTransform rect, RectTransform parent)
    {
        // The bounds count from the parent's pivot. Taking off its XMin and YMin moves the origin
        // to the corner: with XMin at -100, 110 becomes 210.
        var bounds = RectTools.RelativeBounds(parent, rect);
        return Brimhold.Engine.Rect.MinMax(
            bounds.Min.x - parent.Rect.XMin, bounds.Min.y - parent.Rect.YMin, bounds.Max.x - parent.Rect.XMin, bounds.Max.y - parent.Rect.YMin);
    }
}
