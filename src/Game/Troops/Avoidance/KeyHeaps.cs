using System;

namespace Brimhold.Game.Troops.Avoidance;

/// <summary>A binary heap of keys. Equal keys never change places.</summary>
public abstract class BaseHeap
{
    // Slot 0 stays empty, the root is 1, and the children of i are 2i and 2i + 1.
    private float[] heap;
    private readonly bool largestFirst, grows;

    /// <param name="grows">Else it keeps what comes last in its order, and no more than that.</param>
    private protected BaseHeap(int capacity, bool largestFirst, bool grows)
    {
        (maxSize, this.largestFirst, this.grows) = (Math.Max(1, capacity), largestFirst, grows);
        heap = new float[maxSize + 1];
    }

    public int nodesCount { get; private set; }

    public int maxSize { get; private set; }

    public bool Full => nodesCount == maxSize;

    /// <summary>The key at the root.</summary>
    public float HeadValue => heap[1];

    public void Clear() => nodesCount = 0;

    public virtual void PushValue(float h)
    {
        if (SlotFor(h) is > 0 and var slot)
            Put(slot, h);
    }

    public virtual float PopValue()
    {
        var head = nodesCount > 0 ? HeadValue : throw new ArgumentException("Heap is empty!");
        DropHead();
        return head;
    }

    protected virtual void Swap(int A, int B) => (heap[A], heap[B]) = (heap[B], heap[A]);

    protected virtual void UpsizeHeap()
    {
        maxSize *= 2;
        Array.Resize(ref heap, maxSize + 1);
    }

    /// <returns>where a new entry goes, or 0 when there is no place for it</returns>
    private protected int SlotFor(float h)
    {
        if (Full && grows)
            UpsizeHeap();
        if (!Full)
            return ++nodesCount;
        return IsBefore(h, HeadValue) ? 0 : 1;
    }

    private protected void Put(int slot, float h)
    {
        heap[slot] = h;
        for (var at = slot; at > 1 && IsBefore(heap[at], heap[at / 2]); at /= 2)
            Swap(at, at / 2);
        if (slot == 1)
            Sink();
    }

    private protected void DropHead()
    {
        Swap(1, nodesCount--);
        Sink();
    }

    private void Sink()
    {
        for (var at = 1; at * 2 <= nodesCount;)
        {
            var child = at * 2;
            if (child < nodesCount && IsBefore(heap[child + 1], heap[child]))
                child++;
            if (!IsBefore(heap[child], heap[at]))
                return;
            Swap(at, child);
            at = child;
        }
    }

    private bool IsBefore(float a, float b) => largestFirst ? a > b : a < b;
}

public class MaxHeap(int maxNodes) : BaseHeap(maxNodes, true, true);

public class MinHeap(int maxNodes) : BaseHeap(maxNodes, false, true);

/// <summary>Keeps the smallest keys; the largest of them is at the root.</summary>
public class KSmallestHeap(int maxEntries) : BaseHeap(maxEntries, true, false);
