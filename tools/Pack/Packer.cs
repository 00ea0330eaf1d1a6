using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Threading.Tasks;
using Brimhold.Formats.Bundles;
using Brimhold.Formats.Content;

namespace Brimhold.Pack;

internal sealed record PackResult(IReadOnlyList<string> Faults, int Bundles, int Assets, bool UpToDate);

/// <summary>
/// Packs a content folder: bundles below <c>Android/</c>, as the client's platform is called, the built-in resources beside
/// that folder. The same content gives the same bytes; unchanged files keep their time.
/// </summary>
internal sealed class Packer
{
    private const string PlatformFolder = "Android/";

    private readonly string output;
    private readonly ContentLibrary library;
    private readonly List<ContentFault> faults;
    private readonly SortedDictionary<string, byte[]> files = new(StringComparer.Ordinal);

    private Packer(string content, string output)
    {
        this.output = output;
        library = ContentLibrary.Read(content);
        faults = library.Faults;
    }

    public static PackResult Run(string content, string output, string? assemblies)
    {
        var state = PackState.Of(content, output, assemblies);
        if (state.UnchangedFaults is { } known)
            return new PackResult(known, 0, 0, true);
        var packer = new Packer(content, output);
        var catalog = assemblies is null ? null : ClassCatalog.Read(assemblies);
        if (catalog is { IsEmpty: true })
        {
            packer.faults.Add(new ContentFault(assemblies!, 0, "there is no built program here, so classes and fields aren't checked"));
            catalog = null;
        }
        new ContentChecker(packer.library, catalog).Run();
        packer.PackBundles();
        packer.Save(state.Written);
        var told = packer.faults.Select(f => f.ToString()).ToList();
        state.Save(packer.files.Keys, told);
        return new PackResult(told, packer.files.Count, packer.library.Assets.Count, false);
    }

    private void PackBundles()
    {
        var byFile = library.Assets.ToLookup(a => PlaceOf(a).FileName);
        var packed = byFile.AsParallel().AsOrdered().Select(b => (FileName: b.Key, Result: Write(b))).ToArray();
        foreach (var (fileName, (bytes, found)) in packed)
        {
            faults.AddRange(found);
            Add(fileName, bytes);
        }
        var map = new BundleMap(library, PlaceOf);
        foreach (var (name, assets) in map.Bundles())
            Add(name, Write(assets).Bytes);
    }

    private void Add(string fileName, byte[] bytes)
    {
        if (!files.TryAdd(fileName == BundlePlan.BuiltInBundle ? fileName : PlatformFolder + fileName, bytes))
            faults.Add(new ContentFault(BundlePlan.FileName, 0, $"the bundle {fileName} is written by this tool and can't have other assets"));
    }

    private BundlePlace PlaceOf(ContentAsset asset) => library.Plan.Of(Path.GetDirectoryName(asset.File)!.Replace('\\', '/'));

    private static (byte[] Bytes, List<ContentFault> Faults) Write(IEnumerable<ContentAsset> assets)
    {
        var found = new List<ContentFault>();
        var writer = new BundleWriter();
        foreach (var asset in assets)
            asset.AddTo(writer, found);
        var file = new MemoryStream();
        writer.Write(file);
        return (file.ToArray(), found);
    }

    private void Save(IEnumerable<string> before)
    {
        foreach (var stale in before.Except(files.Keys).Select(f => Path.Combine(output, f)).Where(File.Exists))
            File.Delete(stale);
        Parallel.ForEach(files, file =>
        {
            var path = Path.Combine(output, file.Key);
            if (File.Exists(path) && new FileInfo(path).Length == file.Value.Length && File.ReadAllBytes(path).AsSpan().SequenceEqual(file.Value))
                return;
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            // A client that starts meanwhile finds the old bundle or the new one, never half of it.
            File.WriteAllBytes(path + ".new", file.Value);
            File.Move(path + ".new", path, overwrite: true);
        });
    }
}
