namespace Brimhold.Engine;

/// <summary>Clears what the camera asks for.</summary>
internal sealed class ClearPass : RenderPass
{
    public ClearPass() => Event = PassEvent.BeforeRendering;

    public override void Execute(RenderContext context)
    {
        var camera = context.Camera;
        var whole =
            context.Viewport.width >= context.TargetDescription.Width && context.Viewport.height >= context.TargetDescription.Height;
        // The sky covers all that the opaque things leave, but there may be no sky material.
        Gpu.Clear(camera.ClearsColors, camera.ClearMode != CameraClear.None, camera.Background, !whole);
    }
}

internal sealed class OpaquePass : RenderPass
{
    public OpaquePass() => Event = PassEvent.BeforeOpaques;

    public override void Execute(RenderContext context) =>
        context.DrawObjects(new DrawFilter(PassNames.Usual) { HighestQueue = DrawList.LastOpaqueQueue });
}

internal sealed class SkyPass : RenderPass
{
    public SkyPass() => Event = PassEvent.BeforeSky;

    public override void Execute(RenderContext context)
    {
        if (context.Camera is { ClearMode: CameraClear.Sky, ClearsColors: true } && RenderSettings.SkyMaterial is { destroyed: false } sky)
            context.DrawFullScreen(sky);
    }
}

internal sealed class TransparentPass : RenderPass
{
    public TransparentPass() => Event = PassEvent.BeforeTransparents;

    public override void Execute(RenderContext context) =>
        context.DrawObjects(new DrawFilter(PassNames.Usual) { LowestQueue = DrawList.LastOpaqueQueue + 1 });
}

/// <summary>Lets shaders look at the depth of solid things, for those that want it.</summary>
internal sealed class ShareDepthPass : RenderPass
{
    public ShareDepthPass() => Event = PassEvent.AfterOpaques;

    public override void Execute(RenderContext context)
    {
        // Cameras that add nothing to the depth leave that of the one below them.
        if (PipelineAsset.Current.DepthTexture && (context.HasSolids || context.Camera.Role == CameraRole.Base))
            context.ShareDepth();
    }
}

/// <summary>The same for the colours, sky included.</summary>
internal sealed class ShareColorsPass : RenderPass
{
    public ShareColorsPass() => Event = PassEvent.AfterSky;

    public override void Execute(RenderContext context)
    {
        if (PipelineAsset.Current.OpaqueTexture)
            context.ShareColors();
    }
}
