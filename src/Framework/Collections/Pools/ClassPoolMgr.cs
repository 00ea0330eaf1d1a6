using System;
using System.Collections.Concurrent;
using System.IO;
using System.Threading;
using Brimhold.Engine;
using Quarn.Base;
using Quarn.Runtime.Memory;

namespace Quarn.Runtime.Collections;

/// <summary>
/// The client's pools, one for each class, for any thread. A low-memory warning empties their free stores.
/// </summary>
public class ClassPoolMgr
{
    private static readonly Lock gate = new();
    private static volatile ClassPoolMgr? _classPoolMgr;

    private readonly ConcurrentDictionary<Type, IClassPool> _poolsDict = [];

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
        where T : class, IClear, new() =>
        (T)PoolMgr._poolsDict.GetOrAdd(typeof(T), static _ => new ClassPool<T>()).Pop();

    /// <summary>Gives an object back. One that no pool has lent since the last <see cref="Reset"/> is ignored.</summary>
    public static void Recycle(IClear? obj)
    {
        if (obj == null)
        {
            EngineLog.Warn("[NetSocket] ClassPoolMgr _Free Obj is Null!!!!");
            return;
        }
        if (PoolMgr._poolsDict.TryGetValue(obj.GetType(), out IClassPool? pool)) pool.Push(obj);
    }

    /// <summary>Drops all pools. Objects that are still out are never taken back.</summary>
    public static void Reset()
    {
        lock (gate)
        {
            if (_classPoolMgr == null) return;
            _classPoolMgr.CleanMemory();
            MemoryMonitor.UnRegisterClean(_classPoolMgr.CleanMemory);
            MemoryMonitor.UnRegisterPrint(_classPoolMgr.ShowDetailMemory);
            _classPoolMgr = null;
        }
    }

    private void CleanMemory()
    {
        foreach ((_, IClassPool pool) in _poolsDict) pool.ClearFree();
    }

    private void ShowDetailMemory(StreamWriter? writer)
    {
        if (writer == null) return;
        writer.WriteLine(">>>>>ClassPoolMgr Info<<<<<<<<<");
        foreach ((Type type, IClassPool pool) in _poolsDict)
        {
            writer.WriteLine(
                "  type:{0}, total:{1}, Active:{2},free:{3}",
                type.FullName, pool.GetTotalCount(), pool.GetActiveCount(), pool.GetFreeCount());
        }
        writer.WriteLine(">>>>>>>>>>>>>><<<<<<<<<<<<<<");
    }
}
