/*
 * Lays roads one after another, each as the cheapest way over the land as it then is. Join first
 * links the seats of neighbouring provinces, shortest pairs first, then ties the larger villages
 * to whatever road is near. Build marks the tiles in land.RoadTiles and clears their woods, and
 * Search reads both, so every road changes the costs for the next. Provinces, neighbours and
 * places must be ready beforehand.
 */
using System;
using System.Collections.Generic;
using System.Linq;

namespace Brimhold.Lands;

/// <summary>Joins the cities with their neighbours, and villages with the nearest road. Roads avoid climbing, cross rivers where they must, and follow older roads.</summary>
internal static class RoadBuilder
{
    private const float OnRoad = 0.45f;

    public static List<Road> Join(Land land)
    {
        var roads = new List<Road>();
        var search = new Search(land);
        var pairs = new List<(int From, int To, float Length)>();
        for (var number = 1; number < land.Provinces.Count; number++)
        {
            var seat = land.Provinces[number].Seat;
            // Roads only to the nearest neighbours leave the land some quiet corners.
            foreach (var next in land.Provinces[number].Neighbours.OrderBy(n => Land.Distance(land.Provinces[n].Seat, seat)).Take(3))
                pairs.Add((Math.Min(number, next), Math.Max(number, next), Land.Distance(land.Provinces[next].Seat, seat)));
        }
        foreach (var (from, to, length) in pairs.Distinct().OrderBy(p => p.Length).ThenBy(p => p.From).ThenBy(p => p.To))
        {
            var (start, end) = (land.Provinces[from].Seat, land.Provinces[to].Seat);
            // The last argument limits the cost: seats 50 tiles apart may spend 50 * 2.6 + 20 =
            // 150. If no way fits, the pair stays without a road.
            if (search.Find(start, end, length * 2.6f + 20) is { } way)
                Build(way, true);
        }
        foreach (var place in land.Places.Where(p => p.Kind == PlaceKind.Village && p.Level > 1))
        {
            // A village whose tile already carries a road gets a way of that single tile.
            if (search.Find(place.Tile, -1, 26) is { } way)
                Build(way, false);
        }
        return roads;

        void Build(int[] way, bool main)
        {
            foreach (var tile in way)
            {
                land.RoadTiles[tile] = true;
                land.Woods[tile] = false;
            }
            roads.Add(new Road(way, main));
        }
    }

    private sealed class Search(Land land)
    {
        private readonly float[] costs = new float[land.Heights.Length];
        private readonly int[] from = new int[land.Heights.Length];
        /// <summary>
        /// The search in which a tile was last reached. Older costs count as unset, so the big
        /// arrays need no clearing between searches.
        /// </summary>
        private readonly int[] rounds = new int[land.Heights.Length];
        private readonly PriorityQueue<int, float> queue = new();
        private int round;

        /// <param name="end">-1 for any road.</param>
        public int[]? Find(int start, int end, float most)
        {
            round++;
            queue.Clear();
            Reach(start, start, 0);
            while (queue.TryDequeue(out var tile, out var priority))
            {
                if (tile == end || (end < 0 && land.RoadTiles[tile]))
                    return Way(start, tile);
                var cost = costs[tile];
                // The queue may hold a tile several times; an entry dearer than the tile's present
                // cost is outdated. The small margin allows for rounding.
                if (priority > cost + Rest(tile) + 0.001f)
                    continue;
                foreach (var step in Land.Around(tile))
                {
                    var next = tile + step;
                    if (land.Forms[next] <= Landform.Lake)
                        continue;
                    var climb = MathF.Abs(land.Heights[next] - land.Heights[tile]);
                    // The low price needs a road under both tiles, so getting onto a road still
                    // costs full. Off the road, a climb of 0.1 into a river costs 1 + 0.9 + 5 =
                    // 6.9.
                    var own = land.RoadTiles[next] && land.RoadTiles[tile] ? OnRoad
                        : 1 + climb * 9 + (land.RiverTiles[next] ? 5 : 0) + (land.Forms[next] == Landform.Mountain ? 2 : 0) + (land.Woods[next] ? 0.3f : 0);
                    if (cost + own <= most && (rounds[next] != round || cost + own < costs[next]))
                        Reach(next, tile, cost + own);
                }
            }
            return null;

            // A guess at the remaining cost that steers the search towards the end. It must not
            // exceed the true cost, or a dearer way could win: ten tiles count as 4.05, while ten
            // steps on a road cost 4.5. Without a fixed end it is 0.
            float Rest(int tile) => end < 0 ? 0 : Land.Distance(tile, end) * OnRoad * 0.9f;

            void Reach(int tile, int before, float cost)
            {
                rounds[tile] = round;
                costs[tile] = cost;
                from[tile] = before;
                queue.Enqueue(tile, cost + Rest(tile));
            }
        }

        private int[] Way(int start, int end)
        {
            var way = new List<int> { end };
            // Follows the stored steps back to the start, whose own predecessor is itself.
            while (way[^1] != start)
                way.Add(from[way[^1]]);
            way.Reverse();
            return [.. way];
        }
    }
}
