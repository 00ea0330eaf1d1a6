using System.Collections.Generic;

namespace Framework.AT.Runtime;

/// <summary>
/// Nodes in the order in which they run, some of them twice. A node that runs may change it in any way, so whoever walks it holds on to the
/// numbers of the entries, which are above 0 and never come again.
/// </summary>
internal sealed class NodeQueue
{
    private readonly List<(long Entry, BaseNode Node)> entries = [];
    private long latest;

    public bool IsEmpty => entries.Count == 0;

    /// <summary>0 for an empty queue.</summary>
    public long First => IsEmpty ? 0 : entries[0].Entry;

    public void AddFirst(BaseNode node) => entries.Insert(0, (++latest, node));

    public void AddLast(BaseNode node) => entries.Add((++latest, node));

    public void Clear() => entries.Clear();

    /// <param name="next">The entry behind it; 0 for none.</param>
    /// <returns>null when the entry has gone.</returns>
    public BaseNode? Find(long entry, out long next)
    {
        var at = IndexOf(entry);
        next = at >= 0 && at + 1 < entries.Count ? entries[at + 1].Entry : 0;
        return at >= 0 ? entries[at].Node : null;
    }

    /// <returns>false when the entry had gone already.</returns>
    public bool Remove(long entry)
    {
        var at = IndexOf(entry);
        if (at >= 0)
            entries.RemoveAt(at);
        return at >= 0;
    }

    /// <returns>The first entry of a node; 0 for none.</returns>
    public long EntryOf(BaseNode node)
    {
        foreach (var (entry, queued) in entries)
        {
            if (queued == node)
                return entry;
        }
        return 0;
    }

    private int IndexOf(long entry)
    {
        for (var i = 0; i < entries.Count; i++)
        {
            if (entries[i].Entry == entry)
                return i;
        }
        return -1;
    }
}
