using System;
using System.Collections.Generic;
using System.Diagnostics;
using System.IO;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;

namespace Brimhold.Bench;

/// <summary>
/// The sample's own land under a camera that a player drags for a minute, with all that <c>./play</c> has packed: how even the frames
/// are, and whether memory grows on the way.
/// </summary>
public static class SampleLandBench
{
    private const int Rate = 30, Frames = 60 * Rate, Rounds = 3, Settling = 60;

    /// <summary>World units in a second; the view is about 100 wide.</summary>
    private const float Speed = 70;

    /// <summary>The player's city lies at the middle of the way.</summary>
    private static readonly Vector3 Middle = new(4930, 130, 4320), Way = new Vector3(0.8f, 0, 0.6f) * Speed / Rate;

    public static void Run()
    {
        var content = Path.GetFullPath($"{AppContext.BaseDirectory}/../../../publish/Desktop/release/content");
        if (!Directory.Exists(content))
        {
            Console.WriteLine("The game isn't built and packed yet: run ./play once");
            return;
        }
        HexMapViewBench.Open("brimhold", PlaceAt(0), Drag, () => new PackedShelf(content));
    }

    private static void Drag(Transform camera, Action<float> step)
    {
        Cross([]);
        var memory = new List<long>();
        var rounds = Enumerable.Range(0, Rounds).Select(_ => Cross(memory)).ToArray();

        // What only one round has is the machine's, not the map's.
        var frames = Enumerable.Range(0, Frames).Select(frame => rounds.Min(round => round[frame])).ToArray();
        var median = frames.Order().ElementAt(Frames / 2);
        var longest = Array.IndexOf(frames, frames.Max());
        Console.WriteLine($"the longest frame of a minute's drag (at {longest / Rate} s): {frames[longest] / median:0.00} times the median one ({median:0.0} ms)");
        Console.WriteLine($"memory after {Rounds} minutes: {(double)memory[^1] / memory[0]:0.00} times that before them, with full pools ({memory[0] >> 20} MB)");

        // Memory is taken where the way begins and ends, with the same things in view.
        double[] Cross(List<long> memory)
        {
            var times = new double[Frames];
            camera.Position = PlaceAt(0);
            for (var i = 0; i < Settling; i++)
                Step();
            memory.Add(GC.GetTotalMemory(true));
            for (var i = 0; i < Frames; i++)
            {
                camera.Position = PlaceAt(i);
                var start = Stopwatch.GetTimestamp();
                Step();
                times[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            }
            memory.Add(GC.GetTotalMemory(true));
            return times;
        }

        void Step() => step(1f / Rate);
    }

    /// <summary>Out for half a minute and back again.</summary>
    private static Vector3 PlaceAt(int frame) => Middle + Way * (MathF.Abs(frame - Frames / 2f) - Frames / 4f);

    /// <summary>Has every asset of the packed content.</summary>
    private sealed class PackedShelf : WorldMapViewBench.Shelf
    {
        private readonly Dictionary<string, List<Bundle>> bundles = new(StringComparer.Ordinal);

        public PackedShelf(string content) : base(content)
        {
            foreach (var file in Directory.GetFiles(content, "*.bundle", SearchOption.AllDirectories).Where(f => !f.Contains("dynamicload", StringComparison.Ordinal)))
            {
                if (Bundle.Open(file) is not { } bundle)
                    continue;
                foreach (var name in bundle.AssetNames)
                {
                    if (!bundles.TryGetValue(name, out var having))
                        bundles.Add(name, having = []);
                    having.Add(bundle);
                }
            }
        }

        public override void LoadAsset(string assetName, ResourceLoadMethod method, Action<EngineObject?>? callback, Type? resType = null) =>
            callback?.Invoke(Find(assetName, resType ?? typeof(EngineObject)));

        public override void LoadGameObject(string assetName, ResourceLoadMethod method, Action<GameObject?>? callback) =>
            callback?.Invoke(Find(assetName, typeof(GameObject)) is GameObject template ? EngineObject.Copy(template) : null);

        private EngineObject? Find(string name, Type type) => bundles.GetValueOrDefault(name)?.Select(b => b.Load(name, type)).FirstOrDefault(a => a is not null);
    }
}
