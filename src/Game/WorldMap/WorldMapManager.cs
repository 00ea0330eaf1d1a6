using Brimhold.Engine;
using HexTiles;
using OpenScripts.GameApp.LODMap.Bridge;
using Quarn.Runtime;

namespace Brimhold.Game.WorldMap;

/// <summary>Stand-in: will be the map of hexagonal tiles. There is none yet, so every place is the origin.</summary>
public class WorldMapManager : MonoSingleton<WorldMapManager>, IWorldMapManager
{
    public void SetMapPosition(float fX, float fZ)
    {
    }

    public Vector2Int WorldPositionToHexPosition(Vector3 position) => default;

    public void ActiveLight(bool active)
    {
    }

    public Light? GetLight() => null;

    public Vector3 HexPositionToWorldPosition(int q, int r) => default;

    public HexGridData? GetFieldInfoByHex(int q, int r) => null;

    public float GetMapCellSize() => 0;
}
