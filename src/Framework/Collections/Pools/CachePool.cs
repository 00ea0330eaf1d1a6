using System;
using Quarn.Base;

namespace Quarn.Runtime.Collections;

/// <summary>A stack of cleared objects. It holds what it is given and makes nothing itself.</summary>
public class CachePool<T>(int capacity) : IDisposable
    where T : class, IClear, IDisposable
{
    private TBetterList<T> m_listPool = new(capacity);

    public int Count => m_listPool.Count;

    public void Push(T content)
    {
        content.Clear();
        m_listPool.Push(content);
    }

    /// <returns>null when the pool is empty.</returns>
    public T? Pop() => m_listPool.Pop();

    /// <summary>Disposes what it holds too. The pool is unusable afterwards.</summary>
    public void Dispose()
    {
        for (var i = 0; i < m_listPool.Count; i++)
            m_listPool[i].Dispose();
        m_listPool.Dispose();
        m_listPool = null!;
    }
}
