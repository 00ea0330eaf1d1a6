/*
 * Computes the height of every tile, with sea below 0 and land above it before the last small
 * noise. Raise first marks land and sea on a coarse grid and says how fast each point rises. Erode
 * then grows that into mountains and valleys and scales it, Dig presses lake basins into the
 * result, and Fine interpolates the grid down to single tiles. The order matters: Dig works in the
 * scaled heights that Erode leaves. The tables of shapes are plain shares of the land, bent by
 * Warp before use.
 */
using System;
using System.Collections.Generic;
using System.Numerics;
using System.Threading.Tasks;

namespace Brimhold.Lands;

/// <summary>
/// Raises the continent out of the sea: mountains grow along a few lines while water carries them off, which gives them ridges and valleys.
/// That happens on a grid of its own, four tiles wide; the tiles then get their small shapes.
/// </summary>
internal static class Relief
{
    private const int Step = 4;
    /// <summary>
    /// One point more than there are steps, so that both the first and the last edge of the land
    /// have grid points.
    /// </summary>
    private const int Grid = Land.Size / Step + 1;
    private const float Highest = 15;

    // All places are shares of the land's width and height.
    private static readonly (Vector2 Middle, Vector2 Radii)[] lands =
    [
        (new(0.45f, 0.56f), new(0.31f, 0.25f)), (new(0.68f, 0.70f), new(0.20f, 0.15f)), (new(0.27f, 0.34f), new(0.14f, 0.19f)),
        (new(0.67f, 0.34f), new(0.18f, 0.17f)), (new(0.30f, 0.76f), new(0.14f, 0.11f)),
        (new(0.90f, 0.47f), new(0.045f, 0.075f)), (new(0.10f, 0.50f), new(0.04f, 0.055f)), (new(0.46f, 0.12f), new(0.075f, 0.04f)),
        (new(0.87f, 0.17f), new(0.055f, 0.045f)), (new(0.11f, 0.86f), new(0.05f, 0.04f)), (new(0.56f, 0.92f), new(0.06f, 0.025f)),
    ];

    private static readonly (Vector2 Middle, Vector2 Radii)[] bays =
    [
        (new(0.46f, 0.25f), new(0.085f, 0.16f)), (new(0.17f, 0.61f), new(0.11f, 0.045f)), (new(0.86f, 0.56f), new(0.12f, 0.055f)),
        (new(0.49f, 0.83f), new(0.05f, 0.10f)),
    ];

    private static readonly (Vector2[] Line, float Width, float Strength)[] ranges =
    [
        ([new(0.24f, 0.74f), new(0.34f, 0.66f), new(0.45f, 0.66f), new(0.55f, 0.58f), new(0.63f, 0.46f), new(0.71f, 0.38f)], 0.040f, 1f),
        ([new(0.60f, 0.76f), new(0.70f, 0.73f), new(0.78f, 0.66f)], 0.034f, 0.85f),
        ([new(0.21f, 0.43f), new(0.26f, 0.34f), new(0.25f, 0.24f)], 0.028f, 0.7f),
        ([new(0.66f, 0.27f), new(0.76f, 0.25f)], 0.024f, 0.5f),
        ([new(0.90f, 0.44f), new(0.90f, 0.51f)], 0.018f, 0.5f),
    ];

    private static readonly (Vector2 Middle, float Radius)[] lakes =
    [
        (new(0.42f, 0.50f), 0.030f), (new(0.57f, 0.68f), 0.024f), (new(0.31f, 0.58f), 0.017f), (new(0.66f, 0.58f), 0.018f),
        (new(0.29f, 0.80f), 0.014f), (new(0.60f, 0.36f), 0.015f), (new(0.77f, 0.76f), 0.013f),
    ];

    public static void Raise(float[] heights)
    {
        var rough = new float[Grid * Grid];
        var uplift = new float[Grid * Grid];
        for (var j = 0; j < Grid; j++)
        {
            for (var i = 0; i < Grid; i++)
            {
                var at = Warp(new Vector2(i, j) / (Grid - 1));
                var shore = Shore(at, i, j);
                // Uplift above 0 is how Erode tells land from sea, so the two arrays must agree.
                // Sea keeps its negative shore value, from which the depth is made later.
                rough[i + j * Grid] = shore > 0 ? 0.01f : shore;
                // Growth is damped near the coast: a shore value of 0.05 gives a factor of 0.45,
                // and from about 0.11 on it is full.
                uplift[i + j * Grid] = shore > 0 ? Growth(at, i, j) * Math.Clamp(shore * 9, 0.08f, 1) : 0;
            }
        }
        Erode(rough, uplift);
        Dig(rough);
        Parallel.For(0, Land.Size, y =>
        {
            for (var x = 0; x < Land.Size; x++)
                heights[x + y * Land.Size] = Fine(rough, x, y);
        });
    }

    private static Vector2 Warp(Vector2 at) => at + new Vector2(
        Noise.Smooth(at.X * 5, at.Y * 5, 1, 4), Noise.Smooth(at.X * 5, at.Y * 5, 2, 4)) * 0.055f;

    /// <summary>Above 0 on land, and more so far from the sea.</summary>
    private static float Shore(Vector2 at, int i, int j)
    {
        // Taking the greatest value joins the ellipses of land; taking the least then cuts out the
        // bays. The centre of the first ellipse gives 0.25 * 5 = 1.25 and its rim 0. The smaller
        // radius brings the values of big and small ellipses to a like scale.
        var land = -1f;
        foreach (var (middle, radii) in lands)
            land = MathF.Max(land, (1 - ((at - middle) / radii).Length()) * MathF.Min(radii.X, radii.Y) * 5);
        foreach (var (middle, radii) in bays)
            land = MathF.Min(land, (((at - middle) / radii).Length() - 1) * MathF.Min(radii.X, radii.Y) * 5);
        // The outer 4 percent of the grid is forced under water, after the noise so that this
        // cannot lift it again. Erode relies on a rim of sea.
        var edge = MathF.Min(MathF.Min(i, Grid - 1 - i), MathF.Min(j, Grid - 1 - j)) / (Grid * 0.04f);
        land += Noise.Smooth(i * 0.055f, j * 0.055f, 3, 5) * 0.24f;
        return edge < 1 ? MathF.Min(land, -0.15f) : land;
    }

    private static float Growth(Vector2 at, int i, int j)
    {
        var growth = 0.035f + 0.05f * MathF.Max(0, Noise.Smooth(i * 0.025f, j * 0.025f, 4, 3) + 0.15f);
        foreach (var (line, width, strength) in ranges)
        {
            var nearest = float.MaxValue;
            for (var k = 1; k < line.Length; k++)
            {
                var way = line[k] - line[k - 1];
                // Clamping the share keeps the nearest point on the segment itself, so a range
                // ends at its last point instead of running on as an endless line.
                var share = Math.Clamp(Vector2.Dot(at - line[k - 1], way) / way.LengthSquared(), 0, 1);
                nearest = MathF.Min(nearest, Vector2.Distance(at, line[k - 1] + way * share));
            }
            // At one width from the line the exponential leaves 0.37 of the strength, at two
            // widths 0.02.
            growth += strength * MathF.Exp(-(nearest * nearest) / (width * width)) * (0.75f + 0.5f * Noise.Smooth(i * 0.05f, j * 0.05f, 5, 2));
        }
        return growth;
    }

    /// <summary>Each round lifts the ground and lets rivers cut into it, the deeper the more land they drain.</summary>
    private static void Erode(float[] heights, float[] uplift)
    {
        const int Rounds = 36;
        const float Years = 1.5f;
        int[] around = [1, -1, Grid, -Grid, Grid + 1, Grid - 1, -Grid + 1, -Grid - 1];
        var order = new List<int>(heights.Length);
        var below = new int[heights.Length];
        var drained = new float[heights.Length];
        var queue = new PriorityQueue<int, float>();
        for (var round = 0; round < Rounds; round++)
        {
            order.Clear();
            Array.Fill(below, -1);
            Array.Fill(drained, 1);
            // Water leaves by the sea cells that touch land, so the flood starts there. A sea cell
            // points to itself, which also marks it as visited.
            for (var i = 0; i < heights.Length; i++)
            {
                if (uplift[i] > 0)
                    continue;
                below[i] = i;
                foreach (var step in around)
                {
                    if ((uint)(i + step) < heights.Length && uplift[i + step] > 0)
                    {
                        queue.Enqueue(i, heights[i]);
                        break;
                    }
                }
            }
            // Floods inland from the sea, lowest cell first. Each land cell learns the neighbour
            // its water runs to, and order lists a cell after the one below it.
            while (queue.TryDequeue(out var cell, out var level))
            {
                if (uplift[cell] > 0)
                    order.Add(cell);
                foreach (var step in around)
                {
                    var next = cell + step;
                    // The cast makes a negative index huge, so one test covers both ends of the
                    // array. Steps past the end of a row need no test: they start and land on the
                    // rim, which is sea.
                    if ((uint)next >= heights.Length || below[next] >= 0)
                        continue;
                    below[next] = cell;
                    // A cell lower than the level it was reached from counts as filled up to that
                    // level, so a hollow drains over its lowest rim and no water gets stuck.
                    queue.Enqueue(next, MathF.Max(heights[next], level));
                }
            }
            // Backwards through order means upstream first, so a cell has gathered all its water
            // before it hands it on.
            for (var i = order.Count - 1; i >= 0; i--)
                drained[below[order[i]]] += drained[order[i]];
            // Forwards here, because the formula needs the new height of the cell below.
            foreach (var cell in order)
            {
                var next = below[cell];
                var cut = Years * MathF.Sqrt(drained[cell]) / (next % Grid != cell % Grid && next / Grid != cell / Grid ? 1.414f : 1);
                // A weighted mean of the lifted cell and the one below, so a strong cut cannot
                // overshoot. Height 1, uplift 0.2, drainage 4 and a straight step down to 0.5 give
                // a cut of 3 and (1 + 0.3 + 1.5) / 4 = 0.7. Sea counts as 0, so rivers do not cut
                // below its surface.
                heights[cell] = (heights[cell] + Years * uplift[cell] + cut * MathF.Max(heights[next], 0)) / (1 + cut);
            }
        }
        // Scaling by the greatest height puts land between 0.12 and 15.12 and sea between -3.1 and
        // -0.1, whatever the rounds produced.
        var highest = 0f;
        foreach (var height in heights)
            highest = MathF.Max(highest, height);
        for (var i = 0; i < heights.Length; i++)
        {
            // The sea floor falls gently, so that shores are long and shallow.
            heights[i] = heights[i] > 0 ? 0.12f + heights[i] / highest * Highest : MathF.Max(heights[i] * 5, -3) - 0.1f;
        }
    }

    private static void Dig(float[] heights)
    {
        foreach (var (middle, radius) in lakes)
        {
            // Two passes, since the bowl needs the lowest ground of the whole disc first. With
            // lowest 1, a point of height 3 halfway out becomes 1 + 2 * 0.25 - 0.9 * 0.75 = 0.825;
            // at the rim nothing changes, so no step shows.
            var lowest = float.MaxValue;
            Each((i, share) => lowest = MathF.Min(lowest, heights[i]));
            Each((i, share) => heights[i] = MathF.Min(heights[i], lowest + (heights[i] - lowest) * share * share) - 0.9f * (1 - share * share));

            void Each(Action<int, float> cell)
            {
                for (var j = 0; j < Grid; j++)
                {
                    for (var i = 0; i < Grid; i++)
                    {
                        var share = Vector2.Distance(Warp(new Vector2(i, j) / (Grid - 1)), middle) / radius;
                        if (share < 1 && heights[i + j * Grid] > 0)
                            cell(i + j * Grid, share);
                    }
                }
            }
        }
    }

    private static float Fine(float[] rough, int x, int y)
    {
        // Bending the grid a little hides it.
        var u = (x + Noise.Smooth(x * 0.06f, y * 0.06f, 6, 2) * 5) / Step;
        var v = (y + Noise.Smooth(x * 0.06f, y * 0.06f, 7, 2) * 5) / Step;
        // Four points are read in each direction, from i - 1 to i + 2, so i must stay between 1
        // and Grid - 3.
        int i = Math.Clamp((int)u, 1, Grid - 3), j = Math.Clamp((int)v, 1, Grid - 3);
        u = Math.Clamp(u - i, 0, 1);
        v = Math.Clamp(v - j, 0, 1);
        Span<float> rows = stackalloc float[4];
        for (var row = 0; row < 4; row++)
        {
            var at = i - 1 + (j - 1 + row) * Grid;
            rows[row] = Curve(rough[at], rough[at + 1], rough[at + 2], rough[at + 3], u);
        }
        var height = Curve(rows[0], rows[1], rows[2], rows[3], v);
        var grain = Noise.Smooth(x * 0.11f, y * 0.11f, 8, 3);
        // Shores are ragged, plains even, mountains rough.
        return height + grain * (0.035f + 0.16f * MathF.Exp(-height * height * 12) + 0.05f * MathF.Max(0, height - 0.8f));
    }

    /// <summary>
    /// A cubic that passes through b at t = 0 and c at t = 1, with a and d setting the slopes so
    /// that neighbouring pieces join smoothly. It may swing a little beyond b and c.
    /// </summary>
    private static float Curve(float a, float b, float c, float d, float t) =>
        b + 0.5f * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)));
}
