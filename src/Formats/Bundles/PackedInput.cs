/*
 * Steps a position forward through packed bytes, so callers must read in the same order as the
 * writer wrote. Byte and Bytes check the bounds and move the position; the fixed-width reads,
 * numbers and texts all go through them. Data that ends too early, or a number that points outside
 * its list, throws DamagedBundleException. Skip walks nested values by their tags and takes field
 * counts from the bundle's shapes.
 */
using System;
using System.Buffers.Binary;
using System.Runtime.CompilerServices;
using System.Text;

namespace Brimhold.Formats.Bundles;

/// <summary>Reads what <see cref="PackedOutput"/> writes. Every length is checked against what is there.</summary>
/// <param name="start">Where to go on in data whose beginning has been read before.</param>
public ref struct PackedInput(ReadOnlySpan<byte> data, int start = 0)
{
    private const int DeepestNesting = 64;

    private readonly ReadOnlySpan<byte> data = data;
    /// <summary>
    /// A copy of this struct moves on its own, so helpers must take it by ref, as PackedNames does,
    /// or the caller's position stays behind.
    /// </summary>
    private int at = start;
    private int depth;

    public readonly int Position => at;

    public readonly int Left => data.Length - at;

    public readonly bool AtEnd => at >= data.Length;

    public byte Byte()
    {
        if (at >= data.Length)
            throw Short();
        return data[at++];
    }

    public ReadOnlySpan<byte> Bytes(int count)
    {
        // As unsigned, a negative count becomes larger than what is left, so one comparison covers
        // both cases.
        if ((uint)count > (uint)Left)
            throw Short();
        var taken = data.Slice(at, count);
        at += count;
        return taken;
    }

    public uint UInt32() => BinaryPrimitives.ReadUInt32LittleEndian(Bytes(4));

    public ulong UInt64() => BinaryPrimitives.ReadUInt64LittleEndian(Bytes(8));

    public float Single() => BinaryPrimitives.ReadSingleLittleEndian(Bytes(4));

    public double Double() => BinaryPrimitives.ReadDoubleLittleEndian(Bytes(8));

    public ulong Number()
    {
        var first = Byte();
        return first < 0x80 ? first : Rest(first);
    }

    private ulong Rest(ulong result)
    {
        // The first byte gives the low seven bits: 0xAC 0x02 becomes 0x2C + (2 << 7) = 300.
        result &= 0x7F;
        // Shifts 7 to 63 allow ten bytes in all, enough for 64 bits.
        for (var shift = 7; shift < 64; shift += 7)
        {
            var next = Byte();
            result |= (ulong)(next & 0x7F) << shift;
            if (next < 0x80)
                return result;
        }
        throw new DamagedBundleException("a number has no end");
    }

    public long Signed()
    {
        var value = Number();
        // The lowest bit carries the sign: 4 gives 2, and 3 gives 1 ^ -1 = -2.
        return (long)(value >> 1) ^ -(long)(value & 1);
    }

    /// <summary>A count of things that take at least <paramref name="size"/> bytes each.</summary>
    public int Count(int size = 1)
    {
        var value = Number();
        // Stops a false count before a caller allocates for it; what passes also fits an int.
        if (value > (ulong)(Left / size))
            throw Short();
        return (int)value;
    }

    /// <summary>A place in a list of that length.</summary>
    public int Index(int length)
    {
        var value = Number();
        if (value >= (ulong)length)
            throw new DamagedBundleException($"entry {value} of {length} is named");
        return (int)value;
    }

    public string Text() => Encoding.UTF8.GetString(Bytes(Count()));

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public ValueTag Tag() => (ValueTag)Byte();

    /// <summary>Passes over the value whose tag has just been read.</summary>
    public void Skip(ValueTag tag, PackedNames names)
    {
        switch (tag)
        {
            case ValueTag.Null or ValueTag.False or ValueTag.True:
                break;
            case ValueTag.Integer or ValueTag.Local or ValueTag.Asset or ValueTag.BuiltIn:
                Number();
                break;
            case ValueTag.Single:
                Bytes(4);
                break;
            case ValueTag.Double:
                Bytes(8);
                break;
            case ValueTag.Text:
                Bytes(Count());
                break;
            case ValueTag.List:
                Enter();
                for (var left = Count(); left > 0; left--)
                    Skip(Tag(), names);
                Leave();
                break;
            case ValueTag.Record:
                Enter();
                // A record states no field count; its shape number tells how many values follow.
                for (var left = names.Shapes[Index(names.Shapes.Length)].Fields.Length; left > 0; left--)
                    Skip(Tag(), names);
                Leave();
                break;
            default:
                throw new DamagedBundleException($"{(int)tag} is no kind of value");
        }
    }

    /// <summary>Called by readers that go into a list or record, so that damaged data can't exhaust the stack.</summary>
    public void Enter()
    {
        if (++depth > DeepestNesting)
            throw new DamagedBundleException($"values are nested more than {DeepestNesting} deep");
    }

    /// <summary>
    /// Must follow each Enter once the list or record is done, or its siblings would count as
    /// nested in it.
    /// </summary>
    public void Leave() => depth--;

    private static DamagedBundleException Short() => new("the data ends too early");
}
