namespace Brimhold.Engine;

public partial class ScrollView
{
    [Stored] private ScrollBar? horizontalBar;
    [Stored] private ScrollBar? verticalBar;
    [Stored] private BarVisibility horizontalBarVisibility;
    [Stored] private BarVisibility verticalBarVisibility;
    [Stored] private float barSpacing;

    /// <summary>Its handle shows the visible share of the content.</summary>
    public ScrollBar? HorizontalBar
    {
        get => horizontalBar;
        set
        {
            ListenToBars(false);
            horizontalBar = value;
            ListenToBars(IsActiveAndEnabled);
        }
    }

    public ScrollBar? VerticalBar
    {
        get => verticalBar;
        set
        {
            ListenToBars(false);
            verticalBar = value;
            ListenToBars(IsActiveAndEnabled);
        }
    }

    public BarVisibility HorizontalBarVisibility { get => horizontalBarVisibility; set => horizontalBarVisibility = value; }

    public BarVisibility VerticalBarVisibility { get => verticalBarVisibility; set => verticalBarVisibility = value; }

    /// <summary>Between a bar and the viewport that makes room for it.</summary>
    public float BarSpacing { get => barSpacing; set => barSpacing = value; }

    private void ListenToBars(bool listen)
    {
        toldExtent = default;
        if (horizontalBar)
        {
            horizontalBar.ValueChanged.Remove(MoveToHorizontal);
            if (listen)
                horizontalBar.ValueChanged.Add(MoveToHorizontal);
        }
        if (verticalBar)
        {
            verticalBar.ValueChanged.Remove(MoveToVertical);
            if (listen)
                verticalBar.ValueChanged.Add(MoveToVertical);
        }
    }

    private void MoveToHorizontal(float position)
    {
        StopMovement();
        HorizontalPosition = position;
    }

    private void MoveToVertical(float position)
    {
        StopMovement();
        VerticalPosition = position;
    }

    private void ShowOnBars()
    {
        if (horizontalBar)
            ShowOn(horizontalBar, RectAxis.Horizontal, horizontalBarVisibility, horizontal);
        if (verticalBar)
            ShowOn(verticalBar, RectAxis.Vertical, verticalBarVisibility, vertical);
    }

    private void ShowOn(ScrollBar bar, RectAxis axis, BarVisibility visibility, bool scrolls)
    {
        var (length, shown) = (extent.Size[(int)axis], view.Size[(int)axis]);
        // What is pulled over the edge makes the handle shorter, as if the content were longer.
        var over = WayBack(default)[(int)axis];
        bar.Size = length > 0 ? (shown - System.MathF.Abs(over)) / length : 1;
        bar.SetSilently(PositionOn(axis));
        if (visibility == BarVisibility.Permanent)
            return;
        var needed = scrolls && length > shown + 0.01f;
        bar.GameObject.SetActive(needed);
        if (visibility != BarVisibility.AutoHideAndExpand || !viewport)
            return;
        var room = needed ? bar.RectTransform.Rect.Size[1 - (int)axis] + barSpacing : 0;
        if (axis == RectAxis.Vertical)
            viewport.OffsetMax = new Vector2(-room, viewport.OffsetMax.y);
        else
            viewport.OffsetMin = new Vector2(viewport.OffsetMin.x, room);
    }
}
