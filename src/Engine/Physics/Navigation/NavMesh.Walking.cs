using System;

namespace Brimhold.Engine;

// Short ways over the ground, triangle by triangle.
public sealed partial class NavMesh
{
    private const float Tolerance = 1e-4f;
    private const int LongestLine = 4096;

    /// <summary>Goes straight towards a point and slides along where the ground ends.</summary>
    internal NavPoint Walk(in NavPoint from, Vector3 to)
    {
        // The nearest place to the goal among the triangles around the way, as far as they hang together there.
        Span<int> around = stackalloc int[64];
        int count = 1, next = 0;
        around[0] = from.Triangle;
        var middle = (from.Position + to) / 2;
        var reach = Vector2.Distance(Flat(from.Position), Flat(to)) / 2 + 0.01f;
        var best = from;
        var nearest = float.PositiveInfinity;
        while (next < count)
        {
            var triangle = around[next++];
            var closest = ClosestFlat(triangle, to);
            var distance = (Flat(closest) - Flat(to)).SqrLength;
            if (distance < nearest)
                (best, nearest) = (new NavPoint(triangle, closest), distance);
            if (distance == 0)
                break;
            for (var side = 0; side < 3 && count < around.Length; side++)
            {
                var beyond = NeighbourOf(triangle, side);
                if (beyond < 0 || around[..count].Contains(beyond))
                    continue;
                (var a, var b) = Side(triangle, side);
                if (DistanceToLine(Flat(a), Flat(b), Flat(middle)) <= reach)
                    around[count++] = beyond;
            }
        }
        return best;
    }

    /// <summary>Whether the straight line from a place to a point stays on the ground.</summary>
    internal bool Sees(in NavPoint from, Vector3 to)
    {
        var isInside = true;
        for (var side = 0; side < 3; side++)
        {
            if (!IsBeyond(from.Triangle, side, to))
                continue;
            isInside = false;
            // From a corner the line may leave over either side that ends there, though only one leads round the corner to it.
            if (Fit(from.Triangle, side, from.Position, to) >= -Tolerance && Follow(from.Triangle, side, from.Position, to))
                return true;
        }
        return isInside;
    }

    private bool Follow(int triangle, int exit, Vector3 from, Vector3 to)
    {
        for (var steps = 0; steps < LongestLine; steps++)
        {
            var before = triangle;
            triangle = NeighbourOf(triangle, exit);
            if (triangle < 0)
                return false;
            exit = -1;
            var isInside = true;
            var best = float.NegativeInfinity;
            for (var side = 0; side < 3; side++)
            {
                if (!IsBeyond(triangle, side, to))
                    continue;
                isInside = false;
                var fit = Fit(triangle, side, from, to);
                if (fit > best && NeighbourOf(triangle, side) != before)
                    (exit, best) = (side, fit);
            }
            if (isInside)
                return true;
            if (exit < 0)
                return false;
        }
        return false;
    }

    private bool IsBeyond(int triangle, int side, Vector3 point)
    {
        (var a, var b) = Side(triangle, side);
        return Turn(a, b, point) < -Tolerance * Vector2.Distance(Flat(a), Flat(b));
    }

    /// <summary>How clearly a line goes through between the ends of a side; negative when it passes beside it.</summary>
    private float Fit(int triangle, int side, Vector3 from, Vector3 to)
    {
        (var right, var left) = Side(triangle, side);
        return MathF.Min(Turn(from, to, left), -Turn(from, to, right)) / MathF.Max(Vector2.Distance(Flat(from), Flat(to)), Tolerance);
    }

    /// <summary>The point of a triangle that is nearest as seen from above.</summary>
    private Vector3 ClosestFlat(int triangle, Vector3 point)
    {
        (var a, var b, var c) = (Corner(triangle, 0), Corner(triangle, 1), Corner(triangle, 2));
        var flat = TriangleTree.ClosestPoint(a with { y = 0 }, b with { y = 0 }, c with { y = 0 }, point with { y = 0 });
        // Its height, from the shares of the three corners.
        var whole = Turn(a, b, c);
        flat.y = (Turn(b, c, flat) * a.y + Turn(c, a, flat) * b.y + Turn(a, b, flat) * c.y) / whole;
        return flat;
    }

    private static float DistanceToLine(Vector2 a, Vector2 b, Vector2 point)
    {
        var way = b - a;
        var along = Maths.Clamp01(Vector2.Dot(point - a, way) / MathF.Max(way.SqrLength, 1e-12f));
        return Vector2.Distance(a + way * along, point);
    }
}
