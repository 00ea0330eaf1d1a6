using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>Distances from the four edges, in whole units.</summary>
public struct Padding(int left, int right, int top, int bottom)
{
    public int left = left;
    public int right = right;
    public int top = top;
    public int bottom = bottom;

    public readonly int Horizontal => left + right;

    public readonly int Vertical => top + bottom;
}

/// <summary>Places the active children of its object. They are then tied to its upper left corner.</summary>
[Needs(typeof(RectTransform))]
public abstract class LayoutGroup : Behaviour, ILayoutElement, ILayoutController
{
    [Stored] private Padding padding;
    [Stored] private TextAnchor childAlignment;

    /// <summary>The children that take part, as of the last measuring.</summary>
    protected List<RectTransform> Children { get; } = [];

    // By axis, as of the last measuring.
    private Vector2 min;
    private Vector2 preferred;
    private Vector2 flexible;

    public Padding Padding
    {
        get => padding;
        set => Set(ref padding, value);
    }

    public TextAnchor ChildAlignment
    {
        get => childAlignment;
        set => Set(ref childAlignment, value);
    }

    public RectTransform RectTransform => (RectTransform)Transform;

    public virtual float MinWidth => min.x;

    public virtual float PreferredWidth => preferred.x;

    public virtual float FlexibleWidth => flexible.x;

    public virtual float MinHeight => min.y;

    public virtual float PreferredHeight => preferred.y;

    public virtual float FlexibleHeight => flexible.y;

    public virtual int LayoutPriority => 0;

    /// <summary>Overriding classes call this first: it collects the children.</summary>
    public virtual void CalculateHorizontal()
    {
        Children.Clear();
        var transform = Transform;
        for (var i = 0; i < transform.ChildCount; i++)
        {
            if (transform.GetChild(i) is RectTransform child && child.GameObject.ActiveSelf && !IsIgnored(child.GameObject))
                Children.Add(child);
        }
    }

    public abstract void CalculateVertical();

    public abstract void LayoutHorizontal();

    public abstract void LayoutVertical();

    protected internal override void OnSwitchedOn() => LayoutRebuilder.Mark(RectTransform);

    protected internal override void OnSwitchedOff() => LayoutRebuilder.Mark(RectTransform);

    protected void MarkDirty()
    {
        if (IsActiveAndEnabled)
            LayoutRebuilder.Mark(RectTransform);
    }

    protected void Set<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        MarkDirty();
    }

    /// <summary>Answers the group above, for one axis.</summary>
    protected void SetWishes(RectAxis axis, float minimum, float preference, float flexibility)
    {
        min[(int)axis] = minimum;
        preferred[(int)axis] = preference;
        flexible[(int)axis] = flexibility;
    }

    protected float PaddingAlong(RectAxis axis) => axis == RectAxis.Horizontal ? padding.Horizontal : padding.Vertical;

    /// <summary>0 at the left or top, 1 at the right or bottom.</summary>
    protected float Alignment(RectAxis axis) => axis == RectAxis.Horizontal ? (int)childAlignment % 3 * 0.5f : (int)childAlignment / 3 * 0.5f;

    /// <summary>Where a content of that length begins, measured from the left or the top.</summary>
    protected float StartOf(RectAxis axis, float contentLength)
    {
        var spare = RectTransform.Rect.Size[(int)axis] - contentLength - PaddingAlong(axis);
        return (axis == RectAxis.Horizontal ? padding.left : padding.top) + spare * Alignment(axis);
    }

    /// <summary>Places a child along one axis, measured from the left or the top.</summary>
    protected static void PlaceChild(RectTransform child, RectAxis axis, float position, float size, float scale = 1)
    {
        var index = (int)axis;
        var (min, max, delta, place) = (child.AnchorMin, child.AnchorMax, child.SizeDelta, child.AnchoredPosition);
        var corner = axis == RectAxis.Horizontal ? 0 : 1;
        min[index] = max[index] = corner;
        delta[index] = size;
        place[index] = axis == RectAxis.Horizontal
            ? position + size * child.Pivot.x * scale
            : -position - size * (1 - child.Pivot.y) * scale;
        child.AnchorMin = min;
        child.AnchorMax = max;
        child.SizeDelta = delta;
        child.AnchoredPosition = place;
    }

    private static bool IsIgnored(GameObject child)
    {
        for (var i = 0; i < child.ComponentCount; i++)
        {
            if (child.ComponentAt(i) is ILayoutIgnorer { IgnoreLayout: true } && child.ComponentAt(i).isOn)
                return true;
        }
        return false;
    }
}
