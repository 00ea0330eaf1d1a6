using System;
using System.IO;
using Quarn.Modular.Update;

namespace Brimhold.Pack;

/// <summary>
/// Numbers packed clients and releases in one row, so that a client is newer than all that was published before it, and drops
/// what it had downloaded, while a release is newer than the client that is to fetch it.
/// </summary>
internal sealed class Numbering(string output, string? realm)
{
    private readonly int packed = NumberOf(ModuleLists.ReadConfiguration(Path.Combine(output, "Android")));
    private readonly int published = realm is null ? 0 : NumberOf(ApplicationConfig.LoadConfigByPath(Path.Combine(realm, Publisher.ConfigurationFile)));

    public string Next(string firstNumbers) => $"{firstNumbers}.{Math.Max(packed, published) + 1}";

    /// <summary>The number stays when it gives exactly what is there already.</summary>
    public void Count(string firstNumbers, Action<string> pack, Func<bool> isWritten)
    {
        if (packed > 0 && published <= packed)
        {
            pack($"{firstNumbers}.{packed}");
            if (isWritten())
                return;
        }
        pack(Next(firstNumbers));
    }

    private static int NumberOf(ApplicationConfig? configuration) =>
        configuration?.resVersion is { } version && int.TryParse(version[(version.LastIndexOf('.') + 1)..], out var number) ? number : 0;
}
