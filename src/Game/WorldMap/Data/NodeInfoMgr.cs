using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Runtime;

namespace Brimhold.Game.WorldMap;

/// <summary>Says for every node id which template shows it, and how.</summary>
public class NodeInfoMgr : IInfoMgr
{
    private NodeCollection? _nodeCollection;

    /// <summary>false before the definitions have arrived, and when their file is missing or damaged.</summary>
    public bool IsLoaded => _nodeCollection != null;

    /// <summary>The next game may have other definitions, since the content can change between the two.</summary>
    public void Init() => GameSession.Ended += () => _nodeCollection = null;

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
            if (nodes != null)
                _nodeCollection = nodes;
            callback?.Invoke();
        });
    }

    public NodeInfo? GetNodeInfo(int nodeID) => _nodeCollection?.NodeDic.GetValueOrDefault(nodeID);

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

    public void RemoveNode(int nodeID) => _nodeCollection?.NodeDic.Remove(nodeID);

    /// <summary>Writes into the folder in which the tool was started.</summary>
    public void SaveNodeInfoFile() =>
        SerializeClass.GetInstance().Save_NodeCollection(GetNodeCollectionFileName(), _nodeCollection ?? throw new InvalidOperationException("There are no definitions."));

    public string GetNodeCollectionFileName() => "NodeCollection.bytes";

    /// <summary>Adds five definitions for trying out the display.</summary>
    public void CreateTestData()
    {
        for (var i = 1; i <= 4; i++)
            CreateNode(-i, $"Assets/Res/LODMap/Land/Land1/prefab/beijing_D_{i}.prefab");
        CreateNode(-100, "Assets/Res/LODMap/TempLand/IslandTemp.prefab");
    }

    private void Add(int nodeID, string prefabName, int nodeShowType) =>
        (_nodeCollection ??= new()).NodeDic.Add(nodeID, new NodeInfo { NodeID = nodeID, PrefabName = prefabName, NodeShowType = nodeShowType });
}
