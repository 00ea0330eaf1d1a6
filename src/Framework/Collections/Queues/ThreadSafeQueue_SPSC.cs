using System;
using System.Diagnostics.CodeAnalysis;
using System.Threading;

namespace Quarn.Runtime.Collections;

/// <summary>
/// A ring of fixed size for exactly one producer thread (<see cref="TryEnqueue"/>) and one consumer thread
/// (<see cref="TryDequeue"/>, <see cref="Clear"/>). The two meet only in the item count and the clear flag.
/// </summary>
public class ThreadSafeQueue_SPSC<T>(int capacity)
{
    private readonly T[] _array = new T[capacity];
    private int _head;
    private int _tail;
    private int _size;

    /// <summary>1 while an enqueue or a clear is in progress.</summary>
    private int ClearFlag;

    /// <summary>For the producer it may lag behind what has just been taken.</summary>
    public int Count => Volatile.Read(ref _size);

    /// <returns>false when the ring is full. An item that is offered during a clear counts as accepted and cleared.</returns>
    public bool TryEnqueue(T item)
    {
        if (Volatile.Read(ref _size) >= _array.Length)
            return false;
        if (Interlocked.CompareExchange(ref ClearFlag, 1, 0) != 0)
            return true;
        _array[_tail] = item;
        _tail = Next(_tail);
        Interlocked.Increment(ref _size); // publishes the item
        Interlocked.Exchange(ref ClearFlag, 0);
        return true;
    }

    public bool TryDequeue([MaybeNullWhen(false)] out T item)
    {
        if (Volatile.Read(ref _size) == 0)
        {
            item = default;
            return false;
        }
        item = _array[_head];
        _array[_head] = default!;
        _head = Next(_head);
        Interlocked.Decrement(ref _size); // gives the slot back
        return true;
    }

    public void Clear()
    {
        while (Interlocked.CompareExchange(ref ClearFlag, 1, 0) != 0)
        {
            // At most one enqueue is in progress.
        }
        if (_head < _tail)
        {
            Array.Clear(_array, _head, _size);
        }
        else
        {
            Array.Clear(_array, _head, _array.Length - _head);
            Array.Clear(_array, 0, _tail);
        }
        _head = 0;
        _tail = 0;
        Volatile.Write(ref _size, 0);
        Interlocked.Exchange(ref ClearFlag, 0);
    }

    private int Next(int slot) => slot + 1 == _array.Length ? 0 : slot + 1;
}
