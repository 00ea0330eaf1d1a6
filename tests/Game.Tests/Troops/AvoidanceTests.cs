/*
 * Checks how WorldPhysic turns the velocity a node wishes for into one that avoids other nodes and
 * static obstacles, and how the tree and the heaps beside it order and find things. The world
 * doesn't walk the nodes to their goals: a test sets the wish, asks for the new velocity and
 * writes the new position itself, with Update called so that the nodes see one another. Ask does
 * this for a single question, Walk for a whole group over time. The tree is compared with a plain
 * search through the same nodes.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Troops.Avoidance;
using Xunit;

namespace Brimhold.Game.Tests.Troops;

public class AvoidanceTests
{
    private const float Step = 0.05f;

    /// <summary>
    /// The wish is stored as the node's speed and also passed as the wanted velocity. The node
    /// stays where it is; moving it is up to the caller.
    /// </summary>
    private static Vector3 Ask(WorldPhysic world, int node, Vector3 wish)
    {
        world.SetNodeSpeed(node, wish);
        return world.ComputerNewVelocity(node, wish, out _, 1, 5, 5);
    }

    /// <summary>
    /// A NaN on either side fails as well, since no comparison with it holds.
    /// </summary>
    private static void Same(Vector3 wanted, Vector3 found, float tolerance = 0.02f) =>
        Assert.True((wanted - found).Length < tolerance, $"{found} instead of {wanted}");

    /// <summary>
    /// The corners follow one another round the square and are relative to the obstacle's place:
    /// half = 2 at (3, 0, 5) covers x from 1 to 5 and z from 3 to 7.
    /// </summary>
    private static Vector3[] Square(float half) => [new(-half, 0, -half), new(half, 0, -half), new(half, 0, half), new(-half, 0, half)];

    /// <summary>Everybody walks straight towards his goal at one unit a second, and stops there.</summary>
    private static void Walk(WorldPhysic world, (int Node, Vector3 Goal)[] walkers, float seconds, Action? seen = null)
    {
        for (var time = 0f; time < seconds; time += Step)
        {
            world.Update(Step);
            // The wish is the way that is left, cut to length 1, so a walker slows down within the
            // last unit and comes to rest instead of stepping over the goal.
            foreach (var (node, goal) in walkers)
                world.SetNodeSpeed(node, Vector3.ClampLength(goal - world.GetNodePosition(node), 1));
            // ToArray works out the velocities before anybody moves. Left lazy, the later walkers
            // would answer to positions that the earlier ones had already changed.
            var velocities = walkers.Select(w => world.ComputerNewVelocity(w.Node, world.GetNodeSpeed(w.Node), out _, 1, 5, 5)).ToArray();
            for (var i = 0; i < walkers.Length; i++)
                world.SetNodePosition(walkers[i].Node, world.GetNodePosition(walkers[i].Node) + velocities[i] * Step);
            seen?.Invoke();
        }
    }

    [Fact]
    public void WhoIsAloneGoesWhereHeWants()
    {
        var world = new WorldPhysic();
        var node = world.AddNode(Vector3.Zero, Vector3.Zero, 1);
        world.AddNode(new Vector3(3, 0, 0), Vector3.Zero, 1);
        var wish = new Vector3(3, 1, 0);
        Assert.Equal(wish, Ask(world, node, wish));
        world.Update(Step);
        Assert.Equal(wish, Ask(world, node, wish));
        world.Clear();
        // The old id is asked first, while no node has it: it gives no velocity and no error. Only
        // then is a node added, which shows that the ids begin at 1 again.
        Assert.Equal((default, 1), (Ask(world, node, wish), world.AddNode(Vector3.Zero, Vector3.Zero, 1)));
    }

    [Fact]
    public void WhoHasNoPlaceHoldsNobodyUp()
    {
        var world = new WorldPhysic();
        // A grid of ten by ten, one unit apart, so node 55 stands at x = 5, z = 5. Reaching 0.6
        // with radii of 0.6 it touches what is within 1.2: itself and four neighbours at distance
        // 1, but not the diagonal ones at 1.41. The nodes with NaN are none of these, and they
        // must not spoil the search for the rest.
        var nodes = Enumerable.Range(0, 100).Select(i => world.AddNode(new Vector3(i % 10, 0, i / 10), Vector3.Zero, 0.6f)).ToArray();
        foreach (var lost in new[] { 0, 42, 99 })
            world.SetNodePosition(nodes[lost], new Vector3(float.NaN, 0, float.NaN));
        world.SetNodePhysicRadius(nodes[7], float.NaN);
        world.Update(Step);
        var found = new List<RVONode>();
        world.QueryRadius(world.GetNode(nodes[55]), 0.6f, found, null);
        Assert.Equal(5, found.Count);
    }

    [Fact]
    public void WhoHasGoneOrHasNoSizeIsInNobodysWay()
    {
        var world = new WorldPhysic();
        // Two radii of 1 at a distance of 1 overlap. The node of size 0 stands even nearer, yet
        // doesn't count once the other is gone.
        int node = world.AddNode(default, default, 1), gone = world.AddNode(new Vector3(1, 0, 0), default, 1);
        world.AddNode(new Vector3(0.5f, 0, 0), default, 0);
        world.Update(Step);
        Assert.True(world.IsNodeCollisioned(node, 5, 1));
        // No Update follows, so the removal has to take effect at once.
        world.RemoveNode(gone);
        Assert.False(world.IsNodeCollisioned(node, 5, 1));
    }

    [Theory]
    [InlineData(1.5f, -1, 1)]
    [InlineData(0, -1, 1)] // on the same spot the first goes left
    public void TwoWhoOverlapPart(float distance, float first, float second)
    {
        var world = new WorldPhysic();
        // With radii of 1 the two overlap by 0.5 in the first case and wholly in the second. Both
        // wish to stand still, so the answer is nothing but the push apart, one unit a second
        // either way.
        var far = new Vector3(400, 0, -300);
        int a = world.AddNode(far, Vector3.Zero, 1), b = world.AddNode(far + new Vector3(distance, 0, 0), Vector3.Zero, 1);
        world.Update(Step);
        Same(new Vector3(first, 0, 0), Ask(world, a, Vector3.Zero));
        Same(new Vector3(second, 0, 0), Ask(world, b, Vector3.Zero));
        Assert.True(world.IsNodeCollisioned(a, 5, 1));
    }

    [Fact]
    public void TwoWhoMeetHeadOnPassEachOther()
    {
        var world = new WorldPhysic();
        Vector3 left = new(-5, 0, 0), right = new(5, 0, 0);
        int a = world.AddNode(left, default, 0.5f), b = world.AddNode(right, default, 0.5f);
        // Each has 10 units to go, which takes 10 seconds undisturbed; the rest of the 30 is for
        // getting round the other, although nothing in the layout favours a side.
        Walk(world, [(a, right), (b, left)], 30);
        Same(right, world.GetNodePosition(a), 0.1f);
        Same(left, world.GetNodePosition(b), 0.1f);
    }

    [Fact]
    public void ACircleIsWalkedRound()
    {
        var world = new WorldPhysic();
        var place = new Vector3(100, 0, 50);
        var key = world.AddStaticObstacle(place, 2f);
        Vector3 begin = new(90, 0, 50), end = new(110, 0, 50);
        var node = world.AddNode(begin, default, 0.5f);
        // The straight way leads through the middle of the circle. Touching it means a distance of
        // 2 + 0.5 = 2.5, so 2.2 leaves a little play, and 20 catches a walker that strays.
        Walk(world, [(node, end)], 60, () => Assert.InRange((world.GetNodePosition(node) - place).Length, 2.2f, 20));
        Same(end, world.GetNodePosition(node), 0.1f);
        world.RemoveStaticObstacle(key);
        // Placed right in the middle, the node would be pushed out if anything of the circle were
        // left.
        world.SetNodePosition(node, place);
        Assert.Equal(Vector3.Right, Ask(world, node, Vector3.Right));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void WhoStandsInAnObstacleGetsOutOnTheNearestSide(bool isCircle)
    {
        var world = new WorldPhysic();
        var place = new Vector3(100, 0, 50);
        if (isCircle)
            world.AddStaticObstacle(place, 2f);
        else
            world.AddStaticObstacle(place, Square(2));
        // One unit from the middle towards x, the edge on that side is 1 away and the opposite one
        // 3, for the circle as for the square. The node has to go 1.5 to be clear with its own
        // radius, hence more than 1 in x and nothing in z.
        var node = world.AddNode(place + new Vector3(1, 0, 0), default, 0.5f);
        var escape = Ask(world, node, Vector3.Zero);
        Assert.True(escape.x > 1 && MathF.Abs(escape.z) < 0.01f, escape.ToString());
        Assert.True(world.IsNodeCollisioned(node, 5, 1));
    }

    [Fact]
    public void WallsArePassedAlongAndNeverThrough()
    {
        var world = new WorldPhysic();
        // The line of each wall cuts the other ones, so that some are kept in pieces.
        long house = world.AddStaticObstacle(new Vector3(3, 0, 5), Square(2)), wall = world.AddStaticObstacle(default, [new Vector3(9, 0, -20), new Vector3(9, 0, 30)]);
        var node = world.AddNode(new Vector3(-4, 0, -2), default, 0.5f);
        // From (-4, -2) this diagonal leads straight through the middle of the house at (3, 5), so
        // the node must slide along its sides.
        var wish = new Vector3(1, 0, 1).Normalized;
        float Go(float seconds)
        {
            for (var time = 0f; time < seconds; time += Step)
            {
                world.SetNodePosition(node, world.GetNodePosition(node) + Ask(world, node, wish) * Step);
                var at = world.GetNodePosition(node);
                // Clamping gives the point of the house that is nearest to the node, which is the
                // node's own place when it is inside. The distance is then 0 and fails; outside,
                // 0.4 allows the radius of 0.5 a little play.
                var nearest = Vector3.Max(new Vector3(1, 0, 3), Vector3.Min(new Vector3(5, 0, 7), at));
                Assert.True((at - nearest).Length > 0.4f, $"in the house: {at}");
            }
            return world.GetNodePosition(node).x;
        }
        // The wall at x = 9 stops a node of radius 0.5 at about 8.5. Without it, 10 seconds at
        // 0.707 in x add some 7, which gives about 15.6 for the next check.
        Assert.InRange(Go(30), 8, 8.6f);
        world.RemoveStaticObstacle(wall);
        Assert.InRange(Go(10), 14, 16);
        world.RemoveStaticObstacle(house);
        world.SetNodePosition(node, new Vector3(3, 0, 5));
        Assert.Equal(wish, Ask(world, node, wish));
        // An obstacle without size, or with a single corner, is refused with -1 instead of a key.
        Assert.Equal((-1, -1), (world.AddStaticObstacle(default, 0f), world.AddStaticObstacle(default, [default])));
    }

    [Fact]
    public void TwoCrowdsPassThroughEachOther()
    {
        // As wide as the troops of the map.
        const float radius = 3, gap = 12;
        var world = new WorldPhysic();
        var walkers = new List<(int Node, Vector3 Goal)>();
        for (var i = 0; i < 50; i++)
        {
            // Five columns of ten on either side, mirrored at x = 0, so everybody meets the others
            // of his row head on. The longest way is from -72 to 72, which takes 144 of the 240
            // seconds when nobody is in the way.
            var place = new Vector3(-24 - i / 10 * gap, 0, i % 10 * gap);
            var opposite = place with { x = -place.x };
            walkers.Add((world.AddNode(place, default, radius), opposite));
            walkers.Add((world.AddNode(opposite, default, radius), place));
        }
        var nearest = float.MaxValue;
        Walk(world, [.. walkers], 240, () =>
        {
            for (var i = 0; i < walkers.Count; i++)
            {
                for (var j = 0; j < i; j++)
                    nearest = MathF.Min(nearest, (world.GetNodePosition(walkers[i].Node) - world.GetNodePosition(walkers[j].Node)).Length);
            }
        });
        // Touching means 6 between the middles; a tenth of that may be lost in the crush, so 5.4
        // is the limit.
        Assert.True(nearest > 0.9f * 2 * radius, $"two came as near as {nearest}");
        Assert.DoesNotContain(walkers, w => (world.GetNodePosition(w.Node) - w.Goal).Length > 1);
    }

    [Fact]
    public void TheTreeFindsWhatALookAtEveryoneFinds()
    {
        var tree = new WorldKDTree(4);
        var found = new List<int>();
        tree.QueryRadius(default, 5, found);
        tree.QueryKNearest(default, 3, found);
        Assert.Empty(found);
        // The fixed seed gives the same nodes in each run.
        var random = new Random(7);
        var nodes = new List<RVONode>();
        for (var i = 0; i < 300; i++)
        {
            // The first twenty share one spot, which no cut of the space can part.
            var place = i < 20 ? new Vector3(3, 0, 3) : new Vector3(random.Next(100), random.Next(3), random.Next(100));
            nodes.Add(new RVONode { m_nID = i + 1, m_vPosition = place, m_fPhysicRadius = i % 50 == 0 ? 20 : 0.5f });
            tree.Set(nodes[i], i, false);
        }
        // The queries below are asked of the tree as it is built here from the nodes that were
        // set; they name a node by its index, not by its m_nID.
        tree.Rebuild();
        for (var i = 0; i < 50; i++)
        {
            var place = new Vector3(random.Next(100), 0, random.Next(100));
            int[] Wanted(Func<RVONode, bool> fits) => [.. Enumerable.Range(0, nodes.Count).Where(n => fits(nodes[n]))];
            int[] Sorted(Action<List<int>> ask)
            {
                // One list serves the successive queries, so it is emptied before each. Sorting
                // makes the order in which the tree finds nodes irrelevant.
                found.Clear();
                ask(found);
                return [.. found.Order()];
            }
            // Large ones are touched from far away.
            Assert.Equal(Wanted(n => (n.m_vPosition - place).Length <= 6 + n.m_fPhysicRadius), Sorted(list => tree.QueryRadius(place, 6, list)));
            // The interval is a box that includes its borders and goes by the middles alone,
            // without radii. Heights are 0, 1 or 2, so its top at 1 leaves out a third kind of
            // node.
            var high = place + new Vector3(15, 1, 9);
            Assert.Equal(
                Wanted(n => n.m_vPosition.x >= place.x && n.m_vPosition.x <= high.x && n.m_vPosition.y <= 1 && n.m_vPosition.z >= place.z && n.m_vPosition.z <= high.z),
                Sorted(list => tree.QueryInterval(place, high, list)));
            var distances = new List<float>();
            Sorted(list => tree.QueryKNearest(place, 5, list, distances));
            // Distances are compared instead of nodes, since several may be equally far and any
            // choice among them is right. They are squared and measured to the middle.
            Assert.Equal(nodes.Select(n => (n.m_vPosition - place).SqrLength).Order().Take(5), distances.Order());
        }
        tree.Clear();
        found.Clear();
        tree.QueryRadius(default, 5, found);
        Assert.Empty(found);
    }

    [Fact]
    public void HeapsKeepTheirOrder()
    {
        // Keeps the three smallest keys of those pushed, so 5 and 4 drop out, and hands them over
        // with the largest first.
        var smallest = new KSmallestHeap<string>(3);
        foreach (var key in new[] { 5, 1, 4, 2, 3 })
            smallest.PushObj("item " + key, key);
        List<string> items = [];
        List<float> keys = [];
        smallest.FlushResult(items, keys);
        Assert.Equal(["item 3", "item 2", "item 1"], items);
        Assert.Equal([3, 2, 1], keys);
        // Four items go into a heap made for two, so it has to grow. Equal keys come out in the
        // order they went in.
        var heap = new MinHeap<string>(2);
        foreach (var (item, key) in new[] { ("first", 2), ("second", 2), ("last", 9), ("later", 3) })
            heap.PushObj(item, key);
        Assert.Equal(["first", "second", "later", "last"], Enumerable.Range(0, 4).Select(_ => heap.PopObj()));
        Assert.Equal("Heap is empty!", Assert.Throws<ArgumentException>(() => heap.PopObj()).Message);
        // A heap that holds items refuses a key without one.
        Assert.Throws<ArgumentException>(() => heap.PushValue(1));
        var largest = new MaxHeap(1);
        foreach (var key in new[] { 2, 7, 5 })
            largest.PushValue(key);
        Assert.Equal([7, 5, 2], [largest.PopValue(), largest.PopValue(), largest.PopValue()]);
    }
}
