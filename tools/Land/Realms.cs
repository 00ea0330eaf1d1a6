/*
 * Splits the ground into provinces around chosen seats, then lets alliances grow over them. Divide
 * picks the seats and spreads outwards from all of them at once, filling ProvinceOf, tile counts
 * and neighbours. Share comes later: it ranks capitals by the level of their cities, so the cities
 * must have been built and land.Provinces and land.Places filled in between. Worth rates a tile as
 * a building site and serves the settling code too.
 */
using System;
using System.Collections.Generic;
using System.Linq;

namespace Brimhold.Lands;

/// <summary>Divides the land into provinces, which end at rivers and ridges, and gives some of them to the three alliances.</summary>
internal static class Realms
{
    public const int Alliances = 3;
    private const int Distance = 46;
    private const int Smallest = 120;

    public static List<Province> Divide(Land land)
    {
        // Number 0 means no province, both here and in ProvinceOf, so an entry without a seat
        // holds its place and real provinces count from 1. ProvinceOf must be all 0 on entry.
        var provinces = new List<Province> { new() { Seat = -1 } };
        var queue = new PriorityQueue<(int Tile, int Province), float>();
        var reached = new float[land.Heights.Length];
        Array.Fill(reached, float.MaxValue);
        foreach (var seat in Seats(land))
        {
            queue.Enqueue((seat, provinces.Count), 0);
            reached[seat] = 0;
            provinces.Add(new Province { Seat = seat });
        }
        while (queue.TryDequeue(out var from, out var way))
        {
            // A tile can be queued several times as cheaper ways turn up. The first entry taken
            // out is the cheapest and settles the owner; later ones are stale.
            if (land.ProvinceOf[from.Tile] != 0)
                continue;
            land.ProvinceOf[from.Tile] = (ushort)from.Province;
            provinces[from.Province].Tiles++;
            foreach (var step in Land.Around(from.Tile))
            {
                var next = from.Tile + step;
                if (land.Forms[next] == Landform.Sea || land.ProvinceOf[next] != 0)
                    continue;
                var climb = MathF.Abs(land.Heights[next] - land.Heights[from.Tile]);
                // A flat step costs 1, while a step onto a river tile with a climb of 0.1 costs 1
                // + 0.7 + 16 = 17.7. Seats on either side therefore reach their own bank long
                // before they cross, and the border settles on the river.
                var cost = way + 1 + climb * 7 + (land.RiverTiles[next] ? 16 : 0) + (land.Forms[next] == Landform.Lake ? 3 : 0);
                if (cost >= reached[next])
                    continue;
                reached[next] = cost;
                queue.Enqueue((next, from.Province), cost);
            }
        }
        // Neighbours can be gathered only now that every tile has its final owner. Number 0 is
        // left out, so sea is nobody's neighbour here.
        for (var tile = 0; tile < land.Heights.Length; tile++)
        {
            if (land.ProvinceOf[tile] is var own and > 0)
            {
                foreach (var step in Land.Around(tile))
                {
                    if (land.ProvinceOf[tile + step] is var other and > 0 && other != own)
                        provinces[own].Neighbours.Add(other);
                }
            }
        }
        return provinces;
    }

    /// <summary>Where cities will stand: on good ground, near water, not too near each other. Each island of some size has one.</summary>
    private static List<int> Seats(Land land)
    {
        const int Block = 8;
        var sites = new List<(int Tile, float Worth)>();
        for (var y = Block; y < Land.Size - Block; y += Block)
        {
            for (var x = Block; x < Land.Size - Block; x += Block)
            {
                // One try in each block, moved by a hash of the block's corner instead of a random
                // number, so that a run gives the same sites again.
                var tile = x + (int)(Noise.Hash(x, y, 30) * Block) + (y + (int)(Noise.Hash(x, y, 31) * Block)) * Land.Size;
                if (Worth(land, tile) is var worth and > 0)
                    sites.Add((tile, worth));
            }
        }
        var seats = new List<int>();
        // Best sites come first and push out worse ones within Distance of them; the tile number
        // settles ties, so the order is fixed.
        foreach (var (tile, _) in sites.OrderByDescending(s => s.Worth).ThenBy(s => s.Tile))
        {
            if (seats.TrueForAll(s => Land.Distance(s, tile) > Distance))
                seats.Add(tile);
        }
        return seats;
    }

    /// <summary>0 where no town can stand.</summary>
    public static float Worth(Land land, int tile)
    {
        var worth = land.Forms[tile] switch
        {
            Landform.Meadow => 1f,
            Landform.Steppe => 0.8f,
            Landform.Beach => 0.7f,
            Landform.Tundra or Landform.Hills => 0.6f,
            Landform.Desert or Landform.Snow => 0.5f,
            _ => 0f,
        };
        if (worth == 0 || land.RiverTiles[tile])
            return 0;
        var (water, flat) = (false, 0f);
        // Looks at the 7 by 7 tiles around. Water touching the tile rules it out, water or a river
        // two or three tiles off is a gain. The test relies on water forms standing first in
        // Landform, up to Lake.
        for (var dy = -3; dy <= 3; dy++)
        {
            for (var dx = -3; dx <= 3; dx++)
            {
                var near = tile + dx + dy * Land.Size;
                if ((uint)near >= land.Heights.Length)
                    return 0;
                var isWater = land.Forms[near] <= Landform.Lake;
                if (isWater && Math.Max(Math.Abs(dx), Math.Abs(dy)) < 2)
                    return 0;
                water |= isWater || land.RiverTiles[near];
                flat = MathF.Max(flat, MathF.Abs(land.Heights[near] - land.Heights[tile]));
            }
        }
        // Meadow near a river with a greatest height difference of 0.4 gets 1 + 0.9 - 0.2 = 1.7,
        // plus the hash's part. The floor of 0.01 keeps a poor site apart from 0, which means
        // impossible.
        return MathF.Max(0.01f, worth + (water ? 0.9f : 0) - flat * 0.5f + Noise.Hash(tile, 0, 32) * 0.3f);
    }

    /// <summary>Each alliance begins at its capital and takes the nearest provinces; wild land stays between them.</summary>
    public static void Share(Land land)
    {
        var capitals = Capitals(land);
        var frontiers = capitals.Select(c => new PriorityQueue<int, float>([(c, 0f)])).ToArray();
        // Counts rounds, and an alliance takes at most one province in a round: with 100 provinces
        // there are 20 rounds, so three alliances hold up to 60.
        var share = (land.Provinces.Count - 1) * 0.2f;
        for (var round = 0; round < share; round++)
        {
            for (var alliance = 0; alliance < capitals.Count; alliance++)
            {
                // A province may wait in several frontiers, or twice in one, so those already
                // taken are skipped until a free one is found. An empty frontier simply ends that
                // alliance's growth.
                while (frontiers[alliance].TryDequeue(out var number, out _))
                {
                    var province = land.Provinces[number];
                    if (province.Alliance != 0)
                        continue;
                    province.Alliance = alliance + 1;
                    // Distance is measured from the capital, not from the province just taken,
                    // which keeps the realm compact; the hash stretches it by 0.8 to 1.2 for an
                    // uneven outline.
                    foreach (var next in province.Neighbours.Order())
                        frontiers[alliance].Enqueue(next, Land.Distance(land.Provinces[next].Seat, land.Provinces[capitals[alliance]].Seat) * (0.8f + 0.4f * Noise.Hash(next, alliance, 33)));
                    break;
                }
            }
        }
    }

    /// <summary>The greatest cities that lie far from each other.</summary>
    private static List<int> Capitals(Land land)
    {
        var capitals = new List<int>();
        foreach (var number in Enumerable.Range(1, land.Provinces.Count - 1)
            .Where(p => land.Provinces[p].City >= 0)
            .OrderByDescending(p => land.Places[land.Provinces[p].City].Level).ThenBy(p => p))
        {
            // May yield fewer than three capitals if the cities lie too close together; Share
            // works with as many as it gets.
            if (capitals.Count < Alliances && capitals.TrueForAll(c => Land.Distance(land.Provinces[c].Seat, land.Provinces[number].Seat) > Land.Size * 0.3f))
                capitals.Add(number);
        }
        return capitals;
    }
}
