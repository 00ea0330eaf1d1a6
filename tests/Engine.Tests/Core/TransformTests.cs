/*
 * Tests the tree of transforms: world placement derived from parents, the order of siblings,
 * changes during a loop, the cost of removal and lookup by path. Make builds the trees, putting a
 * new object under a parent with its local placement kept, or among the roots when there is none.
 * Near compares vectors with a small tolerance, as rotations leave rounding errors. Each test has
 * its own Stage.
 */
using System;
using System.Linq;
using Xunit;

namespace Brimhold.Engine.Tests.Core;

public class TransformTests
{
    private static void Near(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 1e-4f, $"{expected} is not {actual}");

    private static Transform Make(string name, Transform? parent = null)
    {
        var made = new GameObject(name).Transform;
        made.SetParent(parent, false);
        return made;
    }

    [Fact]
    public void WorldPlacementFollowsEveryChangeAbove()
    {
        using var stage = new Stage();
        var top = Make("top");
        var middle = Make("middle", top);
        var leaf = Make("leaf", middle);
        leaf.LocalPosition = new Vector3(0, 0, 1);
        Near(new Vector3(0, 0, 1), leaf.Position);
        // A quarter turn about Y carries local Z onto world X. The positions are read between the
        // changes, so a world placement remembered from before a change above would be noticed.
        top.LocalEulerAngles = new Vector3(0, 90, 0);
        Near(new Vector3(1, 0, 0), leaf.Position);
        middle.LocalScale = new Vector3(2, 2, 2);
        top.Position = new Vector3(10, 0, 0);
        // The leaf's offset of 1 is doubled by the middle's scale and turned onto X: 10 + 2 = 12.
        Near(new Vector3(12, 0, 0), leaf.Position);
        Near(new Vector3(2, 2, 2), leaf.LossyScale);
        Near(new Vector3(0, 0, 1), leaf.InverseTransformPoint(leaf.TransformPoint(Vector3.Forward)));
        leaf.Position = Vector3.Zero;
        // From x = 10 back to 0 is -10 along the turned Z axis, and halved by the scale that makes
        // -5.
        Near(new Vector3(0, 0, -5), leaf.LocalPosition);
    }

    [Fact]
    public void AnotherParentKeepsEitherPlacement()
    {
        using var stage = new Stage();
        var parent = Make("parent");
        parent.Position = new Vector3(5, 0, 0);
        parent.LocalScale = new Vector3(2, 2, 2);
        parent.LocalEulerAngles = new Vector3(0, 90, 0);
        var a = Make("a");
        var b = Make("b");
        a.Position = b.Position = new Vector3(1, 2, 3);
        // Keeps the world placement by default, so the local values are recalculated, while b
        // keeps its local numbers and moves in the world.
        a.SetParent(parent);
        b.SetParent(parent, keepWorld: false);
        Near(new Vector3(1, 2, 3), a.Position);
        Near(Vector3.One, a.LossyScale);
        Near(new Vector3(1, 2, 3), b.LocalPosition);
        // Here a is already a child of parent, so this would close a circle. The request leaves
        // parent a root.
        parent.SetParent(a);
        Assert.Null(parent.Parent);
    }

    [Fact]
    public void SiblingsKeepTheirOrderAndIndexesAreClamped()
    {
        using var stage = new Stage();
        var parent = Make("p");
        foreach (var name in "abcd")
            Make(name.ToString(), parent);
        string Order() => string.Concat(parent.Select(t => t.Name));
        parent.Find("c")!.SiblingIndex = -5;
        Assert.Equal("cabd", Order());
        parent.Find("a")!.SiblingIndex = 99;
        Assert.Equal("cbda", Order());
        // The siblings behind the destroyed one move up, so a's index falls from 3 to 2.
        EngineObject.DestroyNow(parent.Find("b")!.GameObject);
        Assert.Equal("cda", Order());
        Assert.Equal(2, parent.Find("a")!.SiblingIndex);
        parent.DetachChildren();
        Assert.Equal(0, parent.ChildCount);
        Assert.Equal("pcda", string.Concat(SceneManager.Active.GetRoots().Select(o => o.Name)));
    }

    [Fact]
    public void ALoopOverChildrenMayChangeThem()
    {
        using var stage = new Stage();
        var (parent, other) = (Make("p"), Make("o"));
        foreach (var name in "abcdef")
            Make(name.ToString(), parent);
        var seen = "";
        // The loop visits each child once, whatever happens to the list. c is destroyed before its
        // turn and left out, while e and f move to the end as they are visited and don't come
        // round again. Moving e gives "fe", then moving f gives "ef".
        foreach (var child in parent)
        {
            seen += child.Name;
            if (child.Name == "a")
                EngineObject.DestroyNow(parent.Find("c")!.GameObject);
            if (child.Name is "a" or "d")
                EngineObject.DestroyNow(child.GameObject);
            else if (child.Name == "b")
                child.Parent = other;
            else
                child.SetAsLastSibling();
        }
        Assert.Equal(("abdef", "ef", "b"), (seen, string.Concat(parent.Select(c => c.Name)), string.Concat(other.Select(c => c.Name))));
        // Looping over the children must not allocate memory, so that it can be done in every
        // frame.
        Assert.Equal(0, Stage.Allocated(() =>
        {
            foreach (var child in parent)
                child.LocalPosition = Vector3.One;
        }));
    }

    [Fact]
    public void ManyChildrenLeaveInAnyOrder()
    {
        using var stage = new Stage();
        double Take(bool mixed)
        {
            var (parent, other) = (Make("parent"), Make("other"));
            var children = Enumerable.Range(0, 40000).Select(_ => Make("child", parent)).ToArray();
            // The last are first, and those before them move on.
            foreach (var child in children[^300..])
                child.SetAsFirstSibling();
            var order = parent.ToArray();
            // The fixed seed makes every run use the same order. Building and shuffling stay
            // outside the measured time, which covers just the moves to the other parent.
            if (mixed)
                new Random(1).Shuffle(order);
            var before = Environment.CpuUsage.TotalTime;
            foreach (var child in order[300..])
                child.SetParent(other, false);
            var time = (Environment.CpuUsage.TotalTime - before).TotalMilliseconds;
            Assert.Equal(order[300..], other);
            // The 300 that weren't moved must still be there, with indexes that run from 0 without
            // gaps.
            Assert.Equal(order[..300].ToHashSet(), parent.ToHashSet());
            Assert.All(parent.Select((child, i) => (child, i)), at => Assert.Equal(at.i, at.child.SiblingIndex));
            return time;
        }
        // Compared with the order in which they lie. Only the process's own work counts, and the best of three: others use the machine, too.
        var (straight, mixed) = (Enumerable.Range(0, 3).Min(_ => Take(false)), Enumerable.Range(0, 3).Min(_ => Take(true)));
        Assert.True(mixed < straight * 3, $"{mixed:0} ms in mixed order, {straight:0} ms in theirs");
    }

    [Fact]
    public void ObjectsAreFoundByNameAndPath()
    {
        using var stage = new Stage();
        var deep = Make("c.1", Make("b", Make("a")));
        var hidden = Make("hidden", deep);
        hidden.GameObject.SetActive(false);
        // A path may begin at any depth, but a leading slash ties it to a root. No level may be
        // skipped, so "a/c.1" finds nothing, and neither does the name of an inactive object.
        foreach (var path in new[] { "a/b/c.1", "/a/b/c.1", "c.1", "b/c.1" })
            Assert.Same(deep.GameObject, GameObject.Find(path));
        foreach (var path in new[] { "/b/c.1", "a/c.1", "hidden", "", "nothing" })
            Assert.Null(GameObject.Find(path));
        // One that is switched off doesn't stand before its namesake.
        var twin = Make("b", deep.Root);
        deep.Parent!.GameObject.SetActive(false);
        Assert.Same(twin.GameObject, GameObject.Find("a/b"));
        // Unlike GameObject.Find, the search from a transform also passes through inactive objects
        // and returns them.
        Assert.Same(hidden, GameObject.Find("a")!.Transform.Find("b/c.1/hidden"));
    }
}
