/*
 * Times how long the game's reader needs for a large map that was cut into pieces. MakeMap builds
 * the map in memory, MapClipTool2 writes it as a map file and a clip file, and the measurement
 * parses both. Walk is the baseline: it reads the same two files and adds up their numbers. The
 * temporary folder goes even when a step throws.
 */
using System;
using System.IO;
using System.Runtime.InteropServices;
using Brimhold.Game.WorldMap;

namespace Brimhold.Bench;

/// <summary>
/// Reads the files of a continent of 1,500 x 1,500 cells with 40,000 places, against reading their bytes and walking over them once.
/// </summary>
public static class WorldMapBench
{
    private const int Size = 1500, Places = 40_000, CellWidth = 10;

    public static void Run()
    {
        var folder = Directory.CreateTempSubdirectory("brimhold-bench-").FullName;
        MapFiles.AssetFolder = folder;
        try
        {
            var maps = InfoMgr.GetInstance().GetInfoMgr<MapInfoMgr>();
            maps.AddMapInfo(MakeMap(), false);
            var tool = new MapClipTool2();
            // ClipMap gets only an id, so the map has to be in the manager, and the asset folder
            // set, before this call.
            tool.ClipMap(1);
            var files = SerializeClass.GetInstance();
            string mapFile = folder + tool.GetMapFileName(1), clipFile = folder + tool.GetClipFileName(1);

            Measure.Ratio("A map in pieces, as the game enters it", () =>
            {
                tool.GetClipInfo(File.ReadAllBytes(clipFile));
                files.Read_MapInfo(File.ReadAllBytes(mapFile), new MapInfo());
            }, () =>
            {
                Walk(clipFile);
                Walk(mapFile);
            });
        }
        finally
        {
            Directory.Delete(folder, true);
        }
    }

    /// <summary>
    /// Takes the totals of Walk, so that its loop has a result that is used.
    /// </summary>
    private static int sum;

    /// <summary>Looks at each number once, as any reader must.</summary>
    private static void Walk(string file)
    {
        var total = 0;
        // Four bytes make one number, and a remainder is left out: 10 bytes give two numbers.
        foreach (var number in MemoryMarshal.Cast<byte, int>(File.ReadAllBytes(file)))
            total += number;
        sum += total;
    }

    private static MapInfo MakeMap()
    {
        var random = new Random(1);
        var map = new MapInfo { FileInfo = new() { MapID = 1 }, BoundaryMax = new(Size * CellWidth, Size * CellWidth) };
        var layer = new MapLayerInfo { CellWidth = CellWidth };
        for (ushort kind = 1; kind <= 200; kind++)
            layer.GroupInfoList.Add(kind, new() { GroupName = $"Place {kind}", Children = { new() { NodeID = kind }, new() { NodeID = kind + 1 } } });
        for (var id = 0; id < Places; id++)
        {
            var at = new Vector2Short(random.Next(Size), random.Next(Size));
            layer.GroupPosList.Add(id, new() { pos = at, GroupInfoID = (ushort)random.Next(1, 201) });
            // A place covers 2 x 2 cells: i from 0 to 3 gives the offsets (0,0), (1,0), (0,1) and
            // (1,1).
            for (var i = 0; i < 4; i++)
            {
                var covered = new Vector2Short(at.x + i % 2, at.y + i / 2);
                if (!layer.CellInfoList.TryGetValue(covered, out var cell))
                    layer.CellInfoList.Add(covered, cell = new());
                for (short part = 0; part < 2; part++)
                    cell.Nodes.Add(new() { GroupListID = (short)cell.GroupIDList.Count, ChildID = part });
                cell.GroupIDList.Add(id);
            }
        }
        map.LODList.Add(new() { DetailInfo = { LayerList = { layer } } });
        return map;
    }
}
