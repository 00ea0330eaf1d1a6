using System;
using System.Linq;
using System.Threading;
using Quarn.Runtime.Collections;
using Xunit;

namespace Brimhold.Framework.Tests.Collections;

public sealed class LinkedListTests : IDisposable
{
    private readonly LogLines log = new();

    public void Dispose() => log.Dispose();

    private static string Text(CFastList<string?> list)
    {
        var text = "";
        for (var it = list.begin(); it != list.end(); ++it)
            text += it.value;
        return text;
    }

    private static CFastList<string?> Fast(string letters)
    {
        var list = new CFastList<string?>();
        foreach (var c in letters)
            list.push_back(c.ToString());
        return list;
    }

    [Fact]
    public void TBetterLinkedListLinksBothWays()
    {
        var list = new TBetterLinkedList<string?>(["a", null, "c"]);
        var middle = list.Find(null)!;
        Assert.True(list.Remove(middle));
        Assert.Equal((null, null, null), (middle.Next, middle.Previous, middle.Value));
        Assert.Same(list.Last, list.First!.Next);
        Assert.Same(list.First, list.Last!.Previous);
        var kept = list.AddNode("d");
        Assert.Equal(["a", "c", "d"], list);
        Assert.True(list.Remove("a") && list.Remove(kept) && !list.Remove("x") && !list.Contains(null));
        list.Push("e");
        Assert.Equal("eec", list.Peek() + list.Pop() + list.Pop() + list.Pop());
        Assert.Equal((0, null, null), (list.Count, list.First, list.Last));
    }

    [Fact]
    public void TBetterLinkedListReportsMisuse()
    {
        var list = new TBetterLinkedList<int>([1, 2, 3]);
        var array = new int[3];
        list.CopyTo(array, 0);
        list.CopyTo(array, 1);
        Assert.Equal([1, 2, 3], array);
        using (var walk = list.GetEnumerator())
        {
            walk.MoveNext();
            list.Remove(1);
            walk.MoveNext();
            _ = walk.Current;
        }
        Assert.Throws<NullReferenceException>(() => new TBetterLinkedList<int>(null!));
        Assert.Equal(
            [
                "~~~~ThrowArgumentOutOfRangeException:startIndex,Argument_InvalidOffLen",
                "~~~~ThrowInvalidOperationException:InvalidOperation_EnumOpCantHappen",
                "~~~~ThrowArgumentNullException:collection",
            ],
            log.Lines);
        var first = list.First!;
        list.Dispose();
        Assert.Equal((0, 3), (list.Count, first.Next!.Value));
    }

    [Fact]
    public void CFastListTakesFromBothEndsAndTheMiddle()
    {
        var list = Fast("abcde");
        list.erase(new CFastList<string?>.iterator(list.front_ptr().m_pNext));
        list.erase(list.end());
        Assert.Equal(("acde", "a", "e"), (Text(list), list.front(), list.back()));
        list.pop_front();
        list.pop_back();
        Assert.Equal(("cd", 2), (Text(list), list.size()));
        Assert.Null(list.front_ptr().m_pLast); // nothing that has left is held
        list.pop_back();
        list.pop_front();
        list.pop_front();
        list.pop_back();
        Assert.True(list.begin() == list.end() && list.front() == null);
        list.push_back("x");
        Assert.Equal("x", Text(list));

        var other = Fast("ab");
        list.swap(other);
        Assert.Equal(("ab", "x"), (Text(list), Text(other)));
        list.clear();
        list.push_back("y");
        Assert.Equal(("y", 1), (Text(list), list.size()));
    }

    [Fact]
    public void CThreadFastListHandsOverBatches()
    {
        var shared = new CThreadFastList<string?>();
        foreach (var text in new[] { "a", "b", "c" })
            shared.push_back(text, 2);
        shared.push_back("d", 0);
        var own = Fast("stale");
        shared.pop_list(own);
        Assert.Equal("abd", Text(own));
        shared.pop_list(own);
        Assert.Equal("", Text(own));

        Thread[] threads = [.. Enumerable.Range(0, 4).Select(_ => new Thread(() =>
        {
            for (var i = 0; i < 20_000; i++)
                shared.push_back("", 0);
        }))];
        foreach (var thread in threads)
            thread.Start();
        var taken = 0;
        while (taken < 80_000)
        {
            shared.pop_list(own);
            taken += own.size();
        }
        foreach (var thread in threads)
            thread.Join();
        Assert.Equal(80_000, taken);
    }
}
