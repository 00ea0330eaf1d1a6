using System.Collections.Generic;
using System.Runtime.InteropServices;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>
/// Shows the parts that stand in one layer's visible blocks. A part that lies in several blocks is shown once, and goes with the last
/// of them. Where the map goes on at its other side, a block may be seen at two places; its parts then stand at the newest.
/// </summary>
public class MapLevelShow_Cell : MapLevelShow_Grid
{
    private readonly Dictionary<int, ShownBlock> _showedCellList = [];

    /// <summary>By <see cref="NodeKey"/>.</summary>
    private readonly Dictionary<int, NodePlayerData> _nodeList = [];

    /// <summary>Where blocks are seen besides their newest place, oldest first. Empty but while a view crosses the map's edge.</summary>
    private readonly List<(int Block, Vector2Int Place)> otherPlaces = [];
    private readonly Queue<NodePlayerData_ListItem> itemCache = new();
    private readonly List<(int Group, int Child)> removed = [];
    private readonly MapInfoMgr _mapInfoMgr = InfoMgr.GetInstance().GetInfoMgr<MapInfoMgr>();
    private readonly GameObject _layerBase;
    private readonly NodePlayer _nodePlayer;
    private readonly int _mapID, _levelID;
    private bool m_bActived;

    /// <param name="managementMode">The scripts hear of this layer's parts.</param>
    public MapLevelShow_Cell(MapLayerInfo layerInfo, GameObject mapLevel, int mapID, int levelID, int layerID, bool managementMode) : base(layerInfo)
    {
        (_mapID, _levelID) = (mapID, levelID);
        _layerBase = new GameObject($"layer{layerID}");
        _layerBase.SetActive(false);
        _layerBase.Transform.SetParent(mapLevel.Transform, false);
        _nodePlayer = new NodePlayer(_layerBase, managementMode, levelID);
    }

    public override bool GetVisible() => m_bActived;

    public void ShowLayer()
    {
        if (m_bActived)
            return;
        m_bActived = true;
        _layerBase.SetActive(true);
        _nodePlayer.ShowLayer();
    }

    public void HideLayer()
    {
        if (!m_bActived)
            return;
        m_bActived = false;
        _layerBase.SetActive(false);
        _nodePlayer.HideLayer();
    }

    /// <summary>Adds a part to a block that is shown; on others it comes with the block.</summary>
    public void ShowNode(Vector2Int cellPos, int groupID, int childID)
    {
        var key = GridGeometry.Key(cellPos);
        if (!_showedCellList.TryGetValue(key, out var block) || ShowNode(groupID, childID, cellPos, block.Place) is not { } item)
            return;
        Append(ref block.First, item);
        _showedCellList[key] = block;
    }

    /// <summary>Takes a part off the map, and out of all blocks that list it: its record is used again for another part.</summary>
    public void HideNode(int groupID, int childID)
    {
        if (!_nodeList.TryGetValue(NodeKey(groupID, childID), out var node))
            return;
        while (node.Listing is { } item)
        {
            Unlink(ref CollectionsMarshal.GetValueRefOrNullRef(_showedCellList, item.Block).First, item);
            Release(item);
        }
    }

    /// <summary>Takes whole groups off the map.</summary>
    public void RemoveGroup(HashSet<int> groupIDList)
    {
        removed.Clear();
        foreach (var node in _nodeList.Values)
        {
            if (groupIDList.Contains(node.GroupID))
                removed.Add((node.GroupID, node.ChildID));
        }
        foreach (var (group, child) in removed)
            HideNode(group, child);
    }

    /// <summary>The scene objects of a group's parts; null for parts without one.</summary>
    public List<GameObject?> GetNodeDataByGroupID(int groupID)
    {
        var found = new List<GameObject?>();
        foreach (var node in _nodeList.Values)
        {
            if (node.GroupID == groupID)
                found.Add(_nodePlayer.GetNode(node));
        }
        return found;
    }

    public int GetLoadingCount() => _nodePlayer.GetLoadingCount();

    /// <summary>Forgets all that is shown; the next refresh shows it afresh.</summary>
    public override void ForceReset()
    {
        base.ForceReset();
        Forget();
        _nodePlayer.Reset();
    }

    /// <summary>The end of the layer.</summary>
    /// <param name="destory">false leaves the scene objects to the caller.</param>
    public override void Clear(bool destory = true)
    {
        base.Clear(destory);
        m_bActived = false;
        Forget();
        _nodePlayer.Clear(destory);
        _nodePlayer.Remove();
    }

    protected override void ShowCell(Vector2Int cellPos, Vector2Int showPos)
    {
        var key = GridGeometry.Key(cellPos);
        if (_showedCellList.TryGetValue(key, out var block))
        {
            otherPlaces.Add((key, block.Place));
            Move(cellPos, ref block, showPos);
            _showedCellList[key] = block;
            return;
        }
        block.Place = showPos;
        if (GetMapCellInfo(cellPos) is { } info)
        {
            for (var i = info.Nodes.Count - 1; i >= 0; i--)
            {
                var entry = info.Nodes[i];
                var known = (uint)entry.GroupListID < info.GroupIDList.Count;
                if (known && ShowNode(info.GroupIDList[entry.GroupListID], entry.ChildID, cellPos, showPos) is { } item)
                    Append(ref block.First, item);
                else
                    info.Nodes.RemoveAt(i);   // Not tried again.
            }
        }
        _showedCellList[key] = block;
    }

    protected override void HideCell(Vector2Int cellPos, Vector2Int showPos)
    {
        var key = GridGeometry.Key(cellPos);
        if (!_showedCellList.TryGetValue(key, out var block))
            return;
        if (block.Place != showPos)
        {
            otherPlaces.Remove((key, showPos));
            return;
        }
        var before = otherPlaces.Count - 1;
        while (before >= 0 && otherPlaces[before].Block != key)
            before--;
        if (before >= 0)
        {
            Move(cellPos, ref block, otherPlaces[before].Place);
            otherPlaces.RemoveAt(before);
            _showedCellList[key] = block;
            return;
        }
        _showedCellList.Remove(key);
        for (var item = block.First; item != null;)
        {
            var next = item.nextData;
            Release(item);
            item = next;
        }
    }

    private static int NodeKey(int groupID, int childID) => groupID * 1000 + 1000 + childID;

    private static void Append(ref NodePlayerData_ListItem? first, NodePlayerData_ListItem item)
    {
        if (first == null)
        {
            first = item.frontData = item;
            return;
        }
        item.frontData = first.frontData;
        first.frontData!.nextData = item;
        first.frontData = item;
    }

    private static void Unlink(ref NodePlayerData_ListItem? first, NodePlayerData_ListItem item)
    {
        if (item == first)
        {
            first = item.nextData;
            if (first != null)
                first.frontData = item.frontData;
            return;
        }
        item.frontData!.nextData = item.nextData;
        (item.nextData ?? first!).frontData = item.frontData;
    }

    private MapCellInfo? GetMapCellInfo(Vector2Int cellPos) => _mapInfoMgr.FindCell(_mapID, _levelID, _layerInfo, cellPos);

    private GroupNode? GetGroupNodeInfo(int groupID) => _mapInfoMgr.FindGroup(_mapID, _layerInfo, groupID);

    /// <summary>Shows a part, or moves it when another block shows it already.</summary>
    /// <returns>A listing for the block; null when the part can't be shown.</returns>
    private NodePlayerData_ListItem? ShowNode(int groupID, int childID, Vector2Int cellPos, Vector2Int showPos)
    {
        if (GetGroupNodeInfo(groupID) is not { } placement
            || !_layerInfo.GroupInfoList.TryGetValue(placement.GroupInfoID, out var group)
            || (uint)childID >= group.Children.Count)
            return null;
        var position = PositionOf(groupID, placement, group.Children[childID], showPos - cellPos);
        var key = NodeKey(groupID, childID);
        if (_nodeList.TryGetValue(key, out var node))
            _nodePlayer.SetNodeTransform(node, position);
        else
        {
            node = _nodePlayer.Show(group, childID, position, groupID);
            if (node == null)
                return null;
            node.ID = key;
            _nodeList.Add(key, node);
        }
        node.ShowCount++;
        if (!itemCache.TryDequeue(out var item))
            item = new NodePlayerData_ListItem();
        (item.showData, item.Block) = (node, GridGeometry.Key(cellPos));
        (item.NextListing, node.Listing) = (node.Listing, item);
        return item;
    }

    /// <param name="wrap">How many blocks beyond its own place the part is seen.</param>
    private Vector3 PositionOf(int groupID, GroupNode placement, NodeChildInfo2 part, Vector2Int wrap)
    {
        var (cell, width) = (placement.pos, _layerInfo.CellWidth);
        // Stored groups without a column count blocks, the other way. Groups of the scripts, whose ids are negative, never do.
        var at = cell.x >= 1 || groupID < 0
            ? new Vector3((cell.x + 0.5f) * _CellSize, 0, (cell.y + 0.5f) * _CellSize)
            : new Vector3(-cell.x * width, 0, -cell.y * width);
        return at + part.Pos + new Vector3(wrap.x * width, -_layerInfo.LandDistance, wrap.y * width);
    }

    private void Move(Vector2Int cellPos, ref ShownBlock block, Vector2Int place)
    {
        block.Place = place;
        for (var item = block.First; item != null; item = item.nextData)
        {
            var node = item.showData;
            if (GetGroupNodeInfo(node.GroupID) is { } placement)
                _nodePlayer.SetNodeTransform(node, PositionOf(node.GroupID, placement, node.GroupInfo.Children[node.ChildID], place - cellPos));
        }
    }

    /// <summary>Takes a listing back. The part goes with its last one.</summary>
    private void Release(NodePlayerData_ListItem item)
    {
        var node = item.showData;
        if (node.Listing == item)
            node.Listing = item.NextListing;
        else
        {
            var before = node.Listing!;
            while (before.NextListing != item)
                before = before.NextListing!;
            before.NextListing = item.NextListing;
        }
        (item.showData, item.frontData, item.nextData, item.NextListing) = (null!, null, null, null);
        itemCache.Enqueue(item);
        if (--node.ShowCount <= 0)
            Hide(node);
    }

    private void Hide(NodePlayerData node)
    {
        _nodeList.Remove(node.ID);
        _nodePlayer.Hide(node);
    }

    private void Forget()
    {
        _nodeList.Clear();
        _showedCellList.Clear();
        otherPlaces.Clear();
    }

    /// <summary>A block that is shown, perhaps without any parts.</summary>
    private struct ShownBlock
    {
        public NodePlayerData_ListItem? First;

        /// <summary>Where it was shown last.</summary>
        public Vector2Int Place;
    }
}
