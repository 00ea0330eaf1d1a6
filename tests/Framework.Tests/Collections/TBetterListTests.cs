using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Framework.Tests.Logging;
using Quarn.Runtime.Collections;
using Xunit;

namespace Brimhold.Framework.Tests.Collections;

public class TBetterListTests
{
    private static TBetterList<string> Letters(string letters, int capacity = 0)
    {
        var list = new TBetterList<string>(capacity);
        list.AddRange(letters.Select(c => c.ToString()).ToArray());
        return list;
    }

    private static string Text(TBetterList<string>? list) => list == null ? "none" : string.Concat(list);

    [Theory]
    [InlineData(0, 0, 5, "4 4 4 4 8")]
    [InlineData(-1, 0, 1, "4")]
    [InlineData(1, 0, 2, "1 4")]
    [InlineData(4, 3, 5, "4 4 4 4 7")]
    public void GrowthHasAFloorAndLogsEveryStep(int capacity, int step, int adds, string capacities)
    {
        using var log = new FrameworkLog();
        var list = new TBetterList<int>(capacity) { addPlace = step };
        var start = list.Buffer?.Length ?? 0;
        var seen = new List<int>();
        for (var i = 0; i < adds; i++)
        {
            list.Add(i);
            seen.Add(list.Buffer!.Length);
        }
        Assert.Equal(capacities, string.Join(' ', seen));
        Assert.Equal(Enumerable.Range(0, adds), list);
        Assert.Equal(seen.Prepend(start).Distinct().Count() - 1, log.All.Count(l => l == "WARN AllocateMore"));
    }

    [Fact]
    public void OutOfRangeIsNeutral()
    {
        var list = new TBetterList<int>(4) { 10, 20, 30 };
        Assert.Equal((0, 0), (list[3], list[-1]));
        list.RemoveAt(3);
        list.RemoveAt(-1);
        list.RemoveRange(1, 0);
        list.RemoveRange(2, 2);
        list.InsertRange(4, [1]);
        list.Insert(9, 1);
        list.Sort(1, 5, null);
        list.Reverse(-1, 2);
        Assert.Equal([10, 20, 30], list);
        Assert.Null(list.GetRange(2, 2));
        Assert.Equal(-1, list.RemoveAll(null));
        Assert.Null(list.FindAll(null));
        Assert.Throws<IndexOutOfRangeException>(() => list[4] = 1);
        list.Insert(3, 40);
        Assert.Equal([10, 20, 30, 40], list);
    }

    [Fact]
    public void WithoutAnArrayEverythingStillAnswers()
    {
        var list = new TBetterList<string>(-1);
        Assert.Null(list.Buffer);
        Assert.Equal(-1, list.IndexOf("a"));
        Assert.False(list.Remove("a") || list.Contains("a"));
        Assert.Null(list.Pop());
        Assert.Null(list.Peek());
        list.RemoveAt(0);
        list.Sort();
        list.Reverse();
        list.CopyTo(new string[1]);
        Assert.Empty(list);
        list.AddRange(["a"]);
        Assert.Equal(["a"], list);
    }

    [Fact]
    public void RemovingLetsReferencesGoClearDoesNot()
    {
        var list = Letters("abcdef");
        var slots = list.Buffer!;
        Assert.Equal("f", list.Pop());
        list.RemoveAt(0);
        Assert.True(list.Remove("c"));
        Assert.Equal(["b", "d", "e", null, null, null], slots);
        list.RemoveRange(0, 2);
        Assert.Equal(["e", null, null, null, null, null], slots);

        list.Clear();
        Assert.Equal((0, "e"), (list.Count, slots[0]));
        list.Dispose(); // empty: nothing happens
        Assert.Same(slots, list.Buffer);
        list.Add("x");
        list.Dispose();
        Assert.Null(slots[0]);
        Assert.Null(list.Buffer);
        list.Add("y");
        Assert.Equal("y", list.Peek());
    }

    [Theory]
    [InlineData("abc", 1, "aabcbc")]
    [InlineData("abc", 3, "abcabc")]
    [InlineData("abc", 0, "abcabc")]
    public void InsertingAListIntoItselfCopiesItOnce(string letters, int index, string expected)
    {
        var list = Letters(letters);
        list.InsertRange(index, list);
        Assert.Equal(expected, Text(list));
    }

    [Fact]
    public void AFailingSequenceKeepsWhatCameBefore()
    {
        static IEnumerable<string> Two()
        {
            yield return "x";
            yield return "y";
            throw new InvalidOperationException("torn");
        }
        var list = Letters("ab");
        Assert.Throws<InvalidOperationException>(() => list.InsertRange(1, Two()));
        Assert.Equal("axyb", Text(list));
    }

    [Fact]
    public void SearchesKeepToTheirRangeAndDirection()
    {
        var list = new TBetterList<int>([1, 2, 3, 4, 5]);
        var visited = new List<int>();
        Predicate<int> never = n =>
        {
            visited.Add(n);
            return false;
        };
        Assert.Equal(-1, list.FindIndex(1, 2, never));
        Assert.Equal(-1, list.FindLastIndex(3, 2, never));
        Assert.Equal(-1, list.FindIndex(5, 0, never));
        Assert.Equal(-1, list.FindIndex(4, 2, never));
        Assert.Equal(-1, list.FindLastIndex(1, 3, never));
        Assert.Equal(-1, new TBetterList<int>().FindLastIndex(never));
        Assert.Equal([2, 3, 4, 3], visited);

        Predicate<int> even = n => n % 2 == 0;
        Assert.Equal((2, 4, 1, 3), (list.Find(even), list.FindLast(even), list.FindIndex(even), list.FindLastIndex(even)));
        Assert.Equal([2, 4], list.FindAll(even)!);
        Assert.Equal(2, list.RemoveAll(even));
        Assert.Equal([1, 3, 5, 0, 0], list.Buffer!);
        Assert.Equal(3, list.Count);
    }

    [Fact]
    public void RangesAndSortingWorkOnTheElementsOnly()
    {
        var list = Letters("cab", 8);
        list.Sort((a, b) => string.CompareOrdinal(b, a));
        Assert.Equal("cba", Text(list));
        list.Sort();
        Assert.Equal("abc", Text(list));
        var range = list.GetRange(1, 2)!;
        Assert.Equal(("bc", 2), (Text(range), range.Buffer!.Length));
        list.Reverse();
        Assert.Equal("cba", Text(list));
        Assert.Equal(["c", "b", "a"], list.ToArray()!);
        list.Trim();
        Assert.Equal(3, list.Buffer!.Length);
        Assert.Equal(["c", "b", "a"], list.ToArray()!);
    }

    [Fact]
    public void AWalkFollowsChanges()
    {
        var list = Letters("abc");
        var seen = "";
        foreach (var item in list)
        {
            seen += item;
            if (item == "a")
                list.Remove("a"); // skips b
            if (item == "c")
                list.Add("d");
        }
        Assert.Equal("acd", seen);
    }
}
