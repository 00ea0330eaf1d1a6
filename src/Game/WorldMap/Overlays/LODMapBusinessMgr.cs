using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using OpenScripts.GameApp.LODMap.Tools;

namespace Brimhold.Game.WorldMap;

/// <summary>
/// The places that scripts show on a map by themselves: show, rename, move and remove them by their ids. Changes are made to copies, so
/// that the map's list stays as it was loaded. A place that is changed while it is being placed is placed again.
/// </summary>
public partial class LODMapBusinessMgr : Singleton<LODMapBusinessMgr>
{
    private readonly LODMapBusinessInfoMgr _businessInfoMgr = InfoMgr.GetInstance().GetInfoMgr<LODMapBusinessInfoMgr>();
    private readonly bool _gameMode = SceneMgr.GetInstance().GetGameMode();
    private readonly Dictionary<int, Business_mapData> _mapList = [];
    private LODMapBusinessInfo? _businessInfo;
    private int _mapID;
    private Business_mapData _mapData = new();

    /// <summary>Places that are on their way onto the map, and haven't changed since they were sent there.</summary>
    private HashSet<int> _showingList = [];

    /// <summary>Chooses the map and loads its places. What was shown on it before counts as shown.</summary>
    /// <param name="callback">Comes also when the map has none. Not when another map is chosen meanwhile.</param>
    public void Init(int mapID, Action? callback)
    {
        if (!_mapList.TryGetValue(mapID, out var data))
            _mapList.Add(mapID, data = new());
        Choose(mapID, data);
        _businessInfoMgr.LoadBusinessInfo(mapID, info =>
        {
            if (mapID != _mapID)
                return;
            _businessInfo = info;
            callback?.Invoke();
        });
    }

    /// <summary>A map without places of its own is entered.</summary>
    internal void ChooseNone() => Choose(0, new());

    /// <summary>Places what was asked for while the map wasn't shown, or left before it stood.</summary>
    internal void OnMapShown()
    {
        foreach (var id in _mapData.awaited.ToArray())
        {
            if (_mapData.showedNodeList.TryGetValue(id, out var entry) && entry.groupID == 0)
                _ShowNode(entry.nodeInfo, null, 0);
        }
    }

    /// <summary>Forgets what is shown on every map, and the loaded lists.</summary>
    public void Clear()
    {
        foreach (var data in _mapList.Values)
            data.Clear();
        _businessInfoMgr.Clear();
    }

    /// <summary>Shows every place anew.</summary>
    public void ShowAllNode()
    {
        RemoveAllNode();
        foreach (var id in GetNodeList()?.Keys.ToArray() ?? [])
            ShowNode(id, null, 0);
    }

    /// <param name="callback">Gets the group that stands for the place; 0 when it was removed before it stood.</param>
    /// <param name="nAddPriority">See <see cref="MapInfoMgr.AddNodeGroup2"/>.</param>
    public void ShowNode(int nodeID, Action<int>? callback, int nAddPriority)
    {
        if (EntryOf(nodeID) is not { } entry)
            return;
        if (entry.groupID == 0)
            _ShowNode(entry.nodeInfo, callback, nAddPriority);
        else
            callback?.Invoke(entry.groupID);
    }

    public void RemoveNode(int nodeID)
    {
        if (_mapData.showedNodeList.TryGetValue(nodeID, out var entry) && _RemoveNode(entry.groupID, true))
        {
            _mapData.showedGroupIDList.Remove(entry.groupID);
            _mapData.showedNodeList.Remove(nodeID);
            entry.groupID = 0;
        }
        _showingList.Remove(nodeID);
        _mapData.awaited.Remove(nodeID);
    }

    public void RemoveAllNode()
    {
        foreach (var entry in _mapData.showedNodeList.Values)
            _RemoveNode(entry.groupID, false);
        _mapData.Clear();
        _showingList.Clear();
    }

    public void ModifyNode(int nodeID, string newNodeName)
    {
        if (EntryOf(nodeID) is not { } entry)
            return;
        entry.nodeInfo.NodeName = newNodeName;
        PlaceAgain(entry);
    }

    public void ModifyNodePos(int nodeID, int cellX, int cellY)
    {
        if (EntryOf(nodeID) is not { } entry)
            return;
        (entry.nodeInfo.CellX, entry.nodeInfo.CellY) = ((short)cellX, (short)cellY);
        PlaceAgain(entry);
    }

    /// <summary>The place as it was loaded.</summary>
    public LODMapBusinessNodeInfo? GetNodeInfo(int nodeID) => _businessInfo?.NodeList.GetValueOrDefault(nodeID);

    /// <returns>null before the map's places have arrived.</returns>
    public Dictionary<int, LODMapBusinessNodeInfo>? GetNodeList() => _businessInfo?.NodeList;

    public string? GetNodeDesc(int nodeID) => GetNodeInfo(nodeID)?.Desc;

    /// <summary>Where the place is shown, else where it belongs. For an unknown id, where the group with that id stands.</summary>
    public Vector2Int GetNodePos(int nodeID)
    {
        if ((_mapData.showedNodeList.GetValueOrDefault(nodeID)?.nodeInfo ?? GetNodeInfo(nodeID)) is { } node)
            return new(node.CellX, node.CellY);
        return SceneMgr.GetInstance().GetLODMapDataBridge()?.GetNodePos(nodeID, 0) ?? default;
    }

    /// <returns>0 while the place isn't shown.</returns>
    public int GetGroupID(int nodeID) => _mapData.showedNodeList.GetValueOrDefault(nodeID)?.groupID ?? 0;

    /// <returns>0 for a group that stands for no place.</returns>
    public int GetNodeIDByGroupID(int groupID) => _mapData.showedGroupIDList.GetValueOrDefault(groupID);

    /// <returns>Always null.</returns>
    public Dictionary<int, LODMapBusinessMgr_Data>? GetShowedNodeList() => null;

    /// <returns>null when the map has no such place.</returns>
    private LODMapBusinessMgr_Data? EntryOf(int nodeID)
    {
        if (_mapData.showedNodeList.TryGetValue(nodeID, out var shown))
            return shown;
        return GetNodeInfo(nodeID) is { } node ? _AddShowedData(node, 0) : null;
    }

    private void Choose(int mapID, Business_mapData data) => (_mapID, _mapData, _businessInfo, _showingList) = (mapID, data, null, []);

    private void _ShowNode(LODMapBusinessNodeInfo nodeInfo, Action<int>? callback, int nAddPriority)
    {
        if (!_gameMode)
            return;
        _mapData.awaited.Add(nodeInfo.ID);
        var scenes = SceneMgr.GetInstance();
        if (scenes.GetLODMapDataBridge() is not { } bridge || bridge != scenes.GetLODMapDataBridge(_mapID))
            return;
        var data = _mapData;
        _showingList.Add(nodeInfo.ID);
        bridge.AddNode(nodeInfo.CellX, nodeInfo.CellY, nodeInfo.NodeName + "_", group =>
        {
            if (data == _mapData)
                CheckModify(nodeInfo, group, callback, nAddPriority);
            else if (group != 0) // The next map has been chosen. This one places it again when it is shown.
                bridge.RemoveNode(group, 0, true);
        }, 0, true, nAddPriority);
    }

    private void CheckModify(LODMapBusinessNodeInfo nodeInfo, int groupID, Action<int>? callback, int nAddPriority)
    {
        if (_showingList.Remove(nodeInfo.ID))
        {
            _mapData.awaited.Remove(nodeInfo.ID);
            _TryAddShowedData(nodeInfo, groupID);
            callback?.Invoke(groupID);
            return;
        }
        _RemoveNode(groupID, true);
        if (_mapData.showedNodeList.ContainsKey(nodeInfo.ID))
            _ShowNode(nodeInfo, callback, nAddPriority);
        else
            callback?.Invoke(0);
    }

    private void _TryAddShowedData(LODMapBusinessNodeInfo nodeInfo, int groupID)
    {
        if (!_mapData.showedNodeList.TryGetValue(nodeInfo.ID, out var entry))
        {
            _AddShowedData(nodeInfo, groupID);
            return;
        }
        // A place that was asked for twice would otherwise stand there twice, and one of the two for good.
        if (entry.groupID != groupID)
            _RemoveNode(entry.groupID, true);
        _mapData.showedGroupIDList.Remove(entry.groupID);
        entry.groupID = groupID;
        if (groupID != 0)
            _mapData.showedGroupIDList[groupID] = nodeInfo.ID;
    }

    private LODMapBusinessMgr_Data _AddShowedData(LODMapBusinessNodeInfo nodeInfo, int groupID)
    {
        var copy = new LODMapBusinessNodeInfo { ID = nodeInfo.ID, NodeName = nodeInfo.NodeName, CellX = nodeInfo.CellX, CellY = nodeInfo.CellY };
        var entry = new LODMapBusinessMgr_Data { groupID = groupID, nodeInfo = copy };
        _mapData.showedNodeList[nodeInfo.ID] = entry;
        if (groupID != 0)
            _mapData.showedGroupIDList[groupID] = nodeInfo.ID;
        return entry;
    }

    /// <summary>Takes it off the map, also while another one is shown.</summary>
    /// <returns>false when there is no map to take it off.</returns>
    private bool _RemoveNode(int groupID, bool autoRefresh)
    {
        if (groupID == 0 || !_gameMode)
            return true;
        if (SceneMgr.GetInstance().GetLODMapDataBridge(_mapID) is not { } bridge)
            return false;
        bridge.RemoveNode(groupID, 0, autoRefresh);
        return true;
    }

    private void PlaceAgain(LODMapBusinessMgr_Data entry)
    {
        if (entry.groupID == 0)
        {
            // When it arrives, it is seen to be outdated.
            _showingList.Remove(entry.nodeInfo.ID);
            return;
        }
        if (!_RemoveNode(entry.groupID, true))
            return;
        _mapData.showedGroupIDList.Remove(entry.groupID);
        entry.groupID = 0;
        _ShowNode(entry.nodeInfo, null, 0);
    }
}

/// <summary>What is shown on one map.</summary>
public class Business_mapData
{
    /// <summary>By the place's id.</summary>
    public Dictionary<int, LODMapBusinessMgr_Data> showedNodeList = [];

    /// <summary>The place for which each group stands.</summary>
    public Dictionary<int, int> showedGroupIDList = [];

    /// <summary>Places that are to be shown and don't stand there yet.</summary>
    internal readonly HashSet<int> awaited = [];

    public void Clear()
    {
        awaited.Clear();
        showedNodeList.Clear();
        showedGroupIDList.Clear();
    }
}

public class LODMapBusinessMgr_Data
{
    /// <summary>0 while it doesn't stand on the map.</summary>
    public int groupID;
    public required LODMapBusinessNodeInfo nodeInfo;
}
