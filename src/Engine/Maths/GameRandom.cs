using System;

namespace Brimhold.Engine;

/// <summary>A generator of random numbers (PCG, 32 bits). The same state always gives the same numbers. Not for secrets.</summary>
public sealed class RandomSource
{
    private const ulong Multiplier = 6364136223846793005, Increment = 1442695040888963407;

    public RandomSource() => State = (ulong)Random.Shared.NextInt64();

    public RandomSource(int seed) => Seed(seed);

    /// <summary>Everything there is to save and restore.</summary>
    public ulong State { get; set; }

    public void Seed(int seed)
    {
        State = Increment + (uint)seed;
        NextBits();
    }

    private uint NextBits()
    {
        var old = State;
        State = old * Multiplier + Increment;
        return uint.RotateRight((uint)(((old >> 18) ^ old) >> 27), (int)(old >> 59));
    }

    /// <returns>a number from min to below max; min when there is none</returns>
    public int Range(int min, int max)
    {
        if (max <= min)
            return min;
        var count = (uint)max - (uint)min;
        // The few highest draws that would favour some results are drawn again.
        var product = (ulong)NextBits() * count;
        if ((uint)product < count)
        {
            var unfair = (0 - count) % count;
            while ((uint)product < unfair)
                product = (ulong)NextBits() * count;
        }
        return (int)((uint)min + (uint)(product >> 32));
    }

    /// <returns>a number from min to max, both included</returns>
    public float Range(float min, float max)
    {
        var t = Value;
        return min * (1 - t) + max * t;
    }

    /// <summary>0 to 1, both included.</summary>
    public float Value => (NextBits() >> 8) / (float)0xFFFFFF;

    /// <summary>A point in the sphere of radius 1, all places alike.</summary>
    public Vector3 InsideUnitSphere
    {
        get
        {
            while (true)
            {
                var point = new Vector3(Range(-1f, 1f), Range(-1f, 1f), Range(-1f, 1f));
                if (point.SqrLength <= 1)
                    return point;
            }
        }
    }

    public Vector2 InsideUnitCircle
    {
        get
        {
            while (true)
            {
                var point = new Vector2(Range(-1f, 1f), Range(-1f, 1f));
                if (point.SqrLength <= 1)
                    return point;
            }
        }
    }
}

/// <summary>The one random generator that the game shares. Main thread only.</summary>
public static class GameRandom
{
    private static readonly RandomSource source = new();

    public static ulong State { get => source.State; set => source.State = value; }
    public static void Seed(int seed) => source.Seed(seed);

    /// <inheritdoc cref="RandomSource.Range(int, int)"/>
    public static int Range(int min, int max) => source.Range(min, max);
    /// <inheritdoc cref="RandomSource.Range(float, float)"/>
    public static float Range(float min, float max) => source.Range(min, max);
    /// <inheritdoc cref="RandomSource.Value"/>
    public static float Value => source.Value;
    /// <inheritdoc cref="RandomSource.InsideUnitSphere"/>
    public static Vector3 InsideUnitSphere => source.InsideUnitSphere;
    /// <inheritdoc cref="RandomSource.InsideUnitCircle"/>
    public static Vector2 InsideUnitCircle => source.InsideUnitCircle;
}
