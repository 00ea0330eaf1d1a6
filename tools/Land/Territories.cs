/*
 * Turns ProvinceOf into three linked tables and two pictures for the world map. Write first saves
 * the cells of each area, then the border lines, then for each area its neighbours, line numbers
 * and junction cells; Draw adds the pictures. The tables refer to each other by position: an area
 * by its province number, a line by its place in the sorted borders. The land must already have
 * its cities, since an area's level is its city's.
 */
using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Runtime.InteropServices;
using System.Threading.Tasks;
using Brimhold.Engine;
using Brimhold.Game.WorldMap;

namespace Brimhold.Lands;

/// <summary>
/// Writes the provinces as the areas that alliances hold on the world map: an area's id is its province's number. Area 0 is the open
/// sea and has one cell in the map's corner, since whoever asks for a cell of no area is told 0.
/// </summary>
internal static class Territories
{
    /// <summary>
    /// The eight neighbours in a ring, starting at y + 1. Draw hands its flags to BorderPieces.Of
    /// in this order, so the two must agree.
    /// </summary>
    private static readonly (int X, int Y)[] clockwise = [(0, 1), (1, 1), (1, 0), (1, -1), (0, -1), (-1, -1), (-1, 0), (-1, 1)];

    public static void Write(Land land, string folder)
    {
        var areas = Path.Combine(folder, "Res", "LODMap", "MiniArea");
        var cells = Enumerable.Range(0, land.Provinces.Count).Select(_ => new List<Vector2Short>()).ToArray();
        cells[0].Add(default);
        for (var tile = 0; tile < land.ProvinceOf.Length; tile++)
        {
            if (land.ProvinceOf[tile] is var province and > 0)
                cells[province].Add(Cell(tile));
        }
        var files = SerializeClass.GetInstance();
        var shapes = new ClientFillMapInfo
        {
            IslandList = [.. cells.Select((c, i) => new ServerFillMapInfo_Island_Client { level = (byte)Level(land, i), cellList = [.. c] })],
        };
        // Fills the list of starts inside the object, so it has to run before the save. The size
        // must match the bytes that are saved for a record: areas of 1 and 10 cells take 7 and 43,
        // so the third starts at 50.
        Starts(shapes.AreaStartList, shapes.IslandList, area => 3 + area.cellList.Length * 4);
        files.Save_ClientFillMapInfo(Path.Combine(areas, $"MiniAreaCells_{WorldMap.MapId}.bytes"), shapes);

        var (borders, junctions) = Borders(land);
        // A cell is noted once for each foreign neighbour, so repeats are dropped here.
        var lines = new AreaLineCollection { list = [.. borders.Values.Select(c => new AreaLineInfo { CellList = [.. c.Distinct()] })] };
        Starts(lines.lineStartList, lines.list, line => 2 + line.CellList.Count * 4);
        files.Save_AreaLineCollection(Path.Combine(areas, $"MiniAreaLine_{WorldMap.MapId}.bytes"), lines);

        // Keys and values of the sorted dictionary come in the same order, so this number is the
        // line's index in the file saved above.
        var numbers = borders.Keys.Select((pair, number) => (pair, number)).ToArray();
        var neighbours = new ClientFillMapInfo2
        {
            IslandList = [.. Enumerable.Range(0, cells.Length).Select(area =>
            {
                var own = numbers.Where(n => n.pair.Low == area || n.pair.High == area).ToArray();
                return new ClientFillMapInfo_Island2
                {
                    IDList = [.. own.Select(n => (short)(n.pair.Low + n.pair.High - area)).Where(other => other != 0)],
                    LineList = area == 0 ? [] : [.. own.Select(n => (ushort)n.number)],
                    Points = junctions.GetValueOrDefault(area, []),
                };
            })],
        };
        Starts(neighbours.AreaStartList, neighbours.IslandList, area => 6 + (area.IDList.Length + area.LineList.Count) * 2 + area.Points.Count * 4);
        files.Save_ClientFillMapInfo2(Path.Combine(areas, $"MiniAreaAdjacent_{WorldMap.MapId}.bytes"), neighbours);
        Draw(land, folder);
    }

    private static Vector2Short Cell(int tile) => new(tile % Land.Size, tile / Land.Size);

    private static int Level(Land land, int province) => province == 0 ? 0 : land.Places[land.Provinces[province].City].Level;

    /// <summary>Where each record begins, counted from the first one.</summary>
    private static void Starts<T>(List<int> starts, IEnumerable<T> records, Func<T, int> size)
    {
        var start = 0;
        foreach (var record in records)
        {
            starts.Add(start);
            start += size(record);
        }
    }

    /// <summary>
    /// The cells on both sides of each border, the sea's too: a line vanishes once all its cells have one owner. And for each area its
    /// own cells at which two other ones meet.
    /// </summary>
    private static (SortedDictionary<(int Low, int High), List<Vector2Short>> Borders, Dictionary<int, List<Vector2Short>> Junctions) Borders(Land land)
    {
        var borders = new Dictionary<(int Low, int High), List<Vector2Short>>();
        var junctions = new Dictionary<int, List<Vector2Short>>();
        // The outermost tiles are left out so that all eight neighbours exist.
        for (var y = 1; y < Land.Size - 1; y++)
        {
            for (var x = 1; x < Land.Size - 1; x++)
            {
                var tile = x + y * Land.Size;
                int own = land.ProvinceOf[tile], first = -1;
                var meets = false;
                foreach (var (dx, dy) in clockwise)
                {
                    int other = land.ProvinceOf[tile + dx + dy * Land.Size];
                    if (other == own)
                        continue;
                    // The last foreign owner is kept, and a different one after it means that two
                    // others meet here. Owners 3, 3, 5 do so, and so do 3 and the sea's 0, which
                    // is why -1 stands for none yet.
                    meets |= first >= 0 && other != first;
                    first = other;
                    // The reference goes straight to the dictionary's slot, so a new list is
                    // stored without a second lookup. It holds only until the dictionary next
                    // changes, so it is used at once.
                    ref var line = ref CollectionsMarshal.GetValueRefOrAddDefault(borders, (Math.Min(own, other), Math.Max(own, other)), out _);
                    (line ??= []).Add(Cell(tile));
                }
                // Sea cells belong to border lines but get no junctions.
                if (!meets || own == 0)
                    continue;
                ref var points = ref CollectionsMarshal.GetValueRefOrAddDefault(junctions, own, out _);
                (points ??= []).Add(Cell(tile));
            }
        }
        return (new(borders), junctions);
    }

    /// <summary>The border's pieces for each cell, and the picture into which the game paints the owners.</summary>
    private static void Draw(Land land, string folder)
    {
        var pieces = new Color32[Land.Size * Land.Size];
        // Rows can be done in parallel because each writes its own pixels and just reads the land.
        // Sea and the outermost tiles keep the empty colour.
        Parallel.For(1, Land.Size - 1, y =>
        {
            // Taken once for the row, since stack memory is not given back until the method ends;
            // all eight flags are set anew for each tile.
            Span<byte> others = stackalloc byte[8];
            for (var tile = 1 + y * Land.Size; tile < Land.Size - 1 + y * Land.Size; tile++)
            {
                if (land.ProvinceOf[tile] is not (var own and > 0))
                    continue;
                for (var i = 0; i < 8; i++)
                    others[i] = land.ProvinceOf[tile + clockwise[i].X + clockwise[i].Y * Land.Size] == own ? (byte)0 : (byte)1;
                var piece = BorderPieces.Of(others);
                // The piece holds two numbers, one above the low eight bits and one in them, which
                // go into red and green.
                pieces[tile] = new Color32(Share(piece >> 8), Share(piece & 255), 0, 255);
            }
        });
        Pictures.Save(folder, "TerritoryBorders", pieces, """{ "filter": "point", "wrap": "clamp" }""");
        Pictures.Save(folder, "TerritoryOwners", new Color32[Land.Size * Land.Size], """{ "filter": "point", "wrap": "clamp" }""");

        // Stores a piece number as a fraction of BorderPieces.Count, so a reader must multiply by
        // the same count to get it back.
        static byte Share(int piece) => (byte)MathF.Round(piece * 255f / BorderPieces.Count);
    }
}
