namespace Brimhold.Engine;

public enum RectEdge
{
    Left,
    Right,
    Top,
    Bottom,
}

public enum RectAxis
{
    Horizontal,
    Vertical,
}

/// <summary>
/// The place of a UI element: a rectangle tied by its anchors to the rectangle above it.
/// Offsets, size delta, anchored position and local position are views of one state; setters act in the order of calls.
/// Size and local position follow from the parent's rectangle and are worked out when somebody asks.
/// </summary>
public sealed class RectTransform : Transform, IStoredHooks
{
    [Stored] private Vector2 anchorMin = new(0.5f, 0.5f);
    [Stored] private Vector2 anchorMax = new(0.5f, 0.5f);
    [Stored] private Vector2 pivot = new(0.5f, 0.5f);
    [Stored] private Vector2 anchoredPosition;
    [Stored] private Vector2 sizeDelta = new(100, 100);

    // Valid while the rectangle isn't stale.
    private Vector2 size;
    private Vector2 reference;
    private bool rectStale = true;

    // What the canvas above finds here when it walks its tree; all but the canvas only while switched on.
    internal Canvas? canvas;
    internal CanvasGroup? group;
    internal Mask? mask;
    internal RectMask? clip;
    internal CanvasElement? elements;

    /// <summary>The size that the object's behaviours were last told of.</summary>
    internal Vector2 toldSize = new(float.NaN, float.NaN);
    internal bool resizeQueued;
    /// <summary>The size that the last layout pass has taken account of.</summary>
    internal Vector2 laidOutSize;
    internal bool layoutQueued;
    /// <summary>A layout pass has to look at it, or at something below it.</summary>
    internal bool layoutStale = true;

    /// <summary>The lower left anchor, as a share of the parent's rectangle.</summary>
    public Vector2 AnchorMin
    {
        get => anchorMin;
        set => Change(ref anchorMin, value);
    }

    /// <summary>The upper right anchor, as a share of the parent's rectangle.</summary>
    public Vector2 AnchorMax
    {
        get => anchorMax;
        set => Change(ref anchorMax, value);
    }

    /// <summary>The point of the rectangle that is placed and turned about: (0, 0) lower left, (1, 1) upper right.</summary>
    public Vector2 Pivot
    {
        get => pivot;
        set => Change(ref pivot, value);
    }

    /// <summary>The pivot relative to the anchors.</summary>
    public Vector2 AnchoredPosition
    {
        get => anchoredPosition;
        set
        {
            if (anchoredPosition.Equals(value))
                return;
            anchoredPosition = value;
            if (!rectStale)
                Place();
            MarkStale();
        }
    }

    public Vector3 AnchoredPosition3D
    {
        get => new(anchoredPosition.x, anchoredPosition.y, localPosition.z);
        set
        {
            if (localPosition.z != value.z)
            {
                localPosition.z = value.z;
                MarkStale();
            }
            AnchoredPosition = new Vector2(value.x, value.y);
        }
    }

    /// <summary>How much larger the rectangle is than the box between its anchors.</summary>
    public Vector2 SizeDelta
    {
        get => sizeDelta;
        set => Change(ref sizeDelta, value);
    }

    /// <summary>The lower left corner relative to the lower left anchor. Setting it leaves the upper right corner where it is.</summary>
    public Vector2 OffsetMin
    {
        get => anchoredPosition - sizeDelta * pivot;
        set
        {
            var step = value - OffsetMin;
            SizeDelta -= step;
            AnchoredPosition += step * (Vector2.One - pivot);
        }
    }

    /// <summary>The upper right corner relative to the upper right anchor. Setting it leaves the lower left corner where it is.</summary>
    public Vector2 OffsetMax
    {
        get => anchoredPosition + sizeDelta * (Vector2.One - pivot);
        set
        {
            var step = value - OffsetMax;
            SizeDelta += step;
            AnchoredPosition += step * pivot;
        }
    }

    /// <summary>The rectangle in the object's own space; its origin is the pivot.</summary>
    public Rect Rect
    {
        get
        {
            if (rectStale)
                ResolveLocal();
            return new Rect(-pivot.x * size.x, -pivot.y * size.y, size.x, size.y);
        }
    }

    /// <summary>Fills four corners: lower left, upper left, upper right, lower right.</summary>
    public void GetLocalCorners(Vector3[] corners)
    {
        var rect = Rect;
        corners[0] = new Vector3(rect.XMin, rect.YMin, 0);
        corners[1] = new Vector3(rect.XMin, rect.YMax, 0);
        corners[2] = new Vector3(rect.XMax, rect.YMax, 0);
        corners[3] = new Vector3(rect.XMax, rect.YMin, 0);
    }

    /// <summary>Fills four corners: lower left, upper left, upper right, lower right.</summary>
    public void GetWorldCorners(Vector3[] corners)
    {
        GetLocalCorners(corners);
        var matrix = LocalToWorld;
        for (var i = 0; i < 4; i++)
            corners[i] = matrix.MultiplyPoint3x4(corners[i]);
    }

    /// <summary>Ties the rectangle to one edge of its parent, at that distance and with that size.</summary>
    public void PlaceByEdge(RectEdge edge, float inset, float size)
    {
        var axis = edge is RectEdge.Left or RectEdge.Right ? 0 : 1;
        var far = edge is RectEdge.Right or RectEdge.Top;
        var (min, max, delta, position) = (anchorMin, anchorMax, sizeDelta, anchoredPosition);
        min[axis] = max[axis] = far ? 1 : 0;
        delta[axis] = size;
        position[axis] = far ? -inset - size * (1 - pivot[axis]) : inset + size * pivot[axis];
        AnchorMin = min;
        AnchorMax = max;
        SizeDelta = delta;
        AnchoredPosition = position;
    }

    /// <summary>Gives the rectangle that size along one axis, whatever its anchors.</summary>
    public void SetSize(RectAxis axis, float size)
    {
        var index = (int)axis;
        var delta = sizeDelta;
        delta[index] = size - ParentRect.Size[index] * (anchorMax[index] - anchorMin[index]);
        SizeDelta = delta;
    }

    /// <summary>Gives a root canvas its size, and its place and scale in the world.</summary>
    internal void Fill(Vector2 newSize, Vector3 position, Quaternion rotation, float scale)
    {
        Pivot = new Vector2(0.5f, 0.5f);
        SetSize(RectAxis.Horizontal, newSize.x);
        SetSize(RectAxis.Vertical, newSize.y);
        var above = parent is null ? Vector3.One : parent.LossyScale;
        LocalScale = new Vector3(Share(scale, above.x), Share(scale, above.y), Share(scale, above.z));
        SetPositionAndRotation(position, rotation);
    }

    private static float Share(float scale, float above) => above == 0 ? scale : scale / above;

    internal void AddElement(CanvasElement element)
    {
        AddPlacementListener(element);
        ref var place = ref elements;
        while (place is not null)
            place = ref place.Next;
        place = element;
        CanvasSystem.TreeChanged(this);
    }

    internal void RemoveElement(CanvasElement element)
    {
        RemovePlacementListener(element);
        ref var place = ref elements;
        while (place is not null && !ReferenceEquals(place, element))
            place = ref place.Next;
        place = element.Next;
        element.Next = null;
        CanvasSystem.TreeChanged(this);
    }

    void IStoredHooks.BeforeSave() => ResolveLocal();

    void IStoredHooks.AfterLoad() => Invalidate();

    protected internal override void OnAttached() => canvas = GetComponent<Canvas>();

    protected internal override void OnSwitchedOn()
    {
        CanvasSystem.QueueResize(this);
        LayoutRebuilder.Mark(this);
    }

    protected internal override void OnSwitchedOff() => LayoutRebuilder.Mark(this);

    protected internal override void ResolveLocal()
    {
        if (!rectStale)
            return;
        var parentRect = ParentRect;
        var between = parentRect.Size * (anchorMax - anchorMin);
        size = between + sizeDelta;
        reference = parentRect.Min + parentRect.Size * anchorMin + between * pivot;
        rectStale = false;
        Place();
    }

    protected internal override void OnLocalPositionSet()
    {
        // The place that was set stays exactly that; the anchored position is what follows from it.
        var set = localPosition;
        ResolveLocal();
        localPosition = set;
        anchoredPosition = new Vector2(set.x - reference.x, set.y - reference.y);
    }

    protected internal override void OnParentSet() => Invalidate();

    private Rect ParentRect => parent is RectTransform above ? above.Rect : default;

    private void Place()
    {
        localPosition.x = reference.x + anchoredPosition.x;
        localPosition.y = reference.y + anchoredPosition.y;
    }

    private void Change(ref Vector2 field, Vector2 value)
    {
        if (field.Equals(value))
            return;
        field = value;
        Invalidate();
    }

    // If a rectangle is stale, so are those that hang on it: working one out brings its parent up to date first.
    private void Invalidate()
    {
        MarkStale();
        InvalidateRects();
    }

    private void InvalidateRects()
    {
        if (rectStale)
            return;
        rectStale = true;
        CanvasSystem.QueueResize(this);
        for (var i = 0; i < ChildCount; i++)
        {
            if (GetChild(i) is RectTransform child)
                child.InvalidateRects();
        }
    }
}
