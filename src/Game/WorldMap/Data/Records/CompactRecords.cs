/*
 * Nests as MapInfo does: the map holds levels, each level has one detail record, and that holds
 * the layers with their cells. Ids, not references, connect a layer's cells, nodes and rotation
 * and scale records, so an entry and the ids that name it must change together.
 */
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>A map in a smaller form, for scripts that keep one in memory. No file holds it.</summary>
public class MapInfo2
{
    public MapFileInfo FileInfo = new();
    public Vector2Int BoundaryMin;
    public Vector2Int BoundaryMax;
    public float CellSize;
    /// <summary>
    /// A bool here, but a byte in MapInfo, where 1 means seamless; copying needs a comparison.
    /// </summary>
    public bool Seamless;
    public float UnitSize;
    public CameraInfo CameraInfo = new();
    public List<MapLevelInfo2> LODList = [];
    public int CellWidth;
    public int CellHeight;
    public string HeightFog = "";
    public string Cloud = "";
    public float NodeCellSize;
}

public class MapLevelInfo2
{
    public float Distance;
    public MapDetailInfo2 DetailInfo = new();
}

public class MapDetailInfo2
{
    public List<MapLayerInfo2> LayerList = [];
}

public class MapLayerInfo2
{
    public int NodeListIDCache;
    public float LandDistance;
    public float DistanceMin;
    public float DistanceMax;
    public int CellWidth;
    public int NodeCacheMax;
    public ushort transfromIDCache;
    /// <summary>
    /// Keys keep 16 bits per axis, so cells 65536 apart share one entry.
    /// </summary>
    public Dictionary<Vector2Short, MapCellInfo2> CellInfoList = [];
    public Dictionary<int, CellNodeInfo2> NodeList = [];
    public Dictionary<ushort, transfromInfo2> transfromInfoList = [];
}

public class MapCellInfo2
{
    public List<CellNodePosInfo2> Nodes = [];
}

public class CellNodePosInfo2
{
    public int ID;
    /// <summary>
    /// Holds tenths, cut towards zero: 12.38 becomes 123, and lengths from 3276.8 on wrap.
    /// </summary>
    public Vector3Short Pos = new();
}

public class CellNodeInfo2
{
    public ushort NodeID;
    public ushort transfromID;
    public int GroupID;
}

public class transfromInfo2
{
    public Vector3 EulerAngles;
    public Vector3 Scale;
}
