using System;
using System.Collections.Generic;
using System.Globalization;
using System.Linq;
using System.Security.Cryptography;
using System.Text;
using System.Text.RegularExpressions;

namespace Brimhold.Realm.Services;

/// <summary>Checks that a request comes from a holder of the game's key, and that nobody has changed it on the way.</summary>
internal static partial class GatewaySignature
{
    private const int WrongTime = 80000001, WrongDigest = 80000002, UnknownGame = 80000003, WrongSignature = 80000006;

    private static readonly TimeSpan patience = TimeSpan.FromMinutes(5);

    /// <param name="keys">By game id.</param>
    /// <returns>null for a good request, else what the gateway answers</returns>
    public static ServiceAnswer? Check(ServiceRequest request, IReadOnlyDictionary<string, string> keys)
    {
        var signed = Authorization().Match(request.Headers.Authorization.ToString());
        if (!signed.Success || !keys.TryGetValue(signed.Groups["user"].Value, out var key))
            return ServiceAnswer.OfGateway(UnknownGame, "The game is unknown");
        var names = signed.Groups["headers"].Value.Split(' ');
        var isForm = request.Headers.ContentType.ToString().StartsWith("application/x-www-form-urlencoded", StringComparison.Ordinal);
        if (!names.Contains("date") || (isForm && !names.Contains("digest")))
            return ServiceAnswer.OfGateway(WrongSignature, "The signature leaves out the time or the form");
        var text = new StringBuilder();
        foreach (var name in names)
        {
            if (name == "request-line")
                text.Append(request.Method).Append(' ').Append(request.Target);
            else
                text.Append(name).Append(": ").Append(request.Headers[name]).Append('\n');
        }
        var expected = HMACSHA256.HashData(Encoding.UTF8.GetBytes(key), Encoding.UTF8.GetBytes(text.ToString()));
        if (Convert.ToBase64String(expected) != signed.Groups["signature"].Value)
            return ServiceAnswer.OfGateway(WrongSignature, "The signature is wrong");
        var digest = request.Headers["Digest"].ToString();
        if (digest.Length > 0 && digest != "SHA-256=" + Convert.ToBase64String(SHA256.HashData(request.Body)))
            return ServiceAnswer.OfGateway(WrongDigest, "The body is another one than was signed");
        var isDated = DateTimeOffset.TryParse(request.Headers.Date.ToString(), CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal, out var date);
        return isDated && (DateTimeOffset.UtcNow - date).Duration() < patience ? null : ServiceAnswer.OfGateway(WrongTime, "The time is rejected");
    }

    [GeneratedRegex("^hmac username=\"(?<user>[^\"]*)\", algorithm=\"hmac-sha256\", headers=\"(?<headers>[^\"]*request-line)\", signature=\"(?<signature>[^\"]*)\"$")]
    private static partial Regex Authorization();
}
