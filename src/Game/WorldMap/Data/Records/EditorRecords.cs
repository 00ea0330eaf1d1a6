using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>The authored nodes that stand on a map.</summary>
public class MapEditorInfo
{
    /// <summary>The group id of the next node that a script adds; these ids count down.</summary>
    public int GroupIDCache;

    /// <summary>By the level's index in <see cref="MapInfo.LODList"/>.</summary>
    public Dictionary<int, MapEditorLayerInfo> LayerInfos = [];
}

public class MapEditorLayerInfo
{
    /// <summary>By group id.</summary>
    public Dictionary<int, MapEditorNodeInfo> NodeList = [];
}

/// <summary>An authored node that stands on a map.</summary>
public class MapEditorNodeInfo
{
    public int GroupID;
    public int CellX;
    public int CellY;
    public string NodeName = "";

    /// <summary>By level id.</summary>
    public Dictionary<int, LODEditorInfo> LODList = [];
}

/// <summary>The cells into which a node was written on one level.</summary>
public class LODEditorInfo
{
    public List<Vector2Int> MapLayerCellList = [];
    public List<Vector2Int> CellList = [];
}

public class MapEditorCells
{
    public Dictionary<Vector2Int, MapEditorCellInfo> Cells = [];
}

public class MapEditorCellInfo
{
    public int GroupID;
    public int CellType;
    public Vector2Int GroupPos;
}

public class MapEditorLODCells
{
    /// <summary>By level id.</summary>
    public Dictionary<int, MapEditorCells> LODList = [];
}

public class LODMapClientInfo
{
    public int MapWidth;
    public int LODMapClientCellInfoSize;
    public List<int> CellBeginList = [];
    public Dictionary<int, LODMapClientCellInfo> cellInfoList = [];
}

public class LODMapClientCellInfo
{
    public MapEditorCellInfo MapEditorCellInfo = new();
}

public class MapEditorAreaInfo
{
    public Dictionary<short, MapEditorAreaTypeInfo> CellTypeList = [];
    public short[] CellList = [];
}

public class MapEditorAreaTypeInfo
{
    public short TypeID;
    public string TypeName = "";
    public uint TypeColor;
}

/// <summary>The areas of one kind on one map, as scripts ask for them.</summary>
public class MapEditorAreaExportInfo
{
    public int mapWidth;
    public Dictionary<short, MapEditorAreaExportAreaInfo> areaList = [];
}

public class MapEditorAreaExportAreaInfo
{
    /// <summary>The ids of the area's cells.</summary>
    public HashSet<int> cellList = [];
}

public class MapEditorBlockInfo
{
    public byte Version;
    public short Width;
    public short Height;
    public byte[] Bits = [];
}

public class MapEditorBirthPointInfo
{
    public List<Vector2Short> Cells = [];
}

public class MapEditorResourcesInfo
{
    public List<MapEditorAreaResourcesInfo> AreaList = [];
}

public class MapEditorAreaResourcesInfo
{
    public int AreaID;
    public List<Vector2Short> Cells = [];
}

public class InnerBuildingCellInfo
{
    public int Width;
    public int Height;
    public MapEditorResourcesInfo MapEditorResourcesInfo = new();
}

public class ExportProperty
{
    public int porpertyID;
    public string propertyValue = "";
    public string exportFileName = "";

    /// <summary>Gives the id of the area in which a cell lies.</summary>
    public Func<Vector2Int, int>? GetAreaID;
    public bool addMapSize;
}

/// <summary>What the map editor marks cells for.</summary>
public enum CellType
{
    None = 0,
    Area = 1,
    Island = 2,
    DrawCells = 3,
}

public class MapEditorExport;

public class CellEditorUI;

public class FillMapUI;

public class GuideLine
{
    public Text? textCell;
    public GameObject? obj;
    public RectTransform? lineObj;
}

public class CustomPropertyInfo
{
    public int ID;
    public string Name = "";
    public string Desc = "";
}

public class CustomPropertyInfoCollection
{
    public Dictionary<int, CustomPropertyInfo> PropertyList = [];
}

public class MapCellCustomPropertyInfo
{
    public int PropertyID;
    public string PropertyValue = "";
}

public class MapCellCustomPropertyInfoCollection
{
    public Dictionary<Vector2Int, MapCellCustomPropertyInfo> CellList = [];
}

public class CustomPropertyCellCollection
{
    public List<Vector2Short> CellList = [];
}

public class CustomPropertyTypeCollection
{
    public Dictionary<int, CustomPropertyCellCollection> TypeList = [];
}

/// <summary>The names of the kinds of areas that scripts define.</summary>
public class CustomAreaType
{
    public int IDCache = 1;
    public Dictionary<int, string> typeList = [];
}

public class LightHouseInfo
{
    public short posX;
    public short posY;
}

public class LightHouseInfoCollection
{
    public List<LightHouseInfo> lightHouseList = [];
}

public class AllianceResourcePropertyInfo
{
    public List<Vector2Int> cellList = [];
}

public class AllianceResourcePropertyCollection
{
    public Dictionary<string, AllianceResourcePropertyInfo> infoList = [];
}

/// <summary>Saved lists of nodes, each of which the map editor places in one go.</summary>
public class Presets2UI_Data
{
    public List<Presets2UI_Opeartion_Data> operationList = [];
}

public class Presets2UI_Opeartion_Data
{
    public List<Presets2UI_Node_Data> nodeList = [];
}

public class Presets2UI_Node_Data
{
    public string nodeName = "";
    public string updateNodeName = "";
    public int posX;
    public int posY;
}
