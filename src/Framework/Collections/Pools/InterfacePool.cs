using System;
using System.Collections.Generic;
using Quarn.Base;

namespace Quarn.Runtime.Collections;

/// <summary>Pools objects of different classes behind one interface, each class on a stack of its own.</summary>
public class InterfacePool<T> : IClear
    where T : class, IClear
{
    private readonly Dictionary<Type, TBetterList<T>> pool = [];

    /// <summary>The object of this class that was given back last, else a new one.</summary>
    public T Pop(Type type)
    {
        if (!pool.TryGetValue(type, out var stack))
            pool.Add(type, stack = new TBetterList<T>(TBetterListDefine.Size4));
        return stack.Pop() ?? (T)Activator.CreateInstance(type)!;
    }

    /// <summary>Takes objects only of classes that were asked for before.</summary>
    public void Push(Type type, T t)
    {
        if (!pool.TryGetValue(type, out var stack))
        {
            Log.Error("不收外部自己实例化的对象");
            return;
        }
        t.Clear();
        stack.Push(t);
    }

    public void Clear()
    {
        foreach (var stack in pool.Values)
            stack.Dispose();
        pool.Clear();
    }
}
