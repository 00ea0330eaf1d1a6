/*
 * Stores the list of maps, a whole map and the single pieces of a layer. A MapInfo descends
 * through its levels and their layers to cells and groups, one overload calling for the next
 * through Records. A MapLayerClip uses the overloads of a layer's cells and group places, but
 * leaves the GroupInfo records to the layer. MapClipLoader.Read_MapLayerClip decodes pieces by
 * hand, so it must change together with the layouts of MapLayerClip, MapCellInfo and GroupNode.
 */
namespace Brimhold.Game.WorldMap;

/// <summary>The list of maps, the maps, and the pieces into which a layer is cut.</summary>
public partial class SerializeClass
{
    public void Save_MapCollection(string fileName, MapCollection aValue) => Save(fileName, aValue, Fields);
    public void Read_MapCollection(byte[] buf, MapCollection aValue) => Read(buf, aValue, Fields);

    public void Save_MapInfo(string fileName, MapInfo aValue) => Save(fileName, aValue, Fields);
    public void Read_MapInfo(byte[] buf, MapInfo aValue) => Read(buf, aValue, Fields);

    public void Save_MapLayerClip(string fileName, MapLayerClip aValue) => Save(fileName, aValue, Fields);
    public void Read_MapLayerClip(byte[] buf, MapLayerClip aValue) => Read(buf, aValue, Fields);

    private static void Fields(MapArchive a, MapCollection v) => a.Records(ref v.mapList, Fields);

    private static void Fields(MapArchive a, MapFileInfo v)
    {
        a.Value(ref v.MapID);
        a.Value(ref v.MapName);
    }

    private static void Fields(MapArchive a, MapInfo v)
    {
        // FileInfo, like CameraInfo below, is filled in place and must already exist in a new
        // MapInfo.
        Fields(a, v.FileInfo);
        a.Value(ref v.BoundaryMin);
        a.Value(ref v.BoundaryMax);
        a.Value(ref v.CellSize);
        a.Value(ref v.Seamless);
        a.Value(ref v.UnitSize);
        Fields(a, v.CameraInfo);
        // MapClipLoader.GetClipParam looks up a level here by its id and takes the CellWidth of
        // layer 0, so a level it is asked about needs a layer.
        a.Records(ref v.LODList, Fields);
        a.Value(ref v.CellWidth);
        a.Value(ref v.CellHeight);
        a.Value(ref v.HeightFog);
        a.Value(ref v.Cloud);
        a.Value(ref v.NodeCellSize);
        // The edge by which MapClipLoader finds a cell's piece. Below 1, its GetMapCellInfo
        // returns null without asking for a piece.
        a.Value(ref v.MapClipSize);
        a.Value(ref v.GroupInfoIDCache);
    }

    private static void Fields(MapArchive a, CameraInfo v)
    {
        a.Value(ref v.DefaultZoom);
        a.Value(ref v.CamZoomMax);
        a.Value(ref v.CamZoomMin);
        a.Value(ref v.CameraRotation);
        a.Value(ref v.FOV);
        a.Value(ref v.ClippingNear);
        a.Value(ref v.ClippingFar);
        a.Value(ref v.AutoScrollDistance);
        a.Value(ref v.AutoScrollDelay);
        a.Value(ref v.AutoScrollSpeedMax);
        a.Value(ref v.MouseZoomFactor);
        a.Value(ref v.BackgroundType);
        a.Value(ref v.BackgroundColor);
    }

    private static void Fields(MapArchive a, MapLevelInfo v)
    {
        a.Value(ref v.Distance);
        a.Records(ref v.DetailInfo.LayerList, Fields);
    }

    private static void Fields(MapArchive a, MapLayerInfo v)
    {
        a.Value(ref v.LandDistance);
        a.Value(ref v.DistanceMin);
        a.Value(ref v.DistanceMax);
        a.Value(ref v.CellWidth);
        // Only stored: the lists below are written whatever its value.
        a.Value(ref v.ClipLoad);
        a.Records(ref v.CellInfoList, Fields);
        a.Records(ref v.GroupPosList, Fields);
        a.Records(ref v.GroupInfoList, Fields);
    }

    /// <summary>
    /// An empty piece is eight bytes long: a count of four bytes for the cells and one for the
    /// group places, both zero.
    /// </summary>
    private static void Fields(MapArchive a, MapLayerClip v)
    {
        a.Records(ref v.CellInfoList, Fields);
        a.Records(ref v.GroupPosList, Fields);
    }

    /// <summary>
    /// In a piece, the cell's position comes before this. A cell with two nodes and one group then
    /// gives the count 2, two CellNodePosInfo values, the count 1 and one id.
    /// </summary>
    private static void Fields(MapArchive a, MapCellInfo v)
    {
        a.Values(ref v.Nodes);
        a.Values(ref v.GroupIDList);
    }

    /// <summary>
    /// The loader expects the group's id, its key in GroupPosList, ahead of these two.
    /// </summary>
    private static void Fields(MapArchive a, GroupNode v)
    {
        a.Value(ref v.pos);
        a.Value(ref v.GroupInfoID);
    }

    private static void Fields(MapArchive a, GroupInfo v)
    {
        a.Value(ref v.GroupName);
        a.Records(ref v.Children, Fields);
        a.Values(ref v.Cells);
    }

    private static void Fields(MapArchive a, NodeChildInfo2 v)
    {
        a.Value(ref v.NodeID);
        a.Value(ref v.Pos);
        a.Value(ref v.EulerAngles);
        a.Value(ref v.Scale);
        a.Value(ref v.CustomType);
    }
}
