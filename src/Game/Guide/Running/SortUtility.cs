using System.Collections.Generic;

namespace Framework.Guide;

/// <summary>Can be brought in order by <see cref="SortUtility"/>.</summary>
public interface IQuickSort<T>
{
    int CompareTo(int type, T other);
}

/// <summary>Sorts ascending. Equal ones end in an order of their own, by which guides with the same priority take turns: it must stay.</summary>
public static class SortUtility
{
    private const int MostRestarts = 2;

    public static void Swap<T>(ref List<T> list, int left, int right)
    {
        if (left != right)
            (list[left], list[right]) = (list[right], list[left]);
    }

    /// <param name="useType">Handed on to the entries.</param>
    /// <param name="start">-1 for the first.</param>
    /// <param name="end">-1 for the last.</param>
    public static void QuickSortUp<T>(ref List<T> list, int useType, int start, int end) where T : IQuickSort<T> =>
        Sort(ref list, useType, start, end, 0);

    private static void Sort<T>(ref List<T> list, int useType, int start, int end, int restarts) where T : IQuickSort<T>
    {
        if (list is not { Count: > 1 })
            return;
        start = start == -1 ? 0 : start;
        end = end == -1 ? list.Count - 1 : end;
        if (start < 0 || end < 0 || start >= end)
            return;
        if (end - start == 1)
        {
            if (list[start].CompareTo(useType, list[end]) > 0)
                Swap(ref list, start, end);
            return;
        }
        var pivot = list[end];
        var (i, j) = (start - 1, end);
        while (true)
        {
            while (++i < end && list[i].CompareTo(useType, pivot) < 0)
            {
            }
            while (j > start && list[--j].CompareTo(useType, pivot) > 0)
            {
            }
            if (i >= j)
                break;
            Swap(ref list, i, j);
        }
        Swap(ref list, i, end);
        // What lies before a pivot at the first place ends at -1, and so is the whole list once more. Equal ones would do so for ever.
        if (i > 0)
            Sort(ref list, useType, start, i - 1, restarts);
        else if (restarts < MostRestarts)
            Sort(ref list, useType, start, -1, restarts + 1);
        Sort(ref list, useType, i + 1, end, restarts);
    }
}
