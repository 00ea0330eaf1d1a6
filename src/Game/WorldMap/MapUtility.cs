using Quarn.Runtime;

namespace Brimhold.Game.WorldMap;

/// <summary>Stand-in: will draw the ground of the tiles.</summary>
public static class MapUtility
{
    static MapUtility() => GameSession.Ending += Clear;

    public static void Clear()
    {
    }
}

/// <summary>Stand-in: will draw the grid over the tiles.</summary>
public class TileGridRender : TSingleton<TileGridRender>
{
    public void Clear()
    {
    }

    protected override void OnDispose() => Clear();
}
