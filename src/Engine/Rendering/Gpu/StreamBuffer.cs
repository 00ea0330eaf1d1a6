using System;
using System.Runtime.CompilerServices;
using Silk.NET.OpenGL;

namespace Brimhold.Engine;

/// <summary>
/// A buffer that is written anew in every frame, piece by piece, while the graphics card still reads the pieces before.
/// </summary>
internal sealed unsafe class StreamBuffer<T> where T : unmanaged
{
    private GpuHandle? buffer;
    private T[] items = new T[1024];
    private int capacity, used, uploaded;

    /// <summary>Grows when the memory behind <see cref="Id"/> was replaced by a larger one.</summary>
    public int Capacity => capacity;

    public uint Id => buffer!.Id;

    /// <summary>Starts anew; draws of the last frame that are still under way keep their memory.</summary>
    public void BeginFrame()
    {
        used = uploaded = 0;
        if (buffer is not { IsValid: true })
            buffer = new GpuHandle(GpuKind.Buffer);
        Allocate();
    }

    /// <returns>the place of the first item</returns>
    public int Reserve(int count, out Span<T> place)
    {
        if (used + count > items.Length)
            Array.Resize(ref items, Math.Max(items.Length * 2, used + count));
        var start = used;
        used += count;
        place = items.AsSpan(start, count);
        return start;
    }

    /// <summary>Shortens what was reserved last.</summary>
    public void GiveBack(int count) => used -= count;

    public ReadOnlySpan<T> Written(int first, int count) => items.AsSpan(first, count);

    /// <summary>Sends what has been written since the last call.</summary>
    public void Upload()
    {
        if (uploaded == used)
            return;
        if (used > capacity)
        {
            // What this frame has drawn already keeps the old memory; the rest of the frame needs all items in the new one.
            Allocate();
            uploaded = 0;
        }
        var gl = Gpu.Gl;
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, Id);
        var length = used - uploaded;
        var size = Unsafe.SizeOf<T>();
        // No draw under way reads these bytes yet, so the driver need not wait for any.
        var to = gl.MapBufferRange(BufferTargetARB.ArrayBuffer, uploaded * size, (nuint)(length * size),
            MapBufferAccessMask.WriteBit | MapBufferAccessMask.InvalidateRangeBit | MapBufferAccessMask.UnsynchronizedBit);
        items.AsSpan(uploaded, length).CopyTo(new Span<T>(to, length));
        gl.UnmapBuffer(BufferTargetARB.ArrayBuffer);
        uploaded = used;
    }

    private void Allocate()
    {
        capacity = items.Length;
        var gl = Gpu.Gl;
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, Id);
        gl.BufferData(BufferTargetARB.ArrayBuffer, (nuint)(capacity * Unsafe.SizeOf<T>()), null, BufferUsageARB.StreamDraw);
    }
}
