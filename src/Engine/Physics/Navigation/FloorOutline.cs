using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>
/// Makes a navigation mesh of the open floors. They are taken together in regions that have one unbroken stretch in each row, so that
/// none has a hole or lies over itself. Each region's outline is straightened where it runs along walls, and cut into triangles.
/// </summary>
internal sealed class FloorOutline(FloorField field)
{
    private const int TileSize = 32;
    private const int None = -1, Several = -2;
    /// <summary>How far, in cells, a straightened wall may lie off the real one.</summary>
    private const float Straightness = 0.85f;

    private sealed class Region
    {
        /// <summary>The first and last floor of each row.</summary>
        public readonly List<(int Left, int Right)> Rows = [];
        public int Claims;
    }

    private struct Run
    {
        public int Left, Right, Below, Links;
    }

    /// <summary>A side of a cell on the outline, from a corner to the next.</summary>
    private readonly record struct Edge(int Floor, int Side, int X, int Z, int Beyond);

    private readonly int[] regionOf = new int[field.Count];
    private readonly int[] runOf = new int[field.Count];
    private readonly List<Region> regions = [];
    private readonly List<Run> runs = [];
    private readonly List<Edge> outline = [];
    private readonly List<int> kept = [];
    private readonly Dictionary<long, int> known = [];
    private readonly List<Vector3> corners = [];
    private readonly List<int> triangles = [];

    public static (Vector3[] Corners, int[] Triangles) Build(FloorField field)
    {
        var outline = new FloorOutline(field);
        outline.FindRegions();
        for (var region = 0; region < outline.regions.Count; region++)
            outline.AddRegion(region);
        return (outline.corners.ToArray(), outline.triangles.ToArray());
    }

    private void FindRegions()
    {
        Array.Fill(regionOf, None);
        for (var tileZ = 0; tileZ < field.Depth; tileZ += TileSize)
        {
            for (var tileX = 0; tileX < field.Width; tileX += TileSize)
            {
                for (var z = tileZ; z < Math.Min(tileZ + TileSize, field.Depth); z++)
                {
                    FindRuns(tileX, z, z > tileZ);
                    for (var run = 0; run < runs.Count; run++)
                    {
                        if (runs[run].Below >= 0)
                            regions[runs[run].Below].Claims++;
                    }
                    for (var run = 0; run < runs.Count; run++)
                        AddRun(runs[run]);
                }
            }
        }
    }

    /// <summary>Stretches of floors in one row that one can walk along, and which region lies below each.</summary>
    private void FindRuns(int tileX, int z, bool hasBelow)
    {
        runs.Clear();
        for (var x = tileX; x < Math.Min(tileX + TileSize, field.Width); x++)
        {
            (var first, var end) = field.FloorsAt(x, z);
            for (var floor = first; floor < end; floor++)
            {
                if (!field.IsOpen(floor))
                    continue;
                var left = x > tileX ? field.Beside(floor, FloorField.Left) : -1;
                if (left < 0)
                {
                    runOf[floor] = runs.Count;
                    runs.Add(new Run { Left = floor, Below = None });
                }
                else
                {
                    runOf[floor] = runOf[left];
                }
                var run = runs[runOf[floor]];
                run.Right = floor;
                var below = hasBelow ? field.Beside(floor, FloorField.Near) : -1;
                if (below >= 0)
                {
                    run.Below = run.Below == None || run.Below == regionOf[below] ? regionOf[below] : Several;
                    run.Links++;
                }
                runs[runOf[floor]] = run;
            }
        }
    }

    /// <summary>A run goes on with the region below it if both have nobody else there, and no step between them.</summary>
    private void AddRun(Run run)
    {
        var region = run.Below;
        if (region >= 0)
        {
            var below = regions[region];
            (var left, var right) = below.Rows[^1];
            var common = Math.Min(X(right), X(run.Right)) - Math.Max(X(left), X(run.Left)) + 1;
            if (below.Claims == 1 && common == run.Links)
                below.Claims = 0;
            else
                region = None;
        }
        if (region < 0)
        {
            region = regions.Count;
            regions.Add(new Region());
        }
        regions[region].Rows.Add((run.Left, run.Right));
        for (var floor = run.Left; ; floor = field.Beside(floor, FloorField.Right))
        {
            regionOf[floor] = region;
            if (floor == run.Right)
                return;
        }
    }

    private int X(int floor) => field.PlaceOf(floor).X;

    private void AddRegion(int region)
    {
        Trace(regions[region].Rows);
        Straighten();
        if (!Triangulate())
        {
            // Where a narrow place would have been straightened away, its real outline stays.
            kept.Clear();
            for (var i = 0; i < outline.Count; i++)
            {
                if (IsFixed(i) || outline[i].Side != outline[Before(i)].Side)
                    kept.Add(i);
            }
            Triangulate();
        }
    }

    private int Before(int edge) => edge == 0 ? outline.Count - 1 : edge - 1;

    /// <summary>Goes round a region counter-clockwise, up its right and down its left side.</summary>
    private void Trace(List<(int Left, int Right)> rows)
    {
        outline.Clear();
        AddRow(rows[0].Left, rows[0].Right, FloorField.Near);
        for (var row = 0; row < rows.Count; row++)
        {
            var right = rows[row].Right;
            Add(right, FloorField.Right);
            if (row + 1 == rows.Count)
            {
                AddRow(right, rows[row].Left, FloorField.Far);
                break;
            }
            var above = rows[row + 1].Right;
            if (X(above) < X(right))
                AddRow(right, Go(right, FloorField.Left, X(right) - X(above) - 1), FloorField.Far);
            else if (X(above) > X(right))
                AddRow(Go(above, FloorField.Left, X(above) - X(right) - 1), above, FloorField.Near);
        }
        for (var row = rows.Count - 1; row >= 0; row--)
        {
            var left = rows[row].Left;
            Add(left, FloorField.Left);
            if (row == 0)
                break;
            var below = rows[row - 1].Left;
            if (X(below) < X(left))
                AddRow(Go(below, FloorField.Right, X(left) - X(below) - 1), below, FloorField.Far);
            else if (X(below) > X(left))
                AddRow(left, Go(left, FloorField.Right, X(below) - X(left) - 1), FloorField.Near);
        }
    }

    private int Go(int floor, int side, int steps)
    {
        for (; steps > 0; steps--)
            floor = field.Beside(floor, side);
        return floor;
    }

    private void AddRow(int from, int to, int side)
    {
        var way = X(from) <= X(to) ? FloorField.Right : FloorField.Left;
        for (var floor = from; ; floor = field.Beside(floor, way))
        {
            Add(floor, side);
            if (floor == to)
                return;
        }
    }

    private void Add(int floor, int side)
    {
        (var x, var z) = field.PlaceOf(floor);
        // Where a walk round the cell, counter-clockwise, begins to go along that side.
        (x, z) = side switch { FloorField.Near => (x, z), FloorField.Right => (x + 1, z), FloorField.Far => (x + 1, z + 1), _ => (x, z + 1) };
        var beyond = field.Beside(floor, side);
        outline.Add(new Edge(floor, side, x, z, beyond < 0 ? None : regionOf[beyond]));
    }

    /// <summary>A corner that the region beyond has, too: where what lies beyond changes, or where the common border turns.</summary>
    private bool IsFixed(int edge)
    {
        Edge before = outline[Before(edge)], after = outline[edge];
        return before.Beyond != after.Beyond || after.Beyond != None && before.Side != after.Side;
    }

    private void Straighten()
    {
        kept.Clear();
        var first = 0;
        while (first < outline.Count && !IsFixed(first))
            first++;
        if (first == outline.Count)
        {
            // Walls all round: the two ends of the region hold the line.
            var last = 0;
            for (var i = 0; i < outline.Count; i++)
            {
                if (outline[i].Z + outline[i].X > outline[last].Z + outline[last].X)
                    last = i;
            }
            kept.Add(0);
            KeepBetween(0, last);
            if (last != 0)
                kept.Add(last);
            KeepBetween(last, outline.Count);
            return;
        }
        var from = first;
        for (var i = 1; i <= outline.Count; i++)
        {
            var at = first + i;
            if (!IsFixed(at % outline.Count))
                continue;
            kept.Add(from % outline.Count);
            if (outline[from % outline.Count].Beyond == None)
                KeepBetween(from, at);
            from = at;
        }
    }

    /// <summary>Keeps the corner that lies furthest off the straight line, and so on to both sides of it.</summary>
    private void KeepBetween(int from, int to)
    {
        Edge a = outline[from % outline.Count], b = outline[to % outline.Count];
        float wayX = b.X - a.X, wayZ = b.Z - a.Z, length = MathF.Sqrt(wayX * wayX + wayZ * wayZ);
        var furthest = -1;
        var most = Straightness;
        for (var i = from + 1; i < to; i++)
        {
            var c = outline[i % outline.Count];
            var off = length > 0
                ? MathF.Abs(wayX * (c.Z - a.Z) - wayZ * (c.X - a.X)) / length
                : MathF.Sqrt((c.X - a.X) * (c.X - a.X) + (c.Z - a.Z) * (c.Z - a.Z));
            if (off > most)
                (furthest, most) = (i, off);
        }
        if (furthest < 0)
            return;
        KeepBetween(from, furthest);
        kept.Add(furthest % outline.Count);
        KeepBetween(furthest, to);
    }

    /// <summary>Cuts off one corner after the other, over the shortest way.</summary>
    /// <returns>false, with nothing added, when the outline crosses itself</returns>
    private bool Triangulate()
    {
        if (kept.Count < 3 || CrossesItself())
            return false;
        var start = triangles.Count;
        while (kept.Count > 3)
        {
            int best = -1, shortest = int.MaxValue;
            for (var i = 0; i < kept.Count; i++)
            {
                Edge a = At(i - 1), c = At(i + 1);
                var length = (a.X - c.X) * (a.X - c.X) + (a.Z - c.Z) * (a.Z - c.Z);
                if (length < shortest && IsEar(i))
                    (best, shortest) = (i, length);
            }
            if (best < 0)
            {
                triangles.RemoveRange(start, triangles.Count - start);
                return false;
            }
            AddTriangle(At(best - 1), At(best), At(best + 1));
            kept.RemoveAt(best);
        }
        if (Turn(At(0), At(1), At(2)) > 0)
            AddTriangle(At(0), At(1), At(2));
        return true;
    }

    private Edge At(int place) => outline[kept[(place + kept.Count) % kept.Count]];

    private static int Turn(in Edge a, in Edge b, in Edge c) => (b.X - a.X) * (c.Z - a.Z) - (b.Z - a.Z) * (c.X - a.X);

    private bool IsEar(int place)
    {
        Edge a = At(place - 1), b = At(place), c = At(place + 1);
        if (Turn(a, b, c) <= 0)
            return false;
        for (var i = 2; i < kept.Count - 1; i++)
        {
            var other = At(place + i);
            if (Turn(a, b, other) >= 0 && Turn(b, c, other) >= 0 && Turn(c, a, other) >= 0)
                return false;
        }
        return true;
    }

    private bool CrossesItself()
    {
        for (var i = 0; i < kept.Count; i++)
        {
            for (var j = i + 2; j < kept.Count - (i == 0 ? 1 : 0); j++)
            {
                Edge a = At(i), b = At(i + 1), c = At(j), d = At(j + 1);
                if (Math.Sign(Turn(a, b, c)) * Math.Sign(Turn(a, b, d)) <= 0 && Math.Sign(Turn(c, d, a)) * Math.Sign(Turn(c, d, b)) <= 0
                    && Math.Max(a.X, b.X) >= Math.Min(c.X, d.X) && Math.Max(c.X, d.X) >= Math.Min(a.X, b.X)
                    && Math.Max(a.Z, b.Z) >= Math.Min(c.Z, d.Z) && Math.Max(c.Z, d.Z) >= Math.Min(a.Z, b.Z))
                    return true;
            }
        }
        return false;
    }

    private void AddTriangle(in Edge a, in Edge b, in Edge c)
    {
        triangles.Add(CornerOf(a));
        triangles.Add(CornerOf(b));
        triangles.Add(CornerOf(c));
    }

    /// <summary>The same number for all regions that meet there, but another one for another storey.</summary>
    private int CornerOf(in Edge edge)
    {
        // Both ways round the corner, from cell to cell as far as one can walk.
        var sum = field.HeightOf(edge.Floor);
        int count = 1, lowest = edge.Floor;
        for (var way = 0; way < 2 && count < 4; way++)
        {
            var floor = edge.Floor;
            for (var step = 0; step < 3; step++)
            {
                (var x, var z) = field.PlaceOf(floor);
                bool isLeft = x < edge.X, isNear = z < edge.Z;
                // Of the two sides at the corner, the one that leads on in this direction.
                var sideways = isLeft == isNear == (way == 0);
                floor = field.Beside(floor, sideways ? isLeft ? FloorField.Right : FloorField.Left : isNear ? FloorField.Far : FloorField.Near);
                if (floor < 0 || floor == edge.Floor)
                    break;
                lowest = Math.Min(lowest, floor);
                sum += field.HeightOf(floor);
                count++;
            }
        }
        var key = ((long)lowest << 32) + edge.Z * (field.Width + 1L) + edge.X;
        if (known.TryGetValue(key, out var number))
            return number;
        corners.Add(field.Corner(edge.X, edge.Z, sum / count));
        return known[key] = corners.Count - 1;
    }
}
