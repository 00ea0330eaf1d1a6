using System;

namespace Brimhold.Toolkit.Resources;

public static class VersionUtil
{
    /// <summary>The part of an address that leads to a release under test.</summary>
    public static readonly string UPDATE_DEBUG_DIR = "debug";

    /// <summary>
    /// Whether the first version is older. Both have two to four numbers; one that is missing is below every number, so 1.2 is older than 1.2.0.
    /// A text that is no version counts as an empty one: an empty first version is older than anything, an empty second one never newer.
    /// </summary>
    public static bool VersionCompare(string? old_ver, string? new_ver)
    {
        if (!Version.TryParse(old_ver, out var old))
            return true;
        return Version.TryParse(new_ver, out var other) && old < other;
    }
}
