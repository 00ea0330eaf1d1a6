namespace Brimhold.Engine;

/// <summary>Once per frame: places canvases, runs layout, rebuilds dirty graphics, and hands the result to the cameras.</summary>
internal static class CanvasSystem
{
    /// <summary>The layout phase of the frame.</summary>
    public static void Update()
    {
    }
}
