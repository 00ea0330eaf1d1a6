using System.Collections.Concurrent;

namespace Brimhold.Realm.Services;

internal static class Latest
{
    /// <summary>Clients can send without end, so only the latest of it stays.</summary>
    public static void Keep<T>(this ConcurrentQueue<T> latest, T item, int most)
    {
        latest.Enqueue(item);
        while (latest.Count > most)
            latest.TryDequeue(out _);
    }
}
