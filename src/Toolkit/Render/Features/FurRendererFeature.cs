using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Render;

/// <summary>Draws things with fur: their skin, and then shells that each stand a little further off.</summary>
public class FurRendererFeature : SteeredFeature
{
    [Serializable]
    public class FurSettings
    {
        public string passTag = "Fur Render";
        public int Event = PassEvent.AfterTransparents;

        /// <summary>The first of its passes draws the skin, the second the shells; with one alone nothing is drawn.</summary>
        public RedrawFeature.FilterSettings filterSettings = new();

        /// <summary>The skin counts as one.</summary>
        public int LayerCount = 1;
    }

    public FurSettings settings = new();

    private FurRenderPass? pass;

    public override void Create()
    {
        settings.Event = Math.Max(settings.Event, PassEvent.BeforePrePasses);
        pass = new FurRenderPass(settings);
    }

    public override void AddPasses(RenderContext context) => context.AddPass(pass);
}

public class FurRenderPass : RenderPass
{
    private static readonly int furLayerOffset = Shader.PropertyId("_FurLayerOffset");

    private readonly string tag;
    private readonly int layerCount;
    private readonly ObjectFilter? skin, shell;

    public FurRenderPass(FurRendererFeature.FurSettings settings)
    {
        (tag, Event, layerCount) = (settings.passTag, settings.Event, settings.LayerCount);
        (skin, shell) = (settings.filterSettings.ForPass(0), settings.filterSettings.ForPass(1));
    }

    public override void Execute(RenderContext context)
    {
        if (skin is null || shell is null)
            return;
        var commands = CommandList.Take(tag);
        for (var i = 0; i < Math.Max(1, layerCount); i++)
        {
            commands.SetGlobalFloat(furLayerOffset, (float)i / Math.Max(1, layerCount));
            context.Run(commands);
            commands.Clear();
            context.DrawObjects(i == 0 ? skin : shell);
        }
        commands.Return();
    }
}
