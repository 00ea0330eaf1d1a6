/*
 * Stores the rules from which islands are made, the tool's own result and the exports for server
 * and client. Rules and FillMapExportInfo use the default counts, while the other pairs ask for
 * short ones. One MapArchive passes through all the overloads of a file, so that choice also holds
 * for the lists inside its islands and lines. Reading is told the width of the counts by its
 * caller, which is why both methods of a pair must agree on it.
 */
namespace Brimhold.Game.WorldMap;

/// <summary>What the island tool makes. Its exports count in 16 bits, so a longer list is refused.</summary>
public partial class SerializeClass
{
    public void Save_CreateIslandRuleBak(string fileName, CreateIslandRuleBak aValue) => Save(fileName, aValue, Fields);
    public void Read_CreateIslandRuleBak(byte[] buf, CreateIslandRuleBak aValue) => Read(buf, aValue, Fields);

    public void Save_FillMapExportInfo(string fileName, FillMapExportInfo aValue) => Save(fileName, aValue, Fields);
    public void Read_FillMapExportInfo(byte[] buf, FillMapExportInfo aValue) => Read(buf, aValue, Fields);

    /// <summary>
    /// The flag must be the same in the Read below. With it on one side only, a count would be
    /// written in two bytes and read as four, or the reverse, and everything behind it would be
    /// taken from the wrong place.
    /// </summary>
    public void Save_ServerFillMapInfo(string fileName, ServerFillMapInfo aValue) => Save(fileName, aValue, Fields, shortCounts: true);
    public void Read_ServerFillMapInfo(byte[] buf, ServerFillMapInfo aValue) => Read(buf, aValue, Fields, shortCounts: true);

    public void Save_ServerFillMapInfo_Base(string fileName, ServerFillMapInfo_Base aValue) => Save(fileName, aValue, Fields, shortCounts: true);
    public void Read_ServerFillMapInfo_Base(byte[] buf, ServerFillMapInfo_Base aValue) => Read(buf, aValue, Fields, shortCounts: true);

    public void Save_ServerFillMapInfo2(string fileName, ServerFillMapInfo2 aValue) => Save(fileName, aValue, Fields, shortCounts: true);
    public void Read_ServerFillMapInfo2(byte[] buf, ServerFillMapInfo2 aValue) => Read(buf, aValue, Fields, shortCounts: true);

    public void Save_ClientFillMapInfo(string fileName, ClientFillMapInfo aValue) => Save(fileName, aValue, Fields, shortCounts: true);
    public void Read_ClientFillMapInfo(byte[] buf, ClientFillMapInfo aValue) => Read(buf, aValue, Fields, shortCounts: true);

    public void Save_ClientFillMapInfo2(string fileName, ClientFillMapInfo2 aValue) => Save(fileName, aValue, Fields, shortCounts: true);
    public void Read_ClientFillMapInfo2(byte[] buf, ClientFillMapInfo2 aValue) => Read(buf, aValue, Fields, shortCounts: true);

    public void Save_AreaLineCollection(string fileName, AreaLineCollection aValue) => Save(fileName, aValue, Fields, shortCounts: true);
    public void Read_AreaLineCollection(byte[] buf, AreaLineCollection aValue) => Read(buf, aValue, Fields, shortCounts: true);

    private static void Fields(MapArchive a, CreateIslandRuleBak v) => a.Records(ref v.ruleList, Fields);

    private static void Fields(MapArchive a, CreateIslandRule v)
    {
        // RuleType does not select a layout: a rule stores the same members in the same order
        // whatever its type.
        a.Value(ref v.RuleType);
        a.Value(ref v.NodeName);
        a.Value(ref v.NodeID);
        a.Value(ref v.CellType);
        a.Value(ref v.CellWidth);
        a.Value(ref v.CellHeight);
        a.Value(ref v.PropertyID);
        a.Value(ref v.PropertyValue);
        a.Value(ref v.BlockInterval);
        a.Value(ref v.Interval);
        a.Value(ref v.Count);
        a.Records(ref v.CellInfoList, Fields);
        a.Values(ref v.IntervalList);
        a.Values(ref v.BlockIntervalList);
        // Stands behind three lists and so has no fixed place. Moving it up to the other single
        // values would shift the lists in rule files already written.
        a.Value(ref v.UseSeat);
    }

    private static void Fields(MapArchive a, FillMapExportInfo v)
    {
        a.Value(ref v.maxArea);
        a.Value(ref v.minArea);
        a.Value(ref v.minExpand);
        a.Value(ref v.minInterval);
        a.Value(ref v.minFill);
        // Members named here must be variables such as fields, since C# does not let an ordinary
        // property be passed by ref.
        a.Records(ref v._islandList, Fields);
    }

    private static void Fields(MapArchive a, FillMap_IslandInfo v)
    {
        a.Value(ref v.ID);
        a.Value(ref v.Island);
        a.Value(ref v.CenterPos);
        a.Value(ref v.IslandPos);
        a.Value(ref v.CenterLevel);
        a.Value(ref v.IslandColor);
        // Types and positions are stored one list after the other, not in pairs: with two entries
        // in each, both types come first, then the count of the positions and both positions.
        a.Values(ref v.AllianceResourceTypeList);
        a.Values(ref v.AllianceResourcePosList);
        a.Values(ref v.CellList);
    }

    private static void Fields(MapArchive a, ServerFillMapInfo v) => a.Records(ref v.IslandList, Fields);

    private static void Fields(MapArchive a, ServerFillMapInfo_Base v) => a.Records(ref v.IslandList, Fields);

    /// <summary>
    /// The level comes before what the base type stores. Base elements begin with a list instead,
    /// so the two forms cannot be read in place of each other.
    /// </summary>
    private static void Fields(MapArchive a, ServerFillMapInfo_Island v)
    {
        a.Value(ref v.level);
        // The cast selects the overload for the base type. Without it the call would bind to this
        // very method and recurse until the stack overflows. It makes no copy, so reading fills
        // the same island.
        Fields(a, (ServerFillMapInfo_Island_Base)v);
    }

    /// <summary>
    /// Also forms the end of a ServerFillMapInfo_Island, so a member added here enters those files,
    /// too.
    /// </summary>
    private static void Fields(MapArchive a, ServerFillMapInfo_Island_Base v)
    {
        a.Values(ref v.AllianceResourceTypeList);
        a.Values(ref v.cellList);
    }

    private static void Fields(MapArchive a, ServerFillMapInfo2 v) => a.Records(ref v.IslandList, Fields);

    private static void Fields(MapArchive a, ServerFillMapInfo_Island2 v)
    {
        a.Values(ref v.IDList);
        a.Values(ref v.LineList);
        a.Values(ref v.Points);
    }

    private static void Fields(MapArchive a, ClientFillMapInfo v)
    {
        a.Values(ref v.AreaStartList);
        a.Records(ref v.IslandList, Fields);
    }

    /// <summary>
    /// Unlike the server's island, this one leaves out AllianceResourceTypeList: the cells follow
    /// the level directly.
    /// </summary>
    private static void Fields(MapArchive a, ServerFillMapInfo_Island_Client v)
    {
        a.Value(ref v.level);
        a.Values(ref v.cellList);
    }

    private static void Fields(MapArchive a, ClientFillMapInfo2 v)
    {
        a.Values(ref v.AreaStartList);
        a.Records(ref v.IslandList, Fields);
    }

    /// <summary>
    /// The same three lists in the same order as in ServerFillMapInfo_Island2, but a change to one
    /// overload does not reach the other.
    /// </summary>
    private static void Fields(MapArchive a, ClientFillMapInfo_Island2 v)
    {
        a.Values(ref v.IDList);
        a.Values(ref v.LineList);
        a.Values(ref v.Points);
    }

    private static void Fields(MapArchive a, AreaLineCollection v)
    {
        a.Values(ref v.lineStartList);
        a.Records(ref v.list, Fields);
    }

    /// <summary>
    /// The limit of a short count holds for a single list, not for their sum: three lines of 30,000
    /// cells can be stored, although together they have 90,000.
    /// </summary>
    private static void Fields(MapArchive a, AreaLineInfo v) => a.Values(ref v.CellList);
}
