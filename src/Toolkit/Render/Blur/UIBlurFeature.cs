using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Render;

/// <summary>Blurs what the interface's camera shows for the windows that wait for it: once for each request.</summary>
public class UIBlurFeature : SteeredFeature
{
    [Serializable]
    public class Settings : BlurSettings
    {
        /// <summary>Nobody waits for a picture.</summary>
        public bool bDisRun;
    }

    public Settings settings = new();

    private UIBlurPass? pass;

    public override void DisableFeatureRun(bool bDisRun) => settings.bDisRun = bDisRun;

    public override void Create() => pass = new UIBlurPass(settings);

    public override void AddPasses(RenderContext context)
    {
        // Cameras without interface, such as those for models, leave the request to the one that has it.
        if (pass is null || settings.bDisRun || !IsGameView(context) || (context.Camera.CullingMask & 1 << Layers.UI) == 0)
            return;
        settings.bDisRun = true;
        context.AddPass(pass);
    }
}

public class UIBlurPass : RenderPass
{
    private readonly OffsetBlur blur;

    public UIBlurPass(BlurSettings settings)
    {
        Event = settings.m_renderPassEvent;
        blur = new OffsetBlur(settings);
    }

    public override void Execute(RenderContext context)
    {
        var manager = UIBlurMgr.Instance;
        if (!manager.IsAwaited)
            return;
        var commands = CommandList.Take("Blur Refraction Pass");
        blur.Blur(commands, context.TargetDescription);
        foreach (var mask in manager.UIBlurMaskList)
        {
            if (mask)
                commands.Copy(OffsetBlur.Result, mask.RenderTexture);
        }
        OffsetBlur.Release(commands);
        context.Run(commands);
        commands.Return();
        manager.Finish();
    }
}
