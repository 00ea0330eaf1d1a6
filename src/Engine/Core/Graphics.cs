/*
 * Owns the OpenGL context and an offscreen target that takes each frame before the window shows
 * it. Open stores the context and lets Resize build the target, which stays bound so that later
 * drawing lands in it. CopyToWindow blits the picture to the window and binds the target again,
 * while ReadFrame copies the same pixels into memory. Close frees the target while the context is
 * still known, then forgets both.
 */
using System;
using Silk.NET.OpenGL;

namespace Brimhold.Engine;

/// <summary>The machine can't draw what the client needs: no OpenGL 3.3, or no window at all.</summary>
public sealed class GraphicsUnavailableException(string message) : Exception(message);

/// <summary>The window's drawing context and the frame that is being drawn. Main thread only.</summary>
public static class Graphics
{
    /// <summary>
    /// Null before Open and after Close; Resize and FreeTarget then do nothing, while Gl throws.
    /// </summary>
    private static GL? gl;

    /// <summary>false on a host that was started without graphics.</summary>
    public static bool IsAvailable => gl is not null;

    public static GL Gl => gl ?? throw new InvalidOperationException("This host was started without graphics");

    /// <summary>The frame buffer object that takes the finished picture: colour, depth and stencil, as large as the screen.</summary>
    public static uint FrameBuffer { get; private set; }

    public static int Width { get; private set; }

    public static int Height { get; private set; }

    /// <summary>
    /// Names of the target's two attachments, valid only while FrameBuffer is not 0.
    /// </summary>
    private static uint color, depthStencil;

    internal static void Open(GL context, int width, int height)
    {
        gl = context;
        Resize(width, height);
    }

    internal static unsafe void Resize(int width, int height)
    {
        // An unchanged size keeps the target and its picture; any other size starts again with a
        // black one.
        if (gl is null || (width == Width && height == Height))
            return;
        FreeTarget();
        (Width, Height) = (width, height);
        FrameBuffer = gl.GenFramebuffer();
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, FrameBuffer);
        color = gl.GenTexture();
        gl.BindTexture(TextureTarget.Texture2D, color);
        gl.TexImage2D(TextureTarget.Texture2D, 0, InternalFormat.Rgba8, (uint)width, (uint)height, 0, PixelFormat.Rgba, PixelType.UnsignedByte, null);
        // The texture has a single level, and OpenGL's default minifying filter expects mipmaps,
        // without which the texture would be incomplete.
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, (int)TextureMinFilter.Linear);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMagFilter, (int)TextureMagFilter.Linear);
        gl.BindTexture(TextureTarget.Texture2D, 0);
        gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, color, 0);
        depthStencil = gl.GenRenderbuffer();
        gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, depthStencil);
        gl.RenderbufferStorage(RenderbufferTarget.Renderbuffer, InternalFormat.Depth24Stencil8, (uint)width, (uint)height);
        gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, FramebufferAttachment.DepthStencilAttachment, RenderbufferTarget.Renderbuffer, depthStencil);
        gl.Viewport(0, 0, (uint)width, (uint)height);
        gl.ClearColor(0, 0, 0, 1);
        // New storage has undefined contents, so it is cleared before anything can show or read
        // it.
        gl.Clear(ClearBufferMask.ColorBufferBit | ClearBufferMask.DepthBufferBit | ClearBufferMask.StencilBufferBit);
    }

    /// <summary>Copies the finished picture to the window, whose back buffer has the same size.</summary>
    internal static void CopyToWindow()
    {
        var context = Gl;
        context.BindFramebuffer(FramebufferTarget.ReadFramebuffer, FrameBuffer);
        context.BindFramebuffer(FramebufferTarget.DrawFramebuffer, 0);
        // A scissor rectangle left on by earlier drawing would clip the blit. The test stays off
        // afterwards.
        context.Disable(EnableCap.ScissorTest);
        context.BlitFramebuffer(0, 0, Width, Height, 0, 0, Width, Height, ClearBufferMask.ColorBufferBit, BlitFramebufferFilter.Nearest);
        // Binds both the read and the draw side again; otherwise the next draw calls would go
        // straight to the window.
        context.BindFramebuffer(FramebufferTarget.Framebuffer, FrameBuffer);
    }

    internal static unsafe Picture ReadFrame()
    {
        var pixels = new Color32[Width * Height];
        Gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, FrameBuffer);
        // Rows must follow each other without padding to fit Width * Height pixels: 3 pixels take
        // 12 bytes, which an alignment of 8 would stretch to 16.
        Gl.PixelStore(PixelStoreParameter.PackAlignment, 1);
        // OpenGL starts with the bottom row, so pixels[0] is the lower left corner.
        fixed (Color32* first = pixels)
            Gl.ReadPixels(0, 0, (uint)Width, (uint)Height, PixelFormat.Rgba, PixelType.UnsignedByte, first);
        return new Picture(Width, Height, pixels);
    }

    internal static void Close()
    {
        FreeTarget();
        // With the old size kept, a later Open at that size would return early from Resize and
        // have no target.
        Width = Height = 0;
        gl = null;
    }

    private static void FreeTarget()
    {
        // 0 marks that no target exists, so freeing twice is harmless.
        if (gl is null || FrameBuffer == 0)
            return;
        gl.DeleteFramebuffer(FrameBuffer);
        gl.DeleteTexture(color);
        gl.DeleteRenderbuffer(depthStencil);
        FrameBuffer = 0;
    }
}
