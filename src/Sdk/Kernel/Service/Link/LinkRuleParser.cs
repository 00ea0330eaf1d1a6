using System;
using System.Linq;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Extensions;
using ORN.Core.Components.Service.Refactor.Link;
using ORN.Foundation.Log;

namespace ORN.Core.Components.Service.Refactor.Parser;

/// <summary>Reads the services' links from the application configuration's meta data.</summary>
internal static class LinkRuleParser
{
    private const string TAG = "LinkRuleParser";

    /// <summary>The beginnings of the rules' keys in the local storage.</summary>
    public const string Gateway = "orn.sdk.api.gateway.rule.config", Payment = "payment_rule_config", Member = "cgi_rule_config",
        GatewayCache = "apigateway_cache_rule_config";

    /// <returns>null when the meta data say nothing about the service; after a fault what was read before it</returns>
    public static LinkRule? ParseGateway(JObject meta) => meta.IsNull("apis") ? null : Parse(Gateway, rule =>
    {
        var apis = meta["apis"]!;
        foreach (var entry in apis["v1"]?["prefixes"] ?? new JArray())
        {
            // A flag, the host and a number; only the host counts.
            if (entry is JArray { Count: > 2 } parts)
                rule.Prefixes.Add("https://" + parts[1]);
        }
        ReadMode(rule, (string?)apis["v1"]?["mode"], (string?)apis["updated_at"]);
    });

    /// <inheritdoc cref="ParseGateway"/>
    public static LinkRule? ParsePayment(JObject meta) => ParseList(meta, "pms_rr", Payment);

    /// <inheritdoc cref="ParseGateway"/>
    public static LinkRule? ParseMember(JObject meta) => ParseList(meta, "ums_rr", Member);

    private static LinkRule? ParseList(JObject meta, string name, string fileName) => meta.IsNull(name) ? null : Parse(fileName, rule =>
    {
        var section = meta[name]!;
        rule.Prefixes.AddRange((section["prefixes"] ?? new JArray()).Select(link => link.ToString()));
        ReadMode(rule, (string?)section["mode"], (string?)section["updated_at"]);
    });

    private static void ReadMode(LinkRule rule, string? mode, string? updatedAt)
    {
        if (mode == "pick-over")
            rule.RuleMode = LinkRuleMode.PickOver;
        if (!string.IsNullOrEmpty(mode))
            rule.UpdatedAt = updatedAt ?? "";
    }

    private static LinkRule Parse(string fileName, Action<LinkRule> read)
    {
        var rule = new LinkRule(fileName, []);
        try
        {
            read(rule);
        }
        catch (Exception e) when (e is ArgumentException or InvalidOperationException or FormatException)
        {
            UniformLogger.Warn(TAG, $"The links of {fileName} can't all be read", e);
        }
        UniformLogger.Info(TAG, $"{fileName}: {rule.RuleMode}, {rule.UpdatedAt}, {string.Join(' ', rule.Prefixes)}");
        return rule;
    }
}
