using System;
using System.Runtime.InteropServices;

namespace Brimhold.Engine;

/// <summary>Orders items by keys of 128 bits without comparing them: a stable radix sort that skips the bytes in which all keys agree.</summary>
internal sealed class SortKeys
{
    private UInt128[] keys = new UInt128[64];
    private int[] order = new int[64];
    private int[] other = new int[64];

    public void Set(int index, UInt128 key)
    {
        if (index >= keys.Length)
            Array.Resize(ref keys, keys.Length * 2);
        keys[index] = key;
    }

    public UInt128 this[int index] => keys[index];

    /// <summary>What the last <see cref="Sort"/> has found.</summary>
    public ReadOnlySpan<int> Order => order;

    /// <returns>the numbers of the first <paramref name="count"/> items in the order of their keys</returns>
    public ReadOnlySpan<int> Sort(int count)
    {
        if (order.Length < count)
        {
            order = new int[keys.Length];
            other = new int[keys.Length];
        }
        var differing = UInt128.Zero;
        var sorted = true;
        for (var i = 0; i < count; i++)
        {
            order[i] = i;
            if (i == 0)
                continue;
            differing |= keys[i] ^ keys[0];
            sorted &= keys[i] >= keys[i - 1];
        }
        if (sorted)
            return order.AsSpan(0, count);
        var bytes = MemoryMarshal.AsBytes(keys.AsSpan(0, count));
        Span<int> starts = stackalloc int[256];
        for (var digit = 0; digit < 16; digit++)
        {
            if ((byte)(differing >> digit * 8) != 0)
                SortByDigit(bytes[digit..], count, starts);
        }
        return order.AsSpan(0, count);
    }

    private void SortByDigit(ReadOnlySpan<byte> digits, int count, Span<int> starts)
    {
        starts.Clear();
        for (var i = 0; i < count; i++)
            starts[digits[i * 16]]++;
        var sum = 0;
        foreach (ref var start in starts)
            (start, sum) = (sum, sum + start);
        for (var i = 0; i < count; i++)
        {
            var item = order[i];
            other[starts[digits[item * 16]]++] = item;
        }
        (order, other) = (other, order);
    }
}
