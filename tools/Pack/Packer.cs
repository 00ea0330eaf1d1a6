/*
 * Builds one packing in memory and writes it at the end. The private constructor does most of the
 * work: it reads the library, runs the makers and checkers on it and fills the files dictionary
 * with bundles. Run skips all this when PackState finds nothing changed; else it adds version,
 * lists and configuration, saves what differs and records the new state. Release hands the
 * platform's files to Publisher instead. Faults are collected on the way and returned as text.
 */
using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Threading.Tasks;
using Brimhold.Formats;
using Brimhold.Formats.Bundles;
using Brimhold.Formats.Content;
using Brimhold.Formats.Release;

namespace Brimhold.Pack;

/// <summary>
/// After a skipped packing the faults are those of the last one and both counts are 0; otherwise
/// Bundles counts each file made, lists and configurations included.
/// </summary>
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
    /// <summary>
    /// Keys are paths relative to the output folder. The built-in bundle has its bare name, and the
    /// realm's configuration may lead out of the folder; the rest begin with PlatformFolder.
    /// </summary>
    private readonly SortedDictionary<string, byte[]> files = new(StringComparer.Ordinal);
    private readonly ModuleLists lists = new();

    private Packer(string content, string output, string? assemblies, string? made)
    {
        this.output = output;
        library = made is null ? ContentLibrary.Read(content) : ContentLibrary.Read(content, made);
        AtlasMaker.Run(library);
        CrowdBaker.Run(library, content);
        SoundTables.Run(library);
        BattleFiles.Run(library);
        faults = library.Faults;
        var catalog = assemblies is null ? null : ClassCatalog.Read(assemblies);
        // No class could be found in an empty catalog, so it counts as none: one fault tells of
        // it, and shaders stays null as well.
        if (catalog is { IsEmpty: true })
        {
            faults.Add(new ContentFault(assemblies!, 0, "there is no built program here, so classes and fields aren't checked"));
            catalog = null;
        }
        var shaders = catalog is null ? null : ShaderNames.Read(library, assemblies!);
        ScriptChecker.Run(library, shaders);
        CutsceneWriter.Run(library, catalog);
        GuideWriter.Run(library, catalog);
        new ContentChecker(library, catalog, shaders).Run();
        PackBundles();
    }

    /// <param name="realm">Is told which version the packed client has.</param>
    /// <param name="made">A folder with more content, which tools have made.</param>
    public static PackResult Run(string content, string output, string? assemblies, string? realm = null, string? made = null)
    {
        // Relative to the output, so that it can be a key in files and be found in state.Written:
        // with folders out and realm side by side it is ../realm/applicationConfig.txt.
        var configurationFile = realm is null ? null : Path.GetRelativePath(output, Path.Combine(realm, Publisher.ConfigurationFile));
        var state = PackState.Of(content, output, assemblies, made);
        // Unchanged content isn't enough when a realm is given: if the last packing didn't write
        // that realm's configuration, everything is packed again to write it.
        if (state.UnchangedFaults is { } known && (configurationFile is null || state.Written.Contains(configurationFile)))
            return new PackResult(known, 0, 0, true);
        var packer = new Packer(content, output, assemblies, made);
        // Count gets two callbacks: one puts the files of a version into the packer, the other
        // compares the packer's files with the disk. Without a release plan just the bundles are
        // saved.
        if (packer.library.Release is { } plan)
            new Numbering(output, realm).Count(plan.version, version => packer.AddVersion(plan, version, configurationFile), packer.IsWritten);
        packer.Save(state.Written);
        var told = packer.faults.Select(f => f.ToString()).ToList();
        // Has to follow the packer's Save, as the state records the sizes and times that the files
        // have on disk.
        state.Save(packer.files.Keys, told);
        return new PackResult(told, packer.files.Count, packer.library.Assets.Count, false);
    }

    /// <summary>Offers the content to clients as an update of what they were packed with.</summary>
    /// <returns>The faults, and the new version; null when nothing could be published.</returns>
    public static (IReadOnlyList<string> Faults, string? Version) Release(string content, string output, string assemblies, string realm, string? made = null)
    {
        if (ModuleLists.ReadConfiguration(Path.Combine(output, PlatformFolder)) is null)
            Run(content, output, assemblies, realm, made); // there must be a client first
        // This packer's Save isn't called, so the output keeps the list of what clients were
        // packed with, which Publisher compares against.
        var packer = new Packer(content, output, assemblies, made);
        string? version = null;
        if (packer.library.Release is { } plan)
        {
            version = new Numbering(output, realm).Next(plan.version);
            plan.configuration.resVersion = plan.configuration.updateDir = version;
            var platform = packer.files.Where(f => f.Key.StartsWith(PlatformFolder)).ToDictionary(f => f.Key[PlatformFolder.Length..], f => f.Value);
            new Publisher(realm, Publisher.Password(assemblies))
                .Publish(plan.configuration, platform, packer.lists, ModuleLists.ReadPackagedList(Path.Combine(output, PlatformFolder)), plan.laterPacks);
        }
        else
        {
            packer.faults.Add(new ContentFault(ReleasePlan.FileName, 0, "without it there are no versions, and nothing can be released"));
        }
        return ([.. packer.faults.Select(f => f.ToString())], version);
    }

    private void PackBundles()
    {
        // Bundles are built in parallel, but files, lists and the shared faults are changed
        // afterwards, on one thread. AsOrdered keeps the order of the assets, so faults come in
        // the same order each time.
        var byFile = library.Assets.ToLookup(a => PlaceOf(a).FileName);
        var packed = byFile.AsParallel().AsOrdered().Select(b => (FileName: b.Key, PlaceOf(b.First()).Pack, Result: Write(b))).ToArray();
        foreach (var (fileName, pack, (bytes, found)) in packed)
        {
            faults.AddRange(found);
            Add(fileName, bytes, pack);
        }
        var map = new BundleMap(library, PlaceOf);
        foreach (var (name, assets) in map.Bundles())
            Add(name, Write(assets).Bytes);
    }

    /// <summary>
    /// The built-in bundle enters no file list. When a name is taken, the first bundle stays and a
    /// fault is added.
    /// </summary>
    private void Add(string fileName, byte[] bytes, string pack = "")
    {
        if (!files.TryAdd(fileName == BundlePlan.BuiltInBundle ? fileName : PlatformFolder + fileName, bytes))
            faults.Add(new ContentFault(BundlePlan.FileName, 0, $"the bundle {fileName} is written by this tool and can't have other assets"));
        else if (fileName != BundlePlan.BuiltInBundle)
            lists.Add(pack, fileName, bytes);
    }

    /// <summary>Gives the packed client its version, its file lists and the configuration that it starts with.</summary>
    private void AddVersion(ReleasePlan plan, string version, string? configurationFile)
    {
        var builtIn = library.Assets.Where(a => PlaceOf(a).Name == BundlePlan.BuiltInBundle).ToList();
        // The constructor has already packed this bundle, so it is written anew with the version.
        // Old fields go first, so that a second call leaves one of each.
        if (builtIn.Find(a => a.Name == "GameGenParamConfig")?.Record is RecordValue parameters)
        {
            parameters.Fields.RemoveAll(f => f.Name is "CSVersion" or "InitResVersion");
            parameters.Fields.Add(new("CSVersion", new TextValue(version)));
            parameters.Fields.Add(new("InitResVersion", new TextValue(version)));
            files[BundlePlan.BuiltInBundle] = Write(builtIn).Bytes;
        }
        var configuration = plan.configuration;
        configuration.resVersion = configuration.updateDir = version;
        configuration.resModuleList.Clear();
        foreach (var (module, list) in lists.Write(plan.laterPacks))
        {
            files[PlatformFolder + module.assetItem!.name] = list;
            configuration.resModuleList.Add(module);
        }
        // The packaged list needs the modules gathered above, and the configuration is written out
        // once it holds them all.
        var (listName, packagedList) = lists.WritePackagedList(configuration.resModuleList);
        files[PlatformFolder + listName] = packagedList;
        var (configurationName, packagedConfiguration) = ModuleLists.WriteConfiguration(configuration);
        files[PlatformFolder + configurationName] = packagedConfiguration;
        if (configurationFile is not null)
            files[configurationFile] = configuration.ToBytes();
    }

    private bool IsWritten() => files.All(f => IsWritten(Path.Combine(output, f.Key), f.Value));

    private static bool IsWritten(string path, byte[] bytes) =>
        File.Exists(path) && new FileInfo(path).Length == bytes.Length && File.ReadAllBytes(path).AsSpan().SequenceEqual(bytes);

    /// <summary>
    /// The folder alone decides, so files of one folder share a place; the plan is asked with
    /// forward slashes on every system.
    /// </summary>
    private BundlePlace PlaceOf(ContentAsset asset) => library.Plan.Of(Path.GetDirectoryName(asset.File)!.Replace('\\', '/'));

    /// <summary>
    /// Runs on several threads at once, so it returns its faults rather than adding them to the
    /// shared list.
    /// </summary>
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
        // Of a and b before, with b and c now, a is deleted. Files that the last packing didn't
        // record stay.
        foreach (var stale in before.Except(files.Keys).Select(f => Path.Combine(output, f)).Where(File.Exists))
            File.Delete(stale);
        Parallel.ForEach(files, file =>
        {
            var path = Path.Combine(output, file.Key);
            if (IsWritten(path, file.Value))
                return;
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            // A client that starts meanwhile finds the old bundle or the new one, never half of it.
            WholeFile.Write(path, file.Value, file.Value.Length);
        });
    }
}
