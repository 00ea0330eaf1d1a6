/*
 * Gives a value for a time by joining sorted keys with cubic pieces. SetKeys and AddKey keep the
 * keys in order of time, and AfterLoad sorts them again after loading, because the binary search
 * in Evaluate relies on that order. Evaluate first settles times outside the keys, by holding an
 * end value or folding the time back with Wrap, then lets Hermite blend the two neighbouring keys.
 */
using System;
using System.Collections.Generic;
using System.Runtime.InteropServices;

namespace Brimhold.Engine;

/// <summary>A point of a <see cref="Curve"/>. An infinite tangent makes the curve hold its value up to the next key.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct CurveKey(float time, float value, float inTangent = 0, float outTangent = 0)
{
    /// <summary>
    /// Tangents are slopes, value per unit of time: inTangent shapes the piece that ends at this
    /// key, outTangent the one that starts here.
    /// </summary>
    public float time = time, value = value, inTangent = inTangent, outTangent = outTangent;
}

/// <summary>What a curve does before its first and after its last key.</summary>
public enum CurveEnd { Hold = 0, Repeat = 1, Mirror = 2 }

/// <summary>A smooth function of time through a list of keys. Without keys it counts as absent and is 0 everywhere.</summary>
public sealed class Curve : IStoredHooks
{
    [Stored] private CurveKey[] keys = [];
    [Stored] private CurveEnd before;
    [Stored] private CurveEnd after;

    public Curve() { }

    public Curve(params ReadOnlySpan<CurveKey> keys) => SetKeys(keys);

    public static Curve Linear(float startTime = 0, float startValue = 0, float endTime = 1, float endValue = 1)
    {
        // The same slope at both ends turns the cubic into a straight line.
        var slope = (endValue - startValue) / (endTime - startTime);
        return new(new CurveKey(startTime, startValue, slope, slope), new CurveKey(endTime, endValue, slope, slope));
    }

    /// <summary>Starts and ends gently.</summary>
    public static Curve EaseInOut(float startTime = 0, float startValue = 0, float endTime = 1, float endValue = 1) =>
        new(new CurveKey(startTime, startValue), new CurveKey(endTime, endValue));

    public CurveEnd Before { get => before; set => before = value; }
    public CurveEnd After { get => after; set => after = value; }

    /// <summary>In order of time.</summary>
    public ReadOnlySpan<CurveKey> Keys => keys;
    public int KeyCount => keys.Length;
    public CurveKey this[int index] => keys[index];

    public void SetKeys(ReadOnlySpan<CurveKey> newKeys)
    {
        var sorted = newKeys.ToArray();
        // Insertion keeps keys of the same time in their order; lists are short and nearly always sorted.
        for (var i = 1; i < sorted.Length; i++)
        {
            var key = sorted[i];
            var place = i;
            for (; place > 0 && sorted[place - 1].time > key.time; place--)
                sorted[place] = sorted[place - 1];
            sorted[place] = key;
        }
        keys = sorted;
    }

    /// <returns>the new key's index</returns>
    public int AddKey(CurveKey key)
    {
        // Searching from the back puts the key after others of the same time, as SetKeys does.
        var place = keys.Length;
        while (place > 0 && keys[place - 1].time > key.time)
            place--;
        var longer = new List<CurveKey>(keys);
        longer.Insert(place, key);
        keys = longer.ToArray();
        return place;
    }

    public void RemoveKey(int index)
    {
        var shorter = new List<CurveKey>(keys);
        shorter.RemoveAt(index);
        keys = shorter.ToArray();
    }

    void IStoredHooks.BeforeSave()
    {
    }

    void IStoredHooks.AfterLoad() => SetKeys(keys);

    public float Evaluate(float time)
    {
        var keys = this.keys;
        if (keys.Length == 0)
            return 0;
        float start = keys[0].time, end = keys[^1].time;
        if (time < start)
        {
            if (before == CurveEnd.Hold || end <= start)
                return keys[0].value;
            time = Wrap(time, start, end, before);
        }
        else if (time >= end)
        {
            // At end itself the last value is due; Repeat would wrap that time to start.
            if (after == CurveEnd.Hold || end <= start || time == end)
                return keys[^1].value;
            time = Wrap(time, start, end, after);
        }

        // Here there are two keys or more. Where keys share a time, low moves on to the later one,
        // which makes a step.
        int low = 0, high = keys.Length - 1;
        while (high - low > 1)
        {
            var middle = (low + high) >> 1;
            if (keys[middle].time <= time)
                low = middle;
            else
                high = middle;
        }
        return Hermite(in keys[low], in keys[high], time);
    }

    /// <summary>
    /// With keys from 1 to 3, time 3.5 lies 2.5 past start: Repeat leaves 0.5 and gives 1.5, Mirror
    /// runs back from the end to 2.5.
    /// </summary>
    private static float Wrap(float time, float start, float end, CurveEnd how) =>
        start + (how == CurveEnd.Repeat ? Maths.Repeat(time - start, end - start) : Maths.PingPong(time - start, end - start));

    private static float Hermite(in CurveKey a, in CurveKey b, float time)
    {
        var length = b.time - a.time;
        if (length <= 0)
            return b.value;
        // A wrapped time can equal b.time, as at the turn of Mirror, hence the test. In the cubic
        // an infinite tangent would give infinity or NaN.
        if (float.IsInfinity(a.outTangent) || float.IsInfinity(b.inTangent))
            return time < b.time ? a.value : b.value;

        // Tangents are multiplied by length because t counts in parts of the piece, not in time.
        // EaseInOut with its defaults gives 0.15625 at time 0.25.
        float t = (time - a.time) / length, rest = 1 - t;
        return rest * rest * ((1 + 2 * t) * a.value + t * length * a.outTangent)
             + t * t * ((3 - 2 * t) * b.value - rest * length * b.inTangent);
    }
}
