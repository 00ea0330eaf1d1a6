using System;
using System.Collections.Generic;
using Quarn.Runtime.Driving.AStar;

namespace Brimhold.Bench;

/// <summary>
/// Searches that visit a whole map, per visited node, on a map of 64 times the size against a small one.
/// Only the memory caches may tell the two apart: whether a node is open or closed must not be looked for.
/// </summary>
public static class AStarBench
{
    private const short Small = 64;
    private const int Times = 8;

    public static void Run()
    {
        var small = new Maze(Small);
        var large = new Maze(Small * Times);
        Measure.Ratio("AStar, a node of the large map", large.Search, () =>
        {
            for (var i = 0; i < Times * Times; i++)
                small.Search();
        }, 5);
        Measure.Ratio("AStarAlgorithm, a point of the large grid", large.SearchGrid, () =>
        {
            for (var i = 0; i < Times * Times; i++)
                small.SearchGrid();
        }, 5);
    }

    /// <summary>Open ground whose far corner is walled in.</summary>
    private sealed class Maze
    {
        private readonly int size;
        private readonly Dictionary<int, Node> nodes = [];
        private readonly Map2D<AStarPoint> grid;

        public Maze(int size)
        {
            this.size = size;
            grid = new Map2D<AStarPoint>(size, size);
            for (var y = 0; y < size; y++)
            {
                for (var x = 0; x < size; x++)
                {
                    var wall = Math.Min(x, y) == size - 2;
                    nodes[x + y * size] = new Node((short)x, (short)y, !wall, size) { TerrainCost = 10 };
                    grid.SetBostacle(x, y, wall);
                }
            }
        }

        public void Search()
        {
            if (AStar.Instance.FindPath(nodes, nodes[0], nodes[size * size - 1], size, size) != null)
                throw new InvalidOperationException("There is no way into the corner");
        }

        public void SearchGrid()
        {
            if (AStarAlgorithm.Instance.FindPath(grid[0, 0]!, grid[size - 1, size - 1]!, grid)!.Count != 1)
                throw new InvalidOperationException("There is no way into the corner");
        }
    }
}
