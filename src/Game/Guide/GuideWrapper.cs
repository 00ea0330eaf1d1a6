namespace Brimhold.Game.Guide;

/// <summary>Stand-in: will tell the guide what happens in the game. Without a guide nothing follows from it.</summary>
public static class GuideWrapper
{
    /// <returns>Whether it started something.</returns>
    public static bool OnOpenUI(string codeName, int sceneId, int mapId) => false;

    /// <inheritdoc cref="OnOpenUI"/>
    public static bool OnCloseUI(string codeName, int sceneId, int mapId) => false;
}
