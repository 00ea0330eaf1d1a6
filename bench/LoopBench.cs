/*
 * Measures two costs of the engine's frame loop without graphics. The first part runs frames over
 * many objects whose behaviours only count, against a loop of virtual calls that count likewise.
 * The second builds chains of transforms and compares moving a few of them with moving all, which
 * shows whether the cost follows what moves or what exists. Each part has an engine host of its
 * own, and the first is disposed before the second begins.
 */
using System;
using Brimhold.Engine;

namespace Brimhold.Bench;

/// <summary>What the frame loop costs beside a plain loop: updates of many objects, and transforms of which few move.</summary>
public static class LoopBench
{
    private const int Objects = 10_000;

    private sealed class Counter : Behaviour
    {
        public int Count;
        protected override void Update() => Count++;
    }

    /// <summary>
    /// The abstract base keeps the call in the plain loop a virtual one.
    /// </summary>
    private abstract class Plain
    {
        public abstract void Update();
    }

    private sealed class PlainCounter : Plain
    {
        public int Count;
        public override void Update() => Count++;
    }

    public static void Run()
    {
        using (var host = new EngineHost(new HostOptions { Graphics = false }))
        {
            var plain = new Plain[Objects];
            for (var i = 0; i < Objects; i++)
            {
                new GameObject("counter").AddComponent<Counter>();
                plain[i] = new PlainCounter();
            }
            // One frame before the timing lets the new objects get through their start.
            host.RunFrame(0.001f);
            Measure.Ratio($"a frame of {Objects} objects with an update each, against a loop of virtual calls",
                () =>
                {
                    for (var frame = 0; frame < 100; frame++)
                        host.RunFrame(0.001f);
                },
                () =>
                {
                    for (var frame = 0; frame < 100; frame++)
                    {
                        foreach (var one in plain)
                            one.Update();
                    }
                });
        }
        using (new EngineHost(new HostOptions { Graphics = false }))
        {
            // 2,000 chains of 5 transforms. The slot is null at first, so the first link becomes a
            // root; each later link hangs below the last, and the slot ends up holding the
            // deepest.
            var leaves = new Transform[Objects / 5];
            for (var i = 0; i < leaves.Length; i++)
            {
                for (var depth = 0; depth < 5; depth++)
                {
                    var made = new GameObject("link").Transform;
                    made.SetParent(leaves[i], false);
                    leaves[i] = made;
                }
            }
            // Reads each position once, so that first-time work isn't counted.
            Read(leaves);
            Measure.Ratio($"moving 20 chains of 5 (100 transforms) of {Objects}, against moving all", () => Move(leaves, 20), () => Move(leaves, leaves.Length));
        }
    }

    private static void Move(Transform[] leaves, int chains)
    {
        // Moves only the root and then reads the leaf, whose position depends on all five links.
        // Without the read, work put off until someone asks would go unmeasured.
        for (var i = 0; i < chains; i++)
            leaves[i].Root.LocalPosition += Vector3.Up;
        Read(leaves.AsSpan(0, chains));
    }

    private static void Read(ReadOnlySpan<Transform> leaves)
    {
        foreach (var leaf in leaves)
            _ = leaf.Position;
    }
}
