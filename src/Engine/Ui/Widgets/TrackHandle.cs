using System;

namespace Brimhold.Engine;

/// <summary>Where the value grows to.</summary>
public enum TrackDirection
{
    LeftToRight,
    RightToLeft,
    BottomToTop,
    TopToBottom,
}

/// <summary>What a slider and a scroll bar share: a handle that a pointer moves along its parent, the track.</summary>
public abstract class TrackHandle : Selectable, IPrepareDrag, IDrag
{
    [Stored] private RectTransform? handle;
    [Stored] private TrackDirection direction;

    private float grabbedAt;

    /// <summary>Its anchors are set by the value.</summary>
    public RectTransform? Handle
    {
        get => handle;
        set
        {
            handle = value;
            Place();
        }
    }

    public TrackDirection Direction
    {
        get => direction;
        set
        {
            direction = value;
            Place();
        }
    }

    /// <summary>0 to 1 along the track.</summary>
    protected abstract float Position { get; set; }

    /// <summary>How much of the track the handle covers; 0 for a handle of its own size.</summary>
    protected virtual float Share => 0;

    /// <summary>How far an arrow key moves the handle.</summary>
    protected virtual float Step => 0.1f;

    protected virtual RectTransform? Track => handle ? handle.Parent as RectTransform : null;

    protected RectAxis Axis => direction < TrackDirection.BottomToTop ? RectAxis.Horizontal : RectAxis.Vertical;

    private bool IsReversed => direction is TrackDirection.RightToLeft or TrackDirection.TopToBottom;

    public virtual void OnDragPrepared(PointerEvent e) => e.UsesThreshold = false;

    public override void OnPressed(PointerEvent e)
    {
        base.OnPressed(e);
        if (!Takes(e) || !TryFind(e, out var place))
            return;
        // Who takes the handle beside its middle doesn't move it.
        grabbedAt = place - Middle;
        if (handle && Math.Abs(grabbedAt) <= handle.Rect.Size[(int)Axis] / Track!.Rect.Size[(int)Axis] / 2)
            return;
        grabbedAt = 0;
        MoveTo(place);
    }

    public virtual void OnDragged(PointerEvent e)
    {
        if (Takes(e) && TryFind(e, out var place))
            MoveTo(place - grabbedAt);
    }

    public override void OnMoved(MoveEvent e)
    {
        var (axis, sign) = e.Direction switch
        {
            MoveDirection.Left => (RectAxis.Horizontal, -1),
            MoveDirection.Right => (RectAxis.Horizontal, 1),
            MoveDirection.Down => (RectAxis.Vertical, -1),
            _ => (RectAxis.Vertical, 1),
        };
        if (axis != Axis || !IsInteractable())
            base.OnMoved(e);
        else
            Position = Maths.Clamp01(Position + Step * (IsReversed ? -sign : sign));
    }

    protected internal override void OnEnable()
    {
        base.OnEnable();
        Place();
    }

    /// <summary>Brings everything that shows the value to its place.</summary>
    protected virtual void Place()
    {
        var start = Position * (1 - Share);
        if (handle)
            Span(handle, start, start + Share);
    }

    /// <summary>Ties a rectangle to a part of its parent, measured along the track.</summary>
    protected void Span(RectTransform rect, float from, float to)
    {
        if (IsReversed)
            (from, to) = (1 - to, 1 - from);
        var (min, max) = (rect.AnchorMin, rect.AnchorMax);
        min[(int)Axis] = from;
        max[(int)Axis] = to;
        rect.AnchorMin = min;
        rect.AnchorMax = max;
    }

    private float Middle => Position * (1 - Share) + Share / 2;

    private bool Takes(PointerEvent e) => e.Button == 0 && IsActiveAndEnabled && IsInteractable();

    private void MoveTo(float middle)
    {
        if (Share < 1)
            Position = Maths.Clamp01((middle - Share / 2) / (1 - Share));
    }

    private bool TryFind(PointerEvent e, out float place)
    {
        place = 0;
        if (!Track || !RectTools.ScreenToLocal(Track, e.Position, e.PressCamera, out var local))
            return false;
        var rect = Track.Rect;
        var length = rect.Size[(int)Axis];
        if (length <= 0)
            return false;
        place = (local - rect.Min)[(int)Axis] / length;
        if (IsReversed)
            place = 1 - place;
        return true;
    }
}
