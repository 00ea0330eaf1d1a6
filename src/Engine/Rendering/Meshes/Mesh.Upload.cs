/*
 * Turns a mesh's channels and triangle lists into OpenGL buffers on demand. Setters leave the
 * buffers alone and raise verticesStale or indicesStale; the next Bind creates missing handles,
 * lets Upload send what is stale, and returns the byte offset and index count for the draw call.
 * Vertices go out woven together through the shared scratch array or, for dynamic meshes whose
 * channels allow it, one channel after another straight from their arrays. Read IndexType after
 * Bind, since an upload may change the width of the indices.
 */
using System;
using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Brimhold.Engine;

// The mesh's copy in graphics memory: vertices one after another with all they carry, and one index buffer for all parts.
public sealed unsafe partial class Mesh
{
    /// <summary>
    /// Shared by all meshes so that no two uploads get the same number. It is raised before use,
    /// which keeps 0 free for "not drawn yet".
    /// </summary>
    private static int lastVersion;
    /// <summary>
    /// Shared by all uploads and not cleared between them: whoever asks for room must overwrite
    /// what it sends, and be done with it before the next call of Scratch.
    /// </summary>
    private static byte[] scratch = new byte[1 << 16];

    private bool verticesStale = true, indicesStale = true;
    private GpuHandle? vertexArray, vertexBuffer, indexBuffer;
    /// <summary>The layout of a mesh whose channels lie one behind the other.</summary>
    private const int ChannelsKey = -2;

    /// <summary>
    /// What the vertex array's attributes point at now: -1 for nothing yet, ChannelsKey, or a
    /// Layout.Key. Those keys are never negative, so the three can't be confused.
    /// </summary>
    private int layoutKey = -1;
    private bool wideIndices, hasWrongCorners;
    private (int Start, int Count)[] parts = [];

    /// <summary>Canvases and effects keep their vertices themselves.</summary>
    internal IMeshStore? Store { get; init; }

    /// <summary>
    /// A store has to supply 32-bit indices, because wideIndices only describes this mesh's own
    /// index buffer.
    /// </summary>
    internal DrawElementsType IndexType => wideIndices || Store is not null ? DrawElementsType.UnsignedInt : DrawElementsType.UnsignedShort;

    /// <summary>Another number for every shape that any mesh has had; 0 while this one has changes that nobody has drawn yet.</summary>
    internal int Version
    {
        get => verticesStale || indicesStale || Store is not null ? 0 : field;
        private set;
    }

    /// <summary>Brings the copy up to date and makes the mesh the current one.</summary>
    /// <returns>false when the part has nothing to draw</returns>
    internal bool Bind(int subMesh, out int firstByte, out int count)
    {
        if (Store is not null)
            return Store.Bind(subMesh, out firstByte, out count);
        if (vertexArray is not { IsValid: true })
        {
            vertexArray = new GpuHandle(GpuKind.VertexArray);
            vertexBuffer = new GpuHandle(GpuKind.Buffer);
            indexBuffer = new GpuHandle(GpuKind.Buffer);
            // New buffers are empty and a new vertex array has no attributes set, so everything is
            // sent again. Without the reset of layoutKey, an unchanged layout would skip the
            // pointing.
            verticesStale = indicesStale = true;
            layoutKey = -1;
        }
        if (verticesStale || indicesStale)
            Upload();
        else
            steadyDraws++;
        // The cast turns a negative part into a huge number, so one comparison covers both ends.
        if ((uint)subMesh >= (uint)parts.Length || parts[subMesh].Count == 0)
        {
            firstByte = count = 0;
            return false;
        }
        Gpu.BindVertexArray(vertexArray.Id);
        // Draw calls want bytes, not indices: a part that starts at index 300 lies at byte 600
        // with 16-bit indices and at 1200 with 32-bit ones.
        firstByte = parts[subMesh].Start * (wideIndices ? 4 : 2);
        count = parts[subMesh].Count;
        return true;
    }

    protected override void OnRelease()
    {
        DropForms();
        vertexArray?.Free();
        vertexBuffer?.Free();
        indexBuffer?.Free();
    }

    private void Upload()
    {
        DropForms();
        // Must come before the buffers are bound: the vertex array records both its attributes and
        // its index buffer, which would otherwise end up in whichever array was current.
        Gpu.BindVertexArray(vertexArray!.Id);
        if (verticesStale)
            UploadVertices();
        if (indicesStale)
            UploadIndices();
        verticesStale = indicesStale = false;
        stretchesStale = true;
        Version = ++lastVersion;
    }

    /// <summary>
    /// Sends the interleaved form unless SendChannels could do the job. Short channels are
    /// stretched by Fill, so each channel that is present covers every vertex.
    /// </summary>
    private void UploadVertices()
    {
        if (IsDynamic && SendChannels())
            return;
        var gl = Gpu.Gl;
        var count = positions.Count;
        var layout = GetLayout();
        var size = layout.Stride * count;
        var bytes = Scratch(size);
        fixed (byte* to = bytes)
        {
            Fill(to, layout.Stride, MemoryMarshal.AsBytes(positions.Span), 12, count);
            Fill(to + layout.Normal, layout.Stride, MemoryMarshal.AsBytes(normals.Span), 12, count);
            Fill(to + layout.Tangent, layout.Stride, MemoryMarshal.AsBytes(tangents.Span), 16, count);
            Fill(to + layout.Color, layout.Stride, MemoryMarshal.AsBytes(colors.Span), 4, count);
            for (var i = 0; i < UvChannels; i++)
                Fill(to + layout.Uv[i], layout.Stride, MemoryMarshal.AsBytes(Uv(i).Numbers.Span), Uv(i).Width * 4, count);
            Fill(to + layout.GroupPlace, layout.Stride, MemoryMarshal.AsBytes(groupPlaces.Span), 4, count);
            gl.BindBuffer(BufferTargetARB.ArrayBuffer, vertexBuffer!.Id);
            gl.BufferData(BufferTargetARB.ArrayBuffer, (nuint)size, to, BufferUsageARB.StaticDraw);
        }
        // The attributes depend only on the layout and the buffer's name. BufferData replaces the
        // contents under the same name, so with an equal key the old pointers still hold.
        if (layoutKey == layout.Key)
            return;
        layoutKey = layout.Key;
        Point(gl, VertexSlot.Position, 3, VertexAttribPointerType.Float, layout.Stride, 0);
        Point(gl, VertexSlot.Normal, normals.Count > 0 ? 3 : 0, VertexAttribPointerType.Float, layout.Stride, layout.Normal);
        Point(gl, VertexSlot.Tangent, tangents.Count > 0 ? 4 : 0, VertexAttribPointerType.Float, layout.Stride, layout.Tangent);
        Point(gl, VertexSlot.Color, colors.Count > 0 ? 4 : 0, VertexAttribPointerType.UnsignedByte, layout.Stride, layout.Color);
        for (var i = 0; i < UvChannels; i++)
        {
            Point(gl, VertexSlot.Uv0 + (uint)i, Uv(i).Numbers.Count > 0 ? Uv(i).Width : 0, VertexAttribPointerType.Float,
                layout.Stride, layout.Uv[i]);
        }
        Point(gl, VertexSlot.GroupPlace, groupPlaces.Count > 0 ? 1 : 0, VertexAttribPointerType.Float, layout.Stride, layout.GroupPlace);
        Copies.PointCurrentArray(0);
    }

    /// <summary>Each channel as it is, one behind the other. Weaving them together vertex by vertex would take longer than all the rest.</summary>
    /// <returns>false when a channel is too short for that</returns>
    private bool SendChannels()
    {
        var count = positions.Count;
        var layout = GetLayout();
        // Group places have no Send below, so a mesh that has them takes the interleaved way. A
        // channel longer than the positions is refused as well.
        if (!IsFull(normals.Count) || !IsFull(tangents.Count) || !IsFull(colors.Count) || groupPlaces.Count > 0)
            return false;
        for (var i = 0; i < UvChannels; i++)
        {
            if (Uv(i).Width > 0 && !IsFull(Uv(i).Numbers.Count / Uv(i).Width))
                return false;
        }
        var gl = Gpu.Gl;
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, vertexBuffer!.Id);
        // Reserves new storage without filling it, so the driver need not wait for draws that
        // still read the old one. The size fits exactly, since each channel is either full or
        // absent: 100 vertices with normals and colours take 28 * 100 = 2800 bytes, with normals
        // from 1200 and colours from 2400.
        gl.BufferData(BufferTargetARB.ArrayBuffer, (nuint)(layout.Stride * count), null, BufferUsageARB.StreamDraw);
        var at = 0;
        Send(gl, MemoryMarshal.AsBytes(positions.Span), VertexSlot.Position, 3, ref at);
        Send(gl, MemoryMarshal.AsBytes(normals.Span), VertexSlot.Normal, 3, ref at);
        Send(gl, MemoryMarshal.AsBytes(tangents.Span), VertexSlot.Tangent, 4, ref at);
        Send(gl, MemoryMarshal.AsBytes(colors.Span), VertexSlot.Color, 4, ref at);
        for (var i = 0; i < UvChannels; i++)
            Send(gl, MemoryMarshal.AsBytes(Uv(i).Numbers.Span), VertexSlot.Uv0 + (uint)i, Uv(i).Width, ref at);
        // Channel offsets move with the vertex count, so Send points them at every upload. The
        // slots for copies don't depend on it and are set only on the change to this arrangement.
        if (layoutKey != ChannelsKey)
            Copies.PointCurrentArray(0);
        layoutKey = ChannelsKey;
        return true;

        bool IsFull(int length) => length == 0 || length == count;
    }

    /// <summary>
    /// Appends a channel at the running offset and points its slot there. An absent channel
    /// switches its slot off and takes no room.
    /// </summary>
    private static void Send(GL gl, ReadOnlySpan<byte> channel, VertexSlot slot, int width, ref int at)
    {
        var type = slot == VertexSlot.Color ? VertexAttribPointerType.UnsignedByte : VertexAttribPointerType.Float;
        Point(gl, slot, channel.IsEmpty ? 0 : width, type, 0, at);
        if (channel.IsEmpty)
            return;
        gl.BufferSubData(BufferTargetARB.ArrayBuffer, at, channel);
        at += channel.Length;
    }

    private static void Point(GL gl, VertexSlot slot, int width, VertexAttribPointerType type, int stride, int offset)
    {
        if (width == 0)
        {
            gl.DisableVertexAttribArray((uint)slot);
            return;
        }
        gl.EnableVertexAttribArray((uint)slot);
        // Bytes are normalized, so a colour's 255 reaches the shader as 1. A stride of 0 means
        // tightly packed entries. The offset counts from the start of the buffer bound to
        // ArrayBuffer at this moment.
        gl.VertexAttribPointer((uint)slot, width, type, type == VertexAttribPointerType.UnsignedByte, (uint)stride, (void*)offset);
    }

    /// <summary>Spreads one channel over the vertices; where it is shorter than they are, its last entry is repeated.</summary>
    private static void Fill(byte* to, int stride, ReadOnlySpan<byte> from, int width, int count)
    {
        if (from.Length == 0 || width == 0)
            return;
        // With 4 vertices and 2 colours, 2 are spread from the source; vertices 2 and 3 then copy
        // what was just written to vertex 1.
        var given = Math.Min(count, from.Length / width);
        fixed (byte* source = from)
        {
            switch (width)
            {
                case 4: Spread<int>(to, stride, source, given); break;
                case 8: Spread<long>(to, stride, source, given); break;
                case 12: Spread<Vector3>(to, stride, source, given); break;
                default: Spread<Vector4>(to, stride, source, given); break;
            }
        }
        for (var i = given; i < count; i++)
            System.Buffer.MemoryCopy(to + (long)(given - 1) * stride, to + (long)i * stride, width, width);
    }

    /// <summary>
    /// Copies whole values of a fixed size. Unaligned access is needed because a vertex's stride
    /// and offsets are only multiples of 4.
    /// </summary>
    private static void Spread<T>(byte* to, int stride, byte* from, int count) where T : unmanaged
    {
        for (var i = 0; i < count; i++)
        {
            Unsafe.WriteUnaligned(to, Unsafe.ReadUnaligned<T>(from));
            to += stride;
            from += sizeof(T);
        }
    }

    private void UploadIndices()
    {
        var total = 0;
        if (parts.Length != triangles.Length)
            parts = new (int, int)[triangles.Length];
        for (var i = 0; i < triangles.Length; i++)
        {
            parts[i] = (total, triangles[i].Count);
            total += triangles[i].Count;
        }
        // Without vertices every part gets a count of 0, so Bind reports nothing to draw even if
        // triangles are left.
        if (positions.Count == 0)
            Array.Clear(parts);
        // 65536 vertices still fit 16 bits, as the highest index is 65535; one more needs 32.
        wideIndices = positions.Count > ushort.MaxValue + 1;
        var size = total * (wideIndices ? 4 : 2);
        var bytes = Scratch(size);
        var wrong = 0;
        for (var i = 0; i < triangles.Length; i++)
        {
            if (wideIndices)
                wrong += Narrow(triangles[i].Span, MemoryMarshal.Cast<byte, uint>(bytes)[parts[i].Start..]);
            else
                wrong += Narrow(triangles[i].Span, MemoryMarshal.Cast<byte, ushort>(bytes)[parts[i].Start..]);
        }
        hasWrongCorners = wrong > 0;
        if (wrong > 0)
            EngineLog.Error($"Mesh \"{Name}\": {wrong} triangle corners name vertices beyond the {positions.Count} there are");
        var gl = Gpu.Gl;
        gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, indexBuffer!.Id);
        fixed (byte* from = bytes)
            gl.BufferData(BufferTargetARB.ElementArrayBuffer, (nuint)size, from, BufferUsageARB.StaticDraw);
    }

    /// <returns>how many corners were out of range; they become vertex 0, because a driver may crash on them</returns>
    private int Narrow<T>(ReadOnlySpan<int> from, Span<T> to) where T : unmanaged, IBinaryInteger<T>
    {
        var wrong = 0;
        var limit = (uint)positions.Count;
        for (var i = 0; i < from.Length; i++)
        {
            // A negative index becomes a huge one here and fails the same test as one that is too
            // high.
            var index = (uint)from[i];
            if (index >= limit)
            {
                index = 0;
                wrong++;
            }
            // Loses nothing: 16 bits are chosen only when all valid indices fit.
            to[i] = T.CreateTruncating(index);
        }
        return wrong;
    }

    private static Span<byte> Scratch(int size)
    {
        // At least doubles, so that slowly growing meshes don't allocate each time: from 65536
        // bytes, a request for 70000 gets 131072. The old contents are dropped.
        if (scratch.Length < size)
            scratch = new byte[Math.Max(size, scratch.Length * 2)];
        return scratch.AsSpan(0, size);
    }

    /// <summary>
    /// Positions come first and are always there, so the stride starts at 12 and they have no digit
    /// in the key. Absent channels take no bytes but still add a 0 digit.
    /// </summary>
    private Layout GetLayout()
    {
        var layout = new Layout { Stride = 12 };
        layout.Normal = layout.Take(normals.Count > 0 ? 12 : 0);
        layout.Tangent = layout.Take(tangents.Count > 0 ? 16 : 0);
        layout.Color = layout.Take(colors.Count > 0 ? 4 : 0);
        for (var i = 0; i < UvChannels; i++)
            layout.Uv[i] = layout.Take(Uv(i).Numbers.Count > 0 ? Uv(i).Width * 4 : 0);
        layout.GroupPlace = layout.Take(groupPlaces.Count > 0 ? 4 : 0);
        return layout;
    }

    /// <summary>Where each channel lies within a vertex, in bytes.</summary>
    private struct Layout
    {
        public int Stride, Normal, Tangent, Color, GroupPlace;
        public UvOffsets Uv;
        /// <summary>Tells layouts apart: one digit for the width of each channel.</summary>
        public int Key;

        public int Take(int width)
        {
            var at = Stride;
            Stride += width;
            // Widths are 0 to 4 numbers, hence base 5. Normals and a two-number Uv0 give offsets
            // 12 and 24, a stride of 32 and the digits 3 0 0 2 0 0 0 0.
            Key = Key * 5 + width / 4;
            return at;
        }
    }

    /// <summary>
    /// Keeps the offsets inside the struct, so working out a layout allocates no array. The
    /// attribute demands exactly one field.
    /// </summary>
    [InlineArray(UvChannels)]
    private struct UvOffsets
    {
        private int first;
    }
}
