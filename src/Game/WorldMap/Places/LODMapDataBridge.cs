using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.WorldMap;
using OpenScripts.GameApp.LODMap.Tools.ResourcesTool;

namespace OpenScripts.GameApp.LODMap.Bridge;

/// <summary>
/// Lets scripts change what stands on one map, and ask which cells are taken. What they have placed stays with the map while another
/// one is shown. Answers that arrive after the map was left never come.
/// </summary>
public class LODMapDataBridge
{
    /// <summary>The map's own groups count up from 0, those of the scripts down from here.</summary>
    private const int FirstGroup = -1000;

    /// <summary>What the file of taken cells holds before them.</summary>
    private const int HeadBytes = 5;

    private readonly MapInfoMgr _mapInfoMgr = InfoMgr.GetInstance().GetInfoMgr<MapInfoMgr>();
    private readonly MapEditorInfo _mapEditorInfo = new() { GroupIDCache = FirstGroup };
    private readonly LightmapImporter _LightmapImporter = new();
    private readonly MapInfo _mapInfo;
    private readonly int _mapID;
    private LODMapMgr? _mapMgr;
    private byte[]? _occupiedCells;

    /// <summary>How often the map was left, so that an answer to an earlier visit doesn't count for this one.</summary>
    private int leaves;

    /// <param name="mapInfo">Of that map.</param>
    public LODMapDataBridge(int mapID, MapInfo mapInfo) => (_mapID, _mapInfo) = (mapID, mapInfo);

    /// <param name="mapMgr">What shows the map; null while nothing does.</param>
    public void SetLODMapMgr(LODMapMgr? mapMgr) => _mapMgr = mapMgr;

    /// <summary>Places a node that its author has saved under that name.</summary>
    /// <param name="callback">Gets the group's id; 0 when there is no such node.</param>
    /// <param name="Aufofresh">Shows the change by itself. With false all of the view is built anew, which many changes can share.</param>
    /// <param name="nAddPriority">See <see cref="MapInfoMgr.AddNodeGroup2"/>.</param>
    public void AddNode(int cellX, int cellY, string nodeName, Action<int>? callback, int layerID, bool Aufofresh, int nAddPriority)
    {
        var asked = leaves;
        NodeEditorInfoMgr.GetInstance().GetNodeEditorInfo(nodeName, authored =>
        {
            if (!IsCurrent(asked))
                return;
            if (authored == null)
            {
                callback?.Invoke(0);
                return;
            }
            var node = new MapEditorNodeInfo
            {
                CellX = cellX,
                CellY = cellY,
                GroupID = _mapEditorInfo.GroupIDCache--,
                NodeName = nodeName.EndsWith('_') ? nodeName[..^1] : nodeName,
            };
            PlacedOn(layerID).Add(node.GroupID, node);
            _mapInfoMgr.AddNodeGroup2(_mapID, layerID, node, authored, node.NodeName, Aufofresh, true, nAddPriority);
            RefreshUnless(Aufofresh);
            callback?.Invoke(node.GroupID);
        });
    }

    /// <summary>Takes away what scripts have placed, or a group of the map's own.</summary>
    /// <inheritdoc cref="AddNode"/>
    public void RemoveNode(int groupID, int layerID, bool Aufofresh)
    {
        if (PlacedOn(layerID).Remove(groupID, out var node))
            _mapInfoMgr.RemoveNode(_mapID, layerID, node, groupID, Aufofresh);
        else
            _mapInfoMgr.RemoveGroupNode(_mapID, layerID, groupID, Aufofresh);
        RefreshUnless(Aufofresh);
    }

    /// <returns>The group's cell; (0, 0) when there is no such group.</returns>
    public Vector2Int GetNodePos(int groupID, int layerID)
    {
        if (PlacedOn(layerID).TryGetValue(groupID, out var node))
            return new(node.CellX, node.CellY);
        foreach (var level in _mapInfo.LODList)
        {
            if (level.DetailInfo.LayerList.ElementAtOrDefault(layerID) is { } own && _mapInfoMgr.FindGroup(_mapID, own, groupID) is { } place)
                return place.pos;
        }
        return default;
    }

    /// <summary>Loads which cells are taken, for <see cref="CellOccupied"/>.</summary>
    /// <param name="callback">Gets false when the map has no such file.</param>
    public void LoadOccupiedCells(Action<bool>? callback)
    {
        if (_occupiedCells != null)
        {
            callback?.Invoke(true);
            return;
        }
        var asked = leaves;
        ResourceMgr.GetInstance().LoadTextAsset($"OccupiedCells_{_mapID}", file =>
        {
            // Not at once: a later visit may wait for the same file.
            ResourceMgr.GetInstance().UnloadSoon(file);
            if (!IsCurrent(asked))
                return;
            _occupiedCells ??= file?.Bytes;
            callback?.Invoke(_occupiedCells != null);
        }, 2);
    }

    /// <returns>true also outside the map, and for all that the loaded file doesn't tell.</returns>
    public bool CellOccupied(int cellX, int cellY)
    {
        if (_occupiedCells == null || cellX < 0 || cellY < 0 || cellX >= _mapInfo.CellWidth || cellY >= _mapInfo.CellHeight)
            return true;
        var cell = cellX + cellY * _mapInfo.CellWidth;
        var place = HeadBytes + cell / 8;
        return place >= _occupiedCells.Length || (_occupiedCells[place] & 0x80 >> cell % 8) != 0;
    }

    /// <inheritdoc cref="LightmapImporter.ConnectLightmap"/>
    public void ConnectLightMap(GameObject nodeObj, string nodeName, Action<bool>? callback)
    {
        var asked = leaves;
        _LightmapImporter.ConnectLightmap(nodeObj.Transform, nodeName, found =>
        {
            if (IsCurrent(asked))
                callback?.Invoke(found);
        });
    }

    /// <summary>The map is left.</summary>
    public void Clear()
    {
        (_occupiedCells, _mapMgr) = (null, null);
        leaves++;
    }

    private Dictionary<int, MapEditorNodeInfo> PlacedOn(int layerID)
    {
        if (!_mapEditorInfo.LayerInfos.TryGetValue(layerID, out var layer))
            _mapEditorInfo.LayerInfos.Add(layerID, layer = new());
        return layer.NodeList;
    }

    private bool IsCurrent(int asked) => asked == leaves && _mapMgr != null;

    private void RefreshUnless(bool shownByItself)
    {
        if (!shownByItself)
            _mapMgr?.ForceRefresh();
    }
}
