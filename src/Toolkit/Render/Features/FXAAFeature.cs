/*
 * Runs the camera's picture through a material into a temporary picture and copies the result
 * back. Create builds the pass from the settings, and AddPasses queues it for cameras other than
 * those of a scene view. The pass copies material, sharpness and event when it is built, but reads
 * the threshold from the shared settings on each run.
 */
using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Render;

/// <summary>Smooths the edges of a finished picture, which costs less than several samples for each pixel.</summary>
public class FXAAFeature : SteeredFeature
{
    [Serializable]
    public class Settings
    {
        /// <summary>The contrast that makes an edge. May change at any time.</summary>
        public float threshold = 0.2f;
        /// <summary>
        /// Copied when the pass is built, so a change shows only after Create has run again.
        /// </summary>
        public float sharpness = 4;
        public int m_renderPassEvent = PassEvent.AfterTransparents;
        public Material? material;
    }

    public Settings settings = new();

    private FXAAPass? pass;

    public override void Create() => pass = new FXAAPass(settings);

    public override void AddPasses(RenderContext context)
    {
        if (IsGameView(context))
            context.AddPass(pass);
    }

    public override void ChangeRendererPassEvent(int passEvent)
    {
        // Stored first, since a pass takes its event from the settings when it is built.
        settings.m_renderPassEvent = passEvent;
        SettingsChanged();
    }

    public override int GetRendererPassEvent() => settings.m_renderPassEvent;
}

public class FXAAPass : RenderPass
{
    private static readonly int sharpnessId = Shader.PropertyId("_Sharpness"), threshold = Shader.PropertyId("_Threshold");
    private static readonly int cache = Shader.PropertyId("_FXAACacheRT");

    private readonly FXAAFeature.Settings settings;
    private readonly Material? material;
    private readonly float sharpness;

    public FXAAPass(FXAAFeature.Settings settings)
    {
        this.settings = settings;
        (material, sharpness, Event) = (settings.material, settings.sharpness, settings.m_renderPassEvent);
    }

    public override void Execute(RenderContext context)
    {
        if (!material)
            return;
        material.SetFloat(sharpnessId, sharpness);
        material.SetFloat(threshold, settings.threshold);
        // A draw can't safely read the picture it writes to, so the result goes into another one
        // first.
        var smooth = context.TakeTemporary(cache, context.TargetDescription with { Filter = TextureFilter.Linear });
        context.Blit(context.Target, smooth, material);
        context.Copy(smooth, context.Target);
    }
}
