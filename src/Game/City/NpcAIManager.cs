using Brimhold.Engine;
using Quarn.Runtime;

namespace Brimhold.Game.City;

/// <summary>Stand-in: will lead the people of the inner city. There is no grid yet, so every place is the origin.</summary>
public class NpcAIManager : TSingleton<NpcAIManager>
{
    public Vector3 TransformGridToPosition(int gridX, int gridZ) => default;
}
