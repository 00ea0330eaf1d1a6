using System;

namespace Brimhold.Engine;

public enum ListArrangement
{
    TopToBottom,
    BottomToTop,
    LeftToRight,
    RightToLeft,
}

/// <summary>Cells in one line, each as long as it needs. Across the line they keep what their template says.</summary>
public class RecyclingList : RecyclingView
{
    [Stored] private ListArrangement arrangement;
    [Stored] private float spacing;

    /// <summary>Counts from the next <see cref="RecyclingView.Reload"/> on, like the other settings.</summary>
    public ListArrangement Arrangement { get => arrangement; set => arrangement = value; }

    public float Spacing { get => spacing; set => spacing = value; }

    /// <summary>How long each cell is along the list, asked at each reload. Without it all are as long as the template.</summary>
    public Func<int, float>? SizeOf { get; set; }

    private protected override RectEdge FirstEdge => arrangement switch
    {
        ListArrangement.BottomToTop => RectEdge.Bottom,
        ListArrangement.LeftToRight => RectEdge.Left,
        ListArrangement.RightToLeft => RectEdge.Right,
        _ => RectEdge.Top,
    };

    private protected override void Arrange(CellLines lines, int count, Vector2 templateSize)
    {
        var (lead, trail) = arrangement switch
        {
            ListArrangement.BottomToTop => (Padding.bottom, Padding.top),
            ListArrangement.LeftToRight => (Padding.left, Padding.right),
            ListArrangement.RightToLeft => (Padding.right, Padding.left),
            _ => (Padding.top, Padding.bottom),
        };
        if (SizeOf is not null)
            lines.Set(count, SizeOf, spacing, lead, trail);
        else
            lines.SetEqual(count, arrangement <= ListArrangement.BottomToTop ? templateSize.y : templateSize.x, spacing, lead, trail);
    }
}
