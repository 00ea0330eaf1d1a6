using System;
using System.Collections.Generic;

namespace Brimhold.Formats.Content;

/// <summary>Where the assets of a folder go.</summary>
/// <param name="Name">As callers ask for it, without a variant.</param>
/// <param name="Variant">Ends the file's name, so that one bundle can have a form for each language; empty for most.</param>
/// <param name="Pack">The resource pack that brings the bundle; empty when it always comes.</param>
public sealed record BundlePlace(string Name, string Variant = "", string Pack = "")
{
    public string FileName => Variant.Length == 0 ? Name : $"{Name}.{Variant}";
}

/// <summary>
/// Assigns folders to bundles. <c>bundles.json</c> names the folders whose whole content shares a bundle; any other folder
/// makes a bundle of its own, named by its path.
/// </summary>
public sealed class BundlePlan
{
    public const string FileName = "bundles.json";

    /// <summary>The folder of what comes with the program: always there, found by path instead of by name.</summary>
    public const string BuiltInFolder = "builtin";

    /// <summary>The bundle of that folder; it lies beside the platform's folder, not in it.</summary>
    public const string BuiltInBundle = "builtin.bundle";

    private readonly Dictionary<string, BundlePlace> folders = new() { [BuiltInFolder] = new BundlePlace(BuiltInBundle) };

    /// <param name="files">The paths of all content.</param>
    public void Read(byte[] file, IEnumerable<string> files, Action<int, string> fault)
    {
        if (TextForm.ReadValue(file) is not RecordValue record)
            throw new ContentException("folders and their bundles were expected: {\"folder\":\"name.bundle\"}");
        var known = new HashSet<string>();
        foreach (var path in files)
        {
            for (var at = Above(path); at.Length > 0 && known.Add(at); at = Above(at))
            {
            }
        }
        foreach (var (folder, value) in record.Fields)
        {
            // One that is like no other may still come, or be made by tools.
            if (!known.Contains(folder.Trim('/')) && NearNames.After(folder, known, onlyAlike: true) is { Length: > 0 } meant)
                fault(value.Line, $"there is no folder \"{folder}\" with content{meant}");
            if ((value as RecordValue)?.Fields.Find(f => f.Name is not ("bundle" or "variant" or "pack")) is { Name: { } other, Value: var setting })
                fault(setting.Line, $"\"{other}\" is unknown here; there can be bundle, variant, pack");
            var place = value switch
            {
                TextValue name => new BundlePlace(name.Text),
                RecordValue all when all["bundle"] is TextValue name =>
                    new BundlePlace(name.Text, (all["variant"] as TextValue)?.Text ?? "", (all["pack"] as TextValue)?.Text ?? ""),
                _ => null,
            };
            if (place is null || !IsName(place.Name) || !IsName(place.Variant) && place.Variant.Length > 0)
                fault(value.Line, $"\"{folder}\" needs a bundle name, or {{\"bundle\":...,\"variant\":...,\"pack\":...}}");
            else
                folders[folder.Trim('/')] = place;
        }
    }

    /// <param name="folder">Relative to the content folder, with "/"; empty for that folder itself.</param>
    public BundlePlace Of(string folder)
    {
        for (var at = folder; at.Length > 0; at = Above(at))
        {
            if (folders.TryGetValue(at, out var place))
                return place;
        }
        return new BundlePlace(folder.Length == 0 ? "content.bundle" : folder.ToLowerInvariant() + ".bundle");
    }

    internal static string Above(string path) => path.LastIndexOf('/') is var slash and > 0 ? path[..slash] : "";

    // Names become paths below the output folder, and fields of the asset map, which "|" divides.
    private static bool IsName(string name) =>
        name.Length > 0 && name[0] != '/' && !name.Contains("..") && name.AsSpan().IndexOfAny("|\\:\n\r\t\"") < 0;
}
