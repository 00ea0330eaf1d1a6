using Brimhold.Engine;
using Quarn.Runtime;

namespace Brimhold.Game.WorldMap;

/// <summary>Stands in a scene of the world and lets scripts switch its light.</summary>
public class WorldSceneManager : MonoSingleton<WorldSceneManager>
{
    public GameObject? Light;

    public void ActiveLight(bool active) => Light.CustomSetActive(active);
}
