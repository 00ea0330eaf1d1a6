using System.Collections.Generic;
using System.Threading;
using Brimhold.Engine;
using Quarn.Base;

namespace Quarn.Runtime.Collections;

public interface IClassPool
{
    void Clear();
    void ClearFree();
    int GetActiveCount();
    int GetTotalCount();
    int GetFreeCount();
    IClear Pop();
    void Push(IClear? obj);
}

/// <summary>
/// Lends cleared objects of one class and takes back only those that it lent. Safe from any thread; constructors and
/// <see cref="IClear.Clear"/> run outside the lock, since they may use pools themselves.
/// </summary>
public class ClassPool<T> : IClassPool
    where T : class, IClear, new()
{
    private static readonly int _allocFreeCount = 4;

    private readonly Lock gate = new();
    private readonly HashSet<IClear> _activeObjs = new(ReferenceEqualityComparer.Instance);
    private readonly Queue<IClear> _freeObjs = new();

    public IClear Pop()
    {
        while (true)
        {
            lock (gate)
            {
                if (_freeObjs.TryDequeue(out var free))
                {
                    _activeObjs.Add(free);
                    return free;
                }
            }
            Alloc(_allocFreeCount);
        }
    }

    private void Alloc(int n)
    {
        for (var i = 0; i < n; i++)
        {
            var made = new T();
            made.Clear();
            lock (gate)
                _freeObjs.Enqueue(made);
        }
    }

    /// <summary>An object that this pool didn't lend, or that has come back already, is ignored.</summary>
    public void Push(IClear? t)
    {
        if (t == null)
        {
            EngineLog.Error("ClassPool Push null Error:" + typeof(T).FullName);
            return;
        }
        lock (gate)
        {
            if (!_activeObjs.Remove(t))
                return;
        }
        t.Clear();
        lock (gate)
            _freeObjs.Enqueue(t);
    }

    public void Clear()
    {
        lock (gate)
        {
            _activeObjs.Clear();
            _freeObjs.Clear();
        }
    }

    public void ClearFree()
    {
        lock (gate)
            _freeObjs.Clear();
    }

    public int GetActiveCount()
    {
        lock (gate)
            return _activeObjs.Count;
    }

    public int GetFreeCount()
    {
        lock (gate)
            return _freeObjs.Count;
    }

    public int GetTotalCount()
    {
        lock (gate)
            return _activeObjs.Count + _freeObjs.Count;
    }
}
