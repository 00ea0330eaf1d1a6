using System;
using System.Runtime.CompilerServices;

namespace Brimhold.Engine;

/// <summary>Remembers which stretches of an array have changed. Close ones become one, and too many become one as well.</summary>
internal struct DirtyRanges
{
    private const int Most = 16;
    private const int Gap = 64;

    private Ranges ranges;

    public int Count { get; private set; }

    public readonly (int Start, int End) this[int index] => ranges[index];

    public void Add(int start, int count)
    {
        if (count == 0)
            return;
        var end = start + count;
        for (var i = Count - 1; i >= 0; i--)
        {
            ref var range = ref ranges[i];
            if (start > range.End + Gap || end < range.Start - Gap)
                continue;
            range = (Math.Min(start, range.Start), Math.Max(end, range.End));
            return;
        }
        if (Count < Most)
        {
            ranges[Count++] = (start, end);
            return;
        }
        foreach (var (s, e) in ranges)
            (start, end) = (Math.Min(start, s), Math.Max(end, e));
        ranges[0] = (start, end);
        Count = 1;
    }

    public void Clear() => Count = 0;

    [InlineArray(Most)]
    private struct Ranges
    {
        private (int Start, int End) first;
    }
}
