using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;

namespace Brimhold.Toolkit.Hud;

/// <summary>From below to above, whichever is switched on first.</summary>
internal enum HudLevel
{
    Lines,
    Titles,
    Numbers,
}

/// <summary>Lets the parts of the head-up display draw over the finished picture of the scene's camera.</summary>
internal static class HudDrawing
{
    private static readonly CommandList?[] levels = new CommandList?[3];

    /// <summary>What the list holds is drawn once in each frame from now on.</summary>
    public static void Show(HudLevel level, CommandList commands)
    {
        levels[(int)level] = commands;
        // Not twice, and not never: whoever ends the engine takes all subscribers away.
        RenderContext.CameraFinished -= Draw;
        RenderContext.CameraFinished += Draw;
    }

    public static void Hide(HudLevel level)
    {
        levels[(int)level] = null;
        if (Array.TrueForAll(levels, static commands => commands is null))
            RenderContext.CameraFinished -= Draw;
    }

    private static void Draw(RenderContext context, Camera camera)
    {
        if (camera.Kind == CameraKind.SceneView || camera != CameraMgr.Instance.GetCameraByType(E_Camera_Def.SceneCamera))
            return;
        foreach (var commands in levels)
        {
            if (commands is { HasCommands: true })
                context.Run(commands);
        }
    }
}
