using System;

namespace Brimhold.Engine;

// Where the camera's picture comes into being. Usually that is the target itself. With smooth edges it is a target with
// several samples for each pixel; with another size or brighter colours it is one of the camera's own that is copied at the end.
public sealed partial class RenderContext
{
    private static readonly int depthTexture = Shader.PropertyId("_CameraDepthTexture"), colorTexture = Shader.PropertyId("_CameraColorTexture");

    private RenderTarget picture = null!, final = null!;
    private RenderTarget? own, smooth, resizedDepth, replaced;
    private bool smoothIsLatest, smoothDepthIsLatest;
    private Rect finalViewport;

    /// <summary>What the camera draws into. Its texture shows all that has been drawn so far.</summary>
    public RenderTarget Target
    {
        get
        {
            ResolveSmooth();
            return picture;
        }
    }

    /// <summary>Lets this pass and the next ones draw into another target of the same size.</summary>
    /// <param name="target">null: into the camera's again.</param>
    public void Redirect(RenderTarget? target)
    {
        EndSmooth();
        replaced ??= picture;
        picture = target ?? replaced;
        if (target is null)
            replaced = null;
        UseCameraTarget();
    }

    /// <summary>Size and kind of the camera's target.</summary>
    public TargetDescription TargetDescription => picture.Description;

    /// <summary>The part of the target that belongs to the camera, in pixels from the lower left.</summary>
    public Rect Viewport { get; private set; }

    /// <summary>Target, viewport and matrices as a pass finds them when it begins.</summary>
    internal void UseCameraTarget()
    {
        if (smooth is null)
            Framebuffers.Bind(picture, null, picture.HasDepth ? picture : null);
        else
        {
            if (!smoothIsLatest)
                Framebuffers.Copy(picture, smooth);
            if (!smoothDepthIsLatest)
                Framebuffers.CopyDepth(picture, smooth);
            smoothIsLatest = smoothDepthIsLatest = true;
            Framebuffers.Bind(smooth, null, smooth);
        }
        Gpu.Viewport((int)Viewport.x, (int)Viewport.y, (int)MathF.Round(Viewport.width), (int)MathF.Round(Viewport.height));
        TellSize(Viewport.width, Viewport.height);
        if (!constantsCurrent)
            SendConstants();
    }

    /// <summary>Lets shaders know the size of what they draw into.</summary>
    private void TellSize(float width, float height)
    {
        if (constants.TargetSize.x == width && constants.TargetSize.y == height)
            return;
        SceneConstants.SetTarget(ref constants, width, height);
        constantsCurrent = false;
    }

    private void BeginTargets(RenderTarget target, bool hasSolids)
    {
        final = picture = target;
        Viewport = finalViewport;
        var settings = PipelineAsset.Current;
        var clears = Camera.ClearsColors;
        var partial = finalViewport.width < target.Width || finalViewport.height < target.Height;
        // A camera that draws over others' pictures must do so in their place.
        if (clears && (settings.RenderScale != 1 || settings.Hdr || (HasEffects && partial)))
        {
            own = picture = TargetPool.Take(target.Description.Resized(
                (int)(finalViewport.width * settings.RenderScale), (int)(finalViewport.height * settings.RenderScale)) with
            {
                Format = settings.Hdr ? TargetFormat.RgbaHalf : target.Description.Format,
                HasDepth = true,
                Filter = TextureFilter.Linear,
            });
            Viewport = new Rect(0, 0, own.Width, own.Height);
        }
        // The effects work on whole targets.
        HasEffects &= own is not null || !partial;
        var samples = Math.Min(settings.MsaaSamples, Gpu.MaxSamples);
        if (samples < 2 || !hasSolids)
            return;
        smooth = TargetPool.Take(picture.Description with { Samples = samples });
        smoothIsLatest = clears && !partial;
        smoothDepthIsLatest = Camera.ClearMode != CameraClear.None && !partial;
    }

    /// <summary>From here on there is one sample for each pixel.</summary>
    private void EndSmooth()
    {
        if (smooth is null)
            return;
        ResolveSmooth();
        PrepareDepth(picture);
        TargetPool.Return(smooth);
        smooth = null;
    }

    private void ResolveSmooth()
    {
        if (smooth is not null && smoothIsLatest)
            Framebuffers.Copy(smooth, picture);
    }

    /// <summary>Somebody draws into the plain picture, which the samples then have to follow.</summary>
    private void PrepareToWrite(RenderTarget? target)
    {
        if (smooth is null || !ReferenceEquals(target, picture))
            return;
        ResolveSmooth();
        smoothIsLatest = false;
    }

    /// <summary>The same for its depth.</summary>
    private void PrepareDepth(RenderTarget target)
    {
        if (smooth is null || !smoothDepthIsLatest || !ReferenceEquals(target, picture))
            return;
        if (picture.HasDepth)
            Framebuffers.CopyDepth(smooth, picture);
        smoothDepthIsLatest = false;
    }

    /// <summary>A copy of the depth that fits colours of another size.</summary>
    private RenderTarget Resize(RenderTarget depth, RenderTarget colors)
    {
        TargetPool.Return(resizedDepth);
        resizedDepth = TargetPool.Take(new TargetDescription(colors.Width, colors.Height, TargetFormat.Depth) { Filter = TextureFilter.Point });
        Framebuffers.CopyDepth(depth, resizedDepth);
        return resizedDepth;
    }

    private void EndTargets()
    {
        EndSmooth();
        if (replaced is not null)
            Redirect(null);
        if (own is null)
            return;
        Viewport = finalViewport;
        picture = final;
        UseCameraTarget();
        blitSource.Clear();
        blitSource.SetTexture(mainTexture, own);
        DrawFullScreen(CopyMaterial, blitSource);
        // What is drawn next stands among the camera's things: signs of the head-up display, or another camera's view.
        if (final.HasDepth)
            Framebuffers.CopyDepth(own, final, Viewport);
        TargetPool.Return(own);
        own = null;
    }

    /// <summary>Gives shaders a copy of the depth or colours so far under a global name.</summary>
    internal void ShareDepth()
    {
        var copy = TakeTemporary(depthTexture, picture.Description with { Format = TargetFormat.Depth, Filter = TextureFilter.Point });
        Framebuffers.CopyDepth(smooth is not null && smoothDepthIsLatest ? smooth : picture, copy);
    }

    internal void ShareColors() =>
        Framebuffers.Copy(Target, TakeTemporary(colorTexture, picture.Description with { HasDepth = false, Filter = TextureFilter.Linear }));
}
