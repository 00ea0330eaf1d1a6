/*
 * Turns one description of a record into both its writer and its reader: with a target stream each
 * call writes, without one it reads from the byte array at a running offset. Callers pass their
 * fields by ref, so that reading can replace them, while writing leaves them as they are.
 * Collections put their count first, through Count, and then either the raw bytes of their
 * elements or one callback run per entry. The offset is kept between calls, so they must come in
 * the file's order, and an instance serves for one pass.
 */
using System;
using System.Collections.Generic;
using System.IO;
using System.Runtime.InteropServices;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>
/// Carries values into a map file or out of one. Each record names its values once, in their order, and is written and read by that.
/// Counts are held against the bytes that are left before anything is made for them.
/// </summary>
internal sealed class MapArchive
{
    private delegate void Part<T>(MapArchive archive, ref T value);

    /// <summary>
    /// Writes all values but reads only strings. The rest is read by BufferTools, so the two must
    /// agree on the bytes of each type.
    /// </summary>
    private readonly SerializeTool tool;
    private readonly Stream? target;
    private readonly byte[] source = [];
    private readonly bool shortCounts;
    private int offset;

    /// <param name="shortCounts">Counts take 16 bits in this file, else 32.</param>
    public MapArchive(SerializeTool tool, Stream target, bool shortCounts) => (this.tool, this.target, this.shortCounts) = (tool, target, shortCounts);

    /// <inheritdoc cref="MapArchive(SerializeTool, Stream, bool)"/>
    public MapArchive(SerializeTool tool, byte[] source, bool shortCounts) => (this.tool, this.source, this.shortCounts) = (tool, source, shortCounts);

    private int Left => source.Length - offset;

    public void Value<T>(ref T value) where T : unmanaged
    {
        if (target != null)
            tool.CustumSerializ_Write(target, value);
        else
            BufferTools.ReadBuffer(source, ref offset, ref value);
    }

    /// <summary>
    /// Needed beside the generic overload, which a bool would fit too: reading here turns a byte
    /// other than 1 into false instead of copying it as it is.
    /// </summary>
    public void Value(ref bool value)
    {
        if (target != null)
            tool.CustumSerializ_Write(target, value);
        else
            BufferTools.ReadBuffer(source, ref offset, ref value);
    }

    public void Value(ref Color value)
    {
        if (target != null)
            tool.CustumSerializ_Write(target, value);
        else
            BufferTools.ReadBuffer(source, ref offset, ref value);
    }

    public void Value(ref string value)
    {
        if (target != null)
            tool.CustumSerializ_Write(target, value);
        else
            tool.CustumSerializ_Read(source, ref offset, ref value);
    }

    public void Values<T>(ref List<T> list) where T : unmanaged
    {
        var count = Count(list.Count);
        if (target != null)
        {
            target.Write(MemoryMarshal.AsBytes(CollectionsMarshal.AsSpan(list)));
            return;
        }
        // ReadList does nothing for a count of 0, so old entries must go first. A new list, unlike
        // Clear, leaves the old one intact for whoever else holds it.
        if (list.Count > 0)
            list = [];
        // Count has only asked for one byte per entry; ReadList asks for the real size. Ten ints
        // with 12 bytes left pass there and fail here, where 40 are wanted.
        BufferTools.ReadList(source, ref offset, count, list);
    }

    public void Values<T>(ref T[] array) where T : unmanaged
    {
        var count = Count(array.Length);
        if (target != null)
            target.Write(MemoryMarshal.AsBytes<T>(array));
        else
        {
            var list = new List<T>();
            BufferTools.ReadList(source, ref offset, count, list);
            array = [.. list];
        }
    }

    public void Values(ref HashSet<int> set)
    {
        var values = new List<int>(set);
        Values(ref values);
        if (target == null)
            set = [.. values];
    }

    public void Records<T>(ref List<T> list, Action<MapArchive, T> fields) where T : class, new()
    {
        var count = Count(list.Count);
        if (target != null)
        {
            foreach (var record in list)
                fields(this, record);
            return;
        }
        // Only a capacity: 500 entries announced with 800 bytes left get room for 100, and the
        // list grows if more are really read.
        list = new(Room(count));
        for (var i = 0; i < count; i++)
        {
            list.Add(new T());
            fields(this, list[i]);
        }
    }

    public void Records<T>(ref T[] array, Action<MapArchive, T> fields) where T : class, new()
    {
        var list = new List<T>(array);
        Records(ref list, fields);
        if (target == null)
            array = [.. list];
    }

    public void Records<TKey, T>(ref Dictionary<TKey, T> map, Action<MapArchive, T> fields) where TKey : unmanaged where T : class, new() =>
        Entries(ref map, static (MapArchive archive, ref TKey key) => archive.Value(ref key), Fields(fields));

    public void Records<T>(ref Dictionary<string, T> map, Action<MapArchive, T> fields) where T : class, new() =>
        Entries(ref map, Text, Fields(fields));

    public void Values(ref Dictionary<int, string> map) => Entries(ref map, Number, Text);

    public void Values(ref Dictionary<string, int> map) => Entries(ref map, Text, Number);

    private static void Text(MapArchive archive, ref string value) => archive.Value(ref value);

    private static void Number(MapArchive archive, ref int value) => archive.Value(ref value);

    /// <summary>
    /// Entries starts each value from null when reading, so every entry gets a record of its own;
    /// writing hands in the stored one.
    /// </summary>
    private static Part<T> Fields<T>(Action<MapArchive, T> fields) where T : class, new() =>
        (archive, ref value) => fields(archive, value ??= new T());

    /// <summary>A key that comes twice keeps its later value.</summary>
    private void Entries<TKey, T>(ref Dictionary<TKey, T> map, Part<TKey> key, Part<T> value) where TKey : notnull
    {
        var count = Count(map.Count);
        if (target != null)
        {
            foreach (var (k, v) in map)
            {
                var (ownKey, ownValue) = (k, v);
                key(this, ref ownKey);
                value(this, ref ownValue);
            }
            return;
        }
        map = new(Room(count));
        for (var i = 0; i < count; i++)
        {
            TKey ownKey = default!;
            T ownValue = default!;
            key(this, ref ownKey);
            value(this, ref ownValue);
            map[ownKey] = ownValue;
        }
    }

    private int Count(int count)
    {
        if (shortCounts)
        {
            // Without this check the cast below would, in C#'s default unchecked context, store
            // 65536 entries as a count of 0, and reading would take their bytes for the next
            // value.
            if (count > ushort.MaxValue)
                throw new InvalidDataException($"A list of {count} entries can't be stored: the file has room for {ushort.MaxValue}.");
            var small = (ushort)count;
            Value(ref small);
            count = small;
        }
        else
            Value(ref count);
        // When writing, source is empty and Left is 0, so the check below would refuse any list
        // that has entries.
        if (target != null)
            return count;
        // Each entry takes one byte at least.
        if (count > Left)
            throw new ArgumentOutOfRangeException(nameof(count), count, $"The file ends {Left} bytes after this count.");
        // A negative 32-bit count passes the check above and is taken as an empty collection.
        return Math.Max(count, 0);
    }

    /// <summary>Room to make beforehand. Few entries are shorter than 8 bytes, and a damaged count must not take memory many times the file's size.</summary>
    private int Room(int count) => Math.Min(count, Left / 8);
}
