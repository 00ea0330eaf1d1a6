/*
 * Keeps one framebuffer object for each combination of attached textures, keyed by their ids.
 * Binding, checking and copying all look it up through Find, which makes it at the first request.
 * A texture that is deleted has to go through Forget, or a later texture with the same id would
 * find the old object.
 */
using System;
using System.Collections.Generic;
using Silk.NET.OpenGL;

namespace Brimhold.Engine;

/// <summary>Framebuffer objects by what is attached to them: up to two colour textures and one for depth and stencil.</summary>
internal static class Framebuffers
{
    /// <summary>
    /// Id 0 in a key means that nothing is attached there.
    /// </summary>
    private static readonly Dictionary<(uint First, uint Second, uint Depth), GpuHandle> known = [];

    public static void Bind(RenderTarget? first, RenderTarget? second, RenderTarget? depth) => Gpu.BindFramebuffer(Find(first, second, depth));

    /// <summary>
    /// A target with depth only gives the key (0, 0, its depth id).
    /// </summary>
    public static uint Of(RenderTarget target) =>
        Find(target.IsDepthOnly ? null : target, null, target.HasDepth ? target : null);

    public static bool IsComplete(RenderTarget target)
    {
        // The check asks about the bound framebuffer, and Find binds only what it has just made.
        Gpu.BindFramebuffer(Of(target));
        return Gpu.Gl.CheckFramebufferStatus(FramebufferTarget.Framebuffer) == GLEnum.FramebufferComplete;
    }

    /// <summary>Copies the colours, stretched where the sizes differ. Several samples become one and the other way round.</summary>
    public static void Copy(RenderTarget from, RenderTarget to) => Copy(from, to, new Rect(0, 0, to.Width, to.Height),
        ClearBufferMask.ColorBufferBit, from.Width == to.Width && from.Height == to.Height ? BlitFramebufferFilter.Nearest : BlitFramebufferFilter.Linear);

    public static void CopyDepth(RenderTarget from, RenderTarget to) => CopyDepth(from, to, new Rect(0, 0, to.Width, to.Height));

    /// <summary>The stencil, which lies in the same texture, goes along.</summary>
    /// <param name="place">The part of the other target that takes it all.</param>
    public static void CopyDepth(RenderTarget from, RenderTarget to, Rect place) => Copy(from, to, place,
        from.Description.Format == TargetFormat.Shadow ? ClearBufferMask.DepthBufferBit : ClearBufferMask.DepthBufferBit | ClearBufferMask.StencilBufferBit,
        BlitFramebufferFilter.Nearest);

    /// <summary>
    /// Depth and stencil need the Nearest filter, as the library refuses to blend them.
    /// </summary>
    private static void Copy(RenderTarget from, RenderTarget to, Rect place, ClearBufferMask what, BlitFramebufferFilter filter)
    {
        var gl = Gpu.Gl;
        // Masks count for copying too.
        Gpu.Apply(RenderState.Default);
        // Both are looked up before either is bound: Find binds a new object for reading and
        // drawing at once.
        uint source = Of(from), target = Of(to);
        gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, source);
        gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, target);
        int x = (int)place.x, y = (int)place.y;
        // Corners lose their fraction while sizes are rounded: x 10.7 with width 99.6 covers 10 to
        // 110.
        gl.BlitFramebuffer(0, 0, from.Width, from.Height, x, y, x + (int)MathF.Round(place.width), y + (int)MathF.Round(place.height), what, filter);
        Gpu.BindFramebufferAgain();
    }

    private static uint Find(RenderTarget? first, RenderTarget? second, RenderTarget? depth)
    {
        var key = (first?.ColorId ?? 0, second?.ColorId ?? 0, depth?.DepthId ?? 0);
        // After a change of window a handle is no longer valid, and its entry is replaced below.
        if (known.TryGetValue(key, out var made) && made.IsValid)
            return made.Id;
        var gl = Gpu.Gl;
        // Stored before the check, so an incomplete combination is reported once and not at each
        // use.
        made = known[key] = new GpuHandle(GpuKind.Framebuffer);
        Gpu.BindFramebuffer(made.Id);
        Attach(gl, FramebufferAttachment.ColorAttachment0, key.Item1, first);
        Attach(gl, FramebufferAttachment.ColorAttachment1, key.Item2, second);
        if (depth is not null)
        {
            Attach(gl, depth.Description.Format == TargetFormat.Shadow
                ? FramebufferAttachment.DepthAttachment : FramebufferAttachment.DepthStencilAttachment, key.Item3, depth);
        }
        // These settings belong to the framebuffer object, so once is enough. A new object already
        // draws into its first colour attachment, so a single colour needs no call.
        if (key.Item1 == 0)
            gl.DrawBuffer(DrawBufferMode.None);
        else if (key.Item2 != 0)
            gl.DrawBuffers([GLEnum.ColorAttachment0, GLEnum.ColorAttachment1]);
        gl.ReadBuffer(key.Item1 == 0 ? ReadBufferMode.None : ReadBufferMode.ColorAttachment0);
        var status = gl.CheckFramebufferStatus(FramebufferTarget.Framebuffer);
        if (status != GLEnum.FramebufferComplete)
            EngineLog.Error($"The targets \"{first?.Name}\", \"{second?.Name}\" and \"{depth?.Name}\" can't be drawn into together: {status}");
        return made.Id;
    }

    /// <summary>A texture goes away, and with it what it is attached to.</summary>
    public static void Forget(uint texture)
    {
        // Stays null while nothing matches, which spares the allocation. Id 0 must not be passed:
        // it would match each key with an empty place.
        List<(uint, uint, uint)>? gone = null;
        foreach (var (key, made) in known)
        {
            if (key.First != texture && key.Second != texture && key.Depth != texture)
                continue;
            (gone ??= []).Add(key);
            made.Free();
        }
        if (gone is null)
            return;
        foreach (var key in gone)
            known.Remove(key);
    }

    /// <summary>
    /// Frees nothing itself; the dropped handles are left to their finalisers.
    /// </summary>
    public static void Reset() => known.Clear();

    private static void Attach(GL gl, FramebufferAttachment place, uint texture, RenderTarget? target)
    {
        // A texture other than 0 can only have come from a target, so target isn't null here.
        if (texture != 0)
            gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, place, target!.Target, texture, 0);
    }
}
