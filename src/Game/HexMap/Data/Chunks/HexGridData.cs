using System.Collections.Generic;
using Quarn.Base;

namespace HexTiles;

/// <summary>What lies on one cell of the open map. Don't keep it: when the camera has gone elsewhere, it serves another cell.</summary>
public class HexGridData : IClear
{
    /// <summary>The data chunk that has the cell.</summary>
    public int idx;
    public int idy;

    public HexCoords Position;
    public TileType tileType;
    public ushort idProvince;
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
}
