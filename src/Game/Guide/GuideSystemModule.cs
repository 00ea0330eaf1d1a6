using Quarn.Modular;

namespace Brimhold.Game.Guide;

/// <summary>Stand-in: will lead new players through the game.</summary>
public class GuideSystemModule : ModuleBase
{
    public static int ms_nGameSceneId { get; private set; }

    public static int ms_nGameMapId { get; private set; }

    public static void SetGameSceneMap(int sceneId, int mapId) => (ms_nGameSceneId, ms_nGameMapId) = (sceneId, mapId);
}
