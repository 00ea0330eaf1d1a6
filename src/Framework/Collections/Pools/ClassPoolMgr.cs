using System;
using System.Collections.Generic;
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
    private static ClassPoolMgr? _classPoolMgr;

    private readonly Dictionary<Type, IClassPool> _poolsDict = [];

    private static ClassPoolMgr PoolMgr
    {
        get
        {
            if (_classPoolMgr == null)
            {
                _classPoolMgr = new ClassPoolMgr();
                _classPoolMgr.Init();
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
        IClassPool? pool;
        lock (gate)
        {
            Dictionary<Type, IClassPool> pools = PoolMgr._poolsDict;
            if (!pools.TryGetValue(typeof(T), out pool)) pools.Add(typeof(T), pool = new ClassPool<T>());
        }
        return (T)pool.Pop();
    }

    /// <summary>Gives an object back. One that no pool has lent since the last <see cref="Reset"/> is ignored.</summary>
    public static void Recycle(IClear? obj)
    {
        if (obj == null)
        {
            EngineLog.Warn("[NetSocket] ClassPoolMgr _Free Obj is Null!!!!");
            return;
        }
        IClassPool? pool;
        lock (gate) PoolMgr._poolsDict.TryGetValue(obj.GetType(), out pool);
        pool?.Push(obj);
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
            _classPoolMgr._poolsDict.Clear();
            _classPoolMgr = null;
        }
    }

    private void CleanMemory()
    {
        lock (gate)
        {
            foreach (IClassPool pool in _poolsDict.Values) pool.ClearFree();
        }
    }

    private void ShowDetailMemory(StreamWriter? writer)
    {
        if (writer == null) return;
        KeyValuePair<Type, IClassPool>[] pools;
        lock (gate) pools = [.. _poolsDict];
        writer.WriteLine(">>>>>ClassPoolMgr Info<<<<<<<<<");
        foreach ((Type type, IClassPool pool) in pools)
        {
            writer.WriteLine(
                "  type:{0}, total:{1}, Active:{2},free:{3}",
                type.FullName, pool.GetTotalCount(), pool.GetActiveCount(), pool.GetFreeCount());
        }
        writer.WriteLine(">>>>>>>>>>>>>><<<<<<<<<<<<<<");
    }
}
