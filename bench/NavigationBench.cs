/*
 * Compares the engine's path finding with a plain A* over the same triangles. Map makes a field
 * with walls and holes, from which Run builds both the engine's NavMesh and a Graph of triangle
 * centres. Run then collects random pairs of places between which the engine finds a complete
 * path, and times both searches over all of them. The random sources have fixed seeds, so each run
 * gets the same map and the same pairs.
 */
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Bench;

/// <summary>Ways over a map of 10,000 triangles, beside a plain A* from centre to centre of the same triangles, which finds no corners.</summary>
public static class NavigationBench
{
    private const int Fields = 84;

    public static void Run()
    {
        using var host = new EngineHost(new HostOptions { Graphics = false });
        var (corners, triangles) = Map();
        var mesh = new NavMesh(corners, triangles);
        Navigation.Add(mesh);
        var graph = new Graph(corners, triangles);
        var random = new RandomSource(2);
        var ways = new List<(Vector3 From, Vector3 To)>();
        // The plain search gets its triangles for nothing.
        var ends = new List<(int From, int To)>();
        var path = new NavPath();
        // Places may fall into a hole or be cut off from each other. Such pairs are dropped and
        // drawn anew until there are 100.
        while (ways.Count < 100)
        {
            Vector3 from = Place(), to = Place();
            if (!Navigation.FindPath(from, to, path, 0.1f) || !path.IsComplete)
                continue;
            ways.Add((from, to));
            ends.Add((graph.Nearest(from), graph.Nearest(to)));
        }
        Measure.Ratio($"{ways.Count} paths over {triangles.Length / 3} triangles, against A* over their graph",
            () =>
            {
                foreach (var (from, to) in ways)
                    Navigation.FindPath(from, to, path, 0.1f);
            },
            () =>
            {
                foreach (var (from, to) in ends)
                    graph.Search(from, to);
            });

        Vector3 Place() => new(random.Range(0f, Fields), 0, random.Range(0f, Fields));
    }

    /// <summary>A field of squares, two triangles each, with walls that leave gaps.</summary>
    private static (Vector3[], int[]) Map()
    {
        var random = new RandomSource(1);
        var corners = new Vector3[(Fields + 1) * (Fields + 1)];
        // Corners lie row by row, 85 to a row. Neighbours are 1 apart and shift by at most 0.2
        // each, so they stay at least 0.6 apart and no square folds over.
        for (var i = 0; i < corners.Length; i++)
            corners[i] = new Vector3(i % (Fields + 1) + random.Range(-0.2f, 0.2f), 0, i / (Fields + 1) + random.Range(-0.2f, 0.2f));
        var triangles = new List<int>();
        for (var z = 0; z < Fields; z++)
        {
            for (var x = 0; x < Fields; x++)
            {
                // A square in a wall line is left out in 82 of 100 cases, and any square that
                // passes this in another 12 of 100. Of the 14,112 possible triangles roughly three
                // quarters remain.
                if ((x % 12 == 5 || z % 14 == 6) && random.Range(0, 100) < 82 || random.Range(0, 100) < 12)
                    continue;
                var a = z * (Fields + 1) + x;
                // For x = 2, z = 1 this gives 87, 172, 173 and 87, 173, 88. Both triangles turn
                // the same way, so they run along their common side in opposite directions, which
                // Graph relies on.
                triangles.AddRange([a, a + Fields + 1, a + Fields + 2, a, a + Fields + 2, a + 1]);
            }
        }
        return (corners, triangles.ToArray());
    }

    /// <summary>The textbook's search, with the runtime's priority queue.</summary>
    private sealed class Graph
    {
        private readonly Vector3[] centres;
        private readonly List<int>[] neighbours;
        private readonly float[] walked;
        /// <summary>
        /// The number of the search that last reached a triangle. An entry of walked counts only if
        /// this equals the current search, which saves clearing both arrays each time.
        /// </summary>
        private readonly int[] seen;
        private readonly PriorityQueue<int, float> open = new();
        private int search;

        public Graph(Vector3[] corners, int[] triangles)
        {
            var count = triangles.Length / 3;
            (centres, neighbours, walked, seen) = (new Vector3[count], new List<int>[count], new float[count], new int[count]);
            var sides = new Dictionary<(int, int), int>();
            for (var i = 0; i < count; i++)
            {
                neighbours[i] = [];
                centres[i] = (corners[triangles[i * 3]] + corners[triangles[i * 3 + 1]] + corners[triangles[i * 3 + 2]]) / 3;
                for (var side = 0; side < 3; side++)
                {
                    var (a, b) = (triangles[i * 3 + side], triangles[i * 3 + (side + 1) % 3]);
                    // A neighbour has entered the common side in the opposite direction, so the
                    // lookup is for (b, a). If it is there, the two are linked both ways and the
                    // entry goes; otherwise the side waits for its neighbour. Sides still waiting
                    // at the end are borders.
                    if (!sides.Remove((b, a), out var other))
                    {
                        sides[(a, b)] = i;
                        continue;
                    }
                    neighbours[i].Add(other);
                    neighbours[other].Add(i);
                }
            }
        }

        public int Nearest(Vector3 place)
        {
            var best = 0;
            for (var i = 1; i < centres.Length; i++)
            {
                // Compares squared distances, which give the same order without a root. Of equally
                // near centres the first one wins.
                if ((centres[i] - place).SqrLength < (centres[best] - place).SqrLength)
                    best = i;
            }
            return best;
        }

        public float Search(int from, int to)
        {
            search++;
            open.Clear();
            open.Enqueue(from, 0);
            (seen[from], walked[from]) = (search, 0);
            while (open.TryDequeue(out var at, out _))
            {
                // The straight distance used as the estimate is never longer than the way over the
                // centres, so the target's first time out of the queue has the shortest way.
                if (at == to)
                    return walked[at];
                foreach (var next in neighbours[at])
                {
                    var way = walked[at] + Vector3.Distance(centres[at], centres[next]);
                    if (seen[next] == search && walked[next] <= way)
                        continue;
                    (seen[next], walked[next]) = (search, way);
                    // A triangle reached again by a shorter way is queued a second time, as the
                    // queue can't change a priority. The older entry comes out later and finds
                    // nothing to improve.
                    open.Enqueue(next, way + Vector3.Distance(centres[next], centres[to]));
                }
            }
            // The queue ran empty, so no chain of neighbours leads to the target.
            return float.PositiveInfinity;
        }
    }
}
