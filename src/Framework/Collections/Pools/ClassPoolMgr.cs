using System;
using System.Collections.Concurrent;
using System.Collections.Generic;
using System.IO;
using System.Threading;
using Brimhold.Engine;
using Quarn.Base;
using Quarn.Runtime.Memory;

namespace Quarn.Runtime.Collections;

/// <summary>Something that whoever has lent it may take back directly, to lend it again at once.</summary>
public interface IPassedOn
{
    /// <returns>false when it must go to its pool</returns>
    bool TryTakeBack();
}

/// <summary>
/// The client's pools, one for each class, for any thread. A low-memory warning empties their free stores.
/// </summary>
public class ClassPoolMgr
{
    private static readonly Lock gate = new();
    private static volatile ClassPoolMgr? _classPoolMgr;

    static ClassPoolMgr() => GameSession.Ended += Reset;

    private readonly ConcurrentDictionary<Type, IClassPool> _poolsDict = [];
    // The same pools in order of creation; replaced as a whole, so that it can be walked without the lock.
    private volatile (Type Type, IClassPool Pool)[] poolsInOrder = [];

    private static ClassPoolMgr PoolMgr => _classPoolMgr ?? Create();

    private static ClassPoolMgr Create()
    {
        lock (gate)
        {
            if (_classPoolMgr == null)
            {
                var made = new ClassPoolMgr();
                made.Init();
                _classPoolMgr = made;
            }
            return _classPoolMgr;
        }
    }

    private void Init()
    {
        MemoryMonitor.RegisterClean(CleanMemory);
        MemoryMonitor.RegisterPrint(ShowDetailMemory);
    }

    /// <summary>A cleared object: one that was given back, else a new one.</summary>
    public static T AutoCreate<T>()
        where T : class, IClear, new()
    {
        var manager = PoolMgr;
        return (T)(manager._poolsDict.GetValueOrDefault(typeof(T)) ?? manager.AddPool<T>()).Pop();
    }

    /// <summary>Gives an object back. One that no pool has lent since the last <see cref="Reset"/> is ignored.</summary>
    public static void Recycle(IClear? obj)
    {
        if (obj == null)
        {
            EngineLog.Warn("[NetSocket] ClassPoolMgr _Free Obj is Null!!!!");
            return;
        }
        if (obj is IPassedOn passed && passed.TryTakeBack())
            return;
        if (PoolMgr._poolsDict.TryGetValue(obj.GetType(), out var pool))
            pool.Push(obj);
    }

    /// <summary>Drops all pools. Objects that are still out are never taken back.</summary>
    public static void Reset()
    {
        lock (gate)
        {
            if (_classPoolMgr == null)
                return;
            _classPoolMgr.CleanMemory();
            MemoryMonitor.UnRegisterClean(_classPoolMgr.CleanMemory);
            MemoryMonitor.UnRegisterPrint(_classPoolMgr.ShowDetailMemory);
            _classPoolMgr = null;
        }
    }

    private IClassPool AddPool<T>()
        where T : class, IClear, new()
    {
        lock (gate)
        {
            if (_poolsDict.TryGetValue(typeof(T), out var pool))
                return pool;
            pool = new ClassPool<T>();
            poolsInOrder = [.. poolsInOrder, (typeof(T), pool)];
            return _poolsDict[typeof(T)] = pool;
        }
    }

    private void CleanMemory()
    {
        foreach ((_, var pool) in poolsInOrder)
            pool.ClearFree();
    }

    private void ShowDetailMemory(StreamWriter? writer)
    {
        if (writer == null)
            return;
        writer.WriteLine(">>>>>ClassPoolMgr Info<<<<<<<<<");
        foreach ((var type, var pool) in poolsInOrder)
        {
            writer.WriteLine(
                "  type:{0}, total:{1}, Active:{2},free:{3}",
                type.FullName, pool.GetTotalCount(), pool.GetActiveCount(), pool.GetFreeCount());
        }
        writer.WriteLine(">>>>>>>>>>>>>><<<<<<<<<<<<<<");
    }
}
