using System;
using System.IO;
using System.IO.Compression;
using Microsoft.Win32.SafeHandles;

namespace Brimhold.Formats.Bundles;

/// <summary>
/// An open bundle: its table is in memory, its assets are read when they are asked for. All members may be called from any
/// thread. Whatever the file claims is checked against the file before it is used.
/// </summary>
public sealed class BundleFile : IDisposable
{
    // Hundreds of small bundles are open at a time: one read each, and no file kept open.
    private const int LargestInMemory = 256 * 1024;

    // Texts are unpacked as a whole, lists from the network among them.
    private const int LongestText = 64 << 20;

    // No deflated data grows by more.
    private const int MostInflation = 1032;

    private readonly SafeFileHandle? handle;
    private readonly byte[]? memory;
    private readonly long start;

    private BundleFile(string path, SafeFileHandle? handle, byte[]? memory, long start)
    {
        Path = path;
        this.handle = handle;
        this.memory = memory;
        this.start = start;
        var available = (handle is null ? memory!.Length : RandomAccess.GetLength(handle)) - start;
        if (start < 0 || available < BundleWriter.HeadLength)
            throw new DamagedBundleException("it is too short for a bundle");

        Span<byte> head = stackalloc byte[BundleWriter.HeadLength];
        ReadAt(0, head);
        var input = new PackedInput(head);
        if (input.UInt32() != BundleWriter.Mark)
            throw new DamagedBundleException("it is no bundle");
        var version = input.Byte() | input.Byte() << 8;
        if (version != BundleWriter.Version)
            throw new DamagedBundleException($"it has version {version}, and this program reads {BundleWriter.Version}");
        input.Bytes(2);
        var length = input.UInt64();
        if (length > (ulong)available)
            throw new DamagedBundleException($"it should have {length} bytes and has {available}");
        var directoryLength = input.UInt32();
        if (directoryLength > length - BundleWriter.HeadLength)
            throw new DamagedBundleException("its table is longer than the file");
        var directory = new byte[directoryLength];
        ReadAt(BundleWriter.HeadLength, directory);
        if (Checksum.Of(directory) != input.UInt32())
            throw new DamagedBundleException("its table has been changed");

        var table = new PackedInput(directory);
        Names = new PackedNames(ref table);
        Entries = new BundleEntry[table.Count(10)];
        for (var i = 0; i < Entries.Length; i++)
            Entries[i] = ReadEntry(ref table, BundleWriter.HeadLength + directoryLength, (long)length);
    }

    /// <summary>For messages only.</summary>
    public string Path { get; }

    public PackedNames Names { get; }

    public BundleEntry[] Entries { get; }

    /// <param name="offset">Where in the file the bundle begins.</param>
    /// <exception cref="IOException">The file can't be read.</exception>
    /// <exception cref="DamagedBundleException">The file is no sound bundle.</exception>
    public static BundleFile Open(string path, long offset = 0)
    {
        var handle = File.OpenHandle(path);
        try
        {
            if (RandomAccess.GetLength(handle) > LargestInMemory)
                return new BundleFile(path, handle, null, offset);
            handle.Dispose();
            return new BundleFile(path, null, File.ReadAllBytes(path), offset);
        }
        catch
        {
            handle.Dispose();
            throw;
        }
    }

    /// <summary>A bundle that exists in memory only.</summary>
    public static BundleFile Open(byte[] bundle, string path) => new(path, null, bundle, 0);

    /// <summary>The asset's data, checked and inflated.</summary>
    public byte[] Read(BundleEntry entry)
    {
        var stored = new byte[entry.StoredLength];
        ReadAt(entry.Offset, stored);
        if (Checksum.Of(stored) != entry.Checksum)
            throw new DamagedBundleException("its data has been changed");
        if (!entry.Deflated)
            return stored;
        var data = new byte[entry.Length];
        try
        {
            using var inflate = new DeflateStream(new MemoryStream(stored), CompressionMode.Decompress);
            inflate.ReadExactly(data);
        }
        catch (Exception e) when (e is InvalidDataException or EndOfStreamException)
        {
            throw new DamagedBundleException("its data can't be inflated");
        }
        return data;
    }

    public void Dispose() => handle?.Dispose();

    private BundleEntry ReadEntry(ref PackedInput table, long dataStart, long length)
    {
        string name = Names.Name(ref table), kind = Names.Name(ref table);
        ulong offset = table.Number(), stored = table.Number(), inflated = table.Number();
        var deflated = table.Byte() != 0;
        var checksum = table.UInt32();
        var uses = new string[table.Count()];
        for (var i = 0; i < uses.Length; i++)
            uses[i] = Names.Name(ref table);
        var room = (ulong)(length - dataStart);
        if (stored > (ulong)Array.MaxLength || offset > room || stored > room - offset)
            throw new DamagedBundleException($"\"{name}\" lies outside the file");
        if (inflated > (kind == AssetKinds.Text ? LongestText : (ulong)Array.MaxLength) || inflated > stored * MostInflation)
            throw new DamagedBundleException($"\"{name}\" claims to be larger than its data can be");
        return new BundleEntry
        {
            Name = name,
            Kind = kind,
            Offset = dataStart + (long)offset,
            StoredLength = (int)stored,
            Length = deflated ? (int)inflated : (int)stored,
            Deflated = deflated,
            Checksum = checksum,
            Uses = uses,
        };
    }

    private void ReadAt(long offset, Span<byte> into)
    {
        if (memory is not null)
        {
            memory.AsSpan((int)(start + offset), into.Length).CopyTo(into);
            return;
        }
        while (into.Length > 0)
        {
            var read = RandomAccess.Read(handle!, into, start + offset);
            if (read == 0)
                throw new DamagedBundleException("it has become shorter since it was opened");
            into = into[read..];
            offset += read;
        }
    }
}
