/*
 * Ties each pixel format to its byte size, its OpenGL upload triple and its conversion to and from
 * Color. These views describe the same bytes, so a new format needs a matching case in each switch
 * and in Write, or it falls into the four-byte default. Alpha8 and R8 are stored alike and differ
 * only in which channel Read, Write and ApplySwizzle attach to the single byte. Render target
 * formats have a table of their own and share only the method name.
 */
using System;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Brimhold.Engine;

public enum TextureFormat
{
    /// <summary>Four 8-bit channels.</summary>
    Rgba8,
    /// <summary>One 8-bit channel that is read as red.</summary>
    R8,
    /// <summary>One 8-bit channel that is read as the alpha of white.</summary>
    Alpha8,
    /// <summary>
    /// Two 8-bit channels, red then green; Read gives blue as 0.
    /// </summary>
    Rg8,
    /// <summary>Four half floats.</summary>
    RgbaHalf,
}

/// <summary>What each format means in memory and to the graphics library.</summary>
internal static class TextureFormats
{
    /// <summary>
    /// Bytes per pixel, which is also the least that Read and Write need in their span: RgbaHalf
    /// takes 4 channels of 2 bytes, so 8.
    /// </summary>
    public static int PixelSize(this TextureFormat format) => format switch
    {
        TextureFormat.R8 or TextureFormat.Alpha8 => 1,
        TextureFormat.Rg8 => 2,
        TextureFormat.RgbaHalf => 8,
        _ => 4,
    };

    /// <summary>
    /// Alpha8 uploads as plain red, so a texture of that format shows as white with alpha only once
    /// ApplySwizzle has run on it.
    /// </summary>
    public static (InternalFormat Inside, PixelFormat Layout, PixelType Type) ToGl(this TextureFormat format) => format switch
    {
        TextureFormat.R8 or TextureFormat.Alpha8 => (InternalFormat.R8, PixelFormat.Red, PixelType.UnsignedByte),
        TextureFormat.Rg8 => (InternalFormat.RG8, PixelFormat.RG, PixelType.UnsignedByte),
        TextureFormat.RgbaHalf => (InternalFormat.Rgba16f, PixelFormat.Rgba, PixelType.HalfFloat),
        _ => (InternalFormat.Rgba8, PixelFormat.Rgba, PixelType.UnsignedByte),
    };

    public static (InternalFormat Inside, PixelFormat Layout, PixelType Type) ToGl(this TargetFormat format) => format switch
    {
        TargetFormat.Rgb565 => (InternalFormat.Rgb565, PixelFormat.Rgb, PixelType.UnsignedShort565),
        TargetFormat.Rgba4 => (InternalFormat.Rgba4, PixelFormat.Rgba, PixelType.UnsignedShort4444),
        TargetFormat.RgbaHalf => (InternalFormat.Rgba16f, PixelFormat.Rgba, PixelType.HalfFloat),
        TargetFormat.RgbaFloat => (InternalFormat.Rgba32f, PixelFormat.Rgba, PixelType.Float),
        TargetFormat.RHalf => (InternalFormat.R16f, PixelFormat.Red, PixelType.HalfFloat),
        TargetFormat.RFloat => (InternalFormat.R32f, PixelFormat.Red, PixelType.Float),
        _ => (InternalFormat.Rgba8, PixelFormat.Rgba, PixelType.UnsignedByte),
    };

    /// <summary>
    /// Sets state on the texture bound to the target, so the right one must be bound first. For
    /// Alpha8 a stored 128 is then sampled as (1, 1, 1, 0.5).
    /// </summary>
    public static void ApplySwizzle(this TextureFormat format, GL gl, TextureTarget target)
    {
        var white = format == TextureFormat.Alpha8;
        gl.TexParameter(target, TextureParameterName.TextureSwizzleR, (int)(white ? GLEnum.One : GLEnum.Red));
        gl.TexParameter(target, TextureParameterName.TextureSwizzleG, (int)(white ? GLEnum.One : GLEnum.Green));
        gl.TexParameter(target, TextureParameterName.TextureSwizzleB, (int)(white ? GLEnum.One : GLEnum.Blue));
        gl.TexParameter(target, TextureParameterName.TextureSwizzleA, (int)(white ? GLEnum.Red : GLEnum.Alpha));
    }

    /// <summary>
    /// The span starts at the pixel itself; a span too short for the format throws on the index.
    /// </summary>
    public static Color Read(this TextureFormat format, ReadOnlySpan<byte> at)
    {
        switch (format)
        {
            case TextureFormat.R8:
                return new Color(at[0] / 255f, 0, 0);
            case TextureFormat.Alpha8:
                return new Color(1, 1, 1, at[0] / 255f);
            case TextureFormat.Rg8:
                return new Color(at[0] / 255f, at[1] / 255f, 0);
            case TextureFormat.RgbaHalf:
                var halves = MemoryMarshal.Cast<byte, Half>(at);
                return new Color((float)halves[0], (float)halves[1], (float)halves[2], (float)halves[3]);
            default:
                return new Color32(at[0], at[1], at[2], at[3]);
        }
    }

    public static void Write(this TextureFormat format, Span<byte> at, Color color)
    {
        if (format == TextureFormat.RgbaHalf)
        {
            var halves = MemoryMarshal.Cast<byte, Half>(at);
            (halves[0], halves[1], halves[2], halves[3]) = ((Half)color.r, (Half)color.g, (Half)color.b, (Half)color.a);
            return;
        }
        Color32 bytes = color;
        at[0] = format == TextureFormat.Alpha8 ? bytes.a : bytes.r;
        // Rgba8 passes through here too: it writes green now, then blue and alpha after the early
        // return that ends the smaller formats.
        if (format is TextureFormat.Rg8 or TextureFormat.Rgba8)
            at[1] = bytes.g;
        if (format != TextureFormat.Rgba8)
            return;
        at[2] = bytes.b;
        at[3] = bytes.a;
    }
}
