/*
 * Keeps up to 32 released lists for each element type. Release empties a list before storing it,
 * so Get hands out only empty ones.
 */
using System.Collections.Generic;

namespace Brimhold.Game.Cutscene;

/// <summary>Lends empty lists. Main thread only.</summary>
public static class ListPool<T>
{
    private const int Most = 32;

    private static readonly Stack<List<T>> free = [];

    public static List<T> Get() => free.TryPop(out var list) ? list : [];

    public static void Release(List<T>? list)
    {
        if (list is null)
            return;
        list.Clear();
        if (free.Count < Most)
            free.Push(list);
    }
}
