using System;
using System.Collections.Generic;

namespace Brimhold.Game.Troops.Avoidance;

/// <summary>A binary heap of items, each with a key by which it is ordered.</summary>
public abstract class ItemHeap<T> : BaseHeap
{
    private readonly string pushHint, popHint;
    private T[] objs;

    private protected ItemHeap(int capacity, bool largestFirst, bool grows, string pushHint, string popHint) : base(capacity, largestFirst, grows)
    {
        (this.pushHint, this.popHint) = (pushHint, popHint);
        objs = new T[maxSize + 1];
    }

    /// <summary>The item at the root.</summary>
    public T HeadHeapObject => objs[1];

    public void PushObj(T obj, float h)
    {
        if (SlotFor(h) is not (> 0 and var slot))
            return;
        objs[slot] = obj;
        Put(slot, h);
    }

    public T PopObj() => PopObj(out _);

    public T PopObj(out float heapValue)
    {
        heapValue = base.PopValue();
        var last = nodesCount + 1;
        var head = objs[last];
        objs[last] = default!;
        return head;
    }

    /// <summary>Empties the heap into lists.</summary>
    public void FlushResult(List<T> resultList, List<float>? heapList = null)
    {
        while (nodesCount > 0)
        {
            resultList.Add(PopObj(out var h));
            heapList?.Add(h);
        }
    }

    public override void PushValue(float h) => throw new ArgumentException(pushHint);

    public override float PopValue() => throw new ArgumentException(popHint);

    protected override void Swap(int A, int B)
    {
        base.Swap(A, B);
        (objs[A], objs[B]) = (objs[B], objs[A]);
    }

    protected override void UpsizeHeap()
    {
        base.UpsizeHeap();
        Array.Resize(ref objs, maxSize + 1);
    }
}

public class MaxHeap<T>(int maxNodes) : ItemHeap<T>(maxNodes, true, true, "Use PushObj(T, FFloat)!", "Use Push(T, FFloat)!");

public class MinHeap<T>(int maxNodes) : ItemHeap<T>(maxNodes, false, true, "Use Push(T, FFloat)!", "Use Push(T, FFloat)!");

/// <summary>Keeps the items with the smallest keys; the largest of these comes first. Of equal keys the newer item stays.</summary>
public class KSmallestHeap<T>(int maxEntries) : ItemHeap<T>(maxEntries, true, false, "Use Push(T, float)!", "Use PopObj()!");
