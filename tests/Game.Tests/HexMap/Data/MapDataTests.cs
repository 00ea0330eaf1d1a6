/*
 * Checks the map's data as the game reads it: chunk files are written by a MapStage, the map is
 * shown, and cells are asked for through HexMapData. The write callback fills the tiles and
 * objects of the first chunk, and the files callback can then replace or cut what was written.
 * After that the tests compare cells with their source, move the view so that chunks come and go,
 * or put an area table in front of the cells. Several look-ups depend on the map size in the
 * static WorldMapDesc.
 */
using System;
using System.IO;
using System.Linq;
using HexTiles;
using Xunit;

namespace Brimhold.Game.Tests.HexMap;

public sealed class MapDataTests
{
    /// <summary>
    /// Cells along one side of a chunk. The tests rely on 300, for example where they count the
    /// areas of a whole row.
    /// </summary>
    private const int Side = CommonDefine.MapConfig.chunkDataTileCnt;

    [Fact]
    public void AllCellsComeBackFromTheirFiles()
    {
        // The fixed seed gives the same map in each run, so a failure can be repeated.
        var random = new Random(1);
        HexChunkData? cells = null;
        TileObjChunkData? things = null;
        var grounds = MapLandformChunkData.CreateDefault(0, 0, Side, null);
        using var stage = new MapStage(""" , "mapWidth": 300, "mapHeight": 300 """, (tiles, objects) =>
        {
            (cells, things) = (tiles, objects);
            foreach (var tile in tiles.m_tileMap!)
            {
                (tile.TileType, tile.IdProvince) = ((TileType)random.Next(10), (ushort)random.Next(1, 2000));
                if (tile.TileType == TileType.City)
                    (tile.idBuilding, tile.isBuildingCenter) = (random.Next(1024), random.Next(2));
                var (x, z) = (tile.Position.X, tile.Position.Z);
                grounds.SetMapLandform(x, z, (MapLandformType)random.Next(5));
                // About one cell in four gets objects. Their ids run from 103 down to 101 at most
                // and don't repeat, as AddRes refuses a duplicate.
                if (random.Next(4) > 0)
                    continue;
                var standing = TileObjData.Create(objects, x, z);
                for (var i = random.Next(1, 4); i > 0; i--)
                    standing.AddRes((ushort)(100 + i));
                objects.m_tileObjMap.Add(TileObjChunkData.GetKey(x, z), standing);
            }
        }, files: files => files.Content.Write("scene/land/config/surface_0_0.bytes", Bytes(grounds)));
        // The surface file is made from grounds in the files callback, so that callback has to run
        // after the one that fills grounds.
        var data = stage.Show().Map.HexMapData!;
        foreach (var tile in cells!.m_tileMap!)
        {
            var (x, z) = (tile.Position.X, tile.Position.Z);
            var cell = data.GetHexGridData(tile.Position)!;
            // Axial coordinates and column and row must lead to the same object, not to two equal
            // ones.
            Assert.Same(cell, data.GetHexGridDataFromOffset(x, z, 0, 0));
            Assert.Equal(
                (tile.Position, tile.TileType, tile.IdProvince, tile.buildingData, 1, (byte)grounds.GetMapLandform(x, z)),
                (cell.Position, cell.tileType, cell.idProvince, cell.buildingData, cell.idRes, cell.surfaceMap));
            // A cell without objects may have no list at all, so null and empty count as the same.
            Assert.Equal(things!.GetTileObjData(x, z)?.lstProto ?? [], cell.protoList ?? []);
        }
        // Outside the map there is no cell, but an area can still be asked for and is 999.
        Assert.Null(data.GetHexGridDataFromOffset(300, 0, 1, 0));
        Assert.Null(data.GetHexGridData(HexCoords.CreateFromOffset(0, -1)));
        Assert.Equal(999, data.GetMapAreaFromOffset(0, 300));
    }

    [Theory]
    [InlineData("map_0_0", 9 + 4 * 5, 4), InlineData("map_0_0", 9 + 4 * 5 + 4, 4), InlineData("map_0_0", 3, 0)]
    [InlineData("surface_0_0", 1, 300), InlineData("0_0_o", 20, 300), InlineData("0_0_o", 4, 300), InlineData("map_0_0", 0, 0)]
    public void AFileThatEndsTooEarlyLeavesTheRestOfTheLandEmpty(string name, int length, int woods)
    {
        using var stage = new MapStage(write: (cells, _) =>
        {
            for (var x = 0; x < Side; x++)
                cells.GetHexTileData(x, 0).IdProvince = 7;
        }, files: files =>
        {
            var path = $"{files.Content.Path}/scene/land/config/{name}.bytes";
            // A normal tile takes 5 bytes after the header of 9, so 9 + 4 * 5 keeps four cells.
            // Four bytes more don't complete a fifth, which must stay empty. Cutting the surface
            // or object file leaves the areas as they were.
            File.WriteAllBytes(path, File.ReadAllBytes(path)[..Math.Min(length, (int)new FileInfo(path).Length)]);
        });
        var data = stage.Show().Map.HexMapData!;
        // The whole row must lie on the map, or the look-up would return null for the columns
        // beyond its edge.
        WorldMapDesc.tileResoX = 300;
        var row = Enumerable.Range(0, Side).Select(x => data.GetHexGridDataFromOffset(x, 0, 0, 0)!.idProvince).ToArray();
        Assert.Equal(woods, row.Count(area => area == 7));
        Assert.Equal(300 - woods, row.Count(area => area == 999));
    }

    [Fact]
    public void ChunksFarFromTheViewGoAndTheirCellsServeOthers()
    {
        using var stage = new MapStage(write: (cells, things) =>
        {
            cells.GetHexTileData(5, 5).TileType = TileType.Road;
            var tree = TileObjData.Create(things, 5, 5);
            tree.AddRes(7);
            things.m_tileObjMap.Add(TileObjChunkData.GetKey(5, 5), tree);
        });
        var data = stage.Show().Map.HexMapData!;
        (WorldMapDesc.tileResoX, WorldMapDesc.tileResoZ) = (1500, 1500);
        HexGridData Cell(int x, int z) => data.GetHexGridDataFromOffset(x, z, x / Side, z / Side)!;
        var first = Cell(5, 5);
        stage.LookAt(315, 20); // the next chunk
        stage.Frame(2);
        // The neighboring chunk is near enough for the first one to be kept, so the same object
        // comes back.
        Assert.Same(first, Cell(5, 5));
        Assert.Same(first, Cell(5, 5));
        stage.LookAt(1000, 1000);
        stage.Frame(2);
        // Nothing was written for this place. Its cells must be empty even if they held a road and
        // a tree before.
        Assert.Equal((TileType.NormalTile, 999, true), (Cell(1000, 1000).tileType, Cell(1000, 1000).idProvince, Cell(1000, 1000).IsEmptyTileObj()));
        var again = Cell(5, 5);
        Assert.Equal((TileType.Road, 5, 7), (again.tileType, again.Position.X, again.protoList![0]));
        // The chunk has been read a second time, and its tree must not have been added to an old
        // list.
        Assert.Single(again.protoList);
    }

    [Fact]
    public void CellsThatAreShownKeepTheirDataFarFromTheView()
    {
        using var stage = new MapStage(""" , "mapWidth": 600, "MapLod2Range": 40 """, (_, things) =>
        {
            // Column 299 is the last of the first chunk. From 338 it is 39 columns away, within
            // the range of 40 but across the chunk's border.
            var tree = TileObjData.Create(things, 299, 20);
            tree.AddRes(7);
            things.m_tileObjMap.Add(TileObjChunkData.GetKey(299, 20), tree);
        });
        stage.Show();
        foreach (var column in new[] { 336, 338 }) // the view lies wholly in the next chunk
        {
            stage.LookAt(column, 20, 10);
            stage.Frame(2);
            Assert.Contains("Oak", stage.Things.Lent);
        }
        // Covering the cell gives the tree back, and uncovering it needs the cell's data again.
        // The tree could not return if the data had gone with the chunk.
        stage.Map.SetTileStatus([HexCoords.CreateFromOffset(299, 20)], HexTileStatus.TILE_STATUS_COVER, true);
        Assert.DoesNotContain("Oak", stage.Things.Lent);
        stage.Map.SetTileStatus([HexCoords.CreateFromOffset(299, 20)], HexTileStatus.TILE_STATUS_COVER, false);
        Assert.Contains("Oak", stage.Things.Lent);
    }

    [Fact]
    public void AnAreaTableAnswersInPlaceOfTheCells()
    {
        using var stage = new MapStage(files: files => files.Content.Write("scene/land/config/MapAreaData.data.json",
            """{ "type": "MapAreaData", "fields": { "_mapWidth": 3, "_mapHeight": 3, "_tileArea": [1, 2, 3, 4, 5, 6] } }"""));
        using var log = new LogLines();
        var data = stage.Show().Map.HexMapData!;
        // The index is z * 3 + x, so (2, 1) is entry 5 with the value 6. Column 3 must not run on
        // into the next row, where it would find 4. Row 2 is within the height, but the table has
        // no entries for it.
        Assert.Equal((6, 999, 999), (data.GetMapAreaFromOffset(2, 1), data.GetMapAreaFromOffset(3, 0), data.GetMapAreaFromOffset(0, 2)));
        data.SetMapAreaFromOffset(2, 1, 8);
        data.SetMapAreaFromOffset(3, 0, 8);
        // The write to (3, 0) must be ignored. Without a check of the column it would have changed
        // entry 3, which is (0, 1).
        Assert.Equal((8, 4), (data.GetMapAreaFromOffset(2, 1), data.GetMapAreaFromOffset(0, 1)));
        Assert.Empty(log.Errors);
    }

    private static byte[] Bytes(IBinaryStream document)
    {
        var bytes = new MemoryStream();
        document.Export(new BinaryWriter(bytes));
        return bytes.ToArray();
    }
}
