/*
 * Walks 200,000 small steps through the noise in one to four dimensions at once, and keeps the
 * lowest value, the highest value and the largest change between neighbours for the checks after
 * the loop.
 */
using System;
using HexTiles;
using Xunit;

namespace Brimhold.Game.Tests.HexMap;

public sealed class NoiseTests
{
    private readonly SimplexNoise noise = new();

    /// <summary>The land must not have steps, wherever a simplex or a cell of the table ends.</summary>
    [Fact]
    public void NoiseIsSmoothAndFillsItsRange()
    {
        const double Step = 0.001;
        double least = 0, most = 0, jump = 0;
        for (var i = 0; i < 200_000; i++)
        {
            // x runs from 0 to 200 while the other axes move at other rates, y and z through
            // negative numbers too, so the walk crosses cells at a slant.
            var (x, y, z, w) = (i * Step, i * Step * 0.31 - 40, i * Step * -0.17, i * Step * 0.7);
            double[] now = [noise.Noise(x), noise.Noise(x, y), noise.Noise(x, y, z), noise.Noise(x, y, z, w)];
            // Only x moves on, so a jump of 0.03 over 0.001 allows a slope of 30.
            double[] next = [noise.Noise(x + Step), noise.Noise(x + Step, y), noise.Noise(x + Step, y, z), noise.Noise(x + Step, y, z, w)];
            for (var d = 0; d < now.Length; d++)
            {
                (least, most) = (Math.Min(least, now[d]), Math.Max(most, now[d]));
                jump = Math.Max(jump, Math.Abs(next[d] - now[d]));
            }
        }
        Assert.InRange(least, -1.01, -0.8);
        Assert.InRange(most, 0.8, 1.01);
        Assert.InRange(jump, 0, 0.03);
        Assert.Equal((0, 0, 0, 0), (noise.Noise(3), noise.Noise(0, 0), noise.Noise(0, 0, 0), noise.Noise(0, 0, 0, 0)));
    }
}
