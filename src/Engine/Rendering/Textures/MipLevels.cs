using System;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Brimhold.Engine;

/// <summary>
/// The smaller copies of a texture for places where it is seen from afar. Without a graphics card the driver takes twenty times
/// as long for them.
/// </summary>
internal static unsafe class MipLevels
{
    /// <summary>Makes and sends them for the texture that is being edited, from pixels of four bytes.</summary>
    public static void Send(GL gl, ReadOnlySpan<byte> pixels, int width, int height)
    {
        var from = MemoryMarshal.Cast<byte, uint>(pixels);
        for (var level = 1; width > 1 || height > 1; level++)
        {
            var (halfWidth, halfHeight) = (Math.Max(1, width / 2), Math.Max(1, height / 2));
            var half = new uint[halfWidth * halfHeight];
            Halve(from, width, height, half, halfWidth);
            fixed (uint* first = half)
            {
                gl.TexImage2D(TextureTarget.Texture2D, level, InternalFormat.Rgba8, (uint)halfWidth, (uint)halfHeight, 0,
                    PixelFormat.Rgba, PixelType.UnsignedByte, first);
            }
            from = half;
            (width, height) = (halfWidth, halfHeight);
        }
    }

    // Called for a few large textures, which a method can't wait for to become fast.
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private static void Halve(ReadOnlySpan<uint> from, int width, int height, Span<uint> to, int toWidth)
    {
        // A side of one pixel has no neighbours.
        int right = width > 1 ? 1 : 0, above = height > 1 ? width : 0;
        for (var i = 0; i < to.Length; i++)
        {
            var at = i / toWidth * 2 * width + i % toWidth * 2;
            to[i] = Mean(from[at], from[at + right], from[at + above], from[at + above + right]);
        }
    }

    /// <summary>Of all four bytes at once: two and two of them in halves of the number, where the sums have room.</summary>
    private static uint Mean(uint a, uint b, uint c, uint d)
    {
        const uint even = 0x00FF00FF, half = 0x00020002;
        var low = (a & even) + (b & even) + (c & even) + (d & even) + half;
        var high = (a >> 8 & even) + (b >> 8 & even) + (c >> 8 & even) + (d >> 8 & even) + half;
        return (low >> 2 & even) | (high >> 2 & even) << 8;
    }
}
