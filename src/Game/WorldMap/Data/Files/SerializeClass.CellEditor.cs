/*
 * Gives the map editor's records of cells, areas, blocks and custom properties their file form.
 * Each public Save or Read passes its record to the shared Save or Read of the class, together
 * with the Fields overload for the record's type. That overload names the record's members to a
 * MapArchive, and Records applies a further overload to the elements of a list. Members go by ref,
 * so one overload serves both writing and reading. The archive gets values without names, so the
 * order of the calls is the file format, and changing it makes existing files decode wrongly.
 */
namespace Brimhold.Game.WorldMap;

/// <summary>What the map editor marks on cells.</summary>
public partial class SerializeClass
{
    /// <summary>
    /// T is inferred from aValue, and that picks the overload from the method group Fields. A
    /// record type for which no overload fits does not compile, so a new file type needs its Fields
    /// method first.
    /// </summary>
    public void Save_MapEditorCells(string fileName, MapEditorCells aValue) => Save(fileName, aValue, Fields);
    public void Read_MapEditorCells(byte[] buf, MapEditorCells aValue) => Read(buf, aValue, Fields);

    public void Save_MapEditorLODCells(string fileName, MapEditorLODCells aValue) => Save(fileName, aValue, Fields);
    public void Read_MapEditorLODCells(byte[] buf, MapEditorLODCells aValue) => Read(buf, aValue, Fields);

    public void Save_LODMapClientInfo(string fileName, LODMapClientInfo aValue) => Save(fileName, aValue, Fields);
    public void Read_LODMapClientInfo(byte[] buf, LODMapClientInfo aValue) => Read(buf, aValue, Fields);

    public void Save_MapEditorAreaInfo(string fileName, MapEditorAreaInfo aValue) => Save(fileName, aValue, Fields);
    public void Read_MapEditorAreaInfo(byte[] buf, MapEditorAreaInfo aValue) => Read(buf, aValue, Fields);

    public void Save_MapEditorBlockInfo(string fileName, MapEditorBlockInfo aValue) => Save(fileName, aValue, Fields);
    public void Read_MapEditorBlockInfo(byte[] buf, MapEditorBlockInfo aValue) => Read(buf, aValue, Fields);

    public void Save_MapEditorBirthPointInfo(string fileName, MapEditorBirthPointInfo aValue) => Save(fileName, aValue, Fields);
    public void Read_MapEditorBirthPointInfo(byte[] buf, MapEditorBirthPointInfo aValue) => Read(buf, aValue, Fields);

    public void Save_MapEditorResourcesInfo(string fileName, MapEditorResourcesInfo aValue) => Save(fileName, aValue, Fields);
    public void Read_MapEditorResourcesInfo(byte[] buf, MapEditorResourcesInfo aValue) => Read(buf, aValue, Fields);

    public void Save_InnerBuildingCellInfo(string fileName, InnerBuildingCellInfo aValue) => Save(fileName, aValue, Fields);
    public void Read_InnerBuildingCellInfo(byte[] buf, InnerBuildingCellInfo aValue) => Read(buf, aValue, Fields);

    public void Save_MapCellCustomPropertyInfoCollection(string fileName, MapCellCustomPropertyInfoCollection aValue) => Save(fileName, aValue, Fields);
    public void Read_MapCellCustomPropertyInfoCollection(byte[] buf, MapCellCustomPropertyInfoCollection aValue) => Read(buf, aValue, Fields);

    public void Save_CustomPropertyInfoCollection(string fileName, CustomPropertyInfoCollection aValue) => Save(fileName, aValue, Fields);
    public void Read_CustomPropertyInfoCollection(byte[] buf, CustomPropertyInfoCollection aValue) => Read(buf, aValue, Fields);

    public void Save_CustomAreaType(string fileName, CustomAreaType aValue) => Save(fileName, aValue, Fields);
    public void Read_CustomAreaType(byte[] buf, CustomAreaType aValue) => Read(buf, aValue, Fields);

    public void Save_LightHouseInfoCollection(string fileName, LightHouseInfoCollection aValue) => Save(fileName, aValue, Fields);
    public void Read_LightHouseInfoCollection(byte[] buf, LightHouseInfoCollection aValue) => Read(buf, aValue, Fields);

    public void Save_AllianceResourcePropertyCollection(string fileName, AllianceResourcePropertyCollection aValue) => Save(fileName, aValue, Fields);
    public void Read_AllianceResourcePropertyCollection(byte[] buf, AllianceResourcePropertyCollection aValue) => Read(buf, aValue, Fields);

    private static void Fields(MapArchive a, MapEditorCells v) => a.Records(ref v.Cells, Fields);

    /// <summary>
    /// LODMapClientCellInfo hands its inner record to this overload, too. A member added here
    /// therefore changes the files of LODMapClientInfo as well as those of MapEditorCells.
    /// </summary>
    private static void Fields(MapArchive a, MapEditorCellInfo v)
    {
        a.Value(ref v.GroupID);
        a.Value(ref v.CellType);
        a.Value(ref v.GroupPos);
    }

    private static void Fields(MapArchive a, MapEditorLODCells v) => a.Records(ref v.LODList, Fields);

    /// <summary>
    /// Both numbers are stored as the record holds them. Nothing here works them out from the lists
    /// that follow, so whoever fills the record sets them.
    /// </summary>
    private static void Fields(MapArchive a, LODMapClientInfo v)
    {
        a.Value(ref v.MapWidth);
        a.Value(ref v.LODMapClientCellInfoSize);
        a.Values(ref v.CellBeginList);
        a.Records(ref v.cellInfoList, Fields);
    }

    /// <summary>
    /// Adds no bytes of its own around the inner record. That record is passed without ref, so
    /// reading fills the object that a new LODMapClientCellInfo already holds; with null there, the
    /// first member would fail.
    /// </summary>
    private static void Fields(MapArchive a, LODMapClientCellInfo v) => Fields(a, v.MapEditorCellInfo);

    private static void Fields(MapArchive a, MapEditorAreaInfo v)
    {
        // Elements with members of their own go through Records and need an overload; plain values
        // such as those of CellList go through Values. A changed element type may need the other
        // call.
        a.Records(ref v.CellTypeList, Fields);
        a.Values(ref v.CellList);
    }

    private static void Fields(MapArchive a, MapEditorAreaTypeInfo v)
    {
        a.Value(ref v.TypeID);
        // A string takes a length of four bytes and then its text, so what follows has no fixed
        // place: after a name of five ASCII letters, TypeColor starts nine bytes behind the start
        // of TypeName.
        a.Value(ref v.TypeName);
        a.Value(ref v.TypeColor);
    }

    private static void Fields(MapArchive a, MapEditorBlockInfo v)
    {
        // Stored like the other members; no layout is chosen by it. A new number alone does not
        // change how the rest is decoded.
        a.Value(ref v.Version);
        a.Value(ref v.Width);
        a.Value(ref v.Height);
        a.Values(ref v.Bits);
    }

    private static void Fields(MapArchive a, MapEditorBirthPointInfo v) => a.Values(ref v.Cells);

    private static void Fields(MapArchive a, MapEditorResourcesInfo v) => a.Records(ref v.AreaList, Fields);

    /// <summary>
    /// An area's size depends on its own list, and the next area starts where that list ends. An
    /// area can thus be passed over only by decoding its cells.
    /// </summary>
    private static void Fields(MapArchive a, MapEditorAreaResourcesInfo v)
    {
        a.Value(ref v.AreaID);
        a.Values(ref v.Cells);
    }

    private static void Fields(MapArchive a, InnerBuildingCellInfo v)
    {
        a.Value(ref v.Width);
        a.Value(ref v.Height);
        // The same overload makes the files of Save_MapEditorResourcesInfo, so a change to the
        // resources or their areas alters both kinds of file. The inner record must exist before
        // reading, as it is filled in place.
        Fields(a, v.MapEditorResourcesInfo);
    }

    private static void Fields(MapArchive a, MapCellCustomPropertyInfoCollection v) => a.Records(ref v.CellList, Fields);

    private static void Fields(MapArchive a, MapCellCustomPropertyInfo v)
    {
        a.Value(ref v.PropertyID);
        a.Value(ref v.PropertyValue);
    }

    private static void Fields(MapArchive a, CustomPropertyInfoCollection v) => a.Records(ref v.PropertyList, Fields);

    private static void Fields(MapArchive a, CustomPropertyInfo v)
    {
        a.Value(ref v.ID);
        a.Value(ref v.Name);
        a.Value(ref v.Desc);
    }

    private static void Fields(MapArchive a, CustomAreaType v)
    {
        // Saved beside the list and not worked out from it, so it comes back with the value it had
        // at saving.
        a.Value(ref v.IDCache);
        a.Values(ref v.typeList);
    }

    private static void Fields(MapArchive a, LightHouseInfoCollection v) => a.Records(ref v.lightHouseList, Fields);

    /// <summary>
    /// If both have the same type, swapping these two calls raises no error, but exchanges the
    /// coordinates in files already written.
    /// </summary>
    private static void Fields(MapArchive a, LightHouseInfo v)
    {
        a.Value(ref v.posX);
        a.Value(ref v.posY);
    }

    private static void Fields(MapArchive a, AllianceResourcePropertyCollection v) => a.Records(ref v.infoList, Fields);

    /// <summary>
    /// A member that is not named in a Fields method does not reach the file, and after reading it
    /// still has the value that the new record gave it.
    /// </summary>
    private static void Fields(MapArchive a, AllianceResourcePropertyInfo v) => a.Values(ref v.cellList);
}
