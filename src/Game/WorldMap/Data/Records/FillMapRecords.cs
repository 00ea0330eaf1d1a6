/*
 * Holds the island tool's rules, the settings and islands of a run, and narrower records of
 * islands and of the lines between areas. The run's own records use int and growing lists; the
 * others mostly use short, byte and arrays, so values must fit before they are copied over.
 * Nothing here converts or checks them.
 */
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>One rule by which the island tool fills a map.</summary>
public class CreateIslandRule
{
    public int RuleType;
    public string NodeName = "";
    public int NodeID;
    public int CellType;
    public int CellWidth;
    public int CellHeight;
    public int PropertyID;
    public string PropertyValue = "";
    public int BlockInterval;
    public int Interval;
    public int Count;
    /// <summary>
    /// Holds references: rules that are given the same NodeCellInfo objects share later changes to
    /// them.
    /// </summary>
    public List<NodeCellInfo> CellInfoList = [];
    public List<Vector2Int> IntervalList = [];
    public List<Vector2Int> BlockIntervalList = [];
    public bool UseSeat;
}

public class CreateIslandRuleBak
{
    public Dictionary<int, CreateIslandRule> ruleList = [];
}

/// <summary>One run of the island tool: its settings and the islands that it made.</summary>
public class FillMapExportInfo
{
    public int maxArea;
    public int minArea;
    public int minExpand;
    public int minInterval;
    public int minFill;
    public List<FillMap_IslandInfo> _islandList = [];
}

public class FillMap_IslandInfo
{
    public int ID;
    public bool Island;
    public Vector2Int CenterPos;
    public Vector2Int IslandPos;
    public int CenterLevel;
    public Color IslandColor;
    public List<int> AllianceResourceTypeList = [];
    public List<Vector2Int> AllianceResourcePosList = [];
    public List<Vector2Int> CellList = [];
}

public class ServerFillMapInfo
{
    /// <summary>
    /// An array can't grow, so the empty one is replaced once the number of islands is known.
    /// </summary>
    public ServerFillMapInfo_Island[] IslandList = [];
}

/// <summary>
/// Not a base class of ServerFillMapInfo, despite its name; only the island records inherit, so
/// neither collection can stand in for the other.
/// </summary>
public class ServerFillMapInfo_Base
{
    public ServerFillMapInfo_Island_Base[] IslandList = [];
}

public class ServerFillMapInfo_Island_Base
{
    /// <summary>
    /// One byte per type, where FillMap_IslandInfo has int: 256 would become 0 in an unchecked
    /// cast.
    /// </summary>
    public byte[] AllianceResourceTypeList = [];
    public Vector2Short[] cellList = [];
}

public class ServerFillMapInfo_Island : ServerFillMapInfo_Island_Base
{
    public byte level;
}

public class ServerFillMapInfo2
{
    public ServerFillMapInfo_Island2[] IslandList = [];
}

public class ServerFillMapInfo_Island2
{
    public short[] IDList = [];
    public List<ushort> LineList = [];
    public List<Vector3Short_2> Points = [];
}

public class ClientFillMapInfo
{
    public List<int> AreaStartList = [];
    public ServerFillMapInfo_Island_Client[] IslandList = [];
}

/// <summary>
/// Stands apart from ServerFillMapInfo_Island and has no resource types, so code for the server's
/// islands can't take it.
/// </summary>
public class ServerFillMapInfo_Island_Client
{
    public byte level;
    public Vector2Short[] cellList = [];
}

public class ClientFillMapInfo2
{
    public List<int> AreaStartList = [];
    public ClientFillMapInfo_Island2[] IslandList = [];
}

public class ClientFillMapInfo_Island2
{
    public short[] IDList = [];
    public List<ushort> LineList = [];
    /// <summary>
    /// Two coordinates only; the z of a ServerFillMapInfo_Island2 point has no place here.
    /// </summary>
    public List<Vector2Short> Points = [];
}

/// <summary>The lines between areas.</summary>
public class AreaLineCollection
{
    public List<int> lineStartList = [];
    public List<AreaLineInfo> list = [];
}

public class AreaLineInfo
{
    public List<Vector2Short> CellList = [];
}

public class AreaLineInfo2
{
    /// <summary>
    /// A reference: once a run's island is assigned, changes made through either are seen by both.
    /// </summary>
    public FillMap_IslandInfo island = new();
    public int lineSize;
}
