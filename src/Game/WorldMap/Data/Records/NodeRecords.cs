using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>What can be shown on a map, by node id.</summary>
public class NodeCollection
{
    public Dictionary<int, NodeInfo> NodeDic = [];
}

public class NodeInfo
{
    public int NodeID;

    /// <summary>The template that shows the node.</summary>
    public string PrefabName = "";

    /// <summary>0 an object of its own, 1 drawn in batches, 2 nothing, 3 as the editor shows it.</summary>
    public int NodeShowType;
}

/// <summary>Flags of a part, with two small numbers among them: how it is shown in bits 20 and 21, its kind in bits 24 and 25.</summary>
[Flags]
public enum NodeCustomType : uint
{
    none = 0,
    NonScale = 1,
    back = 2,
    NonAnimation = 4,
    Instance = 16,
    AutoEdit = 32,
    FirstLoad = 64,
    ShowType_GPUInstance = 1 << 20,
    ShowType_None = 2 << 20,
    ShowType_Editor = 3 << 20,
    CustomType_LightHouse = 1 << 24,
    CustomType_AllianceResource = 2 << 24,
    CustomType_test = 3 << 24,
}

/// <summary>Marks a node's template for the authoring tool.</summary>
public class NodeCustomInfo : Behaviour
{
    public uint TypeID;
}

/// <summary>Which light image each part of a node wears on one level of detail.</summary>
public class NodeLightMapInfoCollection
{
    public int ImageCount;

    /// <summary>By the part's index in its group.</summary>
    public Dictionary<int, ChildLightMapInfo> ChildLightMapInfoList = [];
}

public class ChildLightMapInfo
{
    /// <summary>-1 is the renderer on the part's root; those below it count from 0, in the order in which the object lists them.</summary>
    public Dictionary<int, NodeLightMapInfo> NodeLightMapInfoList = [];
}

public class NodeLightMapInfo
{
    /// <summary>Counts within the collection's own images.</summary>
    public int lightmapIndex;

    /// <summary>Scale in x and y, offset in z and w.</summary>
    public Vector4 lightmapOffsetScale;
}

/// <summary>A node as its author made it.</summary>
public class NodeEditorInfo
{
    /// <summary>Levels of detail count from 1 here.</summary>
    public Dictionary<int, NodeLevelInfo> NodeLevelList = [];
    public List<NodeCellInfo> CellInfoList = [];
    public string NodeName = "";
    public List<AttachedNodeInfo> AttachedNodeList = [];
}

public class NodeLevelInfo
{
    public int LayerID;
    public List<NodeChildInfo> Children = [];
}

/// <summary>One part as its author made it: what the map shows, and the corners of the ground that it covers.</summary>
public class NodeChildInfo
{
    public int NodeID;
    public Vector3 Pos;
    public Vector3 EulerAngles;
    public Vector3 Scale;
    public Vector3 Bound1;
    public Vector3 Bound2;
    public Vector3 Bound3;
    public Vector3 Bound4;
    public uint CustomType;
}

/// <summary>A covered cell, counted from the node's own.</summary>
public class NodeCellInfo
{
    public int dx;
    public int dy;

    /// <summary>A <see cref="NodeCellType"/>.</summary>
    public int CellType;
    public int CustomPropertyID;
    public string CustomPropertyValue = "";
}

public enum NodeCellType
{
    无 = 0,
    占位 = 1,
    占位_阻档 = 2,
    自定义属性 = 1000,
}

public class AttachedNodeInfo
{
    public string NodeName = "";
    public int CellX;
    public int CellY;
}

/// <summary>The node id of each authored node, by its name.</summary>
public class NodeEditorInfoIndex
{
    /// <summary>The next free node id.</summary>
    public int NodeIDCache;
    public Dictionary<string, int> NodeList = [];
}

/// <summary>Holds the settings of the scene in which nodes are made.</summary>
public class NodeInfoCollector : Behaviour
{
    public int CellSize = 7;
    public int NodeCellSize = 99;
    public int LevelCount = 4;
    public GameObject? CellsObj;
    public GameObject? Horizontalline;
    public GameObject? CellTemp;
    public GameObject? CellSelected;
    public string NodeName = "";
    public bool ExpendBound;
    public float ExpendBoundMinY = -50;
    public float ExpendBoundSeg = -50;
    public float ExpendBoundFactor = 1;
}
