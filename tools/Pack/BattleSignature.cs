using System;
using System.Linq;
using System.Security.Cryptography;
using System.Text;
using Brimhold.Formats.Content;

namespace Brimhold.Pack;

/// <summary>
/// Players keep the files of the battle rules until their signature changes. Where authors give none it is made from what the files say,
/// and where they go.
/// </summary>
internal static class BattleSignature
{
    private const string Signature = "ConfigSignature", Files = "ConfigFilePaths";

    public static void Run(ContentLibrary library)
    {
        foreach (var asset in library.Assets.Where(a => a.Kind is "BattleConfigPathCollect" or "OpenBattleConfigPathCollect"))
        {
            if (asset.Record is not RecordValue settings || settings[Signature] is not null)
                continue;
            using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
            hash.AppendData(Encoding.UTF8.GetBytes(PlainForm.Json(settings)));
            foreach (var name in ((settings[Files] as RecordValue)?["_keys"] as ListValue)?.Items.OfType<TextValue>() ?? [])
            {
                foreach (var file in library.Assets.Where(a => a.Name == name.Text))
                    hash.AppendData(file.Data.Span);
            }
            settings.Fields.Add(new ContentField(Signature, new TextValue(Convert.ToHexStringLower(hash.GetHashAndReset()[..8]))));
        }
    }
}
