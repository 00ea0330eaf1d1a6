using System.Collections.Generic;
using System.Threading;
using Quarn.Base;

namespace Quarn.Runtime.Collections;

/// <summary>A pool for any thread. Nothing stops the same object from being given back twice: callers take care.</summary>
public static class ThreadSafePoolClass<T>
    where T : class, IClear, new()
{
    private static readonly Lock gate = new();
    private static readonly Queue<T> _FreeList = new();

    public static T AutoCreate()
    {
        T? free;
        lock (gate)
            _FreeList.TryDequeue(out free);
        return free ?? new T();
    }

    public static void Recycle(T? pNode)
    {
        if (pNode == null)
            return;
        pNode.Clear();
        lock (gate)
            _FreeList.Enqueue(pNode);
    }
}

/// <summary>A pool for messages that pass between threads, with room for 256 before it grows.</summary>
public static class ThreadSafePoolMsgClass<T>
    where T : class, IClear, new()
{
    private static readonly Lock gate = new();
    private static readonly SimpleCircularBuffer<T> _FreeList = new(256);

    public static T AutoCreate()
    {
        T? free;
        lock (gate)
            _FreeList.TryDequeue(out free);
        return free ?? new T();
    }

    public static void Recycle(T? pNode)
    {
        if (pNode == null)
            return;
        pNode.Clear();
        lock (gate)
            _FreeList.Enqueue(pNode);
    }

    public static void ClearPool()
    {
        lock (gate)
            _FreeList.Clear();
    }
}
