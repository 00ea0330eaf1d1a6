/*
 * Stores nodes as they were edited, the index of nodes, their places on the map's layers and the
 * operations of Presets2UI_Data. These are four separate kinds of file, each with its own tree of
 * overloads that Records walks down. A placed node carries the NodeName and not the node's
 * content, so changing the layout of NodeEditorInfo leaves map files as they are.
 */
namespace Brimhold.Game.WorldMap;

/// <summary>Nodes as their authors made them, and where they stand on a map.</summary>
public partial class SerializeClass
{
    public void Save_NodeEditorInfo(string fileName, NodeEditorInfo aValue) => Save(fileName, aValue, Fields);
    public void Read_NodeEditorInfo(byte[] buf, NodeEditorInfo aValue) => Read(buf, aValue, Fields);

    public void Save_NodeEditorInfoIndex(string fileName, NodeEditorInfoIndex aValue) => Save(fileName, aValue, Fields);
    public void Read_NodeEditorInfoIndex(byte[] buf, NodeEditorInfoIndex aValue) => Read(buf, aValue, Fields);

    public void Save_MapEditorInfo(string fileName, MapEditorInfo aValue) => Save(fileName, aValue, Fields);
    public void Read_MapEditorInfo(byte[] buf, MapEditorInfo aValue) => Read(buf, aValue, Fields);

    public void Save_Presets2UI_Data(string fileName, Presets2UI_Data aValue) => Save(fileName, aValue, Fields);
    public void Read_Presets2UI_Data(byte[] buf, Presets2UI_Data aValue) => Read(buf, aValue, Fields);

    private static void Fields(MapArchive a, NodeEditorInfo v)
    {
        a.Records(ref v.NodeLevelList, Fields);
        a.Records(ref v.CellInfoList, Fields);
        // Lies between lists of varying length, so the name can be reached only after the levels
        // and cells have been decoded.
        a.Value(ref v.NodeName);
        a.Records(ref v.AttachedNodeList, Fields);
    }

    private static void Fields(MapArchive a, NodeLevelInfo v)
    {
        a.Value(ref v.LayerID);
        a.Records(ref v.Children, Fields);
    }

    /// <summary>
    /// The first four members and the last match NodeChildInfo2 in the map files, but the four
    /// bounds between them do not occur there. Bytes of one cannot be read as the other.
    /// </summary>
    private static void Fields(MapArchive a, NodeChildInfo v)
    {
        a.Value(ref v.NodeID);
        a.Value(ref v.Pos);
        a.Value(ref v.EulerAngles);
        a.Value(ref v.Scale);
        a.Value(ref v.Bound1);
        a.Value(ref v.Bound2);
        a.Value(ref v.Bound3);
        a.Value(ref v.Bound4);
        a.Value(ref v.CustomType);
    }

    private static void Fields(MapArchive a, NodeCellInfo v)
    {
        a.Value(ref v.dx);
        a.Value(ref v.dy);
        a.Value(ref v.CellType);
        a.Value(ref v.CustomPropertyID);
        a.Value(ref v.CustomPropertyValue);
    }

    private static void Fields(MapArchive a, AttachedNodeInfo v)
    {
        a.Value(ref v.NodeName);
        a.Value(ref v.CellX);
        a.Value(ref v.CellY);
    }

    private static void Fields(MapArchive a, NodeEditorInfoIndex v)
    {
        // Kept as its own value and not derived from NodeList, so removing a node from the list
        // does not lower it.
        a.Value(ref v.NodeIDCache);
        a.Values(ref v.NodeList);
    }

    private static void Fields(MapArchive a, MapEditorInfo v)
    {
        // Comes back as it was saved; the GroupID values in the layers are not searched for it.
        a.Value(ref v.GroupIDCache);
        a.Records(ref v.LayerInfos, Fields);
    }

    private static void Fields(MapArchive a, MapEditorLayerInfo v) => a.Records(ref v.NodeList, Fields);

    private static void Fields(MapArchive a, MapEditorNodeInfo v)
    {
        a.Value(ref v.GroupID);
        a.Value(ref v.CellX);
        a.Value(ref v.CellY);
        a.Value(ref v.NodeName);
        a.Records(ref v.LODList, Fields);
    }

    /// <summary>
    /// Both lists have their own count. An empty MapLayerCellList still leaves its zero in the
    /// file, and that is how reading finds the start of CellList.
    /// </summary>
    private static void Fields(MapArchive a, LODEditorInfo v)
    {
        a.Values(ref v.MapLayerCellList);
        a.Values(ref v.CellList);
    }

    private static void Fields(MapArchive a, Presets2UI_Data v) => a.Records(ref v.operationList, Fields);

    private static void Fields(MapArchive a, Presets2UI_Opeartion_Data v) => a.Records(ref v.nodeList, Fields);

    /// <summary>
    /// The two names are told apart by order alone. Swapped calls would still read older files, but
    /// with the names exchanged.
    /// </summary>
    private static void Fields(MapArchive a, Presets2UI_Node_Data v)
    {
        a.Value(ref v.nodeName);
        a.Value(ref v.updateNodeName);
        a.Value(ref v.posX);
        a.Value(ref v.posY);
    }
}
