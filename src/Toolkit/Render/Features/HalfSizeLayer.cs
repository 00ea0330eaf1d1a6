using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Render;

/// <summary>
/// Draws things that need no sharp edges, such as smoke, at half the picture's size, which takes a quarter of the time. A
/// <see cref="BlitRTFeature"/> then brings them into the picture.
/// </summary>
public class RTScaleObjectRender : RedrawFeature
{
    private RTScaleRenderPass? pass;

    public override void Create()
    {
        settings.Event = Math.Max(settings.Event, PassEvent.BeforePrePasses);
        pass = new RTScaleRenderPass(settings);
    }

    public override void AddPasses(RenderContext context) => context.AddPass(pass);
}

public class RTScaleRenderPass(RedrawFeature.Settings settings) : RedrawPass(settings)
{
    internal static readonly int MyCameraColorAttachment = Shader.PropertyId(RenderPipelineDefine.BLIT_RT_COLOR_ATTACHMENT);

    /// <summary>Black that hides nothing: things take away from the alpha what they hide.</summary>
    private static readonly Color empty = new(0, 0, 0, 1);

    private readonly string tag = settings.passTag;

    public override void Execute(RenderContext context)
    {
        var picture = context.TargetDescription;
        var commands = CommandList.Take(tag);
        commands.TakeTemporary(MyCameraColorAttachment, picture.Resized(picture.Width / 2, picture.Height / 2) with
        {
            HasDepth = false,
            Samples = 1,
            Filter = TextureFilter.Point,
        });
        // Depth of another size is taken as a copy, so this tests against the right places and leaves the camera's as it is.
        commands.SetTarget(TargetId.Named(MyCameraColorAttachment), TargetId.Camera);
        commands.ClearTarget(false, true, empty);
        context.Run(commands);
        commands.Return();
        base.Execute(context);
    }

    /// <summary>Without the name nobody takes the picture of an earlier frame for that of the present one.</summary>
    public override void CleanUp(RenderContext context)
    {
        context.ReleaseTemporary(MyCameraColorAttachment);
        Shader.SetGlobalTexture(MyCameraColorAttachment, null);
    }
}

/// <summary>Brings what a <see cref="RTScaleObjectRender"/> has drawn into the picture, as its material wants it.</summary>
public class BlitRTFeature : SteeredFeature
{
    public Material? material;

    private readonly BlitRTPass pass = new();

    public override void Create()
    {
    }

    public override void AddPasses(RenderContext context)
    {
        pass.Material = material;
        context.AddPass(pass);
    }
}

public class BlitRTPass : RenderPass
{
    public BlitRTPass() => Event = PassEvent.AfterTransparents + 1;

    public Material? Material { get; set; }

    public override void Execute(RenderContext context)
    {
        if (Material is { IsDestroyed: false } material && Shader.GetGlobalTexture(RTScaleRenderPass.MyCameraColorAttachment) is { } half)
            context.Blit(half, context.Target, material, 0);
    }
}
