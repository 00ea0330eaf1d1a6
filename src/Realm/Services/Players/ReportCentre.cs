using System;
using System.Collections.Concurrent;
using System.Collections.Generic;
using System.Linq;
using System.Net;
using System.Security.Cryptography;
using System.Text;
using Brimhold.Realm.Servers;

namespace Brimhold.Realm.Services;

/// <summary>What one player says about another.</summary>
public sealed record Complaint(string Reporter, string Reported, string Content, string Remark);

/// <summary>What a player thinks of the game.</summary>
/// <param name="Stars">0 when he gave none.</param>
public sealed record Opinion(string Player, int Stars, string Words);

/// <summary>Takes complaints and opinions, and shows the latest as long as the realm runs. Open to all threads.</summary>
public sealed class ReportCentre
{
    private const int WrongSignature = 1002, TooOften = 1003, MostStars = 5, Kept = 300;
    private const string Back = "<hr><p><a href=\"javascript:closeView()\">Back to the game</a></p>";

    /// <summary>How much each player may complain: one alone must not push away what others say.</summary>
    private readonly Dictionary<string, Allowance> paces = [];

    /// <summary>The oldest first.</summary>
    public ConcurrentQueue<Complaint> Complaints { get; } = new();

    /// <inheritdoc cref="Complaints"/>
    public ConcurrentQueue<Opinion> Opinions { get; } = new();

    internal ServiceAnswer Take(ServiceRequest request, MemberService members)
    {
        if (!IsSigned(request))
            return ServiceAnswer.Refusal(WrongSignature, "The signature is wrong");
        lock (paces)
        {
            var user = request["user_id"];
            if (!paces.TryGetValue(user, out var pace) && members.Users.Contains(user))
                paces.Add(user, pace = new Allowance(10, 0.1));
            if (pace?.Take() != true)
                return ServiceAnswer.Refusal(TooOften, "There are too many complaints");
        }
        Complaints.Keep(new Complaint(request["nickname"], request["target_nickname"], request["content"], request["remark"]), Kept);
        return ServiceAnswer.Data(null);
    }

    internal ServiceAnswer Show(ServiceRequest request)
    {
        var rows = Complaints.Reverse().Select(one => $"<h3>{Escape(one.Reporter)} about {Escape(one.Reported)}</h3><p>“{Escape(one.Content)}” {Escape(one.Remark)}</p>");
        return ServicePages.Page("What players complain about", string.Concat(rows.DefaultIfEmpty("<p>There is peace in the hold.</p>")));
    }

    internal ServiceAnswer TakeOpinion(ServiceRequest request)
    {
        if (!IsSigned(request))
            return ServiceAnswer.Refusal(WrongSignature, "The signature is wrong");
        Opinions.Keep(new Opinion(request["user_id"], ReadStars(request["star"]), request["content"]), Kept);
        return ServiceAnswer.Data(null);
    }

    /// <summary>The game's page in the store, which takes stars and no words.</summary>
    internal ServiceAnswer Sell(ServiceRequest request)
    {
        if (request["stars"].Length == 0)
        {
            var stars = Enumerable.Range(1, MostStars).Select(count => $"<p><a href=\"{request.Path}?stars={count}\">{Draw(count)}</a></p>");
            return ServicePages.Page("The market", $"<h1>Brimhold</h1><p>A hold to build, to defend and to brag about. What do you think of it?</p>{string.Concat(stars)}{Back}");
        }
        Opinions.Keep(new Opinion("", ReadStars(request["stars"]), ""), Kept);
        return ServicePages.Page("The market", $"<h1>Thank you</h1><p>{Draw(ReadStars(request["stars"]))} shine above the stall now.</p>{Back}");
    }

    internal ServiceAnswer ShowOpinions(ServiceRequest request)
    {
        var rows = Opinions.Reverse().Select(one => $"<h3>{Draw(one.Stars)} {Escape(one.Player)}</h3><p>{Escape(one.Words)}</p>");
        return ServicePages.Page("What players think", string.Concat(rows.DefaultIfEmpty("<p>Nobody has said anything yet.</p>")));
    }

    private static int ReadStars(string text) => int.TryParse(text, out var stars) ? Math.Clamp(stars, 0, MostStars) : 0;

    private static string Draw(int stars) => $"{stars} of {MostStars} stars";

    private static bool IsSigned(ServiceRequest request) =>
        request["sign"] == Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(request.SignedFields)));

    private static string Escape(string text) => WebUtility.HtmlEncode(text);
}
