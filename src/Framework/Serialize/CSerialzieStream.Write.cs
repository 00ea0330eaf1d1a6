using System;
using System.Buffers.Binary;
using System.Runtime.InteropServices;
using System.Text;
using Brimhold.Engine;

namespace Brimhold.Framework.Serialize;

public partial class CSerialzieStream
{
    private Span<byte> Room(int count)
    {
        auto_grow(count);
        var room = m_pData.AsSpan(m_nPos, count);
        Advance(count);
        return room;
    }

    public void WriteInt(byte value) => Room(1)[0] = value;

    public void WriteInt(bool value) => Room(1)[0] = value ? (byte)1 : (byte)0;

    public void WriteInt(short value) => BinaryPrimitives.WriteInt16LittleEndian(Room(2), value);

    public void WriteInt(ushort value) => BinaryPrimitives.WriteUInt16LittleEndian(Room(2), value);

    public void WriteInt(int value) => BinaryPrimitives.WriteInt32LittleEndian(Room(4), value);

    public void WriteInt(uint value) => BinaryPrimitives.WriteUInt32LittleEndian(Room(4), value);

    public void WriteInt(long value) => BinaryPrimitives.WriteInt64LittleEndian(Room(8), value);

    public void WriteInt(ulong value) => BinaryPrimitives.WriteUInt64LittleEndian(Room(8), value);

    public void WriteInt(float value) => BinaryPrimitives.WriteSingleLittleEndian(Room(4), value);

    public void WriteInt(double value) => BinaryPrimitives.WriteDoubleLittleEndian(Room(8), value);

    /// <summary>Alpha first, unlike the colour in memory.</summary>
    public void WriteInt(Color32 value)
    {
        var room = Room(4);
        room[3] = value.b;
        room[2] = value.g;
        room[1] = value.r;
        room[0] = value.a;
    }

    public void WriteString(string? str)
    {
        var count = Encoding.UTF8.GetByteCount(str ?? "");
        WriteInt(count);
        if (count > 0)
            Encoding.UTF8.GetBytes(str, Room(count));
    }

    /// <summary>The text's bytes alone, without their count.</summary>
    public void PushTextString(string? str) => Encoding.UTF8.GetBytes(str, Room(Encoding.UTF8.GetByteCount(str ?? "")));

    public void PushTextString(byte[]? bytes) => Write(bytes.AsSpan());

    /// <summary>A field of <paramref name="nSize"/> bytes; a longer text is cut, a shorter one ends at a zero byte.</summary>
    public void WriteStringUTF8(string? str, int nSize) => WriteField(Encoding.UTF8.GetBytes(str ?? ""), nSize);

    /// <summary>A field of <paramref name="nSize"/> characters of four bytes each.</summary>
    public void WriteStringUTF32(string? str, int nSize) => WriteField(Encoding.UTF32.GetBytes(str ?? ""), checked(4 * nSize));

    /// <summary>Exactly <paramref name="nLen"/> bytes, zeros where the array is shorter.</summary>
    public void WriteArray(byte[]? vArray, int nLen) => WriteField(vArray, nLen);

    private void WriteField(ReadOnlySpan<byte> bytes, int width)
    {
        var field = Room(width);
        if (bytes.Length > width)
            bytes = bytes[..width];
        bytes.CopyTo(field);
        field[bytes.Length..].Clear(); // reused storage still holds old bytes
    }

    public void WriteIntArray(byte[]? array) => WriteElements(array);

    public void WriteIntArray(int[]? array) => WriteElements(array);

    public void WriteIntArray(uint[]? array) => WriteElements(array);

    public void WriteIntArray(float[]? array) => WriteElements(array);

    public void WriteIntArray(Vector3[]? array) => WriteElements(array);

    public void WriteIntArray(string?[]? array)
    {
        WriteInt(array?.Length ?? 0);
        foreach (var text in array ?? [])
            WriteString(text);
    }

    public void WriteIntArray(Color32[]? array)
    {
        WriteInt(array?.Length ?? 0);
        foreach (var color in array ?? [])
            WriteInt(color);
    }

    // In memory these elements look as they do in the format, since every platform that runs the game is little-endian.
    private void WriteElements<T>(T[]? array)
        where T : struct
    {
        WriteInt(array?.Length ?? 0);
        Write(MemoryMarshal.AsBytes(array.AsSpan()));
    }
}
