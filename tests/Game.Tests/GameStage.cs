using Brimhold.Game.Startup;
using Brimhold.Game.Tests.WorldMap;
using Quarn.Runtime;

namespace Brimhold.Engine.Tests;

public sealed partial class Stage
{
    /// <summary>As the game ends itself; and tools that a test has run leave maps, which no game would know of.</summary>
    internal static void ForgetGame()
    {
        GameSession.End(GameMain.HasInstance() ? GameMain.Instance.Destroy : null);
        SingletonManager.Instance.DestorySingletons();
        MapSingletons.Forget();
    }

    static partial void EndGame() => ForgetGame();
}
