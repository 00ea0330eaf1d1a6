using System;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Brimhold.Engine;

/// <summary>A corner as the shaders of effects read it. The colour must follow the position: both are written as one vector.</summary>
[StructLayout(LayoutKind.Sequential)]
internal struct QuadVertex(Vector3 position, Color32 color, Vector2 uv)
{
    public Vector3 Position = position;
    public Color32 Color = color;
    public Vector2 Uv = uv;
}

/// <summary>
/// Quads that look different in every frame and to every camera, such as particles and ribbons, written one after another into
/// a buffer that all share. Each stretch of them is a part of one mesh and lasts as long as the frame.
/// </summary>
internal sealed unsafe class QuadStream : IMeshStore
{
    private static readonly QuadStream shared = new();

    private readonly StreamBuffer<QuadVertex> vertices = new();
    private (int First, int Count)[] parts = new (int, int)[16];
    private int partCount, indexedQuads;
    private GpuHandle? vertexArray, indexBuffer;
    private (int Frame, int Generation) present;

    private QuadStream() => Mesh = new Mesh { Name = "Quads", Store = this, Flags = ObjectFlags.KeepWhenUnused };

    /// <summary>What cameras draw: the part that <see cref="Write"/> has returned.</summary>
    public static Mesh Quads => shared.Mesh;

    private Mesh Mesh { get; }

    /// <summary>Makes room for quads in world space, each with its corners lower left, upper left, upper right, lower right.</summary>
    /// <returns>the part of <see cref="Quads"/></returns>
    public static int Write(int count, out Span<QuadVertex> corners) => shared.Add(count, out corners);

    /// <summary>Shortens the part that was written last.</summary>
    public static void Shorten(int count) => shared.parts[shared.partCount - 1].Count = count;

    bool IMeshStore.Bind(int part, out int firstByte, out int count)
    {
        (firstByte, count) = part < partCount ? (parts[part].First * 6 * sizeof(int), parts[part].Count * 6) : (0, 0);
        if (count == 0)
            return false;
        vertices.Upload();
        if (vertexArray is not { IsValid: true })
            CreateArray();
        Gpu.BindVertexArray(vertexArray!.Id);
        if (indexedQuads < parts[part].First + parts[part].Count)
            WriteIndices();
        return true;
    }

    private int Add(int count, out Span<QuadVertex> corners)
    {
        if (present != (Time.FrameCount, Gpu.Generation))
        {
            present = (Time.FrameCount, Gpu.Generation);
            vertices.BeginFrame();
            partCount = 0;
        }
        if (partCount == parts.Length)
            Array.Resize(ref parts, partCount * 2);
        parts[partCount] = (vertices.Reserve(count * 4, out corners) / 4, count);
        return partCount++;
    }

    private void CreateArray()
    {
        vertexArray = new GpuHandle(GpuKind.VertexArray);
        indexBuffer = new GpuHandle(GpuKind.Buffer);
        indexedQuads = 0;
        var gl = Gpu.Gl;
        Gpu.BindVertexArray(vertexArray.Id);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, vertices.Id);
        var stride = (uint)sizeof(QuadVertex);
        gl.EnableVertexAttribArray((uint)VertexSlot.Position);
        gl.VertexAttribPointer((uint)VertexSlot.Position, 3, VertexAttribPointerType.Float, false, stride, null);
        gl.EnableVertexAttribArray((uint)VertexSlot.Color);
        gl.VertexAttribPointer((uint)VertexSlot.Color, 4, VertexAttribPointerType.UnsignedByte, true, stride, (void*)12);
        gl.EnableVertexAttribArray((uint)VertexSlot.Uv0);
        gl.VertexAttribPointer((uint)VertexSlot.Uv0, 2, VertexAttribPointerType.Float, false, stride, (void*)16);
        Copies.PointCurrentArray(0);
    }

    /// <summary>The triangles of all quads that the buffer has room for. They are the same in every frame.</summary>
    private void WriteIndices()
    {
        indexedQuads = vertices.Capacity / 4;
        var indices = new int[indexedQuads * 6];
        for (var i = 0; i < indices.Length; i++)
        {
            ReadOnlySpan<int> corners = [0, 1, 2, 2, 3, 0];
            indices[i] = i / 6 * 4 + corners[i % 6];
        }
        var gl = Gpu.Gl;
        gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, indexBuffer!.Id);
        gl.BufferData<int>(BufferTargetARB.ElementArrayBuffer, indices, BufferUsageARB.StaticDraw);
    }
}
