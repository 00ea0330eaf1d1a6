using System;

namespace Quarn.Runtime.Collections;

/// <summary>
/// A plain record twice: as a field to work on, and in memory at a fixed address for native code. The two refresh operations copy between them.
/// </summary>
public class TInteropObject<T> : IDisposable where T : unmanaged
{
    /// <summary>The working copy.</summary>
    public T managedObject;

    protected T[]? handle = GC.AllocateArray<T>(1, pinned: true);
    protected nint ptr;

    public unsafe TInteropObject()
    {
        fixed (T* record = handle)
            ptr = (nint)record;
    }

    /// <summary>The record as native code sees it.</summary>
    public T ManagedObject
    {
        get => Block[0];
        set => Block[0] = value;
    }

    /// <summary>The record's address; 0 after <see cref="Dispose"/>.</summary>
    public nint Pointer => ptr;

    private T[] Block => handle ?? throw new ObjectDisposedException(GetType().Name);

    public void RefreshManagerObject() => managedObject = ManagedObject;

    public void RefreshUnManagerObject() => ManagedObject = managedObject;

    /// <summary>Native code must not use the address any more.</summary>
    public void Dispose()
    {
        ptr = 0;
        handle = null;
        GC.SuppressFinalize(this);
    }
}
