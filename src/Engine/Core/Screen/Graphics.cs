using System;
using Silk.NET.OpenGL;

namespace Brimhold.Engine;

/// <summary>The machine can't draw what the client needs: no OpenGL 3.3, or no window at all.</summary>
public sealed class GraphicsUnavailableException(string message) : Exception(message);

/// <summary>The window's drawing context and the frame that is being drawn. Main thread only.</summary>
public static class Graphics
{
    private static GL? gl;

    /// <summary>false on a host that was started without graphics.</summary>
    public static bool IsAvailable => gl is not null;

    public static GL Gl => gl ?? throw new InvalidOperationException("This host was started without graphics");

    /// <summary>Takes the finished picture: colour, depth and stencil, as large as the screen.</summary>
    internal static RenderTarget Target { get; private set; } = null!;

    public static int Width { get; private set; }

    public static int Height { get; private set; }

    /// <summary>Lets a native library use the drawing context at once.</summary>
    /// <param name="function">Takes one 32-bit number and gives nothing back.</param>
    [HiddenFromScripts]
    public static unsafe void CallNative(nint function, int number)
    {
        Gpu.Forget();
        ((delegate* unmanaged[Cdecl]<int, void>)function)(number);
        Gpu.Forget();
    }

    internal static void Open(GL context, int width, int height)
    {
        gl = context;
        Resize(width, height);
    }

    internal static void Resize(int width, int height)
    {
        if (gl is null || (width == Width && height == Height))
            return;
        EngineObject.DestroyNow(Target);
        TargetPool.ScreenResized();
        SoftwareRenderer.GiveMemoryBack();
        (Width, Height) = (width, height);
        Target = new RenderTarget(width, height) { Name = "Screen" };
    }

    /// <summary>Copies the finished picture to the window, whose back buffer has the same size.</summary>
    internal static void CopyToWindow()
    {
        var context = Gl;
        context.BindFramebuffer(FramebufferTarget.ReadFramebuffer, Framebuffers.Of(Target));
        context.BindFramebuffer(FramebufferTarget.DrawFramebuffer, 0);
        context.Disable(EnableCap.ScissorTest);
        context.BlitFramebuffer(0, 0, Width, Height, 0, 0, Width, Height, ClearBufferMask.ColorBufferBit, BlitFramebufferFilter.Nearest);
        Gpu.Forget();
    }

    internal static unsafe Picture ReadFrame()
    {
        var pixels = new Color32[Width * Height];
        Gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, Framebuffers.Of(Target));
        Gl.PixelStore(PixelStoreParameter.PackAlignment, 1);
        fixed (Color32* first = pixels)
            Gl.ReadPixels(0, 0, (uint)Width, (uint)Height, PixelFormat.Rgba, PixelType.UnsignedByte, first);
        Gpu.Forget();
        return new Picture(Width, Height, pixels);
    }

    internal static void Close()
    {
        if (gl is not null)
            EngineObject.DestroyNow(Target);
        Width = Height = 0;
        gl = null;
    }
}
