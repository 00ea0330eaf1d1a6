using System;

namespace Brimhold.Rules;

/// <summary>A cell of the field: rows of hexagons, each row shifted by half a cell against the one before.</summary>
public readonly record struct Cell(int Q, int R)
{
    /// <summary>All ways to a neighbour, once round.</summary>
    public static ReadOnlySpan<Cell> Ways => around;

    private static readonly Cell[] around = [new(1, 0), new(0, 1), new(-1, 1), new(-1, 0), new(0, -1), new(1, -1)];

    /// <summary>The place on the ground, in cell widths.</summary>
    public (double X, double Z) Place => (Q + R / 2.0, R * Math.Sqrt(0.75));

    public static Cell operator +(Cell a, Cell b) => new(a.Q + b.Q, a.R + b.R);

    /// <summary>How many steps it is from here to there.</summary>
    public int StepsTo(Cell other)
    {
        var (q, r) = (other.Q - Q, other.R - R);
        return (Math.Abs(q) + Math.Abs(r) + Math.Abs(q + r)) / 2;
    }
}
