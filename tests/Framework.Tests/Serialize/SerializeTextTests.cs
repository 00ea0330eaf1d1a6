using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Text;
using Brimhold.Engine;
using Brimhold.Framework.Serialize;
using Xunit;

namespace Brimhold.Framework.Tests.Serialize;

public class SerializeTextTests
{
    private static string Text(SerializeText ar) => Encoding.UTF8.GetString(ar.GetBuffer(), 0, ar.GetBufferSize());

    private static SerializeText Reading(string text)
    {
        var bytes = Encoding.UTF8.GetBytes(text);
        return new SerializeText(SerializeType.read, bytes, bytes.Length);
    }

    private sealed class Everything
    {
        public bool flag;
        public byte tiny;
        public short small;
        public int number;
        public float real;
        public double precise;
        public Vector3 place;
        public Quaternion turn;
        public Rect rect;
        public Bounds bounds;
        public string name = "";
        public int[] numbers = [];
        public string[] texts = [];
        public int last;

        public void Serialize(SerializeText ar)
        {
            ar.ReadWriteValue("flag", ref flag);
            ar.ReadWriteValue("tiny", ref tiny);
            ar.ReadWriteValue("small", ref small);
            ar.ReadWriteValue("number", ref number);
            ar.ReadWriteValue("real", ref real);
            ar.ReadWriteValue("precise", ref precise);
            ar.ReadWriteValue("place", ref place);
            ar.ReadWriteValue("turn", ref turn);
            ar.ReadWriteValue("rect", ref rect);
            ar.ReadWriteValue("bounds", ref bounds);
            ar.ReadWriteValue("name", ref name);
            ar.ReadWriteValue("numbers", ref numbers);
            ar.ReadWriteValue("texts", ref texts);
            ar.ReadWriteValue("last", ref last);
        }
    }

    [Fact]
    public void OneMethodServesBothDirections()
    {
        const string expected = """
            flag:True
            tiny:254
            small:-2
            number:-70000
            real:0.1
            precise:-1.0000000000000002E-20
            place:1,2,3.5
            turn:1,2,3,4;
            rect:1,2,4,6
            bounds:0.5,0.5,0.5;1.5,1.5,1.5
            name:a\,b\;c
            numbers:1,-2,3
            texts:x,y\,z
            last:5

            """;
        var ar = new SerializeText(SerializeType.write);
        new Everything
        {
            flag = true,
            tiny = 254,
            small = -2,
            number = -70000,
            real = 0.1f,
            precise = -1.0000000000000002E-20,
            place = new Vector3(1, 2, 3.5f),
            turn = new Quaternion(1, 2, 3, 4),
            rect = new Rect(1, 2, 3, 4),
            bounds = new Bounds(Vector3.One, Vector3.One),
            name = "a,b;c",
            numbers = [1, -2, 3],
            texts = ["x", "y,z"],
            last = 5,
        }.Serialize(ar);
        Assert.Equal(expected.ReplaceLineEndings("\r\n"), Text(ar));

        var loaded = new Everything();
        loaded.Serialize(Reading(Text(ar)));
        ar = new SerializeText(SerializeType.write);
        loaded.Serialize(ar);
        Assert.Equal(expected.ReplaceLineEndings("\r\n"), Text(ar));
    }

    [Theory]
    [InlineData("https://realm.example//a///b//")]
    [InlineData(@"C:\maps\")]
    [InlineData("two\r\nlines\tand a tab")]
    [InlineData("a:b / ö,;")]
    public void AnyTextComesBackAndLeavesTheNextAlone(string text)
    {
        var ar = new SerializeText(SerializeType.write);
        ar.Write("texts", new[] { text, text });
        ar.Write("text", text);
        ar.Write("next", 7);
        ar = Reading(Text(ar));
        string[]? texts = null;
        string? read = null;
        var next = 0;
        ar.Read("", ref texts);
        ar.Read("", ref read);
        ar.Read("", ref next);
        Assert.Equal((text, 7), (read, next));
        Assert.Equal([text, text], texts);
    }

    [Theory]
    [InlineData("v:  hello\t world  \r\n", "hello world")]
    [InlineData("v:12//old value\r\n34\r\n", "1234")]
    [InlineData("v://one\r//two\n\\/x", "/x")]
    [InlineData("v:a//never ends", "a")]
    [InlineData("v:a\\", "a")]
    [InlineData("no value", "")]
    [InlineData("", "")]
    public void HandWrittenValues(string entry, string expected)
    {
        string? text = null;
        Reading(entry).Read("v", ref text);
        Assert.Equal(expected, text);
    }

    [Theory]
    [InlineData("1", true, 1)]
    [InlineData("TRUE", true, 0)]
    [InlineData("yes", false, 0)]
    [InlineData("300", true, 44)]
    [InlineData("99999999999", false, 0)]
    public void HandWrittenNumbers(string value, bool flag, byte tiny)
    {
        var ar = Reading($"a:{value}\nb:{value}");
        var readFlag = false;
        byte readTiny = 9;
        ar.Read("", ref readFlag);
        ar.Read("", ref readTiny);
        Assert.Equal((flag, tiny), (readFlag, readTiny));
    }

    [Fact]
    public void MissingNumbersLeaveTheNextEntryAlone()
    {
        var ar = Reading("place:1,2\r\nbounds:-1,-1,-1\r\nlast:5");
        Vector3 place = default;
        Bounds bounds = default;
        var last = 0;
        ar.Read("", ref place);
        ar.Read("", ref bounds);
        ar.Read("", ref last);
        Assert.Equal((new Vector3(1, 2, 0), -Vector3.One, Vector3.Zero, 5), (place, bounds.Min, bounds.Max, last));
    }

    [Theory]
    [InlineData("a:\r\nb:1", "")]
    [InlineData("a:x,,y\r\nb:1", "x|y")]
    [InlineData("a:x,\r\nb:1", "x|")]
    [InlineData("a: x ; y", "x|y")]
    public void AnArrayIsOneLine(string entry, string expected)
    {
        string[]? texts = null;
        Reading(entry).Read("a", ref texts);
        Assert.Equal(expected, string.Join('|', texts));
    }

    [Fact]
    public void CollectionsKeepTheirCount()
    {
        var ar = new SerializeText(SerializeType.write);
        List<string>? list = ["a", "b"];
        Dictionary<int, string>? map = new() { [1] = "x", [2] = "", [3] = "z" };
        int[]? lengthOnly = [1, 2, 3];
        int[]? squares = [1, 4];
        Transfer();
        Assert.Equal(
            "list:2|item:a|item:b|map:3|k:1|v:x|k:2|v:|k:3|v:z|length:3|squares:2|n:1|n:4|".Replace("|", "\r\n"),
            Text(ar));

        ar = Reading(Text(ar));
        list = ["old"];
        map = null;
        lengthOnly = squares = null;
        Transfer();
        Assert.Equal(["a", "b"], list);
        Assert.Equal("1x 3z", string.Join(' ', map!.Select(p => p.Key + p.Value)));
        Assert.Equal([0, 0, 0], lengthOnly!);
        Assert.Equal([1, 4], squares!);

        ar = Reading("list:2000000\nmap:-1\nlength:0\nsquares:0");
        Transfer();
        Assert.Equal((0, 0, null, 0), (list.Count, map!.Count, lengthOnly, squares!.Length));

        void Transfer()
        {
            ar.SerializeArray("list", ref list, "item");
            ar.SerializeDictionary("map", ref map, (SerializeText a, ref int key, ref string value) =>
            {
                a.ReadWriteValue("k", ref key);
                a.ReadWriteValue("v", ref value);
                if (a.IsLoading() && value.Length == 0)
                    value = null!;
            });
            ar.SerializeArray("length", ref lengthOnly);
            ar.SerializeArray("squares", ref squares, (SerializeText a, ref int n) => a.ReadWriteValue("n", ref n));
        }
    }

    [Fact]
    public void AFileIsReplacedThenAppendedTo()
    {
        var path = Path.GetTempFileName();
        try
        {
            var ar = new SerializeText(SerializeType.write, path);
            ar.Write("a", 1);
            ar.Flush();
            ar.Write("b", 2);
            ar.Close();
            ar = new SerializeText(SerializeType.read, path);
            int a = 0, b = 0;
            ar.Read("a", ref a);
            ar.Read("b", ref b);
            Assert.Equal((1, 2, "a:1\r\nb:2\r\n"), (a, b, File.ReadAllText(path)));
        }
        finally
        {
            File.Delete(path);
        }
    }
}
