/*
 * Times NpcAIManager's search for a way against PlainGrid, a textbook A* over the same 80 by 80
 * map. Run enters a hundred buildings in both maps, checks once that both find a way for each pair
 * in Ways, and only then has Measure time the two over all the pairs. The two maps agree only as
 * long as each blocked cell is entered in both.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.City;
using Quarn.Runtime.Driving.AStar;

namespace Brimhold.Bench;

/// <summary>Ways through a city with a hundred buildings, against an A* over the same nodes as one writes it with a queue and sets by cell.</summary>
public static class CityBench
{
    private const int Size = 80, Building = 4, Between = 8;

    private static readonly (int X, int Z, int ToX, int ToZ)[] Ways = [(0, 0, 79, 79), (79, 0, 0, 79), (0, 40, 79, 41), (40, 0, 39, 79), (8, 8, 47, 24), (70, 70, 16, 56)];

    public static void Run()
    {
        var people = NpcAIManager.Instance;
        var cells = new Dictionary<int, int>();
        for (var i = 0; i < Size * Size; i++)
            cells.Add(i, 0);
        people.Init(null, new() { [1] = cells }, Size, Size);
        people.InitMapData(cells, 2, Vector3.Zero);
        var plain = new PlainGrid(Size);
        for (var building = 0; building < 100; building++)
        {
            // Buildings are 4 wide, stand 8 apart and are shifted by -1, 0 or 1, so x and z stay
            // within 1 to 78 and the rim of the map is free. Building 25, cell 6, for example,
            // blocks x = 40 + 2 + 1 + 2 = 45 and z = 16 + 2 + 0 + 1 = 19.
            for (var cell = 0; cell < Building * Building; cell++)
            {
                // In rows, but each a little out of line.
                var x = building % 10 * Between + 2 + building / 10 % 3 - 1 + cell % Building;
                var z = building / 10 * Between + 2 + building % 3 - 1 + cell / Building;
                people.RefreshTileData(x, z, (int)BlockType.Building, 0);
                plain.Nodes[x + z * Size].Walkable = false;
            }
        }
        // Untimed: a search that gives up early would make the ratio meaningless, so a missing way
        // stops the run here.
        foreach (var (x, z, toX, toZ) in Ways)
        {
            var ours = people.FindPath(x, z, toX, toZ);
            var length = plain.Find(x + z * Size, toX + toZ * Size);
            if (ours is null || length == 0)
                throw new InvalidOperationException($"There is no way from {x}, {z}");
        }
        Measure.Ratio("City, a way between a hundred buildings", () =>
        {
            foreach (var (x, z, toX, toZ) in Ways)
                people.FindPath(x, z, toX, toZ);
        }, () =>
        {
            foreach (var (x, z, toX, toZ) in Ways)
                plain.Find(x + z * Size, toX + toZ * Size);
        });
        people.Dispose();
    }

    /// <summary>What it found is given as places, too.</summary>
    private sealed class PlainGrid(int size)
    {
        private readonly int[] cost = new int[size * size], from = new int[size * size];
        private readonly bool[] isClosed = new bool[size * size];
        private readonly PriorityQueue<int, int> open = new();

        public readonly Dictionary<int, Node> Nodes =
            Enumerable.Range(0, size * size).ToDictionary(i => i, i => new Node((short)(i % size), (short)(i / size), true, size) { TerrainCost = 10 });

        /// <summary>
        /// Gives the number of cells after the start, and 0 both when there is no way and when
        /// start and goal are the same. What from holds of earlier searches may stay, since a
        /// cell's from is written together with its cost and Trace follows only such cells.
        /// </summary>
        public int Find(int start, int goal)
        {
            Array.Fill(cost, int.MaxValue);
            Array.Clear(isClosed);
            open.Clear();
            cost[start] = 0;
            open.Enqueue(start, 0);
            while (open.TryDequeue(out var at, out _))
            {
                if (at == goal)
                    return Trace(start, goal).Count;
                // A cell is queued again when a cheaper way to it turns up; the dearer entries
                // come out later and are dropped here.
                if (isClosed[at])
                    continue;
                isClosed[at] = true;
                int x = at % size, z = at / size;
                for (var toZ = Math.Max(z - 1, 0); toZ <= Math.Min(z + 1, size - 1); toZ++)
                {
                    for (var toX = Math.Max(x - 1, 0); toX <= Math.Min(x + 1, size - 1); toX++)
                    {
                        var next = toX + toZ * size;
                        if (isClosed[next] || !Nodes.TryGetValue(next, out var node) || !node.Walkable)
                            continue;
                        var way = cost[at] + (toX == x || toZ == z ? 10 : 14) * node.TerrainCost / 10;
                        if (way >= cost[next])
                            continue;
                        (cost[next], from[next]) = (way, at);
                        int right = Math.Abs(toX - goal % size), up = Math.Abs(toZ - goal / size);
                        // The estimate takes diagonal steps first: 3 across and 1 up give 10 * 3 +
                        // 4 * 1 = 34, one step of 14 and two of 10. With a TerrainCost of 10 it
                        // never exceeds the real cost, so the way found is a shortest one.
                        open.Enqueue(next, way + 10 * Math.Max(right, up) + 4 * Math.Min(right, up));
                    }
                }
            }
            return 0;
        }

        private List<Vector3> Trace(int start, int goal)
        {
            var way = new List<Vector3>();
            // Walks back from the goal, so the list has to be reversed. Cell 81 is x 1, z 1 and
            // becomes the place (3, 0, 3), the middle of a cell 2 wide.
            for (var at = goal; at != start; at = from[at])
                way.Add(new Vector3((at % size + 0.5f) * 2, 0, (at / size + 0.5f) * 2));
            way.Reverse();
            return way;
        }
    }
}
