using System;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Runtime.Intrinsics;
using Brimhold.Formats.Bundles;

namespace Brimhold.Engine;

/// <summary>
/// Placements of many objects whose keys stand at the same times, as exported figures have them: the keys around a moment are
/// found once for all. A row holds the rotations first, then the positions, then the scales.
/// </summary>
[Serializable]
internal sealed class KeyTable
{
    // Up to 45 degrees between two keys, the cheap way from one to the other is off by a tenth of a degree at most.
    private const float FarApart = 0.9239f;

    [Stored] private int count;
    [Stored] private bool stepped;
    [Stored] private string[] rotations = [];
    [Stored] private string[] positions = [];
    [Stored] private string[] scales = [];

    private float[] times = [];
    private float[] values = [];
    private float keysPerSecond;
    private bool wideTurns;

    /// <summary>Paths of the objects, from the one that plays the clip.</summary>
    public string[] Rotations => rotations;

    public string[] Positions => positions;

    public string[] Scales => scales;

    public int Tracks => rotations.Length + positions.Length + scales.Length;

    public float End => times.Length == 0 ? 0 : times[^1];

    private int Stride => rotations.Length * 4 + (positions.Length + scales.Length) * 3;

    /// <summary>Takes the numbers that follow the clip's record: the times, then a row of values for each.</summary>
    public void Read(ref PackedInput input)
    {
        var numbers = (long)count * (1 + Stride);
        if (count < 1 || numbers > input.Left / sizeof(float))
            throw new DamagedBundleException("its keys are cut off");
        times = MemoryMarshal.Cast<byte, float>(input.Bytes(count * sizeof(float))).ToArray();
        values = MemoryMarshal.Cast<byte, float>(input.Bytes(count * Stride * sizeof(float))).ToArray();
        for (var i = 1; i < count; i++)
        {
            if (!(times[i] > times[i - 1]))
                throw new DamagedBundleException("its keys are out of order");
        }
        keysPerSecond = count > 1 ? (count - 1) / (times[^1] - times[0]) : 0;
        for (var i = 1; i < count; i++)
            Straighten(i);
    }

    /// <param name="bones">The place in the pose of each track, in the order of a row.</param>
    public void Sample(float time, Pose pose, ReadOnlySpan<int> bones)
    {
        var key = Find(time, out var blend);
        var stride = Stride;
        ref var row = ref values[key * stride];
        ref var next = ref blend == 0 ? ref row : ref values[(key + 1) * stride];
        var to = pose.Bones;
        var track = 0;
        for (; track < rotations.Length; track++)
        {
            to[bones[track]].rotation = Turn(ref row, ref next, blend);
            row = ref Unsafe.Add(ref row, 4);
            next = ref Unsafe.Add(ref next, 4);
        }
        for (var end = track + positions.Length; track < end; track++)
        {
            to[bones[track]].position = Move(ref row, ref next, blend);
            row = ref Unsafe.Add(ref row, 3);
            next = ref Unsafe.Add(ref next, 3);
        }
        for (var end = track + scales.Length; track < end; track++)
        {
            to[bones[track]].scale = Move(ref row, ref next, blend);
            row = ref Unsafe.Add(ref row, 3);
            next = ref Unsafe.Add(ref next, 3);
        }
    }

    /// <summary>How far the position of the given track moves over the ground from its first key to its last.</summary>
    public float Travel(int position)
    {
        var at = rotations.Length * 4 + position * 3;
        var last = (count - 1) * Stride + at;
        return new Vector2(values[last] - values[at], values[last + 2] - values[at + 2]).Length;
    }

    /// <returns>the last key that is not after the time</returns>
    private int Find(float time, out float blend)
    {
        blend = 0;
        if (!(time > times[0]))
            return 0;
        if (time >= times[^1])
            return count - 1;
        // Keys mostly stand at even distances, so the guess is right or next to it.
        var key = Math.Min((int)((time - times[0]) * keysPerSecond), count - 2);
        if (times[key] > time || times[key + 1] <= time)
        {
            key = Array.BinarySearch(times, time);
            if (key < 0)
                key = ~key - 1;
        }
        if (!stepped)
            blend = (time - times[key]) / (times[key + 1] - times[key]);
        return key;
    }

    private Quaternion Turn(ref float from, ref float to, float blend)
    {
        if (wideTurns)
            return Quaternion.Slerp(Unsafe.As<float, Quaternion>(ref from), Unsafe.As<float, Quaternion>(ref to), blend);
        var a = Vector128.LoadUnsafe(ref from);
        var mixed = a + (Vector128.LoadUnsafe(ref to) - a) * blend;
        mixed /= Vector128.Sqrt(Vector128.Create(Vector128.Dot(mixed, mixed)));
        return Unsafe.BitCast<Vector128<float>, Quaternion>(mixed);
    }

    private static Vector3 Move(ref float from, ref float to, float blend)
    {
        ref var a = ref Unsafe.As<float, Vector3>(ref from);
        ref var b = ref Unsafe.As<float, Vector3>(ref to);
        return new Vector3(a.x + (b.x - a.x) * blend, a.y + (b.y - a.y) * blend, a.z + (b.z - a.z) * blend);
    }

    /// <summary>A rotation and its negative are the same; keys that follow each other must be near as numbers too.</summary>
    private void Straighten(int key)
    {
        var rows = MemoryMarshal.Cast<float, Quaternion>(values.AsSpan((key - 1) * Stride, rotations.Length * 4));
        var next = MemoryMarshal.Cast<float, Quaternion>(values.AsSpan(key * Stride, rotations.Length * 4));
        for (var i = 0; i < rows.Length; i++)
        {
            var near = Quaternion.Dot(rows[i], next[i]);
            if (near < 0)
                next[i] = new Quaternion(-next[i].x, -next[i].y, -next[i].z, -next[i].w);
            wideTurns |= MathF.Abs(near) < FarApart;
        }
    }
}
