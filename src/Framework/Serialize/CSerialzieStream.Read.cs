using System;
using System.Buffers.Binary;
using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;
using Brimhold.Engine;

namespace Brimhold.Framework.Serialize;

public partial class CSerialzieStream
{
    /// <summary>Moves past the next bytes, if there are that many before the capacity.</summary>
    private bool Take(int count, out ReadOnlySpan<byte> bytes)
    {
        if (count > m_nSizeMax - m_nPos)
        {
            bytes = default;
            return false;
        }
        bytes = m_pData.AsSpan(m_nPos, count);
        m_nPos += count;
        return true;
    }

    public void ReadInt(ref byte value)
    {
        if (Take(1, out var bytes))
            value = bytes[0];
    }

    public void ReadInt(ref bool value)
    {
        if (Take(1, out var bytes))
            value = bytes[0] != 0;
    }

    public void ReadInt(ref short value)
    {
        if (Take(2, out var bytes))
            value = BinaryPrimitives.ReadInt16LittleEndian(bytes);
    }

    public void ReadInt(ref ushort value)
    {
        if (Take(2, out var bytes))
            value = BinaryPrimitives.ReadUInt16LittleEndian(bytes);
    }

    public void ReadInt(ref int value)
    {
        if (Take(4, out var bytes))
            value = BinaryPrimitives.ReadInt32LittleEndian(bytes);
    }

    public void ReadInt(ref uint value)
    {
        if (Take(4, out var bytes))
            value = BinaryPrimitives.ReadUInt32LittleEndian(bytes);
    }

    public void ReadInt(ref long value)
    {
        if (Take(8, out var bytes))
            value = BinaryPrimitives.ReadInt64LittleEndian(bytes);
    }

    public void ReadInt(ref ulong value)
    {
        if (Take(8, out var bytes))
            value = BinaryPrimitives.ReadUInt64LittleEndian(bytes);
    }

    public void ReadInt(ref float value)
    {
        if (Take(4, out var bytes))
            value = BinaryPrimitives.ReadSingleLittleEndian(bytes);
    }

    public void ReadInt(ref double value)
    {
        if (Take(8, out var bytes))
            value = BinaryPrimitives.ReadDoubleLittleEndian(bytes);
    }

    public void ReadInt(ref Color32 value)
    {
        if (Take(4, out var bytes))
            value = new Color32(bytes[1], bytes[2], bytes[3], bytes[0]);
    }

    /// <summary>The target is always replaced: by the empty string when there is no readable text.</summary>
    public void ReadString([NotNull] ref string? str) => TryReadString(out str);

    /// <returns>false when the text or its count is damaged or missing.</returns>
    internal bool TryReadString([NotNull] out string? str)
    {
        str = "";
        var count = -1;
        ReadInt(ref count);
        if (count < 0 || !Take(count, out var bytes))
            return false;
        str = Encoding.UTF8.GetString(bytes);
        return true;
    }

    public void ReadStringUTF8([NotNull] ref string? str, int nLen)
    {
        var field = TakeField(nLen);
        var end = field.IndexOf((byte)0);
        str = Encoding.UTF8.GetString(end < 0 ? field : field[..end]);
    }

    public void ReadStringUTF32([NotNull] ref string? str, int nLen)
    {
        var field = TakeField(checked(4 * nLen));
        var end = MemoryMarshal.Cast<byte, int>(field).IndexOf(0);
        str = Encoding.UTF32.GetString(end < 0 ? field : field[..(4 * end)]);
    }

    /// <summary>Nothing when the field is not all there; what is left of it is passed over then.</summary>
    private ReadOnlySpan<byte> TakeField(int width)
    {
        if (!Take(width, out var field))
            m_nPos = m_nSizeMax;
        return field;
    }

    /// <summary>Fills the array, a new one if there is none, as far as the data go.</summary>
    public void ReadArray([NotNull] ref byte[]? vArray, int nLen)
    {
        vArray ??= new byte[nLen];
        Take(Math.Min(nLen, m_nSizeMax - m_nPos), out var bytes);
        bytes.CopyTo(vArray);
    }

    public void ReadIntArray(ref byte[]? array) => array = ReadElements<byte>(m_nSizeMax - m_nPos - 4);

    public void ReadIntArray(ref int[]? array) => array = ReadElements<int>(m_nSizeMax - m_nPos - 4);

    public void ReadIntArray(ref uint[]? array) => array = ReadElements<uint>(m_nSizeMax - m_nPos - 4);

    public void ReadIntArray(ref float[]? array) => array = ReadElements<float>(m_nSizeMax - m_nPos - 4);

    /// <summary>Vectors whose bytes are missing stay zero.</summary>
    public void ReadIntArray(ref Vector3[]? array) => array = ReadElements<Vector3>(m_nSizeMax);

    /// <summary>Texts whose bytes are missing are empty.</summary>
    public void ReadIntArray(ref string[]? array)
    {
        var count = ReadCount(4, m_nSizeMax);
        array = count > 0 ? new string[count] : null;
        for (var i = 0; i < count; i++)
            ReadString(ref array![i]);
    }

    public void ReadIntArray(ref Color32[]? array)
    {
        var count = ReadCount(4, m_nSizeMax - m_nPos - 4);
        array = count > 0 ? new Color32[count] : null;
        for (var i = 0; i < count; i++)
            ReadInt(ref array![i]);
    }

    /// <summary>The count of an array; 0 when its elements can't fit into so many bytes.</summary>
    private int ReadCount(int elementSize, int available)
    {
        var count = 0;
        ReadInt(ref count);
        return count > 0 && (long)count * elementSize <= available ? count : 0;
    }

    private T[]? ReadElements<T>(int available)
        where T : struct
    {
        var count = ReadCount(Unsafe.SizeOf<T>(), available);
        if (count == 0)
            return null;
        var array = new T[count];
        var target = MemoryMarshal.AsBytes(array.AsSpan());
        var readable = Math.Min(target.Length, m_nSizeMax - m_nPos);
        if (readable < target.Length)
            readable -= readable % 4; // a vector may end early, a number is whole or missing
        Take(readable, out var bytes);
        bytes.CopyTo(target);
        return array;
    }
}
