using System.IO;

namespace HexTiles;

/// <summary>One cell of a <see cref="HexChunkData"/>. Changes mark the cell and its chunk as modified.</summary>
public class HexTileData : IBinaryStream
{
    public const ushort Default_ProvinceID = CommonDefine.MapConfig.Default_ProvinceID;

    private const ushort DefaultRes = 1;

    /// <summary>Servers know all that can't be walked on as mountains: files for them are written so.</summary>
    public static bool bSaveServer;

    public HexChunkData? mChunkData;

    /// <summary>See <see cref="BuildingBits"/>. Setting it marks nothing as modified.</summary>
    public ushort buildingData;

    private bool _bModify;
    private TileType tileType;
    private ushort idProvince = Default_ProvinceID;
    private ushort idRes = DefaultRes;

    public HexTileData(TileType tileType = TileType.NormalTile) => this.tileType = tileType;

    public HexCoords Position { get; set; }

    public TileType TileType
    {
        get => tileType;
        set => Change(ref tileType, value);
    }

    /// <summary>What the rules take the cell for: whatever can't be walked on is a mountain.</summary>
    public TileType LogicTileType
    {
        get => IsLikeMountain ? TileType.Mountain : tileType;
        set => Change(ref tileType, value);
    }

    public ushort IdProvince
    {
        get => idProvince;
        set => Change(ref idProvince, value);
    }

    public ushort IdRes
    {
        get => idRes;
        set => Change(ref idRes, value);
    }

    public int idBuilding
    {
        get => BuildingBits.Id(buildingData);
        set
        {
            buildingData = BuildingBits.WithId(buildingData, value);
            bModify = true;
        }
    }

    /// <summary>1 for the cell in the middle of a building, else 0.</summary>
    public int isBuildingCenter
    {
        get => BuildingBits.Center(buildingData);
        set
        {
            buildingData = BuildingBits.WithCenter(buildingData, value);
            bModify = true;
        }
    }

    public bool bModify
    {
        get => _bModify;
        set
        {
            _bModify = value;
            if (value && mChunkData != null)
                mChunkData.bModify = true;
        }
    }

    public bool IsAreaSelectBlock => IsLikeMountain || tileType is TileType.Mountain or TileType.Water;

    private bool IsLikeMountain => tileType is >= TileType.SignMountain and <= TileType.RiverBank;

    public void ApplyData(HexTileData other)
    {
        (tileType, idProvince, buildingData, idRes) = (other.tileType, other.idProvince, other.buildingData, other.idRes);
        bModify = true;
    }

    public void Free()
    {
        (tileType, idProvince, buildingData, idRes) = (TileType.NormalTile, Default_ProvinceID, 0, DefaultRes);
        _bModify = false;
    }

    public IOResult Import(BinaryReader reader)
    {
        idProvince = reader.ReadUInt16();
        tileType = (TileType)reader.ReadByte();
        switch (tileType)
        {
            case TileType.NormalTile:
                idRes = reader.ReadUInt16();
                if (idRes == 0)
                    idRes = DefaultRes;
                break;
            case TileType.City:
                buildingData = reader.ReadUInt16();
                break;
            case TileType.Road:
                idRes = DefaultRes;
                break;
        }
        return IOResult.OK;
    }

    public IOResult Export(BinaryWriter writer)
    {
        if (idProvince == 0)
            idProvince = Default_ProvinceID;
        if (idRes == 0 && tileType == TileType.NormalTile)
            idRes = DefaultRes;
        writer.Write(idProvince);
        writer.Write((byte)(bSaveServer ? LogicTileType : tileType));
        if (tileType == TileType.City)
            writer.Write(buildingData);
        else if (tileType == TileType.NormalTile)
            writer.Write(idRes);
        return IOResult.OK;
    }

    private void Change<T>(ref T field, T value) where T : struct
    {
        if (field.Equals(value))
            return;
        field = value;
        bModify = true;
    }
}

/// <summary>How a cell's building is packed: its id in ten bits, and above them whether the cell is its middle.</summary>
internal static class BuildingBits
{
    private const int IdMask = 0x3FF, CenterShift = 10, CenterMask = 1 << CenterShift;

    public static int Id(ushort data) => data & IdMask;

    public static int Center(ushort data) => (data >> CenterShift) & 1;

    public static ushort WithId(ushort data, int id) => (ushort)(id + (data & CenterMask));

    public static ushort WithCenter(ushort data, int center) => (ushort)((center << CenterShift) | (data & IdMask));
}
