using System;
using System.Collections.Concurrent;
using System.Linq;
using System.Net;
using System.Security.Cryptography;
using System.Text;

namespace Brimhold.Realm.Services;

/// <summary>What one player says about another.</summary>
public sealed record Complaint(string Reporter, string Reported, string Content, string Remark);

/// <summary>Takes complaints, and shows them as long as the realm runs. Open to all threads.</summary>
public sealed class ReportCentre
{
    private const int WrongSignature = 1002;

    /// <summary>The oldest first.</summary>
    public ConcurrentQueue<Complaint> Complaints { get; } = new();

    internal ServiceAnswer Take(ServiceRequest request)
    {
        if (request["sign"] != Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(request.SignedFields))))
            return ServiceAnswer.Refusal(WrongSignature, "The signature is wrong");
        Complaints.Enqueue(new Complaint(request["nickname"], request["target_nickname"], request["content"], request["remark"]));
        return ServiceAnswer.Data(null);
    }

    internal ServiceAnswer Show(ServiceRequest request)
    {
        var rows = Complaints.Reverse().Select(one => $"<h3>{Escape(one.Reporter)} about {Escape(one.Reported)}</h3><p>“{Escape(one.Content)}” {Escape(one.Remark)}</p>");
        return ServicePages.Page("What players complain about", $"<h1>What players complain about</h1>{string.Concat(rows.DefaultIfEmpty("<p>There is peace in the hold.</p>"))}");
    }

    private static string Escape(string text) => WebUtility.HtmlEncode(text);
}
