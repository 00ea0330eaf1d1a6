using Silk.NET.OpenGL;

namespace Brimhold.Engine;

/// <summary>What the machine's graphics can do. Without a window the answers are those of the least that the client accepts.</summary>
public static class GraphicsFeatures
{
    public static bool TextureArrays => true;

    public static bool Instancing => true;

    public static bool ComputeShaders => false;

    public static int MaxTextureSize => Graphics.IsAvailable ? Gpu.Gl.GetInteger(GetPName.MaxTextureSize) : 1024;

    /// <summary>Whether cameras and passes can draw into targets of this format.</summary>
    public static bool CanDrawInto(TargetFormat format)
    {
        if (!Graphics.IsAvailable)
            return format == TargetFormat.Rgba8;
        // The driver may store another format than the one asked for, but it says whether drawing works.
        var probe = new RenderTarget(4, 4, format, false);
        var works = Framebuffers.IsComplete(probe);
        EngineObject.DestroyNow(probe);
        return works;
    }
}
