using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>A place on a navigation mesh.</summary>
internal readonly record struct NavPoint(int Triangle, Vector3 Position)
{
    public static readonly NavPoint None = new(-1, default);

    public bool IsNone => Triangle < 0;
}

/// <summary>
/// The ground that figures can walk on, as triangles that share their edges. It never changes; a new one takes its place. It tells
/// what lies next to what seen from above, so that it may have storeys.
/// </summary>
public sealed partial class NavMesh
{
    private const float TrianglesPerBin = 2;

    private readonly Vector3[] corners;
    /// <summary>Three corners each, counter-clockwise as seen from above, x to the right and z up.</summary>
    private readonly int[] triangles;
    /// <summary>What lies beyond each side, the side from a corner to the next having that corner's place; -1 where the ground ends.</summary>
    private readonly int[] neighbours;
    /// <summary>Triangles with the same number can be walked to from each other.</summary>
    private readonly int[] islands;
    private readonly FloorField? floors;

    // The triangles over each square of a grid, one square's after the other's.
    private readonly int[] binStarts, binItems;
    private readonly Vector2 binOrigin;
    private readonly float binSize;
    private readonly int binColumns, binRows;

    /// <param name="corners">Neighbouring triangles meet at the same places.</param>
    /// <param name="triangles">Three numbers of corners each, in any direction. Those that stand upright are left out.</param>
    public NavMesh(ReadOnlySpan<Vector3> corners, ReadOnlySpan<int> triangles) : this(Weld(corners, triangles), null, 0)
    {
    }

    /// <param name="floors">Tells exact heights.</param>
    /// <param name="leastArea">Islands that are smaller can't be found.</param>
    internal NavMesh((Vector3[] Corners, int[] Triangles) ground, FloorField? floors, float leastArea)
    {
        (corners, triangles) = ground;
        this.floors = floors;
        neighbours = Connect(triangles);
        islands = new int[TriangleCount];
        FindIslands(leastArea);
        (Vector2 min, Vector2 max) = (new(float.MaxValue, float.MaxValue), new(float.MinValue, float.MinValue));
        foreach (var corner in corners)
        {
            min = Vector2.Min(min, Flat(corner));
            max = Vector2.Max(max, Flat(corner));
        }
        var size = TriangleCount == 0 ? default : max - min;
        binOrigin = min;
        binSize = MathF.Max(MathF.Sqrt(MathF.Max(size.x * size.y, 1e-6f) * TrianglesPerBin / Math.Max(1, TriangleCount)), MathF.Max(size.x, size.y) / 1000 + 1e-3f);
        (binColumns, binRows) = ((int)(size.x / binSize) + 1, (int)(size.y / binSize) + 1);
        (binStarts, binItems) = FillBins();
    }

    public int TriangleCount => triangles.Length / 3;

    internal int IslandOf(int triangle) => islands[triangle];

    internal int NeighbourOf(int triangle, int side) => neighbours[triangle * 3 + side];

    internal Vector3 Corner(int triangle, int place) => corners[triangles[triangle * 3 + place]];

    /// <summary>The two ends of a side; who leaves the triangle over it has the first on the right.</summary>
    internal (Vector3 Right, Vector3 Left) Side(int triangle, int side) => (Corner(triangle, side), Corner(triangle, side == 2 ? 0 : side + 1));

    internal Vector3 ClosestIn(int triangle, Vector3 point) =>
        TriangleTree.ClosestPoint(Corner(triangle, 0), Corner(triangle, 1), Corner(triangle, 2), point);

    /// <summary>The nearest walkable place.</summary>
    /// <param name="reach">How far it may be away.</param>
    internal NavPoint Find(Vector3 point, float reach)
    {
        if (TriangleCount == 0 || !(point.SqrLength < 1e30f))
            return NavPoint.None;
        var best = NavPoint.None;
        var nearest = reach;
        var at = (Flat(point) - binOrigin) / binSize;
        (var column, var row) = ((int)MathF.Floor(at.x), (int)MathF.Floor(at.y));
        var rings = (int)MathF.Min(reach / binSize + 1, Math.Max(binColumns, binRows) + MathF.Abs(at.x) + MathF.Abs(at.y));
        // Squares around the point, until nothing in the next ring can be nearer.
        for (var ring = 0; ring <= rings && (ring - 1) * binSize <= nearest; ring++)
        {
            for (var r = Math.Max(0, row - ring); r <= Math.Min(binRows - 1, row + ring); r++)
            {
                var step = Math.Abs(r - row) == ring || ring == 0 ? 1 : ring * 2;
                for (var c = column - ring; c <= column + ring; c += step)
                {
                    if (c < 0 || c >= binColumns)
                        continue;
                    var bin = r * binColumns + c;
                    foreach (var triangle in binItems.AsSpan(binStarts[bin], binStarts[bin + 1] - binStarts[bin]))
                    {
                        var closest = ClosestIn(triangle, point);
                        var distance = Vector3.Distance(closest, point);
                        if (distance > nearest || distance == nearest && !best.IsNone)
                            continue;
                        (best, nearest) = (new NavPoint(triangle, closest), distance);
                    }
                }
            }
        }
        return best;
    }

    /// <summary>The place of an island that is nearest to a point, however far.</summary>
    internal NavPoint FindOn(int island, Vector3 point)
    {
        var best = NavPoint.None;
        var nearest = float.PositiveInfinity;
        for (var triangle = 0; triangle < islands.Length; triangle++)
        {
            if (islands[triangle] != island)
                continue;
            var closest = ClosestIn(triangle, point);
            var distance = (closest - point).SqrLength;
            if (distance < nearest)
                (best, nearest) = (new NavPoint(triangle, closest), distance);
        }
        return best;
    }

    /// <summary>How high the ground really is there, which may rise and fall within a triangle.</summary>
    internal float HeightAt(in NavPoint place) => floors?.HeightAt(place.Position) ?? place.Position.y;

    internal static Vector2 Flat(Vector3 point) => new(point.x, point.z);

    /// <summary>Positive where c lies to the left of the way from a to b, as seen from above.</summary>
    internal static float Turn(Vector3 a, Vector3 b, Vector3 c) => (b.x - a.x) * (c.z - a.z) - (b.z - a.z) * (c.x - a.x);

    private static (Vector3[], int[]) Weld(ReadOnlySpan<Vector3> corners, ReadOnlySpan<int> triangles)
    {
        var known = new Dictionary<Vector3, int>(corners.Length);
        var kept = new List<Vector3>(corners.Length);
        var numbers = new int[corners.Length];
        for (var i = 0; i < corners.Length; i++)
        {
            if (!known.TryGetValue(corners[i], out numbers[i]))
            {
                known[corners[i]] = numbers[i] = kept.Count;
                kept.Add(corners[i]);
            }
        }
        var result = new List<int>(triangles.Length);
        for (var i = 0; i + 2 < triangles.Length; i += 3)
        {
            (var a, var b, var c) = (numbers[triangles[i]], numbers[triangles[i + 1]], numbers[triangles[i + 2]]);
            var turn = Turn(kept[a], kept[b], kept[c]);
            if (turn > 0)
                result.AddRange([a, b, c]);
            else if (turn < 0)
                result.AddRange([a, c, b]);
        }
        return (kept.ToArray(), result.ToArray());
    }

    private static int[] Connect(int[] triangles)
    {
        var neighbours = new int[triangles.Length];
        Array.Fill(neighbours, -1);
        var open = new Dictionary<(int, int), int>(triangles.Length);
        for (var i = 0; i < triangles.Length; i++)
        {
            (var from, var to) = (triangles[i], triangles[i % 3 == 2 ? i - 2 : i + 1]);
            // The triangle beyond goes along the same side the other way.
            if (open.Remove((to, from), out var other))
                (neighbours[i], neighbours[other]) = (other / 3, i / 3);
            else
                open[(from, to)] = i;
        }
        return neighbours;
    }

    private void FindIslands(float leastArea)
    {
        var island = 0;
        var members = new List<int>();
        for (var first = 0; first < islands.Length; first++)
        {
            if (islands[first] != 0)
                continue;
            island++;
            members.Clear();
            members.Add(first);
            islands[first] = island;
            float area = 0;
            for (var i = 0; i < members.Count; i++)
            {
                var triangle = members[i];
                area += Turn(Corner(triangle, 0), Corner(triangle, 1), Corner(triangle, 2)) / 2;
                for (var side = 0; side < 3; side++)
                {
                    var next = NeighbourOf(triangle, side);
                    if (next < 0 || islands[next] != 0)
                        continue;
                    islands[next] = island;
                    members.Add(next);
                }
            }
            if (area >= leastArea)
                continue;
            foreach (var triangle in members)
                islands[triangle] = -1;
        }
    }

    private (int[] Starts, int[] Items) FillBins()
    {
        var starts = new int[binColumns * binRows + 1];
        int[] items = [];
        // First how many there are in each square, then the triangles themselves, from each square's end to its start.
        for (var pass = 0; pass < 2; pass++)
        {
            for (var triangle = 0; triangle < islands.Length; triangle++)
            {
                if (islands[triangle] < 0)
                    continue;
                (var a, var b, var c) = (Flat(Corner(triangle, 0)), Flat(Corner(triangle, 1)), Flat(Corner(triangle, 2)));
                Vector2 low = (Vector2.Min(a, Vector2.Min(b, c)) - binOrigin) / binSize, high = (Vector2.Max(a, Vector2.Max(b, c)) - binOrigin) / binSize;
                for (var row = (int)low.y; row <= Math.Min((int)high.y, binRows - 1); row++)
                {
                    for (var column = (int)low.x; column <= Math.Min((int)high.x, binColumns - 1); column++)
                    {
                        var bin = row * binColumns + column;
                        if (pass == 0)
                            starts[bin]++;
                        else
                            items[--starts[bin]] = triangle;
                    }
                }
            }
            if (pass > 0)
                break;
            for (var bin = 1; bin < starts.Length; bin++)
                starts[bin] += starts[bin - 1];
            items = new int[starts[^1]];
        }
        return (starts, items);
    }
}
