/*
 * Parses the text form of an archive back into values, working on the stream's bytes through its
 * shared cursor, m_nPos. Each typed read first takes the name with readHeadstring and then one or
 * more values with readString, whose bytes gather in a reused scratch buffer before they are
 * decoded and converted. The flag m_bEndLine links these steps: readString sets it at a line end,
 * and the multi-part reads consult it so as not to run into the next entry. Names are consumed but
 * not compared with szName, so the order of calls alone decides which value goes where.
 */
using System;
using System.Collections.Generic;
using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using System.Linq;
using System.Text;
using Brimhold.Engine;

namespace Brimhold.Framework.Serialize;

public partial class CSerialzieTextStream
{
    // Whether the last value was the last of its line.
    private bool m_bEndLine;

    /// <summary>
    /// Scratch bytes of the name or value being read. Only the first m_nStringLen count; what
    /// follows is left from earlier, longer texts.
    /// </summary>
    private byte[] m_pTempString = [];
    private int m_nStringLen;

    public void clear_temp() => m_nStringLen = 0;

    /// <summary>
    /// Collects bytes rather than characters, so a UTF-8 sequence of several bytes is decoded whole
    /// in get_temp.
    /// </summary>
    public void push_temp(byte ch)
    {
        // Grows by half when full: 32, 48, 72 and so on. The first size is set apart because half
        // of zero would add nothing.
        if (m_nStringLen == m_pTempString.Length)
            Array.Resize(ref m_pTempString, m_nStringLen == 0 ? 32 : m_nStringLen + m_nStringLen / 2);
        m_pTempString[m_nStringLen++] = ch;
    }

    /// <summary>The collected bytes as text, without spaces at the end.</summary>
    public string get_temp()
    {
        while (m_nStringLen > 0 && m_pTempString[m_nStringLen - 1] == ' ')
            m_nStringLen--;
        return Encoding.UTF8.GetString(m_pTempString, 0, m_nStringLen);
    }

    /// <summary>Reads up to and including the next ":". The name may begin with what the previous entry left of its line end.</summary>
    public string readHeadstring()
    {
        // A new entry starts here; without the reset, ReadFloat would still see the previous
        // line's end and return 0.
        m_bEndLine = false;
        clear_temp();
        while (m_nPos < m_nSize)
        {
            var ch = m_pData[m_nPos++];
            if (ch == ':')
                break;
            if (m_nStringLen > 0 || ch is not ((byte)' ' or (byte)'\t'))
                push_temp(ch);
        }
        return get_temp();
    }

    /// <summary>Moves past a comment that starts here, and past its line end.</summary>
    public void trySkipEnter(ref int nPos)
    {
        // Needs two bytes inside the text, so a single slash at the very end is ordinary content.
        if (nPos + 1 >= m_nSize || m_pData[nPos] != '/' || m_pData[nPos + 1] != '/')
            return;
        var end = m_pData.AsSpan(nPos, m_nSize - nPos).IndexOfAny((byte)'\r', (byte)'\n');
        nPos = end < 0 ? m_nSize : PastLineEnd(nPos + end);
    }

    /// <summary>
    /// Counts "\r\n" as one line end of two bytes, and a lone "\r" or "\n" as one of a single byte.
    /// </summary>
    private int PastLineEnd(int position)
    {
        var pair = m_pData[position] == '\r' && position + 1 < m_nSize && m_pData[position + 1] == '\n';
        return position + (pair ? 2 : 1);
    }

    /// <summary>Reads one value, up to its separator or the line end.</summary>
    public string readString()
    {
        m_bEndLine = false;
        clear_temp();
        while (m_nPos < m_nSize)
        {
            switch (m_pData[m_nPos])
            {
                case (byte)'\t':
                    m_nPos++;
                    continue;
                // Leading spaces are dropped and inner ones kept; get_temp takes off those at the
                // end.
                case (byte)' ':
                    if (m_nStringLen > 0)
                        push_temp((byte)' ');
                    m_nPos++;
                    continue;
                // The byte after the backslash is stored without being examined, so "a\,b" reads
                // as the single value "a,b".
                case (byte)'\\':
                    if (++m_nPos < m_nSize)
                        push_temp(m_pData[m_nPos++]);
                    continue;
            }
            var start = m_nPos;
            trySkipEnter(ref m_nPos);
            // The position moves only if there was a comment. It may now be at the end of the
            // text, so the loop condition has to run before another byte is read.
            if (m_nPos > start)
                continue;
            var ch = m_pData[m_nPos];
            if (ch is (byte)'\r' or (byte)'\n')
            {
                m_nPos = PastLineEnd(m_nPos);
                m_bEndLine = true;
                break;
            }
            m_nPos++;
            // A separator ends a value only once something has been collected; otherwise it is
            // passed over, so "1,,3" yields 1 and 3.
            if (ch is not ((byte)',' or (byte)';'))
                push_temp(ch);
            else if (m_nStringLen > 0)
                break;
        }
        return get_temp();
    }

    /// <summary>The number of separators up to the end of the line.</summary>
    public int countValue()
    {
        var count = 0;
        // Looks ahead with a position of its own and leaves the cursor alone. "1,2,3" gives 2, one
        // less than the number of values.
        var position = m_nPos;
        while (position < m_nSize)
        {
            var start = position;
            trySkipEnter(ref position);
            if (position > start)
                continue;
            var ch = m_pData[position];
            if (ch is (byte)'\r' or (byte)'\n')
                break;
            if (ch is (byte)',' or (byte)';')
                count++;
            // Steps over an escaped byte together with its backslash, so an escaped separator
            // isn't counted. A jump past the end just stops the loop.
            position += ch == '\\' ? 2 : 1;
        }
        return count;
    }

    /// <summary>
    /// The default stands in only for missing text; malformed or overflowing text, such as "1.5" or
    /// "2147483648", gives 0.
    /// </summary>
    public int StringToInt(string? text, int nDef)
    {
        if (string.IsNullOrEmpty(text))
            return nDef;
        return int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var value) ? value : 0;
    }

    /// <summary>
    /// The invariant culture matches the writer, so "2.5" means the same whatever the system's
    /// language is.
    /// </summary>
    public float float_parse(string? text) =>
        float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var value) ? value : 0;

    public double double_parse(string? text) =>
        double.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var value) ? value : 0;

    private int ReadInt() => StringToInt(readString(), 0);

    /// <summary>0 when the line has ended before its last number, so that the next entry stays whole.</summary>
    private float ReadFloat() => m_bEndLine ? 0 : float_parse(readString());

    /// <summary>
    /// C# evaluates arguments from left to right, which keeps the numbers in text order. A line
    /// with only "1,2" gives 1, 2 and 0.
    /// </summary>
    private Vector3 ReadVector() => new(ReadFloat(), ReadFloat(), ReadFloat());

    public void ReadValue(string szName, ref bool value)
    {
        readHeadstring();
        var text = readString();
        // Accepts the written "True" in any case as well as non-zero integers; "0", an empty value
        // or another word is false.
        value = text.Equals("true", StringComparison.OrdinalIgnoreCase) || StringToInt(text, 0) != 0;
    }

    public void ReadValue(string szName, ref byte value)
    {
        readHeadstring();
        value = (byte)ReadInt();
    }

    public void ReadValue(string szName, ref short value)
    {
        readHeadstring();
        value = (short)ReadInt();
    }

    public void ReadValue(string szName, ref int value)
    {
        readHeadstring();
        value = ReadInt();
    }

    public void ReadValue(string szName, ref float value)
    {
        readHeadstring();
        value = ReadFloat();
    }

    public void ReadValue(string szName, ref double value)
    {
        readHeadstring();
        // Parsed directly as a double, since going through ReadFloat would lose precision.
        value = double_parse(readString());
    }

    public void ReadValue(string szName, [NotNull] ref string? value)
    {
        readHeadstring();
        value = readString();
    }

    public void ReadValue(string szName, ref Vector3 value)
    {
        readHeadstring();
        value = ReadVector();
    }

    public void ReadValue(string szName, ref Quaternion value)
    {
        readHeadstring();
        // The writer puts ";" after the fourth number, so reading stops before the line end. The
        // next readHeadstring takes those bytes into its name, which does no harm.
        value = new Quaternion(ReadFloat(), ReadFloat(), ReadFloat(), ReadFloat());
    }

    public void ReadValue(string szName, ref Rect value)
    {
        readHeadstring();
        // The order has to match WriteValue: both minimums first, then both maximums.
        value = Rect.MinMax(ReadFloat(), ReadFloat(), ReadFloat(), ReadFloat());
    }

    public void ReadValue(string szName, ref Bounds value)
    {
        readHeadstring();
        // Six numbers, the minimum corner first. The ";" between the corners separates just as ","
        // does.
        value = CSerialize.BoundsOf(ReadVector(), ReadVector());
    }

    public void ReadArray(string szName, [NotNull] ref int[]? aValue)
    {
        readHeadstring();
        // An element that isn't an integer becomes 0 and keeps its place: "1,x,3" gives 1, 0, 3.
        // An empty line gives an empty array, not null.
        aValue = [.. ReadLine().Select(text => StringToInt(text, 0))];
    }

    public void ReadArray(string szName, [NotNull] ref string[]? aValue)
    {
        readHeadstring();
        aValue = [.. ReadLine()];
    }

    /// <summary>The rest of the line's values; none for an empty line.</summary>
    private List<string> ReadLine()
    {
        var values = new List<string>();
        // Reads at least once, because only readString can find that the line is empty. The second
        // condition ends a last line that has no line end.
        do
            values.Add(readString());
        while (!m_bEndLine && m_nPos < m_nSize);
        // A line without values still yields one empty text, which would otherwise turn an empty
        // array into one of length 1.
        if (values is [""])
            values.Clear();
        return values;
    }
}
