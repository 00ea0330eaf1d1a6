/*
 * Keeps a layer's vertices, optional extra vertex data and indices in arrays, and copies them to
 * GPU buffers only when a part is bound. CanvasBatches places an element, writes its vertices,
 * then sets the parts and writes the indices. Each write notes a dirty range, and Bind uploads
 * what has been noted. Vertex stretches stay put while the batches change, so the indices carry
 * each element's offset. An array whose length differs from its buffer's capacity is uploaded
 * whole.
 */
using System;
using System.Collections.Generic;
using System.Runtime.CompilerServices;
using Silk.NET.OpenGL;

namespace Brimhold.Engine;

/// <summary>
/// The vertices and triangles of one layer. Each element keeps its own stretch of vertices, in no particular order,
/// so a change writes and uploads that stretch and nothing else; only the triangles follow the drawing order.
/// </summary>
internal sealed unsafe class CanvasMesh : IMeshStore
{
    /// <summary>
    /// Starts of given-back stretches by their size. One is reused only for exactly the same size.
    /// </summary>
    private readonly Dictionary<int, Stack<int>> free = [];
    private DrawVertex[] vertices = new DrawVertex[256];
    /// <summary>
    /// null until an element with extras is written; from then on it runs parallel to the vertices.
    /// </summary>
    private DrawVertexExtra[]? extras;
    /// <summary>
    /// The end of the stretches handed out so far, including those that were given back.
    /// </summary>
    private int vertexCount;
    private int[] indices = new int[384];
    private (int First, int Count)[] parts = new (int, int)[8];
    private int partCount;

    private DirtyRanges dirtyVertices, dirtyExtras, dirtyIndices;
    private GpuHandle? vertexArray, vertexBuffer, extraBuffer, indexBuffer;
    /// <summary>
    /// Counted in items, not bytes; 0 while the buffer has no storage.
    /// </summary>
    private int vertexCapacity, extraCapacity, indexCapacity;

    public CanvasMesh() => Mesh = new Mesh { Name = "Canvas", Store = this };

    /// <summary>What the cameras draw: one part for each batch.</summary>
    public Mesh Mesh { get; }

    /// <summary>Gives the element a stretch that its vertices fit into.</summary>
    public void Place(CanvasElement element)
    {
        // What has outgrown its place once will do so again.
        var size = element.SlotSize == 0 ? (element.VertexCount + 3) / 4 * 4 : Maths.NextPowerOfTwo(element.VertexCount);
        // Free sets SlotSize to 0, so the size had to be worked out before. First 5 vertices get 8
        // places; when they become 9, the new stretch has 16. The old content isn't carried over,
        // as the caller writes all vertices next.
        Free(element);
        element.SlotSize = size;
        if (free.TryGetValue(size, out var left) && left.TryPop(out var slot))
        {
            element.Slot = slot;
            return;
        }
        element.Slot = vertexCount;
        vertexCount += size;
        // The larger length also makes the next upload send the whole array.
        if (vertexCount > vertices.Length)
            Array.Resize(ref vertices, Math.Max(vertexCount, vertices.Length * 2));
    }

    public void Free(CanvasElement element)
    {
        if (element.SlotSize == 0)
            return;
        if (!free.TryGetValue(element.SlotSize, out var left))
            free.Add(element.SlotSize, left = new Stack<int>());
        left.Push(element.Slot);
        element.SlotSize = 0;
    }

    public Span<DrawVertex> Write(CanvasElement element)
    {
        // Once there are extras, an element without any must be written too, or it would show what
        // an earlier owner left in its stretch.
        if (element.Extras is not null || extras is not null)
            WriteExtras(element);
        // Noted before the caller has filled the span. It must be filled before the next Place,
        // which may swap the array for a larger one.
        dirtyVertices.Add(element.Slot, element.VertexCount);
        return vertices.AsSpan(element.Slot, element.VertexCount);
    }

    public void BeginParts(int count)
    {
        // Old parts may be dropped here, so SetPart has to follow for each part below count.
        partCount = count;
        if (parts.Length < count)
            parts = new (int, int)[Math.Max(count, parts.Length * 2)];
    }

    public void SetPart(int part, int first, int count) => parts[part] = (first, count);

    public void ReserveIndices(int count)
    {
        // Nothing is copied over, so all indices must be written again after this.
        if (indices.Length < count)
            indices = new int[Math.Max(count, indices.Length * 2)];
    }

    /// <summary>Triangles of one element. Room that they don't fill gets triangles without a surface.</summary>
    public void WriteIndices(int first, int room, ReadOnlySpan<int> source, int firstVertex)
    {
        // The source must fit into the room. With room 12, 6 indices and firstVertex 40, the last
        // six all become 40: two triangles with no area. The whole room is then dirty, as the
        // filling changes it too.
        var target = indices.AsSpan(first, room);
        for (var i = 0; i < source.Length; i++)
            target[i] = source[i] + firstVertex;
        target[source.Length..].Fill(firstVertex);
        dirtyIndices.Add(first, room);
    }

    public void Clear()
    {
        // Stretches are handed out from 0 again, so no element may still hold one.
        // CanvasLayer.Close releases its elements first.
        free.Clear();
        vertexCount = partCount = 0;
        extras = null;
        vertexArray?.Free();
        vertexBuffer?.Free();
        extraBuffer?.Free();
        indexBuffer?.Free();
        // Bind looks at this handle alone to decide whether to make all the buffers anew.
        vertexArray = null;
    }

    public bool Bind(int part, out int firstByte, out int count)
    {
        (firstByte, count) = part < partCount ? (parts[part].First * sizeof(int), parts[part].Count) : (0, 0);
        // A part out of range or without indices needs no draw, and no buffers are made for it.
        if (count == 0)
            return false;
        if (vertexArray is not { IsValid: true })
            CreateBuffers();
        // Comes before the uploads because OpenGL stores the index buffer binding in the vertex
        // array that is bound. The first index upload is what ties the two together.
        Gpu.BindVertexArray(vertexArray!.Id);
        if (dirtyIndices.Count > 0)
            Upload(BufferTargetARB.ElementArrayBuffer, indexBuffer!, indices, ref indexCapacity, ref dirtyIndices);
        if (dirtyVertices.Count > 0)
            Upload(BufferTargetARB.ArrayBuffer, vertexBuffer!, vertices, ref vertexCapacity, ref dirtyVertices);
        if (dirtyExtras.Count > 0)
            UploadExtras();
        return true;
    }

    private void WriteExtras(CanvasElement element)
    {
        if (extras is null)
        {
            extras = new DrawVertexExtra[vertices.Length];
            // Elements written earlier have no extras, so their vertices need the usual values.
            Array.Fill(extras, DrawVertexExtra.Usual);
            dirtyExtras.Add(0, extras.Length);
        }
        else if (extras.Length < vertices.Length)
        {
            // The new length makes the next upload send everything, so the added places need no
            // dirty range of their own.
            var known = extras.Length;
            Array.Resize(ref extras, vertices.Length);
            extras.AsSpan(known).Fill(DrawVertexExtra.Usual);
        }
        var target = extras.AsSpan(element.Slot, element.VertexCount);
        if (element.Extras is null)
            target.Fill(DrawVertexExtra.Usual);
        else
            element.Extras.AsSpan(0, element.VertexCount).CopyTo(target);
        dirtyExtras.Add(element.Slot, element.VertexCount);
    }

    private void CreateBuffers()
    {
        vertexArray = new GpuHandle(GpuKind.VertexArray);
        vertexBuffer = new GpuHandle(GpuKind.Buffer);
        extraBuffer = new GpuHandle(GpuKind.Buffer);
        indexBuffer = new GpuHandle(GpuKind.Buffer);
        // Capacity 0 differs from the arrays' lengths, so the first upload allocates storage. The
        // ranges noted below make Bind start it.
        vertexCapacity = extraCapacity = indexCapacity = 0;
        dirtyVertices.Add(0, vertices.Length);
        dirtyIndices.Add(0, indices.Length);
        Gpu.BindVertexArray(vertexArray.Id);
        var gl = Gpu.Gl;
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, vertexBuffer.Id);
        var stride = (uint)sizeof(DrawVertex);
        Point(VertexSlot.Position, 3, stride, 0);
        gl.EnableVertexAttribArray((uint)VertexSlot.Color);
        // Offsets follow the layout of DrawVertex: 12 bytes of position, 4 of colour, then the
        // texture coordinates. A change there must be matched here.
        gl.VertexAttribPointer((uint)VertexSlot.Color, 4, VertexAttribPointerType.UnsignedByte, true, stride, (void*)12);
        Point(VertexSlot.Uv0, 4, stride, 16);
        Copies.PointCurrentArray(0);
    }

    private void UploadExtras()
    {
        // Read before Upload, which sets the capacity. The attributes are pointed once, and only
        // after Upload has bound the buffer, because OpenGL ties them to the buffer bound at that
        // moment.
        var first = extraCapacity == 0;
        Upload(BufferTargetARB.ArrayBuffer, extraBuffer!, extras!, ref extraCapacity, ref dirtyExtras);
        if (!first)
            return;
        var stride = (uint)sizeof(DrawVertexExtra);
        Point(VertexSlot.Normal, 3, stride, 0);
        Point(VertexSlot.Tangent, 4, stride, 12);
        Point(VertexSlot.Uv1, 4, stride, 28);
        Point(VertexSlot.Uv2, 4, stride, 44);
        Point(VertexSlot.Uv3, 4, stride, 60);
    }

    private static void Point(VertexSlot slot, int width, uint stride, int offset)
    {
        Gpu.Gl.EnableVertexAttribArray((uint)slot);
        Gpu.Gl.VertexAttribPointer((uint)slot, width, VertexAttribPointerType.Float, false, stride, (void*)offset);
    }

    private static void Upload<T>(BufferTargetARB target, GpuHandle buffer, T[] items, ref int capacity, ref DirtyRanges dirty)
        where T : unmanaged
    {
        var gl = Gpu.Gl;
        var size = Unsafe.SizeOf<T>();
        gl.BindBuffer(target, buffer.Id);
        fixed (T* from = items)
        {
            if (capacity != items.Length)
            {
                capacity = items.Length;
                gl.BufferData(target, (nuint)(capacity * size), from, BufferUsageARB.DynamicDraw);
            }
            else
            {
                for (var i = 0; i < dirty.Count; i++)
                {
                    // The end is exclusive: for ints, a range from 8 to 12 sends 16 bytes to
                    // offset 32.
                    var (start, end) = dirty[i];
                    gl.BufferSubData(target, start * size, (nuint)((end - start) * size), from + start);
                }
            }
        }
        dirty.Clear();
    }
}
