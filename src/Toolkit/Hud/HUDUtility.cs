namespace Brimhold.Game.Hud;

/// <summary>Stand-in: will drive the titles, lines and numbers over the map. There are none yet, so nothing has to follow the screen.</summary>
public static class HUDUtility
{
    public static void RefreshIsLandscape(bool isLandScape)
    {
    }
}
