using Brimhold.Engine;
using HexTiles;

namespace OpenScripts.GameApp.LODMap.Bridge;

/// <summary>What scripts ask of the map, whichever of the two maps is shown.</summary>
public interface IWorldMapManager
{
    /// <summary>Tells the map where the world has moved.</summary>
    void SetMapPosition(float fX, float fZ);

    Vector2Int WorldPositionToHexPosition(Vector3 position);

    void ActiveLight(bool active);

    Light? GetLight();

    Vector3 HexPositionToWorldPosition(int q, int r);

    HexGridData? GetFieldInfoByHex(int q, int r);

    float GetMapCellSize();
}
