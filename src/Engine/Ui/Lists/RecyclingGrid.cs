using System;

namespace Brimhold.Engine;

public enum GridFixing
{
    /// <summary>The grid scrolls up and down.</summary>
    Columns,
    /// <summary>The grid scrolls sideways.</summary>
    Rows,
}

/// <summary>Cells of one size in a fixed number of columns or rows.</summary>
public class RecyclingGrid : RecyclingView
{
    [Stored] private GridFixing fixing;
    [Stored] private int fixedCount = 1;
    [Stored] private Vector2 cellSize;
    [Stored] private Vector2 spacing;

    private Vector2 size;

    public GridFixing Fixing => fixing;

    public int FixedCount => fixedCount;

    /// <summary>Zero takes the template's size.</summary>
    public Vector2 CellSize { get => cellSize; set => cellSize = value; }

    public Vector2 Spacing { get => spacing; set => spacing = value; }

    private protected override RectEdge FirstEdge => fixing == GridFixing.Columns ? RectEdge.Top : RectEdge.Left;

    private protected override int CellsPerLine => Math.Max(1, fixedCount);

    /// <summary>Changes what is fixed. A grid that has been filled is laid out anew from its start.</summary>
    public void Fix(GridFixing what, int count)
    {
        (fixing, fixedCount) = (what, Math.Max(1, count));
        if (IsInitialised)
            Reload();
    }

    private protected override void Arrange(CellLines lines, int count, Vector2 templateSize)
    {
        size = new Vector2(cellSize.x > 0 ? cellSize.x : templateSize.x, cellSize.y > 0 ? cellSize.y : templateSize.y);
        if (fixing == GridFixing.Columns)
            lines.SetEqual(count, size.y, spacing.y, Padding.top, Padding.bottom);
        else
            lines.SetEqual(count, size.x, spacing.x, Padding.left, Padding.right);
    }

    private protected override void PlaceAcross(RectTransform cell, int index)
    {
        var place = index % CellsPerLine;
        if (fixing == GridFixing.Columns)
            cell.PlaceByEdge(RectEdge.Left, Padding.left + place * (size.x + spacing.x), size.x);
        else
            cell.PlaceByEdge(RectEdge.Top, Padding.top + place * (size.y + spacing.y), size.y);
    }
}
