using System;
using System.Globalization;
using System.Linq;
using System.Security.Cryptography;
using System.Text;
using Brimhold.Realm.Servers;

namespace Brimhold.Realm.Services;

/// <summary>
/// Makes the keys by which the realm knows a player again. They carry his id and their end, signed with what only this realm knows, so that
/// they outlive its end and none has to be kept. Open to all threads.
/// </summary>
public sealed class SessionKeys
{
    private const string Kept = "seal", Session = "key", Page = "sso";

    private readonly byte[] secret;

    public SessionKeys(Records records)
    {
        if (records.Read<Seal>(Kept).FirstOrDefault() is { Secret.Length: > 0 } known)
        {
            secret = known.Secret.ToByteArray();
            return;
        }
        secret = RandomNumberGenerator.GetBytes(32);
        records.Write(Kept, new Seal { Secret = Google.Protobuf.ByteString.CopyFrom(secret) });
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
        return $"{text}.{Sign(text)}";
    }

    private string? FindUser(string kind, string key)
    {
        var parts = key.Split('.');
        return parts is [var sort, var user, var end, _, var sign] && sort == kind && sign == Sign(string.Join('.', parts[..4]))
            && long.Parse(end, CultureInfo.InvariantCulture) > DateTimeOffset.UtcNow.ToUnixTimeSeconds() ? user : null;
    }

    private string Sign(string text) => Convert.ToHexStringLower(HMACSHA256.HashData(secret, Encoding.UTF8.GetBytes(text)));
}
