using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>One part that waits to be written into the cells it covers.</summary>
public class MapNodeQueue
{
    public required MapInfo mapInfo;
    public required MapLayerInfo aLayer;
    public required NodeChildInfo aNode;
    public int levelID;

    /// <summary>The node's anchor.</summary>
    public Vector3 worldPos;
    public int groupID;
    public required LODEditorInfo aLODEditorInfo;
    public int childID;
    public int layerID;

    /// <summary>Record the change for the view.</summary>
    public bool Aufofresh;
    public bool _isClipMap;

    /// <summary>What is smaller has its turn earlier.</summary>
    public float sortDistanceSq;

    /// <summary>Filled by the search for covered cells.</summary>
    public List<Vector2Int>? cellResults;
}

/// <summary>A change of a map's nodes that the view has yet to show.</summary>
public class MapInfoMgr_ModifyNode
{
    public bool AddOrRemove;
    public int levelID;
    public int layerID;

    /// <summary>The cells that an added part covers.</summary>
    public List<Vector2Int>? cells;
    public int groupID;
    public int childID;

    /// <summary>The whole group has gone, not one part from one cell.</summary>
    public bool RemoveGroup;
}

/// <summary>A map whose cells are read from its file of pieces when they are first asked for.</summary>
public class MapClipLoader2Info
{
    /// <summary>The bytes of <see cref="asset"/>, which must be held as long as they are read.</summary>
    public byte[] clipBuf = [];
    public MapClipToo2Info mapClipToo2Info = new();

    /// <summary>null until its file has been read.</summary>
    public MapInfo? mapInfo;

    /// <summary>Per level the cells that were read or added; null for a damaged one.</summary>
    public Dictionary<int, Dictionary<Vector2Int, MapCellInfo?>> cellInfoList = [];

    /// <summary>The groups that were read or added; null for one that was removed or isn't there.</summary>
    public Dictionary<int, GroupNode?> groupNodeList = [];
    public TextAsset? asset;
}

/// <summary>Says where in a file of pieces each cell and each group stands.</summary>
public class MapClipToo2Info
{
    public int LODCount;

    /// <summary>Per level the number of its columns and rows.</summary>
    public Vector2Int[] LevelBlockInfo = [];

    /// <summary>Per level its first entry in the table of cells.</summary>
    public int[] LevelStartIndex = [];
    public int GroupStartIndex;
    public int CellStartIndex;
    public int CellPosCount;

    /// <summary>The table of cells; filled only while a file is written.</summary>
    public int[] CellPosList = [];
}
