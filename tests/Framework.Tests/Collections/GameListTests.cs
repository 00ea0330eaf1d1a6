using System;
using System.Linq;
using Xunit;

namespace Brimhold.Framework.Tests.Collections;

public class GameListTests
{
    private static BetterList<string?> Letters(string letters)
    {
        var list = new BetterList<string?>();
        foreach (var c in letters)
            list.Add(c == '-' ? null : c.ToString());
        return list;
    }

    /// <summary>The slots up to the last that holds something.</summary>
    private static string Slots(string?[]? slots) => string.Concat((slots ?? []).Select(s => s ?? "-")).TrimEnd('-');

    [Theory]
    [InlineData(null, 0, 32)]
    [InlineData(null, 32, 64)]
    [InlineData(5, 5, 32)]
    [InlineData(40, 40, 80)]
    [InlineData(-3, 0, 32)]
    public void BetterListGrowsWhenFull(int? allocated, int filled, int grown)
    {
        var list = new BetterList<int>();
        if (allocated is { } count)
            list.PreAllocate(count);
        Assert.Equal(allocated == null ? null : Math.Max(allocated.Value, 0), list.buffer?.Length);
        for (var i = 0; i <= filled; i++)
            list.Add(i);
        Assert.Equal((grown, filled + 1), (list.buffer!.Length, list.size));
    }

    [Fact]
    public void BetterListRemovesInOrderAndLetsReferencesGo()
    {
        var list = Letters("abcde");
        list.RemoveAt(1, 2);
        Assert.Equal(("ade", 3), (Slots(list.buffer), list.size));
        list.RemoveAt(1, 10);
        list.RemoveAt(1);
        list.Insert(5, "x");
        list.Insert(0, "x");
        Assert.Equal(("xax", 3), (Slots(list.buffer), list.size));
        Assert.True(list.SetItemNull("x") && list.Contains(null) && list.Remove("x"));
        Assert.False(list.Remove("x") || list.SetItemNull("x"));
        Assert.Equal(("-a", 2), (Slots(list.buffer), list.size));
        list = Letters("a-b-");
        list.ClearNullItem();
        Assert.Equal(("ab", 2), (Slots(list.buffer), list.size));
        list.Reverse();
        Assert.Equal("b", list.Pop() == "a" ? list.Pop() : null);
        Assert.Null(list.Pop());
    }

    [Fact]
    public void BetterListKeepsItsStorageUntilItIsReleased()
    {
        var list = Letters("abc");
        list.CleanPreWrite(10);
        Assert.Equal(("abc", 0, 32), (Slots(list.buffer), list.size, list.buffer!.Length));
        list.size = 3;
        Assert.Same(list.ToArray(), list.buffer);
        Assert.Equal(3, list.buffer.Length);
        list.ClearAnSetNull();
        Assert.Equal("", Slots(list.buffer));
        Assert.Null(list.ToArray());
        Assert.Null(list.buffer);
    }

    [Fact]
    public void BetterListReadsAnySlotAndReportsOthers()
    {
        using var log = new LogLines();
        var list = Letters("abc");
        list.Clear();
        Assert.Equal("b", list[1]);
        Assert.Throws<IndexOutOfRangeException>(() => list[40]);
        Assert.Throws<IndexOutOfRangeException>(() => list[-1]);
        Assert.Throws<IndexOutOfRangeException>(() => list[32] = "");
        Assert.Equal(["[BetterList Get:] out size:40     length:32"], log.Lines);
    }

    [Fact]
    public void SortingIsStableAndTellsWhetherAnythingMoved()
    {
        string[] words = ["b1", "a1", "b2", "c1", "a2", "b3"];
        var list = new BetterList<string>();
        var array = new CMyArray<string>();
        Fill();
        Assert.True(list.Sort((x, y) => x[0] - y[0]) && array.Sort((x, y) => x[0] - y[0]));
        Assert.False(list.Sort((x, y) => x[0] - y[0]) || array.Sort((x, y) => x[0] - y[0]));
        Assert.Equal("a1 a2 b1 b2 b3 c1", string.Join(' ', list.ToArray()!));
        Assert.Equal("a1 a2 b1 b2 b3 c1", string.Join(' ', array.ToArray()!));
        Fill();
        Assert.True(list.Sort((x, y, sign) => sign * (x[0] - y[0]), -1) && array.Sort((x, y, sign) => sign * (x[0] - y[0]), -1));
        Assert.Equal("c1 b1 b2 b3 a1 a2", string.Join(' ', list.ToArray()!));
        Assert.Equal("c1 b1 b2 b3 a1 a2", string.Join(' ', array.ToArray()!));
        Assert.False(new BetterList<int>().Sort((x, y, _) => 1, 0));

        void Fill()
        {
            list.Clear();
            array.Clear();
            foreach (var word in words)
            {
                list.Add(word);
                array.push_back(word);
            }
        }
    }

    [Fact]
    public void CMyArrayIsATableWithHoles()
    {
        var table = new CMyArray<string?>();
        table.GrowSet(4, "e");
        table.GrowSet(1, "b");
        table.GrowSet(-1, "x");
        Assert.Equal((5, true, false), (table.size(), table.IsValid(4), table.IsValid(5)));
        Assert.Equal((0, 2, 5, 5), (table.FindNextNull(0), table.FindNextNull(1), table.FindNextNull(4), table.FindNextNull(7)));
        Assert.Throws<IndexOutOfRangeException>(() => table[5]); // exactly as large as needed

        table.FastClear();
        table.GrowSet(2, "c");
        Assert.Equal("-bc", Slots(table.ToArray()));
        table.Clear();
        table.GrowSet(2, "c");
        Assert.Equal("--c", Slots(table.ToArray()));
    }

    [Fact]
    public void CMyArrayWorksAtBothEnds()
    {
        var array = new CMyArray<string?>();
        array.pop_back();
        array.pop_front();
        Assert.Null(array.ToArray());
        array.push_back("b");
        array.push_back("c");
        array.push_front("a");
        Assert.Equal(("a", "c", null), (array.front, array.back, array[15]));
        Assert.Throws<IndexOutOfRangeException>(() => array[16]);
        array.Remove(1);
        array.Remove(2);
        Assert.Equal(("ac", null), (Slots(array.ToArray()), array[2]));
        array.pop_front();
        array.pop_back();
        Assert.True(array.size() == 0 && array.reserve(10));
    }
}
