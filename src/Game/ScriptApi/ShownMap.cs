using Brimhold.Game.HexMap;
using Brimhold.Game.WorldMap;
using OpenScripts.GameApp.LODMap.Bridge;
using Quarn.Runtime;

namespace Brimhold.Game.ScriptApi;

/// <summary>The map that the scripts' operations are about. Each game begins without one.</summary>
internal static class ShownMap
{
    static ShownMap() => GameSession.Ended += static () => (Manager, Bridge, IsLod) = (null, null, false);

    /// <summary>Whether it is the map that is seen from afar, or the one of hexagonal tiles.</summary>
    public static bool IsLod { get; private set; }

    public static IWorldMapManager? Manager { get; private set; }

    public static LODMapBridge? Bridge { get; private set; }

    /// <returns>false when that map is the chosen one already.</returns>
    public static bool Choose(bool isLod)
    {
        if (isLod == IsLod && Manager != null)
            return false;
        IsLod = isLod;
        Bridge = isLod ? new LODMapBridge() : null;
        Manager = Bridge ?? (IWorldMapManager)WorldMapManager.Instance;
        return true;
    }
}
