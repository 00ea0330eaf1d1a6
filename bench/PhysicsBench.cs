/*
 * Measures the physics queries without graphics. Run scatters boxes on a plane and keeps a copy of
 * their bounds, then compares PhysicsWorld.Raycast with a loop that tests all copied bounds for
 * each ray. The second comparison moves all boxes on both sides, so that the difference lies
 * between one query of the world and reading the bounds of each box. It has to come second, since
 * the copied bounds are right only until the first move.
 */
using System;
using Brimhold.Engine;

namespace Brimhold.Bench;

/// <summary>Rays among many colliders, beside asking each box in a row, and what it costs to keep up with all of them moving.</summary>
public static class PhysicsBench
{
    private const int Boxes = 5000;

    public static void Run()
    {
        using var host = new EngineHost(new HostOptions { Graphics = false });
        var random = new RandomSource(1);
        var colliders = new BoxCollider[Boxes];
        var bounds = new Bounds[Boxes];
        for (var i = 0; i < Boxes; i++)
        {
            colliders[i] = new GameObject("box").AddComponent<BoxCollider>();
            colliders[i].Transform.Position = new Vector3(random.Range(-500f, 500f), 0, random.Range(-500f, 500f));
            bounds[i] = colliders[i].Bounds;
        }
        var rays = new Ray[100];
        // Each ray starts 50 above the boxes and drifts only 5 along X and Z until it reaches
        // their middle height.
        for (var i = 0; i < rays.Length; i++)
            rays[i] = new Ray(new Vector3(random.Range(-500f, 500f), 50, random.Range(-500f, 500f)), new Vector3(0.1f, -1, 0.1f));

        Measure.Ratio($"{rays.Length} rays among {Boxes} boxes, against a loop over all boxes",
            () =>
            {
                foreach (var ray in rays)
                    PhysicsWorld.Raycast(ray, out _);
            },
            () =>
            {
                foreach (var ray in rays)
                {
                    // Infinity lets the first hit count as the nearest, and stays if nothing is
                    // hit.
                    var nearest = float.PositiveInfinity;
                    foreach (ref readonly var box in bounds.AsSpan())
                    {
                        if (box.Raycast(ray, out var distance) && distance < nearest)
                            nearest = distance;
                    }
                }
            });
        Measure.Ratio($"moving {Boxes} boxes and one ray, against moving them and reading their places",
            () =>
            {
                Move(colliders);
                PhysicsWorld.Raycast(rays[0], out _);
            },
            () =>
            {
                Move(colliders);
                foreach (var collider in colliders)
                    _ = collider.Bounds;
            });
    }

    private static void Move(BoxCollider[] colliders)
    {
        // Boxes go on from where the last call left them, so each call gives all of them a new
        // place.
        foreach (var collider in colliders)
            collider.Transform.LocalPosition += new Vector3(0.5f, 0, 0);
    }
}
