/*
 * Items enter at the slot after _head and leave at _tail, and both indexes wrap at the end of the
 * array. Count alone tells a full ring from an empty one, since the indexes stand alike in both.
 * Nothing here locks, so threads that share a queue must lock around it, as ThreadSafePoolMsgClass
 * does.
 */
using System;
using System.Diagnostics.CodeAnalysis;

namespace Quarn.Runtime.Collections;

/// <summary>A first-in-first-out queue on a ring that doubles when it is full. Index 0 is the oldest item.</summary>
public class SimpleCircularBuffer<T>
{
    private T[] _buffer;
    /// <summary>
    /// Slot of the newest item; one before slot 0 at the start, so that the first Enqueue lands
    /// there.
    /// </summary>
    private int _head;
    private int _tail;

    public SimpleCircularBuffer(int capacity)
    {
        if (capacity < 0)
            throw new ArgumentOutOfRangeException(nameof(capacity), "must be positive");
        _buffer = new T[capacity];
        _head = capacity - 1;
    }

    public int Count { get; private set; }

    /// <summary>A smaller capacity keeps the oldest items and drops those that don't fit.</summary>
    public int Capacity
    {
        get => _buffer.Length;
        set
        {
            if (value < 0)
                throw new ArgumentOutOfRangeException(nameof(value), "must be positive");
            if (value == _buffer.Length)
                return;
            var moved = new T[value];
            var count = 0;
            // Dequeuing unrolls the ring, so the oldest item lands in slot 0 and _tail can restart
            // at 0.
            while (count < value && Count > 0)
                moved[count++] = Dequeue();
            _buffer = moved;
            Count = count;
            _head = count - 1;
            _tail = 0;
        }
    }

    /// <summary>Reading outside the items gives the default value; writing there is ignored.</summary>
    public T? this[int index]
    {
        get => (uint)index < (uint)Count ? _buffer[Slot(index)] : default;
        set
        {
            if ((uint)index < (uint)Count)
                _buffer[Slot(index)] = value!;
        }
    }

    /// <summary>
    /// With _tail 3 and 4 slots, index 2 gives 5 % 4 = slot 1. Callers check the index against
    /// Count first, which also rules out a zero length.
    /// </summary>
    private int Slot(int index) => (int)(((uint)index + (uint)_tail) % (uint)_buffer.Length);

    private int Next(int slot) => slot + 1 >= _buffer.Length ? 0 : slot + 1;

    public void Enqueue(T item)
    {
        if (Count == _buffer.Length)
            AllocateMore();
        _head = Next(_head);
        _buffer[_head] = item;
        Count++;
    }

    private void AllocateMore() => Capacity = Capacity == 0 ? 4 : 2 * Capacity;

    public bool TryPeek([MaybeNullWhen(false)] out T item)
    {
        item = Count > 0 ? _buffer[_tail] : default;
        return Count > 0;
    }

    public bool TryDequeue([MaybeNullWhen(false)] out T item)
    {
        if (Count == 0)
        {
            item = default;
            return false;
        }
        item = _buffer[_tail];
        // Keeps the ring from holding on to an object that has left it.
        _buffer[_tail] = default!;
        _tail = Next(_tail);
        Count--;
        return true;
    }

    public T Dequeue() => TryDequeue(out var item) ? item : throw new InvalidOperationException("queue exhausted");

    /// <summary>The slots keep their contents until something overwrites them.</summary>
    public void Clear()
    {
        _head = _buffer.Length - 1;
        _tail = 0;
        Count = 0;
    }

    public void RemoveAt(int index)
    {
        if ((uint)index >= (uint)Count)
            return;
        // Moves the older items up by one, then drops the doubled first: removing index 2 from A B
        // C D gives A A B D, then A B D.
        for (var i = index; i > 0; i--)
            this[i] = this[i - 1];
        Dequeue();
    }
}
