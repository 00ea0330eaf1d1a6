using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>Draws the frame: every active camera in its order, then the screen overlay.</summary>
internal static class RenderSystem
{
    private static readonly List<IDrawSource> Sources = [];

    public static void Add(IDrawSource source) => Sources.Add(source);

    public static void Remove(IDrawSource source) => Sources.Remove(source);

    public static void RenderFrame()
    {
    }
}
