using System;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Brimhold.Engine;

namespace OpenScripts.GameApp.LODMap.MiniArea;

/// <summary>The numbered records of one territory file, read in place. What a damaged file doesn't hold is empty.</summary>
internal sealed class AreaRecords
{
    private readonly byte[] bytes;

    /// <summary>Where the first record begins; the table of starts counts from here.</summary>
    private readonly int begin;

    private AreaRecords(byte[] bytes, int count) => (this.bytes, Count, begin) = (bytes, count, 4 + 4 * count);

    public int Count { get; }

    /// <returns>null when the file is missing or damaged, which is logged here.</returns>
    public static AreaRecords? Open(string path, TextAsset? file)
    {
        if (file == null)
        {
            EngineLog.Warn($"The territory file {path} is missing");
            return null;
        }
        var bytes = file.Bytes;
        // The count has 16 bits, and the first start after it is 0.
        if (bytes.Length >= 4 && MemoryMarshal.Read<int>(bytes) is >= 0 and <= ushort.MaxValue and var count && 4 + 4 * count <= bytes.Length)
            return new AreaRecords(bytes, count);
        EngineLog.Error($"The territory file {path} is damaged");
        return null;
    }

    /// <summary>From the record's first byte to the end of the file.</summary>
    public ReadOnlySpan<byte> this[int id]
    {
        get
        {
            if ((uint)id >= (uint)Count)
                return default;
            var start = MemoryMarshal.Read<int>(bytes.AsSpan(2 + 4 * id));
            return (uint)start > (uint)(bytes.Length - begin) ? default : bytes.AsSpan(begin + start);
        }
    }

    /// <summary>Takes a list that begins with its length.</summary>
    public static ReadOnlySpan<T> TakeList<T>(scoped ref ReadOnlySpan<byte> record) where T : unmanaged
    {
        if (record.Length < 2)
            return default;
        var size = MemoryMarshal.Read<ushort>(record) * Unsafe.SizeOf<T>();
        if (size > record.Length - 2)
        {
            record = default;
            return default;
        }
        var list = MemoryMarshal.Cast<byte, T>(record.Slice(2, size));
        record = record[(2 + size)..];
        return list;
    }
}
