using System.Collections.Generic;
using ORN.Base.Foundation.Scheduler;
using ORN.Core.Components.Service.Refactor.Link;
using ORN.Core.Components.Service.Refactor.Retry;
using ORN.Foundation.Log;

namespace ORN.Core.Components.Service.Refactor.Scheduler;

/// <summary>
/// Leads one request over its links. As long as none has answered, each failure sends it on to the next at once; a link that has
/// answered is kept, and failures there only cost attempts.
/// </summary>
public abstract class Scheduler(List<string> list, RetryStrategy retryStrategy)
{
    private const string TAG = "Scheduler";
    protected const int None = -1;

    protected readonly List<string> list = list;
    protected int selectedLinkIndex = None;
    private int index = None;

    public bool IsSelected() => selectedLinkIndex != None;

    /// <returns>the link to take now; empty text when there is none left</returns>
    public string QueryLink()
    {
        UniformLogger.Debug(TAG, $" list.Count {list.Count}, index : {index}");
        var link = "";
        if (IsSelected())
            link = list[selectedLinkIndex];
        else if (index + 1 < list.Count)
            link = list[++index];
        UniformLogger.Debug(TAG, "link : " + link);
        return link;
    }

    /// <summary>The request has reached this link.</summary>
    public virtual void SelectLink(string path)
    {
    }

    /// <summary>This link had answered before, and now doesn't any more. The request is over.</summary>
    public virtual void ForgetLink(string path)
    {
    }

    /// <summary>The request has failed on its link.</summary>
    public void StartLinkCheck(LinkCheckResultDoRequest doRequest, LinkCheckResultDoResponse doResponse)
    {
        UniformLogger.Debug(TAG, "StartLinkCheck start link check:");
        if (IsSelected())
        {
            UniformLogger.Debug(TAG, "StartLinkCheck start retry task");
            retryStrategy.StartRetryTask(doRequest, doResponse);
            return;
        }
        var link = QueryLink();
        UniformLogger.Debug(TAG, "StartLinkCheck query link:" + link);
        if (link.Length == 0)
            doResponse();
        else
            doRequest(link);
    }

    public void SetLocalWorkStrategy(RetryWorkStrategy retryWorkStrategy) => retryStrategy.LocalWorkStrategy = retryWorkStrategy;
}

/// <summary>Sends all later requests of the list to the link that has answered.</summary>
public sealed class AgileRuleScheduler : Scheduler
{
    private const string TAG = "AgileRuleScheduler";

    private readonly LinkListType linkListType;
    private readonly LinkRule linkRule;

    public AgileRuleScheduler(LinkListType linkListType, LinkRule linkRule, ITaskManager taskManager)
        : base(linkRule.GetLinks(), new RetryStrategy(new RetryWorkStrategy(taskManager, 0, 1, 0, "")))
    {
        (this.linkListType, this.linkRule) = (linkListType, linkRule);
        selectedLinkIndex = list.IndexOf(linkRule.GetSelectedLink());
    }

    public override void SelectLink(string path)
    {
        UniformLogger.Debug(TAG, $"select link:{path} linklist type:{linkListType}");
        selectedLinkIndex = list.IndexOf(path);
        linkRule.SetSelectedLink(path);
        ServiceURLBuilderManager.SharedInstance().SetPickPrefix(linkListType switch
        {
            LinkListType.UMS => RuleType.UMS,
            LinkListType.PMS => RuleType.PMS,
            _ => RuleType.APIGATEWAY,
        }, path);
    }

    public override void ForgetLink(string path)
    {
        if (IsSelected() && linkRule.GetSelectedLink() == path)
            linkRule.ClearSelectedLink();
    }
}

/// <summary>Tries each link once.</summary>
public sealed class FixedScheduler(List<string> list, ITaskManager taskManager)
    : Scheduler(list, new RetryStrategy(new RetryWorkStrategy(taskManager, 0, 0, 0, "")) { IsAllowRetry = false });

/// <summary>Has one link, and takes it for a good one.</summary>
public sealed class SingleScheduler : Scheduler
{
    public SingleScheduler(List<string> list, ITaskManager taskManager) : base(list, new RetryStrategy(new RetryWorkStrategy(taskManager, 0, 1, 0, ""))) =>
        selectedLinkIndex = 0;
}
