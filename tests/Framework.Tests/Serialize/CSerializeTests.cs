/*
 * Pins down the binary format of CSerialize and the stream beneath it, CSerialzieStream, along
 * with their handling of short or damaged data and of files. Most tests give bytes as hex, where
 * spaces merely separate the parts, and compare them with what is written or read. One Serialize
 * method serves both directions, so the order of its calls is the format. Data written earlier
 * stays readable only while these byte strings hold. File tests work in a temporary folder that is
 * deleted afterwards.
 */
using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Framework.Serialize;
using Xunit;

namespace Brimhold.Framework.Tests.Serialize;

public sealed class CSerializeTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory().FullName;

    public void Dispose() => Directory.Delete(folder, true);

    /// <summary>
    /// The buffer is usually longer than the data, so the size has to limit what is converted.
    /// </summary>
    private static string Hex(CSerialize ar) => Convert.ToHexStringLower(ar.GetBuffer(), 0, ar.GetBufferSize());

    private static CSerialize Reading(string hex)
    {
        var bytes = Convert.FromHexString(hex.Replace(" ", ""));
        return new CSerialize(SerializeType.read, bytes, bytes.Length);
    }

    /// <summary>A value of each kind, written and read by the same method.</summary>
    private sealed class Everything : ISerializable
    {
        public bool flag;
        public byte tiny;
        public short small;
        public ushort smallish;
        public int number;
        public uint natural;
        public long big;
        public ulong biggest;
        public float real;
        public double precise;
        public string name = "";
        public string? missing;
        public Color32 color;
        public Vector3 place;
        public Quaternion turn;
        public Rect rect;
        public Bounds bounds;
        public int[]? numbers;
        public byte[]? bytes;
        public string[]? texts;
        public Color32[]? colors;
        public Vector3[]? places;
        public float[]? reals;
        public uint[]? none;
        public string field = "";
        public string wide = "";
        public byte[]? run;

        /// <summary>
        /// The order of these calls must match the format table, whose byte strings are joined in
        /// sequence. Moving one call breaks the comparison from that point on.
        /// </summary>
        public void Serialize(CSerialize ar)
        {
            ar.ReadWriteValue(ref flag);
            ar.ReadWriteValue(ref tiny);
            ar.ReadWriteValue(ref small);
            ar.ReadWriteValue(ref smallish);
            ar.ReadWriteValue(ref number);
            ar.ReadWriteValue(ref natural);
            ar.ReadWriteValue(ref big);
            ar.ReadWriteValue(ref biggest);
            ar.ReadWriteValue(ref real);
            ar.ReadWriteValue(ref precise);
            // Text is stored as its count of UTF-8 bytes, then the bytes: "aä" has two characters
            // but a count of 3.
            ar.ReadWriteValue(ref name);
            ar.ReadWriteValue(ref missing);
            // Alpha is stored first: (1, 2, 3, 4) becomes 04 01 02 03.
            ar.ReadWriteValue(ref color);
            ar.ReadWriteValue(ref place);
            ar.ReadWriteValue(ref turn);
            // A Rect is stored as its two corners, not as position and size: x 1, y 2, width 3,
            // height 4 become 1, 2, 4, 6.
            ar.ReadWriteValue(ref rect);
            // Bounds are stored as minimum and maximum: centre 1 and size 1 give 0.5 and 1.5 on
            // each axis.
            ar.ReadWriteValue(ref bounds);
            ar.ReadWriteValue(ref numbers);
            ar.ReadWriteValue(ref bytes);
            ar.ReadWriteValue(ref texts);
            ar.ReadWriteValue(ref colors);
            ar.ReadWriteValue(ref places);
            ar.ReadWriteValue(ref reals);
            ar.ReadWriteValue(ref none);
            // These last three have a fixed length and store no count, so the reader must pass the
            // same length as the writer. The text "ab" in four bytes is padded with zeros.
            ar.ReadWriteStringUTF8(ref field, 4);
            ar.ReadWriteStringUTF32(ref wide, 2);
            ar.ReadWriteArray(ref run, 3);
        }
    }

    /// <summary>
    /// Pairs the stored bytes of one value with the action that sets it, in the order of
    /// Everything.Serialize. Numbers are little-endian, so 0x01020304 appears as 04030201. A null
    /// array and an empty text both become a zero count.
    /// </summary>
    private static readonly (string Bytes, Action<Everything> Set)[] format =
    [
        ("01", e => e.flag = true),
        ("fe", e => e.tiny = 254),
        ("feff", e => e.small = -2),
        ("0280", e => e.smallish = 0x8002),
        ("04030201", e => e.number = 0x01020304),
        ("ffffffff", e => e.natural = uint.MaxValue),
        ("feffffffffffffff", e => e.big = -2),
        ("0100000000000080", e => e.biggest = 0x8000000000000001),
        ("0000c03f", e => e.real = 1.5f),
        ("000000000000f8bf", e => e.precise = -1.5),
        ("03000000 61c3a4", e => e.name = "aä"),
        ("00000000", e => e.missing = ""),
        ("04010203", e => e.color = new Color32(1, 2, 3, 4)),
        ("0000803f 00000040 00004040", e => e.place = new Vector3(1, 2, 3)),
        ("0000803f 00000040 00004040 00008040", e => e.turn = new Quaternion(1, 2, 3, 4)),
        ("0000803f 00000040 00008040 0000c040", e => e.rect = new Rect(1, 2, 3, 4)),
        ("0000003f 0000003f 0000003f 0000c03f 0000c03f 0000c03f", e => e.bounds = new Bounds(Vector3.One, Vector3.One)),
        ("02000000 01000000 ffffffff", e => e.numbers = [1, -1]),
        ("02000000 0102", e => e.bytes = [1, 2]),
        ("02000000 01000000 61 00000000", e => e.texts = ["a", ""]),
        ("01000000 04010203", e => e.colors = [new Color32(1, 2, 3, 4)]),
        ("01000000 0000803f 00000040 00004040", e => e.places = [new Vector3(1, 2, 3)]),
        ("01000000 0000c03f", e => e.reals = [1.5f]),
        ("00000000", e => e.none = null),
        ("61620000", e => e.field = "ab"),
        ("61000000 62000000", e => e.wide = "ab"),
        ("010203", e => e.run = [1, 2, 3]),
    ];

    [Fact]
    public void OneMethodServesBothDirections()
    {
        var expected = string.Concat(format.Select(f => f.Bytes)).Replace(" ", "");
        var saved = new Everything();
        foreach ((_, var set) in format)
            set(saved);
        var ar = CSerialize.WriteStream();
        saved.Serialize(ar);
        Assert.Equal(expected, Hex(ar));

        // Starts as null, so the read has to create the object itself.
        Everything? loaded = null;
        ar = CSerialize.ReadStream(ar.GetBuffer(), ar.GetBufferSize());
        ar.ReadWriteValue(ref loaded);
        // ReadInt32 returns its argument when fewer than four bytes remain.
        Assert.Equal(7, ar.ReadInt32(7)); // everything has been read
        // Writing the loaded object again compares every field at once through its bytes.
        ar = new CSerialize(SerializeType.write);
        loaded.Serialize(ar);
        Assert.Equal(expected, Hex(ar));
    }

    [Fact]
    public void CollectionsKeepTheirCountAndDropWhatStaysEmpty()
    {
        var ar = new CSerialize(SerializeType.write);
        // The null in the middle is written like an item with id 0, so the count stays 3 and later
        // items keep their index. The array in memory keeps its null.
        Item[]? objects = [new Item { id = 1 }, null!, new Item { id = 3 }];
        List<Item>? list = [new Item { id = 4 }];
        List<string>? texts = ["a"];
        List<int>? numbers = null;
        // SerializeArray transfers the length alone; the elements are left to the caller and read
        // back as zeros.
        var lengthOnly = new int[2];
        Dictionary<int, string>? map = new() { [1] = "x", [2] = "", [3] = "z" };
        // Transfer works on the captured ar and locals, so the same calls write here and read
        // further down, once ar has been replaced.
        Transfer();
        Assert.Null(objects[1]);
        Assert.Null(numbers);
        Assert.Equal(
            "03000000 01000000 00000000 03000000 01000000 04000000 01000000 01000000 61 00000000 02000000".Replace(" ", "")
            + "03000000 01000000 01000000 78 02000000 00000000 03000000 01000000 7a".Replace(" ", ""),
            Hex(ar));

        ar = Reading(Hex(ar));
        objects = null;
        list = null;
        texts = ["old"];
        lengthOnly = null;
        map = null;
        Transfer();
        Assert.Equal([1, 0, 3], objects!.Select(o => o.id));
        Assert.Equal([4], list!.Select(o => o.id));
        Assert.Equal(["a"], texts);
        // A null list is stored as count 0 and therefore comes back empty, not null.
        Assert.Empty(numbers!);
        Assert.Equal([0, 0], lengthOnly!);
        Assert.Equal("1x 3z", string.Join(' ', map!.Select(p => p.Key + p.Value)));

        void Transfer()
        {
            ar.SerializeObjectArray(ref objects);
            ar.SerializeStructArray(ref list);
            ar.SerializeBaseArray(ref texts);
            ar.SerializeBaseArray(ref numbers);
            ar.SerializeArray(ref lengthOnly);
            ar.SerializeDictionary(ref map, (CSerialize a, ref int key, ref string value) =>
            {
                a.ReadWriteValue(ref key);
                a.ReadWriteValue(ref value);
                // Setting the value to null while loading makes the dictionary drop the entry. Key
                // 2 is still written, with an empty text, and disappears on reading: three pairs
                // go out, 1x and 3z come back.
                if (a.IsLoading() && value.Length == 0)
                    value = null!;
            });
        }
    }

    private sealed class Item : ISerializable
    {
        public int id;

        public void Serialize(CSerialize ar) => ar.ReadWriteValue(ref id);
    }

    private struct Place : ISerializable
    {
        public int x;

        public void Serialize(CSerialize ar) => ar.ReadWriteValue(ref x);
    }

    /// <summary>
    /// Serialize on a copied struct would fill the copy and leave zeros in the collection, so the
    /// values 1 and 2 prove that each element is filled or stored back.
    /// </summary>
    [Fact]
    public void StructsAreReadInTheirPlace()
    {
        const string stored = "02000000 01000000 02000000";
        Place[]? array = null;
        List<Place>? list = null;
        Reading(stored).SerializeObjectArray(ref array);
        Reading(stored).SerializeStructArray(ref list);
        Assert.Equal([1, 2], array!.Select(p => p.x));
        Assert.Equal([1, 2], list.Select(p => p.x));
    }

    /// <summary>
    /// 0x100000 is the largest count accepted; one more, or a negative one, gives an empty array.
    /// Four bytes of input are enough because SerializeArray reads nothing but the count.
    /// </summary>
    [Theory]
    [InlineData(0x100000, 0x100000)]
    [InlineData(0x100001, 0)]
    [InlineData(-1, 0)]
    public void ACollectionCountHasALimit(int count, int length)
    {
        var ar = new CSerialize(SerializeType.read, BitConverter.GetBytes(count), 4);
        byte[]? array = null;
        ar.SerializeArray(ref array);
        Assert.Equal(length, array!.Length);
    }

    [Fact]
    public void ShortDataLeaveNumbersAndEmptyTheRest()
    {
        var ar = Reading("0102");
        var all = new Everything { number = 5, name = "old", turn = new Quaternion(1, 2, 3, 4), rect = new Rect(1, 1, 1, 1), numbers = [1] };
        var before = 9;
        ar.Read(ref before);
        // The failed four-byte reads consume nothing, so the short read after them still finds
        // both bytes, 01 02, as 0x0201.
        Assert.Equal((9, 7, 1f, (short)0x0201), (before, ar.ReadInt32(7), ar.ReadFloat(1), ar.ReadInt16(0)));
        all.Serialize(ar);
        // With no data left, numbers and the quaternion keep their old values, while the text and
        // the Rect are emptied.
        Assert.Equal((5, "", new Quaternion(1, 2, 3, 4), default), (all.number, all.name, all.turn, all.rect));
        Assert.Null(all.numbers);
        // An array of fixed length still gets its three elements, all zero.
        Assert.Equal([0, 0, 0], all.run!);
    }

    /// <summary>
    /// A count of -1, or of 5 with one byte left, is consumed, so the position is 4. Two bytes are
    /// too few for a count, and the position stays at 0.
    /// </summary>
    [Theory]
    [InlineData("ffffffff 61", 4)]
    [InlineData("05000000 61", 4)]
    [InlineData("0100", 0)]
    public void ADamagedTextIsEmptyAndPassesOnlyItsCount(string hex, int position)
    {
        var bytes = Convert.FromHexString(hex.Replace(" ", ""));
        var stream = new CSerialzieStream(SerializeType.read, bytes, bytes.Length);
        var text = "old";
        stream.ReadString(ref text);
        Assert.Equal(("", (long)position), (text, stream.Position));
        // The variant with a default returns that default for the same damage, not an empty text.
        Assert.Equal("default", Reading(hex).ReadString("default"));
    }

    [Fact]
    public void DamagedArraysHoldWhatThereIs()
    {
        string[]? texts = null;
        Reading("03000000 04000000 61626364").Read(ref texts);
        // The count of 3 is trusted even though the data end after the first text; the others
        // become empty.
        Assert.Equal(["abcd", "", ""], texts!);
        Vector3[]? places = null;
        Reading("01000000 0000803f 00000040 0000").Read(ref places);
        // The last float has just two of its four bytes, so z becomes 0 while x and y are kept.
        Assert.Equal([new Vector3(1, 2, 0)], places!);
        int[]? numbers = [1];
        // Two ints need eight bytes and four are there. Unlike texts and vectors, an int array is
        // dropped as a whole, and the old one is replaced by null.
        Reading("02000000 01000000").Read(ref numbers);
        Assert.Null(numbers);
        byte[]? bytes = [1];
        // The count is 0x7fffffff with a single byte behind it, and the result is null as well.
        Reading("ffffff7f 01").Read(ref bytes);
        Assert.Null(bytes);
    }

    [Fact]
    public void TheStreamGrowsSeeksAndCutsLikeItsFormat()
    {
        var stream = new CSerialzieStream(SerializeType.write);
        stream.WriteInt((byte)1);
        Assert.Equal(4096, stream.GetBuffer().Length);
        stream.Position = 4096;
        stream.Write([1]);
        // 4097 bytes are needed and the buffer grows to three times 4096, not just by the missing
        // byte.
        Assert.Equal(12288, stream.GetBuffer().Length);
        // An offset from the end counts backwards here, unlike in .NET streams: 4097 - 10 = 4087.
        // A target before the beginning stops at 0.
        Assert.Equal((4097, 4087, 0), (stream.Length, stream.Seek(10, SeekOrigin.End), stream.Seek(-5, SeekOrigin.Begin)));

        stream.ResetStream(SerializeType.write);
        // Fills the buffer with ff bytes, so that missing padding in the next writes would be
        // seen.
        stream.WriteInt(-1);
        stream.ResetStream(SerializeType.write);
        // The text is cut to its field of two bytes, and the shorter "d" is padded with a zero.
        stream.WriteStringUTF8("abc", 2);
        stream.WriteStringUTF8("d", 2); // old bytes don't shine through
        Assert.Equal("abd\0"u8, stream.GetBuffer().AsSpan(0, 4));

        stream.swap_int(2, 0);
        Assert.Equal("ba"u8, stream.GetBuffer().AsSpan(0, 2));
        stream.SetLength(1);
        // Cutting the length pulls the position back from 4 to the new end.
        Assert.Equal(1, stream.Position);

        // The array has three bytes but the given size is 2, so the third must not be read
        // although four are asked for.
        var reading = new CSerialzieStream(SerializeType.read, [1, 2, 3], 2);
        var target = new byte[5];
        Assert.Equal(2, reading.Read(target, 1, 4));
        Assert.Equal([0, 1, 2, 0, 0], target);
    }

    private string PathOf(string name) => Path.Combine(folder, name);

    private static void Save(CSerialize ar, params int[] numbers)
    {
        // The cast selects the one-byte overload, so each number takes one byte in the file.
        foreach (var number in numbers)
            ar.Write((byte)number);
        ar.Flush();
    }

    [Fact]
    public void FilesAreReplacedThenAppendedTo()
    {
        var path = PathOf("a.bin");
        File.WriteAllText(path, "an older and longer file");
        var ar = new CSerialize(SerializeType.write, path);
        Save(ar, 1, 2);
        // The sharing mode lets the serializer write while this handle is open. Had the second
        // flush swapped in a new file, the handle would still see a length of 2.
        using (FileStream same = new(path, FileMode.Open, FileAccess.Read, FileShare.ReadWrite))
        {
            Save(ar, 3);
            Assert.Equal(3, same.Length); // not a copy of it all with a little more
        }
        Assert.Equal([1, 2, 3], File.ReadAllBytes(path));
        ar.Close();
        // Writing after Close must neither throw nor change the file, which the append below
        // relies on.
        Save(ar, 9);
        ar = new CSerialize(SerializeType.append, path);
        Save(ar, 4);
        ar.Close();
        Assert.Equal([1, 2, 3, 4], File.ReadAllBytes(path));
        Assert.Equal(0x04030201, new CSerialize(SerializeType.read, path).ReadInt32(0));
        // A missing file reads like an empty one, so the default comes back.
        Assert.Equal(5, new CSerialize(SerializeType.read, PathOf("missing")).ReadByte(5));
        // Opening for writing and closing without a value still empties the existing file.
        new CSerialize(SerializeType.write, path).Close();
        Assert.Empty(File.ReadAllBytes(path));
        // No helper file is left beside a.bin, and reading the missing file didn't create it.
        Assert.Single(Directory.GetFiles(folder));
    }

    [Fact]
    public void AFailedSaveKeepsTheBytesForTheNext()
    {
        var missing = PathOf("missing");
        // The folder doesn't exist yet, so the first flush has nowhere to write.
        var ar = new CSerialize(SerializeType.write, Path.Combine(missing, "a.bin"));
        using var log = new LogLines();
        Save(ar, 1, 2);
        // The failure is logged in exactly one line and doesn't reach the caller as an exception.
        Assert.Contains("a.bin can't be written", Assert.Single(log.Lines));
        Directory.CreateDirectory(missing);
        Save(ar, 3);
        // The 1 and 2 of the failed flush are written together with the 3, in their order.
        Assert.Equal([1, 2, 3], File.ReadAllBytes(Path.Combine(missing, "a.bin")));
    }
}
