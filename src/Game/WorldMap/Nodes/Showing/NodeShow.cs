/*
 * Picks one of three ways to show a node and remembers which of them holds each id. Show chooses
 * by the definition's type and stores the way under the id it returns; hiding, moving, scaling and
 * looking up go through that table and do nothing for an id that isn't in it. Visibility and float
 * values go straight to the copies. Clear and HideAll both empty the table, so ids from before
 * them are ignored.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>Shows each node in the way that its definition names.</summary>
public sealed class NodeShow : INodeShow, IDisposable
{
    private readonly NodeShow_GameObject objects;
    private readonly NodeShow_Instance copies;

    /// <summary>By <see cref="NodeShowType"/>.</summary>
    private readonly INodeShow[] _nodeShowList;
    private readonly Dictionary<int, INodeShow> _showingInfoList = [];

    public NodeShow(Transform parent)
    {
        objects = new NodeShow_GameObject(parent);
        copies = new NodeShow_Instance(parent);
        var nothing = new NodeShow_None();
        // The order must follow the values of NodeShowType: 0 gets objects, 1 gets copies, 2 and 3
        // share the way that shows nothing.
        _nodeShowList = [objects, copies, nothing, nothing];
    }

    /// <summary>
    /// The callback receives the inner NodeShow_GameObject as its INodeShow, not this instance.
    /// </summary>
    public void SetOnLoaded(Action<INodeShow, int>? onLoaded) => objects.SetOnLoaded(onLoaded);

    public int Show(NodeInfo data, Vector3 pos, Vector3 scale = default, Vector3 eulerAngles = default)
    {
        // The cast to uint also catches negative types: -1 becomes 4294967295, fails the range
        // test and ends as None.
        var type = (uint)data.NodeShowType < _nodeShowList.Length ? data.NodeShowType : (int)NodeShowType.None;
        var way = _nodeShowList[type];
        var id = way.Show(data, pos, scale, eulerAngles);
        _showingInfoList.Add(id, way);
        return id;
    }

    public void Hide(int showID)
    {
        if (_showingInfoList.Remove(showID, out var way))
            way.Hide(showID);
    }

    public void Clear(bool destory = true)
    {
        objects.Clear(destory);
        copies.Clear(destory);
        _showingInfoList.Clear();
    }

    /// <summary>Hides all nodes, but keeps what shows them for those that come.</summary>
    public void HideAll()
    {
        // Hide of a way touches its own tables alone, so this one can be walked meanwhile and
        // emptied afterwards.
        foreach (var (id, way) in _showingInfoList)
            way.Hide(id);
        _showingInfoList.Clear();
    }

    public void ModifyNodePositionY(int showID, float y) => WayOf(showID)?.ModifyNodePositionY(showID, y);

    public void ModifyNodeScale(int showID, float s) => WayOf(showID)?.ModifyNodeScale(showID, s);

    public GameObject? GetNode(int showID) => WayOf(showID)?.GetNode(showID);

    public int GetLoadingCount() => objects.GetLoadingCount() + copies.GetLoadingCount();

    public void SetNodePos(int showID, Vector3 pos) => WayOf(showID)?.SetNodePos(showID, pos);

    public void SetVisible(bool v) => copies.SetVisible(v);

    public void SetNodeFloatParam(int showID, int propertyID, float value) => copies.SetNodeFloatParam(showID, propertyID, value);

    public void SetFloatParam(int showID, int propertyID, float value) => copies.SetFloatParam(showID, propertyID, value);

    public void Dispose()
    {
        objects.Dispose();
        copies.Dispose();
    }

    private INodeShow? WayOf(int showID) => _showingInfoList.GetValueOrDefault(showID);
}
