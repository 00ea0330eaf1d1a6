using System.Collections.Generic;
using System.Threading;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>Shows the parts of one layer of the map, and tells the scripts and the light maps about them. Its hash is its id.</summary>
public class NodePlayer
{
    private static int HASHCODE;

    private readonly NodeInfoMgr _nodeTable = InfoMgr.GetInstance().GetInfoMgr<NodeInfoMgr>();
    private readonly NodeShow _nodeShow;
    private readonly Queue<NodePlayerData> showingDataCache = new();
    private readonly NodeMgr? _nodeMgr;
    private readonly LightmapMgr lights = LightmapMgr.GetInstance();
    private readonly int _levelID;
    private readonly int _hashCode = Interlocked.Increment(ref HASHCODE);

    /// <param name="mapLayer">Scene objects stand below it.</param>
    /// <param name="managementMode">The scripts hear of the parts.</param>
    public NodePlayer(GameObject mapLayer, bool managementMode, int levelID)
    {
        _levelID = levelID;
        _nodeMgr = managementMode ? NodeMgr.GetInstance() : null;
        _nodeShow = new NodeShow(mapLayer.Transform);
        _nodeShow.SetOnLoaded(OnLoaded);
    }

    /// <param name="pos">Where the part stands, its own offset included.</param>
    /// <returns>null for a part whose definition is missing.</returns>
    public NodePlayerData? Show(GroupInfo groupInfo, int childID, Vector3 pos, int groupID)
    {
        var part = groupInfo.Children[childID];
        if (_nodeTable.GetNodeInfo(part.NodeID) is not { } look)
            return null;
        if (!showingDataCache.TryDequeue(out var data))
            data = new NodePlayerData();
        data.ShowingID = _nodeShow.Show(look, pos, part.Scale, part.EulerAngles);
        (data.GroupID, data.GroupInfo, data.ChildID, data.Place) = (groupID, groupInfo, childID, pos);
        _nodeMgr?.NoticeAddNodePlayerData(this, data);
        lights.NoticeAddNode(this, data);
        return data;
    }

    public void SetNodeTransform(NodePlayerData aData, Vector3 pos)
    {
        // Scripts may have moved it from there.
        if (aData.Place == pos)
            return;
        aData.Place = pos;
        _nodeShow.SetNodePos(aData.ShowingID, pos);
        _nodeMgr?.NoticeNodeUpdate(this, aData);
    }

    /// <summary>Takes the record back: the next part that is shown uses it.</summary>
    public void Hide(NodePlayerData data)
    {
        _nodeMgr?.NoticeRemovePlayerData(this, data);
        _nodeShow.Hide(data.ShowingID);
        lights.NoticeRemoveNode(this, data);
        data.ShowCount = 0;
        showingDataCache.Enqueue(data);
    }

    public void ModifyNodePositionY(int showingID, float y) => _nodeShow.ModifyNodePositionY(showingID, y);

    public void ModifyNodeScale(int showingID, float s) => _nodeShow.ModifyNodeScale(showingID, s);

    public void SetNodeFloatParam(int showingID, int propertyID, float s) => _nodeShow.SetNodeFloatParam(showingID, propertyID, s);

    public GameObject? GetNode(NodePlayerData aData) => GetNode(aData.ShowingID);

    /// <returns>null for parts without an object of their own, and while it loads.</returns>
    public GameObject? GetNode(int showingID) => _nodeShow.GetNode(showingID);

    public int GetLoadingCount() => _nodeShow.GetLoadingCount();

    public void ShowLayer()
    {
        _nodeMgr?.NoticeShowPlayer(this);
        lights.NoticeShowPlayer(this);
        _nodeShow.SetVisible(true);
    }

    public void HideLayer()
    {
        _nodeMgr?.NoticeHidePlayer(this);
        _nodeShow.SetVisible(false);
    }

    /// <summary>Drops all parts. Records that were handed out are the caller's to forget.</summary>
    /// <param name="destory">false leaves the scene objects to the caller.</param>
    public void Clear(bool destory = true)
    {
        _nodeMgr?.NoticeClearPlayerData(this);
        _nodeShow.Clear(destory);
        lights.ClearPlayer(this);
    }

    /// <summary>Drops all parts, which are about to be shown again: their objects stay at hand, so that nobody sees them go.</summary>
    public void Reset()
    {
        _nodeMgr?.NoticeClearPlayerData(this);
        _nodeShow.HideAll();
        lights.ClearPlayer(this);
    }

    /// <summary>The end of the player. Without it, its loads and its light would stay for good.</summary>
    public void Remove()
    {
        _nodeMgr?.NoticeRemovePlayer(this);
        lights.NoticeRemovePlayer(this);
        _nodeShow.Dispose();
    }

    public int GetLevelID() => _levelID;

    public override int GetHashCode() => _hashCode;

    private void OnLoaded(INodeShow show, int showingID)
    {
        _nodeMgr?.NodeLoaded(this, showingID);
        lights.NoticeNodeLoaded(this, showingID);
    }
}
