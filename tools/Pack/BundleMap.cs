/*
 * Builds the asset map and the dependency manifest from the place of each asset. The constructor
 * goes through the assets twice: first to learn the bundle of each, then to gather the direct
 * needs, since an asset may use one that comes later. Bundles follows these needs to their end
 * with AllNeeds and yields both lists, the manifest once as a record and once as JSON. Names are
 * sorted ordinally, so the manifest's order doesn't depend on that of the assets.
 */
using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Text;
using Brimhold.Formats.Bundles;
using Brimhold.Formats.Content;
using Newtonsoft.Json;

namespace Brimhold.Pack;

/// <summary>
/// The two lists that the client reads first: which bundle has an asset, and which other bundles a bundle needs, directly or
/// through others. Bundles are named without their variant there; the client chooses that.
/// </summary>
internal sealed class BundleMap
{
    public const string AssetMapBundle = "config/resbundle.bundle";
    public const string ManifestBundle = "streamingassets.bundle";

    private readonly StringBuilder assetMap = new();
    /// <summary>
    /// Direct needs only, by names without variant. A bundle that needs nothing still has an entry,
    /// since AllNeeds looks up each bundle it meets.
    /// </summary>
    private readonly SortedDictionary<string, SortedSet<string>> needs = new(StringComparer.Ordinal);
    private readonly SortedSet<string> fileNames = new(StringComparer.Ordinal);

    public BundleMap(ContentLibrary library, Func<ContentAsset, BundlePlace> placeOf)
    {
        var bundleOf = new Dictionary<string, string>();
        var assets = library.Assets.Select(a => (Asset: a, Place: placeOf(a))).Where(a => a.Place.Name != BundlePlan.BuiltInBundle).ToList();
        foreach (var (asset, place) in assets)
        {
            needs.TryAdd(place.Name, new SortedSet<string>(StringComparer.Ordinal));
            fileNames.Add(place.FileName);
            // Where assets share a name, the first one keeps it, both in the map and when needs
            // are gathered.
            if (bundleOf.TryAdd(asset.Name, place.Name))
                assetMap.Append($"{asset.Name}|{place.Name}|{asset.Name}|{place.Pack}\n");
        }
        foreach (var (asset, place) in assets)
        {
            foreach (var used in UsedAssets.Of(asset))
            {
                // A used asset that has no known bundle, such as a built-in one, adds no need; nor
                // does one in the same bundle.
                if (bundleOf.TryGetValue(used.Name, out var other) && other != place.Name)
                    needs[place.Name].Add(other);
            }
        }
    }

    public IEnumerable<(string Bundle, ContentAsset[] Assets)> Bundles()
    {
        yield return (AssetMapBundle, [Text("resBundle", assetMap.ToString())]);
        var bundles = fileNames.Select(f => (Name: f, Needs: AllNeeds(f))).ToList();
        var record = new ListValue([.. bundles.Select(b => new RecordValue(null,
        [
            new("name", new TextValue(b.Name)),
            new("dependencies", new ListValue([.. b.Needs.Select(n => new TextValue(n))])),
        ]))]);
        yield return (ManifestBundle,
        [
            new ContentAsset { Name = "AssetBundleManifest", Kind = "BundleManifest", File = "", Record = new RecordValue(null, [new("bundles", record)]) },
            Text("StreamingAssets", ToJson(bundles)),
        ]);
    }

    /// <param name="fileName">May end in a variant, whose needs are those of all variants together.</param>
    private List<string> AllNeeds(string fileName)
    {
        // A file name with a variant is no key here: "ui/hud.bundle.hd" is looked up as
        // "ui/hud.bundle".
        var start = needs.ContainsKey(fileName) ? fileName : fileName[..fileName.LastIndexOf('.')];
        var found = new SortedSet<string>(StringComparer.Ordinal);
        var waiting = new Stack<string>([start]);
        while (waiting.TryPop(out var bundle))
        {
            foreach (var needed in needs[bundle])
            {
                // If A needs B, B needs C and C needs A, the result for A is B and C. Add refuses
                // what was found before, which ends the circle, and the start is never its own
                // need.
                if (needed != start && found.Add(needed))
                    waiting.Push(needed);
            }
        }
        return [.. found];
    }

    private static string ToJson(List<(string Name, List<string> Needs)> bundles)
    {
        var text = new StringWriter();
        using var json = new JsonTextWriter(text);
        json.WriteStartObject();
        json.WritePropertyName("bundles");
        json.WriteStartArray();
        foreach (var (name, needed) in bundles)
        {
            json.WriteStartObject();
            json.WritePropertyName("name");
            json.WriteValue(name);
            json.WritePropertyName("dependencies");
            json.WriteStartArray();
            needed.ForEach(json.WriteValue);
            json.WriteEndArray();
            json.WriteEndObject();
        }
        json.WriteEndArray();
        json.WriteEndObject();
        // The text is taken before the writer is disposed, so every object and array must have
        // been closed by the calls above.
        return text.ToString();
    }

    private static ContentAsset Text(string name, string text) =>
        new() { Name = name, Kind = AssetKinds.Text, File = "", Data = Encoding.UTF8.GetBytes(text) };
}
