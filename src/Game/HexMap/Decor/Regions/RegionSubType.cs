namespace HexTiles;

/// <summary>What a region's file describes: roads, banks and holes, or the placed templates. Each has files and a layer of its own.</summary>
public enum RegionSubType
{
    River = 0,
    Plant = 1,
}
