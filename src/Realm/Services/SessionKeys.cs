using System;
using System.Globalization;
using System.Linq;
using System.Security.Cryptography;
using System.Text;
using Brimhold.Realm.Servers;
using Google.Protobuf;

namespace Brimhold.Realm.Services;

/// <summary>
/// Makes the keys by which the realm knows a player again. They carry his id and their end, signed with what only this realm knows, so that
/// they outlive its end and none has to be kept. Open to all threads.
/// </summary>
public sealed class SessionKeys
{
    private const string Kept = "seal", Session = "key", Page = "sso";

    private readonly Records records;
    private readonly Seal seal;

    public SessionKeys(Records records)
    {
        this.records = records;
        var members = records.Read<Member>(MemberService.Kept);
        seal = records.Read<Seal>(Kept).FirstOrDefault() ?? new Seal();
        if (seal.Secret.Length > 0 && members.Count > 0)
            return;
        // Players who have got lost leave their ids to newcomers, whom the old keys must not mean.
        seal = new Seal { Secret = ByteString.CopyFrom(RandomNumberGenerator.GetBytes(32)), Earlier = { members.Select(member => member.Id) } };
        records.Write(Kept, seal);
    }

    /// <param name="life">In seconds.</param>
    public string MakeSessionKey(string userId, long life) => Make(Session, userId, life);

    /// <summary>For the publisher's pages and services.</summary>
    /// <inheritdoc cref="MakeSessionKey"/>
    public string MakeToken(string userId, long life) => Make(Page, userId, life);

    /// <returns>null for a key that is no longer good, or never was</returns>
    public string? FindUserOfSession(string key) => FindUser(Session, key);

    /// <inheritdoc cref="FindUserOfSession"/>
    public string? FindUserOfToken(string token) => FindUser(Page, token);

    private string Make(string kind, string userId, long life)
    {
        var text = string.Create(CultureInfo.InvariantCulture, $"{kind}.{userId}.{DateTimeOffset.UtcNow.ToUnixTimeSeconds() + life}.{Guid.NewGuid():N}");
        return $"{text}.{Sign(text, seal.Secret.Span)}";
    }

    private string? FindUser(string kind, string key)
    {
        if (key.Split('.') is not [var sort, var user, var end, _, var sign] || sort != kind
            || !long.TryParse(end, CultureInfo.InvariantCulture, out var last) || last <= DateTimeOffset.UtcNow.ToUnixTimeSeconds())
            return null;
        var text = key[..^(sign.Length + 1)];
        if (IsSigned(text, sign, seal.Secret.Span))
            return Welcome(kind, user);
        return IsEarlier(user) && IsSigned(text, sign, Encoding.UTF8.GetBytes(SampleGame.Key)) ? user : null;
    }

    /// <summary>Keys were once signed with what every client knows. Nobody has to log in again for that, but who has a new one needs no old one.</summary>
    private bool IsEarlier(string user)
    {
        lock (seal)
            return seal.Earlier.Contains(user);
    }

    private string Welcome(string kind, string user)
    {
        lock (seal)
        {
            if (kind == Session && seal.Earlier.Remove(user))
                records.Write(Kept, seal);
        }
        return user;
    }

    /// <summary>Takes as long for a wrong sign as for a right one, so that nobody can find it out letter by letter.</summary>
    private static bool IsSigned(string text, string sign, ReadOnlySpan<byte> secret) =>
        CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(sign), Encoding.UTF8.GetBytes(Sign(text, secret)));

    private static string Sign(string text, ReadOnlySpan<byte> secret) => Convert.ToHexStringLower(HMACSHA256.HashData(secret, Encoding.UTF8.GetBytes(text)));
}
