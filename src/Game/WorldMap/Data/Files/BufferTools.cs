using System;
using System.Collections.Generic;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>
/// Reads and writes the values of map files at an offset, which moves on past each. The lowest byte comes first, as on every machine
/// that runs the client. What doesn't fit into the buffer fails and changes nothing.
/// </summary>
public static class BufferTools
{
    public static void WriteBuffer<T>(byte[] buf, ref int Offset, T value) where T : unmanaged =>
        MemoryMarshal.Write(Take(buf, ref Offset, Unsafe.SizeOf<T>()), in value);

    /// <param name="count">Bytes, not elements.</param>
    public static void WriteBuffer<T>(byte[] buf, ref int Offset, T[] value, int count) where T : unmanaged
    {
        var from = MemoryMarshal.AsBytes(value.AsSpan())[..count];
        from.CopyTo(Take(buf, ref Offset, count));
    }

    public static void ReadBuffer<T>(byte[] buf, ref int Offset, ref T value) where T : unmanaged =>
        value = MemoryMarshal.Read<T>(Take(buf, ref Offset, Unsafe.SizeOf<T>()));

    public static void ReadBuffer(byte[] buf, ref int Offset, ref bool value) => value = Take(buf, ref Offset, 1)[0] == 1;

    /// <summary>Colours are stored as alpha, red, blue, green.</summary>
    public static void ReadBuffer(byte[] buf, ref int Offset, ref Color value)
    {
        Vector4 arbg = default;
        ReadBuffer(buf, ref Offset, ref arbg);
        value = new Color(arbg.y, arbg.w, arbg.z, arbg.x);
    }

    /// <inheritdoc cref="WriteBuffer{T}(byte[], ref int, T[], int)"/>
    public static void ReadBuffer<T>(byte[] buf, ref int Offset, T[] value, int count) where T : unmanaged
    {
        var to = MemoryMarshal.AsBytes(value.AsSpan())[..count];
        Take(buf, ref Offset, count).CopyTo(to);
    }

    /// <summary>Gives 0 at the buffer's end.</summary>
    public static void ReadLen(byte[] buf, ref int Offset, ref int value)
    {
        if (Offset < buf.Length)
            ReadBuffer(buf, ref Offset, ref value);
        else
            value = 0;
    }

    /// <summary>Fills an empty list, which takes no more room than it needs.</summary>
    internal static void ReadList<T>(byte[] buf, ref int offset, int count, List<T> list) where T : unmanaged
    {
        if (count <= 0)
            return;
        var bytes = Take(buf, ref offset, (int)Math.Min((long)count * Unsafe.SizeOf<T>(), int.MaxValue));
        list.Capacity = count;
        CollectionsMarshal.SetCount(list, count);
        bytes.CopyTo(MemoryMarshal.AsBytes(CollectionsMarshal.AsSpan(list)));
    }

    /// <summary>The next bytes, which must all be there.</summary>
    internal static Span<byte> Take(byte[] buf, ref int offset, int size)
    {
        if ((uint)offset > (uint)buf.Length || (uint)size > (uint)(buf.Length - offset))
            throw new ArgumentOutOfRangeException(nameof(offset), offset, $"{size} bytes are wanted here, where only {buf.Length} are in all.");
        var bytes = buf.AsSpan(offset, size);
        offset += size;
        return bytes;
    }
}
