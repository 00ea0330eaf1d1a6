/*
 * Fills the land with places, cities first and smaller ones around them. Settle ranks the
 * provinces, gives each a city whose level depends on its rank and on cities already built, then
 * scatters the other kinds block by block. Build is the one way a place comes into being: it
 * claims tiles in land.PlaceOf, clears woods and levels ground, so earlier places limit later
 * ones. A place's number is its index in the returned list.
 */
using System;
using System.Collections.Generic;
using System.Linq;

namespace Brimhold.Lands;

/// <summary>Builds a city in each province, and around the cities all that feeds or robs them.</summary>
internal static class Settlers
{
    // Tiles between two cities, by the lesser one's level.
    private static readonly int[] room = [0, 0, 62, 105, 180, 330];

    public static List<Place> Settle(Land land)
    {
        var places = new List<Place>();
        var great = new List<(int Seat, int Level)>();
        // The sort reads all its keys before the first city is built, so the levelling of ground
        // does not disturb the ranking.
        foreach (var number in Enumerable.Range(1, land.Provinces.Count - 1).OrderByDescending(p => Greatness(land, p)))
        {
            var province = land.Provinces[number];
            // The greater a city, the more room it needs around it.
            var level = great.Count < land.Provinces.Count / 8 ? 5 : great.Count < land.Provinces.Count / 3 ? 4 : 3;
            // A city 100 tiles from one of level 3 begins at, say, 5: the lesser level is 3, which
            // asks for 105, and so it does at 4 and 3. At 2 it asks for 62, so the city ends at
            // level 2.
            while (level > 1 && great.Exists(g => Land.Distance(g.Seat, province.Seat) < room[Math.Min(level, g.Level)]))
                level--;
            great.Add((province.Seat, level));
            // Must come before Build, which adds the city at just this index.
            province.City = places.Count;
            Build(province.Seat, PlaceKind.City, level, level >= 4 ? 2 : 1);
        }
        // The order gives villages the first pick of free ground, and camps what is left.
        Scatter(PlaceKind.Village, 10, tile => Realms.Worth(land, tile) * 0.55f);
        Scatter(PlaceKind.Mine, 7, tile => land.Forms[tile] is Landform.Hills ? 0.75f : land.Heights[tile] is > 2 and < 7 ? 0.4f : 0);
        Scatter(PlaceKind.Farm, 5, tile => land.Forms[tile] is Landform.Meadow && !land.Woods[tile] ? 0.78f : land.Forms[tile] is Landform.Steppe ? 0.6f : 0);
        Scatter(PlaceKind.Sawmill, 6, tile => land.Woods[tile] ? 0.3f : 0);
        Scatter(PlaceKind.Camp, 9, tile => land.Forms[tile] is not (Landform.Marsh or Landform.Mountain) ? 0.5f : 0);
        return places;

        // One try in each block of the land, so that places neither crowd nor stand in rows.
        void Scatter(PlaceKind kind, int block, Func<int, float> chance)
        {
            // Stopping two blocks short keeps a shifted tile and its neighbours inside the land.
            for (var y = block; y < Land.Size - 2 * block; y += block)
            {
                for (var x = block; x < Land.Size - 2 * block; x += block)
                {
                    // Adding the kind to the hash's last argument gives kinds different positions,
                    // luck and levels from the same block corner.
                    var tile = x + (int)(Noise.Hash(x, y, 40 + (int)kind) * block) + (y + (int)(Noise.Hash(x, y, 50 + (int)kind) * block)) * Land.Size;
                    var luck = Noise.Hash(x, y, 60 + (int)kind);
                    if (land.Forms[tile] <= Landform.Lake || land.RiverTiles[tile] || luck >= chance(tile) || !IsFree(tile))
                        continue;
                    // Levels run from 1 to 3; a hash of 0.5 gives 1 + (int)1.495 = 2.
                    Build(tile, kind, 1 + (int)(Noise.Hash(x, y, 70 + (int)kind) * 2.99f), 0);
                }
            }
        }

        bool IsFree(int tile)
        {
            if (land.PlaceOf[tile] >= 0)
                return false;
            foreach (var step in Land.Around(tile))
            {
                if (land.PlaceOf[tile + step] >= 0)
                    return false;
            }
            return true;
        }

        void Build(int tile, PlaceKind kind, int level, int radius)
        {
            for (var dy = -radius; dy <= radius; dy++)
            {
                for (var dx = -radius; dx <= radius; dx++)
                {
                    var near = tile + dx + dy * Land.Size;
                    // Water and rivers inside a city's square keep their height and belong to no
                    // place.
                    if (land.Forms[near] <= Landform.Lake || land.RiverTiles[near])
                        continue;
                    land.PlaceOf[near] = places.Count;
                    land.Woods[near] = false;
                    // A town stands on level ground.
                    land.Heights[near] += (land.Heights[tile] - land.Heights[near]) * 0.8f;
                }
            }
            places.Add(new Place(tile, kind, level));
        }
    }

    private static float Greatness(Land land, int province)
    {
        var seat = land.Provinces[province].Seat;
        var middle = 1 - Land.Distance(seat, Land.Size / 2 + Land.Size / 2 * Land.Size) / Land.Size;
        // Nearness to the middle of the land weighs up to 1.6, more than size, which adds at most
        // 1 from 5000 tiles on.
        return Realms.Worth(land, seat) + middle * 1.6f + MathF.Min(land.Provinces[province].Tiles, 5000) / 5000f + Noise.Hash(seat, 1, 41) * 0.5f;
    }
}
