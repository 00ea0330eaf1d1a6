using System.Collections.Generic;
using System.IO;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

// What the map editor does with places: it adds, moves and removes them in the map's own list, and groups them by island.
public partial class LODMapBusinessMgr
{
    private LODMapBusinessEditorInfo? _LODMapBusinessEditorInfo;

    /// <summary>Adds a place to the map's list and shows it.</summary>
    public void AddNodeForEdit(string nodeName, int cellX, int cellY)
    {
        if (_businessInfo is not { } info)
            return;
        var id = ++info.IDCache;
        info.NodeList.Add(id, new() { ID = id, NodeName = nodeName, CellX = (short)cellX, CellY = (short)cellY });
        ShowNode(id, null, 0);
    }

    public void DeleteNodeForEdit(int nodeID)
    {
        RemoveNode(nodeID);
        if (_mapData.showedNodeList.Remove(nodeID, out var entry))
            _mapData.showedGroupIDList.Remove(entry.groupID);
        _businessInfo?.NodeList.Remove(nodeID);
        LeaveIsland(nodeID);
    }

    /// <param name="groupID">What stands for the place after the move.</param>
    public void ModifyNodPosForEdit(int nodeID, int cellX, int cellY, int groupID)
    {
        if (GetNodeInfo(nodeID) is not { } node)
            return;
        (node.CellX, node.CellY) = ((short)cellX, (short)cellY);
        if (!_mapData.showedNodeList.TryGetValue(nodeID, out var entry))
            return;
        (entry.nodeInfo.CellX, entry.nodeInfo.CellY) = (node.CellX, node.CellY);
        _mapData.showedGroupIDList.Remove(entry.groupID);
        entry.groupID = groupID;
        _mapData.showedGroupIDList[groupID] = nodeID;
    }

    /// <param name="islandName">null or empty: the place belongs to no island any more.</param>
    /// <param name="cellPosition">Where the island lies, if it is a new one.</param>
    public void ModifyNodeLocation(int nodeID, string? islandName, Vector2Int cellPosition)
    {
        if (_LODMapBusinessEditorInfo is not { } info)
            return;
        LeaveIsland(nodeID);
        if (string.IsNullOrEmpty(islandName))
            return;
        if (!info.LocationList.TryGetValue(islandName, out var island))
            info.LocationList.Add(islandName, island = new() { CellPosition = cellPosition });
        island.NodeIDList.Add(nodeID);
        info.NodeList[nodeID] = islandName;
    }

    public string? GetNodeLocation(int nodeID) => _LODMapBusinessEditorInfo?.NodeList.GetValueOrDefault(nodeID);

    public LODMapBusinessEditorInfo_NodeList? GetLocationNodeList(string islandName) =>
        _LODMapBusinessEditorInfo?.LocationList.GetValueOrDefault(islandName);

    public void SetLocationCell(string islandName, Vector2Int cell)
    {
        if (GetLocationNodeList(islandName) is { } island)
            island.CellPosition = cell;
    }

    public LODMapBusinessEditorInfo? GetLODMapBusinessEditorInfo() => _LODMapBusinessEditorInfo;

    /// <summary>Saves the islands and the places.</summary>
    /// <returns>The places' file; empty when no map was chosen.</returns>
    /// <exception cref="InvalidDataException">One of the stored files is damaged. It stays as it is.</exception>
    public string SaveBusinessInfo()
    {
        if (_LODMapBusinessEditorInfo != null)
        {
            var file = MapFiles.AssetFolder + EditorFile;
            MapFiles.ReadStored<LODMapBusinessEditorInfo>(file, SerializeClass.GetInstance().Read_LODMapBusinessEditorInfo);
            SerializeClass.GetInstance().Save_LODMapBusinessEditorInfo(file, _LODMapBusinessEditorInfo);
        }
        return _businessInfo == null ? "" : _businessInfoMgr.SaveBusinessInfo(_mapID, _businessInfo);
    }

    /// <summary>Loads the chosen map's islands, which all operations here need. A map without them has none yet.</summary>
    public void LoadLODMapBusinessEditorInfo()
    {
        var mapID = _mapID;
        MapFiles.Load<LODMapBusinessEditorInfo>("Assets" + EditorFile, SerializeClass.GetInstance().Read_LODMapBusinessEditorInfo, info =>
        {
            if (mapID == _mapID)
                _LODMapBusinessEditorInfo = info ?? new();
        });
    }

    private string EditorFile => $"/Res/LODMapEditor/MapEditor/EditorRes/MapInfo/BusinessEditorInfo_{_mapID}.bytes";

    private void LeaveIsland(int nodeID)
    {
        if (_LODMapBusinessEditorInfo is { } info && info.NodeList.Remove(nodeID, out var island))
            GetLocationNodeList(island)?.NodeIDList.Remove(nodeID);
    }
}
