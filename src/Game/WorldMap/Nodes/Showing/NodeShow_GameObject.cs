/*
 * Gives each node an id and a record, then either an object that was hidden earlier or a load of
 * its own. _loadingList leads from a load's task to the id, and LoadingTaskID in the record leads
 * back, so a finished load finds its node and a hidden node can stop its load. Position, scale and
 * angles stay in the record, and Place copies them to the object as soon as there is one, so a
 * node can be moved while it loads. Hide returns the object to _landCache, where Show looks first,
 * and the record to _showDataCache.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using OpenScripts.GameApp.LODMap.Tools.ResourcesTool;

namespace Brimhold.Game.WorldMap;

/// <summary>Shows each node as a scene object. Hidden objects are kept, and the next node of their definition uses them again.</summary>
public sealed class NodeShow_GameObject(Transform parent) : INodeShow, IDisposable
{
    private readonly GameObjectLoader _loader = new();

    private readonly Dictionary<NodeInfo, Queue<GameObject>> _landCache = [];

    /// <summary>What a node without a scale of its own gets back.</summary>
    private readonly Dictionary<NodeInfo, Vector3> templateScales = [];

    /// <summary>Showing ids by load.</summary>
    private readonly Dictionary<int, int> _loadingList = [];
    private readonly Dictionary<int, ShowingData> _showingList = [];
    private readonly Queue<ShowingData> _showDataCache = new();
    private Action<INodeShow, int>? _onLoaded;

    public void SetOnLoaded(Action<INodeShow, int>? onLoaded) => _onLoaded = onLoaded;

    /// <param name="scale">Without a length in x the template's own scale stays.</param>
    public int Show(NodeInfo data, Vector3 pos, Vector3 scale = default, Vector3 eulerAngles = default)
    {
        var id = NodeIDMgr.GetInstance().GetNodeShowingID();
        if (!_showDataCache.TryDequeue(out var showing))
            showing = new ShowingData();
        (showing.Info, showing.Pos, showing.Scale, showing.EulerAngles) = (data, pos, scale, eulerAngles);
        _showingList.Add(id, showing);
        // The object is placed before it is switched on, so it doesn't appear where its former
        // node stood.
        if (TakeHidden(data) is { } hidden)
        {
            showing.Node = hidden;
            Place(showing);
            hidden.SetActive(true);
            return id;
        }
        showing.LoadingTaskID = _loader.LoadGameObject(data.PrefabName, OnLandLoaded);
        // OnLandLoaded drops tasks that aren't listed here, so the loader's callback has to come
        // after this entry is made.
        _loadingList.Add(showing.LoadingTaskID, id);
        return id;
    }

    public void Hide(int showID)
    {
        // Taking the id out first makes a second Hide of it do nothing, so a record can't be
        // queued twice.
        if (!_showingList.Remove(showID, out var showing))
            return;
        // This also covers a node whose load brought no object; its task has already left
        // _loadingList, and removing it again changes nothing there.
        if (showing.Node == null)
            StopLoad(showing.LoadingTaskID);
        else
        {
            var look = showing.Info!;
            if (!_landCache.TryGetValue(look, out var hidden))
                _landCache.Add(look, hidden = new Queue<GameObject>());
            hidden.Enqueue(showing.Node);
            showing.Node.SetActive(false);
        }
        (showing.Node, showing.Info, showing.LoadingTaskID) = (null, null, 0);
        _showDataCache.Enqueue(showing);
    }

    public void Clear(bool destory = true)
    {
        if (destory)
        {
            foreach (var showing in _showingList.Values)
                EngineObject.Destroy(showing.Node);
            foreach (var hidden in _landCache.Values)
            {
                foreach (var node in hidden)
                    EngineObject.Destroy(node);
            }
        }
        _showingList.Clear();
        _landCache.Clear();
        // Loads are stopped whatever the argument is. With the list emptied afterwards, a late
        // callback finds no id and returns.
        foreach (var task in _loadingList.Keys)
            _loader.StopLoad(task);
        _loadingList.Clear();
    }

    public void ModifyNodePositionY(int showID, float y)
    {
        // Heights add up, because the sum becomes the new Pos: from y 5, raising by 2 twice gives
        // 7 and then 9.
        if (_showingList.TryGetValue(showID, out var showing))
            SetNodePos(showID, showing.Pos + new Vector3(0, y, 0));
    }

    public void ModifyNodeScale(int showID, float s)
    {
        if (!_showingList.TryGetValue(showID, out var showing))
            return;
        showing.Scale *= s;
        Place(showing);
    }

    public GameObject? GetNode(int showID) => _showingList.TryGetValue(showID, out var showing) && showing.Node ? showing.Node : null;

    public int GetLoadingCount() => _loadingList.Count;

    public void SetNodePos(int showID, Vector3 pos)
    {
        if (!_showingList.TryGetValue(showID, out var showing))
            return;
        showing.Pos = pos;
        Place(showing);
    }

    public void SetVisible(bool v)
    {
    }

    public void SetNodeFloatParam(int showID, int propertyID, float value)
    {
    }

    public void SetFloatParam(int showID, int propertyID, float value)
    {
    }

    public void Dispose() => _loader.Dispose();

    private GameObject? TakeHidden(NodeInfo data)
    {
        if (!_landCache.TryGetValue(data, out var hidden))
            return null;
        // Entries that fail the engine's own test for a usable object are dropped for good, and
        // the search goes on until one passes or the queue is empty.
        while (hidden.TryDequeue(out var node))
        {
            if (node)
                return node;
        }
        return null;
    }

    private void StopLoad(int task)
    {
        _loader.StopLoad(task);
        _loadingList.Remove(task);
    }

    private void OnLandLoaded(string name, int taskID, GameObject? node)
    {
        // The task is removed before the other tests, so GetLoadingCount also falls when the load
        // fails. Such a node keeps its id without an object, and _onLoaded isn't called for it.
        if (!_loadingList.Remove(taskID, out var id) || !_showingList.TryGetValue(id, out var showing) || node == null)
            return;
        node.Transform.SetParent(parent);
        // This must come before Place, which overwrites LocalScale and fails on a missing entry.
        // The first object of a definition sets the value, and later ones don't change it.
        templateScales.TryAdd(showing.Info!, node.Transform.LocalScale);
        showing.Node = node;
        Place(showing);
        _onLoaded?.Invoke(this, id);
    }

    /// <summary>Leaves the object's own switch alone: what waits for its light stays hidden when it is moved.</summary>
    private void Place(ShowingData showing)
    {
        if (showing.Node == null)
            return;
        var at = showing.Node.Transform;
        at.LocalPosition = showing.Pos;
        // A used object still has its former node's scale, so the template's must be written back:
        // if the template has 1 and the former node had 3, a node with the default scale of 0 gets
        // 1 again.
        at.LocalScale = showing.Scale.x != 0 ? showing.Scale : templateScales[showing.Info!];
        at.Rotation = Quaternion.Euler(showing.EulerAngles);
    }

    private sealed class ShowingData
    {
        public NodeInfo? Info;
        public Vector3 Pos, Scale, EulerAngles;

        /// <summary>null while it loads.</summary>
        public GameObject? Node;
        public int LoadingTaskID;
    }
}
