using System;
using System.Collections.Generic;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Extensions;
using ORN.Base.Foundation.ORNObject;
using ORN.Foundation.Log;

namespace ORN.Core.Configuration;

/// <summary>Changes the requests that match.</summary>
public sealed class HttpRule
{
    /// <summary>Looked for anywhere in the address.</summary>
    public string? Regex { get; init; }

    /// <summary>Takes the place of the address; null leaves it.</summary>
    public string? ModifiedUrl { get; init; }

    /// <summary>Added to the address; null for none.</summary>
    public Dictionary<string, string?>? Querys { get; init; }

    /// <summary>Added to the request; null for none.</summary>
    public Dictionary<string, string?>? Headers { get; init; }
}

/// <summary>Settings for testers, from a signed file on the device. Those read before a fault in it hold.</summary>
public sealed class ORNPreDebugProfile(string cypherString)
{
    private const string TAG = "ORNPreDebugProfile";

    public string CypherString { get; } = cypherString;
    public string? Version { get; private set; }
    public bool EnableDebug { get; private set; }

    /// <summary>The games that the rules are for: the first four characters of their ids.</summary>
    public string? GCID { get; private set; }

    public List<HttpRule> HttpRules { get; private set; } = [];

    public void InitFromJson(string contents)
    {
        try
        {
            var root = JsonText.ParseObject(contents);
            Version = Text(root, "version");
            UniformLogger.Info(TAG, "Version:" + Version);
            if (Version != "1")
                throw new FormatException("Invalid family configuration version: " + Version);
            GCID = Text(root, "gc_id");
            UniformLogger.Debug(TAG, "GCID:" + GCID);
            EnableDebug = Text(root, "debug") == "1";
            UniformLogger.Debug(TAG, $"EnableDebug:{EnableDebug}");
            HttpRules = [];
            foreach (var rule in Member(root, "http_rules"))
                HttpRules.Add(ParseRule((JObject)rule));
        }
        catch (Exception e)
        {
            UniformLogger.Error(TAG, "Cannot parse family configuration: " + e.Message);
        }
    }

    private static HttpRule ParseRule(JObject rule)
    {
        var parsed = new HttpRule
        {
            Regex = Text(rule, "regex"),
            ModifiedUrl = rule.IsNull("modifiedUrl") ? null : Text(rule, "modifiedUrl"),
            Querys = ParseMap(rule, "query"),
            Headers = ParseMap(rule, "headers"),
        };
        // Names only: the values may be keys and tokens, and players send their logs to the support.
        UniformLogger.Debug(TAG, $"Regex:{parsed.Regex} Querys:{Names(parsed.Querys)} Headers:{Names(parsed.Headers)}");
        return parsed;
    }

    private static string Names(Dictionary<string, string?>? map) => map == null ? "" : string.Join(',', map.Keys);

    private static Dictionary<string, string?>? ParseMap(JObject rule, string name)
    {
        if (rule.IsNull(name))
            return null;
        var map = new Dictionary<string, string?>();
        foreach (var member in ((JObject)rule[name]!).Properties())
            map.TryAdd(member.Name, member.Value.ToString());
        return map;
    }

    private static string Text(JObject holder, string name) => Member(holder, name).ToString();

    private static JToken Member(JObject holder, string name) => holder[name] ?? throw new FormatException($"There is no \"{name}\"");
}
