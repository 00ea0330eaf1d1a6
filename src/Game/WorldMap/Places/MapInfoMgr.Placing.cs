using System;
using System.Collections;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Settings;
using OpenScripts.GameApp.LODMap.Tools.Map;

namespace Brimhold.Game.WorldMap;

// Placing authored nodes on a map that is shown, and taking them away. A node stands in every cell that one of its parts covers, on
// every level for which it was made. Finding these cells takes time, so most parts wait for their turn, those nearest to the camera first.
public partial class MapInfoMgr
{
    /// <summary>Parts that wait, by rising <see cref="MapNodeQueue.sortDistanceSq"/>.</summary>
    private readonly List<MapNodeQueue> m_vAddNodeQueue = [];

    // A part may be placed at once while the search for a waiting one pauses.
    private readonly GridViewTool promptSearch = new(), queueSearch = new();
    private Transform? m_pCameraTransform;
    private Routine? m_pCoroutine;

    /// <summary>Changes whenever the routine that places parts must not go on.</summary>
    private int placing;
    private bool isPlacing;

    /// <summary>Of the parts that waited, some stand in the shown map's cells now and are in no recorded change.</summary>
    private bool hasUnseen;

    /// <summary>The level on which parts are being placed.</summary>
    private int _levelID;

    /// <summary>The map that the view shows. Only its changes are recorded in <see cref="ModifyNodeList"/>.</summary>
    internal int? ShownMap { get; set; }

    /// <summary>The view must build itself anew to show all that waited.</summary>
    internal bool IsViewOutdated { get; set; }

    /// <summary>Places a node whose parts are shown once the view has taken the change over.</summary>
    /// <param name="aMapEditorNodeInfo">Where it stands, and its group's id. Gets the cells that it covers.</param>
    /// <param name="nodeName">Nodes of one name look alike.</param>
    /// <param name="Aufofresh">false records no change: the caller then has the view build itself anew, and so does the last part that waits.</param>
    /// <param name="updateCells">Not used.</param>
    /// <param name="nAddPriority">The higher, up to 255, the earlier it has its turn; below 0 it is placed at once.</param>
    public void AddNodeGroup2(
        int mapID, int layerID, MapEditorNodeInfo aMapEditorNodeInfo, NodeEditorInfo aNodeEditorInfo, string nodeName, bool Aufofresh, bool updateCells, int nAddPriority)
    {
        var map = GetMapInfo(mapID) ?? throw new InvalidOperationException($"Map {mapID} is not loaded");
        var group = aMapEditorNodeInfo.GroupID;
        var anchor = new Vector3(map.CellSize * (aMapEditorNodeInfo.CellX + 0.5f), 0, map.CellSize * (aMapEditorNodeInfo.CellY + 0.5f));
        var order = (anchor - SeenGround()).SqrLength / 10000 * (255 - Math.Min(nAddPriority, 255));
        ushort look = 0;
        for (_levelID = 0; _levelID < map.LODList.Count; _levelID++)
        {
            if (!aNodeEditorInfo.NodeLevelList.TryGetValue(_levelID + 1, out var parts))
                continue;
            var layer = map.LODList[_levelID].DetailInfo.LayerList[layerID];
            if (!aMapEditorNodeInfo.LODList.TryGetValue(_levelID, out var cells))
                aMapEditorNodeInfo.LODList.Add(_levelID, cells = new LODEditorInfo());
            look = FindLook(map, layer, nodeName, aNodeEditorInfo, parts, look);
            var place = new GroupNode { pos = new Vector2Short(aMapEditorNodeInfo.CellX, aMapEditorNodeInfo.CellY), GroupInfoID = look };
            if (layer.ClipLoad)
                _MapClipLoader.AddGroupNode(mapID, group, place);
            else
                layer.GroupPosList.TryAdd(group, place);
            for (var child = 0; child < parts.Children.Count; child++)
            {
                var part = parts.Children[child];
                if (nAddPriority < 0 || IGameRoot.Running == null)
                {
                    var covered = AddNode2(map, layer, part, anchor, group, cells, child);
                    if (Aufofresh)
                        RecordAdded(mapID, _levelID, layerID, group, child, covered);
                    continue;
                }
                Enqueue(new MapNodeQueue
                {
                    mapInfo = map,
                    aLayer = layer,
                    aNode = part,
                    levelID = _levelID,
                    worldPos = anchor,
                    groupID = group,
                    aLODEditorInfo = cells,
                    childID = child,
                    layerID = layerID,
                    Aufofresh = Aufofresh,
                    _isClipMap = layer.ClipLoad,
                    sortDistanceSq = order,
                });
            }
        }
    }

    /// <summary>Writes one part into the cells that it covers on the present level.</summary>
    /// <param name="worldPos">The node's anchor.</param>
    /// <returns>These cells, in a list that the next call uses again.</returns>
    public List<Vector2Int> AddNode2(
        MapInfo mapInfo, MapLayerInfo aLayer, NodeChildInfo aNode, Vector3 worldPos, int groupID, LODEditorInfo aLODEditorInfo, int childID)
    {
        var (centre, outline) = Footprint(mapInfo, aLayer, aNode, worldPos);
        promptSearch.InitMap(aLayer.CellWidth, mapInfo.BoundaryMin);
        var covered = promptSearch.GetViewCells(centre.x, centre.y, outline);
        Write(centre);
        foreach (var cell in covered)
        {
            if (cell != centre)
                Write(cell);
        }
        return covered;

        void Write(Vector2Int cell) => AddToCell(mapInfo, aLayer, cell, groupID, childID, _levelID, aLODEditorInfo);
    }

    /// <param name="pos">Not used.</param>
    /// <param name="levelId">Below 0 it is the level on which parts are being placed.</param>
    public void AddNodeToLayer2(MapInfo mapInfo, MapLayerInfo aLayer, Vector2Int cellID, Vector3 pos, int groupID, int childID, int levelId) =>
        AddToCell(mapInfo, aLayer, cellID, groupID, childID, levelId < 0 ? _levelID : levelId, null);

    /// <summary>Places the waiting parts, one after the other.</summary>
    public IEnumerator AddNode2Coroutine()
    {
        var turn = placing;
        UpdateStartTime();
        while (turn == placing && m_vAddNodeQueue.Count > 0)
        {
            var next = m_vAddNodeQueue[0];
            m_vAddNodeQueue.RemoveAt(0);
            for (var search = DoAddNode2Coroutine(next); GoOn(search, next);)
            {
                yield return null;
                if (turn != placing)
                    yield break;
            }
        }
        if (turn != placing)
            yield break;
        isPlacing = false;
        m_pCoroutine = null;
        IsViewOutdated |= hasUnseen;
        hasUnseen = false;
    }

    /// <summary>Places one part. If its group goes while its cells are looked for, only the cell in its middle keeps it.</summary>
    public IEnumerator DoAddNode2Coroutine(MapNodeQueue mapNode)
    {
        var (map, layer) = (mapNode.mapInfo, mapNode.aLayer);
        var (centre, outline) = Footprint(map, layer, mapNode.aNode, mapNode.worldPos);
        Write(centre);
        queueSearch.InitMap(layer.CellWidth, map.BoundaryMin);
        for (var search = queueSearch.GetViewCellsCoroutine(this, mapNode, centre.x, centre.y, outline); search.MoveNext();)
            yield return null;
        var mapID = map.FileInfo.MapID;
        if (!ContainsGroupID(mapID, mapNode.layerID, mapNode.groupID, mapNode.levelID, mapNode._isClipMap))
            yield break;
        foreach (var cell in mapNode.cellResults!)
        {
            if (cell != centre)
                Write(cell);
        }
        if (mapNode.Aufofresh)
            RecordAdded(mapID, mapNode.levelID, mapNode.layerID, mapNode.groupID, mapNode.childID, mapNode.cellResults);
        else
            hasUnseen |= ShownMap == mapID;

        void Write(Vector2Int cell) =>
            AddToCell(map, layer, cell, mapNode.groupID, mapNode.childID, mapNode.levelID, mapNode.aLODEditorInfo);
    }

    /// <summary>Takes a placed node away.</summary>
    /// <param name="Autofresh">As with <see cref="AddNodeGroup2"/>.</param>
    public void RemoveNode(int mapID, int layerID, MapEditorNodeInfo aMapEditorNodeInfo, int groupID, bool Autofresh)
    {
        if (GetMapInfo(mapID) is not { } map)
            return;
        if (LevelsOf(map, layerID).Any(level => level.Layer.ClipLoad))
        {
            RemoveGroupNode(mapID, layerID, groupID, Autofresh);
            return;
        }
        foreach (var (level, covered) in aMapEditorNodeInfo.LODList)
        {
            if ((uint)level >= map.LODList.Count)
                continue;
            var layer = map.LODList[level].DetailInfo.LayerList[layerID];
            layer.GroupPosList.Remove(groupID);
            foreach (var place in covered.MapLayerCellList)
            {
                if (!layer.CellInfoList.TryGetValue(new Vector2Short(place), out var cell))
                    continue;
                var index = cell.GroupIDList.IndexOf(groupID);
                cell.Nodes.RemoveAll(part =>
                {
                    if (part.GroupListID != index)
                        return false;
                    if (Autofresh)
                        Record(mapID, new() { levelID = level, layerID = layerID, groupID = groupID, childID = part.ChildID });
                    return true;
                });
            }
        }
    }

    /// <summary>Takes a group away by its id alone, such as one of the map's own.</summary>
    /// <inheritdoc cref="RemoveNode"/>
    public void RemoveGroupNode(int mapID, int layerId, int groupID, bool Autofresh)
    {
        if (GetMapInfo(mapID) is not { } map)
            return;
        var isInPieces = false;
        foreach (var (level, layer) in LevelsOf(map, layerId))
        {
            if (FindGroup(mapID, layer, groupID) is not { } place)
                continue;
            isInPieces |= layer.ClipLoad;
            layer.GroupPosList.Remove(groupID);
            if (!Autofresh || !layer.GroupInfoList.TryGetValue(place.GroupInfoID, out var info))
                continue;
            for (var child = 0; child < info.Children.Count; child++)
                Record(mapID, new() { levelID = level, layerID = layerId, groupID = groupID, childID = child, RemoveGroup = true });
        }
        // It is the same on all levels, which must have found it first.
        if (isInPieces)
            _MapClipLoader.RemoveGroupNode(mapID, groupID, Autofresh);
    }

    /// <param name="isClipMap">Not used.</param>
    public bool ContainsGroupID(int mapID, int layerID, int groupID, int levelID, bool isClipMap) =>
        GetMapInfo(mapID) is { } map && FindGroup(mapID, map.LODList[levelID].DetailInfo.LayerList[layerID], groupID) != null;

    /// <summary>Where a line meets the level ground at a height, also behind its origin.</summary>
    public static bool RayInsectionFloor(out Vector3 retPos, Vector3 pos, Vector3 dir, float floorY)
    {
        retPos = default;
        if (dir.y == 0)
            return false;
        retPos = pos + dir * ((floorY - pos.y) / dir.y);
        return true;
    }

    /// <returns>x in the lower 16 bits, y in the upper ones.</returns>
    public int Vector2IntToCell(Vector2Int cellID) => new Vector2Short(cellID).GetHashCode();

    /// <summary>Ends the placing of nodes that still wait for their turn.</summary>
    private void ForgetWaitingNodes()
    {
        placing++;
        isPlacing = false;
        if (m_pCoroutine != null)
            IGameRoot.Running?.StopRoutine(m_pCoroutine);
        m_pCoroutine = null;
        m_pCameraTransform = null;
        m_vAddNodeQueue.Clear();
        hasUnseen = false;
    }

    /// <summary>The cell in a part's middle, and the corners of its ground with the first one again at the end.</summary>
    private static (Vector2Int Centre, Vector2[] Outline) Footprint(MapInfo map, MapLayerInfo layer, NodeChildInfo part, Vector3 anchor)
    {
        var place = anchor + part.Pos;
        var first = Corner(part.Bound1);
        return (GridGeometry.CellAt(new Vector2(place.x, place.z), map.BoundaryMin, layer.CellWidth),
            [first, Corner(part.Bound2), Corner(part.Bound3), Corner(part.Bound4), first]);

        Vector2 Corner(Vector3 bound) => new(place.x + bound.x, place.z + bound.z);
    }

    /// <summary>What the middle of the screen shows; the origin without a camera.</summary>
    private Vector3 SeenGround()
    {
        if (!m_pCameraTransform)
            m_pCameraTransform = Camera.Main?.Transform;
        return m_pCameraTransform && RayInsectionFloor(out var ground, m_pCameraTransform.Position, m_pCameraTransform.Forward, 0) ? ground : default;
    }

    /// <param name="known">The node's id on the levels before, or 0.</param>
    /// <returns>The id under which the layer has what the node looks like.</returns>
    private static ushort FindLook(MapInfo map, MapLayerInfo layer, string name, NodeEditorInfo node, NodeLevelInfo parts, ushort known)
    {
        foreach (var (id, look) in layer.GroupInfoList)
        {
            if (look.GroupName == name)
                return id;
        }
        if (known == 0)
            known = NewLookId(map);
        var made = new GroupInfo { GroupName = name };
        foreach (var part in parts.Children)
            made.Children.Add(new() { NodeID = part.NodeID, Pos = part.Pos, EulerAngles = part.EulerAngles, Scale = part.Scale, CustomType = part.CustomType });
        foreach (var cell in node.CellInfoList)
            made.Cells.Add(new Vector2Short(cell.dx, cell.dy));
        layer.GroupInfoList.Add(known, made);
        return known;
    }

    /// <summary>One that no level uses, as a group has the same on all levels. Maps may have been written without counting.</summary>
    private static ushort NewLookId(MapInfo map)
    {
        while (map.LODList.Exists(level => level.DetailInfo.LayerList.Exists(layer => layer.GroupInfoList.ContainsKey(map.GroupInfoIDCache))))
            map.GroupInfoIDCache++;
        return map.GroupInfoIDCache++;
    }

    private void AddToCell(MapInfo map, MapLayerInfo layer, Vector2Int at, int group, int child, int level, LODEditorInfo? covered)
    {
        var mapID = map.FileInfo.MapID;
        var cell = FindCell(mapID, level, layer, at);
        if (cell == null || cell.GroupIDList.Count > short.MaxValue)
        {
            // Cells keep the ids of groups that have gone, and parts count them in 16 bits. The view may be walking over the full record.
            cell = cell == null ? new MapCellInfo() : WithoutGoneGroups(cell, id => FindGroup(mapID, layer, id) != null);
            if (layer.ClipLoad)
                _MapClipLoader.SetMapCellInfo(mapID, level, at, cell);
            else
                layer.CellInfoList[new Vector2Short(at)] = cell;
        }
        var index = cell.GroupIDList.IndexOf(group);
        if (index < 0)
        {
            index = cell.GroupIDList.Count;
            cell.GroupIDList.Add(group);
        }
        cell.Nodes.Add(new() { GroupListID = (short)index, ChildID = (short)child });
        if (covered != null && !covered.MapLayerCellList.Contains(at))
            covered.MapLayerCellList.Add(at);
    }

    /// <summary>The levels that have such a layer.</summary>
    private static IEnumerable<(int Level, MapLayerInfo Layer)> LevelsOf(MapInfo map, int layerID)
    {
        for (var level = 0; level < map.LODList.Count; level++)
        {
            if (map.LODList[level].DetailInfo.LayerList.ElementAtOrDefault(layerID) is { } layer)
                yield return (level, layer);
        }
    }

    private static MapCellInfo WithoutGoneGroups(MapCellInfo full, Predicate<int> stands)
    {
        var cell = new MapCellInfo();
        var places = new Dictionary<int, int>();
        foreach (var part in full.Nodes)
        {
            if ((uint)part.GroupListID >= full.GroupIDList.Count || !stands(full.GroupIDList[part.GroupListID]))
                continue;
            if (!places.TryGetValue(part.GroupListID, out var place))
            {
                places.Add(part.GroupListID, place = places.Count);
                cell.GroupIDList.Add(full.GroupIDList[part.GroupListID]);
            }
            cell.Nodes.Add(part with { GroupListID = (short)place });
        }
        return cell;
    }

    /// <summary>A part that can't be placed must not keep the others waiting.</summary>
    private static bool GoOn(IEnumerator search, MapNodeQueue part)
    {
        try
        {
            return search.MoveNext();
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"placing part {part.childID} of group {part.groupID}");
            return false;
        }
    }

    private void Enqueue(MapNodeQueue part)
    {
        var after = m_vAddNodeQueue.FindIndex(other => other.sortDistanceSq > part.sortDistanceSq);
        m_vAddNodeQueue.Insert(after < 0 ? m_vAddNodeQueue.Count : after, part);
        if (isPlacing)
            return;
        isPlacing = true;
        var turn = placing;
        var routine = IGameRoot.Running?.StartRoutine(AddNode2Coroutine());
        // It may have ended, or been ended, within its first step.
        if (isPlacing && turn == placing)
            m_pCoroutine = routine;
    }

    private void RecordAdded(int mapID, int level, int layer, int group, int child, List<Vector2Int> covered) =>
        Record(mapID, new() { AddOrRemove = true, levelID = level, layerID = layer, groupID = group, childID = child, cells = [.. covered] });

    private void Record(int mapID, MapInfoMgr_ModifyNode change)
    {
        if (ShownMap == mapID)
            ModifyNodeList.Add(change);
    }
}
