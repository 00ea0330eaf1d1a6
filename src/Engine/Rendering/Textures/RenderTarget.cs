/*
 * Holds the colour and depth textures that drawing goes into and that shaders may sample
 * afterwards. A TargetDescription fixes size and format for the target's life; the textures
 * themselves are made by Create when GlId, ColorId or DepthId is first read. GlId gives the one
 * texture to be sampled, with filter and wrap applied, while the other two give the plain names.
 * On release both are freed, after Framebuffers has been told to forget them.
 */
using System;
using Silk.NET.OpenGL;

namespace Brimhold.Engine;

/// <summary>What a pixel of a target holds.</summary>
public enum TargetFormat
{
    Rgba8,
    Rgb565,
    Rgba4,
    /// <summary>Half floats: brighter than white is possible.</summary>
    RgbaHalf,
    RgbaFloat,
    RHalf,
    RFloat,
    /// <summary>No colours at all: the texture shows the depth.</summary>
    Depth,
    /// <summary>Depth that shaders compare with, as for shadows.</summary>
    Shadow,
}

/// <summary>Size and kind of a target; the pool finds targets by it.</summary>
public readonly record struct TargetDescription(int Width, int Height, TargetFormat Format = TargetFormat.Rgba8, bool HasDepth = true, int Samples = 1)
{
    /// <summary>
    /// Counts in the record's equality like the positional members, so two descriptions that differ
    /// only in the filter are not equal.
    /// </summary>
    public TextureFilter Filter { get; init; } = TextureFilter.Linear;

    /// <summary>The same kind of target at another size, never smaller than one pixel.</summary>
    public TargetDescription Resized(int width, int height) => this with { Width = Math.Max(1, width), Height = Math.Max(1, height) };
}

/// <summary>A texture that cameras and passes draw into.</summary>
public sealed unsafe class RenderTarget : Texture
{
    /// <summary>
    /// Rgba8 with depth has both, without depth only the first; Depth and Shadow have only the
    /// second.
    /// </summary>
    private GpuHandle? color, depth;

    public RenderTarget(int width, int height, TargetFormat format = TargetFormat.Rgba8, bool hasDepth = true)
        : this(new TargetDescription(width, height, format, hasDepth))
    {
    }

    public RenderTarget(in TargetDescription description)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(description.Width, 1);
        ArgumentOutOfRangeException.ThrowIfLessThan(description.Height, 1);
        Description = description;
        Width = description.Width;
        Height = description.Height;
        Filter = description.Filter;
    }

    /// <summary>
    /// Never changes, whereas Filter is only started from it and may be set to something else
    /// later.
    /// </summary>
    public TargetDescription Description { get; }

    /// <summary>Lies in the <see cref="TargetPool"/>.</summary>
    internal bool IsResting { get; set; }

    /// <summary>With several samples for each pixel it can't be looked at: its picture is copied to a plain one first.</summary>
    internal override TextureTarget Target => Description.Samples > 1 ? TextureTarget.Texture2DMultisample : TextureTarget.Texture2D;

    /// <summary>
    /// The two depth formats have depth even when the description says HasDepth = false.
    /// </summary>
    internal bool HasDepth => IsDepthOnly || Description.HasDepth;

    internal bool IsDepthOnly => Description.Format is TargetFormat.Depth or TargetFormat.Shadow;

    internal override uint GlId
    {
        get
        {
            Create();
            // Only the shown texture gets the chosen filter and wrap; a depth texture beside
            // colours keeps those from Allocate.
            var shown = IsDepthOnly ? depth! : color!;
            if (samplingStale)
                ApplySampling(shown.Id, false);
            return shown.Id;
        }
    }

    internal uint ColorId
    {
        get
        {
            Create();
            // 0 is OpenGL's name for no texture, given for targets that hold only depth.
            return color?.Id ?? 0;
        }
    }

    internal uint DepthId
    {
        get
        {
            Create();
            return depth?.Id ?? 0;
        }
    }

    /// <summary>Reads the colours back, rows from below. This waits until all drawing into the target is done.</summary>
    public Color32[] ReadPixels() => ReadPixels(0, 0, Width, Height);

    public Color32[] ReadPixels(int x, int y, int width, int height)
    {
        // Subtracting on the right keeps the test free of overflow, which x + width could run into
        // for a huge x. An empty block at the very edge passes.
        if (x < 0 || y < 0 || width < 0 || height < 0 || x > Width - width || y > Height - height)
            throw new ArgumentOutOfRangeException(nameof(x), $"The block {x}, {y}, {width} x {height} lies outside the {Width} x {Height} target");
        var pixels = new Color32[width * height];
        var gl = Gpu.Gl;
        gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, Framebuffers.Of(this));
        // Asks for four bytes for each pixel, the layout of Color32, whatever the target's own
        // format is.
        fixed (Color32* first = pixels)
            gl.ReadPixels(x, y, (uint)width, (uint)height, PixelFormat.Rgba, PixelType.UnsignedByte, first);
        // The read binding was changed above, so the one in use before has to be put back for the
        // drawing that follows.
        Gpu.BindFramebufferAgain();
        return pixels;
    }

    protected override void OnRelease()
    {
        FreeTexture(ref color);
        FreeTexture(ref depth);
    }

    private static void FreeTexture(ref GpuHandle? texture)
    {
        if (texture is null)
            return;
        // Goes before Free, while the name still belongs to this texture; OpenGL may give a freed
        // name to a later one.
        Framebuffers.Forget(texture.Id);
        texture.Free();
        texture = null;
    }

    private void Create()
    {
        // One handle answers for both, since they are made and freed together. Colour is asked
        // first, depth only where there is no colour.
        if ((color ?? depth) is { IsValid: true })
            return;
        RequireAlive();
        // Both are dropped before new ones are made, so neither can be left over from the earlier
        // pair.
        color = depth = null;
        samplingStale = true;
        if (!IsDepthOnly)
        {
            color = new GpuHandle(GpuKind.Texture);
            var (inside, layout, type) = Description.Format.ToGl();
            Allocate(color.Id, inside, layout, type);
        }
        if (!HasDepth)
            return;
        depth = new GpuHandle(GpuKind.Texture);
        if (Description.Format == TargetFormat.Shadow)
        {
            // With the compare mode a shader gets the result of a test instead of the depth.
            // Against a stored 0.5, a reference of 0.4 gives 1 and one of 0.6 gives 0. The
            // parameters must follow Allocate, which selects this texture for editing.
            Allocate(depth.Id, InternalFormat.DepthComponent24, PixelFormat.DepthComponent, PixelType.UnsignedInt);
            var gl = Gpu.Gl;
            gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureCompareMode, (int)GLEnum.CompareRefToTexture);
            gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureCompareFunc, (int)GLEnum.Lequal);
        }
        else
            Allocate(depth.Id, InternalFormat.Depth24Stencil8, PixelFormat.DepthStencil, PixelType.UnsignedInt248);
    }

    private void Allocate(uint id, InternalFormat inside, PixelFormat layout, PixelType type)
    {
        var gl = Gpu.Gl;
        Gpu.EditTexture(Target, id);
        if (Description.Samples > 1)
        {
            gl.TexImage2DMultisample(Target, (uint)Description.Samples, inside, (uint)Width, (uint)Height, true);
            // Textures with several samples have neither filter nor wrap, and OpenGL reports an
            // error when they are set.
            return;
        }
        gl.TexImage2D(TextureTarget.Texture2D, 0, inside, (uint)Width, (uint)Height, 0, layout, type, null);
        // OpenGL's default filter expects mip levels, which are not made here, so the texture
        // would count as incomplete. ColorId and DepthId hand it out without ApplySampling, so
        // this has to be right from the start.
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, (int)TextureMinFilter.Nearest);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMagFilter, (int)TextureMagFilter.Nearest);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapS, (int)TextureWrapMode.ClampToEdge);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapT, (int)TextureWrapMode.ClampToEdge);
    }
}
