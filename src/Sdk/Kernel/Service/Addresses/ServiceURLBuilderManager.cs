using System.Collections.Generic;
using System.Linq;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.ORNObject;
using ORN.Core.Components.Service.Refactor;
using ORN.Core.Components.Service.Refactor.Link;
using ORN.Core.Components.Service.Refactor.Parser;
using ORN.Core.Configuration;
using ORN.Foundation.Log;

namespace ORN.Core.Components.Service;

public enum RuleType
{
    UMS = 0,
    PMS = 1,
    APIGATEWAY = 2,
    UMS_DEFAULT = 3,
    PMS_DEFAULT = 4,
    APIGATEWAY_DEFAULT = 5,
    APIGATEWAY_CACHE = 6,
}

/// <summary>A service's links for callers that want whole addresses. One that has answered in this run is the only one from then on.</summary>
public sealed class ServerListModel(LinkRule rule)
{
    public List<string> GetSal() => rule.Prefixes;

    /// <summary>In the order in which they are to be tried.</summary>
    public List<string> GetPickPrefix() => rule.GetSelectedLink() is { Length: > 0 } picked ? [picked] : rule.GetLinks();

    public void SetPickPrefix(string prefix) => rule.SetSelectedLink(prefix);
}

/// <summary>A path at each of a service's links.</summary>
public sealed class ServiceURLBuilder
{
    private List<string> prefixes = [];
    private string path = "";

    public void SetPrefixes(List<string> prefixes) => this.prefixes = prefixes;
    public void SetPath(string path) => this.path = path;

    /// <returns>nothing when no link is known</returns>
    public List<string> Build() => [.. prefixes.Select(prefix => prefix + path)];
}

/// <summary>Builds addresses for the few services that don't go through the link service.</summary>
public sealed class ServiceURLBuilderManager
{
    private const string TAG = "URLBuilderManager";

    private static readonly ServiceURLBuilderManager sharedInstance = new();

    private Dictionary<RuleType, ServerListModel> serverListModels = [];
    private ORNConfiguration? configuration;

    public static ServiceURLBuilderManager SharedInstance() => sharedInstance;

    public void Init(ORNConfiguration configuration)
    {
        this.configuration = configuration;
        serverListModels = Models([]);
    }

    public void Uninit()
    {
    }

    /// <summary>Bad meta data leave what is known.</summary>
    public void OnMetaLoaded(string metaData)
    {
        if (string.IsNullOrEmpty(metaData))
            return;
        try
        {
            serverListModels = Models(JsonText.ParseObject(metaData));
        }
        catch (JsonException e)
        {
            UniformLogger.Warn(TAG, e.Message, e);
        }
    }

    /// <returns>an empty list for a service of which the meta data say nothing; null for an unknown type</returns>
    public ServerListModel? GetServerListModel(RuleType ruleType) => serverListModels.GetValueOrDefault(ruleType) ?? serverListModels.GetValueOrDefault(ruleType switch
    {
        RuleType.UMS => RuleType.UMS_DEFAULT,
        RuleType.PMS => RuleType.PMS_DEFAULT,
        RuleType.APIGATEWAY => RuleType.APIGATEWAY_DEFAULT,
        _ => ruleType,
    });

    public void SetPickPrefix(RuleType ruleType, string pickPrefix) => GetServerListModel(ruleType)?.SetPickPrefix(pickPrefix);

    public ServiceURLBuilder GetServiceUrlBuilder(RuleType ruleType, string path)
    {
        var builder = new ServiceURLBuilder();
        builder.SetPrefixes(GetServerListModel(ruleType)?.GetPickPrefix() ?? []);
        builder.SetPath(path);
        return builder;
    }

    private Dictionary<RuleType, ServerListModel> Models(JObject meta)
    {
        var models = new Dictionary<RuleType, ServerListModel>
        {
            [RuleType.PMS_DEFAULT] = new(new LinkRule(LinkRuleParser.Payment, [])),
            [RuleType.UMS_DEFAULT] = new(new LinkRule(LinkRuleParser.Member, [])),
            [RuleType.APIGATEWAY_DEFAULT] = new(new LinkRule(LinkRuleParser.Gateway, [])),
            [RuleType.APIGATEWAY_CACHE] = new(new LinkRule(LinkRuleParser.GatewayCache, LinkManager.RestoreApiGatewayLinks(configuration?.GameId ?? ""))),
        };
        Add(RuleType.UMS, LinkRuleParser.ParseMember(meta));
        Add(RuleType.PMS, LinkRuleParser.ParsePayment(meta));
        Add(RuleType.APIGATEWAY, LinkRuleParser.ParseGateway(meta));
        return models;

        void Add(RuleType type, LinkRule? rule)
        {
            if (rule != null)
                models[type] = new ServerListModel(rule);
        }
    }
}
