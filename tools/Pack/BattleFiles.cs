/*
 * Checks the lists that name the battle rule files, and signs those without a signature. For each
 * such asset, Check pairs names with paths, reports names without a file and has Rulebook read the
 * heroes and skills of each folder; Sign then hashes the settings and the bytes of the files. Both
 * add only to the faults and the asset's own fields, because Run is still walking through
 * library.Assets, which must not change meanwhile.
 */
using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Security.Cryptography;
using System.Text;
using Brimhold.Formats.Bundles;
using Brimhold.Formats.Content;
using Brimhold.Formats.Rules;

namespace Brimhold.Pack;

/// <summary>
/// The files of the battle rules. Players keep them until their signature changes; where authors give none it is made from what the files say,
/// and where they go. The game would tell a fault in them by another name, and only when nobody fights.
/// </summary>
internal sealed class BattleFiles(ContentLibrary library, ContentAsset asset, RecordValue settings)
{
    private const string Signature = "ConfigSignature", Files = "ConfigFilePaths";

    /// <summary>Where the game looks for them.</summary>
    private const string Bundle = "config/battleconfig.bundle";

    private List<TextValue> Names => TextsIn("_keys");

    private List<TextValue> Paths => TextsIn("_values");

    public static void Run(ContentLibrary library)
    {
        foreach (var asset in library.Assets.Where(a => a.Kind is "BattleConfigPathCollect" or "OpenBattleConfigPathCollect"))
        {
            if (asset.Record is not RecordValue settings)
                continue;
            var files = new BattleFiles(library, asset, settings);
            files.Check();
            files.Sign();
        }
    }

    private void Sign()
    {
        if (settings[Signature] is not null)
            return;
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        // The settings hold the names and paths, so moving a file changes the hash just as editing
        // it does. They must be hashed before the signature is added to them.
        hash.AppendData(Encoding.UTF8.GetBytes(PlainForm.Json(settings)));
        foreach (var name in Names)
        {
            foreach (var file in library.Assets.Where(a => a.Name == name.Text))
                hash.AppendData(file.Data.Span);
        }
        // The first 8 of the hash's 32 bytes, as 16 hexadecimal digits.
        settings.Fields.Add(new ContentField(Signature, new TextValue(Convert.ToHexStringLower(hash.GetHashAndReset()[..8]))));
    }

    private void Check()
    {
        var known = library.Assets.FindAll(a => a.Kind == AssetKinds.Text && library.Plan.Of(Path.GetDirectoryName(a.File)!.Replace('\\', '/')).Name == Bundle);
        var placed = new Dictionary<(string Folder, string Name), ContentAsset?>();
        foreach (var (name, path) in Names.Zip(Paths))
        {
            // A name without a file is kept with null, so that the check of folders can tell a
            // file already reported from one that was never listed.
            var file = placed[(Path.GetDirectoryName(path.Text)!, Path.GetFileName(path.Text))] = known.Find(a => a.Name == name.Text);
            if (file is null)
                Fault(name.Line, $"there is no file \"{name.Text}\" in {Bundle}{NearNames.After(name.Text, known.Select(a => a.Name))}");
        }
        // Others than these are for a battle engine of the game's own.
        foreach (var folder in placed.Keys.Where(k => k.Name is Rulebook.HeroFile or Rulebook.SkillFile).Select(k => k.Folder).Distinct())
        {
            if (!placed.TryGetValue((folder, Rulebook.HeroFile), out var heroes) || !placed.TryGetValue((folder, Rulebook.SkillFile), out var skills))
                Fault(settings[Files]!.Line, $"\"{folder}\" needs both {Rulebook.HeroFile} and {Rulebook.SkillFile}");
            else if (heroes is not null && skills is not null)
                _ = new Rulebook(name => FileOf(name).Data.ToArray(), fault => library.Faults.Add(fault with { File = FileOf(fault.File).File }));

            // The Rulebook is made only for the faults it finds. It knows its files by their rule
            // names, which lead from here to the asset's bytes and, for a fault, to its path.
            ContentAsset FileOf(string name) => name == Rulebook.HeroFile ? heroes! : skills!;
        }
    }

    /// <summary>
    /// A list that is missing or of another shape counts as empty.
    /// </summary>
    private List<TextValue> TextsIn(string list) => [.. ((settings[Files] as RecordValue)?[list] as ListValue)?.Items.OfType<TextValue>() ?? []];

    private void Fault(int line, string message) => library.Faults.Add(new ContentFault(asset.File, line, message));
}
