using System;
using Silk.NET.OpenGL;

namespace Brimhold.Engine;

/// <summary>
/// What the copies of a draw bring along: their matrices, as vertex attributes, and values of their own, in a buffer texture.
/// A matrix goes up as it is. Its last row is always (0, 0, 0, 1) for a placement, so the shaders take the last number
/// as a flag: 0 = receives no shadows.
/// </summary>
internal static unsafe class Copies
{
    /// <summary>The texture units after those that a shader may use itself.</summary>
    public const int ValuesUnit = 15, MatricesUnit = 14;

    private const int MatrixSize = 64;

    private static readonly StreamBuffer<Matrix4x4> matrixStream = new();
    private static readonly StreamBuffer<Vector4> valueStream = new();
    private static readonly BufferTexture valuesTexture = new(ValuesUnit, SizedInternalFormat.Rgba32ui);
    private static readonly BufferTexture matricesTexture = new(MatricesUnit, SizedInternalFormat.Rgba32f);

    public static void BeginFrame()
    {
        matrixStream.BeginFrame();
        valueStream.BeginFrame();
    }

    /// <summary>Whether shaders can look up matrices by number, which groups of small meshes need.</summary>
    public static bool MatricesCanBeRead => matrixStream.Capacity * 4 <= Gpu.MaxBufferTexels;

    /// <returns>the number of the first copy, for <see cref="PointCurrentArray"/> or the draw's base instance</returns>
    public static int Reserve(int count, out Span<Matrix4x4> matrices) => matrixStream.Reserve(count, out matrices);

    /// <summary>Shortens what was reserved last.</summary>
    public static void GiveBack(int count) => matrixStream.GiveBack(count);

    public static ReadOnlySpan<Matrix4x4> Written(int first, int count) => matrixStream.Written(first, count);

    /// <returns>the place that the shader adds to its own copy's number</returns>
    public static int ReserveValues(int count, out Span<Vector4> values) => valueStream.Reserve(count, out values);

    public static void Upload()
    {
        matrixStream.Upload();
        valueStream.Upload();
    }

    /// <summary>Lets the current vertex array read its copies from the given one on.</summary>
    public static void PointCurrentArray(int first)
    {
        var gl = Gpu.Gl;
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, matrixStream.Id);
        for (var column = 0u; column < 4; column++)
        {
            var slot = (uint)VertexSlot.Instance + column;
            gl.EnableVertexAttribArray(slot);
            gl.VertexAttribPointer(slot, 4, VertexAttribPointerType.Float, false, MatrixSize, (void*)((nint)first * MatrixSize + column * 16));
            gl.VertexAttribDivisor(slot, 1);
        }
    }

    // As integers, because packed halves may form numbers that the card would flush to zero.
    public static void BindValues() => valuesTexture.Bind(valueStream.Id, valueStream.Capacity);

    public static void BindMatrices() => matricesTexture.Bind(matrixStream.Id, matrixStream.Capacity);

    /// <summary>Lets shaders read a buffer by place.</summary>
    private sealed class BufferTexture(int unit, SizedInternalFormat format)
    {
        private GpuHandle? texture;
        private int attached;

        public void Bind(uint buffer, int capacity)
        {
            if (texture is not { IsValid: true })
            {
                texture = new GpuHandle(GpuKind.Texture);
                attached = 0;
            }
            if (attached != capacity)
            {
                attached = capacity;
                Gpu.EditTexture(TextureTarget.TextureBuffer, texture.Id);
                Gpu.Gl.TexBuffer(TextureTarget.TextureBuffer, format, buffer);
            }
            Gpu.BindTexture(unit, TextureTarget.TextureBuffer, texture.Id);
        }
    }
}
