using Brimhold.Engine;
using ORN.Core.Configuration;
using ORN.Framework;

namespace Plateform;

/// <summary>Holds the game's one SDK, which is made by the first look at it.</summary>
[HiddenFromScripts]
public static class KungfuInstance
{
    private static Kungfu? instance;
    private static ORNConfigurationProvider? provider;

    /// <summary>There must be a provider before the first call.</summary>
    public static Kungfu Get() => instance ??= new Kungfu(provider!);

    /// <summary>Counts for the next SDK; the one that is there keeps its own.</summary>
    public static void SetConfigurationProvider(ORNConfigurationProvider provider) => KungfuInstance.provider = provider;

    /// <summary>Ends the SDK, so that the next look at it makes another.</summary>
    public static void Reset(string newGameId)
    {
        instance?.Uninitialize(newGameId);
        instance = null;
    }

    public static bool IsNull() => instance == null;
}
