using System;
using System.Buffers.Binary;
using System.Numerics;
using System.Runtime.InteropServices;
using System.Text;

namespace Brimhold.Engine;

internal enum PreferenceKind : byte { Deleted, Int, Float, Text, AllDeleted, NarrowText }

/// <summary>A value, or the news that one or all are gone, as it stands in the file of preferences.</summary>
/// <remarks>
/// Length and checksum of the body, then the body: kind, length of the key, key and value. Texts are stored as the 16-bit units
/// that they are, since not every text that the client stores is valid Unicode; a text of small units only, as most are, takes
/// one byte for each.
/// </remarks>
/// <param name="Size">Bytes in the file.</param>
internal readonly record struct PreferenceRecord(PreferenceKind Kind, int Bits, string? Text, int Size)
{
    private const int HeadSize = 8, KeyStart = 5;

    public static PreferenceRecord Of(string key, PreferenceKind kind, int bits = 0, string? text = null)
    {
        var value = kind switch
        {
            PreferenceKind.Int or PreferenceKind.Float => 4,
            PreferenceKind.Text => text.AsSpan().ContainsAnyExceptInRange('\0', '\xFF') ? text!.Length * 2 : text!.Length,
            _ => 0,
        };
        return new(kind, bits, text, checked(HeadSize + KeyStart + key.Length * 2 + value));
    }

    public void Write(string key, Span<byte> record)
    {
        var body = record[HeadSize..Size];
        body[0] = (byte)Kind;
        BinaryPrimitives.WriteInt32LittleEndian(body[1..], key.Length);
        MemoryMarshal.AsBytes(key.AsSpan()).CopyTo(body[KeyStart..]);
        var value = body[(KeyStart + key.Length * 2)..];
        if (Text != null && value.Length == Text.Length)
        {
            body[0] = (byte)PreferenceKind.NarrowText;
            Encoding.Latin1.GetBytes(Text, value);
        }
        else if (Text != null)
            MemoryMarshal.AsBytes(Text.AsSpan()).CopyTo(value);
        else if (value.Length == 4)
            BinaryPrimitives.WriteInt32LittleEndian(value, Bits);
        BinaryPrimitives.WriteInt32LittleEndian(record, body.Length);
        BinaryPrimitives.WriteUInt32LittleEndian(record[4..], Checksum(body));
    }

    /// <returns>false when the bytes begin with no whole, undamaged record</returns>
    public static bool TryRead(ReadOnlySpan<byte> bytes, out string key, out PreferenceRecord record)
    {
        (key, record) = ("", default);
        if (bytes.Length < HeadSize + KeyStart)
            return false;
        var length = BinaryPrimitives.ReadInt32LittleEndian(bytes);
        if (length < KeyStart || length > bytes.Length - HeadSize)
            return false;
        var body = bytes.Slice(HeadSize, length);
        if (Checksum(body) != BinaryPrimitives.ReadUInt32LittleEndian(bytes[4..]))
            return false;
        var keyLength = BinaryPrimitives.ReadInt32LittleEndian(body[1..]);
        if (keyLength < 0 || keyLength > (body.Length - KeyStart) / 2)
            return false;

        key = TextOf(body.Slice(KeyStart, keyLength * 2));
        var value = body[(KeyStart + keyLength * 2)..];
        var size = HeadSize + length;
        var kind = (PreferenceKind)body[0];
        switch (kind)
        {
            case PreferenceKind.Deleted or PreferenceKind.AllDeleted:
                record = new(kind, 0, null, size);
                return true;
            case PreferenceKind.Int or PreferenceKind.Float when value.Length == 4:
                record = new(kind, BinaryPrimitives.ReadInt32LittleEndian(value), null, size);
                return true;
            case PreferenceKind.Text when value.Length % 2 == 0:
                record = new(kind, 0, TextOf(value), size);
                return true;
            case PreferenceKind.NarrowText:
                record = new(PreferenceKind.Text, 0, Encoding.Latin1.GetString(value), size);
                return true;
            default:
                return false;
        }
    }

    private static string TextOf(ReadOnlySpan<byte> units) =>
        string.Create(units.Length / 2, units, static (text, units) => units.CopyTo(MemoryMarshal.AsBytes(text)));

    private static uint Checksum(ReadOnlySpan<byte> bytes)
    {
        var sum = uint.MaxValue;
        foreach (var eight in MemoryMarshal.Cast<byte, ulong>(bytes))
            sum = BitOperations.Crc32C(sum, eight);
        foreach (var one in bytes[(bytes.Length & ~7)..])
            sum = BitOperations.Crc32C(sum, one);
        return ~sum;
    }
}
