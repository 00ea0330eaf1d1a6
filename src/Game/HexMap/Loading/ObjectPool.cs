using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace HexTiles;

/// <summary>Keeps things of one kind for reuse. Its owner calls <see cref="Update"/> every frame, which slowly destroys what is too much.</summary>
/// <typeparam name="P">What they are made from.</typeparam>
public class ObjectPool<P, T> where T : class
{
    private const int FramesBetweenTrims = 5;

    private readonly Stack<T> idleItems = [];
    private readonly HashSet<T> usedItems = new(ReferenceEqualityComparer.Instance);
    private Func<P, T> createFunc = null!;
    private Action<T>? inPoolAction;
    private Action<T>? outPoolAction;
    private Action<T>? destroyAction;
    private P param = default!;
    private int maxCnt;
    private int rmvCntOnceWhenOverflow;
    private bool isOverflow;

    /// <summary>The first one made. It is never lent: others may be copied from it.</summary>
    public T? original { get; private set; }

    public int totalCount => idleItems.Count + usedItems.Count;

    /// <param name="createFunc">May read <see cref="original"/>, which is null the first time.</param>
    /// <param name="maxCnt">With more than that, idle ones are destroyed step by step.</param>
    /// <param name="autoRmvCntWhenOverflow">How many at most in one step.</param>
    public void Init(
        P param,
        Func<P, T> createFunc,
        Action<T>? inPoolAction,
        Action<T>? outPoolAction,
        Action<T>? destroyAction,
        int initCnt,
        int maxCnt,
        int autoRmvCntWhenOverflow)
    {
        (this.param, this.createFunc, this.maxCnt, rmvCntOnceWhenOverflow) = (param, createFunc, maxCnt, autoRmvCntWhenOverflow);
        (this.inPoolAction, this.outPoolAction, this.destroyAction) = (inPoolAction, outPoolAction, destroyAction);
        idleItems.Clear();
        usedItems.Clear();
        original = createFunc(param);
        inPoolAction?.Invoke(original);
        for (var i = 0; i < initCnt; i++)
            CreateItem();
    }

    public void CreateItem()
    {
        var item = createFunc(param);
        inPoolAction?.Invoke(item);
        idleItems.Push(item);
        isOverflow = maxCnt < totalCount;
    }

    public T GetItem()
    {
        if (idleItems.Count == 0)
            CreateItem();
        var item = idleItems.Pop();
        usedItems.Add(item);
        outPoolAction?.Invoke(item);
        return item;
    }

    /// <exception cref="InvalidOperationException">The pool has not lent it.</exception>
    public void Recycle(T item)
    {
        if (!usedItems.Remove(item))
            throw new InvalidOperationException("Item is not one of Pool");
        idleItems.Push(item);
        inPoolAction?.Invoke(item);
    }

    /// <summary>Destroys what is idle and forgets what is lent.</summary>
    public void ReleaseAll()
    {
        Destroy(idleItems.Count);
        usedItems.Clear();
    }

    public void ChangePoolMaxCnt(int maxCnt) => this.maxCnt = maxCnt;

    public void Update()
    {
        if (!isOverflow || Time.FrameCount % FramesBetweenTrims != 0)
            return;
        if (totalCount == maxCnt)
            isOverflow = false;
        else
            Destroy(Math.Min(idleItems.Count, rmvCntOnceWhenOverflow));
    }

    private void Destroy(int count)
    {
        for (; count > 0; count--)
        {
            var item = idleItems.Pop();
            destroyAction?.Invoke(item);
        }
    }
}
