/*
 * Keeps a record for each node and one GpuInstanceMesh for each definition, which all nodes of
 * that definition share. The first Show of a definition starts the load of its template; later
 * ones wait for it or, once it is there, are drawn at once. OnNodeLoaded takes mesh and material
 * from the template, hides it and draws the nodes that still wait. A mesh is thus in one of three
 * states: loading while it has a waiting list, ready once mat is set, and failed when it has
 * neither.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using OpenScripts.GameApp.LODMap.Tools.ResourcesTool;

namespace Brimhold.Game.WorldMap;

/// <summary>
/// Shows nodes as copies of their template's mesh, drawn together. The template is loaded once for each definition. Copies stand in
/// the world, not below the layer.
/// </summary>
public sealed class NodeShow_Instance(Transform parent) : INodeShow, IDisposable
{
    private readonly GpuInstance _GPUinstance = GPUInstanceMgr.GetInstance().CreateInstance();
    private readonly GameObjectLoader _loader = new();
    private readonly Queue<GpuInstanceNode> _showDataCache = new();
    private readonly Dictionary<NodeInfo, GpuInstanceMesh> _nodeMeshList = [];
    private readonly Dictionary<int, GpuInstanceNode> _showingList = [];

    /// <summary>By load.</summary>
    private readonly Dictionary<int, GpuInstanceMesh> _loadingList = [];

    /// <summary>Showing ids that wait for a mesh. There is no list for a mesh that has arrived, or never will.</summary>
    private readonly Dictionary<GpuInstanceMesh, List<int>> _waitingList = [];

    /// <summary>The templates, which own the materials.</summary>
    private readonly List<GameObject> _nodeCache = [];

    public void SetOnLoaded(Action<INodeShow, int>? onLoaded)
    {
    }

    public int Show(NodeInfo data, Vector3 pos, Vector3 scale = default, Vector3 eulerAngles = default)
    {
        var id = NodeIDMgr.GetInstance().GetNodeShowingID();
        if (!_showDataCache.TryDequeue(out var node))
            node = new GpuInstanceNode();
        var place = node.GpuInstanceTransform;
        (place.Position, place.Scale, place.Rotation) = (pos, scale, eulerAngles);
        _showingList.Add(id, node);
        if (!_nodeMeshList.TryGetValue(data, out var mesh))
        {
            // The mesh is entered while still empty, so further nodes of the definition find it
            // and join the list instead of loading the template again.
            _nodeMeshList.Add(data, mesh = new GpuInstanceMesh());
            _waitingList.Add(mesh, [id]);
            _loadingList.Add(_loader.LoadGameObject(data.PrefabName, OnNodeLoaded), mesh);
        }
        else if (mesh.mat != null)
            Draw(node, mesh);
        else if (_waitingList.TryGetValue(mesh, out var waiting))
            waiting.Add(id);
        return id;
    }

    public void Hide(int showID)
    {
        if (!_showingList.Remove(showID, out var node))
            return;
        // Draw sets the mesh, so it marks the nodes that were added to _GPUinstance. A node that
        // still waits has none; its id stays in the waiting list, and OnNodeLoaded passes over it.
        if (node.GpuInstanceMesh != null)
            _GPUinstance.RemoveNode(node);
        node.GpuInstanceMesh = null;
        // The record is used again, and its next node must not inherit these values.
        node.floatParams?.Clear();
        _showDataCache.Enqueue(node);
    }

    public void Clear(bool destory = true)
    {
        if (destory)
        {
            // The copies go before the templates, whose materials they are drawn with.
            _GPUinstance.Clear();
            foreach (var template in _nodeCache)
                EngineObject.Destroy(template);
            _nodeCache.Clear();
        }
        _showingList.Clear();
        foreach (var task in _loadingList.Keys)
            _loader.StopLoad(task);
        _loadingList.Clear();
        // Forgetting the meshes makes the next Show of each definition load its template anew
        // instead of using a material that may have been destroyed.
        _nodeMeshList.Clear();
        _waitingList.Clear();
    }

    public void ModifyNodePositionY(int showID, float y)
    {
        // The transform belongs to the record, so a change also holds for a node that waits for
        // its mesh: Draw adds it later with these values.
        if (_showingList.TryGetValue(showID, out var node))
            node.GpuInstanceTransform.Position += new Vector3(0, y, 0);
    }

    public void ModifyNodeScale(int showID, float s)
    {
        if (_showingList.TryGetValue(showID, out var node))
            node.GpuInstanceTransform.Scale *= s;
    }

    public GameObject? GetNode(int showID) => null;

    /// <summary>
    /// Counts templates, not nodes: three nodes that wait for the same definition count as 1, where
    /// NodeShow_GameObject would count 3.
    /// </summary>
    public int GetLoadingCount() => _loadingList.Count;

    public void SetNodePos(int showID, Vector3 pos)
    {
        if (_showingList.TryGetValue(showID, out var node))
            node.GpuInstanceTransform.Position = pos;
    }

    public void SetVisible(bool v) => GPUInstanceMgr.GetInstance().SetInstanceAction(_GPUinstance, v);

    public void SetNodeFloatParam(int showID, int propertyID, float value)
    {
        if (_showingList.TryGetValue(showID, out var node))
            _GPUinstance.SetNodeFloatParam(node, propertyID, value);
    }

    public void SetFloatParam(int showID, int propertyID, float value)
    {
        if (_showingList.TryGetValue(showID, out var node))
            _GPUinstance.SetFloatParam(node, propertyID, value);
    }

    public void Dispose()
    {
        _loader.Dispose();
        GPUInstanceMgr.GetInstance().DeleteInstance(_GPUinstance);
    }

    private void OnNodeLoaded(string name, int taskID, GameObject? template)
    {
        if (!_loadingList.Remove(taskID, out var mesh))
            return;
        // The list goes before the template is checked, so each failure below leaves the mesh
        // without list and material, which Show takes as failed.
        _waitingList.Remove(mesh, out var waiting);
        if (template == null)
        {
            EngineLog.Error($"The map's node \"{name}\" has no template; its copies are not drawn");
            return;
        }
        // Searched before it joins the layer: nothing is found below a hidden one.
        mesh.mesh = template.GetComponentInChildren<MeshFilter>()?.Mesh;
        var material = template.GetComponentInChildren<MeshRenderer>()?.Material;
        template.Transform.SetParent(parent);
        template.SetActive(false);
        // Listed before the check below, so that Clear also destroys a template that turned out to
        // be unusable.
        _nodeCache.Add(template);
        if (mesh.mesh == null || material == null)
        {
            EngineLog.Error($"The map's node \"{name}\" has no mesh with a material; its copies are not drawn");
            return;
        }
        mesh.mat = material;
        // The list can't be null here: Show adds one along with each load, and Clear drops both
        // together.
        foreach (var id in waiting!)
        {
            if (_showingList.TryGetValue(id, out var node))
                Draw(node, mesh);
        }
    }

    private void Draw(GpuInstanceNode node, GpuInstanceMesh mesh)
    {
        node.GpuInstanceMesh = mesh;
        _GPUinstance.AddNode(node);
    }
}
