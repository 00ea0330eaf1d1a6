using System;
using System.Numerics;
using System.Runtime.InteropServices;

namespace Brimhold.Engine;

/// <summary>What is known of each particle. Every value has a stretch of its own in one array, so that several are computed at once.</summary>
internal enum ParticleLane
{
    X, Y, Z,
    SpeedX, SpeedY, SpeedZ,
    /// <summary>0 at birth to 1 at death.</summary>
    Age,
    /// <summary>How much older it gets in a second.</summary>
    Aging,
    Size,
    /// <summary>Radians.</summary>
    Turn,
    Spin,
    /// <summary>Four bytes, see <see cref="ParticleSet.Colors"/>.</summary>
    Color,
    /// <summary>0 to 1, the particle's own for life.</summary>
    Chance,
    /// <summary>A whole number, see <see cref="ParticleTracks"/>.</summary>
    Track,
}

/// <summary>The living particles of a system, oldest first.</summary>
internal sealed class ParticleSet
{
    private const int Lanes = (int)ParticleLane.Track + 1;

    private float[] values = [];
    private int capacity;

    public int Count { get; private set; }

    public Span<float> this[ParticleLane lane] => values.AsSpan((int)lane * capacity, Count);

    public Span<Color32> Colors => MemoryMarshal.Cast<float, Color32>(this[ParticleLane.Color]);

    public Span<int> Tracks => MemoryMarshal.Cast<float, int>(this[ParticleLane.Track]);

    /// <summary>Makes room for more; their values are whatever lay there.</summary>
    /// <returns>the first new one</returns>
    public int Add(int count)
    {
        var first = Count;
        if (first + count > capacity)
            Grow(first + count);
        Count += count;
        return first;
    }

    public void Clear() => Count = 0;

    /// <summary>Removes those that have died. The others keep their order.</summary>
    public void Compact()
    {
        var ages = this[ParticleLane.Age];
        var kept = 0;
        while (kept < ages.Length && ages[kept] < 1)
            kept++;
        // Neighbours mostly die one after another, so the living are moved in stretches.
        for (var at = kept; at < Count;)
        {
            while (at < Count && ages[at] >= 1)
                at++;
            var start = at;
            while (at < Count && ages[at] < 1)
                at++;
            for (var lane = 0; lane < Lanes; lane++)
                values.AsSpan(lane * capacity + start, at - start).CopyTo(values.AsSpan(lane * capacity + kept));
            kept += at - start;
        }
        Count = kept;
    }

    /// <summary>Everything gets older, faster or slower, and moves on.</summary>
    /// <param name="push">Change of speed in a second.</param>
    /// <param name="keep">The share of the speed that is left after the step.</param>
    /// <returns>whether somebody has died</returns>
    public bool Move(float seconds, Vector3 push, float keep)
    {
        Move(ParticleLane.X, ParticleLane.SpeedX, push.x * seconds, keep, seconds);
        Move(ParticleLane.Y, ParticleLane.SpeedY, push.y * seconds, keep, seconds);
        Move(ParticleLane.Z, ParticleLane.SpeedZ, push.z * seconds, keep, seconds);
        Span<Vector<float>> ages = Wide(ParticleLane.Age), aging = Wide(ParticleLane.Aging);
        Span<Vector<float>> turns = Wide(ParticleLane.Turn), spins = Wide(ParticleLane.Spin);
        var oldest = Vector<float>.Zero;
        for (var i = 0; i < ages.Length; i++)
        {
            ages[i] += aging[i] * seconds;
            turns[i] += spins[i] * seconds;
            oldest = Vector.Max(oldest, ages[i]);
        }
        return Vector.GreaterThanOrEqualAny(oldest, Vector<float>.One);
    }

    /// <summary>Pushes each particle by the swirl at its place.</summary>
    public void Swirl(in ParticleSwirl swirl, float time, float seconds)
    {
        Span<Vector<float>> x = Wide(ParticleLane.X), y = Wide(ParticleLane.Y), z = Wide(ParticleLane.Z);
        Span<Vector<float>> speedX = Wide(ParticleLane.SpeedX), speedY = Wide(ParticleLane.SpeedY), speedZ = Wide(ParticleLane.SpeedZ);
        var turns = 1 / Math.Max(0.01f, swirl.width);
        var push = swirl.strength * seconds;
        var phase = new Vector<float>(time * swirl.pace);
        for (var i = 0; i < x.Length; i++)
        {
            speedX[i] += Wave(y[i] * turns + phase) * push;
            speedY[i] += Wave(z[i] * turns + phase) * (push * 0.5f);
            speedZ[i] += Wave(x[i] * turns - phase) * push;
        }
    }

    /// <summary>The box around all places.</summary>
    public (Vector3 Min, Vector3 Max) Extent()
    {
        Vector3 min = default, max = default;
        (min.x, max.x) = Extent(this[ParticleLane.X]);
        (min.y, max.y) = Extent(this[ParticleLane.Y]);
        (min.z, max.z) = Extent(this[ParticleLane.Z]);
        return (min, max);
    }

    private void Move(ParticleLane place, ParticleLane speed, float push, float keep, float seconds)
    {
        Span<Vector<float>> places = Wide(place), speeds = Wide(speed);
        for (var i = 0; i < places.Length; i++)
        {
            var next = (speeds[i] + new Vector<float>(push)) * keep;
            speeds[i] = next;
            places[i] += next * seconds;
        }
    }

    /// <summary>A sine in all but name: one wave for each whole number.</summary>
    private static Vector<float> Wave(Vector<float> turns)
    {
        var place = (turns - Vector.Floor(turns)) * 2 - Vector<float>.One;
        return place * (Vector<float>.One - Vector.Abs(place)) * 4;
    }

    private static (float Min, float Max) Extent(ReadOnlySpan<float> values)
    {
        var whole = MemoryMarshal.Cast<float, Vector<float>>(values);
        Vector<float> low = new(values[0]), high = low;
        foreach (var some in whole)
        {
            low = Vector.Min(low, some);
            high = Vector.Max(high, some);
        }
        float min = values[0], max = min;
        for (var i = 0; i < Vector<float>.Count; i++)
            (min, max) = (Math.Min(min, low[i]), Math.Max(max, high[i]));
        foreach (var value in values[(whole.Length * Vector<float>.Count)..])
            (min, max) = (Math.Min(min, value), Math.Max(max, value));
        return (min, max);
    }

    /// <summary>The lane as vectors. The last one reaches into room that no particle uses.</summary>
    private Span<Vector<float>> Wide(ParticleLane lane)
    {
        var width = Vector<float>.Count;
        return MemoryMarshal.Cast<float, Vector<float>>(values.AsSpan((int)lane * capacity, (Count + width - 1) / width * width));
    }

    private void Grow(int wanted)
    {
        var size = Math.Max(64, (int)BitOperations.RoundUpToPowerOf2((uint)wanted));
        var larger = new float[size * Lanes];
        for (var lane = 0; lane < Lanes; lane++)
            values.AsSpan(lane * capacity, Count).CopyTo(larger.AsSpan(lane * size));
        (values, capacity) = (larger, size);
    }
}
