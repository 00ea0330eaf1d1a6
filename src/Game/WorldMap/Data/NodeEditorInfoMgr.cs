using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Brimhold.Engine;
using OpenScripts.GameApp.LODMap.Tools;
using Quarn.Runtime;

namespace Brimhold.Game.WorldMap;

/// <summary>Gives nodes by the names under which their authors saved them, and gives each name its node id.</summary>
public class NodeEditorInfoMgr : Singleton<NodeEditorInfoMgr>
{
    public const string FILE_PATH = "/Res/LODMapEditor/NodeEditor/EditorRes/NodeInfo/";
    public const string RES_FILE_PATH = "/Res/LODMap/NodeInfo/";

    private const string IndexName = "NodeEditorInfoIndex";

    private readonly Dictionary<string, NodeEditorInfo> NodeEditorInfoList = [];
    private NodeEditorInfoIndex _NodeEditorInfoIndex = new();
    private bool isIndexRead;

    static NodeEditorInfoMgr() => GameSession.Ended += Release;

    public NodeEditorInfoMgr()
    {
        MapFiles.Load<NodeEditorInfoIndex>(LoadPath(IndexName), SerializeClass.GetInstance().Read_NodeEditorInfoIndex, TakeIndex);
        Nodes.LoadNodeInfoFile(null);
    }

    private static NodeInfoMgr Nodes => InfoMgr.GetInstance().GetInfoMgr<NodeInfoMgr>();

    /// <returns>null unless the node has been loaded.</returns>
    public NodeEditorInfo? GetNodeEditorInfo(string nodeName) => NodeEditorInfoList.GetValueOrDefault(nodeName);

    /// <param name="callback">Comes before this returns when the node is loaded; gets null when it is missing or damaged.</param>
    public void GetNodeEditorInfo(string nodeName, Action<NodeEditorInfo?> callback)
    {
        if (GetNodeEditorInfo(nodeName) is { } known)
        {
            callback(known);
            return;
        }
        LoadNodeEditorInfo(nodeName, node =>
        {
            if (node != null)
                NodeEditorInfoList.TryAdd(nodeName, node);
            callback(node);
        });
    }

    /// <param name="callback">Gets null when the node is missing or damaged.</param>
    public static void LoadNodeEditorInfo(string nodeName, Action<NodeEditorInfo?> callback) =>
        MapFiles.Load(LoadPath(nodeName), SerializeClass.GetInstance().Read_NodeEditorInfo, callback);

    /// <summary>Makes sure that a node's name has an id, and the id a definition, which takes the name for its template's.</summary>
    /// <returns>false when both were there already.</returns>
    /// <exception cref="InvalidDataException">The stored ids are damaged, so that nobody knows which ones are free.</exception>
    public bool AddNode(string nodeName, int nodeShowType, out int nodeID)
    {
        ReadStored();
        if (_NodeEditorInfoIndex.NodeList.TryGetValue(nodeName, out nodeID))
        {
            if (Nodes.GetNodeInfo(nodeID) is { } node)
            {
                var isNew = node.NodeShowType != nodeShowType;
                node.NodeShowType = nodeShowType;
                return isNew;
            }
            _NodeEditorInfoIndex.NodeList.Remove(nodeName);
        }
        nodeID = _NodeEditorInfoIndex.NodeIDCache++;
        _NodeEditorInfoIndex.NodeList.Add(nodeName, nodeID);
        Nodes.AddNodeInfo(nodeID, nodeName, nodeShowType);
        return true;
    }

    /// <returns>0 for an unknown name, although a node may have this id.</returns>
    public int GetNodeIDByNodeName(string nodeName) => _NodeEditorInfoIndex.NodeList.GetValueOrDefault(nodeName);

    /// <summary>The names of all saved nodes.</summary>
    public List<string> GetNodeNameList()
    {
        var folder = MapFiles.AssetFolder + FILE_PATH;
        if (!Directory.Exists(folder))
            return [];
        return [.. Directory.EnumerateFiles(folder)
            .Select(Path.GetFileName)
            .OfType<string>()
            .Where(name => !name.Contains(".meta") && name != IndexName + ".bytes")
            .Select(name => Path.GetFileNameWithoutExtension(name))];
    }

    public string GetFileName(string nodeName) => $"{MapFiles.AssetFolder}{FILE_PATH}{nodeName}.bytes";

    public string GetResFileName(string nodeName) => $"{MapFiles.AssetFolder}{RES_FILE_PATH}{nodeName}.bytes";

    public void SaveNodeEditorInfo(string nodeName, NodeEditorInfo aNodeEditorInfo)
    {
        // A name may come from a script or an input field, and must not lead out of the folder.
        if (nodeName != Path.GetFileName(nodeName))
            throw new ArgumentException($"\"{nodeName}\" can't be the name of a node.", nameof(nodeName));
        SerializeClass.GetInstance().Save_NodeEditorInfo(GetFileName(nodeName), aNodeEditorInfo);
    }

    /// <summary>Writes the ids of all names, and the definitions.</summary>
    public void SaveNodeEditorInfoIndex()
    {
        ReadStored();
        SerializeClass.GetInstance().Save_NodeEditorInfoIndex(GetFileName(IndexName), _NodeEditorInfoIndex);
        Nodes.SaveNodeInfoFile();
    }

    public void FormationNodeCollection()
    {
    }

    /// <summary>Ids are given out and written only once the stored ones are known, which may be before the loader brings them.</summary>
    private void ReadStored()
    {
        Nodes.ReadStored();
        if (!isIndexRead)
            TakeIndex(MapFiles.ReadStored<NodeEditorInfoIndex>(GetFileName(IndexName), SerializeClass.GetInstance().Read_NodeEditorInfoIndex));
    }

    private void TakeIndex(NodeEditorInfoIndex? stored)
    {
        if (stored == null || isIndexRead)
            return;
        isIndexRead = true;
        // Without a stored file in the tool's folder ids may have been given out already.
        foreach (var (name, id) in _NodeEditorInfoIndex.NodeList)
            stored.NodeList[name] = id;
        stored.NodeIDCache = Math.Max(stored.NodeIDCache, _NodeEditorInfoIndex.NodeIDCache);
        _NodeEditorInfoIndex = stored;
    }

    private static string LoadPath(string nodeName) => $"Assets{FILE_PATH}{nodeName}.bytes";
}

/// <summary>Stands on a cell's marker in the scene in which nodes are made.</summary>
public class NodeCell : Behaviour
{
    /// <summary>A <see cref="NodeCellType"/>.</summary>
    public int CellType;
    public int PropertyID;
    public string PropertyValue = "";

    public void SetNodeCellType(int nodeCellType) => CellType = nodeCellType;

    public void SetNodeCellCustomProperty(int propertyID, string propertyVaue) => (PropertyID, PropertyValue) = (propertyID, propertyVaue);
}
