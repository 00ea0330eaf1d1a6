using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Framework.Tests.Logging;
using Quarn.Runtime.Util;
using Xunit;

namespace Brimhold.Framework.Tests.Util;

public class TableUtilTests
{
    [Flags]
    public enum Kind
    {
        A = 1,
        B = 2,
    }

    public class Row
    {
        public int Number = 9;
        public bool Flag = true;
        public float Real = 9;
        public string Name = "old";
        public Kind Kinds = Kind.A;
        public List<int> Numbers = [];
        public List<string> Texts = [];
        public Vector2 Flat;
        public Vector3 Place;
        public Vector4 Wide;
        public Color Tint;
        public long Unknown = 7;
        private readonly int hidden = 8;

        public int Hidden => hidden;
    }

    [Fact]
    public void RecordsComeBackFromTheirText()
    {
        const string line = "-1|True|0.5|a b|A, B|[1,2]|x;;y|1,2|1,2,3|1,2,3,4|255,0,51,255|7\r\n";
        var rows = TableUtil.ReadContent<Row>("# comment\r\n//more\n\n   \n" + line + " 5 | 2 \n");
        Assert.Equal(2, rows.Count);
        Assert.Equal(line, TableUtil.WriteContent(rows.Take(1)));
        Assert.Equal("5|True|0||0|[]||0,0|0,0,0|0,0,0,0|0,0,0,255|7\r\n", TableUtil.WriteContent(rows.Skip(1)));
    }

    [Theory]
    [InlineData(typeof(int), " 12", 12)]
    [InlineData(typeof(int), "1.5", 0)]
    [InlineData(typeof(bool), "TRUE", true)]
    [InlineData(typeof(bool), "2", true)]
    [InlineData(typeof(bool), "-1", false)]
    [InlineData(typeof(bool), "yes", false)]
    [InlineData(typeof(string), "\"\"a\"b\"\"", "a\"b")]
    [InlineData(typeof(Kind), "A;B", (Kind)3)]
    [InlineData(typeof(Kind), "", (Kind)0)]
    [InlineData(typeof(long), "1", null)]
    public void Cells(Type type, string cell, object? value) => Assert.Equal(value, TableUtil.ParseType(type, cell));

    [Theory]
    [InlineData("[1,0,3]", "1 3")]
    [InlineData("5;x;7", "5 7")]
    [InlineData("5", "")]
    public void NumberLists(string cell, string numbers) => Assert.Equal(numbers, string.Join(' ', TableUtil._parseIntList(cell)));

    [Fact]
    public void ABadCellIsLoggedAndSpoilsNothingElse()
    {
        using var log = new FrameworkLog();
        var row = Assert.Single(TableUtil.ReadContent<Row>("1|1|1|n|None|[|a|1,x|1,2|||8"));
        Assert.Equal((1, "n", Kind.A, 7L, 8), (row.Number, row.Name, row.Kinds, row.Unknown, row.Hidden));
        Assert.Equal(["Kinds", "Numbers", "Flat", "Place"], log.All.Select(l => l.Split('.', ' ')[2]));
    }

    [Fact]
    public void ACallersParserGetsEachLine()
    {
        var rows = TableUtil.ReadContent<List<string>>(" a|b \n#\nc", (row, line) => row.Add(line));
        Assert.Equal(["a|b", "c"], rows.Select(r => r[0]));
        Assert.Empty(TableUtil.ReadTable<Row>("any"));
    }
}
