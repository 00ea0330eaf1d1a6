using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>Things that wait for their turn. What is added while they have it waits for the next one.</summary>
internal sealed class ChangeList<T> where T : class
{
    private List<T> items = [];
    private List<T>? spare;

    public void Add(T item) => items.Add(item);

    /// <summary>Handles each item that still counts; a failing one doesn't keep the others from their turn.</summary>
    /// <returns>false when there was none.</returns>
    public bool Drain(Action<T> handle, Predicate<T> counts)
    {
        if (items.Count == 0)
            return false;
        // A handler may come here again, so the list is taken out first.
        var taken = items;
        items = spare ?? [];
        spare = null;
        foreach (var item in taken)
        {
            if (!counts(item))
                continue;
            try
            {
                handle(item);
            }
            catch (Exception e)
            {
                EngineLog.Exception(e, $"updating {item}");
            }
        }
        taken.Clear();
        spare = taken;
        return true;
    }

    public void Clear() => items.Clear();
}
