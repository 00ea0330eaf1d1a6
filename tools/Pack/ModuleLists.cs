using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Security.Cryptography;
using System.Text;
using Brimhold.Formats.Bundles;
using Quarn.Modular.Update;

namespace Brimhold.Pack;

/// <summary>
/// The files of the platform's folder by module: those of each resource pack, and all others in the module "base". Each module
/// has a bundle with the list of its files.
/// </summary>
internal sealed class ModuleLists
{
    public const string BaseModule = "base";
    private const string PackagedList = "apk_assetbundlesInfo";
    private const string PackagedListBundle = "config/apk_assetbundlesinfo.bundle";
    private const string ConfigurationBundle = "config/applicationConfig.bundle";

    private readonly SortedDictionary<string, List<AssetItemInfo>> modules = new(StringComparer.Ordinal);

    public IEnumerable<string> Names => modules.Keys;

    public List<AssetItemInfo> this[string module] => modules[module];

    public void Add(string module, string name, byte[] bytes)
    {
        if (module.Length == 0)
            module = BaseModule;
        if (!modules.TryGetValue(module, out var files))
            modules.Add(module, files = []);
        files.Add(Describe(name, bytes));
    }

    /// <summary>The bundles with the lists, and what the configuration says of the modules.</summary>
    public List<(ResModuleInfo Module, byte[] List)> Write(ICollection<string> laterPacks) =>
    [
        .. modules.Select(m =>
        {
            var list = TextBundle(m.Key, ToText(m.Value));
            // One that excludes others is enabled by the player's choice, such as the language.
            var type = m.Key.Contains('-') ? m.Key[..m.Key.IndexOf('-')] : "";
            return (new ResModuleInfo
            {
                name = m.Key,
                type = type,
                bUse = type.Length == 0,
                flag = laterPacks.Contains(m.Key) ? 0 : 1,
                assetItem = Describe($"moduleinfo/{m.Key}.bundle", list),
            }, list);
        }),
    ];

    /// <summary>The list of what comes with the client.</summary>
    public (string Bundle, byte[] Bytes) WritePackagedList(IEnumerable<ResModuleInfo> all) =>
        (PackagedListBundle, TextBundle(PackagedList, ToText(modules.Values.SelectMany(f => f).Concat(all.Select(m => m.assetItem!)))));

    public static (string Bundle, byte[] Bytes) WriteConfiguration(ApplicationConfig configuration) =>
        (ConfigurationBundle, Bundle("applicationConfig", configuration.ToBytes()));

    /// <summary>The files that a packed client has, by name.</summary>
    public static Dictionary<string, AssetItemInfo> ReadPackagedList(string platformFolder) =>
        AssetItemInfo.ParseList(Encoding.UTF8.GetString(ReadOnly(platformFolder, PackagedListBundle) ?? [])).ToDictionary(f => f.name);

    /// <returns>null when nothing has been packed there</returns>
    public static ApplicationConfig? ReadConfiguration(string platformFolder) =>
        ReadOnly(platformFolder, ConfigurationBundle) is { } record ? ApplicationConfig.FromBytes(record) : null;

    public static AssetItemInfo Describe(string name, byte[] bytes)
    {
        var digest = Convert.ToHexStringLower(MD5.HashData(bytes));
        return new AssetItemInfo { name = name, hash = digest, md5 = digest, size = bytes.Length, bAutoToLower = false };
    }

    private static string ToText(IEnumerable<AssetItemInfo> files) => string.Concat(files.Select(f => $"{f}\n"));

    private static byte[] TextBundle(string name, string text) => Bundle(name, Encoding.UTF8.GetBytes(text));

    private static byte[] Bundle(string name, byte[] bytes)
    {
        var writer = new BundleWriter();
        writer.Add(name, AssetKinds.Text, bytes, []);
        var file = new MemoryStream();
        writer.Write(file);
        return file.ToArray();
    }

    private static byte[]? ReadOnly(string platformFolder, string bundle)
    {
        var path = Path.Combine(platformFolder, bundle);
        if (!File.Exists(path))
            return null;
        try
        {
            using var file = BundleFile.Open(path);
            return file.Read(file.Entries.Single());
        }
        catch (Exception e) when (e is DamagedBundleException or InvalidOperationException)
        {
            return null;
        }
    }
}
