using System;
using System.Collections.Generic;
using System.Diagnostics;
using Brimhold.Engine;
using OpenScripts.GameApp.LODMap.Tools.ResourcesTool;
using Quarn.Runtime;

namespace Brimhold.Game.WorldMap;

/// <summary>
/// Holds the maps that have been entered. The cells of a map that is loaded in pieces are asked for here; those of a map held whole
/// stand in its <see cref="MapLayerInfo"/>s.
/// </summary>
public partial class MapInfoMgr : IInfoMgr
{
    /// <summary>Changes that the view has yet to show; the view takes them off.</summary>
    public readonly List<MapInfoMgr_ModifyNode> ModifyNodeList = [];

    private MapCollection _mapCollection = new();
    private bool isMapListLoaded, isMapListDamaged;
    private readonly Dictionary<int, MapInfo> _mapInfoList = [];

    /// <summary>Who waits for each map that is being read.</summary>
    private readonly Dictionary<int, List<Action<MapInfo?>?>> waiting = [];

    /// <summary>The maps that were loaded in pieces; one may stand here several times.</summary>
    private readonly List<int> _clipMapList = [];
    private readonly MapClipLoader2 _MapClipLoader = new();
    private long m_startTime = Stopwatch.GetTimestamp();

    /// <summary>The next game may have other maps, since the content can change between the two.</summary>
    public void Init() => GameSession.Ended += () => (_mapCollection, isMapListLoaded, isMapListDamaged) = (new MapCollection(), false, false);

    /// <summary>Loads the list of maps unless it is there. When its file is missing or damaged, the list is empty.</summary>
    public void LoadMapCollection(Action? callback)
    {
        if (isMapListLoaded)
        {
            callback?.Invoke();
            return;
        }
        ResourceMgr.GetInstance().LoadTextAsset(MapListFile, file =>
        {
            var list = MapFiles.Read<MapCollection>(MapListFile, file, SerializeClass.GetInstance().Read_MapCollection);
            ResourceMgr.GetInstance().UnloadSoon(file);
            isMapListDamaged = file != null && list == null;
            TakeMapList(list);
            callback?.Invoke();
        }, 2);
    }

    /// <param name="loadClip">The map is stored in pieces.</param>
    /// <param name="callback">
    /// Gets null when the map is missing or damaged. Comes before this returns when the map is there, and not at all when the maps are
    /// cleared first.
    /// </param>
    public void LoadMapInfo(int mapID, bool loadClip, Action<MapInfo?>? callback)
    {
        if (GetMapInfo(mapID) is { } known)
        {
            callback?.Invoke(known);
            return;
        }
        if (waiting.TryGetValue(mapID, out var others))
        {
            others.Add(callback);
            return;
        }
        List<Action<MapInfo?>?> callbacks = [callback];
        waiting.Add(mapID, callbacks);
        LoadMapCollection(() =>
        {
            if (!IsAwaited(mapID, callbacks))
                return;
            if (loadClip)
                _MapClipLoader.LoadMapInfo(mapID, Take);
            else
                MapFiles.Load<MapInfo>("Assets" + GetFileName(mapID), SerializeClass.GetInstance().Read_MapInfo, Take);
        });

        void Take(MapInfo? map)
        {
            if (!IsAwaited(mapID, callbacks))
                return;
            waiting.Remove(mapID);
            if (map != null && map.FileInfo.MapID != mapID)
            {
                EngineLog.Error($"The file of map {mapID} holds map {map.FileInfo.MapID}");
                map = null;
            }
            if (map != null)
                AddMapInfo(map, loadClip);
            foreach (var waitingCallback in callbacks)
                waitingCallback?.Invoke(map);
        }
    }

    public MapInfo? GetMapInfo(int mapID) => _mapInfoList.GetValueOrDefault(mapID);

    public MapCollection GetMapCollection() => _mapCollection;

    public bool IsClipMap(int mapID) => _clipMapList.Contains(mapID);

    /// <summary>Only for maps that are loaded in pieces.</summary>
    public MapCellInfo? GetMapCellInfo(int mapID, int levelID, Vector2Int cellPos) => _MapClipLoader.GetMapCellInfo(mapID, levelID, cellPos);

    /// <inheritdoc cref="GetMapCellInfo"/>
    public GroupNode? GetGroupNode(int mapID, int groupID) => _MapClipLoader.GetGroupNode(mapID, groupID);

    /// <summary>Also when the layer is held whole, as all but the first are on a map that is loaded in pieces.</summary>
    internal MapCellInfo? FindCell(int mapID, int levelID, MapLayerInfo layer, Vector2Int cellPos) =>
        layer.ClipLoad ? GetMapCellInfo(mapID, levelID, cellPos) : layer.CellInfoList.GetValueOrDefault(new Vector2Short(cellPos));

    /// <inheritdoc cref="FindCell"/>
    internal GroupNode? FindGroup(int mapID, MapLayerInfo layer, int groupID) =>
        layer.ClipLoad ? GetGroupNode(mapID, groupID) : layer.GroupPosList.GetValueOrDefault(groupID);

    /// <summary>Begins a slice of time for a search that gives up the frame when it has taken too long.</summary>
    public void UpdateStartTime() => m_startTime = Stopwatch.GetTimestamp();

    /// <returns>Milliseconds since <see cref="UpdateStartTime"/>.</returns>
    public int GetCostTime() => (int)Stopwatch.GetElapsedTime(m_startTime).TotalMilliseconds;

    /// <summary>Forgets all loaded maps, but not the list of maps.</summary>
    public void Clear()
    {
        _mapInfoList.Clear();
        waiting.Clear();
        _MapClipLoader.Clear();
        ModifyNodeList.Clear();
        ForgetWaitingNodes();
    }

    private void TakeMapList(MapCollection? stored)
    {
        if (stored != null && !isMapListLoaded)
        {
            // Maps that were added meanwhile are newer than the file.
            foreach (var (id, map) in stored.mapList)
                _mapCollection.mapList.TryAdd(id, map);
        }
        isMapListLoaded = true;
    }

    private bool IsAwaited(int mapID, List<Action<MapInfo?>?> callbacks) => ReferenceEquals(waiting.GetValueOrDefault(mapID), callbacks);
}
