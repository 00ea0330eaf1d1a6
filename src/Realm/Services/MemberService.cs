using System;
using System.Collections.Generic;
using System.Globalization;
using System.Linq;
using System.Text.Json;
using Brimhold.Realm.Servers;

namespace Brimhold.Realm.Services;

/// <summary>Knows the publisher's players and the accounts with which they log in. Open to all threads.</summary>
public sealed class MemberService(Records records, SessionKeys keys)
{
    internal const string Kept = "members";
    private const string Guest = "guest";
    private const int InvalidKey = 910, NotBound = 914, TooMuch = 429, Unsigned = 12101, BoundToOther = 12204;
    private const int LongestKey = 500, MostAccounts = 20;

    /// <summary>In seconds: thirty days, and one hour.</summary>
    private const long KeyLife = 2592000, TokenLife = 3600;

    private readonly SessionKeys keys = keys;
    private readonly List<Member> members = records.Read<Member>(Kept);

    /// <summary>New players of all devices. Whoever makes them up by the thousand must not fill the disk.</summary>
    private readonly Allowance newcomers = new(100, 1);

    internal static readonly (string Method, string Path, Func<MemberService, ServiceRequest, ServiceAnswer> Answer)[] Routes =
    [
        ("GET", "/ums/member/binding/guest", (service, request) => service.FindGuest(request)),
        ("GET", "/ums/member/binding/platform", (service, request) => ServiceAnswer.Data(new { user_id = service.Find(AccountOf(request))?.Id ?? "0" })),
        ("POST", "/ums/member/access_token/guest", (service, request) => service.LogIn(GuestOf(request["guest_id"]), false)),
        ("POST", "/ums/member/access_token/platform", (service, request) => service.LogIn(AccountOf(request), false)),
        ("POST", "/ums/member/guest", (service, request) => IsSigned(request)
            ? service.LogIn(GuestOf(request["u"]), true) : ServiceAnswer.Refusal(Unsigned, "The form has no signature")),
        ("POST", "/ums/member/platform", (service, request) => service.LogIn(AccountOf(request), true)),
        ("GET", "/ums/member/access_token/get", (service, request) => service.With(request, member => ServiceAnswer.Data(new
        {
            access_token = service.keys.MakeSessionKey(member.Id, KeyLife),
            lifecycle = KeyLife,
            sso_token = service.MakeToken(member.Id),
        }))),
        ("POST", "/ums/member/sso_token", (service, request) => service.With(request, member => ServiceAnswer.Data(new
        {
            sso_token = service.keys.MakeToken(member.Id, TokenLife),
            expires_at = Now() + TokenLife,
        }))),
        ("GET", "/ums/member/binding", (service, request) => service.With(request, member => ServiceAnswer.Data(
            member.Accounts.Where(account => request["type"].Length == 0 || request["type"].Split(',').Contains(account.Type)).Select(Show)))),
        ("POST", "/ums/member/binding/with_platform", (service, request) => service.With(request, member => service.Bind(member, AccountOf(request)))),
        ("GET", "/ums/account/client/userid_list", (service, request) => service.FindCharacters(request.Headers["x-orn-account-token"].ToString())),
        ("POST", "/ums/member/binding/auto", (service, request) => service.With(request, member => service.Bind(member, AccountOf(request)))),
    ];

    /// <summary>How many players there are.</summary>
    public int Count
    {
        get
        {
            lock (members)
                return members.Count;
        }
    }

    /// <summary>The ids of all players.</summary>
    internal HashSet<string> Users
    {
        get
        {
            lock (members)
                return [.. members.Select(member => member.Id)];
        }
    }

    /// <returns>the player whose session this is; empty for none</returns>
    internal string FindUser(string sessionKey) => keys.FindUserOfSession(sessionKey) is { } user && Users.Contains(user) ? user : "";

    /// <summary>Another platform names its player by what comes before the first dot of the token: the rest differs at each sign-in.</summary>
    private static MemberAccount AccountOf(ServiceRequest request)
    {
        using var token = JsonDocument.Parse(request["platform_token"]);
        var proof = token.RootElement.EnumerateObject().First(member => member.Name is "token" or "id_token" or "player_id" or "playerID").Value.GetString()!;
        var key = proof.Split('.')[0];
        return new MemberAccount { Type = request["type"], Key = key, Label = key };
    }

    private static MemberAccount GuestOf(string guestId) => new() { Type = Guest, Key = guestId };

    private static bool IsSigned(ServiceRequest request) => request.Headers.ContainsKey("x-orn-timestamp") && request.Headers.ContainsKey("x-orn-noncestr")
        && request.Fields.Count(field => field.Key is "z" or "a" or "b" or "c" or "d") == 5;

    private static object Show(MemberAccount account) => new { type = account.Type, key = account.Key, label = account.Label };

    private object MakeToken(string userId) => new { token = keys.MakeToken(userId, TokenLife), expires_at = Now() + TokenLife, created_at = Now() };

    private static long Now() => DateTimeOffset.UtcNow.ToUnixTimeSeconds();

    private ServiceAnswer FindGuest(ServiceRequest request) => ServiceAnswer.Data(new
    {
        user_id = Find(GuestOf(request["guest_id"]))?.Id ?? "0",
        device_id = request.Headers["x-orn-udid"].ToString(),
        guest_id = request["guest_id"],
    });

    /// <summary>The players of one of the publisher's own accounts.</summary>
    private ServiceAnswer FindCharacters(string token)
    {
        if (token.Split('.') is not [{ Length: > 0 } key, _])
            return ServiceAnswer.Refusal(InvalidKey, "Nobody is signed in with this token");
        var member = Find(new MemberAccount { Type = "ornaccount", Key = key });
        return ServiceAnswer.Data(new { limit = 3, list = member == null ? [] : new[] { member.Id }, access_token = SignInPages.MakeToken(key) });
    }

    /// <summary>Whether the player can log in elsewhere.</summary>
    internal bool HasAccount(string? user)
    {
        lock (members)
            return members.Exists(member => member.Id == user && member.Accounts.Any(account => account.Type != Guest));
    }

    private Member? Find(MemberAccount account)
    {
        lock (members)
            return members.Find(member => member.Accounts.Any(own => own.Type == account.Type && own.Key == account.Key));
    }

    /// <summary>A device or an account that is known keeps its player, whoever asks for a new one.</summary>
    private ServiceAnswer LogIn(MemberAccount account, bool isNew)
    {
        lock (members)
        {
            var member = Find(account);
            if (member == null && !isNew)
                return ServiceAnswer.Refusal(NotBound, "Nobody logs in with this account");
            if (member == null)
            {
                if (account.Key.Length > LongestKey || !newcomers.Take())
                    return ServiceAnswer.Refusal(TooMuch, "There are too many newcomers");
                member = new Member { Id = (70001 + members.Count).ToString(CultureInfo.InvariantCulture), Accounts = { account } };
                members.Add(member);
                records.Write(Kept, members);
            }
            return ServiceAnswer.Data(new
            {
                user_id = member.Id,
                access_token = keys.MakeSessionKey(member.Id, KeyLife),
                token_info = new { type = account.Type, lifecycle = KeyLife, key = account.Key },
                sso_token = MakeToken(member.Id),
            });
        }
    }

    private ServiceAnswer Bind(Member member, MemberAccount account)
    {
        lock (members)
        {
            if (Find(account) is { } owner && owner != member)
                return ServiceAnswer.Refusal(BoundToOther, "The account belongs to another player", new { bound_user_id = owner.Id });
            if (Find(account) == null)
            {
                if (account.Key.Length > LongestKey || member.Accounts.Count >= MostAccounts)
                    return ServiceAnswer.Refusal(TooMuch, "The player has too many accounts");
                member.Accounts.Add(account);
                records.Write(Kept, members);
            }
            return ServiceAnswer.Data(Show(account));
        }
    }

    private ServiceAnswer With(ServiceRequest request, Func<Member, ServiceAnswer> answer)
    {
        var user = keys.FindUserOfSession(request["access_token"]);
        lock (members)
            return members.Find(member => member.Id == user) is { } known ? answer(known) : ServiceAnswer.Refusal(InvalidKey, "The access key is invalid");
    }
}
