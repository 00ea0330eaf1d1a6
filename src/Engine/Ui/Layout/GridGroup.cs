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
    }

    public override void CalculateVertical()
    {
    }

    public override void LayoutHorizontal()
    {
    }

    public override void LayoutVertical()
    {
    }
}
