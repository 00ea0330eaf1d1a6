using System;
using System.Collections.Generic;
using System.IO;
using Quarn.Base;

namespace HexTiles;

/// <summary>What lies on one cell of the open map. Don't keep it: when the camera has gone elsewhere, it serves another cell.</summary>
public class HexGridData : IClear
{
    /// <summary>What cells read from a file have as their resource: the file's own value is for those who edit maps.</summary>
    internal const ushort LoadedRes = 1;

    /// <summary>The data chunk that has the cell.</summary>
    public int idx;
    public int idy;

    public HexCoords Position;
    public TileType tileType;
    public ushort idProvince = CommonDefine.MapConfig.Default_ProvinceID;
    public ushort buildingData;
    public ushort idRes;

    /// <summary>What stands here, by the ids of <see cref="ResProto"/>.</summary>
    public List<ushort>? protoList;

    /// <summary>A <see cref="MapLandformType"/>.</summary>
    public byte surfaceMap;

    /// <summary>What the rules take the cell for: some of what can't be walked on is a mountain. River banks stay what they are.</summary>
    public TileType LogicTileType
    {
        get => IsLikeMountain ? TileType.Mountain : tileType;
        set => tileType = value;
    }

    public int idBuilding
    {
        get => BuildingBits.Id(buildingData);
        set => buildingData = BuildingBits.WithId(buildingData, value);
    }

    /// <summary>1 for the cell in the middle of a building, else 0.</summary>
    public int isBuildingCenter
    {
        get => BuildingBits.Center(buildingData);
        set => buildingData = BuildingBits.WithCenter(buildingData, value);
    }

    private bool IsLikeMountain => tileType is TileType.SignMountain or TileType.Lake or TileType.Canyon;

    public void InitTileData(int x, int y, int idx, int idy, TileType type)
    {
        Position = HexCoords.CreateFromOffset(x, y);
        (this.idx, this.idy, tileType) = (idx, idy, type);
    }

    public bool IsAreaSelectBlock() => IsLikeMountain || tileType is TileType.Mountain or TileType.Water;

    public bool IsEmptyTileObj() => protoList is not { Count: > 0 };

    public void Clear()
    {
        idx = idy = 0;
        tileType = TileType.NormalTile;
        buildingData = idRes = surfaceMap = 0;
        idProvince = CommonDefine.MapConfig.Default_ProvinceID;
        protoList?.Clear();
    }

    /// <summary>Reads the cell from a tile file.</summary>
    public IOResult ImportTileData(BinaryReader? reader)
    {
        if (reader == null)
            return IOResult.Failure;
        idProvince = reader.ReadUInt16();
        tileType = (TileType)reader.ReadByte();
        if (tileType == TileType.City)
            buildingData = reader.ReadUInt16();
        else if (tileType == TileType.NormalTile)
            reader.ReadUInt16();
        idRes = LoadedRes;
        return IOResult.OK;
    }

    /// <summary>Writes the cell as tile files have it.</summary>
    public IOResult ExportTileData(BinaryWriter? writer)
    {
        if (writer == null)
            return IOResult.Failure;
        if (idProvince == 0)
            idProvince = CommonDefine.MapConfig.Default_ProvinceID;
        writer.Write(idProvince);
        writer.Write((byte)tileType);
        if (tileType == TileType.City)
            writer.Write(buildingData);
        else if (tileType == TileType.NormalTile)
            writer.Write(idRes = Math.Max(idRes, LoadedRes));
        return IOResult.OK;
    }

    /// <summary>Reads from a tile object file what stands on the cell. A record without ids leaves the list as it is.</summary>
    public IOResult ImportTileObj(BinaryReader? reader)
    {
        if (reader == null)
            return IOResult.Failure;
        int count = reader.ReadUInt16();
        if (count == 0)
            return IOResult.OK;
        (protoList ??= new List<ushort>(count)).Clear();
        for (; count > 0; count--)
            protoList.Add(reader.ReadUInt16());
        return IOResult.OK;
    }
}
