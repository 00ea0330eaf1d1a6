/*
 * Pins the byte form of the three chunk files (tiles, surface and objects) and what remains of
 * them when they are cut or damaged. Written and Read pass a chunk through memory with the same
 * Export and Import that IBinaryStream gives to each kind. The expected bytes are spelled out, so
 * a changed order or width of a field fails even if writing and reading still agree. The last test
 * goes through real files and therefore changes static path settings, which it has to put back.
 */
using System.IO;
using System.Linq;
using HexTiles;
using Xunit;

namespace Brimhold.Game.Tests.HexMap;

public sealed class ChunkFileTests
{
    [Fact]
    public void ATileFileHasItsFixedFormAndComesBack()
    {
        var chunk = HexChunkData.CreateDefault(1, 0, 2, null);
        chunk.GetHexTileData(0, 0).IdRes = 5;
        chunk.GetHexTileData(1, 0).TileType = TileType.City;
        chunk.GetHexTileData(1, 0).idBuilding = 1;
        chunk.GetHexTileData(1, 0).isBuildingCenter = 1;
        chunk.GetHexTileData(0, 1).TileType = TileType.Mountain;
        chunk.GetHexTileData(0, 1).IdProvince = 0;
        chunk.GetHexTileData(1, 1).TileType = TileType.Road;
        Assert.True(chunk.bModify);
        // A byte 0 and the two side lengths make a header of 9 bytes; cells follow row by row.
        // Each has its province in two bytes and its type in one. A normal tile adds IdRes and a
        // city its building, both in two bytes: 1, 4 is 1 + 1024, the id in the low ten bits and
        // the center mark above them. Province 0 is written as 999, which is 0xE7, 3.
        var bytes = Written(chunk);
        Assert.Equal(
            [0, 2, 0, 0, 0, 2, 0, 0, 0, 0xE7, 3, 0, 5, 0, 0xE7, 3, 3, 1, 4, 0xE7, 3, 1, 0xE7, 3, 4],
            bytes);

        var read = HexChunkData.CreateDefault(1, 0, 2, null);
        Assert.Equal(IOResult.OK, Read(read, bytes));
        // Roads store no IdRes, so the last value is the default 1.
        Assert.Equal((5, 1, 1, 1), (
            read.GetHexTileData(0, 0).IdRes, read.GetHexTileData(1, 0).idBuilding,
            read.GetHexTileData(1, 0).isBuildingCenter, read.GetHexTileData(1, 1).IdRes));
        // Positions count over the whole map: column 1 of chunk 1 with side 2 is 1 * 2 + 1 = 3.
        Assert.Equal("(x=3, z=1)", read.GetHexTileData(1, 1).Position.ToOffsetString());
        Assert.False(read.bModify);

        // What has been read stays when the rest is missing.
        var cut = HexChunkData.CreateDefault(0, 0, 2, null);
        // Twenty bytes are the header, two cells of 5 bytes and one byte of the third cell.
        Assert.Equal(IOResult.Failure, Read(cut, bytes[..20]));
        Assert.Equal((TileType.City, TileType.NormalTile), (cut.GetHexTileData(1, 0).TileType, cut.GetHexTileData(1, 1).TileType));
    }

    [Fact]
    public void AServersTileFileKnowsOnlyMountains()
    {
        var chunk = HexChunkData.CreateDefault(0, 0, 1, null);
        chunk.GetHexTileData(0, 0).TileType = TileType.Lake;
        // The switch is static and would change the files of other tests, hence the finally.
        HexTileData.bSaveServer = true;
        try
        {
            Assert.Equal([0xE7, 3, 1], Written(chunk)[9..]);
        }
        finally
        {
            HexTileData.bSaveServer = false;
        }
        // The lake is written as a mountain only in the server's file; the cell itself has stayed
        // a lake.
        Assert.Equal([0xE7, 3, 6], Written(chunk)[9..]);
    }

    [Fact]
    public void ASurfaceFileRunsColumnByColumn()
    {
        var chunk = MapLandformChunkData.CreateDefault(0, 0, 2, null);
        Assert.True(chunk.SetMapLandform(0, 1, MapLandformType.SnowLand));
        Assert.True(chunk.SetMapLandform(1, 0, MapLandformType.SandLand));
        // SetMapLandform returns true only for a change: the same type again, or a cell outside
        // the chunk, gives false.
        Assert.False(chunk.SetMapLandform(1, 0, MapLandformType.SandLand));
        Assert.False(chunk.SetMapLandform(2, 0, MapLandformType.SandLand));
        var bytes = Written(chunk);
        // One byte 0 comes first, without side lengths. Then z runs fastest, so snow at (0, 1)
        // comes before sand at (1, 0), unlike in the tile file.
        Assert.Equal([0, 0, 1, 2, 0], bytes);
        var read = MapLandformChunkData.CreateDefault(0, 0, 2, null);
        Assert.Equal(IOResult.Failure, Read(read, bytes[..4]));
        Assert.Equal((MapLandformType.SnowLand, MapLandformType.SandLand), (read.GetMapLandform(0, 1), read.GetMapLandform(1, 0)));
    }

    [Fact]
    public void AnObjectFileHasOnlyCellsOnWhichSomethingStands()
    {
        var chunk = TileObjChunkData.CreateDefault(0, 0, 4, null);
        foreach (var (x, z, ids) in new (int, int, ushort[])[] { (1, 2, [7, 9]), (3, 0, []) })
        {
            var tile = TileObjData.Create(chunk, x, z);
            foreach (var id in ids)
                Assert.True(tile.AddRes(id));
            chunk.m_tileObjMap.Add(TileObjChunkData.GetKey(x, z), tile);
        }
        Assert.False(chunk.GetTileObjData(1, 2)!.AddRes(7));
        var bytes = Written(chunk);
        // After the 9 bytes of the header comes the number of cells in four bytes. Column, row,
        // number of ids and each id then take two bytes. The cell (3, 0) has no ids, so it is
        // neither counted nor written.
        Assert.Equal([0, 4, 0, 0, 0, 4, 0, 0, 0, 1, 0, 0, 0, 1, 0, 2, 0, 2, 0, 7, 0, 9, 0], bytes);

        var read = TileObjChunkData.CreateDefault(0, 0, 4, null);
        Assert.Equal(IOResult.OK, Read(read, bytes));
        Assert.Equal([7, 9], read.GetTileObjData(1, 2)!.lstProto);
        Assert.Null(read.GetTileObjData(3, 0));
    }

    [Theory]
    [InlineData("a count that is far too large", 9, 0x7F, "1,2"), InlineData("a negative count", 12, 0xFF, "")]
    [InlineData("a column outside the chunk", 13, 4, ""), InlineData("a row outside the chunk", 16, 1, "")]
    [InlineData("more ids than there are", 17, 9, "")]
    public void ADamagedObjectFileGivesNoCellsThatTheChunkDoesntHave(string damage, int at, byte value, string cells)
    {
        // The count of cells is at 9 to 12, the column at 13, the row at 15 and the count of ids
        // at 17. Setting byte 16 to 1 makes the row 2 + 256 = 258.
        byte[] bytes = [0, 4, 0, 0, 0, 4, 0, 0, 0, 1, 0, 0, 0, 1, 0, 2, 0, 1, 0, 7, 0];
        bytes[at] = value;
        var read = TileObjChunkData.CreateDefault(0, 0, 4, null);
        // The result isn't checked, because what matters here is which cells are kept. A good cell
        // before the end stays, but one whose ids break off is dropped.
        Read(read, bytes);
        Assert.True(cells == string.Join(' ', read.m_tileObjMap.Values.Select(tile => $"{tile.posX},{tile.posY}")), damage);
    }

    [Fact]
    public void AChunkOfTheOpenMapCanBeChangedAndSaved()
    {
        using var stage = new MapStage(write: (cells, _) => cells.GetHexTileData(4, 2).TileType = TileType.Lake);
        var size = CommonDefine.MapConfig.chunkDataTileCnt;
        var chunk = HexChunkData.CreateDefault(0, 0, size, stage.Show().Map.HexMapData);
        Assert.Equal(IOResult.OK, chunk.Import());
        Assert.Equal(TileType.Lake, chunk.GetHexTileData(4, 2).TileType);
        chunk.GetHexTileData(4, 2).TileType = TileType.Water;

        var folder = CommonDefine.PathConfig.Path_SceneMap;
        (CommonDefine.PathConfig.Path_SceneMap, CommonDefine.PathConfig.RunAssetBundle) = (stage.Files.Content.Path, false);
        try
        {
            // Export doesn't create the folder; it reports failure until the folder exists.
            Assert.Equal(IOResult.Failure, chunk.Export());
            Directory.CreateDirectory(stage.Files.Content.Path + "/land/config");
            Assert.Equal(IOResult.OK, chunk.Export());
            Assert.Equal(Written(chunk), File.ReadAllBytes(stage.Files.Content.Path + "/land/config/map_0_0.bytes"));
        }
        finally
        {
            (CommonDefine.PathConfig.Path_SceneMap, CommonDefine.PathConfig.RunAssetBundle) = (folder, true);
        }

        // Whoever gets the document next finds nothing of it.
        HexChunkData.Destroy(chunk);
        Assert.Equal(TileType.NormalTile, chunk.GetHexTileData(4, 2).TileType);
        // This test writes nothing for chunk (9, 9), and importing it must still report OK.
        Assert.Equal(IOResult.OK, HexChunkData.CreateDefault(9, 9, size, stage.Map.HexMapData).Import());
    }

    private static byte[] Written(IBinaryStream document)
    {
        var bytes = new MemoryStream();
        Assert.Equal(IOResult.OK, document.Export(new BinaryWriter(bytes)));
        return bytes.ToArray();
    }

    /// <summary>
    /// Hands the result back unchecked, since several tests expect a failure.
    /// </summary>
    private static IOResult Read(IBinaryStream document, byte[] bytes) => document.Import(new BinaryReader(new MemoryStream(bytes)));
}
