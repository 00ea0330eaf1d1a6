using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Render;

/// <summary>Lets the interface be drawn into a picture of its own, which a material then brings into the camera's with other brightness.</summary>
public class UIGammaFix : SteeredFeature
{
    [Serializable]
    public class Settings
    {
        public Material? material;
    }

    public Settings settings = new();

    private readonly DrawUIIntoRTPass draw = new();
    private readonly BlitPass blit = new();

    public override void Create()
    {
    }

    public override void AddPasses(RenderContext context)
    {
        if (!settings.material)
            return;
        blit.Material = settings.material;
        context.AddPass(draw);
        context.AddPass(blit);
    }
}

/// <summary>Lets what comes after it draw into the empty picture _UITexture.</summary>
public class DrawUIIntoRTPass : RenderPass
{
    internal static readonly int UITexture = Shader.PropertyId("_UITexture");

    // Ahead of the interface, whose pass has the next number.
    public DrawUIIntoRTPass() => Event = PassEvent.BeforeTransparents - 1;

    public override void Execute(RenderContext context)
    {
        context.Redirect(context.TakeTemporary(UITexture, context.TargetDescription with { Format = TargetFormat.Rgba8 }));
        var commands = CommandList.Take("Draw UI Into RT Pass");
        commands.ClearTarget(true, true, default);
        context.Run(commands);
        commands.Return();
    }
}

public class BlitPass : RenderPass
{
    public BlitPass() => Event = PassEvent.AfterTransparents;

    public Material? Material { get; set; }

    public override void Execute(RenderContext context)
    {
        context.Redirect(null);
        if (!Material)
            return;
        var commands = CommandList.Take("Blit Pass");
        commands.Blit(TargetId.Named(DrawUIIntoRTPass.UITexture), TargetId.Camera, Material);
        context.Run(commands);
        commands.Return();
    }

    public override void CleanUp(RenderContext context) => context.ReleaseTemporary(DrawUIIntoRTPass.UITexture);
}
