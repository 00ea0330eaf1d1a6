using System.Collections.Generic;
using System.Text;
using Brimhold.Formats.Content;
using Newtonsoft.Json;
using Quarn.Modular.Update;

namespace Brimhold.Formats.Release;

/// <summary>What <c>release.json</c> in a content folder says about its clients and updates. Content without it has neither versions nor updates.</summary>
public sealed class ReleasePlan
{
    public const string FileName = "release.json";

    /// <summary>The first numbers of every version; the last one counts up by itself.</summary>
    public string version = "1.0";

    /// <summary>Sent to the clients. Versions, the release's folder and the modules are filled in.</summary>
    public ApplicationConfig configuration = new();

    /// <summary>Resource packs whose files may come while the game runs.</summary>
    public List<string> laterPacks = [];

    /// <exception cref="ContentException">It can't be understood.</exception>
    public static ReleasePlan Read(byte[] file)
    {
        var strict = new JsonSerializerSettings { MissingMemberHandling = MissingMemberHandling.Error };
        try
        {
            return JsonConvert.DeserializeObject<ReleasePlan>(Encoding.UTF8.GetString(file).TrimStart('\uFEFF'), strict)
                ?? throw new ContentException("{ was expected");
        }
        catch (JsonException e)
        {
            throw new ContentException(e.Message, (e as JsonReaderException)?.LineNumber ?? (e as JsonSerializationException)?.LineNumber ?? 0);
        }
    }
}
