using System;
using System.Collections.Generic;
using System.Runtime.InteropServices;

namespace Brimhold.Engine;

/// <param name="Area">Only what lies in it counts.</param>
/// <param name="Cell">The side of the squares that the area is looked at in.</param>
/// <param name="Radius">What the walker needs to either side.</param>
/// <param name="Step">The highest step that it takes.</param>
/// <param name="Slope">The steepest ground that it walks on, in degrees.</param>
internal readonly record struct WalkerSize(Bounds Area, float Cell, float Radius, float Height, float Step, float Slope);

/// <summary>The triangles of the objects in an area, three corners in the world each.</summary>
internal sealed class NavSources
{
    public readonly List<Vector3> Corners = [];

    /// <summary>Where each object's corners end.</summary>
    public readonly List<int> Ends = [];
}

/// <summary>
/// The floors that a walker can stand on, found by looking at all triangles of the surroundings in columns of square cells. A column
/// may have several floors above each other. Each floor knows the four beside it that can be stepped on from it.
/// </summary>
internal sealed class FloorField
{
    // Sides, counter-clockwise from the left as seen from above; the one across is two on.
    public const int Left = 0, Near = 1, Right = 2, Far = 3;

    private const float SameHeight = 0.01f;

    private enum Surface : byte
    {
        Steep,
        Walkable,
        /// <summary>The lower side of something: what it lies on is no floor.</summary>
        Underside,
    }

    /// <summary>A piece of a triangle within one column.</summary>
    private record struct Piece(int Column, float Low, float High, Surface Surface);

    private readonly WalkerSize size;
    private readonly Vector3 origin;
    private readonly int[] columnStarts;
    private readonly int[] columnOf;
    private readonly float[] heights, ceilings;
    private readonly int[] links;

    public FloorField(WalkerSize size, NavSources sources)
    {
        this.size = size;
        origin = size.Area.Min;
        (Width, Depth) = (Math.Max(1, Maths.CeilToInt(size.Area.Size.x / size.Cell)), Math.Max(1, Maths.CeilToInt(size.Area.Size.z / size.Cell)));
        var pieces = new List<Piece>(sources.Corners.Count);
        var corner = 0;
        foreach (var end in sources.Ends)
        {
            var first = pieces.Count;
            for (; corner < end; corner += 3)
                Cut(CollectionsMarshal.AsSpan(sources.Corners).Slice(corner, 3), pieces);
            FillSolids(CollectionsMarshal.AsSpan(pieces)[first..]);
        }

        columnStarts = new int[Width * Depth + 1];
        var sorted = Sort(pieces);
        var floors = new List<(int Column, float Height, float Ceiling)>();
        for (int column = 0, next = 0; column < Width * Depth; column++)
        {
            var first = next;
            while (next < sorted.Length && sorted[next].Column == column)
                next++;
            AddFloors(column, sorted.AsSpan(first, next - first), floors);
            columnStarts[column + 1] = floors.Count;
        }
        (columnOf, heights, ceilings) = (new int[floors.Count], new float[floors.Count], new float[floors.Count]);
        for (var i = 0; i < floors.Count; i++)
            (columnOf[i], heights[i], ceilings[i]) = floors[i];
        links = new int[floors.Count * 4];
        Link();
        KeepClearOfEdges();
    }

    public int Width { get; }
    public int Depth { get; }
    public int Count => heights.Length;

    public (int X, int Z) PlaceOf(int floor) => (columnOf[floor] % Width, columnOf[floor] / Width);

    public (int First, int End) FloorsAt(int x, int z) => (columnStarts[z * Width + x], columnStarts[z * Width + x + 1]);

    /// <returns>The floor beside one, or -1 where the walker can't go.</returns>
    public int Beside(int floor, int side) => links[floor * 4 + side];

    /// <summary>Whether the walker has room there.</summary>
    public bool IsOpen(int floor) => ceilings[floor] > 0;

    public float HeightOf(int floor) => heights[floor];

    /// <summary>A corner between cells, in the world.</summary>
    public Vector3 Corner(int x, int z, float height) => new(origin.x + x * size.Cell, height, origin.z + z * size.Cell);

    /// <summary>The ground's height, smoothed between the cells around a point; its own height where there is none near it.</summary>
    public float HeightAt(Vector3 point)
    {
        float x = (point.x - origin.x) / size.Cell - 0.5f, z = (point.z - origin.z) / size.Cell - 0.5f;
        int left = (int)MathF.Floor(x), near = (int)MathF.Floor(z);
        float sum = 0, weights = 0;
        for (var i = 0; i < 4; i++)
        {
            (var column, var row) = (left + (i & 1), near + (i >> 1));
            if (column < 0 || row < 0 || column >= Width || row >= Depth)
                continue;
            var weight = (1 - MathF.Abs(x - column)) * (1 - MathF.Abs(z - row));
            (var first, var end) = FloorsAt(column, row);
            float nearest = size.Step + size.Cell * 4, height = float.NaN;
            for (var floor = first; floor < end; floor++)
            {
                var gap = MathF.Abs(heights[floor] - point.y);
                if (gap < nearest)
                    (nearest, height) = (gap, heights[floor]);
            }
            if (float.IsNaN(height))
                continue;
            sum += height * weight;
            weights += weight;
        }
        return weights > 1e-4f ? sum / weights : point.y;
    }

    /// <summary>Cuts a triangle into strips along x, and each strip into the cells that it crosses.</summary>
    private void Cut(ReadOnlySpan<Vector3> triangle, List<Piece> pieces)
    {
        (var a, var b, var c) = (triangle[0], triangle[1], triangle[2]);
        (var low, var high) = (Vector3.Min(a, Vector3.Min(b, c)), Vector3.Max(a, Vector3.Max(b, c)));
        var normal = Vector3.Cross(b - a, c - a).Normalized;
        if (!size.Area.Intersects(Bounds.MinMax(low, high)) || !(normal.SqrLength > 0))
            return;
        var surface = normal.y < -0.1f ? Surface.Underside : normal.y >= MathF.Cos(size.Slope * Maths.DegToRad) ? Surface.Walkable : Surface.Steep;

        // Many walls stand exactly between two cells. Moved a little into what they surround, they close only the cells on that side;
        // what reaches into a cell by less than that leaves it open.
        var sliver = size.Cell * 0.01f;
        var inwards = normal with { y = 0 } * (-3 * sliver);

        // A triangle has seven corners at most when all four sides of a cell have cut some off.
        Polygon rest = new(stackalloc Vector3[8]), strip = new(stackalloc Vector3[8]), cell = new(stackalloc Vector3[8]), spare = new(stackalloc Vector3[8]);
        foreach (var corner in triangle)
            rest.Add(corner + inwards);
        int lastRow = Line(high.z, 2, Depth), lastColumn;
        for (var row = Line(low.z, 2, Depth); row <= lastRow; row++)
        {
            rest.Split(2, origin.z + (row + 1) * size.Cell, ref strip, ref spare);
            rest.Set(spare);
            if (strip.Count == 0 || IsSliver(strip, 2, row))
                continue;
            (var left, var right) = strip.Range(0);
            lastColumn = Line(right, 0, Width);
            for (var column = Line(left, 0, Width); column <= lastColumn; column++)
            {
                strip.Split(0, origin.x + (column + 1) * size.Cell, ref cell, ref spare);
                strip.Set(spare);
                if (cell.Count == 0 || IsSliver(cell, 0, column))
                    continue;
                (var bottom, var top) = cell.Range(1);
                if (surface == Surface.Walkable)
                {
                    // The height in the middle, or slopes would look higher than they are.
                    var middle = Corner(column, row, 0) + new Vector3(size.Cell / 2, 0, size.Cell / 2) - a;
                    top = Maths.Clamp(a.y - (normal.x * middle.x + normal.z * middle.z) / normal.y, bottom, top);
                }
                pieces.Add(new Piece(row * Width + column, bottom, top, surface));
            }
        }

        bool IsSliver(in Polygon part, int axis, int line)
        {
            (var min, var max) = part.Range(axis);
            var start = origin[axis] + line * size.Cell;
            return max < start + sliver || min > start + size.Cell - sliver;
        }
    }

    /// <summary>What lies before the field goes with its first line, where nobody will walk, and likewise behind it.</summary>
    private int Line(float at, int axis, int count) => (int)Math.Clamp((at - origin[axis]) / size.Cell, 0, count - 1);

    /// <summary>Of one object: what lies between a lower side and the next surface above it is solid, as far as the ground may reach into it.</summary>
    private static void FillSolids(Span<Piece> pieces)
    {
        var hasUndersides = false;
        foreach (ref readonly var piece in pieces)
            hasUndersides |= piece.Surface == Surface.Underside;
        if (!hasUndersides)
            return;
        pieces.Sort(static (a, b) => a.Column != b.Column ? a.Column.CompareTo(b.Column) : a.Low.CompareTo(b.Low));
        for (var i = 1; i < pieces.Length; i++)
        {
            if (pieces[i - 1].Surface == Surface.Underside && pieces[i].Surface != Surface.Underside && pieces[i].Column == pieces[i - 1].Column)
                pieces[i].Low = pieces[i - 1].Low;
        }
        // Only what lies flat on the ground covers it; the rest is like a wall.
        foreach (ref var piece in pieces)
        {
            if (piece.Surface == Surface.Underside && piece.High > piece.Low + SameHeight)
                piece.Surface = Surface.Steep;
        }
    }

    private Piece[] Sort(List<Piece> pieces)
    {
        var ends = new int[Width * Depth + 1];
        foreach (var piece in pieces)
            ends[piece.Column + 1]++;
        for (var i = 1; i < ends.Length; i++)
            ends[i] += ends[i - 1];
        var sorted = new Piece[pieces.Count];
        foreach (var piece in pieces)
            sorted[ends[piece.Column]++] = piece;
        return sorted;
    }

    private void AddFloors(int column, Span<Piece> pieces, List<(int, float, float)> floors)
    {
        if (pieces.Length == 0)
            return;
        pieces.Sort(static (a, b) => a.Low.CompareTo(b.Low));
        var solid = pieces[0];
        foreach (var piece in pieces[1..])
        {
            if (piece.Low > solid.High + SameHeight)
            {
                AddFloor(solid, piece.Low);
                solid = piece;
            }
            else if (piece.High > solid.High + SameHeight)
            {
                solid = solid with { High = piece.High, Surface = piece.Surface };
            }
            else if (piece.High > solid.High - SameHeight)
            {
                // Of several at the same height, the lower side of what stands there counts most, and steep parts least.
                solid = solid with { High = MathF.Max(solid.High, piece.High), Surface = (Surface)Math.Max((int)solid.Surface, (int)piece.Surface) };
            }
        }
        AddFloor(solid, float.PositiveInfinity);

        void AddFloor(in Piece below, float ceiling)
        {
            if (below.Surface == Surface.Walkable && ceiling - below.High >= size.Height)
                floors.Add((column, below.High, ceiling));
        }
    }

    private void Link()
    {
        Array.Fill(links, -1);
        for (var floor = 0; floor < Count; floor++)
        {
            for (var side = Right; side <= Far; side++)
            {
                var beside = Nearest(floor, side);
                // Of two floors close above each other only one has the other beside it.
                if (beside < 0 || Nearest(beside, side - 2) != floor)
                    continue;
                (links[floor * 4 + side], links[beside * 4 + side - 2]) = (beside, floor);
            }
        }
    }

    private int Nearest(int floor, int side)
    {
        (var x, var z) = PlaceOf(floor);
        x += side == Left ? -1 : side == Right ? 1 : 0;
        z += side == Near ? -1 : side == Far ? 1 : 0;
        if (x < 0 || z < 0 || x >= Width || z >= Depth)
            return -1;
        (var first, var end) = FloorsAt(x, z);
        var best = -1;
        var least = size.Step;
        for (var other = first; other < end; other++)
        {
            var step = MathF.Abs(heights[other] - heights[floor]);
            var room = MathF.Min(ceilings[other], ceilings[floor]) - MathF.Max(heights[other], heights[floor]);
            if (step <= least && room >= size.Height)
                (best, least) = (other, step);
        }
        return best;
    }

    /// <summary>Closes the floors on which the walker would stand out over an edge or into a wall.</summary>
    private void KeepClearOfEdges()
    {
        // Distances in half cells: 2 to a cell beside, 3 to one across a corner. Two passes spread them from the edges.
        const int Straight = 2, Across = 3;
        var distances = new int[Count];
        for (var floor = 0; floor < Count; floor++)
        {
            var isEdge = links.AsSpan(floor * 4, 4).Contains(-1);
            distances[floor] = isEdge ? 0 : int.MaxValue / 2;
        }
        for (var floor = 0; floor < Count; floor++)
        {
            Spread(floor, Left, Near);
            Spread(floor, Near, Right);
        }
        for (var floor = Count - 1; floor >= 0; floor--)
        {
            Spread(floor, Right, Far);
            Spread(floor, Far, Left);
        }
        var least = Straight * size.Radius / size.Cell - 0.5f;
        for (var floor = 0; floor < Count; floor++)
        {
            if (distances[floor] >= least)
                continue;
            ceilings[floor] = 0;
            for (var side = 0; side < 4; side++)
            {
                var beside = Beside(floor, side);
                if (beside < 0)
                    continue;
                (links[floor * 4 + side], links[beside * 4 + (side + 2) % 4]) = (-1, -1);
            }
        }

        void Spread(int floor, int side, int then)
        {
            var beside = Beside(floor, side);
            if (beside < 0)
                return;
            distances[floor] = Math.Min(distances[floor], distances[beside] + Straight);
            var diagonal = Beside(beside, then);
            if (diagonal >= 0)
                distances[floor] = Math.Min(distances[floor], distances[diagonal] + Across);
        }
    }

    /// <summary>A convex polygon in space that is cut along the axes.</summary>
    private ref struct Polygon(Span<Vector3> room)
    {
        private readonly Span<Vector3> corners = room;

        public int Count { get; private set; }

        public void Add(Vector3 corner) => corners[Count++] = corner;

        public void Set(in Polygon other)
        {
            other.corners[..other.Count].CopyTo(corners);
            Count = other.Count;
        }

        public readonly (float Min, float Max) Range(int axis)
        {
            (var min, var max) = (float.PositiveInfinity, float.NegativeInfinity);
            foreach (var corner in corners[..Count])
                (min, max) = (MathF.Min(min, corner[axis]), MathF.Max(max, corner[axis]));
            return (min, max);
        }

        /// <summary>Into what lies before and behind a plane across the axis.</summary>
        public readonly void Split(int axis, float at, ref Polygon before, ref Polygon behind)
        {
            before.Count = behind.Count = 0;
            if (Count == 0)
                return;
            var last = corners[Count - 1];
            var lastGap = last[axis] - at;
            foreach (var corner in corners[..Count])
            {
                var gap = corner[axis] - at;
                if (gap * lastGap < 0)
                {
                    var cut = last + (corner - last) * (lastGap / (lastGap - gap));
                    before.Add(cut);
                    behind.Add(cut);
                }
                if (gap <= 0)
                    before.Add(corner);
                if (gap >= 0)
                    behind.Add(corner);
                (last, lastGap) = (corner, gap);
            }
            // A side that only touches the plane is no part behind it.
            if (behind.Count < 3)
                behind.Count = 0;
            if (before.Count < 3)
                before.Count = 0;
        }
    }
}
