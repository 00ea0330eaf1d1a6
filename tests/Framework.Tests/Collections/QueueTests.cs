using System;
using System.Linq;
using System.Threading;
using Quarn.Runtime.Collections;
using Xunit;

namespace Brimhold.Framework.Tests.Collections;

public class QueueTests
{
    private static string Drain(SwitchQueue<string> queue)
    {
        var text = "";
        while (!queue.Empty())
            text += queue.Pop();
        return text;
    }

    [Fact]
    public void SwitchQueueGivesOneBatchAtATime()
    {
        var queue = new SwitchQueue<string>();
        queue.Push("a");
        queue.Push(null);
        Assert.True(queue.Empty());
        Assert.Throws<InvalidOperationException>(queue.Pop);
        queue.Switch();
        queue.Push("b");
        Assert.Equal("a", Drain(queue));

        queue.Push("c");
        queue.Switch();
        Assert.Equal("b", queue.Pop());
        queue.Push("d");
        queue.Switch(); // c was left: it goes behind d's batch
        Assert.Equal("d", Drain(queue));
        queue.Push("e");
        queue.Switch();
        Assert.Equal("ce", Drain(queue));

        queue.Push("f");
        queue.Clear();
        queue.Push("g");
        queue.Switch();
        Assert.Equal("g", Drain(queue));
    }

    [Fact]
    public void SwitchQueueKeepsEachProducersOrder()
    {
        const int producers = 4, items = 50_000;
        var queue = new SwitchQueue<Tuple<int, int>>();
        Thread[] threads = [.. Enumerable.Range(0, producers).Select(p => new Thread(() =>
        {
            for (var i = 0; i < items; i++)
                queue.Push(Tuple.Create(p, i));
        }))];
        foreach (var thread in threads)
            thread.Start();
        var next = new int[producers];
        for (var taken = 0; taken < producers * items;)
        {
            queue.Switch();
            while (!queue.Empty())
            {
                (var producer, var item) = queue.Pop();
                Assert.Equal(next[producer]++, item);
                taken++;
            }
        }
        foreach (var thread in threads)
            thread.Join();
        Assert.All(next, n => Assert.Equal(items, n));
    }

    [Fact]
    public void SpscRingFillsWrapsAndClears()
    {
        var ring = new ThreadSafeQueue_SPSC<string>(3);
        Assert.True(ring.TryEnqueue("a") && ring.TryEnqueue("b") && ring.TryEnqueue("c"));
        Assert.False(ring.TryEnqueue("d"));
        Assert.True(ring.TryDequeue(out var item) && item == "a");
        Assert.True(ring.TryEnqueue("d"));
        Assert.Equal(3, ring.Count);
        Assert.True(ring.TryDequeue(out item) && item == "b");
        ring.Clear();
        Assert.False(ring.TryDequeue(out item));
        Assert.Null(item);
        Assert.True(ring.TryEnqueue("e") && ring.TryDequeue(out item) && item == "e");

        var none = new ThreadSafeQueue_SPSC<int>(0);
        Assert.False(none.TryEnqueue(1) || none.TryDequeue(out _));
    }

    [Fact]
    public void SpscRingLosesNothingBetweenTwoThreads()
    {
        const int items = 300_000;
        var ring = new ThreadSafeQueue_SPSC<object>(64);
        var producer = new Thread(() =>
        {
            for (var i = 0; i < items; i++)
            {
                object item = i;
                while (!ring.TryEnqueue(item))
                    Thread.Yield();
            }
        });
        producer.Start();
        for (var i = 0; i < items; i++)
        {
            object? item;
            while (!ring.TryDequeue(out item))
                Thread.Yield();
            Assert.Equal(i, (int)item);
        }
        producer.Join();
    }

    private static CircularBuffer<string?> Ring(int capacity, string letters)
    {
        var ring = new CircularBuffer<string?>(capacity);
        foreach (var c in letters)
            ring.Add(c.ToString());
        return ring;
    }

    [Theory]
    [InlineData(3, "abcd", "bcd")]
    [InlineData(3, "ab", "ab")]
    [InlineData(1, "ab", "b")]
    public void CircularBufferKeepsTheLatest(int capacity, string added, string kept) =>
        Assert.Equal(kept, string.Concat(Ring(capacity, added)));

    [Fact]
    public void CircularBufferInsertsAndRemovesAroundTheWrap()
    {
        var ring = Ring(3, "ab");
        ring[0] = "x";
        Assert.Equal("xab", string.Concat(ring));
        ring[1] = "y"; // full: the newest drops out
        Assert.Equal("xya", string.Concat(ring));
        ring.Insert(3, "z"); // at the end: the oldest drops out
        Assert.Equal("yaz", string.Concat(ring));
        ring.RemoveAt(0);
        Assert.Equal("az", string.Concat(ring));
        ring.Add(null);
        Assert.Equal(2, ring.IndexOf(null));
        Assert.True(ring.Remove("a") && !ring.Contains("a"));
        Assert.Throws<IndexOutOfRangeException>(() => ring[2]);
        Assert.Throws<IndexOutOfRangeException>(() => ring.Insert(3, "x"));
        Assert.Throws<IndexOutOfRangeException>(() => ring.RemoveAt(-1));
        Assert.Equal(["z", null], ring);
        ring.Clear();
        Assert.Empty(ring);
        Assert.StartsWith("Must be greater than zero", Assert.Throws<ArgumentException>(() => Ring(0, "")).Message);
    }

    [Fact]
    public void CircularBufferNoticesChangesWhileItemsAreToCome()
    {
        var ring = Ring(5, "abc");
        using (var walk = ring.GetEnumerator())
        {
            walk.MoveNext();
            ring.Add("d");
            Assert.Equal("Collection changed", Assert.Throws<InvalidOperationException>(() => walk.MoveNext()).Message);
        }
        ring = Ring(5, "abc");
        using (var walk = ring.GetEnumerator())
        {
            walk.MoveNext();
            walk.MoveNext();
            ring.RemoveAt(2);
            Assert.False(walk.MoveNext());
        }
    }

    private static SimpleCircularBuffer<string> Simple(int capacity, string letters)
    {
        var ring = new SimpleCircularBuffer<string>(capacity);
        ring.Enqueue("-"); // so that the items wrap around
        ring.Dequeue();
        foreach (var c in letters)
            ring.Enqueue(c.ToString());
        return ring;
    }

    private static string Text(SimpleCircularBuffer<string> ring) => string.Concat(Enumerable.Range(0, ring.Count).Select(i => ring[i]));

    [Theory]
    [InlineData(2, "abc", 4)]
    [InlineData(0, "abcde", 8)]
    [InlineData(3, "abc", 3)]
    public void SimpleCircularBufferDoublesWhenFull(int capacity, string letters, int grown)
    {
        var ring = Simple(capacity, letters);
        Assert.Equal((letters, grown), (Text(ring), ring.Capacity));
        Assert.Null(ring[letters.Length]);
    }

    [Theory]
    [InlineData(2, "abd")]
    [InlineData(0, "bcd")]
    [InlineData(4, "abcd")]
    public void SimpleCircularBufferRemovesInTheMiddle(int index, string left)
    {
        var ring = Simple(4, "abcd");
        ring.RemoveAt(index);
        Assert.Equal(left, Text(ring));
    }

    [Fact]
    public void SimpleCircularBufferShrinksToTheOldestAndEnds()
    {
        var ring = Simple(4, "abcd");
        ring.Capacity = 2;
        ring[1] = "x";
        ring[2] = "y";
        Assert.Equal("ax", Text(ring));
        Assert.True(ring.TryPeek(out var item) && item == "a");
        ring.Enqueue("z");
        Assert.Equal("axz", Text(ring));
        ring.Clear();
        Assert.False(ring.TryDequeue(out item) || ring.TryPeek(out item));
        Assert.Equal("queue exhausted", Assert.Throws<InvalidOperationException>(ring.Dequeue).Message);
        Assert.Throws<ArgumentOutOfRangeException>(() => ring.Capacity = -1);
    }
}
