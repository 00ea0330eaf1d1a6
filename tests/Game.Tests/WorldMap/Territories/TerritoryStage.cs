using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.WorldMap;
using OpenScripts.GameApp.LODMap.MiniArea;
using OpenScripts.GameApp.LODMap.Tools;

namespace Brimhold.Game.Tests.WorldMap;

/// <summary>Three areas in a sea, packed for maps 1 and 2 with all that shows them. The first reaches far into the second.</summary>
internal sealed class TerritoryStage : IDisposable
{
    /// <summary>The lowest row comes first. Of the sea only the corner is in an area.</summary>
    private static readonly string[] rows =
    [
        "0..............",
        ".111122222333..",
        ".111122222333..",
        ".111111122333..",
        ".111122222333..",
        ".111122222333..",
        "...............",
    ];

    private static readonly (int X, int Y)[] around = [(0, 1), (1, 1), (1, 0), (1, -1), (0, -1), (-1, -1), (-1, 0), (-1, 1)];

    private readonly MapStage stage = new();

    /// <param name="write">Damages or takes away what was written.</param>
    public TerritoryStage(Action<string>? write = null)
    {
        MapSingletons.Forget();
        foreach (var map in (int[])[1, 2])
            Write(map);
        write?.Invoke(MapFiles.AssetFolder + "/Res/LODMap/MiniArea/");
        stage.Start();
        foreach (var id in (int[])[1, 2])
        {
            var map = MapStage.SmallMap(id);
            (map.CellWidth, map.CellHeight) = (Width, Height);
            stage.Maps.AddMapInfo(map, false);
        }
    }

    public static int Width => rows[0].Length;

    public static int Height => rows.Length;

    public MiniAreaMgr Territories => Singleton<MiniAreaMgr>.GetInstance();

    public static GameObject[] Shown => [.. GameObject.FindAll<Transform>().Where(t => t.Name.StartsWith("MiniArea", StringComparison.Ordinal)).Select(t => t.GameObject)];

    public static Material Look => GameObject.FindAll<MeshRenderer>().Single(r => r.Name == "Area").Material!;

    public void Frame(int count = 1) => stage.Stage.Frame(count);

    public void Until(Func<bool> done) => stage.Stage.Until(done);

    public void Enter(int map)
    {
        Territories.InitMap(map);
        Until(() => Territories.IsMapInit() && Shown.Length > 0);
    }

    /// <summary>The pieces of borders that the territories' material shows in a cell.</summary>
    public static int Border(int x, int y)
    {
        var pixel = ((Texture2D)Look.GetTexture("_AreaImage")!).GetPixel(x, y);
        return (int)(pixel.r * 27 + 0.5f) * 256 + (int)(pixel.g * 27 + 0.5f);
    }

    public static int Expected(int x, int y, Func<int, int, int> ownerOf) =>
        BorderPieces.Of([.. around.Select(way => ownerOf(x + way.X, y + way.Y) == ownerOf(x, y) ? (byte)0 : (byte)1)]);

    public void Dispose()
    {
        Territories.Clear();
        Territories.ClearMap();
        MapSingletons.Forget();
        stage.Dispose();
    }

    private static int Area(int x, int y) => rows[y][x] is var area and not '.' ? area - '0' : 0;

    private static IEnumerable<Vector2Short> Cells(Func<int, int, bool> which) =>
        from y in Enumerable.Range(0, Height) from x in Enumerable.Range(0, Width) where which(x, y) select new Vector2Short(x, y);

    private static bool Touches(int x, int y, int area) =>
        around.Any(way => x + way.X >= 0 && y + way.Y >= 0 && x + way.X < Width && y + way.Y < Height && Area(x + way.X, y + way.Y) == area);

    private void Write(int map)
    {
        var folder = MapFiles.AssetFolder + "/Res/LODMap/MiniArea/";
        var files = SerializeClass.GetInstance();
        var areas = new ClientFillMapInfo
        {
            IslandList = [.. Enumerable.Range(0, 4).Select(area => new ServerFillMapInfo_Island_Client
            {
                level = (byte)(area * 2),
                cellList = [.. Cells((x, y) => rows[y][x] == '0' + area)],
            })],
        };
        areas.AreaStartList.AddRange(Starts(areas.IslandList, area => 3 + area.cellList.Length * 4));
        files.Save_ClientFillMapInfo($"{folder}MiniAreaCells_{map}.bytes", areas);

        (int Low, int High)[] borders = [(0, 1), (0, 2), (0, 3), (1, 2), (2, 3)];
        var lines = new AreaLineCollection
        {
            list = [.. borders.Select(b => new AreaLineInfo
            {
                CellList = [.. Cells((x, y) => (Area(x, y) == b.Low && Touches(x, y, b.High)) || (Area(x, y) == b.High && Touches(x, y, b.Low)))],
            })],
        };
        lines.lineStartList.AddRange(Starts(lines.list, line => 2 + line.CellList.Count * 4));
        files.Save_AreaLineCollection($"{folder}MiniAreaLine_{map}.bytes", lines);

        var neighbours = new ClientFillMapInfo2
        {
            IslandList = [.. Enumerable.Range(0, 4).Select(area => new ClientFillMapInfo_Island2
            {
                IDList = [.. borders.Where(b => b.Low != 0 && (b.Low == area || b.High == area)).Select(b => (short)(b.Low + b.High - area))],
                LineList = area == 0 ? [] : [.. Enumerable.Range(0, borders.Length).Where(i => borders[i].Low == area || borders[i].High == area).Select(i => (ushort)i)],
                Points = area == 0 ? [] : [.. Cells((x, y) => Area(x, y) == area && Enumerable.Range(0, 4).Count(other => other != area && Touches(x, y, other)) > 1)],
            })],
        };
        neighbours.AreaStartList.AddRange(Starts(neighbours.IslandList, area => 6 + (area.IDList.Length + area.LineList.Count) * 2 + area.Points.Count * 4));
        files.Save_ClientFillMapInfo2($"{folder}MiniAreaAdjacent_{map}.bytes", neighbours);

        var pieces = new Texture2D(Width, Height);
        foreach (var cell in Cells((x, y) => Area(x, y) > 0))
        {
            var piece = Expected(cell.x, cell.y, Area);
            pieces.SetPixel(cell.x, cell.y, new Color((piece >> 8) / 27f, (piece & 255) / 27f, 0, 1));
        }
        File.WriteAllBytes($"{folder}Borders{map}.png", pieces.EncodePng());
        File.WriteAllBytes($"{folder}Owners{map}.png", new Texture2D(Width, Height).EncodePng());
        WriteText($"MiniAreaGridMap_{map}.data.json", $$"""{ "type": "TextureArray", "fields": { "format": "Rg8", "slices": [{ "asset": "Borders{{map}}" }] } }""");
        WriteText($"MiniAreaColorMap_{map}.data.json", $$"""{ "type": "TextureArray", "fields": { "format": "Rgba8", "slices": [{ "asset": "Owners{{map}}" }] } }""");
        WriteText($"Look{map}.data.json", $$"""{ "type": "Material", "fields": { "shader": "Lit/Colour", "properties": { "_GridImage": { "texture": { "asset": "MiniAreaGridMap_{{map}}" } } } } }""");
        foreach (var name in (string[])[$"MiniArea_{map}_1", $"MiniAreaOccupy_{map}"])
        {
            WriteText(name + ".template.json", $$"""
                { "objects": [
                  { "id": 1, "name": "{{name}}", "components": [{ "type": "Transform" }] },
                  { "parent": 1, "name": "Area", "components": [
                    { "type": "Transform" }, { "type": "MeshRenderer", "fields": { "materials": [{ "asset": "Look{{map}}" }] } } ] } ] }
                """);
        }

        void WriteText(string file, string text) => File.WriteAllText(folder + file, text);
    }

    private static IEnumerable<int> Starts<T>(IEnumerable<T> records, Func<T, int> size)
    {
        var start = 0;
        foreach (var record in records)
        {
            yield return start;
            start += size(record);
        }
    }
}
