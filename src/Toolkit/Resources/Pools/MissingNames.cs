using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Runtime;

namespace Brimhold.Toolkit.Resources;

/// <summary>Tells authors of names that nothing has, each once in a game: a fight may ask for one a hundred times.</summary>
internal static class MissingNames
{
    private static readonly HashSet<(string, string)> told = [];

    static MissingNames() => GameSession.Ended += told.Clear;

    /// <param name="kind">What it should have been, such as "sound event".</param>
    public static void Tell(string kind, string? name)
    {
        if (!string.IsNullOrEmpty(name) && told.Add((kind, name)))
            EngineLog.Warn($"There is no {kind} called \"{name}\"");
    }
}
