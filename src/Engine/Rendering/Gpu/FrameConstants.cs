using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Brimhold.Engine;

/// <summary>What all shaders know of the view that is being drawn; the block <c>Frame</c> of <c>engine.glsl</c>, field by field.</summary>
[StructLayout(LayoutKind.Sequential)]
internal unsafe struct FrameConstants
{
    public Matrix4x4 ViewProjection;
    public Matrix4x4 View;
    public Matrix4x4 Projection;
    public SunShadows Shadows;
    /// <summary>w: 1 for a parallel projection.</summary>
    public Vector4 CameraPosition;
    /// <summary>w: far plane.</summary>
    public Vector4 CameraForward;
    /// <summary>Game time, unscaled time, frame delta.</summary>
    public Vector4 Times;
    /// <summary>Width, height and one pixel of them.</summary>
    public Vector4 TargetSize;
    /// <summary>Towards the sun.</summary>
    public Vector4 SunDirection;
    public Vector4 SunColor;
    public Vector4 AmbientSky;
    public Vector4 AmbientSide;
    public Vector4 AmbientGround;
    /// <summary>w: 0 without fog, else <see cref="FogMode"/>.</summary>
    public Vector4 FogColor;
    /// <summary>End and 1 / (end - start), or density.</summary>
    public Vector4 FogRange;

    private static GpuHandle? buffer;

    public readonly void Upload()
    {
        var gl = Gpu.Gl;
        if (buffer is not { IsValid: true })
            buffer = new GpuHandle(GpuKind.Buffer);
        gl.BindBufferBase(BufferTargetARB.UniformBuffer, ShaderProgram.FrameBinding, buffer.Id);
        // New memory each time: draws under way still read the last one.
        fixed (FrameConstants* from = &this)
            gl.BufferData(BufferTargetARB.UniformBuffer, (nuint)Unsafe.SizeOf<FrameConstants>(), from, BufferUsageARB.StreamDraw);
    }
}

/// <summary>How shaders find out whether the sun reaches a place.</summary>
[StructLayout(LayoutKind.Sequential)]
internal struct SunShadows
{
    /// <summary>From the world to the cascade's part of the depth texture, 0 to 1.</summary>
    public Four<Matrix4x4> FromWorld;
    /// <summary>Distances from the camera at which the cascades end.</summary>
    public Four<float> Ends;
    /// <summary>In the world.</summary>
    public Four<float> TexelSizes;
    /// <summary>Strength, one texel, distance at which shadows end, offset towards the sun in texels.</summary>
    public Vector4 Settings;

    public void Repeat(int index)
    {
        FromWorld[index] = FromWorld[index - 1];
        Ends[index] = Ends[index - 1];
        TexelSizes[index] = TexelSizes[index - 1];
    }

    [InlineArray(4)]
    public struct Four<T>
    {
        private T first;
    }
}
