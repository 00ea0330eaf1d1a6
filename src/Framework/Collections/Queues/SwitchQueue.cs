using System.Collections.Generic;
using System.Threading;

namespace Quarn.Runtime.Collections;

/// <summary>
/// Hands items from any number of threads to one. The consumer takes a whole batch with <see cref="Switch"/> and then
/// drains it with <see cref="Empty"/> and <see cref="Pop"/>, which take no lock.
/// </summary>
public class SwitchQueue<T>
    where T : class
{
    private readonly Lock producers = new();
    private Queue<T> _consumeQueue;
    private Queue<T> _produceQueue;

    public SwitchQueue()
        : this(16)
    {
    }

    public SwitchQueue(int capacity)
    {
        _consumeQueue = new Queue<T>(capacity);
        _produceQueue = new Queue<T>(capacity);
    }

    /// <summary>From any thread; null is ignored.</summary>
    public void Push(T? obj)
    {
        if (obj == null) return;
        lock (producers) _produceQueue.Enqueue(obj);
    }

    /// <summary>Fails when the current batch is used up, whatever has been pushed since.</summary>
    public T Pop() => _consumeQueue.Dequeue();

    /// <summary>Whether the current batch is used up.</summary>
    public bool Empty() => _consumeQueue.Count == 0;

    /// <summary>Takes over everything pushed so far. What is left of the old batch comes out after the next switch.</summary>
    public void Switch()
    {
        lock (producers) Swap(ref _consumeQueue, ref _produceQueue);
    }

    public void Clear()
    {
        lock (producers)
        {
            _consumeQueue.Clear();
            _produceQueue.Clear();
        }
    }

    public static void Swap<QT>(ref QT t1, ref QT t2) => (t1, t2) = (t2, t1);
}
