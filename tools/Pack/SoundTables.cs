using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Text;
using Brimhold.Formats.Bundles;
using Brimhold.Formats.Content;

namespace Brimhold.Pack;

/// <summary>
/// Writes the two tables by which the game finds sounds: the bank of each event, and the bundles that hold banks. Banks of a bundle with
/// a scene are there with that scene, so such a bundle isn't listed.
/// </summary>
internal static class SoundTables
{
    private const string Events = "TovraSoundbanksInfoCfg", Packages = "TovraPckCfg";

    public static void Run(ContentLibrary library)
    {
        var withScenes = library.Assets.Where(a => a.Kind == AssetKinds.Scene).Select(BundleOf).ToHashSet();
        var banks = library.Assets.Where(a => a is { Kind: "SoundBank", Record: RecordValue }).ToList();
        var packages = banks.Select(BundleOf).Except(withScenes).ToList();
        if (packages.Count == 0)
            return;
        var lines = new StringBuilder();
        var known = new Dictionary<uint, string>();
        foreach (var bank in banks)
        {
            foreach (var sound in ((bank.Record as RecordValue)!["events"] as ListValue)?.Items.OfType<RecordValue>() ?? [])
            {
                if (sound["name"] is not TextValue { Text: var name })
                    continue;
                var id = sound["id"] is IntegerValue { Number: > 0 and <= uint.MaxValue } number ? (uint)number.Number : IdOf(name);
                if (known.TryAdd(id, name))
                    lines.Append($"{bank.Name}|{name}|{id}\n");
                else
                    library.Faults.Add(new ContentFault(bank.File, sound.Line, $"the event \"{name}\" has the same id as \"{known[id]}\" and won't be found"));
            }
        }
        var place = banks.Find(b => BundleOf(b) == packages[0])!.File;
        Add(Events, lines.ToString());
        Add(Packages, string.Concat(packages.Select(p => p + "\n")));

        string BundleOf(ContentAsset asset) => library.Plan.Of(Path.GetDirectoryName(asset.File)!.Replace('\\', '/')).Name;

        void Add(string name, string text) =>
            library.Assets.Add(new ContentAsset { Name = name, Kind = AssetKinds.Text, File = place, Data = Encoding.UTF8.GetBytes(text) });
    }

    /// <summary>The engine's hash of names (FNV-1a), by which events are known that say no id.</summary>
    private static uint IdOf(string name) => Encoding.UTF8.GetBytes(name).Aggregate(2166136261, (hash, next) => (hash ^ next) * 16777619);
}
