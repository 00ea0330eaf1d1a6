/*
 * Compares loading from bundles with reading and decoding the same files directly, and copying a
 * tree of objects with building it in code. For each kind of content Run writes a folder of files
 * with WriteContent, packs it with Pack, and times LoadBundle against LoadFiles. The paths of the
 * bundles are kept for a comparison of all kinds together and for CopyTrees, which takes its
 * template from the third. Template and Build describe the same tree and must be changed together.
 */
using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Text;
using System.Text.Json;
using Brimhold.Engine;
using Brimhold.Formats.Bundles;
using Brimhold.Formats.Content;
using SkiaSharp;

namespace Brimhold.Bench;

/// <summary>
/// Loading assets from bundles beside doing the same by hand: reading each file and decoding it with the library made for it.
/// And copying a tree of objects beside building the same tree by code.
/// </summary>
public static class AssetBench
{
    private const int Files = 1000;
    /// <summary>
    /// The position is the kind that WriteContent chooses by, and CopyTrees is given the bundle at
    /// position 2, so the order matters.
    /// </summary>
    private static readonly string[] Kinds = ["texts", "pictures", "templates"];

    /// <summary>
    /// The templates name this type and its fields in their JSON, so a change of name here needs
    /// the same change in Template.
    /// </summary>
    public sealed class Unit : Behaviour
    {
        public int number;
        public string label = "";
        public Vector3 place;
        public Unit? next;
        public float[] levels = [];
    }

    public static void Run()
    {
        var folder = Directory.CreateTempSubdirectory("brimhold-bench-").FullName;
        try
        {
            using var host = new EngineHost(new HostOptions { Graphics = false, DataFolder = Path.Combine(folder, ".data") });
            var bundles = new string[Kinds.Length];
            for (var kind = 0; kind < Kinds.Length; kind++)
            {
                var files = Directory.CreateDirectory(Path.Combine(folder, Kinds[kind])).FullName;
                WriteContent(files, kind);
                var bundle = bundles[kind] = Pack(files);
                Measure.Ratio($"loading {Files} {Kinds[kind]} from a bundle, against reading and decoding their files",
                    () => LoadBundle(bundle), () => LoadFiles(files));
            }
            Measure.Ratio($"all {Files * Kinds.Length} together", () => Array.ForEach(bundles, LoadBundle),
                () => Array.ForEach(Kinds, k => LoadFiles(Path.Combine(folder, k))));
            CopyTrees(bundles[2]);
        }
        finally
        {
            // The host keeps its data in a folder below this one, and is disposed at the end of
            // the try block before the deletion.
            Directory.Delete(folder, true);
        }
    }

    private static void WriteContent(string folder, int kind)
    {
        // The fixed seed gives the same texts and pictures in every run of the program.
        var random = new Random(1);
        for (var i = 0; i < Files; i++)
        {
            if (kind == 0)
                File.WriteAllText(Path.Combine(folder, $"text{i}.txt"), string.Join(' ', Enumerable.Range(0, 400).Select(_ => random.Next(1000))));
            else if (kind == 1)
                File.WriteAllBytes(Path.Combine(folder, $"picture{i}.png"), Picture(random));
            else
                File.WriteAllText(Path.Combine(folder, $"unit{i}.template.json"), Template(i));
        }
    }

    private static byte[] Picture(Random random)
    {
        using var picture = new SKBitmap(64, 64);
        using var canvas = new SKCanvas(picture);
        using var paint = new SKPaint();
        for (var i = 0; i < 20; i++)
        {
            // Next gives at most 31 bits, and the mask sets the top eight, which are alpha, so
            // every circle is opaque.
            paint.Color = new SKColor((uint)random.Next() | 0xFF000000);
            canvas.DrawCircle(random.Next(64), random.Next(64), random.Next(20), paint);
        }
        return picture.Encode(SKEncodedImageFormat.Png, 100).ToArray();
    }

    /// <summary>
    /// Writes ten objects as a binary tree: the parent of id n is n / 2, so 2 and 3 hang from 1,
    /// and 10 hangs from 5. The first has no parent. Each Unit points to the next by id, and the
    /// last, 109, points back to 100, which closes a ring.
    /// </summary>
    private static string Template(int number)
    {
        var text = new StringBuilder("{ \"objects\": [");
        for (var i = 0; i < 10; i++)
        {
            text.Append(i == 0 ? "" : ",");
            text.Append($$"""
                { "id": {{i + 1}}, {{(i == 0 ? "" : $"\"parent\": {(i + 1) / 2},")}} "name": "part{{i}}", "components": [
                  { "type": "Transform", "fields": { "localPosition": { "x": {{i}}, "y": 1.5, "z": -2 } } },
                  { "id": {{i + 100}}, "type": "Unit", "fields": { "number": {{number}}, "label": "unit {{number}}", "place": { "x": 1, "y": 2, "z": 3 },
                    "next": { "ref": {{(i + 1) % 10 + 100}} }, "levels": [1, 2.5, 3] } } ] }
                """);
        }
        return text.Append("] }").ToString();
    }

    private static string Pack(string folder)
    {
        var writer = new BundleWriter();
        var faults = new List<ContentFault>();
        foreach (var asset in ContentLibrary.Read(folder).Assets)
            asset.AddTo(writer, faults);
        // The bundle lies among the files it was made from. LoadFiles lists it as well, but its
        // ending matches no branch there, so it is not read.
        var path = Path.Combine(folder, ".all.bundle");
        using var file = File.Create(path);
        writer.Write(file);
        return path;
    }

    private static void LoadBundle(string path)
    {
        var bundle = Bundle.Open(path)!;
        foreach (var asset in bundle.LoadAll())
        {
            // Asking for the text makes this side produce the string, as ReadAllText does on the
            // other.
            if (asset is TextAsset text)
                _ = text.Text;
        }
        // The objects go with the bundle, so that the next round has to load them again.
        bundle.Unload(withObjects: true);
    }

    private static void LoadFiles(string folder)
    {
        foreach (var file in Directory.GetFiles(folder, "*.*"))
        {
            if (file.EndsWith(".txt", StringComparison.Ordinal))
                _ = File.ReadAllText(file);
            else if (file.EndsWith(".png", StringComparison.Ordinal))
                SKBitmap.Decode(file).Dispose();
            else if (file.EndsWith(".json", StringComparison.Ordinal))
                JsonDocument.Parse(File.ReadAllBytes(file)).Dispose();
        }
    }

    private static void CopyTrees(string path)
    {
        // This template carries the number 3 and the label "unit 3", the values that Build sets by
        // hand.
        var template = Bundle.Open(path)!.Load<GameObject>("unit3")!;
        var made = new List<GameObject>();
        Measure.Ratio("copying a template of 10 objects 100 times, against making them by code",
            () => Make(made, () => EngineObject.Copy(template)), () => Make(made, Build));
    }

    /// <summary>
    /// The destruction of the 100 trees is inside the measured time on both sides. The list is
    /// emptied at the end because both sides share it.
    /// </summary>
    private static void Make(List<GameObject> made, Func<GameObject> make)
    {
        for (var i = 0; i < 100; i++)
            made.Add(make());
        made.ForEach(EngineObject.DestroyNow);
        made.Clear();
    }

    private static GameObject Build()
    {
        var units = new Unit[10];
        for (var i = 0; i < units.Length; i++)
        {
            var item = new GameObject($"part{i}");
            // The parent index is that of Template less one, as the array counts from 0: part 9
            // hangs from units[4]. A parent always comes earlier, so it is already made.
            if (i > 0)
                item.Transform.SetParent(units[(i + 1) / 2 - 1].Transform, false);
            item.Transform.LocalPosition = new Vector3(i, 1.5f, -2);
            units[i] = item.AddComponent<Unit>();
            (units[i].number, units[i].label, units[i].place, units[i].levels) = (3, "unit 3", new Vector3(1, 2, 3), [1, 2.5f, 3]);
        }
        // Needs a loop of its own, since a unit's neighbour does not exist yet while the units are
        // being made.
        for (var i = 0; i < units.Length; i++)
            units[i].next = units[(i + 1) % 10];
        return units[0].GameObject;
    }
}
