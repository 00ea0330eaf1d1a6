using System.Collections.Generic;
using System.IO;
using System.Linq;
using ICSharpCode.SharpZipLib.Zip;
using Newtonsoft.Json.Linq;
using Quarn.Modular.Update;

namespace Brimhold.Pack;

/// <summary>
/// Puts a release where a realm serves it. Every file lies there by itself; changed small files are also in one archive, and so are
/// the files of a resource pack that clients don't have at all.
/// </summary>
internal sealed class Publisher(string realm, string password)
{
    public const string ConfigurationFile = "applicationConfig.txt";

    private const string PlatformFolder = "Android";
    private const int KeptReleases = 2;

    // One request for many small files is faster; large ones are better fetched alone, and again alone when the connection breaks.
    private const int LargestInArchive = 256 * 1024;

    /// <summary>The archives' password, from the settings of the built client, which has to open them.</summary>
    public static string Password(string assemblies) =>
        (string?)JObject.Parse(File.ReadAllText(Path.Combine(assemblies, "settings.json")))["ZIP_PASSWORD"] ?? "";

    /// <param name="files">Those of the platform's folder, by name.</param>
    /// <param name="packaged">What clients had before their first update.</param>
    public void Publish(ApplicationConfig configuration, IReadOnlyDictionary<string, byte[]> files, ModuleLists lists,
        IReadOnlyDictionary<string, AssetItemInfo> packaged, ICollection<string> laterPacks)
    {
        var releases = Path.Combine(realm, PlatformFolder);
        var folder = Path.Combine(releases, configuration.updateDir);
        if (Directory.Exists(folder))
            Directory.Delete(folder, true);
        foreach (var (name, bytes) in files)
            Write(Path.Combine(folder, name), bytes);

        var archives = lists.Names.ToDictionary(module => module, module => WriteArchive(folder, module, files, lists[module], packaged));
        foreach (var (module, list) in lists.Write(laterPacks))
        {
            Write(Path.Combine(folder, module.assetItem!.name), list);
            (module.zipItem, module.zipUpdateItem) = archives[module.name];
            configuration.resModuleList.Add(module);
        }
        // Clients see the release from here on, complete.
        ApplicationConfig.SaveToFile(Path.Combine(realm, ConfigurationFile), configuration);
        foreach (var old in Directory.GetDirectories(releases).OrderByDescending(Directory.GetCreationTimeUtc).Skip(KeptReleases))
            Directory.Delete(old, true);
    }

    /// <summary>Marks the files that it takes, so that clients look for exactly these in it.</summary>
    private (AssetItemInfo? Whole, AssetItemInfo? Changes) WriteArchive(string folder, string module, IReadOnlyDictionary<string, byte[]> files,
        List<AssetItemInfo> list, IReadOnlyDictionary<string, AssetItemInfo> packaged)
    {
        if (!list.Exists(f => packaged.ContainsKey(f.name)))
            return (Archive(folder, $"archives/{module}.zip", files, list), null);
        var changed = list.FindAll(f => f.size <= LargestInArchive && (!packaged.TryGetValue(f.name, out var old) || old.hash != f.hash));
        if (changed.Count < 2)
            return (null, null);
        foreach (var file in changed)
            file.bZip = 1;
        return (null, Archive(folder, $"archives/{module}-changes.zip", files, changed));
    }

    private AssetItemInfo Archive(string folder, string name, IReadOnlyDictionary<string, byte[]> files, List<AssetItemInfo> content)
    {
        var archive = new MemoryStream();
        using (var zip = new ZipOutputStream(archive) { IsStreamOwner = false, Password = password })
        {
            zip.SetLevel(0); // bundles are compressed
            foreach (var file in content)
            {
                zip.PutNextEntry(new ZipEntry(file.name) { Size = file.size, AESKeySize = 256 });
                zip.Write(files[file.name]);
                zip.CloseEntry();
            }
        }
        var bytes = archive.ToArray();
        Write(Path.Combine(folder, name), bytes);
        return ModuleLists.Describe(name, bytes);
    }

    private static void Write(string path, byte[] bytes)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllBytes(path, bytes);
    }
}
