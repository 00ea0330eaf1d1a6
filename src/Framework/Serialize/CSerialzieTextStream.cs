using System;
using System.Globalization;
using System.Text;
using Brimhold.Engine;

namespace Brimhold.Framework.Serialize;

/// <summary>
/// The text under the text archive: one named value on each line, as in <c>name:value</c>. Parts of a value are separated by ","
/// or ";", a backslash makes the next byte literal, and "//" starts a comment. Names are for people: a reader passes over them and
/// takes the values in the order in which they were written. Malformed text reads as 0, false or the empty text.
/// </summary>
public partial class CSerialzieTextStream
{
    private byte[] m_pData = [];
    private int m_nSize;
    private int m_nPos;
    private readonly SerializeType m_arType;

    public CSerialzieTextStream(SerializeType arType) => m_arType = arType;

    /// <summary>Works on a copy of the buffer.</summary>
    public CSerialzieTextStream(SerializeType arType, byte[]? buffer, int nBufSize)
    {
        m_arType = arType;
        m_pData = new byte[Math.Max(nBufSize, 0)];
        buffer?.AsSpan(0, Math.Min(m_pData.Length, buffer.Length)).CopyTo(m_pData);
        m_nSize = m_pData.Length;
    }

    /// <summary>The storage itself, of which the first <see cref="GetBufferSize"/> bytes are text.</summary>
    public byte[] GetBuffer() => m_pData;

    /// <summary>The length, wherever the position is.</summary>
    public int GetBufferSize() => m_nSize;

    public bool CanRead => m_arType == SerializeType.read;

    public bool CanSeek => true;

    public bool CanWrite => m_arType != SerializeType.read;

    /// <summary>Empties the stream for reuse.</summary>
    public void Flush()
    {
        m_nSize = 0;
        m_nPos = 0;
    }

    public void reserve(int nSizeMax)
    {
        if (m_pData.Length < nSizeMax)
            Array.Resize(ref m_pData, nSizeMax);
    }

    /// <summary>Makes room for this many bytes at the position.</summary>
    public void auto_grow(int nGrowSize)
    {
        if (nGrowSize > m_pData.Length - m_nPos)
            reserve(CSerialzieStream.CapacityFor(nGrowSize, m_nPos, m_pData.Length));
    }

    private void Push(byte value)
    {
        m_pData[m_nPos++] = value;
        if (m_nPos > m_nSize)
            m_nSize = m_nPos;
    }

    /// <summary>The name, one byte for each character, and ":".</summary>
    public void WriteHeader(string strHeader)
    {
        auto_grow(strHeader.Length + 2);
        foreach (var c in strHeader)
            Push((byte)c);
        Push((byte)':');
    }

    /// <param name="bCheck">Puts a backslash before everything that would end or change the value when it is read.</param>
    public void push_string(string? strValue, bool bCheck)
    {
        if (string.IsNullOrEmpty(strValue))
            return;
        var bytes = Encoding.UTF8.GetBytes(strValue);
        auto_grow(bCheck ? 2 * bytes.Length : bytes.Length);
        for (var i = 0; i < bytes.Length; i++)
        {
            var value = bytes[i];
            var comment = value == '/' && i + 1 < bytes.Length && bytes[i + 1] == '/';
            if (bCheck && (comment || value is (byte)',' or (byte)';' or (byte)'\\' or (byte)'\t' or (byte)'\r' or (byte)'\n'))
                Push((byte)'\\');
            Push(value);
        }
    }

    /// <summary>An escaped value, then a separator or line end as it stands.</summary>
    public void WriteString(string? strValue, string strTab)
    {
        push_string(strValue, true);
        push_string(strTab, false);
    }

    private const string LineEnd = "\r\n";

    private void WriteNumber<T>(T value, string separator)
        where T : IFormattable => WriteString(value.ToString(null, CultureInfo.InvariantCulture), separator);

    private void WriteNumber<T>(string szName, T value)
        where T : IFormattable
    {
        WriteHeader(szName);
        WriteNumber(value, LineEnd);
    }

    public void WriteValue(string szName, bool value) => WriteValue(szName, value ? "True" : "False");

    public void WriteValue(string szName, byte value) => WriteNumber(szName, value);

    public void WriteValue(string szName, short value) => WriteNumber(szName, value);

    public void WriteValue(string szName, int value) => WriteNumber(szName, value);

    public void WriteValue(string szName, float value) => WriteNumber(szName, value);

    public void WriteValue(string szName, double value) => WriteNumber(szName, value);

    public void WriteValue(string szName, string? value)
    {
        WriteHeader(szName);
        WriteString(value, LineEnd);
    }

    public void WriteValue(string szName, Vector3 value)
    {
        WriteHeader(szName);
        WriteVector(value, LineEnd);
    }

    public void WriteValue(string szName, Quaternion value)
    {
        WriteHeader(szName);
        WriteVector(new Vector3(value.x, value.y, value.z), ",");
        WriteNumber(value.w, ";" + LineEnd);
    }

    public void WriteValue(string szName, Rect value)
    {
        WriteHeader(szName);
        WriteNumber(value.XMin, ",");
        WriteNumber(value.YMin, ",");
        WriteNumber(value.XMax, ",");
        WriteNumber(value.YMax, LineEnd);
    }

    public void WriteValue(string szName, Bounds value)
    {
        WriteHeader(szName);
        WriteVector(value.Min, ";");
        WriteVector(value.Max, LineEnd);
    }

    private void WriteVector(Vector3 value, string end)
    {
        WriteNumber(value.x, ",");
        WriteNumber(value.y, ",");
        WriteNumber(value.z, end);
    }

    public void WriteArray(string szName, int[]? aValue)
    {
        WriteHeader(szName);
        for (var i = 0; i < aValue?.Length; i++)
            WriteNumber(aValue[i], i + 1 < aValue.Length ? "," : "");
        push_string(LineEnd, false);
    }

    /// <summary>Empty texts between others are not found again by a reader.</summary>
    public void WriteArray(string szName, string?[]? aValue)
    {
        WriteHeader(szName);
        for (var i = 0; i < aValue?.Length; i++)
            WriteString(aValue[i], i + 1 < aValue.Length ? "," : "");
        push_string(LineEnd, false);
    }
}
