using System.Collections.Generic;

namespace Brimhold.Game.Cutscene;

/// <summary>Lends empty lists. Main thread only.</summary>
public static class ListPool<T>
{
    private const int Most = 32;

    private static readonly Stack<List<T>> Free = [];

    public static List<T> Get() => Free.TryPop(out var list) ? list : [];

    public static void Release(List<T>? list)
    {
        if (list is null)
            return;
        list.Clear();
        if (Free.Count < Most)
            Free.Push(list);
    }
}
