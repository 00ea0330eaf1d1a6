using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>One part that a <see cref="NodePlayer"/> shows. Whoever has asked for it holds it until it is hidden; then it is used again.</summary>
public class NodePlayerData
{
    public int ShowingID;

    /// <summary>How many blocks of the map list it. Kept by the layer, like <see cref="ID"/>.</summary>
    public int ShowCount;

    /// <summary>The layer's own key of the part.</summary>
    public int ID;
    public int GroupID;
    public GroupInfo GroupInfo = null!;

    /// <summary>Index into the group's <see cref="GroupInfo.Children"/>.</summary>
    public int ChildID;

    /// <summary>Where the layer has put it.</summary>
    internal Vector3 Place;

    /// <summary>The first of the blocks' listings of this part, kept by the layer.</summary>
    internal NodePlayerData_ListItem? Listing;

    public uint CustomType => GroupInfo.Children[ChildID].CustomType;
}

/// <summary>
/// Lists a part in one block of the map. The items of a block form a chain; the first one's <see cref="frontData"/> is the last.
/// </summary>
public class NodePlayerData_ListItem
{
    public NodePlayerData showData = null!;
    public NodePlayerData_ListItem? frontData;
    public NodePlayerData_ListItem? nextData;

    /// <summary>The same part's listing in another block.</summary>
    internal NodePlayerData_ListItem? NextListing;
    internal int Block;
}
