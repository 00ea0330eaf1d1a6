using System.Threading;

namespace Brimhold.Engine;

/// <summary>Hands values from one thread to another without either waiting for the other.</summary>
internal sealed class CommandQueue<T>(int capacity) where T : struct
{
    private readonly T[] items = new T[capacity];
    private int written, read;

    /// <summary>Only the writing thread calls this.</summary>
    /// <returns>false when there is no room</returns>
    public bool TryAdd(in T item)
    {
        if (written - Volatile.Read(ref read) >= items.Length)
            return false;
        items[(uint)written % (uint)items.Length] = item;
        Volatile.Write(ref written, written + 1);
        return true;
    }

    /// <summary>Only the reading thread calls this.</summary>
    public bool TryTake(out T item)
    {
        item = default;
        if (read == Volatile.Read(ref written))
            return false;
        ref var place = ref items[(uint)read % (uint)items.Length];
        item = place;
        place = default;
        Volatile.Write(ref read, read + 1);
        return true;
    }
}
