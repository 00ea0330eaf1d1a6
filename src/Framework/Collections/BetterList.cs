using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Framework.Collections;

/// <summary>
/// The growable list of mesh builders: hot code reads and fills <see cref="buffer"/> and <see cref="size"/> itself and hands both on.
/// Clearing keeps the storage for the next frame.
/// </summary>
public class BetterList<T>
{
    private const int LeastGrowth = 32;

    /// <summary>The storage; null until it is needed. Its first <see cref="size"/> slots are the elements.</summary>
    public T[]? buffer;

    public int size;

    /// <returns>Above 0 when <paramref name="p1"/> belongs after <paramref name="p2"/>.</returns>
    public delegate int custom_compare<_TyParam>(T p1, T p2, _TyParam param);

    /// <summary>A slot of the storage, whether it is an element or not.</summary>
    public T this[int i]
    {
        get
        {
            var slots = buffer;
            return slots != null && (uint)i < (uint)slots.Length ? slots[i] : ReadOutside(i);
        }
        set => (buffer ?? [])[i] = value;
    }

    private T ReadOutside(int i)
    {
        if (i >= 0)
            EngineLog.Write($"[BetterList Get:] out size:{i}     length:{buffer?.Length ?? 0}");
        throw new IndexOutOfRangeException();
    }

    /// <summary>Follows changes made during the walk.</summary>
    public IEnumerator<T> GetEnumerator()
    {
        if (buffer == null)
            yield break;
        for (var i = 0; i < size; i++)
            yield return buffer[i];
    }

    /// <summary>Makes room for this many elements in all, and not for more.</summary>
    public void PreAllocate(int nSize)
    {
        nSize = Math.Max(nSize, 0);
        if (buffer == null || buffer.Length < nSize)
            Resize(nSize);
    }

    /// <summary>Empties the list and makes room for this many elements.</summary>
    public void CleanPreWrite(int nSize)
    {
        size = 0;
        PreAllocate(nSize);
    }

    private void AllocateMore() => Resize(Math.Max(2 * (buffer?.Length ?? 0), LeastGrowth));

    private void Resize(int capacity)
    {
        var grown = new T[capacity];
        if (buffer != null && size > 0)
            buffer.CopyTo(grown, 0);
        buffer = grown;
    }

    private void Trim()
    {
        if (size < 1)
            buffer = null;
        else if (size < buffer!.Length)
            Array.Resize(ref buffer, size);
    }

    public void Reverse()
    {
        if (buffer != null)
            Array.Reverse(buffer, 0, size);
    }

    /// <summary>The slots keep their contents.</summary>
    public void Clear() => size = 0;

    public void ClearAnSetNull()
    {
        if (buffer != null)
            Array.Clear(buffer, 0, size);
        size = 0;
    }

    /// <summary>Removes the elements that are null.</summary>
    public void ClearNullItem()
    {
        if (buffer == null)
            return;
        var kept = 0;
        for (var i = 0; i < size; i++)
        {
            if (buffer[i] != null)
                buffer[kept++] = buffer[i];
        }
        Array.Clear(buffer, kept, size - kept);
        size = kept;
    }

    public void Release()
    {
        size = 0;
        buffer = null;
    }

    public void Add(T item)
    {
        if (buffer == null || size == buffer.Length)
            AllocateMore();
        buffer![size++] = item;
    }

    /// <summary>An index beyond the elements appends.</summary>
    public void Insert(int index, T item)
    {
        if (buffer == null || size == buffer.Length)
            AllocateMore();
        index = Math.Clamp(index, 0, size);
        Array.Copy(buffer!, index, buffer!, index + 1, size - index);
        buffer![index] = item;
        size++;
    }

    private int IndexOf(T item) => buffer == null ? -1 : Array.IndexOf(buffer, item, 0, size);

    public bool Contains(T item) => IndexOf(item) >= 0;

    public bool Remove(T item)
    {
        var index = IndexOf(item);
        if (index < 0)
            return false;
        RemoveAt(index, 1);
        return true;
    }

    public void RemoveAt(int index) => RemoveAt(index, 1);

    /// <summary>Removes as many of these elements as there are.</summary>
    public void RemoveAt(int index, int nCount)
    {
        if (buffer == null || (uint)index >= (uint)size || nCount < 1)
            return;
        nCount = Math.Min(nCount, size - index);
        size -= nCount;
        Array.Copy(buffer, index + nCount, buffer, index, size - index);
        Array.Clear(buffer, size, nCount);
    }

    /// <summary>Empties the slot of the first equal element, which stays in the list.</summary>
    public bool SetItemNull(T item)
    {
        var index = IndexOf(item);
        if (index >= 0)
            buffer![index] = default!;
        return index >= 0;
    }

    public T? Pop()
    {
        if (buffer == null || size == 0)
            return default;
        var item = buffer[--size];
        buffer[size] = default!;
        return item;
    }

    /// <summary>The list's own storage, cut to its elements; null when there are none.</summary>
    public T[]? ToArray()
    {
        Trim();
        return buffer;
    }

    /// <summary>Stable, and quick on lists that are nearly sorted.</summary>
    /// <returns>Whether anything moved.</returns>
    public bool Sort(Comparison<T> comparer) => ExchangeSort.Sort(buffer.AsSpan(0, size), comparer);

    /// <inheritdoc cref="Sort"/>
    public bool Sort<_TyParam>(custom_compare<_TyParam> comparer, _TyParam param) =>
        ExchangeSort.SortInFullPasses(buffer.AsSpan(0, size), (p1, p2) => comparer(p1, p2, param));
}
