using System;
using System.Diagnostics.CodeAnalysis;

namespace Brimhold.Engine;

public enum ScrollMovement
{
    /// <summary>The content goes anywhere.</summary>
    Unrestricted = 0,
    /// <summary>The content can be pulled over its edge and springs back.</summary>
    Elastic = 1,
    Clamped = 2,
}

public enum BarVisibility
{
    Permanent,
    /// <summary>Hidden while everything can be seen.</summary>
    AutoHide,
    /// <summary>Its room then goes to the viewport, which must be stretched over the scroll view.</summary>
    AutoHideAndExpand,
}

/// <summary>Shows a part of its content and lets the player drag it, with a glide after a flick.</summary>
[Needs(typeof(RectTransform))]
public partial class ScrollView : Behaviour, IPrepareDrag, IBeginDrag, IDrag, IEndDrag, IScroll
{
    private const float SlowestGlide = 2;

    [Stored] private RectTransform? content;
    [Stored] private RectTransform? viewport;
    [Stored] private bool horizontal = true;
    [Stored] private bool vertical = true;
    [Stored] private ScrollMovement movement = ScrollMovement.Elastic;
    [Stored] private float elasticity = 0.1f;
    [Stored] private bool inertia = true;
    [Stored] private float deceleration = 0.135f;
    [Stored] private float wheelStep = 80;

    private readonly Vector3[] corners = new Vector3[4];
    private bool isDragging;

    /// <summary>The pointer that drags: the latest of several.</summary>
    private long dragger;
    private Vector2 grabbedAt, contentAtGrab;

    /// <summary>Where the drag last put the content.</summary>
    private Vector2 draggedTo;
    private Vector2 wheelWay;
    private Vector2 lastPlace;
    private Rect view, extent;
    private Rect toldView, toldExtent;

    /// <summary>The normalized position, raised in the late update: after moves by the player, by the glide, and by code.</summary>
    public UiEvent<Vector2> PositionChanged { get; } = new();

    public RectTransform RectTransform => (RectTransform)Transform;

    /// <summary>What is moved.</summary>
    public RectTransform? Content { get => content; set => content = value; }

    /// <summary>The window that the content is seen through; the object's own rectangle unless set.</summary>
    [AllowNull]
    public RectTransform Viewport { get => viewport ? viewport : RectTransform; set => viewport = value; }

    public bool Horizontal { get => horizontal; set => horizontal = value; }

    public bool Vertical { get => vertical; set => vertical = value; }

    public ScrollMovement Movement { get => movement; set => movement = value; }

    /// <summary>About how many seconds the way back from beyond the edge takes.</summary>
    public float Elasticity { get => elasticity; set => elasticity = value; }

    /// <summary>Whether the content glides on after a flick.</summary>
    public bool Inertia { get => inertia; set => inertia = value; }

    /// <summary>The share of its speed that a glide has left after one second.</summary>
    public float Deceleration { get => deceleration; set => deceleration = value; }

    /// <summary>Units for each notch of the wheel.</summary>
    public float WheelStep { get => wheelStep; set => wheelStep = value; }

    /// <summary>Units per second, signed, during a drag and a glide; 0 when code has moved the content.</summary>
    public Vector2 Velocity { get; set; }

    /// <summary>The content is still on the way that the wheel has asked for.</summary>
    public bool FollowsWheel => wheelWay.SqrLength > 0;

    /// <summary>(0, 0) shows the lower left of the content, (1, 1) the upper right.</summary>
    public Vector2 NormalizedPosition
    {
        get => new(HorizontalPosition, VerticalPosition);
        set
        {
            HorizontalPosition = value.x;
            VerticalPosition = value.y;
        }
    }

    /// <summary>0 is the left end.</summary>
    public float HorizontalPosition { get => PositionOn(RectAxis.Horizontal); set => MoveTo(RectAxis.Horizontal, value); }

    /// <summary>1 is the top.</summary>
    public float VerticalPosition { get => PositionOn(RectAxis.Vertical); set => MoveTo(RectAxis.Vertical, value); }

    public void StopMovement()
    {
        Velocity = default;
        wheelWay = default;
    }

    /// <summary>Scrolls until a part of the content is wholly in view, with half as much of what comes next, as far as there is room.</summary>
    public void Reveal(RectTransform part)
    {
        if (!content)
            return;
        Measure();
        part.GetWorldCorners(corners);
        var toView = Viewport.WorldToLocal;
        Vector2 a = (Vector2)toView.MultiplyPoint3x4(corners[0]), b = (Vector2)toView.MultiplyPoint3x4(corners[2]);
        var (min, max) = (Vector2.Min(a, b), Vector2.Max(a, b));
        var room = Vector2.Max(Vector2.Min((max - min) / 2, (view.Size - (max - min)) / 2), default);
        Velocity = default;
        wheelWay = Vector2.Max(view.Min - min + room, default) + Vector2.Min(view.Max - max - room, default);
    }

    /// <summary>The same at once, so that what comes next is there: many lists have only the rows that are in view.</summary>
    internal void RevealNow(RectTransform part)
    {
        Reveal(part);
        var way = wheelWay;
        wheelWay = default;
        if (way.SqrLength == 0)
            return;
        Place(content!.AnchoredPosition + way + WayBack(way));
        TellPosition();
    }

    /// <summary>A press stops the glide.</summary>
    public virtual void OnDragPrepared(PointerEvent e)
    {
        if (e.Button == 0)
            StopMovement();
    }

    public virtual void OnDragBegan(PointerEvent e)
    {
        if (e.Button != 0 || !IsActiveAndEnabled || !content || !RectTools.ScreenToLocal(Viewport, e.Position, e.PressCamera, out grabbedAt))
            return;
        StopMovement();
        contentAtGrab = draggedTo = content.AnchoredPosition;
        dragger = e.PointerId;
        isDragging = true;
    }

    public virtual void OnDragged(PointerEvent e)
    {
        if (!isDragging || e.PointerId != dragger || !content || !RectTools.ScreenToLocal(Viewport, e.Position, e.PressCamera, out var point))
            return;
        Measure();
        KeepGrab();
        var place = contentAtGrab + point - grabbedAt;
        var back = WayBack(place - content.AnchoredPosition);
        place += back;
        if (movement == ScrollMovement.Elastic)
            place -= new Vector2(Stretch(back.x, view.width), Stretch(back.y, view.height));
        Place(place);
        draggedTo = content.AnchoredPosition;
    }

    public virtual void OnDragEnded(PointerEvent e)
    {
        if (e.PointerId == dragger)
            isDragging = false;
    }

    public virtual void OnScrolled(PointerEvent e)
    {
        if (!IsActiveAndEnabled || !content)
            return;
        // A wheel has one direction: in a view that only goes sideways it moves that way.
        var way = vertical ? new Vector2(-e.Scroll.x, -e.Scroll.y) : new Vector2(e.Scroll.y - e.Scroll.x, 0);
        Velocity = default;
        wheelWay += way * wheelStep;
    }

    protected internal override void OnEnable()
    {
        ListenToBars(true);
        toldExtent = default;
        if (content)
            lastPlace = content.AnchoredPosition;
    }

    protected internal override void OnDisable()
    {
        ListenToBars(false);
        isDragging = false;
        StopMovement();
    }

    protected internal override void LateUpdate()
    {
        if (!content)
            return;
        Measure();
        // Who has followed a move by code must also hear when it is taken back at once.
        var hasNews = !IsNear(view, toldView) || !IsNear(extent, toldExtent);
        ReturnToSight();
        var seconds = Time.UnscaledDeltaTime;
        if (seconds > 0)
        {
            if (isDragging)
            {
                KeepGrab();
                FollowDrag(seconds);
            }
            else if (wheelWay.SqrLength > 0)
                FollowWheel(seconds);
            else
                Glide(seconds);
        }
        lastPlace = content.AnchoredPosition;
        Measure();
        if (!hasNews && IsNear(view, toldView) && IsNear(extent, toldExtent))
            return;
        (toldView, toldExtent) = (view, extent);
        ShowOnBars();
        TellPosition();
    }

    /// <summary>A row that has left the view may come in as another one at the other end. Nobody has chosen that.</summary>
    private void TellPosition()
    {
        var chosen = EventSystem.Current?.Selected is { } selected && selected.Transform.IsChildOf(content!) ? selected.Transform : null;
        var place = PlaceOf(chosen);
        PositionChanged.Raise(NormalizedPosition);
        if (chosen && (PlaceOf(chosen) - place).SqrLength > 1)
            EventSystem.Current?.Select(null);

        Vector3 PlaceOf(Transform? row) => row && content ? content.InverseTransformPoint(row.Position) : default;
    }

    /// <summary>
    /// Content that has become much shorter may lie wholly beyond the view. Nobody wants to wait until it has glided back.
    /// </summary>
    private void ReturnToSight()
    {
        if (IsInSight())
            return;
        // It may only seem so before a new content has its size.
        LayoutRebuilder.RebuildNow(content);
        Measure();
        if (IsInSight())
            return;
        content!.AnchoredPosition += WayBack(default);
        StopMovement();
        Measure();
    }

    private bool IsInSight()
    {
        var back = WayBack(default);
        return (back.x == 0 || MathF.Abs(back.x) < view.width) && (back.y == 0 || MathF.Abs(back.y) < view.height);
    }

    /// <summary>Where code has moved the content, the drag goes on from there, and no faster than before.</summary>
    private void KeepGrab()
    {
        var moved = content!.AnchoredPosition - draggedTo;
        contentAtGrab += moved;
        lastPlace += moved;
        draggedTo += moved;
    }

    /// <summary>The speed of the last tenth of a second counts: who holds still before letting go wants no glide.</summary>
    private void FollowDrag(float seconds)
    {
        var speed = (content!.AnchoredPosition - lastPlace) / seconds;
        Velocity = Vector2.Lerp(Velocity, speed, 1 - MathF.Exp(-20 * seconds));
    }

    private void FollowWheel(float seconds)
    {
        var step = wheelWay.Length < 1 ? wheelWay : wheelWay * (1 - MathF.Exp(-20 * seconds));
        wheelWay -= step;
        var before = content!.AnchoredPosition;
        var back = WayBack(step);
        Place(before + step + back);
        if (back.x != 0)
            wheelWay.x = 0;
        if (back.y != 0)
            wheelWay.y = 0;
        Velocity = wheelWay.SqrLength > 0 ? (content.AnchoredPosition - before) / seconds : default;
    }

    private void Glide(float seconds)
    {
        var back = WayBack(default);
        if (back == default && Velocity == default)
            return;
        var place = content!.AnchoredPosition;
        var velocity = Velocity;
        for (var axis = 0; axis < 2; axis++)
        {
            var speed = velocity[axis];
            if (movement == ScrollMovement.Elastic && back[axis] != 0)
                place[axis] = Maths.SmoothDamp(place[axis], place[axis] + back[axis], ref speed, elasticity, seconds);
            else if (inertia)
                place[axis] += (speed *= MathF.Pow(deceleration, seconds)) * seconds;
            else
                speed = 0;
            velocity[axis] = MathF.Abs(speed) < SlowestGlide ? 0 : speed;
            if (velocity[axis] == 0 && movement == ScrollMovement.Elastic)
                place[axis] += WayBack(place - content.AnchoredPosition)[axis];
        }
        if (movement == ScrollMovement.Clamped)
        {
            var over = WayBack(place - content.AnchoredPosition);
            place += over;
            velocity = new Vector2(over.x == 0 ? velocity.x : 0, over.y == 0 ? velocity.y : 0);
        }
        Velocity = velocity;
        Place(place);
    }

    private void Place(Vector2 place)
    {
        var now = content!.AnchoredPosition;
        if (!horizontal)
            place.x = now.x;
        if (!vertical)
            place.y = now.y;
        if (place != now)
            content.AnchoredPosition = place;
    }

    /// <summary>Where the content lies in the viewport. What is smaller than the view counts as large as it, grown from its pivot.</summary>
    private void Measure()
    {
        view = Viewport.Rect;
        content!.GetWorldCorners(corners);
        var toView = Viewport.WorldToLocal;
        var (min, max) = (new Vector2(float.MaxValue, float.MaxValue), new Vector2(float.MinValue, float.MinValue));
        foreach (var corner in corners)
        {
            var point = (Vector2)toView.MultiplyPoint3x4(corner);
            min = Vector2.Min(min, point);
            max = Vector2.Max(max, point);
        }
        var spare = Vector2.Max(view.Size - (max - min), default);
        min -= spare * content.Pivot;
        max += spare * (Vector2.One - content.Pivot);
        extent = Rect.MinMax(min.x, min.y, max.x, max.y);
    }

    /// <summary>How the content, moved by that much, would have to go back so that it covers the view.</summary>
    private Vector2 WayBack(Vector2 moved)
    {
        if (movement == ScrollMovement.Unrestricted)
            return default;
        return new Vector2(
            horizontal ? WayBack(extent.XMin + moved.x, extent.XMax + moved.x, view.XMin, view.XMax) : 0,
            vertical ? WayBack(extent.YMin + moved.y, extent.YMax + moved.y, view.YMin, view.YMax) : 0);
    }

    /// <summary>A canvas that moves in the world brings rounding, but no news.</summary>
    private static bool IsNear(Rect a, Rect b)
    {
        var (low, high) = (a.Min - b.Min, a.Max - b.Max);
        return MathF.Max(MathF.Max(MathF.Abs(low.x), MathF.Abs(low.y)), MathF.Max(MathF.Abs(high.x), MathF.Abs(high.y))) < 0.01f;
    }

    private static float WayBack(float min, float max, float viewMin, float viewMax)
    {
        const float rounding = 0.001f;
        if (min > viewMin + rounding)
            return viewMin - min;
        return max < viewMax - rounding ? viewMax - max : 0;
    }

    /// <summary>The further the content is pulled over its edge, the less it follows; it never gets further than the view is long.</summary>
    private static float Stretch(float way, float length) =>
        way == 0 || length <= 0 ? 0 : (1 - 1 / (MathF.Abs(way) * 0.55f / length + 1)) * length * MathF.Sign(way);

    private float PositionOn(RectAxis axis)
    {
        if (!content)
            return 0;
        Measure();
        var hidden = (extent.Size - view.Size)[(int)axis];
        if (hidden <= 0.01f)
            return axis == RectAxis.Vertical ? 1 : 0;
        return (view.Min - extent.Min)[(int)axis] / hidden;
    }

    private void MoveTo(RectAxis axis, float position)
    {
        if (!content || float.IsNaN(position))
            return;
        Measure();
        var hidden = (extent.Size - view.Size)[(int)axis];
        var way = (view.Min - extent.Min)[(int)axis] - position * hidden;
        if (MathF.Abs(way) < 0.01f)
            return;
        var place = content.AnchoredPosition;
        place[(int)axis] += way;
        content.AnchoredPosition = place;
    }
}
