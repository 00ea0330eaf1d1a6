using System;
using System.IO;

namespace Brimhold.Framework.Serialize;

/// <summary>What an archive or its stream is for.</summary>
public enum SerializeType
{
    read = 0,

    /// <summary>The first flush to a file replaces the file.</summary>
    write = 1,

    /// <summary>Every flush to a file adds to its end.</summary>
    append = 2,
}

/// <summary>
/// The bytes under the binary archive: one growable array with one cursor. Numbers are little-endian, texts are UTF-8 behind
/// their 32-bit byte count, arrays follow their 32-bit element count. Values carry no name and no type, so a reader takes them
/// in the order in which they were written. What isn't there is not read: short or damaged data never raise an error.
/// </summary>
/// <remarks>Typed reads go up to the capacity, the reads of a plain byte stream up to the length.</remarks>
public partial class CSerialzieStream : Stream
{
    private const int GrowStep = 4096;

    private byte[] m_pData = [];
    private int m_nSize;
    private int m_nSizeMax;
    private int m_nPos;
    private SerializeType m_arType;
    private bool m_bLittleByte;

    public CSerialzieStream(SerializeType arType) => ResetStream(arType);

    public CSerialzieStream(SerializeType arType, byte[]? buffer, int nBufSize) => ResetStream(arType, buffer, nBufSize);

    /// <summary>Empties the stream but keeps its storage.</summary>
    public void ResetStream(SerializeType arType)
    {
        m_nSize = 0;
        m_nPos = 0;
        m_arType = arType;
        m_bLittleByte = true;
    }

    /// <summary>A reading stream reads the given array in place; a writing one starts over a copy of it, at its first byte.</summary>
    public void ResetStream(SerializeType arType, byte[]? buffer, int nBufSize)
    {
        if (arType == SerializeType.read)
        {
            m_pData = buffer ?? [];
            nBufSize = Math.Clamp(nBufSize, 0, m_pData.Length);
        }
        else
        {
            nBufSize = Math.Max(nBufSize, 0);
            m_pData = new byte[nBufSize];
            buffer?.AsSpan(0, Math.Min(nBufSize, buffer.Length)).CopyTo(m_pData);
        }
        ResetStream(arType);
        m_nSize = nBufSize;
        m_nSizeMax = nBufSize;
    }

    /// <summary>The storage itself, of which the first <see cref="GetBufferSize"/> bytes have been written.</summary>
    public byte[] GetBuffer() => m_pData;

    /// <summary>The position, which after writing in one go is the number of bytes written.</summary>
    public int GetBufferSize() => m_nPos;

    public override bool CanRead => m_arType == SerializeType.read;

    public override bool CanSeek => true;

    public override bool CanWrite => m_arType != SerializeType.read;

    public override long Length => m_nSize;

    public override long Position
    {
        get => m_nPos;
        set => Seek(value, SeekOrigin.Begin);
    }

    public void reserve(int nSizeMax)
    {
        if (m_nSizeMax >= nSizeMax)
            return;
        var grown = new byte[nSizeMax];
        Array.Copy(m_pData, grown, m_nSize);
        m_pData = grown;
        m_nSizeMax = nSizeMax;
    }

    /// <summary>Makes room for this many bytes at the position.</summary>
    public void auto_grow(int nGrowSize)
    {
        if (nGrowSize > m_nSizeMax - m_nPos)
            Grow(nGrowSize);
    }

    private void Grow(int added) => reserve(CapacityFor(added, m_nPos, m_nSizeMax));

    /// <summary>A capacity with room for so many more bytes at the position, in whole steps beyond twice the old one.</summary>
    internal static int CapacityFor(int added, int position, int capacity)
    {
        if ((long)position + added > Array.MaxLength)
            throw new IOException("An archive can't hold more than 2 GB.");
        var wanted = ((long)added + GrowStep - 1) / GrowStep * GrowStep + 2L * capacity;
        return (int)Math.Min(wanted, Array.MaxLength);
    }

    private void Advance(int count)
    {
        m_nPos += count;
        if (m_nPos > m_nSize)
            m_nSize = m_nPos;
    }

    /// <summary>Empties the stream for reuse. Whoever owns the stream calls it after the bytes have gone to their file.</summary>
    public override void Flush()
    {
        m_nSize = 0;
        m_nPos = 0;
    }

    public override int Read(byte[] buffer, int offset, int count) => Read(buffer.AsSpan(offset, count));

    public override int Read(Span<byte> buffer)
    {
        var count = Math.Min(buffer.Length, m_nSize - m_nPos);
        if (count < 1)
            return 0;
        m_pData.AsSpan(m_nPos, count).CopyTo(buffer);
        m_nPos += count;
        return count;
    }

    public override void Write(byte[] buffer, int offset, int count)
    {
        if (count > 0)
            Write(buffer.AsSpan(offset, count));
    }

    public override void Write(ReadOnlySpan<byte> buffer)
    {
        auto_grow(buffer.Length);
        buffer.CopyTo(m_pData.AsSpan(m_nPos));
        Advance(buffer.Length);
    }

    /// <summary>Goes anywhere up to the capacity. An offset from the end counts back from it.</summary>
    public override long Seek(long offset, SeekOrigin origin)
    {
        var position = origin switch
        {
            SeekOrigin.Begin => offset,
            SeekOrigin.Current => m_nPos + offset,
            SeekOrigin.End => m_nSize - offset,
            _ => m_nPos,
        };
        m_nPos = (int)Math.Clamp(position, 0, m_nSizeMax);
        if (CanWrite && m_nPos > m_nSize)
            m_nSize = m_nPos;
        return m_nPos;
    }

    public override void SetLength(long value)
    {
        m_nSize = (int)Math.Clamp(value, 0, m_nSizeMax);
        m_nPos = Math.Min(m_nPos, m_nSize);
    }

    /// <summary>Turns round the bytes of a stored number that is 2, 4 or 8 bytes wide.</summary>
    public void swap_int(int nIntSize, int nPos)
    {
        if (nIntSize is 2 or 4 or 8)
            Array.Reverse(m_pData, nPos, nIntSize);
    }

    public void AutoSwapInt(int nIntSize, int nPos)
    {
        if (!m_bLittleByte)
            swap_int(nIntSize, nPos);
    }

    public static void CopyArray(byte[] src, int nSrcOffset, byte[] des, int nDesOffset, int count) =>
        Array.Copy(src, nSrcOffset, des, nDesOffset, count);
}
