/*
 * Tests way finding over nav meshes, first with flat meshes made by hand and then with meshes that
 * a LocalNavMeshBuilder makes from the boxes and drawn meshes standing about. Grid and Ground set
 * up such a world, Navigation.FindPath writes its answer into the one shared path, and the asserts
 * read its corners. Grid registers its mesh in Navigation, which is static, so the test that goes
 * through many maps takes each one out again before the next. The random tests judge the result by
 * a plainer reckoning: Shortest for lengths and RoomTo for free ground.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using Xunit;

namespace Brimhold.Engine.Tests;

public sealed class NavigationTests : IDisposable
{
    private readonly Stage stage = new();
    /// <summary>
    /// FindPath fills this object anew with each call, so corners that are needed after the next
    /// search have to be copied first, as Way does.
    /// </summary>
    private readonly NavPath path = new();

    public void Dispose() => stage.Dispose();

    private static BoxCollider Box(Vector3 position, Vector3 size, float turn = 0)
    {
        var box = new GameObject("Box").AddComponent<BoxCollider>();
        box.Transform.Position = position;
        box.Transform.Rotation = Quaternion.Euler(0, turn, 0);
        box.Size = size;
        return box;
    }

    /// <summary>
    /// The box is 1 high with its middle at -0.5, so the ground lies at y = 0. The builder gets the
    /// width and depth of the box, and its height of 20 takes in what the tests put on top.
    /// </summary>
    private static LocalNavMeshBuilder Ground(float width = 20, float depth = 20)
    {
        Box(new Vector3(0, -0.5f, 0), new Vector3(width, 1, depth));
        var builder = new GameObject("Builder").AddComponent<LocalNavMeshBuilder>();
        builder.Size = new Vector3(width, 20, depth);
        return builder;
    }

    /// <summary>
    /// Pairs each corner with the one after it; a way of one corner or none has no pairs and so the
    /// length 0.
    /// </summary>
    private static float Length(IReadOnlyList<Vector3> corners) => corners.Zip(corners.Skip(1), Vector3.Distance).Sum();

    /// <summary>A square of n x n fields of two triangles each; a field is left out where the map has a mark.</summary>
    private static NavMesh Grid(params string[] map)
    {
        var corners = new List<Vector3>();
        var triangles = new List<int>();
        for (var z = 0; z < map.Length; z++)
        {
            for (var x = 0; x < map[z].Length; x++)
            {
                // Rows are written as seen from above with the greatest z first: of six rows, z =
                // 0 reads map[5], the last one.
                if (map[map.Length - 1 - z][x] == '#')
                    continue;
                var first = corners.Count;
                // Neighbouring fields don't share corners by index, each brings its own four. A
                // way over several fields therefore needs the NavMesh to join edges that lie at
                // the same place.
                corners.AddRange([new(x, 0, z), new(x, 0, z + 1), new(x + 1, 0, z + 1), new(x + 1, 0, z)]);
                triangles.AddRange([first, first + 1, first + 2, first, first + 2, first + 3]);
            }
        }
        var mesh = new NavMesh(corners.ToArray(), triangles.ToArray());
        Navigation.Add(mesh);
        return mesh;
    }

    [Fact]
    public void AWayTurnsOnlyWhereItMust()
    {
        Grid(
            ".....",
            ".###.",
            ".#.#.",
            ".#.#.",
            "...#.",
            ".###.");
        // The start is in the pocket between the walls, which opens only at z = 1. The way bends
        // at (2, 2) and (1, 2) under the left wall, then at (1, 5) and (4, 5) over the top, and
        // has no corner where it merely crosses from field to field.
        Assert.True(Navigation.FindPath(new(2.5f, 0, 3.5f), new(4.5f, 0, 0.5f), path));
        Assert.True(path.IsComplete);
        Assert.Equal([new(2.5f, 0, 3.5f), new(2, 0, 2), new(1, 0, 2), new(1, 0, 5), new(4, 0, 5), new(4.5f, 0, 0.5f)], path.Corners);

        // Straight over many triangles.
        Assert.True(Navigation.FindPath(new(0.2f, 0, 5.1f), new(4.7f, 0, 5.8f), path));
        Assert.Equal([new(0.2f, 0, 5.1f), new(4.7f, 0, 5.8f)], path.Corners);
        // Start and goal in one place give one corner, not two equal ones.
        Assert.True(Navigation.FindPath(new(0.2f, 0, 5.1f), new(0.2f, 0, 5.1f), path));
        Assert.Single(path.Corners);
        // Without ground near the goal, or with a goal that is no number, the answer is false
        // rather than a partial way, and the corners of the earlier search are gone afterwards.
        Assert.False(Navigation.FindPath(new(0.5f, 0, 0.5f), new(0.5f, 0, 40), path));
        Assert.False(Navigation.FindPath(new(0.5f, 0, 0.5f), new(float.NaN, 0, 1), path));
        Assert.Empty(path.Corners);
    }

    [Fact]
    public void AWayToWhereNobodyCanGoEndsNearIt()
    {
        Grid(
            "..#..",
            "..#..");
        // True means that there is a way to follow, not that it arrives. The walls of column 2
        // part the map, so the way stops at (2, 1.5), the reachable point nearest to the goal.
        Assert.True(Navigation.FindPath(new(0.5f, 0, 0.5f), new(4.5f, 0, 1.5f), path));
        Assert.False(path.IsComplete);
        Assert.Equal(new Vector3(2, 0, 1.5f), path.Corners[^1]);
    }

    /// <summary>Ways over random maps are as long as the shortest ones between all corners that see each other, or nearly so.</summary>
    [Fact]
    public void WaysAreNearlyTheShortest()
    {
        var random = new RandomSource(5);
        for (var round = 0; round < 20; round++)
        {
            var map = new string[12];
            // The outermost fields are free whatever the dice say, which keeps a way open between
            // the two opposite corners; inside, about three fields in ten become walls.
            for (var z = 0; z < map.Length; z++)
                map[z] = new string([.. Enumerable.Range(0, 12).Select(x => x is 0 or 11 || z is 0 or 11 || random.Range(0, 100) > 30 ? '.' : '#')]);
            var mesh = Grid(map);
            bool IsFree(float x, float z) => x is >= 0 and < 12 && z is >= 0 and < 12 && map[11 - (int)z][(int)x] == '.';
            Vector3 from = new(0.5f, 0, 0.5f), to = new(11.5f, 0, 11.5f);
            Assert.True(Navigation.FindPath(from, to, path));
            Assert.True(path.IsComplete);
            for (var i = 1; i < path.Corners.Count; i++)
            {
                for (var t = 0.01f; t < 1; t += 0.02f)
                {
                    var at = Vector3.Lerp(path.Corners[i - 1], path.Corners[i], t);
                    // A way may run exactly along a wall or through its corner, where rounding
                    // could pick the wrong field. So it is enough that one of four points 0.001
                    // away on each axis lies on a free field.
                    Assert.True(new[] { -0.001f, 0.001f }.Any(dx => new[] { -0.001f, 0.001f }.Any(dz => IsFree(at.x + dx, at.z + dz))), $"{at} is in a wall");
                }
            }
            // No way can be shorter than the straight line, about 15.56 here. Up to 12 in 100
            // above the shortest is allowed, since the search needn't find the very best way.
            Assert.InRange(Length(path.Corners), Vector3.Distance(from, to) - 0.001f, Shortest(mesh, map, from, to) * 1.12f);
            // All maps cover the same 12 x 12 fields, so a mesh left behind would offer ground
            // where the next map has walls.
            Navigation.Remove(mesh);
        }
    }

    /// <summary>
    /// Dijkstra's search over point 0 (from), point 1 (to) and the grid corners, where two points
    /// are joined if one sees the other over the mesh. Corners are enough because a shortest way
    /// round walls bends only at them. It ends when point 1 is done.
    /// </summary>
    private static float Shortest(NavMesh mesh, string[] map, Vector3 from, Vector3 to)
    {
        var points = new List<Vector3> { from, to };
        for (var x = 0; x <= 12; x++)
        {
            for (var z = 0; z <= 12; z++)
            {
                // Where two walls touch at a corner there is no way through.
                bool a = IsWall(x - 1, z - 1), b = IsWall(x, z - 1), c = IsWall(x - 1, z), d = IsWall(x, z);
                if (!(a && d && !b && !c) && !(b && c && !a && !d))
                    points.Add(new Vector3(x, 0, z));
            }
        }
        var lengths = points.Select(_ => float.PositiveInfinity).ToArray();
        var done = new bool[points.Count];
        lengths[0] = 0;
        while (!done[1])
        {
            var next = Enumerable.Range(0, points.Count).Where(i => !done[i]).MinBy(i => lengths[i]);
            done[next] = true;
            // A corner with walls on all four sides isn't on the mesh; its place is none, and the
            // loop below then gives it no neighbours.
            var place = mesh.Find(points[next], 0.01f);
            for (var i = 0; i < points.Count && !place.IsNone; i++)
            {
                var length = lengths[next] + Vector3.Distance(points[next], points[i]);
                if (!done[i] && length < lengths[i] && mesh.Sees(place, points[i]))
                    lengths[i] = length;
            }
        }
        return lengths[1];

        // Everything outside the map counts as wall, so corners on the rim can be judged by four
        // fields like the others.
        bool IsWall(int x, int z) => x is < 0 or > 11 || z is < 0 or > 11 || map[11 - z][x] == '#';
    }

    [Fact]
    public void ABuilderFindsTheGroundRoundWallsUnderBridgesAndUpRamps()
    {
        var builder = Ground();
        Box(new Vector3(0, 1, 2), new Vector3(8, 2, 0.3f));
        var wayRound = Way(new(0, 0, 0), new(0, 0, 4));
        Assert.InRange(Length(wayRound), 9.5f, 10.8f);        // 2 x (4.4 and 2.15 across) at least
        // The wall ends at x = 4 and -4, and the bends must lie 0.2 to 1.2 beyond those ends.
        Assert.All(wayRound.Skip(1).SkipLast(1), c => Assert.InRange(MathF.Abs(c.x), 4.2f, 5.2f));

        // A turned wall is met as straight as a straight one.
        Box(new Vector3(0, 1, -5), new Vector3(8, 2, 0.3f), 30);
        var wayAlong = Way(new(-2, 0, -7), new(2, 0, -3));
        Assert.InRange(Length(wayAlong), 10, 11.2f);
        // The straight line would be 5.7 long, but the wall is across it. With three to five
        // corners the slanting side can't have been followed in many little steps.
        Assert.InRange(wayAlong.Count, 3, 5);

        // A slab 2.5 above the ground: one can go below it, and over a ramp on top of it.
        Box(new Vector3(7, 2.6f, 0), new Vector3(4, 0.2f, 8));
        var ramp = Box(new Vector3(7, 1.3f, -6.1f), new Vector3(3, 0.2f, 5));
        // This replaces the rotation set by Box. The middle of the ramp then rises from 1.3 - 2.5
        // x sin 30 = 0.05 to 2.55, where it meets the slab's edge at z = -4.
        ramp.Transform.Rotation = Quaternion.Euler(-30, 0, 0);
        // The straight distance is 5.4, so this way goes below the slab, while the goal on top, at
        // y = 2.7, needs the detour over the ramp and is more than 12 away.
        Assert.InRange(Length(Way(new(4, 0, 1), new(9.4f, 0, 1))), 5.3f, 5.5f);
        var up = Way(new(4, 0, 1), new(7, 2.7f, 1));
        Assert.Equal(2.7f, up[^1].y, 0.1f);
        Assert.True(Length(up) > 12);

        IReadOnlyList<Vector3> Way(Vector3 from, Vector3 to)
        {
            // Boxes were added since the last build, and the mesh knows nothing of them until it
            // is built again.
            builder.Rebuild();
            Assert.True(Navigation.FindPath(from, to, path));
            Assert.True(path.IsComplete);
            return path.Corners.ToArray();
        }
    }

    /// <summary>Whatever stands around: where there is room for the walker there is ground, and where there isn't there is none.</summary>
    [Fact]
    public void GroundIsWhereThereIsRoom()
    {
        var random = new RandomSource(3);
        var builder = Ground(30, 30);
        var boxes = new List<BoxCollider>();
        for (var round = 0; round < 8; round++)
        {
            // Boxes pile up from round to round, 8 in the first and 64 in the last, so the ground
            // gets more and more crowded.
            for (var i = 0; i < 8; i++)
                boxes.Add(Box(new(random.Range(-14f, 14f), 0.5f, random.Range(-14f, 14f)), new(random.Range(0.2f, 5f), 2, random.Range(0.2f, 5f)), random.Range(0f, 90f)));
            builder.Rebuild();
            for (var i = 0; i < 2000; i++)
            {
                // Points stay at least 1 inside the ground's rim at 15, so that only boxes can
                // take the ground away.
                var at = new Vector3(random.Range(-14f, 14f), 0, random.Range(-14f, 14f));
                var room = boxes.Min(b => RoomTo(b, at));
                var isGround = !builder.Mesh!.Find(at, 0.01f).IsNone;
                // Nearer than 0.2 to a box there must be no ground, and from 0.85 on there must be
                // some. In between either answer passes, which leaves space for the coarseness of
                // the mesh.
                Assert.True(isGround ? room > 0.2f : room < 0.85f, $"{at} is {(isGround ? "" : "no ")}ground, {room} from a box");
            }
        }

        static float RoomTo(BoxCollider box, Vector3 at)
        {
            // In the box's own space its turn is gone, and as nothing is scaled, lengths stay the
            // same. Inside the box both parts are 0; off a corner they are the two sides of a
            // right triangle.
            var local = box.Transform.InverseTransformPoint(at);
            return new Vector2(MathF.Max(0, MathF.Abs(local.x) - box.Size.x / 2), MathF.Max(0, MathF.Abs(local.z) - box.Size.z / 2)).Length;
        }
    }

    [Fact]
    public void DrawnMeshesCountUnlessTheirLayerOrAFigureHasThem()
    {
        var builder = Ground();
        Assert.True(builder.Mesh!.Sees(builder.Mesh.Find(default, 1), new Vector3(0, 0, 8)));
        // The wall has a filter and a renderer but no collider, so it can block the view only as a
        // drawn mesh.
        var wall = new GameObject("Wall", typeof(MeshFilter), typeof(MeshRenderer));
        var mesh = new Mesh();
        mesh.SetPositions([new(-3, 0, 4), new(-3, 2, 4), new(3, 2, 4), new(3, 0, 4)]);
        mesh.SetTriangles([0, 1, 2, 0, 2, 3]);
        wall.GetComponent<MeshFilter>()!.Mesh = mesh;
        // Still true, because the new wall counts only from the next Rebuild on.
        Assert.True(Sees());
        builder.Rebuild();
        Assert.False(Sees());
        wall.Layer = Layers.Water;
        builder.Rebuild();
        Assert.True(Sees());
        wall.Layer = Layers.Default;
        // Back on the default layer the wall would block again, so it must be the NavAgent that
        // keeps it out of the mesh.
        wall.AddComponent<NavAgent>();
        builder.Rebuild();
        Assert.True(Sees());

        // Moved on, it looks again by itself, a little later.
        stage.Frame();
        Box(new Vector3(18, -0.5f, 0), new Vector3(20, 1, 20));
        // Moved to 14, the area of width 20 reaches from 4 to 24 and takes in x = 20, which it
        // didn't before. The test calls no Rebuild here but waits until the builder has looked
        // again.
        builder.Transform.Position = new Vector3(14, 0, 0);
        Stage.Wait(() => !builder.Mesh.Find(new Vector3(20, 0, 0), 0.1f).IsNone);
        builder.enabled = false;
        Assert.False(Navigation.FindPath(default, Vector3.One, path));

        bool Sees() => builder.Mesh.Sees(builder.Mesh.Find(default, 1), new Vector3(0, 0, 8));
    }
}
