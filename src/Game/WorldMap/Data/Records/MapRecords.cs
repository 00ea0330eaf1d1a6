using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>All maps, by their id.</summary>
public class MapCollection
{
    public Dictionary<int, MapFileInfo> mapList = [];
}

public class MapFileInfo
{
    public int MapID;
    public string MapName = "";
}

/// <summary>Everything that describes one map.</summary>
public class MapInfo
{
    public MapFileInfo FileInfo = new();

    /// <summary>The map's lower corner, in world units.</summary>
    public Vector2Int BoundaryMin;
    public Vector2Int BoundaryMax;
    public float CellSize;

    /// <summary>1: the map goes on at its other side, and the camera keeps to the boundary; else the camera keeps to the cells.</summary>
    public byte Seamless;
    public float UnitSize;
    public CameraInfo CameraInfo = new();

    /// <summary>The levels of detail, nearest first. A level's index is its id.</summary>
    public List<MapLevelInfo> LODList = [];

    /// <summary>The map's size in cells of <see cref="CellSize"/>.</summary>
    public int CellWidth;
    public int CellHeight;

    /// <summary>The template of the height fog; empty for none.</summary>
    public string HeightFog = "";

    /// <summary>The template of the clouds; empty for none.</summary>
    public string Cloud = "";

    /// <summary>The size of a cell for which the nodes were made. They are scaled to <see cref="CellSize"/>.</summary>
    public float NodeCellSize;

    /// <summary>The edge of a piece in world units when the map is loaded in pieces.</summary>
    public int MapClipSize;

    /// <summary>The id of the next new <see cref="GroupInfo"/>.</summary>
    public ushort GroupInfoIDCache = 1;
}

public class CameraInfo
{
    public float DefaultZoom;
    public float CamZoomMax;
    public float CamZoomMin;

    /// <summary>Euler angles in degrees.</summary>
    public Vector3 CameraRotation;
    public float FOV;
    public float ClippingNear;
    public float ClippingFar;
    public float AutoScrollDistance;
    public float AutoScrollDelay;
    public float AutoScrollSpeedMax;
    public float MouseZoomFactor;

    /// <summary>0: the sky; else <see cref="BackgroundColor"/>.</summary>
    public byte BackgroundType;

    /// <summary>0xRRGGBB, or 0xRRGGBBAA.</summary>
    public uint BackgroundColor;
}

/// <summary>One level of detail.</summary>
public class MapLevelInfo
{
    /// <summary>The zoom from which on this level is shown.</summary>
    public float Distance;
    public MapDetailInfo DetailInfo = new();
}

public class MapDetailInfo
{
    public List<MapLayerInfo> LayerList = [];
}

/// <summary>
/// One layer of a level. What a cell shows is found by way of the cell's group, that group's place in <see cref="GroupPosList"/>,
/// and the place's entry in <see cref="GroupInfoList"/>, whose parts are shown.
/// </summary>
public class MapLayerInfo
{
    /// <summary>The ground lies at this depth below 0.</summary>
    public float LandDistance;

    /// <summary>How far the near corners of what is in view move towards the camera.</summary>
    public float DistanceMin;

    /// <summary>How far the far corners of what is in view move outwards.</summary>
    public float DistanceMax;

    /// <summary>The width of one of this layer's cells in world units.</summary>
    public int CellWidth;

    /// <summary>Cells and places come from files of pieces, and are not held here.</summary>
    public bool ClipLoad;

    /// <summary>The cells that hold anything.</summary>
    public Dictionary<Vector2Short, MapCellInfo> CellInfoList = [];

    /// <summary>Where each group stands, by group id.</summary>
    public Dictionary<int, GroupNode> GroupPosList = [];
    public Dictionary<ushort, GroupInfo> GroupInfoList = [];
}

/// <summary>What touches one cell.</summary>
public class MapCellInfo
{
    public List<CellNodePosInfo> Nodes = [];
    public List<int> GroupIDList = [];
}

/// <summary>One part of a group in one cell. A value, because a map has hundreds of thousands.</summary>
public struct CellNodePosInfo
{
    /// <summary>Index into the cell's <see cref="MapCellInfo.GroupIDList"/>.</summary>
    public short GroupListID;

    /// <summary>Index into the group's <see cref="GroupInfo.Children"/>.</summary>
    public short ChildID;
}

/// <summary>A group that stands on the map.</summary>
public class GroupNode
{
    public Vector2Short pos;

    /// <summary>Key in the same layer's <see cref="MapLayerInfo.GroupInfoList"/>.</summary>
    public ushort GroupInfoID;
}

/// <summary>What a group looks like. Many groups can share one; a layer has one for each name.</summary>
public class GroupInfo
{
    public string GroupName = "";
    public List<NodeChildInfo2> Children = [];

    /// <summary>The covered cells, counted from the group's own.</summary>
    public List<Vector2Short> Cells = [];
}

/// <summary>One part of a group, placed from the group's anchor.</summary>
public class NodeChildInfo2
{
    public int NodeID;
    public Vector3 Pos;
    public Vector3 EulerAngles;
    public Vector3 Scale;

    /// <summary>A <see cref="NodeCustomType"/>.</summary>
    public uint CustomType;
}

/// <summary>The cells and places of one piece of a layer.</summary>
public class MapLayerClip
{
    public Dictionary<Vector2Short, MapCellInfo> CellInfoList = [];
    public Dictionary<int, GroupNode> GroupPosList = [];
}
