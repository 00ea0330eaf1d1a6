using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>The loaded banks. Each is counted: it goes when it has been unloaded as often as it was loaded.</summary>
public static class SoundBanks
{
    /// <summary>Bundles that may hold banks, by their paths. They are opened when a bank isn't found in those that are open.</summary>
    public static IReadOnlyList<string> Packages { get; set; } = [];

    /// <returns>false, with one logged line, when there is no such bank</returns>
    public static bool Load(string name) => false;

    public static void Unload(string name)
    {
    }

    /// <summary>Whatever the count, and with all that plays from it.</summary>
    public static void UnloadNow(string name)
    {
    }

    public static void ReloadAll()
    {
    }
}
