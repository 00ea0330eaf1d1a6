using System;
using System.Collections.Generic;
using Brimhold.Engine;
using OpenScripts.GameApp.LODMap.Tools.ResourcesTool;

namespace Brimhold.Game.WorldMap;

/// <summary>
/// Holds the maps that have been entered. The cells of a map that is loaded in pieces are asked for here; those of a map held whole
/// stand in its <see cref="MapLayerInfo"/>s.
/// </summary>
public partial class MapInfoMgr : IInfoMgr
{
    /// <summary>Changes that the view has yet to show; the view takes them off.</summary>
    public readonly List<MapInfoMgr_ModifyNode> ModifyNodeList = [];

    private readonly MapCollection _mapCollection = new();
    private readonly Dictionary<int, MapInfo> _mapInfoList = [];

    /// <summary>The maps that were loaded in pieces; one may stand here several times.</summary>
    private readonly List<int> _clipMapList = [];
    private readonly MapClipLoader2 _MapClipLoader = new();
    private DateTime m_startTime = DateTime.Now;

    public void Init()
    {
    }

    /// <summary>Loads the list of maps unless it is there.</summary>
    public void LoadMapCollection(Action? callback) => callback?.Invoke();

    /// <param name="loadClip">The map is stored in pieces.</param>
    /// <param name="callback">Always comes, unless the maps are cleared first; with null when the map is missing or damaged.</param>
    public void LoadMapInfo(int mapID, bool loadClip, Action<MapInfo?>? callback) => callback?.Invoke(GetMapInfo(mapID));

    public MapInfo? GetMapInfo(int mapID) => _mapInfoList.GetValueOrDefault(mapID);

    public MapCollection GetMapCollection() => _mapCollection;

    public bool IsClipMap(int mapID) => _clipMapList.Contains(mapID);

    /// <summary>Only for maps that are loaded in pieces.</summary>
    public MapCellInfo? GetMapCellInfo(int mapID, int levelID, Vector2Int cellPos) => _MapClipLoader.GetMapCellInfo(mapID, levelID, cellPos);

    /// <inheritdoc cref="GetMapCellInfo"/>
    public GroupNode? GetGroupNode(int mapID, int groupID) => _MapClipLoader.GetGroupNode(mapID, groupID);

    /// <summary>Begins a slice of time for the search that gives up the frame when it has taken too long.</summary>
    public void UpdateStartTime() => m_startTime = DateTime.Now;

    /// <returns>Milliseconds since <see cref="UpdateStartTime"/>.</returns>
    public int GetCostTime() => (int)(DateTime.Now - m_startTime).TotalMilliseconds;

    /// <summary>Forgets all loaded maps, but not the list of maps.</summary>
    public void Clear()
    {
        _mapInfoList.Clear();
        _MapClipLoader.Clear();
        ModifyNodeList.Clear();
        ForgetWaitingNodes();
    }

    /// <summary>Ends the placing of nodes that still wait for their turn.</summary>
    partial void ForgetWaitingNodes();
}
