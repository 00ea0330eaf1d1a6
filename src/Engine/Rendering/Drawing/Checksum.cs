using System;
using System.Runtime.InteropServices;

namespace Brimhold.Engine;

/// <summary>A quick number for much data: equal data gives equal numbers, other data practically never does.</summary>
internal struct Checksum
{
    private const ulong Factor = 0x9E3779B97F4A7C15;

    private ulong first, second;

    public readonly ulong Value => (first ^ (second << 32 | second >> 32)) | 1;

    public void Add(ulong number)
    {
        first = (first ^ number) * Factor;
        first ^= first >> 29;
    }

    public void Add(uint high, uint low) => Add((ulong)high << 32 | low);

    public void AddNumbers(ReadOnlySpan<float> numbers)
    {
        var pairs = numbers.Length / 2 * 2;
        Add(numbers[..pairs]);
        if (pairs < numbers.Length)
            Add(BitConverter.SingleToUInt32Bits(numbers[^1]));
    }

    /// <summary>Whole eights of bytes.</summary>
    public void Add<T>(ReadOnlySpan<T> items) where T : unmanaged
    {
        var numbers = MemoryMarshal.Cast<T, ulong>(items);
        // Two sums side by side: each step waits for the one before.
        for (var i = 0; i + 1 < numbers.Length; i += 2)
        {
            first = (first ^ numbers[i]) * Factor;
            second = (second ^ numbers[i + 1]) * Factor;
            first ^= first >> 29;
            second ^= second >> 31;
        }
        if (numbers.Length % 2 != 0)
            Add(numbers[^1]);
    }
}
