using System;
using System.Collections.Generic;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

/// <summary>
/// A growing buffer in pieces that each fill one draw and never move in memory, so that jobs write to them by address. Growing puts the
/// new pieces first: what was written before is then found elsewhere, and must be written again.
/// </summary>
/// <typeparam name="T">An element as jobs see it.</typeparam>
/// <typeparam name="U">The same element in the arrays; both have the same layout.</typeparam>
public sealed unsafe class ArrayPtr<T, U> : IDisposable
    where T : unmanaged
    where U : unmanaged
{
    private readonly List<U[]> arrays = [];
    private readonly JobList<nint> arrayPtrs = new(4);

    public ArrayPtr(int _capacity)
    {
        if (Unsafe.SizeOf<T>() != Unsafe.SizeOf<U>())
            throw new ArgumentException($"{typeof(T).Name} and {typeof(U).Name} have different sizes");
        Resize(_capacity);
    }

    public int capacity => arrays.Count * HudRendererBatch.batchMaxCount;

    /// <summary>For jobs. It must not be used while the buffer grows.</summary>
    public ref T this[int index] => ref ((T*)arrayPtrs[index / HudRendererBatch.batchMaxCount])[index % HudRendererBatch.batchMaxCount];

    public U[] GetArray(int index) => arrays[index];

    /// <summary>Grows if there is too little room, and never shrinks.</summary>
    public void Resize(int _capacity)
    {
        if (capacity >= _capacity)
            return;
        while (capacity < _capacity)
            arrays.Insert(0, GC.AllocateArray<U>(HudRendererBatch.batchMaxCount, pinned: true));
        arrayPtrs.Clear();
        foreach (var array in arrays)
            arrayPtrs.Add(Marshal.UnsafeAddrOfPinnedArrayElement(array, 0));
    }

    public void Dispose()
    {
        arrayPtrs.Clear();
        arrays.Clear();
    }
}
