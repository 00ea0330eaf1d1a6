using System;
using Brimhold.Engine;
using Brimhold.Game.HexMap;
using HexTiles;
using OpenScripts.GameApp.LODMap.Bridge;
using OpenScripts.GameApp.LODMap.Tools.ResourcesTool;

namespace Brimhold.Game.WorldMap;

/// <summary>Answers the scripts' questions about places for the world map that is shown; without one it fails. Positions are its cells.</summary>
public class LODMapBridge : IWorldMapManager
{
    private static LODMapMgr Map => SceneMgr.GetInstance().GetLODMapMgr() ?? throw new InvalidOperationException("No world map is shown");

    /// <summary>The cell under a point of the screen.</summary>
    public Vector2Int GetScreenToMapQR(Vector2 screenPos) => Map.ScreenPointToCell(screenPos.x, screenPos.y);

    /// <summary>Always fails: here the camera moves, not the map.</summary>
    public void SetMapPosition(float fX, float fZ) => throw new NotImplementedException("The world map stays where it is; move its camera");

    public Vector2Int WorldPositionToHexPosition(Vector3 vWorld) => Map.WorldPointToCell(vWorld.x, vWorld.z);

    public Vector3 HexPositionToWorldPosition(int q, int r) => Map.CellPointToWorldPoint(q, r);

    public void ActiveLight(bool active) => WorldMapManager.Instance.ActiveLight(active);

    public Light? GetLight() => WorldMapManager.Instance.GetLight();

    public HexGridData? GetFieldInfoByHex(int q, int r) => WorldMapManager.Instance.GetFieldInfoByHex(q, r);

    public float GetMapCellSize() => SceneMgr.GetInstance().GetMapInfo()?.CellSize ?? throw new InvalidOperationException("No world map was shown");

    /// <inheritdoc cref="ResourceMgr.SetParam"/>
    public void SetLoadParam(int frameLoadMax, int loadingTaskMax) => ResourceMgr.GetInstance().SetParam(frameLoadMax, loadingTaskMax);
}
