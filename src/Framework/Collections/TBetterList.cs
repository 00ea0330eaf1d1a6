using System;
using System.Collections;
using System.Collections.Generic;
using System.Linq;
using Quarn.Base;

namespace Quarn.Runtime.Collections;

/// <summary>
/// The framework's growable list, which is also a stack. It answers bad indexes, ranges and missing arguments with
/// neutral results instead of exceptions, and exposes its backing array for tight loops over the first <see cref="Count"/> slots.
/// <see cref="Clear"/> keeps the references in the array; removing and disposing let them go.
/// </summary>
public partial class TBetterList<T> : IList<T>, IPool<T>, IMatch<T>, ISortable<T>, IDisposable
{
    private const int defaultCapacity = 4;
    private static readonly T[] emptyArray = [];
    private static readonly FunctorComparer<T> comparer = new();

    private T[]? buffer;
    private int size;

    /// <summary>Slots added by each growth; 0 doubles the capacity.</summary>
    public int addPlace;

    public TBetterList() => buffer = emptyArray;

    /// <param name="capacity">A negative one leaves the list without an array until something is added.</param>
    public TBetterList(int capacity) => buffer = capacity > 0 ? new T[capacity] : capacity == 0 ? emptyArray : null;

    public TBetterList(IEnumerable<T> collection) : this(collection.Count()) => AddRange(collection);

    /// <summary>The backing array itself; null after <see cref="Dispose"/> of a list that held something.</summary>
    public T[]? Buffer => buffer;

    public int Count => size;

    public bool IsReadOnly => false;

    /// <summary>Reading outside the elements gives the default value; writing reaches every slot of the array.</summary>
    public T this[int index]
    {
        get => (uint)index < (uint)size ? buffer![index] : default!;
        set
        {
            if (buffer == null)
                throw new IndexOutOfRangeException();
            buffer[index] = value;
        }
    }

    public void Add(T item)
    {
        var items = buffer;
        var count = size;
        if (items != null && (uint)count < (uint)items.Length)
        {
            items[count] = item;
            size = count + 1;
        }
        else
        {
            AddToNewArray(item);
        }
    }

    private void AddToNewArray(T item)
    {
        AllocateMore();
        buffer![size++] = item;
    }

    public void Insert(int index, T item)
    {
        if ((uint)index > (uint)size)
            return;
        if (buffer == null || size == buffer.Length)
            AllocateMore();
        if (index < size)
            Array.Copy(buffer!, index, buffer!, index + 1, size - index);
        buffer![index] = item;
        size++;
    }

    public int IndexOf(T item) => buffer == null ? -1 : Array.IndexOf(buffer, item, 0, size);

    public bool Contains(T item) => IndexOf(item) >= 0;

    public bool Remove(T item)
    {
        var index = IndexOf(item);
        if (index < 0)
            return false;
        RemoveAt(index);
        return true;
    }

    public void RemoveAt(int index)
    {
        if ((uint)index >= (uint)size)
            return;
        var items = buffer!;
        var last = --size;
        if (index < last)
            Array.Copy(items, index + 1, items, index, last - index);
        items[last] = default!;
    }

    /// <summary>Constant time: the slots keep their contents until something overwrites them.</summary>
    public void Clear() => size = 0;

    public void CopyTo(T[] array, int arrayIndex)
    {
        if (size > 0)
            Array.Copy(buffer!, 0, array, arrayIndex, size);
    }

    public void CopyTo(T[] array) => CopyTo(array, 0);

    /// <returns>null for an empty list.</returns>
    public T[]? ToArray() => size == 0 ? null : buffer.AsSpan(0, size).ToArray();

    /// <summary>Gives up the spare slots.</summary>
    public void Trim()
    {
        if (size == 0)
            buffer = emptyArray;
        else if (size < buffer!.Length)
            buffer = ToArray();
    }

    /// <summary>Lets go of the elements and the array. The list can be used again afterwards.</summary>
    public void Dispose()
    {
        if (size == 0)
            return;
        Array.Clear(buffer!, 0, size);
        size = 0;
        buffer = null;
    }

    public void Push(T t) => Add(t);

    public T? Pop()
    {
        if (size == 0)
            return default;
        var item = buffer![--size];
        buffer[size] = default!;
        return item;
    }

    public T? Peek() => size == 0 ? default : buffer![size - 1];

    public void AddRange(IEnumerable<T>? collection) => InsertRange(size, collection);

    public void InsertRange(int index, IEnumerable<T>? collection)
    {
        if (collection == null || (uint)index > (uint)size)
            return;
        if (collection is not ICollection<T> sized)
        {
            foreach (var item in collection)
                Insert(index++, item);
            return;
        }
        var added = sized.Count;
        if (added < 1)
            return;
        if (index == size && !ReferenceEquals(sized, this))
        {
            EnsureCapacity(size + added);
            sized.CopyTo(buffer!, size);
        }
        else
        {
            // Copied before anything moves, so that the list itself can be inserted and a failing collection changes nothing.
            var copy = new T[added];
            sized.CopyTo(copy, 0);
            EnsureCapacity(size + added);
            Array.Copy(buffer!, index, buffer!, index + added, size - index);
            copy.CopyTo(buffer!, index);
        }
        size += added;
    }

    public void RemoveRange(int index, int count)
    {
        if (index < 0 || count < 1 || size - index < count)
            return;
        size -= count;
        if (index < size)
            Array.Copy(buffer!, index + count, buffer!, index, size - index);
        Array.Clear(buffer!, size, count);
    }

    /// <returns>null when the range does not lie within the list.</returns>
    public TBetterList<T>? GetRange(int index, int count)
    {
        if (index < 0 || count < 0 || size - index < count)
            return null;
        var range = new TBetterList<T>(count) { size = count };
        if (count > 0)
            Array.Copy(buffer!, index, range.buffer!, 0, count);
        return range;
    }

    public void Reverse(int index, int count)
    {
        if (index >= 0 && count >= 0 && size - index >= count && buffer != null)
            Array.Reverse(buffer, index, count);
    }

    public void Reverse() => Reverse(0, size);

    /// <summary>Makes room for at least <paramref name="min"/> elements.</summary>
    public void EnsureCapacity(int min)
    {
        var capacity = buffer?.Length ?? 0;
        if (capacity < min)
            Grow(Math.Max(NextCapacity(capacity), min));
    }

    private void AllocateMore()
    {
        Log.Warn("AllocateMore"); // tells which lists deserve a starting capacity
        Grow(Math.Max(NextCapacity(buffer?.Length ?? 0), defaultCapacity));
    }

    private int NextCapacity(int capacity) =>
        (int)Math.Min(addPlace != 0 ? (long)capacity + addPlace : 2L * capacity, Array.MaxLength);

    private void Grow(int capacity)
    {
        var grown = new T[capacity];
        if (size > 0)
            buffer!.CopyTo(grown, 0);
        buffer = grown;
    }

    /// <summary>Follows changes made during the walk: elements added at the end are visited, and a removal before the position skips one.</summary>
    public IEnumerator<T> GetEnumerator()
    {
        for (var i = 0; i < size; i++)
            yield return buffer![i];
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    /// <summary>Walks the list without an allocation.</summary>
    public struct Enumerator(TBetterList<T> list) : IEnumerator<T>
    {
        private readonly TBetterList<T> list = list;
        private int index;
        private T? current;

        public readonly T Current => current!;

        readonly object? IEnumerator.Current => current;

        public bool MoveNext()
        {
            if (index < list.size)
            {
                current = list.buffer![index++];
                return true;
            }
            index = list.size + 1;
            current = default;
            return false;
        }

        public void Reset()
        {
            index = 0;
            current = default;
        }

        public readonly void Dispose()
        {
        }
    }
}
