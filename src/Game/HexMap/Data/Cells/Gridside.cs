using System;
using System.Collections.Generic;

namespace HexTiles;

/// <summary>A direction from a cell to its neighbour. There is one object for each, so they can be compared by reference.</summary>
public abstract class Gridside
{
    /// <summary>The opposite side's value.</summary>
    public readonly int _reversed;

    private protected Gridside(string name, int value, int sides)
    {
        Name = name;
        Value = value;
        _reversed = (value + sides / 2) % sides;
    }

    public string Name { get; }

    /// <summary>The side's place in its family, counted from the east against the clock.</summary>
    public int Value { get; }

    public static explicit operator int(Gridside side) => side.Value;

    public override string ToString() => Name;

    private protected static T Parse<T>(string name, bool ignoreCase, IReadOnlyList<T> sides) where T : Gridside
    {
        var comparison = ignoreCase ? StringComparison.OrdinalIgnoreCase : StringComparison.Ordinal;
        foreach (var side in sides)
        {
            if (side.Name.Equals(name, comparison))
                return side;
        }
        throw new ArgumentOutOfRangeException(nameof(name), name, "Enum type: " + typeof(T).Name);
    }
}

/// <summary>The six sides of a hexagon.</summary>
public sealed class Hexside : Gridside
{
    public static readonly Hexside East = new(nameof(East), 0);
    public static readonly Hexside Northeast = new(nameof(Northeast), 1);
    public static readonly Hexside Northwest = new(nameof(Northwest), 2);
    public static readonly Hexside West = new(nameof(West), 3);
    public static readonly Hexside Southwest = new(nameof(Southwest), 4);
    public static readonly Hexside Southeast = new(nameof(Southeast), 5);

    private Hexside(string name, int value) : base(name, value, 6)
    {
    }

    public static IReadOnlyList<Hexside> HexsideList { get; } = [East, Northeast, Northwest, West, Southwest, Southeast];

    public static void ForEach(Action<Hexside> action)
    {
        foreach (var side in HexsideList)
            action(side);
    }

    public static Hexside ParseEnum(string name, bool ignoreCase) => Parse(name, ignoreCase, HexsideList);
}

/// <summary>The four sides and four corners of a square, by which it touches others.</summary>
public sealed class Rectside : Gridside
{
    public static readonly Rectside East = new(nameof(East), 0);
    public static readonly Rectside Northeast = new(nameof(Northeast), 1);
    public static readonly Rectside North = new(nameof(North), 2);
    public static readonly Rectside Northwest = new(nameof(Northwest), 3);
    public static readonly Rectside West = new(nameof(West), 4);
    public static readonly Rectside Southwest = new(nameof(Southwest), 5);
    public static readonly Rectside South = new(nameof(South), 6);
    public static readonly Rectside Southeast = new(nameof(Southeast), 7);

    private Rectside(string name, int value) : base(name, value, 8)
    {
    }

    public static IReadOnlyList<Rectside> RectsideList { get; } =
        [East, Northeast, North, Northwest, West, Southwest, South, Southeast];

    public static void ForEach(Action<Rectside> action)
    {
        foreach (var side in RectsideList)
            action(side);
    }

    public static Rectside ParseEnum(string name, bool ignoreCase) => Parse(name, ignoreCase, RectsideList);
}

/// <summary>The steps from a cell to its neighbours.</summary>
public static class GridMetrics
{
    public static readonly IReadOnlyList<HexCoords> _hexsideVectorsCanon =
        [new(1, 0), new(0, 1), new(-1, 1), new(-1, 0), new(0, -1), new(1, -1)];

    public static readonly IReadOnlyList<HexCoords> _rectsideVectorsCanon =
        [new(1, 0), new(1, 1), new(0, 1), new(-1, 1), new(-1, 0), new(-1, -1), new(0, -1), new(1, -1)];

    /// <param name="side">Of the family that belongs to the current layout.</param>
    public static HexCoords Grid_side(Gridside side) =>
        (HexTileMap.MapCellLayout == MapCellLayout.Rectangle ? _rectsideVectorsCanon : _hexsideVectorsCanon)[side.Value];
}
