/*
 * Signs and encrypts configuration files with two sets of keys, one for the packaged settings and
 * one for a tester's. Main loads or makes both sets, writes what the client needs of them into
 * settings.json, and then seals one of the two files, so that the client's values match the sealed
 * text. Encipher takes its own key from the same settings. The exit code is 0 for success, 1 for a
 * caught failure and 2 for wrong arguments.
 */
using System;
using System.IO;
using System.Security.Cryptography;
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Brimhold.Seal;

internal static class Program
{
    private const string Usage = """
        Seals the settings that the publisher packages with the game, so that only the client can read them and nobody can change them.
        Usage: Brimhold.Seal REPOSITORY [DEBUG-SETTINGS OUTPUT]
        The packaged ones are read from tools/Seal/family.json. With two more files it seals a tester's settings instead; OUTPUT then goes
        to ORNSDK/ornsdk.external.settings.txt in the tester's data folder.
        The private keys are made at the first time and stay in tools/Seal/keys. Where they are missing, new ones are made: the client must
        then be built anew, because it opens the settings with what is written into its own.
        """;

    private static int Main(string[] arguments)
    {
        // Two arguments are refused because the output would be missing. A leading dash, as in
        // --help, also shows the usage.
        if (arguments.Length is not (1 or 3) || arguments[0].StartsWith('-'))
        {
            Console.Error.WriteLine(Usage);
            return 2;
        }
        string repository = arguments[0], keys = Path.Combine(repository, "tools/Seal/keys"), settingsPath = Path.Combine(repository, "src/Framework/Util/settings.json");
        try
        {
            // Both sets are needed in either mode, since settings.json receives the values of
            // both.
            SealingKeys family = SealingKeys.Take(Path.Combine(keys, "family.json")), debug = SealingKeys.Take(Path.Combine(keys, "debug.json"));
            var settings = (JsonObject)JsonNode.Parse(File.ReadAllBytes(settingsPath))!;
            Tell(settings, "SDK_CONFIG", family);
            Tell(settings, "SDK_DEBUG", debug);
            // The other entries are kept. With the same stored keys, a second run writes the same
            // values again.
            File.WriteAllText(settingsPath, Text(settings) + "\n");
            if (arguments.Length == 3)
            {
                File.WriteAllText(arguments[2], debug.Seal(File.ReadAllText(arguments[1])));
                return 0;
            }
            var document = JsonNode.Parse(File.ReadAllBytes(Path.Combine(repository, "tools/Seal/family.json")))!;
            // Must come before Seal, which takes the document as it then stands. Only the copy in
            // memory changes; family.json keeps its text.
            Encipher(document["module"]?["event_collection"], settings);
            File.WriteAllText(Path.Combine(repository, "content/builtin/ORNSDK/conf.toml.txt"), family.Seal(document.ToJsonString()));
            return 0;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or JsonException or CryptographicException)
        {
            Console.Error.WriteLine($"Nothing was sealed: {e.Message}");
            return 1;
        }
    }

    private static void Tell(JsonObject settings, string prefix, SealingKeys keys) =>
        (settings[prefix + "_PUBLIC_KEY"], settings[prefix + "_AES_KEY"], settings[prefix + "_AES_IV"]) = keys.ForClient();

    /// <summary>The events' keys are enciphered once more.</summary>
    private static void Encipher(JsonNode? events, JsonObject settings)
    {
        using var aes = Aes.Create();
        // The text's bytes are the key itself, so it must have 16, 24 or 32 of them; another
        // length raises an exception that Main reports.
        aes.Key = Encoding.UTF8.GetBytes((string)settings["SDK_EVENTS_KEY"]!);
        foreach (var name in (string[])["access_key_id", "secret_key"])
        {
            // A missing entry, or a document without events, is passed over. The result is bytes,
            // hence Base64 to fit into JSON.
            if (events?[name] is { } value)
                events[name] = Convert.ToBase64String(aes.EncryptCbc(Encoding.UTF8.GetBytes((string)value!), Encoding.UTF8.GetBytes((string)settings["SDK_EVENTS_IV"]!)));
        }
    }

    /// <summary>
    /// The default encoder would write the plus signs of Base64 as escapes; this one leaves them
    /// readable.
    /// </summary>
    private static string Text(JsonNode node) =>
        node.ToJsonString(new JsonSerializerOptions { WriteIndented = true, Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping });
}
