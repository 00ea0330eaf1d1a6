using System;
using System.Collections.Generic;
using System.IO;
using System.IO.Compression;

namespace Brimhold.Formats.Bundles;

/// <summary>
/// Lays out a bundle: 24 bytes of head (mark, version, length of the whole, length and checksum of the directory), the
/// directory (names, shapes, table of assets), then the assets. The same assets in the same order give the same bytes.
/// </summary>
public sealed class BundleWriter
{
    internal const uint Mark = 0x4C444E42; // "BNDL"
    internal const ushort Version = 1;
    internal const int HeadLength = 24;

    private const int SmallestDeflated = 256;

    private readonly List<(string Name, string Kind, int Length, byte[] Stored, bool Deflated, string[] Uses)> assets = [];

    public PackedNamesWriter Names { get; } = new();

    /// <summary>false for bundles that are read back at once.</summary>
    public bool Compression { get; init; } = true;

    /// <param name="packed">The data is already compressed, as pictures and sounds are: trying again would only cost time.</param>
    public void Add(string name, string kind, ReadOnlySpan<byte> data, IReadOnlyList<string> uses, bool packed = false)
    {
        var deflated = packed || !Compression || data.Length < SmallestDeflated ? null : Deflate(data);
        var worthwhile = deflated is not null && deflated.Length < data.Length * 9L / 10;
        assets.Add((name, kind, data.Length, worthwhile ? deflated! : data.ToArray(), worthwhile, [.. uses]));
    }

    public void Write(Stream file)
    {
        foreach (var asset in assets)
        {
            Names.Name(asset.Name);
            Names.Name(asset.Kind);
            foreach (var used in asset.Uses)
                Names.Name(used);
        }
        var directory = new PackedOutput();
        Names.Write(directory);
        directory.Number(assets.Count);
        long offset = 0;
        foreach (var asset in assets)
        {
            directory.Number(Names.Name(asset.Name));
            directory.Number(Names.Name(asset.Kind));
            directory.Number((ulong)offset);
            directory.Number(asset.Stored.Length);
            directory.Number(asset.Deflated ? asset.Length : 0);
            directory.Byte((byte)(asset.Deflated ? 1 : 0));
            directory.UInt32(Checksum.Of(asset.Stored));
            directory.Number(asset.Uses.Length);
            foreach (var used in asset.Uses)
                directory.Number(Names.Name(used));
            offset += asset.Stored.Length;
        }
        var head = new PackedOutput();
        head.UInt32(Mark);
        head.Byte((byte)Version);
        head.Byte(Version >> 8);
        head.Bytes([0, 0]);
        head.UInt64((ulong)(HeadLength + directory.Length + offset));
        head.UInt32((uint)directory.Length);
        head.UInt32(Checksum.Of(directory.Written));
        file.Write(head.Written);
        file.Write(directory.Written);
        foreach (var asset in assets)
            file.Write(asset.Stored);
    }

    private static byte[] Deflate(ReadOnlySpan<byte> data)
    {
        var result = new MemoryStream(data.Length / 2);
        using (var deflate = new DeflateStream(result, CompressionLevel.Optimal))
            deflate.Write(data);
        return result.ToArray();
    }
}
