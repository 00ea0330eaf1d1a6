using System;
using System.Collections.Generic;
using System.Linq;
using System.Text.RegularExpressions;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.ORNObject;
using ORN.Foundation.Net.HTTP.Request;

namespace ORN.Foundation.Log;

/// <summary>Keeps access keys, tokens, signatures and the proofs of purchases out of the logs, which players send to the support.</summary>
internal static partial class LogMask
{
    private const string Hidden = "******";

    private static readonly string[] secretEndings = ["token", "key", "key_id", "secret", "sign", "signature", "signed_data", "receipt_data", "purchase_id"];

    public static string? Value(string name, string? value) =>
        IsSecret(name) || name.Equals("code", StringComparison.OrdinalIgnoreCase) || name.Equals("code_verifier", StringComparison.OrdinalIgnoreCase) ? Hidden : Text(value);

    /// <summary>An address, a path or a query.</summary>
    public static string? Address(string? address) => address?.Contains('=') != true ? address : Pair().Replace(address, pair =>
    {
        string name = pair.Groups[1].Value, value = Uri.UnescapeDataString(pair.Groups[2].Value);
        var shown = Value(name, value);
        return shown == value ? pair.Value : $"{name}={shown}";
    });

    /// <summary>Headers or parameters in one line.</summary>
    public static string Pairs<T>(IEnumerable<KeyValuePair<string, T>>? pairs) where T : class? =>
        string.Join(" | ", (pairs ?? []).Select(pair => $"{pair.Key}:{Value(pair.Key, pair.Value?.ToString())}"));

    public static string Body(HTTPRequestBody body) => body.GetForm() is { } form ? Pairs(form) : Body(body.GetBodyString());

    /// <summary>A body. Of one that is no JSON only the length is told.</summary>
    public static string Body(string? text)
    {
        if (string.IsNullOrEmpty(text))
            return "";
        try
        {
            return Json(JsonText.Parse(text)).ToString(Formatting.None);
        }
        catch (JsonException)
        {
            return $"({text.Length} characters)";
        }
    }

    /// <summary>Texts may hold addresses, and whole JSON objects again.</summary>
    private static string? Text(string? text) => text is ['{' or '[', ..] ? Body(text) : Address(text);

    private static JToken Json(JToken token) => token switch
    {
        JObject members => new JObject(members.Properties().Select(member =>
            new JProperty(member.Name, IsSecret(member.Name) || IsPersonal(member, members) ? Hidden : Json(member.Value)))),
        JArray items => new JArray(items.Select(Json)),
        JValue { Value: string text } => Text(text),
        _ => token,
    };

    private static bool IsSecret(string name) =>
        secretEndings.Any(ending => name.EndsWith(ending, StringComparison.OrdinalIgnoreCase)) || name.Equals("Authorization", StringComparison.OrdinalIgnoreCase);

    /// <summary>Who a player is besides the game. Without an identity card beside it a name is that of anything.</summary>
    private static bool IsPersonal(JProperty member, JObject members) => member.Name is "idcard" or "pi" or "name" && members.ContainsKey("idcard");

    [GeneratedRegex("(?<=^|[?&#])([^=&?#\\s]+)=([^&#\\s]*)")]
    private static partial Regex Pair();
}
