using System;
using System.Collections.Generic;
using System.Linq;
using ORN.Base.Foundation.ORNObject;
using ORN.Core.Components.Service.Refactor.Link;
using ORN.Core.Components.Service.Refactor.Parser;
using ORN.Core.Configuration;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;

namespace ORN.Core.Components.Service.Refactor;

/// <summary>
/// Knows the links of the publisher's services: those that were packaged, then those of the application configuration. The gateway's
/// are also kept for the next start, when no configuration has been loaded yet.
/// </summary>
public sealed class LinkManager
{
    private const string TAG = "LinkManager";
    private const string KeptLinks = "orn.sdk.api.gateway.links.from.appconfig.cache_";

    /// <summary>With the family's general domain in place of <c>{0}</c>.</summary>
    private static readonly string[] payment = ["https://pay-gateway.{0}", "https://pay.{0}"], member = ["https://cgi.{0}", "https://standby-cgi.{0}"];

    private readonly ORNConfiguration configuration;
    private readonly Dictionary<LinkListType, LinkRule> linkRules = [];

    public LinkManager(ORNConfiguration configuration)
    {
        this.configuration = configuration;
        AddDefaultLinkRule();
    }

    /// <summary>A service of which nothing is known is asked at the packaged links of the gateway.</summary>
    public LinkRule GetLinkRuleByLinkListType(LinkListType linkListType) =>
        linkRules.GetValueOrDefault(linkListType) ?? linkRules[LinkListType.APIGATEWAY_DEFAULT];

    public void OnMetaLoaded(string metaData)
    {
        UniformLogger.Debug(TAG, "OnMetaLoaded");
        if (string.IsNullOrEmpty(metaData))
            return;
        var meta = ORNJObjectSafe.Parse(metaData).JObject!;
        linkRules.Clear();
        linkRules[LinkListType.PMS] = LinkRuleParser.ParsePayment(meta) ?? new LinkRule(LinkRuleParser.Payment, []);
        linkRules[LinkListType.UMS] = LinkRuleParser.ParseMember(meta) ?? new LinkRule(LinkRuleParser.Member, []);
        // Without links of its own the gateway stays at those that were packaged.
        if (LinkRuleParser.ParseGateway(meta) is { Prefixes.Count: > 0 } gateway)
        {
            linkRules[LinkListType.APIGATEWAY] = gateway;
            LocalStorage.WriteString(KeptLinks + configuration.GameId, string.Join(';', gateway.GetLinks()));
        }
        AddDefaultLinkRule();
    }

    /// <summary>The gateway's links of the last application configuration; none before the first one.</summary>
    internal static List<string> RestoreApiGatewayLinks(string gameId) =>
        [.. LocalStorage.ReadString(KeptLinks + gameId).Split(';', StringSplitOptions.RemoveEmptyEntries)];

    private void AddDefaultLinkRule()
    {
        var gateway = Transfer(configuration.Family?.System.APIGateway.Prefixes);
        linkRules[LinkListType.APIGATEWAY_DEFAULT] = new LinkRule(LinkRuleParser.Gateway, gateway);
        linkRules[LinkListType.PMS_DEFAULT] = new LinkRule(LinkRuleParser.Payment, Transfer(payment));
        linkRules[LinkListType.UMS_DEFAULT] = new LinkRule(LinkRuleParser.Member, Transfer(member));
        var kept = RestoreApiGatewayLinks(configuration.GameId);
        linkRules[LinkListType.APIGATEWAY_CACHE] = new LinkRule(LinkRuleParser.GatewayCache, kept.Count > 0 ? kept : gateway);
    }

    private List<string> Transfer(string[]? templates) =>
        configuration.Family?.Entity?.Domain.General is { } domain ? [.. (templates ?? []).Select(link => link.Replace("{0}", domain))] : [];
}
