/*
 * Tests the ray and sphere queries of PhysicsWorld against colliders that are moved, scaled,
 * switched off, destroyed or given a new mesh. Box puts a collider into the world, and Look cuts a
 * raycast down to the collider it meets, or null. The queries follow directly on a change with no
 * frame in between, so the world has to take changes in by the time it is asked. One random test
 * compares the answers with a plain loop over all boxes.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using Xunit;

namespace Brimhold.Engine.Tests;

public sealed class PhysicsTests : IDisposable
{
    private readonly Stage stage = new();

    public void Dispose() => stage.Dispose();

    private static BoxCollider Box(Vector3 position, Vector3 size = default)
    {
        var collider = new GameObject($"Box at {position}").AddComponent<BoxCollider>();
        collider.Transform.Position = position;
        // Without a size the collider keeps its own, which is 1 deep, as the hit at 4.5 on a box
        // at 5 shows.
        if (size != default)
            collider.Size = size;
        return collider;
    }

    private static Collider? Look(Vector3 from, Vector3 along, float distance = 1000, int layers = PhysicsWorld.UsualLayers) =>
        PhysicsWorld.Raycast(from, along, out var hit, distance, layers) ? hit.Collider : null;

    [Fact]
    public void RaysFindTheNearestColliderOfTheAskedLayers()
    {
        BoxCollider near = Box(new(0, 0, 5)), far = Box(new(0, 0, 9));
        // The direction has the length 3, yet the distance must come out as 4.5 in world units and
        // not as 1.5 steps of it.
        Assert.True(PhysicsWorld.Raycast(new Ray(Vector3.Zero, new(0, 0, 3)), out var hit));
        Assert.Equal((near, 4.5f), (hit.Collider, hit.Distance));
        Assert.True(hit.Point == new Vector3(0, 0, 4.5f) && hit.Normal == Vector3.Back);

        Assert.Null(Look(Vector3.Zero, Vector3.Forward, 4.4f));
        Assert.Null(Look(Vector3.Zero, Vector3.Back));
        // UsualLayers leaves this layer out, so the default ray goes through the near box to the
        // far one; asking for the layer by its mask finds the near one again.
        near.GameObject.Layer = Layers.IgnoreRaycast;
        Assert.Same(far, Look(Vector3.Zero, Vector3.Forward));
        Assert.Same(near, Look(Vector3.Zero, Vector3.Forward, layers: Layers.Mask("IgnoreRaycast")));
        Assert.Null(Look(far.Transform.Position, Vector3.Forward));   // from inside

        var hits = new List<RayHit>();
        // The ray comes from the other side, so the far box is met first. The mask ~0 has all bits
        // set and takes in the near box on its IgnoreRaycast layer.
        PhysicsWorld.RaycastAll(new Ray(new(0, 0, 20), Vector3.Back), hits, layers: ~0);
        Assert.Equal([far, near], hits.Select(h => h.Collider));
    }

    [Fact]
    public void CollidersFollowTheirObjects()
    {
        var parent = new GameObject("Cart");
        var box = Box(Vector3.Zero, new(2, 2, 2));
        box.Transform.SetParent(parent.Transform, false);
        for (var x = 0; x < 500; x += 7)
        {
            // Only the parent moves. The box reaches 1 to each side, so the ray at x - 3 must miss
            // both its new place and the one 7 further back.
            parent.Transform.Position = new(x, 0, 0);
            Assert.Same(box, Look(new(x, 10, 0), Vector3.Down));
            Assert.Null(Look(new(x - 3, 10, 0), Vector3.Down));
        }
        parent.Transform.Rotation = Quaternion.Euler(0, 45, 0);
        parent.Transform.LocalScale = new(1, 1, 10);
        // The box ends at 1 in its own space, so 0.95 is just inside. In the world that is 9.5
        // along an axis turned by 45 degrees, where the box is found only if both turn and scale
        // count.
        var end = parent.Transform.TransformPoint(new(0, 0, 0.95f));
        Assert.Same(box, Look(end + Vector3.Up * 9, Vector3.Down));

        box.enabled = false;
        Assert.Null(Look(end + Vector3.Up * 9, Vector3.Down));
        box.enabled = true;
        Assert.Same(box, Look(end + Vector3.Up * 9, Vector3.Down));
        parent.SetActive(false);
        Assert.Null(Look(end + Vector3.Up * 9, Vector3.Down));
        // Made active again before it is destroyed, or the last miss would prove nothing about
        // destroying.
        parent.SetActive(true);
        EngineObject.DestroyNow(parent);
        Assert.Null(Look(end + Vector3.Up * 9, Vector3.Down));
    }

    [Fact]
    public void ManyMovingBoxesAreFoundAsIfEachWereAsked()
    {
        var random = new RandomSource(7);
        var boxes = new List<BoxCollider>();
        for (var round = 0; round < 20; round++)
        {
            // Each round adds 40 boxes and takes away 15, so 500 are left at the end. The moves in
            // between may strike the same box twice.
            for (var i = 0; i < 40; i++)
                boxes.Add(Box(random.InsideUnitSphere * 50, Vector3.One * random.Range(0.1f, 6f)));
            for (var i = 0; i < 100; i++)
                boxes[random.Range(0, boxes.Count)].Transform.Position = random.InsideUnitSphere * 50;
            for (var i = 0; i < 15; i++)
            {
                var gone = random.Range(0, boxes.Count);
                EngineObject.DestroyNow(boxes[gone].GameObject);
                boxes.RemoveAt(gone);
            }
            for (var i = 0; i < 50; i++)
            {
                var ray = new Ray(random.InsideUnitSphere * 60, random.InsideUnitSphere);
                BoxCollider? expected = null;
                var nearest = float.PositiveInfinity;
                foreach (var box in boxes)
                {
                    // The boxes aren't turned, so their bounds are their exact shape. A box around
                    // the ray's origin is skipped because a ray doesn't meet a collider from
                    // inside.
                    if (box.Bounds.Contains(ray.Origin) || !box.Bounds.Raycast(ray, out var distance) || distance >= nearest)
                        continue;
                    (expected, nearest) = (box, distance);
                }
                Assert.Same(expected, Look(ray.Origin, ray.Direction));

                var center = random.InsideUnitSphere * 50;
                // 36 is the radius 6 squared. Both sides are sorted by id, so the order in which
                // OverlapSphere gives its results doesn't matter.
                IEnumerable<BoxCollider> touched = boxes.Where(b => b.Bounds.SqrDistance(center) <= 36).OrderBy(b => b.InstanceId);
                Assert.Equal(touched, PhysicsWorld.OverlapSphere(center, 6).OrderBy(b => b.InstanceId));
            }
        }
    }

    private static Mesh Hill()
    {
        // Four slopes up to (0, 2, 0), and two triangles without area as padding.
        var mesh = new Mesh();
        mesh.SetPositions([new(-1, 0, -1), new(-1, 0, 1), new(1, 0, 1), new(1, 0, -1), new(0, 2, 0)]);
        mesh.SetTriangles([0, 1, 4, 1, 2, 4, 2, 3, 4, 3, 0, 4, 4, 4, 4, 0, 2, 2]);
        return mesh;
    }

    [Fact]
    public void MeshCollidersAreMetOnTheirTriangles()
    {
        var mesh = Hill();
        var hill = new GameObject("Hill").AddComponent<MeshCollider>();
        // Without a mesh the collider is there but can't be hit.
        Assert.Null(Look(new(0, 50, 0), Vector3.Down));
        hill.Mesh = mesh;
        hill.Transform.Position = new(100, 0, 0);
        hill.Transform.LocalScale = new(10, 1, 10);

        Assert.True(PhysicsWorld.Raycast(new(105, 50, 0), Vector3.Down, out var hit));
        // World x = 105 is 0.5 in the hill's space, half way down the slope, so the height is 2 x
        // (1 - 0.5) = 1.
        Assert.Equal(1, hit.Point.y, 1e-4f);
        // After scaling the slope falls 2 in 10, and its normal has y = 0.98. The normal in the
        // mesh's own space has y = 0.45 and would fail if it weren't corrected for the scale.
        Assert.True(hit.Normal.y > 0.9f && hit.Normal.x > 0, $"{hit.Normal}");
        Assert.Null(Look(new(111, 50, 0), Vector3.Down));
        // The point is 1 above the slope, which is 0.98 at right angles to it: 1.1 touches and 0.9
        // doesn't, though the point is within the hill's bounds.
        Assert.Same(hill, Assert.Single(PhysicsWorld.OverlapSphere(new(105, 2, 0), 1.1f)));
        Assert.Empty(PhysicsWorld.OverlapSphere(new(105, 2, 0), 0.9f));

        mesh.SetPositions([new(-1, 0, -1), new(-1, 0, 1), new(1, 0, 1), new(1, 0, -1), new(0, 4, 0)]);
        var second = new GameObject("Second hill").AddComponent<MeshCollider>();
        second.Mesh = mesh;
        Assert.True(PhysicsWorld.Raycast(new(0, 50, 0), Vector3.Down, out hit));
        Assert.Equal(4, hit.Point.y, 1e-4f);
        // Setting the same mesh again must bring in its changed corners: with the top at 4, the
        // height here is 4 x 0.5 = 2.
        hill.Mesh = mesh;
        Assert.True(PhysicsWorld.Raycast(new(105, 50, 0), Vector3.Down, out hit));
        Assert.Equal(2, hit.Point.y, 1e-4f);
    }

    [Fact]
    public void ABrokenPlaceHidesOnlyItsOwnCollider()
    {
        BoxCollider good = Box(new(0, 0, 5)), lost = Box(new(0, 0, 3));
        // A place that is no number must neither spoil the search for the other box nor leave a
        // trace once this one has a proper place again.
        lost.Transform.Position = new(float.NaN, 0, 3);
        Assert.Same(good, Look(Vector3.Zero, Vector3.Forward));
        lost.Transform.Position = new(0, 0, 3);
        Assert.Same(lost, Look(Vector3.Zero, Vector3.Forward));
    }
}
