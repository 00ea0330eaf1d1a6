using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Script;
using HexTiles;
using OpenScripts.GameApp.LODMap.Bridge;
using Quarn.Runtime;

namespace Brimhold.Game.HexMap;

/// <summary>
/// What scripts do with the map of hexagonal tiles. Outside the map, places are the origin, cells have no data and marking does nothing.
/// Cells are named by their axes q and r.
/// </summary>
public partial class WorldMapManager : MonoSingleton<WorldMapManager>, IWorldMapManager
{
    private HexTileMap? m_map;
    private Action? onReqLocation;
    private Action<bool>? onComplete;

    /// <summary>Whether the map has loaded.</summary>
    public bool isMapInit { get; private set; }

    /// <summary>Enters a map, and leaves the one before.</summary>
    /// <param name="sceneName">The map's id.</param>
    /// <param name="actionReqLocation">Called once when the map is built: then place the camera and call <see cref="SetLocation"/>. Without it the map shows itself.</param>
    /// <param name="actionComplete">Called once at the end of the loading, with false when there is no such map.</param>
    /// <param name="initLayer">A mask of the layers that the loading waits for: 1 the ground, 4 the grid.</param>
    public void OnEnter(string sceneName, Action? actionReqLocation, Action<bool>? actionComplete, ushort initLayer)
    {
        Clear();
        SetCityShapeCfg(0, 0, 0);
        m_lstRange = [];
        (onReqLocation, onComplete) = (actionReqLocation, actionComplete);
        m_map = HexTileMap.Create(null, sceneName, actionReqLocation is null ? null : MapReqLocation, MapLoading, initLayer);
    }

    public void OnExit()
    {
        if (m_map)
            m_map.Hide();
        Clear();
    }

    /// <summary>Leaves the map. Nobody hears of its loading any more.</summary>
    public void Clear()
    {
        isMapInit = false;
        (onReqLocation, onComplete) = (null, null);
        (m_lstRange, m_CityShape) = (null, null);
        var left = m_map;
        m_map = null;
        left?.Destroy();
    }

    /// <summary>The map may go on loading, but calls nobody back.</summary>
    public void LoadSceneFinish() => (onReqLocation, onComplete) = (null, null);

    /// <summary>Shows the map that waits for it, or loads all layers anew after the camera went elsewhere.</summary>
    public void SetLocation()
    {
        if (m_map)
            m_map.SetLocation(MapLoading);
    }

    /// <summary>Moves the map to that place in the world.</summary>
    public void SetMapPosition(float fX, float fZ)
    {
        if (m_map)
            m_map.position = new Vector3(fX, 0, fZ);
    }

    /// <summary>Locks layers so that nothing shows them, or unlocks them. The mask has the bits of <see cref="LayerType"/>.</summary>
    public void SetLayerVisible(ushort layers, bool value)
    {
        if (m_map)
            m_map.SetLayerVisible(layers, value);
    }

    /// <summary>Always false.</summary>
    public bool MapInitOver() => false;

    public float GetNodeScale() => 1;

    /// <summary>The same for all maps, whatever the size of their cells.</summary>
    public float GetMapCellSize() => 7;

    /// <summary>The middle of a cell.</summary>
    public Vector3 HexPositionToWorldPosition(int q, int r) => m_map ? m_map.HexPositionToWorldPosition(HexCoords.CreateFromQR(q, r)) : default;

    public Vector3 FractionalGridToWorldPosition(float fQ, float fR) => m_map ? m_map.FractionalGridToWorldPosition(fQ, fR) : default;

    public Vector2Int WorldPositionToHexPosition(Vector3 vWorld) => m_map ? m_map.WorldPositionToHexPosition(vWorld) : default;

    public Vector2 WorldPositionToFractionalGrid(Vector3 vWorld) => m_map ? m_map.WorldPositionToFractionalGrid(vWorld) : default;

    /// <returns>The cell's column and row.</returns>
    public Vector2Int GetOffsetPos(int q, int r)
    {
        HexCoords.ToOffsetFromAxial(q, r, out var x, out var z);
        return new Vector2Int(x, z);
    }

    /// <summary>How many steps it is from one cell to another.</summary>
    public int Distance(int sQ, int sR, int dQ, int dR) => (Math.Abs(sQ - dQ) + Math.Abs(sQ + sR - dQ - dR) + Math.Abs(sR - dR)) / 2;

    protected override void OnDispose()
    {
        base.OnDispose();
        Clear();
    }

    private void MapReqLocation() => onReqLocation?.Invoke();

    private void MapLoading(float progress)
    {
        var reporting = m_map;
        LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LoadingProcess, progress);
        // The script may have left the map in this call, or entered the next one.
        if (progress < 1 || isMapInit || !m_map || m_map != reporting)
            return;
        isMapInit = m_map.CurrentProfile;
        var told = onComplete;
        onComplete = null;
        told?.Invoke(isMapInit);
    }
}
