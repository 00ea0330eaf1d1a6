/*
 * Searches, filters and sorts the first size slots of the list's array. Find, FindLast and Exists
 * end in the full forms of FindIndex and FindLastIndex, which check the range and answer -1
 * instead of throwing; RemoveAll uses the former to find where its compaction starts. The Sort
 * forms end in the one that takes a range and a comparer, and a comparison function gets there
 * through the shared FunctorComparer. IMatch and ISortable declare these operations for callers.
 */
using System;
using System.Collections.Generic;

namespace Quarn.Runtime.Collections;

public partial class TBetterList<T>
{
    /// <returns>The default value when nothing matches.</returns>
    public T? Find(Predicate<T>? match)
    {
        var index = FindIndex(0, size, match);
        return index < 0 ? default : buffer![index];
    }

    public T? FindLast(Predicate<T>? match)
    {
        var index = FindLastIndex(match);
        return index < 0 ? default : buffer![index];
    }

    public int FindIndex(int startIndex, int count, Predicate<T>? match)
    {
        // Subtracting keeps a huge count from overflowing, as startIndex + count could. With size
        // 5 and startIndex 3, count 2 passes and count 3 is refused, since 3 > 2.
        if (match == null || startIndex < 0 || count < 0 || startIndex > size - count)
            return -1;
        var end = startIndex + count;
        for (var i = startIndex; i < end; i++)
        {
            if (match(buffer![i]))
                return i;
        }
        return -1;
    }

    public int FindIndex(int startIndex, Predicate<T>? match) => FindIndex(startIndex, size - startIndex, match);

    public int FindIndex(Predicate<T>? match) => FindIndex(0, size, match);

    /// <summary>Searches downwards from <paramref name="startIndex"/>, over at most <paramref name="count"/> elements.</summary>
    public int FindLastIndex(int startIndex, int count, Predicate<T>? match)
    {
        if (match == null || count < 0 || startIndex >= size || startIndex - count + 1 < 0)
            return -1;
        // One below the last slot visited: from 4 over 3 elements it is 1, so slots 4, 3 and 2 are
        // tested.
        var end = startIndex - count;
        for (var i = startIndex; i > end; i--)
        {
            if (match(buffer![i]))
                return i;
        }
        return -1;
    }

    public int FindLastIndex(int startIndex, Predicate<T>? match) => FindLastIndex(startIndex, startIndex + 1, match);

    /// <summary>
    /// On an empty list this passes -1 and 0; the range check lets them through and the loop ends
    /// at once, so the array is not touched.
    /// </summary>
    public int FindLastIndex(Predicate<T>? match) => FindLastIndex(size - 1, size, match);

    public bool Exists(Predicate<T>? match) => FindIndex(0, size, match) != -1;

    /// <returns>null without a predicate.</returns>
    public TBetterList<T>? FindAll(Predicate<T>? match)
    {
        if (match == null)
            return null;
        var found = new TBetterList<T>();
        for (var i = 0; i < size; i++)
        {
            if (match(buffer![i]))
                found.Add(buffer[i]);
        }
        return found;
    }

    /// <returns>How many were removed; -1 without a predicate.</returns>
    public int RemoveAll(Predicate<T>? match)
    {
        if (match == null)
            return -1;
        var free = FindIndex(0, size, match);
        if (free < 0)
            return 0;
        var items = buffer!;
        // Moves the kept elements down in one pass, their order unchanged. Removing the even
        // numbers from 1, 2, 3, 4 starts with free at 1; the 3 goes to slot 1 and free becomes 2,
        // the 4 is passed over, and size - free gives 2 removed.
        for (var i = free + 1; i < size; i++)
        {
            if (!match(items[i]))
                items[free++] = items[i];
        }
        var removed = size - free;
        Array.Clear(items, free, removed);
        size = free;
        return removed;
    }

    /// <summary>Sorts a range in place; equal elements may change places.</summary>
    public void Sort(int index, int count, IComparer<T>? comparer)
    {
        if (index >= 0 && count >= 0 && size - index >= count && buffer != null)
            Array.Sort(buffer, index, count, comparer);
    }

    public void Sort(IComparer<T>? comparer) => Sort(0, size, comparer);

    /// <summary>For the main thread: all lists of one element type share the comparer that holds the function.</summary>
    public void Sort(Comparison<T> comparison)
    {
        if (size < 1)
            return;
        // The function must not itself sort a list of this element type by a function, since that
        // would replace the one in use here.
        comparer.SetComparison(comparison);
        Sort(0, size, comparer);
    }

    public void Sort() => Sort(0, size, null);
}

public interface IMatch<T>
{
    T? Find(Predicate<T>? match);
    T? FindLast(Predicate<T>? match);
    int FindIndex(int startIndex, int count, Predicate<T>? match);
    int FindIndex(int startIndex, Predicate<T>? match);
    int FindIndex(Predicate<T>? match);
    int FindLastIndex(int startIndex, int count, Predicate<T>? match);
    int FindLastIndex(int startIndex, Predicate<T>? match);
    int FindLastIndex(Predicate<T>? match);
    bool Exists(Predicate<T>? match);
    int RemoveAll(Predicate<T>? match);
}

public interface ISortable<T>
{
    void Sort(int index, int count, IComparer<T>? comparer);
    void Sort(IComparer<T>? comparer);
    void Sort(Comparison<T> comparison);
    void Sort();
}

/// <summary>Lets a comparison function serve where a comparer is wanted.</summary>
public class FunctorComparer<T> : IComparer<T>
{
    /// <summary>
    /// Must be set before the first Compare, which does not check it.
    /// </summary>
    private Comparison<T>? comparison;

    public void SetComparison(Comparison<T> comparison) => this.comparison = comparison;

    public int Compare(T? x, T? y) => comparison!(x!, y!);
}

/// <summary>Named capacities for new lists.</summary>
public class TBetterListDefine
{
    /// <summary>
    /// As a capacity, 0 takes the shared empty array; the first Add then makes at least 4 slots.
    /// </summary>
    public const int Size0 = 0;
    public const int Size1 = 1;
    public const int Size2 = 2;
    public const int Size4 = 4;
    public const int Size8 = 8;
    public const int Size16 = 16;
    public const int Size32 = 32;
    public const int Size48 = 48;
    public const int Size64 = 64;
    public const int Size80 = 80;
    public const int Size96 = 96;
    public const int Size128 = 128;
    public const int Size144 = 144;
    public const int Size256 = 256;
}
