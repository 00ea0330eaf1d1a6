using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>Render targets that are used for a while and given back, found again by size and kind.</summary>
public static class TargetPool
{
    /// <summary>Frames after which a target that nobody takes gives its memory back.</summary>
    private const int LongestRest = 60;

    private static readonly List<(RenderTarget Target, int Since)> free = [];

    /// <summary>Its picture is undefined: clear it, or draw all of it.</summary>
    public static RenderTarget Take(in TargetDescription description)
    {
        for (var i = free.Count - 1; i >= 0; i--)
        {
            var target = free[i].Target;
            if (target.Description != description)
                continue;
            free.RemoveAt(i);
            target.IsResting = false;
            return target;
        }
        return new RenderTarget(description) { Name = "Temporary" };
    }

    public static RenderTarget Take(int width, int height, bool depth = true, TargetFormat format = TargetFormat.Rgba8) =>
        Take(new TargetDescription(width, height, format, depth));

    /// <summary>Whoever still samples the target sees a picture, if perhaps another one. Returning it twice is harmless.</summary>
    public static void Return(RenderTarget? target)
    {
        if (!target || target.IsResting)
            return;
        target.IsResting = true;
        free.Add((target, Time.FrameCount));
    }

    internal static void EndFrame() => LetGo(LongestRest);

    /// <summary>
    /// While a window's edge is dragged, each frame would otherwise leave its targets behind for a second. What the last frame has
    /// drawn stays, since somebody may still want to copy it.
    /// </summary>
    internal static void ScreenResized() => LetGo(1);

    internal static void Reset() => free.Clear();

    private static void LetGo(int longestRest)
    {
        for (var i = free.Count - 1; i >= 0; i--)
        {
            if (Time.FrameCount - free[i].Since <= longestRest)
                continue;
            EngineObject.DestroyNow(free[i].Target);
            free.RemoveAt(i);
        }
    }
}
