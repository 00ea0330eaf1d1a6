using System;
using System.Collections.Generic;
using System.Linq;
using System.Security.Cryptography;
using System.Text;
using System.Threading;
using Brimhold.Realm.Messages;
using Google.Protobuf;

namespace Brimhold.Realm.Servers;

/// <summary>
/// The tokens by which game servers know whom the login server has sent. They outlive a restart; what is kept of them lets nobody in.
/// Open to all threads.
/// </summary>
public sealed class Handovers(Records records)
{
    private const string File = "tokens";

    /// <summary>Of a player's earlier tokens. One that is older is merely unknown.</summary>
    private const int MostEarlier = 5;

    /// <summary>Anybody can log in under a thousand names. Whoever loses his token by that logs in again.</summary>
    private const int MostTickets = 5000;

    private static readonly TimeSpan lifetime = TimeSpan.FromDays(1);

    private readonly Lock gate = new();
    private readonly Dictionary<ByteString, Ticket> tickets = records.Read<Ticket>(File).ToDictionary(t => t.TokenHash);

    public string Make(string player, int server)
    {
        var token = RandomNumberGenerator.GetHexString(32);
        lock (gate)
        {
            foreach (var old in tickets.Values.Where(IsOld).ToArray())
                tickets.Remove(old.TokenHash);
            if (tickets.Count >= MostTickets)
                tickets.Remove(tickets.Values.MinBy(t => t.Made)!.TokenHash);
            var earlier = tickets.Values.Where(t => t.Player == player).OrderBy(t => t.Made).ToArray();
            foreach (var old in earlier.SkipLast(MostEarlier))
                tickets.Remove(old.TokenHash);
            // Later than all earlier ones, also within a second and after the clock has been set back.
            var made = Math.Max(DateTimeOffset.UtcNow.ToUnixTimeSeconds(), earlier.LastOrDefault()?.Made + 1 ?? 0);
            var ticket = new Ticket { TokenHash = HashOf(token), Player = player, Server = server, Made = made };
            tickets.Add(ticket.TokenHash, ticket);
            records.Write(File, tickets.Values);
        }
        return token;
    }

    /// <summary>
    /// Whoever comes in leaves the player's earlier tokens behind as replaced: one who plays in two places would throw himself out for ever.
    /// A later one may answer a wish that has been on its way for long, and takes nobody's place before somebody comes with it.
    /// </summary>
    /// <returns>the player's name, or why the token isn't good at this server</returns>
    public (string Player, Outcome Outcome) Find(string token, int server)
    {
        lock (gate)
        {
            if (!tickets.TryGetValue(HashOf(token), out var ticket) || ticket.Server != server || IsOld(ticket))
                return ("", Outcome.TokenRefused);
            if (ticket.IsReplaced)
                return ("", Outcome.Replaced);
            var left = tickets.Values.Where(t => t.Player == ticket.Player && t.Made < ticket.Made && !t.IsReplaced).ToArray();
            foreach (var replaced in left)
                replaced.IsReplaced = true;
            if (left.Length > 0)
                records.Write(File, tickets.Values);
            return (ticket.Player, Outcome.Ok);
        }
    }

    private static ByteString HashOf(string token) => ByteString.CopyFrom(SHA256.HashData(Encoding.UTF8.GetBytes(token)));

    private static bool IsOld(Ticket ticket) => DateTimeOffset.UtcNow - DateTimeOffset.FromUnixTimeSeconds(ticket.Made) > lifetime;
}
