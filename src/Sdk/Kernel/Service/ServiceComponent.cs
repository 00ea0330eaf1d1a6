using System;
using System.Collections.Generic;
using ORN.Base.Foundation.Scheduler;
using ORN.Core.Components.Service.Refactor;
using ORN.Core.Components.Service.Refactor.Interceptor;
using ORN.Core.Components.Service.Refactor.Link;
using ORN.Core.Components.Service.Refactor.Option;
using ORN.Core.Components.Service.Refactor.Retry;
using ORN.Core.Components.Service.Request.API.Client;
using ORN.Core.Components.VO;
using ORN.Core.Configuration;
using ORN.Foundation.Log;
using ORN.Foundation.Matcher;
using ORN.Foundation.Net.HTTP;

namespace ORN.Core.Components.Service;

/// <summary>Where every module gets its way to the publisher's services.</summary>
public sealed class ServiceComponent : IComponent
{
    private const string TAG = "ServiceComponent";

    private static readonly Dictionary<ServiceModuleType, ServiceModuleInfo> modules = new()
    {
        [ServiceModuleType.AppConf] = new("sdk.appconf", LinkListType.SINGLE, true, null, 0),
        [ServiceModuleType.Account] = new("sdk.account", LinkListType.APIGATEWAY, "3.0", 1),
        [ServiceModuleType.AccountSimulator] = new("sdk.account", LinkListType.SINGLE, null, 0),
        [ServiceModuleType.Payment] = new("sdk.payment", LinkListType.APIGATEWAY, null, 0),
        [ServiceModuleType.Agreement] = new("sdk.agreement", LinkListType.APIGATEWAY, "1.3", 1),
        [ServiceModuleType.AgreementV2] = new("sdk.agreement", LinkListType.APIGATEWAY, "2.0", 1),
        [ServiceModuleType.GameActivity] = new("sdk.game_activity", LinkListType.APIGATEWAY, null, 1),
        [ServiceModuleType.Incident] = new("sdk.incident", LinkListType.APIGATEWAY, null, 1),
        [ServiceModuleType.Speech] = new("sdk.speech_to_text", LinkListType.APIGATEWAY, null, 0),
        [ServiceModuleType.Survey] = new("sdk.survey", LinkListType.APIGATEWAY, null, 1),
        [ServiceModuleType.TSH] = new("sdk.tsh", LinkListType.APIGATEWAY, null, 1),
        [ServiceModuleType.Translator] = new("sdk.translation", LinkListType.APIGATEWAY, null, 1),
        [ServiceModuleType.AppRating] = new("sdk.app_rating", LinkListType.SINGLE, null, 0),
        [ServiceModuleType.RiskRating] = new("sdk.risk", LinkListType.SINGLE, null, 0),
        [ServiceModuleType.Push] = new("sdk.push", LinkListType.APIGATEWAY, "1.0", 1),
        [ServiceModuleType.Compliance] = new("sdk.compliance", LinkListType.APIGATEWAY, "2.2", 1),
        [ServiceModuleType.Storage] = new("sdk.storage", LinkListType.APIGATEWAY, "3", 1),
        [ServiceModuleType.InGameReporting] = new("sdk.violation", LinkListType.APIGATEWAY, "1.0", 1),
        [ServiceModuleType.ReportCenter] = new("sdk.app_rating", LinkListType.APIGATEWAY, "1.0", 1),
        [ServiceModuleType.ResourceStorage] = new("sdk.resource_storage", LinkListType.SINGLE, null, 0),
        [ServiceModuleType.NoticeHub] = new("sdk.notice_hub", LinkListType.APIGATEWAY, null, 1),
        [ServiceModuleType.PlayerRelationship] = new("sdk.player_relationship", LinkListType.APIGATEWAY, null, 1),
    };

    private ORNConfiguration configuration = new();
    private LinkManager linkManager = new LinkManager(new ORNConfiguration());

    private static ITaskManager TaskManager => ComponentManager.EngineCmpt().TaskManager;

    public void OnInit(ComponentManager manager, ComponentInitializationParameters parameters)
    {
        configuration = parameters.Configuration;
        linkManager = new LinkManager(configuration);
        ServiceURLBuilderManager.SharedInstance().Init(configuration);
    }

    public void Reset() => ServiceURLBuilderManager.SharedInstance().Uninit();

    public void OnMetaLoaded(string meta)
    {
        linkManager.OnMetaLoaded(meta);
        ServiceURLBuilderManager.SharedInstance().OnMetaLoaded(meta);
    }

    public ILinkServiceBuilder CreateServiceBuilder(ServiceModuleType type) => CreateLinkServiceBuilder(GetServiceModuleInfo(type));

    /// <param name="url">Scheme and host, for modules with an address of their own.</param>
    public ILinkServiceBuilder CreateServiceBuilder(ServiceModuleType type, string? url) =>
        CreateLinkServiceBuilder(GetServiceModuleInfo(type) with { Url = url });

    public ILinkServiceBuilder CreateServiceBuilder(ServiceModuleType type, int retryTime) =>
        CreateLinkServiceBuilder(GetServiceModuleInfo(type) with { RetryTime = retryTime });

    public ILinkServiceBuilder CreateServiceBuilder(ServiceModuleType type, LinkListType linkListType) =>
        CreateLinkServiceBuilder(GetServiceModuleInfo(type) with { LinkListType = linkListType });

    public ILinkServiceBuilder CreateLinkServiceBuilder(ServiceModuleInfo moduleInfo)
    {
        var builder = new LinkService.LinkServiceBuilder(new HTTPClient(TaskManager));
        builder.SetLinkOption(CreateLinkOption(moduleInfo));
        builder.AddInterceptor(new HTTPCustomCommonInterceptor());
        UniformLogger.Debug(TAG, "CPD Scene " + moduleInfo.CPDScene);
        if (!string.IsNullOrEmpty(moduleInfo.CPDScene))
            builder.AddInterceptor(new CPDSceneMetricInterceptor(moduleInfo.CPDScene));
        if (!string.IsNullOrEmpty(moduleInfo.ApiVersion))
            builder.AddInterceptor(new APIVersionInterceptor(moduleInfo.ApiVersion));
        return builder;
    }

    /// <summary>The address of one of the family's services.</summary>
    public IURLMatcher GetGeneralUrl(string service) => new FamilyUrlMatcher(service, configuration.Family?.Entity?.Domain.General);

    /// <summary>The address of some of the family's web pages.</summary>
    public IURLMatcher GetWebUrl(string service) => new FamilyUrlMatcher(service, configuration.Family?.Entity?.Domain.Web);

    /// <summary>The address of some of the family's files.</summary>
    public IURLMatcher GetStaticsUrl(string service) => new FamilyUrlMatcher(service, configuration.Family?.Entity?.Domain.Statics);

    /// <summary>One of the addresses of the application configuration.</summary>
    public IURLMatcher GetAppConfUrl(ORNCDNType cdnType) =>
        configuration.Family is { } family ? new AppConfMatcher(cdnType, family.Module.AppConf.Prefixes) : new FamilyUrlMatcher("", null);

    private static ServiceModuleInfo GetServiceModuleInfo(ServiceModuleType type)
    {
        if (modules.TryGetValue(type, out var info))
            return info;
        UniformLogger.Error(TAG, $"serviceModuleInfoMap not contain : {type}");
        throw new ArgumentOutOfRangeException(nameof(type), type, "No module has this number");
    }

    private LinkOption CreateLinkOption(ServiceModuleInfo moduleInfo)
    {
        var strategy = new RetryWorkStrategy(TaskManager, 0, moduleInfo.RetryTime, 0, "");
        if (moduleInfo.LinkListType != LinkListType.SINGLE)
            return new ApiGatewayLinkOption(linkManager, strategy, TaskManager, moduleInfo.LinkListType);
        if (string.IsNullOrEmpty(moduleInfo.Url))
            UniformLogger.Error(TAG, "moduleInfo.Url is null");
        var option = new SingleLinkOption(moduleInfo.Url ?? "", TaskManager);
        if (moduleInfo.NeedRetryWorkStrategy)
            option.SetLocalWorkRetryStrategy(strategy);
        return option;
    }
}
