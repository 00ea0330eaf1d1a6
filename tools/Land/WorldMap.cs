using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.WorldMap;
using Vector2 = System.Numerics.Vector2;

namespace Brimhold.Lands;

/// <summary>
/// Writes the land as the world map that the client shows: four levels of detail, from single trees to the whole continent.
/// The number of a place in <see cref="Land.Places"/> is its group's id on every level.
/// </summary>
internal sealed class WorldMap
{
    public const int MapId = 1;
    private const int TileSize = 10;
    private const int PatchSquares = 32;

    /// <summary>With this begin the names of all groups that are places; what follows is the model and, unless it is a city, the level.</summary>
    private const string PlaceName = "Place";

    /// <param name="Zoom">From which distance on it is shown.</param>
    /// <param name="Square">Width of the ground's squares in world units.</param>
    /// <param name="Block">Width of what is shown and hidden together; the ground's patches are as wide, or twice that on the nearest level.</param>
    /// <param name="Ground">The ground's material: flat faces from nearby, a picture from afar.</param>
    private readonly record struct Level(float Zoom, int Square, int Block, string Ground);

    private static readonly Level[] levels =
    [
        new(0, 5, 80, "LandFaces"), new(450, 10, 320, "LandFaces"), new(2000, 40, 1280, "LandPicture"), new(8000, 100, 3200, "LandPicture"),
    ];

    private readonly Land land;
    private readonly float[] toRiver;
    private readonly float[] toWater;
    private readonly HashSet<int> built = [];

    /// <summary>How far each tile's middle is from water and from the places that stand already, as large as they are on the second level.</summary>
    private readonly float[] room;
    private readonly MapInfo map = new() { FileInfo = { MapID = MapId, MapName = "Brimhold" } };
    private readonly NodeCollection nodes = new();
    private readonly Dictionary<string, int> nodeIds = [];
    private readonly Dictionary<string, ushort> looks = [];
    private readonly string folder;
    private int nextGroup;

    private WorldMap(Land land, string folder)
    {
        this.land = land;
        this.folder = folder;
        toRiver = Pictures.Rivers(land);
        toWater = [.. toRiver.Zip(Pictures.Shores(land), MathF.Min)];
        room = [.. toWater];
    }

    public static void Write(Land land, string folder) => new WorldMap(land, folder).Write();

    private void Write()
    {
        Describe();
        PlaceAll();
        LayGround();
        Plant();
        BuildBridges();
        MarkSprings();
        MapFiles.AssetFolder = folder;
        var maps = InfoMgr.GetInstance().GetInfoMgr<MapInfoMgr>();
        maps.AddMapInfo(map, false);
        maps.SaveMapCollection();
        new MapClipTool2().ClipMap(MapId);
        SerializeClass.GetInstance().Save_NodeCollection(Path.Combine(folder, "NodeCollection.bytes"), nodes);
        SaveAuthoredNodes();
        SaveRoamingBands();
        MarkOccupied();
    }

    private void Describe()
    {
        map.BoundaryMax = new(Land.Size * TileSize, Land.Size * TileSize);
        map.CellSize = map.NodeCellSize = TileSize;
        map.CellWidth = map.CellHeight = Land.Size;
        map.Seamless = 2; // ends at its edges on all layers
        map.UnitSize = TileSize;
        map.Cloud = "WorldClouds";
        map.MapClipSize = 3200;
        map.CameraInfo = new CameraInfo
        {
            DefaultZoom = 1600,
            CamZoomMin = 200,
            CamZoomMax = 37000,
            CameraRotation = new Vector3(54, 0, 0),
            FOV = 35,
            ClippingNear = 40,
            ClippingFar = 90000,
            AutoScrollDistance = 30000,
            AutoScrollDelay = 1,
            AutoScrollSpeedMax = 100000,
            MouseZoomFactor = 1,
            BackgroundType = 1,
            BackgroundColor = 0x2C6E9E,
        };
        foreach (var level in levels)
            map.LODList.Add(new MapLevelInfo { Distance = level.Zoom, DetailInfo = { LayerList = { new MapLayerInfo { CellWidth = level.Block } } } });
    }

    /// <summary>The places come first, so that cutting the map leaves them their numbers.</summary>
    private void PlaceAll()
    {
        foreach (var place in land.Places)
        {
            var group = nextGroup++;
            var size = 0.85f + 0.15f * place.Level;
            var (model, scales) = place.Kind switch
            {
                PlaceKind.City => ($"City{place.Level}", new[] { 1.2f, 1.9f, 4.6f, place.Level >= 3 ? 14 : 0 }),
                PlaceKind.Village => ("Village", [size * 1.35f, size * 2.5f, place.Level == 3 ? 4 : 0, 0]),
                PlaceKind.Camp => ("BanditCamp", [size * 1.2f, size * 1.8f, 0, 0]),
                PlaceKind.Farm => ("Farm", [size * 1.2f, size * 1.8f, 0, 0]),
                _ => (place.Kind.ToString(), [size * 1.2f, size * 2.2f, 0, 0]),
            };
            var name = PlaceName + (place.Kind == PlaceKind.City ? model : $"{model}{place.Level}");
            var half = PlaceRadius(name) * scales[1] / TileSize;
            var aside = Aside(place.Tile, half);
            // All tiles on which it stands now.
            for (var i = 0; i < 4; i++)
                built.Add(place.Tile + (int)MathF.Floor(aside.x / TileSize + i % 2 * 0.99f) + (int)MathF.Floor(aside.z / TileSize + i / 2 * 0.99f) * Land.Size);
            Occupy(Courses.PlaceOf(place.Tile) + new Vector2(aside.x, aside.z) / TileSize, half);
            var look = Look(aside == default ? name : $"Aside{aside.x} {aside.z} {name}", model, 0, scales, aside);
            for (var level = 0; level < levels.Length; level++)
                Put(level, group, place.Tile, look, PlaceRadius(name) + aside.Length);
        }
    }

    /// <summary>
    /// Rivers are broader than their tiles and bend around cities here, shores are rounded, and places are larger than a tile. So what finds no room
    /// where it was built stands at the nearest spot that has some, or at the one with most.
    /// </summary>
    private Vector3 Aside(int tile, float half)
    {
        const float Farthest = 3, Step = 0.2f;
        const int Directions = 16;
        var middle = Courses.PlaceOf(tile);
        var (best, most) = (Vector2.Zero, Between(room, middle));
        for (var away = Step; away <= Farthest && most < half; away += Step)
        {
            for (var i = 0; i < Directions; i++)
            {
                var (y, x) = MathF.SinCos(i * MathF.Tau / Directions);
                var spot = new Vector2(x, y) * away;
                if (Between(room, middle + spot) is var free && free > most)
                    (best, most) = (spot, free);
            }
        }
        return new Vector3(MathF.Round(best.X * TileSize), 0, MathF.Round(best.Y * TileSize));
    }

    private void Occupy(Vector2 middle, float half)
    {
        var reach = half + 2;
        for (var y = (int)(middle.Y - reach); y <= middle.Y + reach; y++)
        {
            for (var x = (int)(middle.X - reach); x <= middle.X + reach; x++)
                room[x + y * Land.Size] = MathF.Min(room[x + y * Land.Size], Vector2.Distance(new(x, y), middle) - half);
        }
    }

    private void LayGround()
    {
        for (var level = 0; level < levels.Length; level++)
        {
            var width = levels[level].Square * PatchSquares / TileSize;
            var half = -(width / 2 - width / 2f + 0.5f) * TileSize;
            var scale = new float[levels.Length];
            scale[level] = levels[level].Square;
            var look = Look($"Ground{level}", "LandPatch", 0, scale, new Vector3(half, 0, half));
            for (var y = 0; y < Land.Size; y += width)
            {
                for (var x = 0; x < Land.Size; x += width)
                    Put(level, nextGroup++, x + width / 2, y + width / 2, look, levels[level].Square * PatchSquares / 2 - 1);
            }
            SurroundWithSea(level);
        }
    }

    /// <summary>Nothing but water around the map, so far out that no edge is seen from anywhere.</summary>
    private void SurroundWithSea(int level)
    {
        const float World = Land.Size * TileSize, Sea = 4 * World;
        var sight = level + 1 < levels.Length ? levels[level + 1].Zoom * 1.3f : World;
        for (var j = -1; j <= 1; j++)
        {
            for (var i = -1; i <= 1; i++)
            {
                if (i == 0 && j == 0)
                    continue;
                var scale = new float[levels.Length];
                scale[level] = 1;
                var look = Look($"GroundSea{level}{i}{j}", "LandPatch", 0, scale, new Vector3(Middle(i), 0, Middle(j)));
                map.LODList[level].DetailInfo.LayerList[0].GroupInfoList[look].Children[0].Scale = new Vector3(Width(i), 1, Width(j));
                var (left, right) = Side(i);
                var (low, high) = Side(j);
                Put(level, nextGroup++, Land.Size / 2, Land.Size / 2, look, left, low, right, high);
            }
        }

        static float Middle(int side) => side * (World + Sea) / 2 - TileSize / 2f;

        static float Width(int side) => (side == 0 ? World : Sea) / PatchSquares;

        (float, float) Side(int side) => side switch { < 0 => (0, sight), > 0 => (World - sight, World - 1), _ => (0, World - 1) };
    }

    /// <summary>Trees for each tile of a wood, and for each larger square of it on the levels above.</summary>
    private void Plant()
    {
        int[] steps = [1, 3, 12, 34];
        for (var level = 0; level < levels.Length; level++)
        {
            var step = steps[level];
            for (var y = step; y < Land.Size - step; y += step)
            {
                for (var x = step; x < Land.Size - step; x += step)
                {
                    var tile = Spot(x, y, 0);
                    for (var chance = 1; chance < step && !HasRoom(tile); chance++)
                        tile = Spot(x, y, chance);
                    if (!HasRoom(tile))
                        continue;
                    if (level < 2 && !land.Woods[tile] && land.PlaceOf[tile] < 0 && !land.RoadTiles[tile]
                        && Single(land.Forms[tile], Noise.Hash(x, y, 93)) is { } single)
                        Put(level, nextGroup++, tile, Turned(single, tile, [1, 2, 0, 0]), 5);
                    // Clearings, and no trees on roofs.
                    if (!land.Woods[tile] || land.PlaceOf[tile] >= 0 || Noise.Hash(x, y, 94) < 0.22f || (level > 1 && IsBuilt(tile, level)))
                        continue;
                    var wood = land.Forms[tile] switch { Landform.Snow => 2, Landform.Tundra or Landform.Hills => 1, _ => 0 };
                    var model = (level == 0 ? new[] { "Oaks", "Firs", "SnowFirs" } : ["OakWood", "FirWood", "SnowWood"])[wood];
                    Put(level, nextGroup++, tile, Turned(model, tile, level == 0 ? [1, 0, 0, 0] : [0, 2.6f, 9.5f, 26]), step * 5);
                }
            }

            int Spot(int x, int y, int chance) =>
                x + (int)(Noise.Hash(x, y + chance * Land.Size, 91) * step) + (y + (int)(Noise.Hash(x, y + chance * Land.Size, 92) * step)) * Land.Size;

            bool HasRoom(int tile) => level switch
            {
                0 => toRiver[tile] >= 1 && toWater[tile] >= 0.5f && !built.Contains(tile),
                1 => room[tile] >= 1.2f,
                _ => true,
            };
        }
    }

    /// <summary>What stands alone on open ground.</summary>
    private static string? Single(Landform form, float luck) => form switch
    {
        Landform.Mountain => luck < 0.16f ? "Crag" : null,
        Landform.Desert => luck < 0.05f ? "Cactus" : luck < 0.07f ? "Stones" : null,
        Landform.Meadow or Landform.Marsh or Landform.Hills => luck < 0.06f ? "OakTree" : luck < 0.15f ? "Shrubs" : luck < 0.17f ? "Stones" : null,
        Landform.Steppe => luck < 0.015f ? "OakTree" : luck < 0.09f ? "Shrubs" : luck < 0.12f ? "Stones" : null,
        Landform.Tundra => luck < 0.03f ? "Firs" : luck < 0.08f ? "Stones" : null,
        Landform.Snow => luck < 0.03f ? "SnowFirs" : null,
        _ => null,
    };

    private bool IsBuilt(int tile, int level)
    {
        var around = level == 2 ? 14 : 38;
        var province = land.Provinces[land.ProvinceOf[tile]];
        return province.Neighbours.Append(land.ProvinceOf[tile]).Any(p =>
            land.Provinces[p].City is >= 0 and var city && (level == 2 || land.Places[city].Level >= 3) && Land.Distance(land.Places[city].Tile, tile) < around);
    }

    /// <summary>From bank to bank, as roads and rivers are drawn.</summary>
    private void BuildBridges()
    {
        var bridges = new List<Vector2>();
        foreach (var road in land.Roads)
        {
            var line = Pictures.Line(road, toRiver);
            var last = line[0];
            Vector2? bank = null;
            foreach (var (at, _) in Pictures.Smooth(line))
            {
                float before = ToRiver(last), now = ToRiver(at);
                if (before < 0 != now < 0)
                {
                    var edge = Vector2.Lerp(last, at, before / (before - now));
                    if (bank is { } other)
                        Bridge(other, edge);
                    bank = now < 0 ? edge : null;
                }
                last = at;
            }
        }

        void Bridge(Vector2 from, Vector2 to)
        {
            const float Ends = 0.3f, Model = 1.26f;
            var (middle, way) = ((from + to) / 2, to - from);
            var beside = Vector2.Normalize(new(-way.Y, way.X)) / 2;
            // Many roads share a bridge. Where there is land at one side, a road along the bank only wets its edge.
            if (MathF.Max(ToRiver(middle + beside), ToRiver(middle - beside)) > 0.2f || bridges.Exists(b => Vector2.Distance(b, middle) < 1))
                return;
            bridges.Add(middle);
            var tile = (int)MathF.Round(middle.X) + (int)MathF.Round(middle.Y) * Land.Size;
            var aside = (middle - Courses.PlaceOf(tile)) * TileSize;
            var length = (way.Length() + Ends) / Model;
            var turn = -MathF.Atan2(way.Y, way.X) * 180 / MathF.PI;
            var look = Look($"RoadBridge{bridges.Count}", "RoadBridge", turn, [1, 1.3f, 0, 0], new Vector3(aside.X, 0, aside.Y), length);
            var group = nextGroup++;
            Put(0, group, tile, look, 6.3f * length + aside.Length());
            Put(1, group, tile, look, 6.3f * length + aside.Length());
        }
    }

    private float ToRiver(Vector2 at) => Between(toRiver, at);

    /// <summary>What is known of the tiles' middles, between them.</summary>
    private static float Between(float[] distances, Vector2 at)
    {
        var (x, y) = ((int)at.X, (int)at.Y);
        return Row(y) * (1 - at.Y + y) + Row(y + 1) * (at.Y - y);

        float Row(int y) => distances[x + y * Land.Size] * (1 - at.X + x) + distances[x + 1 + y * Land.Size] * (at.X - x);
    }

    private void MarkSprings()
    {
        foreach (var river in land.Rivers.Where(r => land.Forms[r.Tiles[0]] > Landform.Lake))
        {
            var way = Courses.PlaceOf(river.Tiles[2]) - Courses.PlaceOf(river.Tiles[0]);
            var turn = (int)MathF.Round(MathF.Atan2(way.Y, way.X) * 12 / MathF.PI) * 15;
            var look = Look($"RiverSpring{turn}", "RiverSpring", -turn, [1, 1.3f, 0, 0]);
            var group = nextGroup++;
            Put(0, group, river.Tiles[0], look, 8);
            Put(1, group, river.Tiles[0], look, 8);
        }
    }

    private ushort Turned(string model, int tile, float[] scales)
    {
        var turn = (int)(Noise.Hash(tile, 0, 95) * 6) * 60;
        return Look($"{model}{turn}", model, turn, scales);
    }

    /// <summary>What a group looks like on each level. Scale 0 is nothing.</summary>
    /// <param name="length">Scale along the model's x axis on all levels, if it isn't that of the rest.</param>
    private ushort Look(string name, string model, float turn, float[] scales, Vector3 offset = default, float length = 0)
    {
        if (looks.TryGetValue(name, out var id))
            return id;
        id = map.GroupInfoIDCache++;
        looks.Add(name, id);
        for (var level = 0; level < levels.Length; level++)
        {
            if (scales[level] == 0)
                continue;
            // The ground's height is the shader's business.
            var scale = model == "LandPatch" ? new Vector3(scales[level], 1, scales[level]) : new Vector3(length > 0 ? length : scales[level], scales[level], scales[level]);
            map.LODList[level].DetailInfo.LayerList[0].GroupInfoList.Add(id, new GroupInfo
            {
                GroupName = name,
                Children = { new NodeChildInfo2 { NodeID = Node(model, model == "LandPatch" ? levels[level].Ground : "LandThings"), Pos = offset, EulerAngles = new Vector3(0, turn, 0), Scale = scale } },
                Cells = { default },
            });
        }
        return id;
    }

    /// <summary>Cities are objects of their own, which scripts can get hold of; of all others a level draws thousands at once.</summary>
    private int Node(string model, string material)
    {
        var name = material == "LandThings" ? "Map" + model : material + "Patch";
        if (nodeIds.TryGetValue(name, out var id))
            return id;
        id = nodeIds.Count + 1;
        nodeIds.Add(name, id);
        nodes.NodeDic.Add(id, new NodeInfo { NodeID = id, PrefabName = name, NodeShowType = model.StartsWith("City") ? 0 : 1 });
        File.WriteAllText(Path.Combine(folder, name + ".template.json"), $$"""
            { "objects": [ { "name": "{{name}}", "components": [
              { "type": "Transform" },
              { "type": "MeshFilter", "fields": { "mesh": { "asset": "{{model}}" } } },
              { "type": "MeshRenderer", "fields": { "materials": [{ "asset": "{{material}}" }] } } ] } ] }
            """);
        return id;
    }

    /// <summary>Everything that is a place can also be put on the map by scripts. What is authored for them has a name that ends in "_".</summary>
    private void SaveAuthoredNodes()
    {
        var index = new NodeEditorInfoIndex { NodeIDCache = nodeIds.Count + 1 };
        var authored = Directory.CreateDirectory(Path.Combine(folder, "Res", "LODMapEditor", "NodeEditor", "EditorRes", "NodeInfo")).FullName;
        foreach (var (name, look) in looks.Where(l => l.Key.StartsWith(PlaceName)))
        {
            var node = new NodeEditorInfo { NodeName = name };
            for (var level = 0; level < levels.Length; level++)
            {
                if (!map.LODList[level].DetailInfo.LayerList[0].GroupInfoList.TryGetValue(look, out var info))
                    continue;
                var part = info.Children[0];
                var half = PlaceRadius(name) * part.Scale.x;
                // Scripts' tools count the levels from 1.
                node.NodeLevelList.Add(level + 1, new NodeLevelInfo
                {
                    Children =
                    {
                        new NodeChildInfo
                        {
                            NodeID = part.NodeID, Scale = part.Scale, CustomType = part.CustomType,
                            Bound1 = new(-half, 0, -half), Bound2 = new(half, 0, -half), Bound3 = new(half, 0, half), Bound4 = new(-half, 0, half),
                        },
                    },
                });
                index.NodeList[name] = part.NodeID;
            }
            node.CellInfoList.Add(new NodeCellInfo { CellType = (int)NodeCellType.占位_阻档 });
            SerializeClass.GetInstance().Save_NodeEditorInfo(Path.Combine(authored, name + "_.bytes"), node);
        }
        SerializeClass.GetInstance().Save_NodeEditorInfoIndex(Path.Combine(authored, "NodeEditorInfoIndex.bytes"), index);
        // The list of old group ids serves only those who go on with the map in an editor.
        Directory.Delete(Path.Combine(folder, "Res", "LODMapEditor", "MapEditor"), true);
    }

    /// <summary>Where bandits without a home may pitch their tents: some steps from each city, on ground where nothing stands. Scripts let them come and go.</summary>
    private void SaveRoamingBands()
    {
        const int Tries = 28;
        const float Half = 1.2f; // as large as a camp is on the second level
        var bands = new LODMapBusinessInfo();
        foreach (var province in land.Provinces.Where(p => p.City >= 0))
        {
            for (var i = 0; i < Tries; i++)
            {
                var (angle, away) = (Noise.Hash(province.Seat, i, 101) * MathF.Tau, 6 + 12 * Noise.Hash(province.Seat, i, 102));
                int x = province.Seat % Land.Size + (int)(away * MathF.Cos(angle)), y = province.Seat / Land.Size + (int)(away * MathF.Sin(angle));
                if (x is < 1 or > Land.Size - 2 || y is < 1 or > Land.Size - 2 || !IsOpen(x + y * Land.Size))
                    continue;
                Occupy(new(x, y), Half);
                var id = ++bands.IDCache;
                bands.NodeList.Add(id, new() { ID = id, NodeName = $"{PlaceName}BanditCamp{1 + id % 3}", CellX = (short)x, CellY = (short)y });
            }
        }
        InfoMgr.GetInstance().GetInfoMgr<LODMapBusinessInfoMgr>().SaveBusinessInfo(MapId, bands);

        bool IsOpen(int tile) => land.Forms[tile] is not (<= Landform.Lake or Landform.Marsh or Landform.Mountain) && !land.Woods[tile]
            && !land.RoadTiles[tile] && room[tile] >= Half;
    }

    /// <summary>One bit for each cell on which nothing can be built, the first cell in the highest bit; five bytes that nobody reads come first.</summary>
    private void MarkOccupied()
    {
        const int Head = 5;
        var bits = new byte[Head + (Land.Size * Land.Size + 7) / 8];
        for (var tile = 0; tile < land.Heights.Length; tile++)
        {
            if (land.Forms[tile] is Landform.Sea or Landform.Lake or Landform.Mountain || land.RiverTiles[tile] || land.PlaceOf[tile] >= 0)
                bits[Head + tile / 8] |= (byte)(128 >> tile % 8);
        }
        File.WriteAllBytes(Path.Combine(folder, $"OccupiedCells_{MapId}.bytes"), bits);
    }

    private static int PlaceRadius(string name) => name.StartsWith(PlaceName + "City") ? name[^1] >= '4' ? 23 : 13 : 5;

    private void Put(int level, int group, int tile, ushort look, float radius) => Put(level, group, tile % Land.Size, tile / Land.Size, look, radius);

    /// <param name="radius">In world units, before the look's scale. A group is listed in each block that it reaches.</param>
    private void Put(int level, int group, int x, int y, ushort look, float radius)
    {
        if (!map.LODList[level].DetailInfo.LayerList[0].GroupInfoList.TryGetValue(look, out var info))
            return;
        // The ground is as wide as it is, whatever its height.
        radius *= info.Children[0].Scale.y;
        float middleX = (x + 0.5f) * TileSize, middleY = (y + 0.5f) * TileSize;
        Put(level, group, x, y, look, middleX - radius, middleY - radius, middleX + radius, middleY + radius);
    }

    private void Put(int level, int group, int x, int y, ushort look, float left, float low, float right, float high)
    {
        var layer = map.LODList[level].DetailInfo.LayerList[0];
        layer.GroupPosList.Add(group, new GroupNode { pos = new Vector2Short(x, y), GroupInfoID = look });
        for (var j = Block(low); j <= Block(high); j++)
        {
            for (var i = Block(left); i <= Block(right); i++)
            {
                var at = new Vector2Short(i, j);
                if (!layer.CellInfoList.TryGetValue(at, out var cell))
                    layer.CellInfoList.Add(at, cell = new MapCellInfo());
                cell.Nodes.Add(new CellNodePosInfo { GroupListID = (short)cell.GroupIDList.Count });
                cell.GroupIDList.Add(group);
            }
        }

        int Block(float place) => Math.Clamp((int)(place / layer.CellWidth), 0, (Land.Size * TileSize - 1) / layer.CellWidth);
    }
}
