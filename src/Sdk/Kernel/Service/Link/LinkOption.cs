using System.Collections.Generic;
using ORN.Base.Foundation.Scheduler;
using ORN.Core.Components.Service.Refactor.Interceptor;
using ORN.Core.Components.Service.Refactor.Link;
using ORN.Core.Components.Service.Refactor.Retry;
using ORN.Core.Components.Service.Refactor.Scheduler;
using ORN.Foundation.Net.HTTP;

namespace ORN.Core.Components.Service.Refactor.Option;

/// <summary>Which links a request may take, and what all requests on them carry.</summary>
public abstract class LinkOption(Scheduler.Scheduler scheduler)
{
    public Scheduler.Scheduler Scheduler { get; } = scheduler;

    /// <summary>Wins over the request's own headers.</summary>
    public Dictionary<string, string> Header { get; } = [];

    public List<HTTPInterceptor> Interceptors { get; } = [new HTTPLogInterceptor(), new EventCollectionLogInterceptor(), new PreDebugInterceptor()];

    public void SetLocalWorkRetryStrategy(RetryWorkStrategy retryWorkStrategy) => Scheduler.SetLocalWorkStrategy(retryWorkStrategy);
}

/// <summary>One address that the module brings. Such requests are signed by their modules, if at all.</summary>
public sealed class SingleLinkOption : LinkOption
{
    public SingleLinkOption(string link, ITaskManager taskManager) : base(new SingleScheduler([link], taskManager)) =>
        Interceptors.Add(new NormalDefaultHeadersInterceptor());
}

/// <summary>The publisher's gateway, which takes only signed requests.</summary>
public sealed class ApiGatewayLinkOption : LinkOption
{
    public ApiGatewayLinkOption(LinkManager linkManager, RetryWorkStrategy retryWorkStrategy, ITaskManager taskManager, LinkListType linkListType)
        : base(Choose(linkManager.GetLinkRuleByLinkListType(linkListType), taskManager, linkListType))
    {
        SetLocalWorkRetryStrategy(retryWorkStrategy);
        Interceptors.Add(new APIGatewayDefaultHeadersInterceptor());
    }

    private static Scheduler.Scheduler Choose(LinkRule rule, ITaskManager taskManager, LinkListType linkListType) =>
        linkListType == LinkListType.APIGATEWAY_CACHE ? new FixedScheduler(rule.GetLinks(), taskManager) : new AgileRuleScheduler(linkListType, rule, taskManager);
}
