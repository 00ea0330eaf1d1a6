using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Render;

/// <summary>Draws things that show the finished picture bent, such as the air over a fire.</summary>
public class DistortRendererFeature : SteeredFeature
{
    [Serializable]
    public class DistortSettings
    {
        public string passTag = "Distort";
        public int Event = PassEvent.AfterPostProcessing;

        /// <summary>Only the first of its passes is drawn.</summary>
        public RedrawFeature.FilterSettings filterSettings = new() { RenderQueueType = 1 };

        /// <summary>They show the picture as it was before transparent things, which the pipeline must keep, and no copy is made.</summary>
        public bool IsOnlyShowOpaque = true;
    }

    public DistortSettings settings = new();

    private DistortRenderPass? pass;

    public override void Create()
    {
        settings.Event = Math.Max(settings.Event, PassEvent.BeforePrePasses);
        pass = new DistortRenderPass(settings);
    }

    public override void AddPasses(RenderContext context) => context.AddPass(pass);
}

public class DistortRenderPass : RenderPass
{
    private static readonly int seen = Shader.PropertyId("_CustomAfterPostProcessTexture");
    private static readonly TargetId opaquePicture = TargetId.Named("_CameraColorTexture");

    private readonly string tag;
    private readonly bool isOnlyShowOpaque;
    private readonly ObjectFilter filter;
    private readonly Material copy = new("Hidden/Copy");

    public DistortRenderPass(DistortRendererFeature.DistortSettings settings)
    {
        (tag, Event, isOnlyShowOpaque) = (settings.passTag, settings.Event, settings.IsOnlyShowOpaque);
        filter = settings.filterSettings.ForPass(0)!;
    }

    public override void Execute(RenderContext context)
    {
        var picture = context.TargetDescription;
        var commands = CommandList.Take(tag);
        if (isOnlyShowOpaque)
        {
            commands.SetGlobalTexture(seen, opaquePicture);
        }
        else
        {
            commands.TakeTemporary(seen, picture.Resized(picture.Width / 2, picture.Height / 2) with { HasDepth = false, Filter = TextureFilter.Linear });
            // Drawing it takes a third of the time that a copy to another size takes.
            commands.Blit(TargetId.Camera, TargetId.Named(seen), copy);
        }
        commands.SetTarget(TargetId.Camera);
        context.Run(commands);
        commands.Return();
        context.DrawObjects(filter);
        context.ReleaseTemporary(seen);
    }
}
