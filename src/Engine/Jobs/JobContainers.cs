using System;
using System.Collections.Generic;
using System.Runtime.InteropServices;

namespace Brimhold.Engine;

/// <summary>
/// A growing list whose items jobs change in place, each its own. It must not grow while a job runs.
/// (For a queue that several jobs write to, take the runtime's <c>ConcurrentQueue</c>.)
/// </summary>
public sealed class JobList<T>(int capacity = 16)
{
    private T[] items = new T[Math.Max(1, capacity)];

    public int Count { get; private set; }

    public int Capacity
    {
        get => items.Length;
        set
        {
            if (value > items.Length)
                Array.Resize(ref items, value);
        }
    }

    public ref T this[int index]
    {
        get
        {
            if ((uint)index >= (uint)Count)
                throw new ArgumentOutOfRangeException(nameof(index), index, $"The list holds {Count} items");
            return ref items[index];
        }
    }

    public Span<T> Items => items.AsSpan(0, Count);

    public void Add(in T item)
    {
        if (Count == items.Length)
            Array.Resize(ref items, Count * 2);
        items[Count++] = item;
    }

    public void Clear()
    {
        Items.Clear();
        Count = 0;
    }
}

/// <summary>
/// Several entries for each key. An entry keeps its slot until its key is removed, so it can be written to by slot.
/// Two maps with the same history hand out the same slots.
/// </summary>
public sealed class JobMultiMap<T>
{
    private const int None = -1;

    private struct Slot
    {
        public T Value;
        public int Next;    // the entry of the same key added before this one, or the next free slot
    }

    private readonly Dictionary<int, int> newest = [];
    private Slot[] slots;
    private int free = None, used;

    public JobMultiMap(int capacity) => slots = new Slot[Math.Max(1, capacity)];

    public int Count { get; private set; }
    /// <summary>Doubles when an entry finds no place.</summary>
    public int Capacity => slots.Length;

    public ref T this[int slot] => ref slots[slot].Value;

    /// <returns>the entry's slot</returns>
    public int Add(int key, in T value)
    {
        var slot = free;
        if (slot != None)
        {
            free = slots[slot].Next;
        }
        else
        {
            if (used == slots.Length)
                Array.Resize(ref slots, used * 2);
            slot = used++;
        }
        ref var head = ref CollectionsMarshal.GetValueRefOrAddDefault(newest, key, out var known);
        slots[slot] = new Slot { Value = value, Next = known ? head : None };
        head = slot;
        Count++;
        return slot;
    }

    /// <summary>Removes all entries of a key and frees their slots.</summary>
    public void Remove(int key)
    {
        if (!newest.Remove(key, out var slot))
            return;
        while (slot != None)
        {
            var next = slots[slot].Next;
            slots[slot] = new Slot { Next = free };
            free = slot;
            Count--;
            slot = next;
        }
    }

    /// <summary>The entries of a key, the newest first.</summary>
    public Entries Of(int key) => new(slots, newest.GetValueOrDefault(key, None));

    public struct Entries
    {
        private readonly Slot[] slots;
        private int next, current;

        internal Entries(object slots, int first)
        {
            this.slots = (Slot[])slots;
            next = first;
            current = None;
        }

        public readonly Entries GetEnumerator() => this;
        public readonly ref T Current => ref slots[current].Value;

        public bool MoveNext()
        {
            if (next == None)
                return false;
            current = next;
            next = slots[current].Next;
            return true;
        }
    }
}

/// <summary>An array that never moves in memory, so that its address can be handed to jobs and to the graphics card.</summary>
public sealed class PinnedArray<T>(int length) where T : unmanaged
{
    public T[] Items { get; } = GC.AllocateArray<T>(length, pinned: true);

    /// <summary>Valid as long as this object is referenced.</summary>
    public nint Address => Marshal.UnsafeAddrOfPinnedArrayElement(Items, 0);
}
