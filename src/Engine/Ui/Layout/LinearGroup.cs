using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>Lays its children out in one line.</summary>
public abstract class LinearGroup : LayoutGroup
{
    [Stored] private float spacing;
    [Stored] private bool childControlWidth = true;
    [Stored] private bool childControlHeight = true;
    [Stored] private bool childForceExpandWidth = true;
    [Stored] private bool childForceExpandHeight = true;
    [Stored] private bool childScaleWidth;
    [Stored] private bool childScaleHeight;
    [Stored] private bool reverse;

    public float Spacing { get => spacing; set => Set(ref spacing, value); }

    /// <summary>The group sets the children's widths; otherwise it only places them.</summary>
    public bool ChildControlWidth { get => childControlWidth; set => Set(ref childControlWidth, value); }

    public bool ChildControlHeight { get => childControlHeight; set => Set(ref childControlHeight, value); }

    /// <summary>Children share spare width even when none asks for it.</summary>
    public bool ChildForceExpandWidth { get => childForceExpandWidth; set => Set(ref childForceExpandWidth, value); }

    public bool ChildForceExpandHeight { get => childForceExpandHeight; set => Set(ref childForceExpandHeight, value); }

    /// <summary>The children's own scale counts for the room that they take.</summary>
    public bool ChildScaleWidth { get => childScaleWidth; set => Set(ref childScaleWidth, value); }

    public bool ChildScaleHeight { get => childScaleHeight; set => Set(ref childScaleHeight, value); }

    /// <summary>The last child comes first.</summary>
    public bool Reverse { get => reverse; set => Set(ref reverse, value); }

    protected abstract RectAxis Line { get; }

    public override void CalculateHorizontal()
    {
        base.CalculateHorizontal();
        Measure(RectAxis.Horizontal);
    }

    public override void CalculateVertical() => Measure(RectAxis.Vertical);

    public override void LayoutHorizontal() => Place(RectAxis.Horizontal);

    public override void LayoutVertical() => Place(RectAxis.Vertical);

    private readonly record struct Wish(float Min, float Preferred, float Flexible, float Scale);

    /// <summary>By axis: what each child asked for when it was measured last.</summary>
    private readonly List<Wish>[] wishes = [[], []];

    private Wish Ask(RectTransform child, RectAxis axis)
    {
        var horizontal = axis == RectAxis.Horizontal;
        var scale = !(horizontal ? childScaleWidth : childScaleHeight) ? 1 : horizontal ? child.LocalScale.x : child.LocalScale.y;
        var controls = horizontal ? childControlWidth : childControlHeight;
        var flexible = controls ? LayoutSizes.Flexible(child, axis) : 0;
        if (horizontal ? childForceExpandWidth : childForceExpandHeight)
            flexible = Math.Max(flexible, 1);
        if (controls)
            return new Wish(LayoutSizes.Min(child, axis), LayoutSizes.Preferred(child, axis), flexible, scale);
        var size = child.Rect.Size[(int)axis];
        return new Wish(size, size, flexible, scale);
    }

    private void Measure(RectAxis axis)
    {
        float min = 0, preferred = 0, flexible = 0;
        wishes[(int)axis].Clear();
        foreach (var child in Children)
        {
            var wish = Ask(child, axis);
            wishes[(int)axis].Add(wish);
            if (axis == Line)
            {
                min += wish.Min * wish.Scale + spacing;
                preferred += wish.Preferred * wish.Scale + spacing;
                flexible += wish.Flexible * wish.Scale;
            }
            else
            {
                min = Math.Max(min, wish.Min * wish.Scale);
                preferred = Math.Max(preferred, wish.Preferred * wish.Scale);
                flexible = Math.Max(flexible, wish.Flexible * wish.Scale);
            }
        }
        if (axis == Line && Children.Count > 0)
        {
            min -= spacing;
            preferred -= spacing;
        }
        var padding = PaddingAlong(axis);
        SetWishes(axis, min + padding, Math.Max(min, preferred) + padding, flexible);
    }

    private void Place(RectAxis axis)
    {
        if (axis == Line)
            PlaceInLine(axis);
        else
            PlaceAcross(axis);
    }

    private void PlaceAcross(RectAxis axis)
    {
        var room = RectTransform.Rect.Size[(int)axis] - PaddingAlong(axis);
        for (var i = 0; i < wishes[(int)axis].Count; i++)
        {
            var wish = wishes[(int)axis][i];
            var length = Math.Clamp(room, wish.Min, Math.Max(wish.Min, wish.Flexible > 0 ? room : wish.Preferred));
            PlaceInSlot(Children[i], axis, StartOf(axis, length * wish.Scale), length, wish.Scale);
        }
    }

    private void PlaceInLine(RectAxis axis)
    {
        var (min, preferred, flexible) = axis == RectAxis.Horizontal
            ? (MinWidth, PreferredWidth, FlexibleWidth)
            : (MinHeight, PreferredHeight, FlexibleHeight);
        var size = RectTransform.Rect.Size[(int)axis];
        var spare = size - preferred;
        var position = spare > 0 && flexible <= 0 ? StartOf(axis, preferred - PaddingAlong(axis)) : StartOf(axis, size - PaddingAlong(axis));
        var share = spare > 0 && flexible > 0 ? spare / flexible : 0;
        // Between the smallest and the preferred size all children give way alike.
        var ease = preferred > min ? Maths.Clamp01((size - min) / (preferred - min)) : 0;
        var count = wishes[(int)axis].Count;
        for (var i = 0; i < count; i++)
        {
            var index = reverse ? count - 1 - i : i;
            var wish = wishes[(int)axis][index];
            var length = wish.Min + (wish.Preferred - wish.Min) * ease + wish.Flexible * share;
            PlaceInSlot(Children[index], axis, position, length, wish.Scale);
            position += length * wish.Scale + spacing;
        }
    }

    /// <summary>A child whose size is its own business stands in its slot as the alignment says.</summary>
    private void PlaceInSlot(RectTransform child, RectAxis axis, float position, float length, float scale)
    {
        if (axis == RectAxis.Horizontal ? childControlWidth : childControlHeight)
        {
            PlaceChild(child, axis, position, length, scale);
            return;
        }
        var own = child.Rect.Size[(int)axis];
        PlaceChild(child, axis, position + (length - own) * scale * Alignment(axis), own, scale);
    }
}

public class HorizontalGroup : LinearGroup
{
    protected override RectAxis Line => RectAxis.Horizontal;
}

public class VerticalGroup : LinearGroup
{
    protected override RectAxis Line => RectAxis.Vertical;
}
