namespace Brimhold.Engine;

/// <summary>The size that the player has given the window, and whether he has maximised it, from one start to the next.</summary>
internal sealed class KeptSize
{
    private const string WidthKey = "Window.Width", HeightKey = "Window.Height", MaximisedKey = "Window.IsMaximised";

    /// <summary>Seconds. The window system changes size and state one after the other, and only together they make sense.</summary>
    private const double Settling = 0.5;

    private (int Width, int Height, bool IsMaximised) latest;
    private (int Width, int Height, bool IsMaximised)? known;
    private double since;

    /// <summary>0 by 0 before he has changed it.</summary>
    public static (int Width, int Height, bool IsMaximised) Read() =>
        (Preferences.GetInt(WidthKey), Preferences.GetInt(HeightKey), Preferences.GetInt(MaximisedKey) != 0);

    /// <summary>Keeps what differs from how the window was opened. A maximised one leaves the plain size as it is.</summary>
    /// <param name="isLast">The window closes, so nothing else can follow.</param>
    public void Follow(int width, int height, bool isMaximised, double now, bool isLast = false)
    {
        var seen = (width, height, isMaximised);
        if (seen != latest)
            (latest, since) = (seen, now);
        if (seen == known || (now - since < Settling && !isLast))
            return;
        if (known is not null)
        {
            if (!isMaximised)
            {
                Preferences.SetInt(WidthKey, width);
                Preferences.SetInt(HeightKey, height);
            }
            Preferences.SetInt(MaximisedKey, isMaximised ? 1 : 0);
        }
        known = seen;
    }
}
