using System.IO;

namespace HexTiles;

/// <summary>What a cell is. One byte in files.</summary>
public enum TileType
{
    NormalTile = 0,
    Mountain = 1,
    Water = 2,
    City = 3,
    Road = 4,
    SignMountain = 5,
    Lake = 6,
    Canyon = 7,
    RiverBank = 8,
    WaterWay = 9,
    End = 10,
}

/// <summary>What a cell's ground looks like. One byte in files.</summary>
public enum MapLandformType
{
    GreenLand = 0,
    SnowLand = 1,
    SandLand = 2,
    GuideIsland = 3,
    BattleReplay = 4,
    End = 5,
}

public enum IOResult
{
    OK = 0,
    Failure = 1,
    NotExist = 2,
    Corrupt = 3,
    AccessDenied = 4,
    AlreadyExist = 5,
    UnknownFailure = 255,
}

/// <summary>Something that is stored in a map's file.</summary>
public interface IBinaryStream
{
    IOResult Import(BinaryReader reader);
    IOResult Export(BinaryWriter writer);
}
