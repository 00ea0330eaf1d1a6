/*
 * Measures the hex map's data layer on land it generates itself. WriteLand exports three files for
 * each of 3 by 3 chunks, and Shelf hands them to the map as assets once it is bound to both asset
 * services. Run creates the map, runs frames until its status is Hide, and passes its data to the
 * two measurements. Read imports chunks against walking over the raw bytes, and LookUp asks for
 * cells against indexing a prepared array.
 */
using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Runtime.InteropServices;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using HexTiles;
using Quarn.Modular.Ioc;

namespace Brimhold.Bench;

/// <summary>
/// The cells of the hex map: reading their files beside reading the same bytes and walking over them once, and looking cells up
/// beside reaching into an array by the same coordinates.
/// </summary>
public static class HexMapDataBench
{
    private const int Side = CommonDefine.MapConfig.chunkDataTileCnt, Chunks = 3;

    public static void Run()
    {
        var folder = Directory.CreateTempSubdirectory("brimhold-hex-").FullName;
        using var host = new EngineHost(new HostOptions { Graphics = false });
        Time.TargetFrameRate = 0;
        try
        {
            WriteLand(folder);
            var shelf = new Shelf(folder, new HexMapProfile { mapID = "land", HaveTileData = true });
            // One shelf answers for both services. It is bound before the map is created, so that
            // the map's loading finds it.
            IoCRepository.Instance.Bind<IAssetBundleService>(shelf);
            IoCRepository.Instance.Bind<IAssetLocalHelper>(shelf);
            var map = HexTileMap.Create(null, "land", static () => { }, null, 0);
            while (map.MapStatus != MapStatus.Hide)
                host.RunFrame(1 / 60f);
            var data = map.HexMapData!;
            Read(folder, data);
            LookUp(data);
            map.Destroy();
        }
        finally
        {
            // Removes the files even when loading or measuring throws.
            Directory.Delete(folder, true);
        }
    }

    private static void Read(string folder, HexMapData data)
    {
        Measure.Ratio($"reading {Chunks * Chunks} data chunks, against reading their bytes and walking over them once", () =>
        {
            for (var i = 0; i < Chunks * Chunks; i++)
            {
                // Chunk i sits in column i % 3 and row i / 3, so 5 is column 2 of row 1. Each
                // chunk is destroyed before the next is created.
                var chunk = HexGridChunkData.Create(i % Chunks, i / Chunks, Side, data);
                chunk.ImportConfig();
                HexGridChunkData.Destroy(chunk);
            }
        }, () =>
        {
            for (var i = 0; i < Chunks * Chunks; i++)
            {
                foreach (var name in Names(i % Chunks, i / Chunks))
                    sum += Walk(File.ReadAllBytes(Path.Combine(folder, name + ".bytes")));
            }
        });
    }

    /// <summary>What layers ask: all cells of a view that moves, across the borders of chunks, too.</summary>
    private static void LookUp(HexMapData data)
    {
        var land = new HexGridData[Side * Chunks, Side * Chunks];
        var asked = new List<HexCoords>();
        for (var view = 0; view < 50; view++)
        {
            for (var i = 0; i < 40 * 40; i++)
            {
                // Each of the 50 views covers 40 by 40 cells and lies 15 columns and 16 rows
                // beyond the last. The furthest offsets are 774 and 823, so three chunks in a row
                // must hold at least 824 cells.
                var cell = HexCoords.CreateFromOffset(view * 15 + i % 40, view * 16 + i / 40);
                // The array is filled from the map itself, so both sides read the same cell
                // objects. Each cell asked for must exist, because the timed loops use the results
                // without a check for null.
                land[cell.Z, cell.X] = data.GetHexGridData(cell)!;
                asked.Add(cell);
            }
        }
        Measure.Ratio($"looking up {asked.Count} cells, against an array", () =>
        {
            // Both sides go over the 80,000 entries as a span, which is valid only while the list
            // isn't changed.
            foreach (var cell in CollectionsMarshal.AsSpan(asked))
                sum += data.GetHexGridData(cell)!.idProvince;
        }, () =>
        {
            foreach (var cell in CollectionsMarshal.AsSpan(asked))
                sum += land[cell.Z, cell.X].idProvince;
        });
    }

    /// <summary>
    /// Collects the results of the timed loops, so that their reads can't be dropped as unused. Its
    /// value is never looked at.
    /// </summary>
    private static int sum;

    private static int Walk(byte[] bytes)
    {
        var total = 0;
        foreach (var one in bytes)
            total += one;
        return total;
    }

    /// <summary>
    /// The order is a contract with WriteLand, which pairs these names with its documents by
    /// position. Chunk (2, 0) has map_2_0, surface_2_0 and 2_0_o.
    /// </summary>
    private static string[] Names(int x, int z) => [$"map_{x}_{z}", $"surface_{x}_{z}", $"{x}_{z}_o"];

    /// <summary>Woods, hills and water, with something on every fifth cell.</summary>
    internal static void WriteLand(string folder)
    {
        // The fixed seed gives the same land on every run, so results can be compared.
        var random = new Random(1);
        // Normal tiles are listed three times and thus come up for about half of the cells, the
        // other kinds for a sixth each.
        TileType[] kinds = [TileType.NormalTile, TileType.NormalTile, TileType.NormalTile, TileType.Mountain, TileType.Water, TileType.City];
        for (var i = 0; i < Chunks * Chunks; i++)
        {
            var (x, z) = (i % Chunks, i / Chunks);
            var cells = HexChunkData.CreateDefault(x, z, Side, null);
            var things = TileObjChunkData.CreateDefault(x, z, Side, null);
            foreach (var cell in cells.m_tileMap!)
            {
                (cell.TileType, cell.IdProvince) = (kinds[random.Next(kinds.Length)], (ushort)random.Next(1, 200));
                // Only a 0 out of 0 to 4 gets past this, so a fifth of the cells carry something
                // on average, by chance and not at regular distances.
                if (random.Next(5) > 0)
                    continue;
                // Cell positions count across the whole map, while the object chunk wants places
                // within itself. The remainder removes the chunks that lie before.
                var (column, row) = (cell.Position.X % Side, cell.Position.Z % Side);
                var thing = TileObjData.Create(things, column, row);
                thing.AddRes((ushort)random.Next(1, 100));
                things.m_tileObjMap.Add(TileObjChunkData.GetKey(column, row), thing);
            }
            IBinaryStream[] documents = [cells, MapLandformChunkData.CreateDefault(x, z, Side, null), things];
            foreach (var (name, document) in Names(x, z).Zip(documents))
            {
                // The writer is disposed at the end of each turn, which flushes and closes the
                // file before the map reads it.
                using var writer = new BinaryWriter(File.Create(Path.Combine(folder, name + ".bytes")));
                document.Export(writer);
            }
        }
    }

    /// <summary>Has the files, and a profile for them.</summary>
    internal sealed class Shelf(string folder, HexMapProfile profile) : WorldMapViewBench.Shelf(folder)
    {
        public override void LoadAsset(string assetName, ResourceLoadMethod method, Action<EngineObject?>? callback, Type? resType = null)
        {
            // Calls back before it returns, whatever the load method, and ignores resType. The
            // profile comes from memory, and a name without a file yields null instead of an
            // exception.
            var path = Path.Combine(Folder, assetName + ".bytes");
            if (assetName == "HexMapProfile")
                callback?.Invoke(profile);
            else
                callback?.Invoke(File.Exists(path) ? new TextAsset(File.ReadAllBytes(path)) : null);
        }
    }
}
