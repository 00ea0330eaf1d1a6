/*
 * Turns the land into the documents of the hex map and fixes where its cells lie in the world.
 * Write first works out what several outputs share, the crops, the heights and the ponds, and then
 * runs the writers side by side. WriteCells cuts the land into square chunks and saves three
 * documents for each: the cells, their surface and the small things on them. PlaceOf is the
 * measure on which ponds, roads and scenery also build, so a change to it moves them too.
 */
using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Numerics;
using System.Threading.Tasks;
using HexTiles;

namespace Brimhold.Lands;

/// <summary>Writes the land as the hex map that troops march over: cells, ground, and all that grows and stands on it. A tile is a cell.</summary>
internal static class HexLand
{
    /// <summary>Between the middles of two cells of a row, and of two rows.</summary>
    public const float Column = 6.9282f, Row = 6;

    private const int ChunkCells = CommonDefine.MapConfig.chunkDataTileCnt;
    /// <summary>
    /// Whole chunks only: Land.Size has to be a multiple of ChunkCells, or the last rows and
    /// columns would be in no chunk.
    /// </summary>
    private const int Chunks = Land.Size / ChunkCells;

    /// <summary>
    /// Tiles are numbered row by row. Tile Land.Size + 2 is column 2 of row 1, an odd row, and so
    /// lies at (2.5 * 6.9282, 6), about (17.32, 6).
    /// </summary>
    public static Vector2 PlaceOf(int tile) => PlaceOf(tile % Land.Size, tile / Land.Size);

    /// <summary>Odd rows lie half a cell to the east.</summary>
    public static Vector2 PlaceOf(float x, int y) => new((x + (y & 1) * 0.5f) * Column, y * Row);

    public static void Write(Land land, string folder)
    {
        // Files have other names in bundles, which a game in the same process may have asked for.
        CommonDefine.PathConfig.RunAssetBundle = false;
        // Has to exist before the writers start, since Models.Write puts its list there as well.
        var config = Directory.CreateDirectory(Path.Combine(folder, "config")).FullName;
        var crops = Pictures.Fields(land);
        // Comes before the ponds, because Pond.Dig turns down ground on which anything rises.
        var rise = Heights.Raise(land);
        var ponds = Pond.Dig(land, rise);
        Parallel.Invoke(
            () => Ground.Write(land, folder),
            () => WriteCells(land, crops, rise, ponds, config),
            () => new Scenery(land, rise, ponds).Write(config),
            () => WriteProvinces(land, config),
            () => Heights.Write(rise, folder),
            () => Models.Write(folder));
    }

    private static void WriteCells(Land land, byte[] crops, float[] rise, List<Pond> ponds, string folder)
    {
        var ponded = ponds.SelectMany(p => p.Water).ToHashSet();
        // Here no small thing is placed. The shore reaches further than the water from the same
        // middle, so it covers the pond's own tiles too.
        var kept = ponds.SelectMany(p => p.Shore).Concat(BesideRivers(land)).ToHashSet();
        // Each worker keeps one pair of documents and starts it anew with Init for each chunk,
        // where the loop then sets every cell. The things are made afresh, since only some tiles
        // add an entry.
        Parallel.For(0, Chunks * Chunks, () => (new HexChunkData(), new MapLandformChunkData()), (chunk, _, documents) =>
        {
            int idx = chunk % Chunks, idz = chunk / Chunks;
            var (cells, looks) = documents;
            var things = new TileObjChunkData();
            cells.Init(idx, idz, ChunkCells, null);
            looks.Init(idx, idz, ChunkCells, null);
            things.Init(idx, idz, ChunkCells, null);
            for (var z = 0; z < ChunkCells; z++)
            {
                for (var x = 0; x < ChunkCells; x++)
                {
                    var tile = idx * ChunkCells + x + (idz * ChunkCells + z) * Land.Size;
                    var cell = cells.GetHexTileData(x, z);
                    // The pond comes first: the land itself knows nothing of it, and KindOf would
                    // call its tiles plain ground.
                    cell.TileType = ponded.Contains(tile) ? TileType.Lake : KindOf(land, rise, tile);
                    cell.IdProvince = land.ProvinceOf[tile];
                    cell.buildingData = BuildingOn(land, tile);
                    looks.m_tileSurfaceMap![z, x] = (byte)LookOf(land.Forms[tile]);
                    // Positions count within the chunk, not the land. Numbers of things begin at
                    // 1, as in the list that Models writes, so 0 stands for none.
                    if (rise[tile] == 0 && !kept.Contains(tile) && CellThings.On(land, crops, tile) is var thing and > 0)
                        things.m_tileObjMap.Add(TileObjChunkData.GetKey(x, z), new TileObjData { posX = x, posY = z, lstProto = { thing } });
                }
            }
            Save(folder, CommonDefine.PathConfig.GetHexChunkDataCfg("", idx, idz), cells);
            Save(folder, CommonDefine.PathConfig.GetMapLandformChunkDataCfg("", idx, idz), looks);
            Save(folder, CommonDefine.PathConfig.GetTileObjChunkDataCfg("", idx, idz), things);
            return documents;
        }, _ => { });
    }

    /// <summary>Broad rivers reach onto the tiles beside them. What was built there stands on the bank.</summary>
    private static IEnumerable<int> BesideRivers(Land land)
    {
        const float Broad = 0.4f;
        foreach (var river in land.Rivers)
        {
            for (var i = 0; i < river.Tiles.Length; i++)
            {
                // There may be fewer widths than tiles, and then the last one serves for the rest:
                // with five tiles and three widths, tiles 2, 3 and 4 all take width 2.
                if (river.Widths[Math.Min(i, river.Widths.Length - 1)] < Broad || Land.IsEdge(river.Tiles[i]))
                    continue;
                foreach (var step in Land.Around(river.Tiles[i]).ToArray())
                {
                    // Neighbouring river tiles give the same tile more than once, which the
                    // caller's set absorbs.
                    if (land.PlaceOf[river.Tiles[i] + step] < 0)
                        yield return river.Tiles[i] + step;
                }
            }
        }
    }

    /// <summary>To which province each cell belongs, so that nobody has to load a cell's chunk to ask.</summary>
    private static void WriteProvinces(Land land, string folder)
    {
        using var file = File.CreateText(Path.Combine(folder, nameof(MapAreaData) + ".data.json"));
        file.Write($"{{ \"type\": \"{nameof(MapAreaData)}\", \"fields\": {{ \"_version\": 1, \"_mapWidth\": {Land.Size}, \"_mapHeight\": {Land.Size}, \"_tileArea\": [\n");
        for (var row = 0; row < Land.Size; row++)
        {
            // One line for each row of the land. A comma follows each row but the last, which
            // closes the list and both objects instead.
            file.WriteLine(string.Join(',', new ArraySegment<ushort>(land.ProvinceOf, row * Land.Size, Land.Size).Select(p => p == 0 ? HexTileData.Default_ProvinceID : p))
                + (row + 1 < Land.Size ? "," : "] } }"));
        }
    }

    private static void Save(string folder, string path, ChunkDocument document)
    {
        using var writer = new BinaryWriter(File.Create(Path.Combine(folder, Path.GetFileName(path))));
        document.Export(writer);
    }

    /// <summary>
    /// The first match wins. A road over a river tile is a road, and one through mountains is too;
    /// a mountain is asked for before the height, so only raised hills become SignMountain.
    /// </summary>
    private static TileType KindOf(Land land, float[] rise, int tile) => land[tile] switch
    {
        { Form: Landform.Sea } => TileType.Water,
        { Form: Landform.Lake } => TileType.Lake,
        { Place: >= 0 and var place } when land.Places[place].Kind == PlaceKind.City => TileType.City,
        { Road: true } => TileType.Road,
        { River: true } => TileType.RiverBank,
        { Form: Landform.Mountain } => TileType.Mountain,
        _ when rise[tile] > 0 => TileType.SignMountain,
        _ => TileType.NormalTile,
    };

    /// <summary>A city's province, which is also the city's number, and whether the cell is its middle.</summary>
    private static ushort BuildingOn(Land land, int tile)
    {
        if (land.PlaceOf[tile] is not (>= 0 and var place) || land.Places[place].Kind != PlaceKind.City)
            return 0;
        // The number is taken from the city's middle tile, so all its cells agree even where one
        // lies in another province. The two properties are set only to read them back packed
        // together as buildingData.
        var building = new HexTileData { idBuilding = land.ProvinceOf[land.Places[place].Tile], isBuildingCenter = land.Places[place].Tile == tile ? 1 : 0 };
        return building.buildingData;
    }

    private static MapLandformType LookOf(Landform form) => form switch
    {
        Landform.Snow or Landform.Tundra => MapLandformType.SnowLand,
        Landform.Desert or Landform.Beach => MapLandformType.SandLand,
        _ => MapLandformType.GreenLand,
    };
}
