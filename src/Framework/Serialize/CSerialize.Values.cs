/*
 * Moves single values between data classes and the binary stream, in three layers. The Read and
 * Write overloads hand plain values to m_arFile and break vectors, rectangles and bounds into
 * floats; the ReadXxx methods turn a ref read into a returned value with a fallback; the ReadWrite
 * methods pick one side by IsLoading. All share the stream's one position, and reading checks no
 * names or type marks, so loading has to make the same calls, with the same types and in the same
 * order, as saving did.
 */
using System.Diagnostics.CodeAnalysis;
using Brimhold.Engine;

namespace Brimhold.Framework.Serialize;

// One line for each type of value; what the bytes look like is the stream's business.
public partial class CSerialize
{
    // Reading leaves a number, vector or colour as it is when its bytes aren't there.
    public void Read(ref int value) => m_arFile.ReadInt(ref value);
    /// <summary>
    /// The type of the variable picks the overload and so the number of bytes taken: 1 for byte and
    /// bool, 2 for short and ushort, 4 for int, uint, float and Color32, 8 for long, ulong and
    /// double. Changing the type of a stored field therefore shifts everything read after it.
    /// </summary>
    public void Read(ref uint value) => m_arFile.ReadInt(ref value);
    public void Read(ref long value) => m_arFile.ReadInt(ref value);
    public void Read(ref ulong value) => m_arFile.ReadInt(ref value);
    public void Read(ref byte value) => m_arFile.ReadInt(ref value);
    public void Read(ref short value) => m_arFile.ReadInt(ref value);
    public void Read(ref ushort value) => m_arFile.ReadInt(ref value);
    /// <summary>
    /// Any byte other than 0 reads as true.
    /// </summary>
    public void Read(ref bool value) => m_arFile.ReadInt(ref value);
    public void Read(ref float value) => m_arFile.ReadInt(ref value);
    public void Read(ref double value) => m_arFile.ReadInt(ref value);
    public void Read(ref Color32 value) => m_arFile.ReadInt(ref value);
    public void Read([NotNull] ref string? value) => m_arFile.ReadString(ref value);
    /// <summary>
    /// Unlike the single numbers, an array is always replaced: it becomes null when its count is
    /// missing, zero, negative or too large for the bytes that remain. An int array with a count of
    /// 3 needs 12 bytes after the count.
    /// </summary>
    public void Read(ref byte[]? value) => m_arFile.ReadIntArray(ref value);
    public void Read(ref int[]? value) => m_arFile.ReadIntArray(ref value);
    public void Read(ref uint[]? value) => m_arFile.ReadIntArray(ref value);
    public void Read(ref float[]? value) => m_arFile.ReadIntArray(ref value);
    public void Read(ref string[]? value) => m_arFile.ReadIntArray(ref value);
    public void Read(ref Vector3[]? value) => m_arFile.ReadIntArray(ref value);
    public void Read(ref Color32[]? value) => m_arFile.ReadIntArray(ref value);

    /// <summary>
    /// Each component is read by itself, so data that end early give a mixed vector. With 6 bytes
    /// left x is read, while y and z keep their values; the 2 bytes left over are not skipped and a
    /// following short would get them.
    /// </summary>
    public void Read(ref Vector3 value)
    {
        Read(ref value.x);
        Read(ref value.y);
        Read(ref value.z);
    }

    /// <summary>
    /// The order x, y, z, w has to match Write(Quaternion).
    /// </summary>
    public void Read(ref Quaternion value)
    {
        Read(ref value.x);
        Read(ref value.y);
        Read(ref value.z);
        Read(ref value.w);
    }

    /// <summary>Stored as two corners; a missing number counts as 0.</summary>
    public void Read(ref Rect value) => value = Rect.MinMax(ReadFloat(0), ReadFloat(0), ReadFloat(0), ReadFloat(0));

    /// <inheritdoc cref="Read(ref Rect)"/>
    public void Read(ref Bounds value) => value = BoundsOf(
        new Vector3(ReadFloat(0), ReadFloat(0), ReadFloat(0)),
        new Vector3(ReadFloat(0), ReadFloat(0), ReadFloat(0)));

    /// <summary>
    /// Turns two corners into the centre and half size that Bounds holds. On an axis from 2 to 6
    /// the extent is (6 - 2) * 0.5 = 2 and the centre 2 + 2 = 4.
    /// </summary>
    internal static Bounds BoundsOf(Vector3 min, Vector3 max)
    {
        var extents = (max - min) * 0.5f;
        return new Bounds { Center = min + extents, Extents = extents };
    }

    /// <summary>
    /// The static type of the argument picks the overload here too: a constant such as 0 goes out
    /// as an int unless it is cast, and has to be read back as one.
    /// </summary>
    public void Write(int value) => m_arFile.WriteInt(value);
    public void Write(uint value) => m_arFile.WriteInt(value);
    public void Write(long value) => m_arFile.WriteInt(value);
    public void Write(ulong value) => m_arFile.WriteInt(value);
    public void Write(byte value) => m_arFile.WriteInt(value);
    public void Write(short value) => m_arFile.WriteInt(value);
    public void Write(ushort value) => m_arFile.WriteInt(value);
    public void Write(bool value) => m_arFile.WriteInt(value);
    public void Write(float value) => m_arFile.WriteInt(value);
    public void Write(double value) => m_arFile.WriteInt(value);
    public void Write(Color32 value) => m_arFile.WriteInt(value);
    public void Write(string? value) => m_arFile.WriteString(value);
    public void Write(byte[]? value) => m_arFile.WriteIntArray(value);
    public void Write(int[]? value) => m_arFile.WriteIntArray(value);
    public void Write(uint[]? value) => m_arFile.WriteIntArray(value);
    public void Write(float[]? value) => m_arFile.WriteIntArray(value);
    public void Write(string?[]? value) => m_arFile.WriteIntArray(value);
    public void Write(Vector3[]? value) => m_arFile.WriteIntArray(value);
    public void Write(Color32[]? value) => m_arFile.WriteIntArray(value);

    public void Write(Vector2 value)
    {
        Write(value.x);
        Write(value.y);
    }

    public void Write(Vector3 value)
    {
        Write(value.x);
        Write(value.y);
        Write(value.z);
    }

    public void Write(Vector4 value)
    {
        Write(value.x);
        Write(value.y);
        Write(value.z);
        Write(value.w);
    }

    public void Write(Quaternion value)
    {
        Write(value.x);
        Write(value.y);
        Write(value.z);
        Write(value.w);
    }

    /// <summary>
    /// The smaller corner goes first, because Read passes the floats to Rect.MinMax in stored
    /// order.
    /// </summary>
    public void Write(Rect value)
    {
        Write(value.Min);
        Write(value.Max);
    }

    /// <summary>
    /// Stored as corners, not as centre and extents; BoundsOf rebuilds those on loading.
    /// </summary>
    public void Write(Bounds value)
    {
        Write(value.Min);
        Write(value.Max);
    }

    /// <summary>
    /// Takes exactly nLen bytes and ends the text at the first zero byte, if there is one. When
    /// fewer bytes remain, the text becomes empty and the position moves to the end, so later
    /// values are missing too.
    /// </summary>
    public void ReadStringUTF8([NotNull] ref string? str, int nLen) => m_arFile.ReadStringUTF8(ref str, nLen);
    /// <summary>
    /// Here nLen counts units of 4 bytes: 10 takes 40 bytes.
    /// </summary>
    public void ReadStringUTF32([NotNull] ref string? str, int nLen) => m_arFile.ReadStringUTF32(ref str, nLen);
    public void WriteStringUTF8(string? str, int nSize) => m_arFile.WriteStringUTF8(str, nSize);
    public void WriteStringUTF32(string? str, int nSize) => m_arFile.WriteStringUTF32(str, nSize);
    /// <summary>
    /// An array passed in is kept and filled from its start, so it must have room for the bytes
    /// read. With nLen 8 and 5 bytes left, the first 5 elements change and the others stay.
    /// </summary>
    public void ReadArray([NotNull] ref byte[]? vArray, int nLen) => m_arFile.ReadArray(ref vArray, nLen);
    public void WriteArray(byte[]? vArray, int nLen) => m_arFile.WriteArray(vArray, nLen);
    public void PushTextString(string? str) => m_arFile.PushTextString(str);
    public void PushTextString(byte[]? bytes) => m_arFile.PushTextString(bytes);

    // These give the default back when the value isn't there.
    public byte ReadByte(byte yDef)
    {
        // The parameter is both target and fallback: a read without enough bytes leaves it
        // untouched.
        Read(ref yDef);
        return yDef;
    }

    public bool ReadBool(bool bDef)
    {
        Read(ref bDef);
        return bDef;
    }

    public short ReadInt16(short nDef)
    {
        Read(ref nDef);
        return nDef;
    }

    public int ReadInt32(int nDef)
    {
        // TransferCount passes 0 here, so a collection whose count is missing loads as empty.
        Read(ref nDef);
        return nDef;
    }

    public float ReadFloat(float fDef)
    {
        Read(ref fDef);
        return fDef;
    }

    /// <summary>
    /// Doesn't go through Read, which would replace the default with the empty string. A stored
    /// text of length 0 counts as present and is returned instead of szDef.
    /// </summary>
    public string ReadString(string szDef) => m_arFile.TryReadString(out var text) ? text : szDef;

    // One call for both directions: a loading archive reads the value, a saving one writes it.
    public void ReadWriteValue(ref int value)
    {
        // Every mode other than read takes the writing branch, which leaves the caller's variable
        // unchanged.
        if (IsLoading())
            Read(ref value);
        else
            Write(value);
    }

    public void ReadWriteValue(ref uint value)
    {
        if (IsLoading())
            Read(ref value);
        else
            Write(value);
    }

    public void ReadWriteValue(ref long value)
    {
        if (IsLoading())
            Read(ref value);
        else
            Write(value);
    }

    public void ReadWriteValue(ref ulong value)
    {
        if (IsLoading())
            Read(ref value);
        else
            Write(value);
    }

    public void ReadWriteValue(ref byte value)
    {
        if (IsLoading())
            Read(ref value);
        else
            Write(value);
    }

    public void ReadWriteValue(ref short value)
    {
        if (IsLoading())
            Read(ref value);
        else
            Write(value);
    }

    public void ReadWriteValue(ref ushort value)
    {
        if (IsLoading())
            Read(ref value);
        else
            Write(value);
    }

    public void ReadWriteValue(ref bool value)
    {
        if (IsLoading())
            Read(ref value);
        else
            Write(value);
    }

    public void ReadWriteValue(ref float value)
    {
        if (IsLoading())
            Read(ref value);
        else
            Write(value);
    }

    public void ReadWriteValue(ref double value)
    {
        if (IsLoading())
            Read(ref value);
        else
            Write(value);
    }

    /// <summary>
    /// Loading never leaves null here: missing or damaged text becomes the empty string.
    /// </summary>
    public void ReadWriteValue([NotNullIfNotNull(nameof(value))] ref string? value)
    {
        if (IsLoading())
            Read(ref value);
        else
            Write(value);
    }

    /// <summary>
    /// Loading can set the variable to null, also for a stored count of 0, so callers have to
    /// expect that.
    /// </summary>
    public void ReadWriteValue(ref byte[]? value)
    {
        if (IsLoading())
            Read(ref value);
        else
            Write(value);
    }

    public void ReadWriteValue(ref int[]? value)
    {
        if (IsLoading())
            Read(ref value);
        else
            Write(value);
    }

    public void ReadWriteValue(ref uint[]? value)
    {
        if (IsLoading())
            Read(ref value);
        else
            Write(value);
    }

    public void ReadWriteValue(ref float[]? value)
    {
        if (IsLoading())
            Read(ref value);
        else
            Write(value);
    }

    public void ReadWriteValue(ref string[]? value)
    {
        if (IsLoading())
            Read(ref value);
        else
            Write(value);
    }

    public void ReadWriteValue(ref Vector3[]? value)
    {
        if (IsLoading())
            Read(ref value);
        else
            Write(value);
    }

    public void ReadWriteValue(ref Color32[]? value)
    {
        if (IsLoading())
            Read(ref value);
        else
            Write(value);
    }

    public void ReadWriteValue(ref Vector3 value)
    {
        if (IsLoading())
            Read(ref value);
        else
            Write(value);
    }

    public void ReadWriteValue(ref Quaternion value)
    {
        if (IsLoading())
            Read(ref value);
        else
            Write(value);
    }

    /// <summary>
    /// A missing rectangle doesn't keep its old value, as a vector would: Read builds a new one
    /// with 0 for each missing number.
    /// </summary>
    public void ReadWriteValue(ref Rect value)
    {
        if (IsLoading())
            Read(ref value);
        else
            Write(value);
    }

    public void ReadWriteValue(ref Bounds value)
    {
        if (IsLoading())
            Read(ref value);
        else
            Write(value);
    }

    public void ReadWriteValue(ref Color32 value)
    {
        if (IsLoading())
            Read(ref value);
        else
            Write(value);
    }

    /// <summary>
    /// The width isn't read from the data, so loading needs the same nSize as saving.
    /// </summary>
    public void ReadWriteStringUTF8([NotNullIfNotNull(nameof(value))] ref string? value, int nSize)
    {
        if (IsLoading())
            ReadStringUTF8(ref value, nSize);
        else
            WriteStringUTF8(value, nSize);
    }

    public void ReadWriteStringUTF32([NotNullIfNotNull(nameof(value))] ref string? value, int nSize)
    {
        if (IsLoading())
            ReadStringUTF32(ref value, nSize);
        else
            WriteStringUTF32(value, nSize);
    }

    /// <summary>
    /// Reads no count, unlike the byte array overload of ReadWriteValue, so nSize alone decides how
    /// many bytes are taken.
    /// </summary>
    public void ReadWriteArray(ref byte[]? value, int nSize)
    {
        if (IsLoading())
            ReadArray(ref value, nSize);
        else
            WriteArray(value, nSize);
    }
}
