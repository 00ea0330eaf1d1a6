namespace Brimhold.Engine;

public enum ScreenOrientation
{
    Portrait = 1,
    PortraitUpsideDown = 2,
    Landscape = 3,
}

/// <summary>The size of what the player sees, constant within a frame. Readable from any thread.</summary>
public static class Screen
{
    private const int UsualWidth = 720, UsualHeight = 1280;

    private sealed record State(int Width, int Height, Rect SafeArea);

    private static State state = new(UsualWidth, UsualHeight, new Rect(0, 0, UsualWidth, UsualHeight));

    /// <summary>In pixels, never 0: a minimised window keeps its last size.</summary>
    public static int Width => state.Width;
    public static int Height => state.Height;

    /// <summary>What no notch or rounded corner covers, in pixels from the lower left.</summary>
    public static Rect SafeArea => state.SafeArea;

    public static ScreenOrientation Orientation =>
        state.Height >= state.Width ? ScreenOrientation.Portrait : ScreenOrientation.Landscape;

    /// <summary>Whether each picture waits for the display. Off, the loop keeps the wanted frame rate by itself. Main thread only.</summary>
    public static bool VerticalSync
    {
        set => EngineHost.Current?.Window?.VerticalSync = value;
    }

    /// <summary>Keeps the display from going dark while nobody touches anything. Main thread only.</summary>
    public static bool NeverSleeps
    {
        set => EngineHost.Current?.Window?.NeverSleeps = value;
    }

    /// <summary>The player has gone over to another window, which may cover this one. Main thread only.</summary>
    public static bool HasLostFocus => EngineHost.Current?.Window?.HasLostFocus == true;

    /// <summary>Takes over the window's size. Without a window it is that of a phone.</summary>
    internal static void Follow(Window? window)
    {
        (var width, var height) = window == null ? (UsualWidth, UsualHeight) : (window.Width, window.Height);
        if (width <= 0 || height <= 0)
            return;
        var safe = window?.SafeArea ?? new Rect(0, 0, width, height);
        if (width != state.Width || height != state.Height || safe != state.SafeArea)
            state = new(width, height, safe);
    }
}
