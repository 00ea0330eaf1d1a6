/*
 * Writes single values at the stream's current position, so the order of calls is the order in the
 * file, and reads strings back at an offset that moves past them.
 */
using System;
using System.IO;
using System.Runtime.InteropServices;
using System.Text;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>Appends values to a map file in the form that <see cref="BufferTools"/> reads.</summary>
public class SerializeTool
{
    /// <summary>
    /// Copies the value's memory, so the field order and padding of T are part of the file format.
    /// </summary>
    public void CustumSerializ_Write<T>(Stream sw, T v) where T : unmanaged => sw.Write(MemoryMarshal.AsBytes(new ReadOnlySpan<T>(in v)));

    public void CustumSerializ_Write(Stream sw, bool v) => sw.WriteByte(v ? (byte)1 : (byte)0);

    /// <summary>Colours are stored as alpha, red, blue, green.</summary>
    public void CustumSerializ_Write(Stream sw, Color v) => CustumSerializ_Write(sw, new Vector4(v.a, v.r, v.b, v.g));

    /// <summary>
    /// The length counts UTF-8 bytes, not characters: "é" takes four bytes for the length 2, then
    /// two more. Null is written as empty.
    /// </summary>
    public void CustumSerializ_Write(Stream sw, string? str)
    {
        var bytes = Encoding.UTF8.GetBytes(str ?? "");
        CustumSerializ_Write(sw, bytes.Length);
        sw.Write(bytes);
    }

    public void CustumSerializ_Read(byte[] buf, ref int of, ref string v)
    {
        var start = of;
        var count = 0;
        BufferTools.ReadBuffer(buf, ref of, ref count);
        try
        {
            v = Encoding.UTF8.GetString(BufferTools.Take(buf, ref of, count));
        }
        catch
        {
            // The length has already moved the offset, so a failed read puts it back.
            of = start;
            throw;
        }
    }
}
