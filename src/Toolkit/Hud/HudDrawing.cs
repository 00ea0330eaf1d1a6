using System;
using Brimhold.Engine;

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
    private static readonly (Camera? Camera, CommandList? Commands)[] Levels = new (Camera?, CommandList?)[3];

    /// <summary>What the list holds is drawn after this camera from now on, once in each frame. A second call takes another camera.</summary>
    public static void Show(HudLevel level, Camera? camera, CommandList commands)
    {
        Levels[(int)level] = (camera, commands);
        RenderContext.CameraFinished -= Draw;
        RenderContext.CameraFinished += Draw;
    }

    public static void Hide(HudLevel level)
    {
        Levels[(int)level] = default;
        if (Array.TrueForAll(Levels, static shown => shown.Commands is null))
            RenderContext.CameraFinished -= Draw;
    }

    private static void Draw(RenderContext context, Camera camera)
    {
        if (camera.Kind == CameraKind.SceneView)
            return;
        foreach (var (shownBy, commands) in Levels)
        {
            if (commands is { HasCommands: true } && shownBy == camera)
                context.Run(commands);
        }
    }
}
