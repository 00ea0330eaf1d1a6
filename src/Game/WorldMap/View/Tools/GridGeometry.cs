using System;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>What the searches over a map's grid share: keys of cells, neighbours, and whether a point lies in an outline.</summary>
internal static class GridGeometry
{
    public static readonly Vector2Int[] Neighbours = [new(-1, 0), new(-1, -1), new(-1, 1), new(0, -1), new(0, 1), new(1, -1), new(1, 0), new(1, 1)];

    /// <summary>For each corner of a cell, counted round it from the lowest, the three other cells that share it.</summary>
    public static readonly Vector2Int[][] Sharing =
    [
        [new(-1, 0), new(-1, -1), new(0, -1)],
        [new(1, 0), new(1, -1), new(0, -1)],
        [new(1, 0), new(1, 1), new(0, 1)],
        [new(-1, 0), new(-1, 1), new(0, 1)],
    ];

    /// <summary>Columns and rows have 16 bits with their sign: a map that goes on at its other side is also seen below its edge.</summary>
    public static int Key(int x, int y) => x << 16 | (ushort)y;

    public static int Key(Vector2Int cell) => Key(cell.x, cell.y);

    public static Vector2Int Cell(int key) => new(key >> 16, (short)key);

    public static Vector2Int CellAt(Vector2 point, Vector2Int boundaryMin, int cellWidth) =>
        new((int)MathF.Floor((point.x - boundaryMin.x) / cellWidth), (int)MathF.Floor((point.y - boundaryMin.y) / cellWidth));

    /// <param name="outline">Five points, of which the last repeats the first.</param>
    public static bool IsInside(Vector2[] outline, float x, float y)
    {
        var inside = false;
        var from = outline[4];
        for (var i = 0; i < 5; i++)
        {
            var to = outline[i];
            if (to.y <= y != from.y <= y && x < to.x + (from.x - to.x) * (y - to.y) / (from.y - to.y))
                inside = !inside;
            from = to;
        }
        return inside;
    }
}
