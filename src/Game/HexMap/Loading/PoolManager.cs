/*
 * Routes each request by id to an ObjectPool, which does the lending and keeps the counts. An id
 * needs CreatePool before GetItem or Recycle, and pools shrink only while the owner keeps calling
 * Update, which passes the frame on to them.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace HexTiles;

/// <summary>Several pools by id, each with a scene object of its own under which its things may hang.</summary>
public class PoolManager<P, T> where T : class
{
    /// <summary>
    /// Limits one trim of one pool: of 30 idle items it may take 30, of 250 only 100.
    /// </summary>
    private const int TrimAtOnce = 100;

    private readonly Dictionary<int, ObjectPool<P, T>> pools = [];
    private readonly GameObject root;

    private PoolManager(GameObject root) => this.root = root;

    public static PoolManager<P, T> Create(GameObject? parent, string name) => new(Child(parent, name));

    /// <summary>A pool that has the id already loses it.</summary>
    /// <inheritdoc cref="ObjectPool{P, T}.Init"/>
    public ObjectPool<P, T> CreatePool(
        int id,
        P param,
        Func<P, T> createFunc,
        Action<T>? inPoolAction,
        Action<T>? outPoolAction,
        Action<T>? destroyAction,
        int initCnt,
        int maxCnt)
    {
        if (pools.ContainsKey(id))
            EngineLog.Warn($"Pool for ID:{id} has already been created");
        // Stored before Init, which already runs createFunc, so that createFunc can find the pool
        // by its id and read the original.
        var pool = pools[id] = new ObjectPool<P, T>();
        Child(root, $"{id} Pool");
        pool.Init(param, createFunc, inPoolAction, outPoolAction, destroyAction, initCnt, maxCnt, TrimAtOnce);
        return pool;
    }

    public ObjectPool<P, T>? GetObjectPool(int id) => pools.GetValueOrDefault(id);

    /// <exception cref="KeyNotFoundException">There is no such pool.</exception>
    public T GetItem(int id) => Pool(id).GetItem();

    /// <inheritdoc cref="GetItem"/>
    public void Recycle(int id, T item) => Pool(id).Recycle(item);

    public void FreeAllPool()
    {
        // Lent items are not destroyed here, and giving one back afterwards throws, as its id is
        // gone.
        foreach (var pool in pools.Values)
            pool.ReleaseAll();
        pools.Clear();
    }

    public void Update()
    {
        // Trimming runs destroyAction inside this loop, so that action must not add a pool: a
        // Dictionary must not grow while it is enumerated.
        foreach (var pool in pools.Values)
            pool.Update();
    }

    private ObjectPool<P, T> Pool(int id) =>
        pools.GetValueOrDefault(id) ?? throw new KeyNotFoundException($"对象池中不包含对应的Id:{id}");

    private static GameObject Child(GameObject? parent, string name)
    {
        var child = new GameObject(name);
        child.Transform.SetParent(parent ? parent.Transform : null, false);
        return child;
    }
}
