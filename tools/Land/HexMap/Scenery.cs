/*
 * Gathers what stands on the hex map into square regions and writes two files for each, one for
 * plants and buildings, one for roads and ponds. Write fills the two sets of regions side by side
 * and saves them only when both are complete. Things go through Put, ribbons through LayRoad and
 * ponds through CutOut; each adds a unit to one region and then calls List, which enters its id in
 * the region's tiles that its box touches. A unit belongs to a single region, even when it reaches
 * over the border.
 */
using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Numerics;
using System.Threading.Tasks;
using Brimhold.Framework.Serialize;
using HexTiles;
using Rotation = Brimhold.Engine.Quaternion;
using Vector = Brimhold.Engine.Vector3;

namespace Brimhold.Lands;

/// <summary>Writes what stands in the hex map's regions: woods, mountains, cities and bridges, and the roads between them.</summary>
internal sealed class Scenery(Land land, float[] rise, List<Pond> ponds)
{
    private const int RegionCells = CommonDefine.MapConfig.SceneRegionSize, TileCells = CommonDefine.MapConfig.SceneTileSize;
    /// <summary>
    /// Rounded up, so that cells left over after the last whole region still get one: 100 cells in
    /// regions of 30 would make 4.
    /// </summary>
    private const int Regions = (Land.Size + RegionCells - 1) / RegionCells;

    /// <summary>Points of a ribbon. Short ones are built quickly, and only where they are seen.</summary>
    private const int LongestRibbon = 18;

    /// <summary>
    /// Two separate sets, so that the two halves of Write never fill the same region at once. Both
    /// are indexed by the number that RegionOf gives.
    /// </summary>
    private readonly SceneRegionCfg[] plants = Make(), roads = Make();

    private static SceneRegionCfg[] Make()
    {
        var regions = new SceneRegionCfg[Regions * Regions];
        for (var i = 0; i < regions.Length; i++)
            regions[i] = new SceneRegionCfg();
        return regions;
    }

    /// <summary>From the middle to the walls.</summary>
    public static float TownRadius(int level) => level switch { 1 => 8.2f, 2 => 9.2f, 3 => 10.4f, 4 => 15, _ => 17.5f };

    public void Write(string folder)
    {
        // The first half touches only roads, the second only plants. Within the second, towns,
        // bridges and springs are put one after another, as they may fall in any region; only then
        // are the regions planted in parallel.
        Parallel.Invoke(() =>
        {
            LayRoads();
            foreach (var pond in ponds)
                CutOut(pond);
        }, () =>
        {
            // The level picks the model as well as the radius, so it has to be one for which
            // Models lists a town, 1 to 5.
            foreach (var place in land.Places.Where(p => p.Kind == PlaceKind.City))
                Put(place.Tile, $"Town{place.Level}", HexLand.PlaceOf(place.Tile), 0, 1, TownRadius(place.Level));
            BuildBridges();
            // Compares by the order of the enum: only forms that come after Lake count as land
            // where a spring can stand.
            foreach (var river in land.Rivers.Where(r => land.Forms[r.Tiles[0]] > Landform.Lake))
            {
                // Looks two tiles ahead for the direction, so a river needs at least three tiles.
                var (spring, next) = (HexLand.PlaceOf(river.Tiles[0]), HexLand.PlaceOf(river.Tiles[2]));
                Put(river.Tiles[0], "RockSpring", spring, -Degrees(next - spring), 1, 5);
            }
            Parallel.For(0, plants.Length, region => Plant(region % Regions * RegionCells, region / Regions * RegionCells));
        });
        // Begins only after both halves have returned. Each region is saved even when nothing was
        // added to it.
        Parallel.For(0, plants.Length, region =>
        {
            Save(folder, RegionSubType.Plant, region, plants[region]);
            Save(folder, RegionSubType.River, region, roads[region]);
        });
    }

    private static void Save(string folder, RegionSubType type, int region, SceneRegionCfg content)
    {
        var archive = new CSerialize(SerializeType.write);
        content.Serialize(archive);
        var name = Path.GetFileName(CommonDefine.PathConfig.GetRegionCfg("", region % Regions, region / Regions, type, true));
        using var file = File.Create(Path.Combine(folder, name));
        // Only the part of the buffer that was written goes into the file, as its size is asked
        // for apart from the array.
        file.Write(archive.GetBuffer(), 0, archive.GetBufferSize());
    }

    private void Plant(int left, int low)
    {
        for (var y = low; y < low + RegionCells; y += 3)
        {
            for (var x = left; x < left + RegionCells; x += 3)
                LayRidge(x, y);
        }
        // Blocks of two stay inside the region only while RegionCells is even. Otherwise an edge
        // tile's trees would go to the next region, which another thread may be filling.
        for (var y = low; y < low + RegionCells; y += 2)
        {
            for (var x = left; x < left + RegionCells; x += 2)
                GrowWood(x, y);
        }
    }

    /// <summary>A patch of nine tiles lies wherever something rises on it or just beside it.</summary>
    private void LayRidge(int x, int y)
    {
        // Covers the three tiles of the patch and one more on each side, held inside the land: for
        // a patch from row 6, rows 5 to 9.
        for (var j = Math.Max(0, y - 1); j < Math.Min(Land.Size, y + 4); j++)
        {
            for (var i = Math.Max(0, x - 1); i < Math.Min(Land.Size, x + 4); i++)
            {
                if (rise[i + j * Land.Size] == 0)
                    continue;
                // The middle tile's place without the shift of odd rows, so that patches lie in a
                // straight grid: the patch at (3, 6) has its middle at (4 * 6.9282, 42).
                Put(x + y * Land.Size, "Ridge", new Vector2((x + 1) * HexLand.Column, (y + 1) * HexLand.Row), 0, 1, 12);
                return;
            }
        }
    }

    /// <summary>Four tiles of wood are one thing; at its edge each tile has its own trees.</summary>
    private void GrowWood(int x, int y)
    {
        // Counts only tiles whose trees may really stand, so a road through a wood breaks the
        // block up into single tiles.
        var woods = 0;
        foreach (var tile in Block(x, y, 2))
            woods += land.Woods[tile] && IsFree(tile) ? 1 : 0;
        if (woods == 0)
            return;
        var first = x + y * Land.Size;
        if (woods == 4)
        {
            // The mean takes in the shift of the odd row: for the block at (0, 0) the columns 0,
            // 1, 0.5 and 1.5 give 0.75, and the height is half a row.
            var middle = (HexLand.PlaceOf(first) + HexLand.PlaceOf(first + 1) + HexLand.PlaceOf(first + Land.Size) + HexLand.PlaceOf(first + Land.Size + 1)) / 4;
            // The wood's outline is slanted as its four tiles are, so it has only two directions.
            Put(first, Trees(first) + "Forest", middle, Noise.Hash(first, 5, 125) < 0.5f ? 0 : 180, 0.94f + Noise.Hash(first, 6, 125) * 0.16f, 10);
            return;
        }
        foreach (var tile in Block(x, y, 2))
        {
            if (land.Woods[tile] && IsFree(tile))
                Put(tile, Trees(tile) + "Trees", HexLand.PlaceOf(tile), Noise.Hash(tile, 7, 125) * 360, 0.85f + Noise.Hash(tile, 8, 125) * 0.25f, 5);
        }
    }

    /// <summary>
    /// Together with "Forest" or "Trees" this has to make a name in the list of Models.
    /// </summary>
    private string Trees(int tile) => land.Forms[tile] switch { Landform.Snow => "Snow", Landform.Tundra or Landform.Hills => "Fir", _ => "Oak" };

    private bool IsFree(int tile) => !land.RoadTiles[tile] && !land.RiverTiles[tile] && land.PlaceOf[tile] < 0 && rise[tile] == 0 && land.Forms[tile] > Landform.Lake;

    /// <summary>
    /// Goes row by row and does not check the land's bounds. For size 2 it gives the first tile,
    /// the one after it, and the two above them.
    /// </summary>
    private static IEnumerable<int> Block(int x, int y, int size)
    {
        for (var j = 0; j < size; j++)
        {
            for (var i = 0; i < size; i++)
                yield return x + i + (y + j) * Land.Size;
        }
    }

    private void BuildBridges()
    {
        foreach (var road in land.Roads)
        {
            // Leaves out both ends of the road, since a bridge needs a tile before and after it.
            for (var i = 1; i + 1 < road.Tiles.Length; i++)
            {
                // Goes on only at the first tile of a stretch over water.
                if (!land.RiverTiles[road.Tiles[i]] || land.RiverTiles[road.Tiles[i - 1]])
                    continue;
                var last = i;
                while (last + 2 < road.Tiles.Length && land.RiverTiles[road.Tiles[last + 1]])
                    last++;
                // The bridge spans from the tile before the water to the one after it. If tiles 4
                // and 5 are river, it runs from 3 to 6. Its length is a factor on the model: a
                // distance of 26 doubles it.
                var (from, to) = (HexLand.PlaceOf(road.Tiles[i - 1]), HexLand.PlaceOf(road.Tiles[last + 1]));
                // A road that follows a river bed is no bridge.
                if (last - i < 3)
                    Put(road.Tiles[i], "StoneBridge", (from + to) / 2, -Degrees(to - from), 1, 8, (to - from).Length() / 13);
                // Skips the stretch just handled, whether or not a bridge was put there.
                i = last;
            }
        }
    }

    /// <summary>
    /// Counts from the x axis towards y: a way of (0, 6) gives 90. Callers turn the sign before
    /// they hand it to Put.
    /// </summary>
    private static float Degrees(Vector2 way) => MathF.Atan2(way.Y, way.X) * 180 / MathF.PI;

    /// <param name="tile">Tells the region.</param>
    /// <param name="length">Along the thing's own x axis.</param>
    private void Put(int tile, string model, Vector2 at, float turn, float scale, float radius, float length = 1)
    {
        var region = plants[RegionOf(tile)];
        // The model has to be in the list of Models, since NumberOf gives -1 for any other name.
        var number = Models.NumberOf(model);
        region.PrefabNameDict[number] = Models.Prefix + model;
        // Ids count from 1 within the region and stay unique because nothing is taken out again.
        var id = region.SceneUnitProtoDict.Count + 1;
        radius *= scale;
        region.SceneUnitProtoDict.Add(id, new NewSceneUnitProto
        {
            position = new Vector(at.X, 0, at.Y),
            localScale = new Vector(scale * length, scale, scale),
            rotation = Rotation.Euler(0, turn, 0),
            center = new Vector(at.X, 0, at.Y),
            size = new Vector(2 * radius, 10, 2 * radius),
            assetIdx = number,
        });
        // The region comes from the tile, not from the box, so the part of the box beyond the
        // region is cut off by List.
        List(region, id, RegionOf(tile), at - new Vector2(radius), at + new Vector2(radius));
    }

    private void LayRoads()
    {
        // The order of the roads matters: a later road can only join one that was laid before it.
        var passed = new Dictionary<int, Vector2>(); // where the first road over a tile has its middle
        foreach (var road in land.Roads)
        {
            var points = Way.Smooth(road.Tiles);
            // A village's road runs into another one.
            var joins = passed.TryGetValue(road.Tiles[^1], out var joint) && !road.IsMain;
            // Moves the end from its tile's middle onto the curve of the road already there, so
            // that the two meet.
            if (joins)
                points[^1] = joint;
            // Points 3i + 1 and 3i + 2 lie at one and two thirds of the way over tile i. TryAdd
            // keeps the earlier road's middle where several pass.
            for (var i = 0; i < road.Tiles.Length; i++)
                passed.TryAdd(road.Tiles[i], (points[3 * i + 1] + points[3 * i + 2]) / 2);
            var piece = new List<Vector2>();
            // Takes every other point, but always the very last one. Three tiles give ten points,
            // of which 0, 2, 4, 6 and 9 are used.
            for (var i = 0; i < points.Count; i += 2)
            {
                var isEnd = i + 2 >= points.Count;
                piece.Add(isEnd ? points[^1] : points[i]);
                // Regions are loaded one by one, so a road is cut where the next one begins.
                if (piece.Count < 2 || (!isEnd && piece.Count < LongestRibbon && RegionAt(points[i]) == RegionAt(piece[0])))
                    continue;
                // The piece already holds the first point beyond the border, so it reaches across.
                // The next one starts from that same point, or a gap would show between them.
                LayRoad(piece, road.IsMain ? 2.3f : 1.7f, isEnd && joins);
                piece.Clear();
                piece.Add(points[i]);
            }
        }
    }

    /// <param name="dips">Its end lies below the road that it joins.</param>
    private void LayRoad(List<Vector2> points, float width, bool dips)
    {
        // Widened by the full width on each side, so the box holds the ribbon and not just its
        // middle line.
        Vector2 low = points.Aggregate(Vector2.Min) - new Vector2(width), high = points.Aggregate(Vector2.Max) + new Vector2(width);
        var middle = (low + high) / 2;
        var number = RegionAt(points[0]);
        var region = roads[number];
        // Roads, holes and banks each count from 1 but share the tiles' lists of units, so the
        // kind is made part of the id.
        var id = SceneUnit.GetSceneUnitType((int)SceneUnit.SceneUnitType.Road, region.RoadUnitProtoDict.Count + 1);
        // Points are relative to the middle, with the width as their fourth number. They lie 0.04
        // high, and 0.005 at an end that dips.
        region.RoadUnitProtoDict.Add(id, new NewRoadUnitProto
        {
            position = new Vector(middle.X, 0, middle.Y),
            center = new Vector(middle.X, 0, middle.Y),
            size = new Vector(high.X - low.X, 1, high.Y - low.Y),
            controlPoints = [.. points.Select((p, i) => new Brimhold.Engine.Vector4(p.X - middle.X, dips && i == points.Count - 1 ? 0.005f : 0.04f, p.Y - middle.Y, width))],
            controlPointsRotations = [.. points.Select(_ => Rotation.Identity)],
        });
        List(region, id, number, low, high);
    }

    /// <summary>The hole in the ground, and the bank around it with the land on its right hand.</summary>
    private void CutOut(Pond pond)
    {
        // The bank's line runs half of this inside the outline: a corner 12 from the middle moves
        // in to 8.5, so the bank reaches from 5 to 12 and its outer side meets the hole.
        const float BankWidth = 7;
        var middle = HexLand.PlaceOf(pond.Tile);
        Vector2 low = pond.Outline.Aggregate(Vector2.Min), high = pond.Outline.Aggregate(Vector2.Max);
        var number = RegionOf(pond.Tile);
        var region = roads[number];
        var id = SceneUnit.GetSceneUnitType((int)SceneUnit.SceneUnitType.HolePolygon, region.HolePolygonUnitProtoDict.Count + 1);
        // Shared by the hole and the bank. The points count from the position, the pond's middle,
        // while center and size describe the box around the uneven outline.
        var (position, center, size) = (new Vector(middle.X, 0, middle.Y), new Vector((low.X + high.X) / 2, 0, (low.Y + high.Y) / 2), new Vector(high.X - low.X, 1, high.Y - low.Y));
        region.HolePolygonUnitProtoDict.Add(id, new NewHolePolygonUnitProto
        {
            position = position,
            center = center,
            size = size,
            points = [.. pond.Outline.Select(p => new Vector(p.X - middle.X, 0, p.Y - middle.Y))],
        });
        List(region, id, number, low, high);
        // Its end lies over its beginning, or a gap would show where it closes.
        var bank = pond.Outline.Concat(pond.Outline.Take(2)).Select(p => p - middle).Select(p => p * (1 - BankWidth / 2 / p.Length())).ToArray();
        id = SceneUnit.GetSceneUnitType((int)SceneUnit.SceneUnitType.RBank, region.BankUnitProtoDict.Count + 1);
        region.BankUnitProtoDict.Add(id, new NewBankUnitProto
        {
            position = position,
            center = center,
            size = size,
            width = BankWidth,
            controlPoints = [.. bank.Select(p => new Brimhold.Engine.Vector4(p.X, 0, p.Y, BankWidth))],
            controlPointsRotations = [.. bank.Select(_ => Rotation.Identity)],
        });
        List(region, id, number, low, high);
    }

    /// <summary>Each tile of the region that a thing touches shows it.</summary>
    private static void List(SceneRegionCfg region, int id, int number, Vector2 low, Vector2 high)
    {
        const int Tiles = RegionCells / TileCells;
        // The region's first tile, counted over the whole land, as the keys below are.
        int left = number % Regions * Tiles, bottom = number / Regions * Tiles;
        for (var z = Tile(low.Y, HexLand.Row, bottom); z <= Tile(high.Y, HexLand.Row, bottom); z++)
        {
            for (var x = Tile(low.X, HexLand.Column, left); x <= Tile(high.X, HexLand.Column, left); x++)
            {
                var key = Utils.MakeBitInt(x, z);
                if (!region.SceneTileProtoDict.TryGetValue(key, out var tile))
                    region.SceneTileProtoDict.Add(key, tile = new NewSceneTileProto());
                tile.units = [.. tile.units, id];
            }
        }

        // Held within the region's own tiles. If a region had 4 tiles a side, the second would
        // have 4 to 7, and a box from 3 to 5 would be listed in 4 and 5.
        static int Tile(float place, float cell, int first) => Math.Clamp((int)MathF.Floor(place / cell / TileCells), first, first + Tiles - 1);
    }

    private static int RegionAt(Vector2 at)
    {
        // Undoes HexLand.PlaceOf. The row has to come first, since it tells whether the column is
        // shifted: (17.32, 6) is row 1 and so column 2. Points outside the land count to its edge.
        var row = Math.Clamp((int)MathF.Round(at.Y / HexLand.Row), 0, Land.Size - 1);
        var column = Math.Clamp((int)MathF.Round(at.X / HexLand.Column - (row & 1) * 0.5f), 0, Land.Size - 1);
        return RegionOf(column + row * Land.Size);
    }

    /// <summary>
    /// Column of regions plus row times Regions, worked out from left to right in whole numbers.
    /// Write, Save and List take it apart again with % and /, so they have to change together.
    /// </summary>
    private static int RegionOf(int tile) => tile % Land.Size / RegionCells + tile / Land.Size / RegionCells * Regions;
}
