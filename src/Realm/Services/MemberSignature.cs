using System;
using System.Collections.Generic;
using System.Linq;
using System.Security.Cryptography;
using System.Text;

namespace Brimhold.Realm.Services;

/// <summary>Checks the older signature, which covers the identity and the parameters of the address, but no form.</summary>
internal static class MemberSignature
{
    private const int WrongSignature = 12101;

    private static readonly string[] identity = ["x-orn-game-id", "x-orn-nonce", "x-orn-udid", "x-orn-uiid", "x-orn-evo"];

    /// <param name="keys">By game id.</param>
    /// <returns>null for a good request, else the refusal</returns>
    public static ServiceAnswer? Check(ServiceRequest request, IReadOnlyDictionary<string, string> keys)
    {
        SortedDictionary<string, string> signed = new(StringComparer.Ordinal);
        foreach (var name in identity)
            signed[name] = request.Headers[name].ToString();
        if (request.Path.Contains("/client/", StringComparison.Ordinal))
            signed["resource"] = request.Path.Replace("/client/", "");
        foreach ((var name, var value) in request.Query)
            signed[name] = value.ToString();
        var text = string.Join('&', signed.Select(pair => $"{pair.Key}={pair.Value}"));
        var isGood = keys.TryGetValue(request.Headers["x-orn-game-id"].ToString(), out var key)
            && Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(text + key))) == request.Headers["x-orn-sign"].ToString();
        return isGood ? null : ServiceAnswer.Refusal(WrongSignature, "The signature is wrong");
    }
}
