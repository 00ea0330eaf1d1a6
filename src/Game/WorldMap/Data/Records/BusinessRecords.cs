/*
 * Plain data without logic, for scripted places and exported cells; other code fills and reads the
 * fields. Strings and collections start empty, not null, so a new record can be filled or walked
 * at once.
 */
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>The places that scripts show on a map by themselves.</summary>
public class LODMapBusinessInfo
{
    public int IDCache;
    public Dictionary<int, LODMapBusinessNodeInfo> NodeList = [];
}

public class LODMapBusinessNodeInfo
{
    public int ID;
    public string NodeName = "";
    /// <summary>
    /// A short ends at 32767, while Vector2Int counts in int; an unchecked cast of cell 40000 would
    /// give -25536.
    /// </summary>
    public short CellX;
    public short CellY;
    public string Desc = "";
}

public class LODMapBusinessEditorInfo
{
    public Dictionary<int, string> NodeList = [];

    /// <summary>By the location's name.</summary>
    public Dictionary<string, LODMapBusinessEditorInfo_NodeList> LocationList = [];
}

public class LODMapBusinessEditorInfo_NodeList
{
    public Vector2Int CellPosition;
    public List<int> NodeIDList = [];
}

public class ExportBusinessInfoCollection
{
    public Dictionary<int, ExportBusinessInfo> list = [];
}

public class ExportBusinessInfo
{
    public List<Vector2Int> cells = [];
}
