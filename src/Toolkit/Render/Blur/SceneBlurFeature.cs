/*
 * Queues one pass per game view, which records blur, copy back and release into one command list,
 * then runs it.
 */
using Brimhold.Engine;

namespace Brimhold.Toolkit.Render;

/// <summary>Blurs the picture of each camera for as long as it is active.</summary>
public class SceneBlurFeature : SteeredFeature
{
    public BlurSettings settings = new();

    private SceneBlurPass? pass;

    /// <summary>
    /// The pass takes over event, amount and material here, so replacing them in the settings later
    /// shows only after another call.
    /// </summary>
    public override void Create() => pass = new SceneBlurPass(settings);

    public override void AddPasses(RenderContext context)
    {
        if (IsGameView(context))
            context.AddPass(pass);
    }
}

public class SceneBlurPass : RenderPass
{
    private readonly OffsetBlur blur;

    public SceneBlurPass(BlurSettings settings)
    {
        Event = settings.m_renderPassEvent;
        blur = new OffsetBlur(settings);
    }

    public override void Execute(RenderContext context)
    {
        var commands = CommandList.Take("Blur Refraction Pass");
        blur.Blur(commands, context.TargetDescription);
        // The blur ends in a temporary target, so this copy must come before the release.
        commands.Copy(OffsetBlur.Result, TargetId.Camera);
        OffsetBlur.Release(commands);
        context.Run(commands);
        commands.Return();
    }
}
