using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>The nine places of a content in its box, row by row.</summary>
public enum Anchor
{
    UpperLeft,
    UpperCenter,
    UpperRight,
    MiddleLeft,
    MiddleCenter,
    MiddleRight,
    LowerLeft,
    LowerCenter,
    LowerRight,
}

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

/// <summary>Places the children of its object. Measuring goes from the leaves up, placing from the root down, widths before heights.</summary>
[Needs(typeof(RectTransform))]
public abstract class LayoutGroup : Behaviour, ILayoutElement, ILayoutController
{
    [Stored] private Padding padding;
    [Stored] private Anchor childAlignment;

    public Padding Padding { get => padding; set => Set(ref padding, value); }

    public Anchor ChildAlignment { get => childAlignment; set => Set(ref childAlignment, value); }

    public RectTransform RectTransform => (RectTransform)Transform;

    public virtual float MinWidth => -1;
    public virtual float PreferredWidth => -1;
    public virtual float FlexibleWidth => -1;
    public virtual float MinHeight => -1;
    public virtual float PreferredHeight => -1;
    public virtual float FlexibleHeight => -1;
    public virtual int LayoutPriority => 0;

    public abstract void CalculateHorizontal();

    public abstract void CalculateVertical();

    public abstract void LayoutHorizontal();

    public abstract void LayoutVertical();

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
}
