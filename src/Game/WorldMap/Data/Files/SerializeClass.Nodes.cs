/*
 * Stores the nodes, the light maps of their children, and the business places and areas in their
 * editing and export forms. Each entry point starts its own tree of overloads, and the kinds of
 * file share no record layout here. Where a list holds records, Records calls the overload for one
 * element; where it holds plain values, Values takes it whole. A changed overload therefore
 * affects the one kind of file whose tree contains it.
 */
namespace Brimhold.Game.WorldMap;

/// <summary>What lies over the cells: nodes, their light, the scripts' places and areas.</summary>
public partial class SerializeClass
{
    public void Save_NodeCollection(string fileName, NodeCollection aValue) => Save(fileName, aValue, Fields);
    public void Read_NodeCollection(byte[] buf, NodeCollection aValue) => Read(buf, aValue, Fields);

    public void Save_NodeLightMapInfoCollection(string fileName, NodeLightMapInfoCollection aValue) => Save(fileName, aValue, Fields);
    public void Read_NodeLightMapInfoCollection(byte[] buf, NodeLightMapInfoCollection aValue) => Read(buf, aValue, Fields);

    public void Save_LODMapBusinessInfo(string fileName, LODMapBusinessInfo aValue) => Save(fileName, aValue, Fields);
    public void Read_LODMapBusinessInfo(byte[] buf, LODMapBusinessInfo aValue) => Read(buf, aValue, Fields);

    public void Save_LODMapBusinessEditorInfo(string fileName, LODMapBusinessEditorInfo aValue) => Save(fileName, aValue, Fields);
    public void Read_LODMapBusinessEditorInfo(byte[] buf, LODMapBusinessEditorInfo aValue) => Read(buf, aValue, Fields);

    public void Save_ExportBusinessInfoCollection(string fileName, ExportBusinessInfoCollection aValue) => Save(fileName, aValue, Fields);
    public void Read_ExportBusinessInfoCollection(byte[] buf, ExportBusinessInfoCollection aValue) => Read(buf, aValue, Fields);

    public void Save_MapEditorAreaExportInfo(string fileName, MapEditorAreaExportInfo aValue) => Save(fileName, aValue, Fields);
    public void Read_MapEditorAreaExportInfo(byte[] buf, MapEditorAreaExportInfo aValue) => Read(buf, aValue, Fields);

    private static void Fields(MapArchive a, NodeCollection v) => a.Records(ref v.NodeDic, Fields);

    private static void Fields(MapArchive a, NodeInfo v)
    {
        a.Value(ref v.NodeID);
        a.Value(ref v.PrefabName);
        a.Value(ref v.NodeShowType);
    }

    private static void Fields(MapArchive a, NodeLightMapInfoCollection v)
    {
        // A number of its own, not the length of the list below, whose count is stored separately.
        a.Value(ref v.ImageCount);
        a.Records(ref v.ChildLightMapInfoList, Fields);
    }

    /// <summary>
    /// Writes no id for the child, so the child is known by its place in ChildLightMapInfoList.
    /// Code that rebuilds that list must keep the assignment.
    /// </summary>
    private static void Fields(MapArchive a, ChildLightMapInfo v) => a.Records(ref v.NodeLightMapInfoList, Fields);

    private static void Fields(MapArchive a, NodeLightMapInfo v)
    {
        a.Value(ref v.lightmapIndex);
        a.Value(ref v.lightmapOffsetScale);
    }

    private static void Fields(MapArchive a, LODMapBusinessInfo v)
    {
        // Saved as it stands and not recomputed from the ids in NodeList.
        a.Value(ref v.IDCache);
        a.Records(ref v.NodeList, Fields);
    }

    private static void Fields(MapArchive a, LODMapBusinessNodeInfo v)
    {
        a.Value(ref v.ID);
        a.Value(ref v.NodeName);
        a.Value(ref v.CellX);
        a.Value(ref v.CellY);
        // A null text is written as an empty one, so after reading, null and empty can no longer
        // be told apart.
        a.Value(ref v.Desc);
    }

    private static void Fields(MapArchive a, LODMapBusinessEditorInfo v)
    {
        // This NodeList holds plain values and goes through Values, unlike the one in
        // LODMapBusinessInfo, which holds records. The shared name does not make the two files
        // alike.
        a.Values(ref v.NodeList);
        a.Records(ref v.LocationList, Fields);
    }

    /// <summary>
    /// A location has its cell and the ids of nodes; the nodes' own data is not repeated here.
    /// </summary>
    private static void Fields(MapArchive a, LODMapBusinessEditorInfo_NodeList v)
    {
        a.Value(ref v.CellPosition);
        a.Values(ref v.NodeIDList);
    }

    private static void Fields(MapArchive a, ExportBusinessInfoCollection v) => a.Records(ref v.list, Fields);

    /// <summary>
    /// An entry without cells still writes the count of its empty list, so it is not lost and the
    /// entries behind it keep their places.
    /// </summary>
    private static void Fields(MapArchive a, ExportBusinessInfo v) => a.Values(ref v.cells);

    private static void Fields(MapArchive a, MapEditorAreaExportInfo v)
    {
        a.Value(ref v.mapWidth);
        a.Records(ref v.areaList, Fields);
    }

    private static void Fields(MapArchive a, MapEditorAreaExportAreaInfo v) => a.Values(ref v.cellList);
}
