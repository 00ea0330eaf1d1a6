using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Numerics;
using System.Runtime.InteropServices;
using Brimhold.Formats.Bundles;
using SharpGLTF.Schema2;

namespace Brimhold.Formats.Content;

/// <summary>
/// Makes animation clips of a glTF model's animations. The packed form is a record, and after it for each of its key tables
/// the times and then a row of values for each time: first all rotations, then positions, then scales.
/// </summary>
/// <param name="paths">Where each node lies below the model's root object.</param>
internal sealed class MotionImport(string model, string file, IReadOnlyDictionary<Node, string> paths)
{
    /// <summary>Curved ways between keys become straight ones of this length.</summary>
    private const float CurveStep = 1f / 60;

    /// <summary>Tracks with the same keys. Exported figures mostly have one such table.</summary>
    private sealed class Table(float[] times, bool stepped)
    {
        public float[] Times => times;
        public bool Stepped => stepped;
        public List<(string Path, float[][] Values)> Rotations { get; } = [];
        public List<(string Path, float[][] Values)> Positions { get; } = [];
        public List<(string Path, float[][] Values)> Scales { get; } = [];
        public IEnumerable<(string Path, float[][] Values)> All => Rotations.Concat(Positions).Concat(Scales);
    }

    /// <summary>The clip is the asset "Model/Name" and loads as "Name", so that many models can have a clip of one name.</summary>
    public ContentAsset Read(Animation animation)
    {
        var tables = new List<Table>();
        foreach (var channel in animation.Channels)
        {
            if (channel.TargetNode is { } node && paths.TryGetValue(node, out var path))
                Add(tables, channel, node, path);
        }
        // An animation may be cut out of a longer one; the clip begins with its first key.
        var start = tables.Select(t => t.Times[0]).DefaultIfEmpty().Min();
        var length = tables.Select(t => t.Times[^1]).DefaultIfEmpty().Max() - start;
        var loops = animation.Extras?["loop"]?.GetValueKind() == System.Text.Json.JsonValueKind.True;
        return new ContentAsset
        {
            Name = $"{model}/{animation.Name ?? $"Clip{animation.LogicalIndex}"}",
            Kind = AssetKinds.AnimationClip,
            File = file,
            Record = new RecordValue(null,
            [
                new("length", new RealValue(length)),
                new("loop", new FlagValue(loops)),
                new("keyTables", new ListValue([.. tables.Select(Head)])),
            ]),
            Data = Body(tables, start),
        };
    }

    private static void Add(List<Table> tables, AnimationChannel channel, Node node, string path)
    {
        var rest = node.LocalTransform.GetDecomposed();
        switch (channel.TargetNodePath)
        {
            case PropertyPath.rotation:
                var (turns, times, stepped) = Keys(channel.GetRotationSampler());
                TableOf(times, stepped).Rotations.Add((path, Array.ConvertAll(turns, q => new[] { q.X, -q.Y, -q.Z, q.W })));
                break;
            case PropertyPath.translation:
                var (places, placeTimes, placeStepped) = Keys(channel.GetTranslationSampler());
                if (Moves(places, rest.Translation))
                    TableOf(placeTimes, placeStepped).Positions.Add((path, Array.ConvertAll(places, v => new[] { -v.X, v.Y, v.Z })));
                break;
            case PropertyPath.scale:
                var (sizes, sizeTimes, sizeStepped) = Keys(channel.GetScaleSampler());
                if (Moves(sizes, rest.Scale))
                    TableOf(sizeTimes, sizeStepped).Scales.Add((path, Array.ConvertAll(sizes, v => new[] { v.X, v.Y, v.Z })));
                break;
        }

        Table TableOf(float[] times, bool stepped)
        {
            var known = tables.Find(t => t.Stepped == stepped && t.Times.AsSpan().SequenceEqual(times));
            if (known is null)
                tables.Add(known = new Table(times, stepped));
            return known;
        }
    }

    /// <summary>Exporters write a position and a scale for every bone, though few ever change.</summary>
    private static bool Moves(Vector3[] values, Vector3 rest) => Array.Exists(values, v => Vector3.DistanceSquared(v, rest) > 1e-10f);

    private static (T[] Values, float[] Times, bool Stepped) Keys<T>(IAnimationSampler<T> sampler)
    {
        if (sampler.InterpolationMode != AnimationInterpolationMode.CUBICSPLINE)
        {
            var keys = sampler.GetLinearKeys().ToArray();
            return (Array.ConvertAll(keys, k => k.Value), Array.ConvertAll(keys, k => k.Key), sampler.InterpolationMode == AnimationInterpolationMode.STEP);
        }
        var ends = sampler.GetCubicKeys().Select(k => k.Key).ToArray();
        var steps = Math.Max(1, (int)MathF.Ceiling((ends[^1] - ends[0]) / CurveStep));
        var times = ends.Length == 1 ? ends : [.. Enumerable.Range(0, steps + 1).Select(i => ends[0] + (ends[^1] - ends[0]) * i / steps)];
        var curve = sampler.CreateCurveSampler();
        return (Array.ConvertAll(times, curve.GetPoint), times, false);
    }

    private static RecordValue Head(Table table)
    {
        ContentField Paths(string name, List<(string Path, float[][])> tracks) =>
            new(name, new ListValue([.. tracks.Select(t => new TextValue(t.Path))]));
        return new RecordValue(null,
        [
            new("count", new IntegerValue(table.Times.Length)),
            new("stepped", new FlagValue(table.Stepped)),
            Paths("rotations", table.Rotations),
            Paths("positions", table.Positions),
            Paths("scales", table.Scales),
        ]);
    }

    private static byte[] Body(List<Table> tables, float start)
    {
        var body = new MemoryStream();
        foreach (var table in tables)
        {
            Write(Array.ConvertAll(table.Times, t => t - start));
            for (var key = 0; key < table.Times.Length; key++)
            {
                foreach (var (_, values) in table.All)
                    Write(values[key]);
            }
        }
        return body.ToArray();

        void Write(float[] values) => body.Write(MemoryMarshal.AsBytes<float>(values));
    }
}
