using System;
using System.Collections.Generic;
using System.Linq;
using System.Security.Cryptography;
using System.Threading;

namespace Brimhold.Realm.Servers;

/// <summary>The tokens by which game servers know whom the login server has sent. Open to all threads.</summary>
public sealed class Handovers
{
    private static readonly TimeSpan Lifetime = TimeSpan.FromDays(1);

    private readonly Lock gate = new();
    private readonly Dictionary<string, (string Player, int Server, DateTime Made)> tokens = [];

    public string Make(string player, int server)
    {
        var token = RandomNumberGenerator.GetHexString(32);
        lock (gate)
        {
            foreach (var old in tokens.Where(t => IsOld(t.Value.Made)).Select(t => t.Key).ToArray())
                tokens.Remove(old);
            tokens.Add(token, (player, server, DateTime.UtcNow));
        }
        return token;
    }

    /// <returns>The player's name; null for a token that isn't good at this server.</returns>
    public string? Find(string token, int server)
    {
        lock (gate)
            return tokens.TryGetValue(token, out var found) && found.Server == server && !IsOld(found.Made) ? found.Player : null;
    }

    private static bool IsOld(DateTime made) => DateTime.UtcNow - made > Lifetime;
}
