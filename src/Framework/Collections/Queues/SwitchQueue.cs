using System;
using System.Threading;

namespace Quarn.Runtime.Collections;

/// <summary>
/// Hands items from any number of threads to one. The consumer takes a whole batch with <see cref="Switch"/> and then
/// drains it with <see cref="Empty"/> and <see cref="Pop"/>, which take no lock.
/// </summary>
public class SwitchQueue<T>
    where T : class
{
    private Batch _consumeQueue;
    private readonly Producers _produceQueue;

    public SwitchQueue()
        : this(16)
    {
    }

    public SwitchQueue(int capacity)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(capacity);
        _consumeQueue = new Batch(capacity);
        _produceQueue = new Producers(capacity);
    }

    /// <summary>From any thread; null is ignored.</summary>
    public void Push(T? obj)
    {
        if (obj == null)
            return;
        var producers = _produceQueue;
        producers.Lock();
        if (producers.Queue.IsFull)
            producers.Grow();
        producers.Queue.Add(obj);
        producers.Unlock();
    }

    /// <summary>Fails when the current batch is used up, whatever has been pushed since.</summary>
    public T Pop() => _consumeQueue.Count > 0 ? _consumeQueue.Take() : throw new InvalidOperationException("Queue empty.");

    /// <summary>Whether the current batch is used up.</summary>
    public bool Empty() => _consumeQueue.Count == 0;

    /// <summary>Takes over everything pushed so far. What is left of the old batch comes out after the next switch.</summary>
    public void Switch()
    {
        var producers = _produceQueue;
        if (_consumeQueue.Count == 0)
        {
            if (producers.Queue.Count == 0)
            {
                // About three microseconds. A consumer that asks in a loop would otherwise slow its producers down to a crawl.
                Thread.SpinWait(60);
                return;
            }
            _consumeQueue.Rewind();
        }
        producers.Lock();
        Swap(ref _consumeQueue, ref producers.Queue);
        producers.Unlock();
    }

    public void Clear()
    {
        _produceQueue.Lock();
        _consumeQueue.Clear();
        _produceQueue.Queue.Clear();
        _produceQueue.Unlock();
    }

    public static void Swap<QT>(ref QT t1, ref QT t2) => (t1, t2) = (t2, t1);

    /// <summary>A queue that is either filled or emptied, so that its items never wrap around.</summary>
    private struct Batch(int capacity)
    {
        private T?[] items = new T?[capacity];
        private int first;
        private int end;

        public readonly int Count => Volatile.Read(in end) - first;

        public readonly bool IsFull => end == items.Length;

        public void Add(T item) => items[end++] = item;

        public T Take()
        {
            var item = items[first]!;
            items[first++] = null;
            return item;
        }

        public void Rewind() => first = end = 0;

        public void MakeRoom()
        {
            var count = end - first;
            var roomy = new T?[Math.Max(2 * count, 16)];
            Array.Copy(items, first, roomy, 0, count);
            items = roomy;
            first = 0; // in this order, so that the consumer never sees an empty queue meanwhile
            Volatile.Write(ref end, count);
        }

        public void Clear()
        {
            Array.Clear(items, first, end - first);
            Rewind();
        }
    }

    /// <summary>The producers' side and its lock, which is held for a few instructions only.</summary>
    private sealed class Producers(int capacity)
    {
        public Batch Queue = new(capacity);
        private int taken;

        public void Lock()
        {
            if (Interlocked.Exchange(ref taken, 1) != 0)
                Wait();
        }

        private void Wait()
        {
            var wait = new SpinWait();
            do
                wait.SpinOnce(sleep1Threshold: -1);
            while (Volatile.Read(ref taken) != 0 || Interlocked.Exchange(ref taken, 1) != 0);
        }

        public void Unlock() => Volatile.Write(ref taken, 0);

        public void Grow()
        {
            try
            {
                Queue.MakeRoom();
            }
            catch (OutOfMemoryException)
            {
                Unlock();
                throw;
            }
        }
    }
}
