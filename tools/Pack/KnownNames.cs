using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Formats.Content;

namespace Brimhold.Pack;

/// <summary>What other files can name.</summary>
internal sealed class KnownNames
{
    private readonly HashSet<string> sounds = [];

    /// <param name="shaders">null when they aren't checked.</param>
    public KnownNames(ContentLibrary library, ShaderNames? shaders = null)
    {
        Shaders = shaders;
        foreach (var asset in library.Assets)
        {
            if (!Assets.TryGetValue(asset.Name, out var named))
                Assets.Add(asset.Name, named = []);
            named.Add(asset);
            if (asset is { Kind: "SoundBank", Record: RecordValue bank })
                sounds.UnionWith(((bank["events"] as ListValue)?.Items ?? []).OfType<RecordValue>().Select(e => (e["name"] as TextValue)?.Text ?? ""));
        }
    }

    /// <summary>By their names, which a texture and its sprite share.</summary>
    public Dictionary<string, List<ContentAsset>> Assets { get; } = [];

    public ShaderNames? Shaders { get; }

    /// <summary>Also of an effect that comes in variants for weak devices only.</summary>
    /// <returns>What is wrong, or null.</returns>
    public string? MissingAsset(string name) =>
        Assets.ContainsKey(name) || Assets.Keys.Any(n => n.StartsWith(name + "_Level_", StringComparison.Ordinal))
            ? null
            : $"there is no asset \"{name}\"{NearNames.After(name, Assets.Keys, onlyAlike: true)}";

    /// <inheritdoc cref="MissingAsset"/>
    public string? MissingSound(string name) =>
        sounds.Contains(name) ? null : $"there is no sound event \"{name}\"{NearNames.After(name, sounds, onlyAlike: true)}";
}
