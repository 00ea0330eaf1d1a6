/*
 * Computes the CRC-32C that lets a reader tell whether a bundle's directory or stored assets have
 * changed.
 */
using System;
using System.Buffers.Binary;
using System.Numerics;

namespace Brimhold.Formats.Bundles;

public static class Checksum
{
    /// <summary>CRC-32C, which processors compute at the speed of memory.</summary>
    public static uint Of(ReadOnlySpan<byte> data)
    {
        var crc = uint.MaxValue;
        // Eight bytes in one step, lowest first, count the same as eight single ones.
        for (; data.Length >= 8; data = data[8..])
            crc = BitOperations.Crc32C(crc, BinaryPrimitives.ReadUInt64LittleEndian(data));
        foreach (var value in data)
            crc = BitOperations.Crc32C(crc, value);
        return ~crc;
    }
}
