using System;

namespace Brimhold.Engine;

public enum GridCorner
{
    UpperLeft,
    UpperRight,
    LowerLeft,
    LowerRight,
}

public enum GridConstraint
{
    /// <summary>As many columns as fit the width.</summary>
    Flexible,
    FixedColumns,
    FixedRows,
}

/// <summary>Lays its children out in cells of one size.</summary>
public class GridGroup : LayoutGroup
{
    [Stored] private GridCorner startCorner;
    [Stored] private RectAxis startAxis;
    [Stored] private Vector2 cellSize = new(100, 100);
    [Stored] private Vector2 spacing;
    [Stored] private GridConstraint constraint;
    [Stored] private int constraintCount = 2;

    public GridCorner StartCorner { get => startCorner; set => Set(ref startCorner, value); }

    /// <summary>The axis along which neighbours follow each other.</summary>
    public RectAxis StartAxis { get => startAxis; set => Set(ref startAxis, value); }

    public Vector2 CellSize { get => cellSize; set => Set(ref cellSize, value); }

    public Vector2 Spacing { get => spacing; set => Set(ref spacing, value); }

    public GridConstraint Constraint { get => constraint; set => Set(ref constraint, value); }

    public int ConstraintCount { get => constraintCount; set => Set(ref constraintCount, value < 1 ? 1 : value); }

    public override void CalculateHorizontal()
    {
        base.CalculateHorizontal();
        var (least, wished) = constraint switch
        {
            GridConstraint.FixedColumns => (constraintCount, constraintCount),
            GridConstraint.FixedRows => (Lines(constraintCount), Lines(constraintCount)),
            _ => (1, Maths.CeilToInt(MathF.Sqrt(Children.Count))),
        };
        SetWishes(RectAxis.Horizontal, PaddingAlong(RectAxis.Horizontal) + Length(least, 0), PaddingAlong(RectAxis.Horizontal) + Length(wished, 0), -1);
    }

    public override void CalculateVertical()
    {
        var rows = constraint switch
        {
            GridConstraint.FixedColumns => Lines(constraintCount),
            GridConstraint.FixedRows => constraintCount,
            _ => Lines(Fitting(0)),
        };
        var height = PaddingAlong(RectAxis.Vertical) + Length(rows, 1);
        SetWishes(RectAxis.Vertical, height, height, -1);
    }

    // All cells are placed at once, when both sides of the grid are known.
    public override void LayoutHorizontal()
    {
        foreach (var child in Children)
            PlaceChild(child, RectAxis.Horizontal, 0, cellSize.x);
    }

    public override void LayoutVertical()
    {
        if (Children.Count == 0)
            return;
        var columns = constraint switch
        {
            GridConstraint.FixedColumns => constraintCount,
            GridConstraint.FixedRows => Lines(constraintCount),
            _ => Fitting(0),
        };
        var rows = constraint switch
        {
            GridConstraint.FixedColumns => Lines(constraintCount),
            GridConstraint.FixedRows => constraintCount,
            _ => Fitting(1),
        };
        var across = startAxis == RectAxis.Horizontal;
        var perLine = across ? columns : rows;
        var usedColumns = Math.Clamp(across ? columns : Lines(perLine), 1, Children.Count);
        var usedRows = Math.Clamp(across ? Lines(perLine) : rows, 1, Children.Count);
        var left = StartOf(RectAxis.Horizontal, Length(usedColumns, 0));
        var top = StartOf(RectAxis.Vertical, Length(usedRows, 1));
        for (var i = 0; i < Children.Count; i++)
        {
            var (column, row) = across ? (i % perLine, i / perLine) : (i / perLine, i % perLine);
            if (startCorner is GridCorner.UpperRight or GridCorner.LowerRight)
                column = usedColumns - 1 - column;
            if (startCorner is GridCorner.LowerLeft or GridCorner.LowerRight)
                row = usedRows - 1 - row;
            PlaceChild(Children[i], RectAxis.Horizontal, left + column * (cellSize.x + spacing.x), cellSize.x);
            PlaceChild(Children[i], RectAxis.Vertical, top + row * (cellSize.y + spacing.y), cellSize.y);
        }
    }

    private int Lines(int perLine) => (Children.Count + perLine - 1) / perLine;

    private float Length(int cells, int axis) => cells * (cellSize[axis] + spacing[axis]) - spacing[axis];

    /// <summary>How many cells the grid's present size has room for: at least one, and never more than there are.</summary>
    private int Fitting(int axis)
    {
        var most = Math.Max(1, Children.Count);
        var step = cellSize[axis] + spacing[axis];
        var room = RectTransform.Rect.Size[axis] - PaddingAlong((RectAxis)axis) + spacing[axis];
        // The small extra keeps a cell that fits exactly from being lost to rounding.
        return step <= 0 ? most : Math.Max(1, (int)Math.Clamp((room + 0.001f) / step, 1, most)); // sizes that are no numbers give 0
    }
}
