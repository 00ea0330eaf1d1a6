namespace Brimhold.Engine;

/// <summary>
/// The size that the player has given the window, and whether he has maximised it or lets it fill the screen, from one start to the next.
/// </summary>
/// <param name="fillsScreen">How the window is opened, which isn't his choice.</param>
internal sealed class KeptSize(bool fillsScreen)
{
    private const string WidthKey = "Window.Width", HeightKey = "Window.Height", MaximisedKey = "Window.IsMaximised", FullKey = "Window.FillsScreen";

    /// <summary>Seconds. The window system changes size and state one after the other, and only together they make sense.</summary>
    private const double Settling = 0.5;

    private (int Width, int Height, bool IsMaximised) latest;
    private (int Width, int Height, bool IsMaximised)? known;
    private double since;

    /// <summary>0 by 0 before he has changed it.</summary>
    public static (int Width, int Height, bool IsMaximised) Read() =>
        (Preferences.GetInt(WidthKey), Preferences.GetInt(HeightKey), Preferences.GetInt(MaximisedKey) != 0);

    public static bool ReadFull() => Preferences.GetInt(FullKey) != 0;

    /// <summary>The plain size stays as it is, for the way back.</summary>
    public void FollowFull(bool fills)
    {
        if (fills != fillsScreen)
            Preferences.SetInt(FullKey, fills ? 1 : 0);
        fillsScreen = fills;
    }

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
