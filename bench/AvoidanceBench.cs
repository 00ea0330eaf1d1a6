/*
 * Lets crowds of walkers cross a square while WorldPhysic keeps them apart, and reports both how
 * far they overlap and how the cost grows with their number. Run first plays a minute with the
 * large crowd, asking for the nearest pair after each frame, and then times it against the small
 * crowd. Each Walkers owns its world, its goals and its random numbers.
 */
using System;
using Brimhold.Engine;
using Brimhold.Game.Troops.Avoidance;

namespace Brimhold.Bench;

/// <summary>
/// Walkers as wide as the troops of the map, each on his way to places here and there: a frame of 1,000 of them against ten frames of 100
/// with as much room each. And how near two of the 1,000 come to each other in a minute.
/// </summary>
public static class AvoidanceBench
{
    private const float Radius = 3, Room = 24, Step = 1 / 30f;
    private const int Frames = 10;

    public static void Run()
    {
        Walkers many = new(1000), few = new(100);
        var nearest = float.MaxValue;
        for (var time = 0f; time < 60; time += Step)
        {
            many.Frame();
            nearest = MathF.Min(nearest, many.Nearest());
        }
        // Two walkers touch at a distance of 6. A nearest distance of 5.4 gives 0.6 / 6, or 10%,
        // and a negative figure means that no two ever touched.
        Console.WriteLine($"In a minute two of 1,000 overlapped by {(2 * Radius - nearest) / (2 * Radius):P1} of their width");
        Measure.Ratio("1,000 walkers against ten times 100", () =>
        {
            for (var i = 0; i < Frames; i++)
                many.Frame();
        }, () =>
        {
            // 100 frames of 100 walkers and 10 frames of 1,000 both make 10,000 steps of a walker.
            for (var i = 0; i < Frames * 10; i++)
                few.Frame();
        });
    }

    private sealed class Walkers
    {
        private readonly WorldPhysic world = new();
        private readonly Random random = new(3);
        private readonly int[] nodes;
        private readonly Vector3[] goals, velocities;
        private readonly float side;

        public Walkers(int count)
        {
            (nodes, goals, velocities) = (new int[count], new Vector3[count], new Vector3[count]);
            var row = (int)MathF.Ceiling(MathF.Sqrt(count));
            // Must be set before the loop, as SomePlace multiplies by it. 1,000 walkers stand in
            // rows of 32 on a side of 768, and 100 in rows of 10 on a side of 240.
            side = row * Room;
            for (var i = 0; i < count; i++)
            {
                nodes[i] = world.AddNode(new Vector3(i % row * Room, 0, i / row * Room), Vector3.Zero, Radius);
                goals[i] = SomePlace();
            }
        }

        public void Frame()
        {
            world.Update(Step);
            for (var i = 0; i < nodes.Length; i++)
            {
                var way = goals[i] - world.GetNodePosition(nodes[i]);
                if (way.Length < Radius)
                    goals[i] = SomePlace();
                world.SetNodeSpeed(nodes[i], way.Normalized);
            }
            // The new velocities are all worked out before anyone moves, so each walker is judged
            // by the same positions, whatever his index.
            for (var i = 0; i < nodes.Length; i++)
                velocities[i] = world.ComputerNewVelocity(nodes[i], world.GetNodeSpeed(nodes[i]), out _, 1, 5, 5);
            for (var i = 0; i < nodes.Length; i++)
                world.SetNodePosition(nodes[i], world.GetNodePosition(nodes[i]) + velocities[i] * Step);
        }

        /// <summary>
        /// Goes through each pair once and compares squared distances, which leaves a single root
        /// for the end.
        /// </summary>
        public float Nearest()
        {
            var least = float.MaxValue;
            for (var i = 0; i < nodes.Length; i++)
            {
                var place = world.GetNodePosition(nodes[i]);
                for (var j = 0; j < i; j++)
                    least = MathF.Min(least, (world.GetNodePosition(nodes[j]) - place).SqrLength);
            }
            return MathF.Sqrt(least);
        }

        private Vector3 SomePlace() => new(random.NextSingle() * side, 0, random.NextSingle() * side);
    }
}
