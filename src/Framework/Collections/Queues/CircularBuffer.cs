using System;
using System.Collections;
using System.Collections.Generic;

namespace Quarn.Runtime.Collections;

/// <summary>Keeps the last <see cref="Capacity"/> items: adding to a full buffer overwrites the oldest. Index 0 is the oldest item.</summary>
public class CircularBuffer<T> : IList<T>
{
    private readonly T[] _buffer;

    // The slot of the next item, modulo the capacity, and never less than Count.
    private int _position;
    private long _version;

    public CircularBuffer(int capacity)
    {
        if (capacity < 1)
            throw new ArgumentException("Must be greater than zero", nameof(capacity));
        Capacity = capacity;
        _buffer = new T[capacity];
    }

    public int Capacity { get; }

    public int Count { get; private set; }

    public bool IsReadOnly => false;

    /// <summary>Writing inserts before the index, as <see cref="Insert"/> does; it doesn't replace the item there.</summary>
    public T this[int index]
    {
        get => (uint)index < (uint)Count ? _buffer[Slot(index)] : throw new IndexOutOfRangeException();
        set => Insert(index, value);
    }

    private int Slot(int index) => (int)(((uint)_position - (uint)Count + (uint)index) % (uint)_buffer.Length);

    public void Add(T item)
    {
        _buffer[_position % Capacity] = item;
        Advance();
        if (Count < Capacity)
            Count++;
        _version++;
    }

    private void Advance()
    {
        if (++_position == int.MaxValue)
            _position = _position % Capacity + Capacity; // the same slot, many rounds earlier
    }

    /// <summary>In a full buffer the newest item drops out.</summary>
    public void Insert(int index, T item)
    {
        if ((uint)index > (uint)Count)
            throw new IndexOutOfRangeException();
        if (index == Count)
        {
            Add(item);
            return;
        }
        var slot = Slot(index);
        var moved = Math.Min(Count, Capacity - 1) - index;
        for (var k = slot + moved; k > slot; k--)
            _buffer[k % Capacity] = _buffer[(k - 1) % Capacity];
        _buffer[slot] = item;
        if (Count < Capacity)
        {
            Count++;
            Advance();
        }
        _version++;
    }

    public void RemoveAt(int index)
    {
        if ((uint)index >= (uint)Count)
            throw new IndexOutOfRangeException();
        for (var i = index; i < Count - 1; i++)
            _buffer[Slot(i)] = _buffer[Slot(i + 1)];
        _buffer[Slot(Count - 1)] = default!;
        _position--;
        Count--;
        _version++;
    }

    public bool Remove(T item)
    {
        var index = IndexOf(item);
        if (index < 0)
            return false;
        RemoveAt(index);
        return true;
    }

    public int IndexOf(T item)
    {
        for (var i = 0; i < Count; i++)
        {
            if (EqualityComparer<T>.Default.Equals(item, _buffer[Slot(i)]))
                return i;
        }
        return -1;
    }

    public bool Contains(T item) => IndexOf(item) != -1;

    public void Clear()
    {
        for (var i = 0; i < Count; i++)
            _buffer[Slot(i)] = default!;
        _position = 0;
        Count = 0;
        _version++;
    }

    public void CopyTo(T[] array, int arrayIndex)
    {
        for (var i = 0; i < Count; i++)
            array[arrayIndex + i] = _buffer[Slot(i)];
    }

    /// <summary>Fails when the buffer changes while items are still to come.</summary>
    public IEnumerator<T> GetEnumerator()
    {
        var version = _version;
        for (var i = 0; i < Count; i++)
        {
            if (version != _version)
                throw new InvalidOperationException("Collection changed");
            yield return this[i];
        }
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}
