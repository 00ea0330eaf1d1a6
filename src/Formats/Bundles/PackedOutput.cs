/*
 * Collects packed bytes in one array that is reused and grows on demand; every write reserves its
 * room through Take, and PackedInput reads the results back in the same order.
 */
using System;
using System.Buffers.Binary;
using System.Text;

namespace Brimhold.Formats.Bundles;

/// <summary>A growing little-endian buffer. Whole numbers take seven bits per byte, the lowest first.</summary>
public sealed class PackedOutput
{
    private byte[] buffer = new byte[256];

    public int Length { get; private set; }

    /// <summary>
    /// A view of the buffer, not a copy: use it up before the next Clear or write.
    /// </summary>
    public ReadOnlySpan<byte> Written => buffer.AsSpan(0, Length);

    public void Clear() => Length = 0;

    public void Byte(byte value) => Take(1)[0] = value;

    public void Bytes(ReadOnlySpan<byte> value) => value.CopyTo(Take(value.Length));

    public void UInt32(uint value) => BinaryPrimitives.WriteUInt32LittleEndian(Take(4), value);

    public void UInt64(ulong value) => BinaryPrimitives.WriteUInt64LittleEndian(Take(8), value);

    public void Single(float value) => BinaryPrimitives.WriteSingleLittleEndian(Take(4), value);

    public void Double(double value) => BinaryPrimitives.WriteDoubleLittleEndian(Take(8), value);

    public void Number(ulong value)
    {
        while (value >= 0x80)
        {
            // The high bit says that more follows: 300 becomes 0xAC 0x02.
            Byte((byte)(value | 0x80));
            value >>= 7;
        }
        Byte((byte)value);
    }

    public void Number(int value) => Number((ulong)value);

    /// <summary>Small negative numbers stay short too.</summary>
    public void Signed(long value) => Number((ulong)(value << 1 ^ value >> 63));

    public void Text(string value)
    {
        // The length counts UTF-8 bytes, not characters, since the reader takes that many bytes.
        var length = Encoding.UTF8.GetByteCount(value);
        Number(length);
        Encoding.UTF8.GetBytes(value, Take(length));
    }

    private Span<byte> Take(int count)
    {
        // Doubling keeps many small writes cheap; Length + count covers one write larger than
        // that.
        if (buffer.Length - Length < count)
            Array.Resize(ref buffer, Math.Max(buffer.Length * 2, Length + count));
        var taken = buffer.AsSpan(Length, count);
        Length += count;
        return taken;
    }
}
