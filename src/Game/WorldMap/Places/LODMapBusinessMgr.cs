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
        _mapData.awaited.Remove(nodeID);
    }

    public void RemoveAllNode()
    {
        foreach (var entry in _mapData.showedNodeList.Values)
            _RemoveNode(entry.groupID, false);
        _mapData.Clear();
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
        return GetNodeInfo(nodeID) is { } node ? _AddShowedData(node) : null;
    }

    private void Choose(int mapID, Business_mapData data) => (_mapID, _mapData, _businessInfo) = (mapID, data, null);

    private void _ShowNode(LODMapBusinessNodeInfo nodeInfo, Action<int>? callback, int nAddPriority)
    {
        if (!_gameMode)
            return;
        _mapData.awaited.Add(nodeInfo.ID);
        var scenes = SceneMgr.GetInstance();
        if (scenes.GetLODMapDataBridge() is not { } bridge || bridge != scenes.GetLODMapDataBridge(_mapID))
            return;
        var data = _mapData;
        var asked = (nodeInfo.NodeName, nodeInfo.CellX, nodeInfo.CellY);
        bridge.AddNode(nodeInfo.CellX, nodeInfo.CellY, nodeInfo.NodeName + "_", group =>
        {
            if (data == _mapData)
                CheckModify(nodeInfo.ID, asked, group, callback, nAddPriority);
            else if (group != 0) // The next map has been chosen. This one places it again when it is shown.
                bridge.RemoveNode(group, 0, true);
        }, 0, true, nAddPriority);
    }

    /// <summary>Meanwhile the place may have been changed, removed, or placed by another wish.</summary>
    private void CheckModify(int nodeID, (string Name, short X, short Y) asked, int groupID, Action<int>? callback, int nAddPriority)
    {
        var entry = _mapData.showedNodeList.GetValueOrDefault(nodeID);
        if (entry is not { groupID: 0 } || !_mapData.awaited.Contains(nodeID))
        {
            _RemoveNode(groupID, true);
            callback?.Invoke(entry?.groupID ?? 0);
        }
        else if (asked != (entry.nodeInfo.NodeName, entry.nodeInfo.CellX, entry.nodeInfo.CellY))
        {
            _RemoveNode(groupID, true);
            _ShowNode(entry.nodeInfo, callback, nAddPriority);
        }
        else
        {
            _mapData.awaited.Remove(nodeID);
            entry.groupID = groupID;
            if (groupID != 0)
                _mapData.showedGroupIDList[groupID] = nodeID;
            callback?.Invoke(groupID);
        }
    }

    private LODMapBusinessMgr_Data _AddShowedData(LODMapBusinessNodeInfo nodeInfo)
    {
        var copy = new LODMapBusinessNodeInfo { ID = nodeInfo.ID, NodeName = nodeInfo.NodeName, CellX = nodeInfo.CellX, CellY = nodeInfo.CellY };
        return _mapData.showedNodeList[nodeInfo.ID] = new() { nodeInfo = copy };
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
        // One that is still on its way is seen to be outdated when it arrives.
        if (entry.groupID == 0 || !_RemoveNode(entry.groupID, true))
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
