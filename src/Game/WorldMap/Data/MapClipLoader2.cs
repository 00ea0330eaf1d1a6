using System;
using System.Collections.Generic;
using Brimhold.Engine;
using OpenScripts.GameApp.LODMap.Tools.ResourcesTool;

namespace Brimhold.Game.WorldMap;

/// <summary>Holds maps as the bytes of their files of pieces, and makes records only of the cells and groups that are asked for.</summary>
public class MapClipLoader2
{
    private readonly MapClipTool2 _MapClipTool = new();
    private readonly Dictionary<int, MapClipLoader2Info> _maplist = [];

    /// <summary>Grows with each <see cref="Clear"/>, so that late files are told from present ones.</summary>
    private int clears;

    /// <param name="callback">Gets null when one of the map's two files is missing or damaged. Doesn't come when the maps are cleared first.</param>
    public void LoadMapInfo(int mapID, Action<MapInfo?> callback)
    {
        if (_maplist.TryGetValue(mapID, out var known))
        {
            callback(known.mapInfo);
            return;
        }
        var asked = clears;
        var path = "Assets" + _MapClipTool.GetClipFileName(mapID);
        ResourceMgr.GetInstance().LoadTextAsset(path, file =>
        {
            if (asked != clears)
                return;
            if (MapFiles.Read<MapClipLoader2Info>(path, file, Open) is not { } clips)
            {
                ResourceMgr.GetInstance().UnloadSoon(file);
                callback(null);
                return;
            }
            clips.asset = file;
            MapFiles.Load<MapInfo>("Assets" + _MapClipTool.GetMapFileName(mapID), SerializeClass.GetInstance().Read_MapInfo, map =>
            {
                if (asked != clears)
                    return;
                clips.mapInfo = map;
                // Only whole maps are kept; one that came by another request meanwhile stays, with what was changed on it.
                if (map == null)
                    ResourceMgr.GetInstance().Unload(file);
                else if (!_maplist.TryAdd(mapID, clips))
                    map = _maplist[mapID].mapInfo;
                callback(map);
            });
        }, 2);
    }

    public MapCellInfo? GetMapCellInfo(int mapID, int levelID, Vector2Int cellID)
    {
        if (!_maplist.TryGetValue(mapID, out var map))
            return null;
        if (!map.cellInfoList.TryGetValue(levelID, out var cells))
            map.cellInfoList.Add(levelID, cells = []);
        if (cells.TryGetValue(cellID, out var cell))
            return cell;
        try
        {
            cell = _MapClipTool.GetMapCellInfo(map.mapClipToo2Info, map.clipBuf, levelID, cellID);
            // Most cells are empty. Asking the file's table again is cheaper than remembering them all.
            if (cell == null)
                return null;
        }
        catch (ArgumentException e)
        {
            EngineLog.Error($"Cell {cellID} of map {mapID}, level {levelID}, is damaged: {e.Message}");
        }
        cells.Add(cellID, cell);
        return cell;
    }

    public GroupNode? GetGroupNode(int mapID, int groupID)
    {
        if (!_maplist.TryGetValue(mapID, out var map))
            return null;
        if (map.groupNodeList.TryGetValue(groupID, out var group))
            return group;
        group = _MapClipTool.GetGroupNode(map.mapClipToo2Info, map.clipBuf, groupID);
        if (group != null)
            map.groupNodeList.Add(groupID, group);
        return group;
    }

    /// <summary>Adds a cell made by the game, after it was looked up in vain; one that is there stays.</summary>
    public void AddMapCellInfo(int mapID, int levelID, Vector2Int cellID, MapCellInfo mapCellInfo)
    {
        if (_maplist.TryGetValue(mapID, out var map) && map.cellInfoList.TryGetValue(levelID, out var cells) && cells.GetValueOrDefault(cellID) == null)
            cells[cellID] = mapCellInfo;
    }

    /// <summary>Also takes the place of a cell that is there.</summary>
    /// <inheritdoc cref="AddMapCellInfo"/>
    internal void SetMapCellInfo(int mapID, int levelID, Vector2Int cellID, MapCellInfo mapCellInfo)
    {
        if (_maplist.TryGetValue(mapID, out var map) && map.cellInfoList.TryGetValue(levelID, out var cells))
            cells[cellID] = mapCellInfo;
    }

    /// <summary>Adds a group made by the game; one that is there, or was removed, stays so.</summary>
    public void AddGroupNode(int mapID, int groupID, GroupNode groupNode)
    {
        if (_maplist.TryGetValue(mapID, out var map))
            map.groupNodeList.TryAdd(groupID, groupNode);
    }

    /// <returns>The removed group's <see cref="GroupNode.GroupInfoID"/>; -1 when there is no such group.</returns>
    public int RemoveGroupNode(int mapID, int groupID, bool Aufofresh)
    {
        if (GetGroupNode(mapID, groupID) is not { } group)
            return -1;
        _maplist[mapID].groupNodeList[groupID] = null;
        return group.GroupInfoID;
    }

    public void Clear()
    {
        clears++;
        foreach (var map in _maplist.Values)
            ResourceMgr.GetInstance().Unload(map.asset);
        _maplist.Clear();
    }

    private void Open(byte[] bytes, MapClipLoader2Info clips) => (clips.clipBuf, clips.mapClipToo2Info) = (bytes, _MapClipTool.GetClipInfo(bytes));
}
