using System;
using Brimhold.Engine;

namespace Brimhold.Bench;

/// <summary>About 2 µs of work for each of 10,000 transforms, by a job on all processors beside the same work in a plain loop.
/// On a busy machine the best of the runs tells more than the ratio.</summary>
public static class JobBench
{
    private const int Count = 10_000, Batch = 100;

    private readonly struct Swing(float time) : ITransformJob
    {
        public void Execute(int index, ref TransformCopy place) => place.Position.y = HeightAt(place.Position, time);
    }

    public static void Run()
    {
        using var host = new EngineHost(new HostOptions { Graphics = false });
        var all = new TransformList();
        for (var i = 0; i < Count; i++)
        {
            all.Add(new GameObject("Buoy").Transform);
            all[i]!.Position = new Vector3(i % 100, 0, i / 100);
        }
        var time = 0f;
        Measure.Ratio($"{Count} transforms by a job on {Environment.ProcessorCount} processors",
            () => new Swing(time += 0.01f).Schedule(all, Batch).Complete(),
            () =>
            {
                time += 0.01f;
                for (var i = 0; i < Count; i++)
                {
                    var place = all[i]!.Position;
                    place.y = HeightAt(place, time);
                    all[i]!.Position = place;
                }
            }, 51);
    }

    /// <summary>Hundreds of waves, one over the other.</summary>
    private static float HeightAt(Vector3 place, float time)
    {
        var height = 0f;
        for (var wave = 1; wave <= 330; wave++)
            height += MathF.Sin(place.x * wave * 0.1f + place.z * 0.3f + time * wave) / wave;
        return height;
    }
}
