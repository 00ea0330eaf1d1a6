using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Runtime;

namespace Brimhold.Game.WorldMap;

/// <summary>Says for every node id which template shows it, and how.</summary>
public class NodeInfoMgr : IInfoMgr
{
    private NodeCollection _nodeCollection = new();

    /// <summary>false before the definitions have arrived, and when their file is missing or damaged. Some may have been added all the same.</summary>
    public bool IsLoaded { get; private set; }

    /// <summary>The next game may have other definitions, since the content can change between the two.</summary>
    public void Init() => GameSession.Ended += () => (_nodeCollection, IsLoaded) = (new NodeCollection(), false);

    /// <summary>Loads the definitions unless they are there.</summary>
    /// <param name="callback">Comes also when there are none; see <see cref="IsLoaded"/>.</param>
    public void LoadNodeInfoFile(Action? callback)
    {
        if (IsLoaded)
        {
            callback?.Invoke();
            return;
        }
        MapFiles.Load<NodeCollection>(GetNodeCollectionFileName(), SerializeClass.GetInstance().Read_NodeCollection, nodes =>
        {
            Take(nodes);
            callback?.Invoke();
        });
    }

    /// <summary>For tools that change the definitions and write them again: makes sure that the stored ones are known.</summary>
    internal void ReadStored()
    {
        if (!IsLoaded)
            Take(MapFiles.ReadStored<NodeCollection>(GetNodeCollectionFileName(), SerializeClass.GetInstance().Read_NodeCollection));
    }

    public NodeInfo? GetNodeInfo(int nodeID) => _nodeCollection.NodeDic.GetValueOrDefault(nodeID);

    /// <summary>Replaces a definition of the same id, and says so.</summary>
    public void AddNodeInfo(int nodeID, string prefabName, int nodeShowType)
    {
        if (GetNodeInfo(nodeID) is { } known)
        {
            EngineLog.Error($"11>>>>>>>>>>>>NodeID 冲突：{known.PrefabName}");
            RemoveNode(nodeID);
        }
        Add(nodeID, prefabName, nodeShowType);
    }

    /// <summary>Fails when the id has a definition.</summary>
    public void CreateNode(int nodeID, string prefabName) => Add(nodeID, prefabName, 0);

    public void RemoveNode(int nodeID)
    {
        // Or it would come back with the stored ones.
        ReadStored();
        _nodeCollection.NodeDic.Remove(nodeID);
    }

    /// <summary>Writes into the folder in which the tool was started.</summary>
    public void SaveNodeInfoFile()
    {
        ReadStored();
        SerializeClass.GetInstance().Save_NodeCollection(GetNodeCollectionFileName(), _nodeCollection);
    }

    public string GetNodeCollectionFileName() => "NodeCollection.bytes";

    /// <summary>Adds five definitions for trying out the display.</summary>
    public void CreateTestData()
    {
        for (var i = 1; i <= 4; i++)
            CreateNode(-i, $"Assets/Res/LODMap/Land/Land1/prefab/beijing_D_{i}.prefab");
        CreateNode(-100, "Assets/Res/LODMap/TempLand/IslandTemp.prefab");
    }

    private void Add(int nodeID, string prefabName, int nodeShowType) =>
        _nodeCollection.NodeDic.Add(nodeID, new NodeInfo { NodeID = nodeID, PrefabName = prefabName, NodeShowType = nodeShowType });

    /// <summary>Definitions that were added meanwhile are newer than the file.</summary>
    private void Take(NodeCollection? stored)
    {
        if (stored == null || IsLoaded)
            return;
        foreach (var (id, node) in stored.NodeDic)
            _nodeCollection.NodeDic.TryAdd(id, node);
        IsLoaded = true;
    }
}
