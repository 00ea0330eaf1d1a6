using ORN.Base.Foundation.Scheduler;
using ORN.Foundation.Log;

namespace ORN.Core.Components.Service.Refactor.Retry;

/// <summary>Sends the request again.</summary>
/// <param name="path">The link to take; empty for the same one.</param>
public delegate void LinkCheckResultDoRequest(string path);

/// <summary>Hands the failure to the caller.</summary>
public delegate void LinkCheckResultDoResponse();

/// <summary>Decides whether a request is sent again to a link that has answered before.</summary>
public sealed class RetryStrategy(RetryWorkStrategy localWorkStrategy)
{
    private const string TAG = "RetryStrategy";

    public RetryWorkStrategy LocalWorkStrategy { get; set; } = localWorkStrategy;

    public bool IsAllowRetry { get; init; } = true;

    public void StartRetryTask(LinkCheckResultDoRequest doRequest, LinkCheckResultDoResponse doResponse)
    {
        UniformLogger.Debug(TAG, $"StartRetryTask allowed:{IsAllowRetry} {LocalWorkStrategy.CurrentRetryCount} of {LocalWorkStrategy.Count}");
        if (!IsAllowRetry || LocalWorkStrategy.IsRetryEnd())
            doResponse();
        else
            LocalWorkStrategy.StartRetryStrategy(doRequest);
    }
}

/// <summary>How often and how soon a request is sent again. It counts for one request.</summary>
/// <param name="time">Seconds before the first attempt.</param>
/// <param name="interval">Seconds before each further one.</param>
/// <param name="remoteLink">Where they go; empty for the same link.</param>
public sealed class RetryWorkStrategy(ITaskManager taskManager, int time, int count, int interval, string remoteLink)
{
    private const string TAG = "RetryWorkStrategy";

    public int Count { get; } = count;
    public int CurrentRetryCount { get; private set; }

    public bool IsRetryEnd() => CurrentRetryCount >= Count;

    public void StartRetryStrategy(LinkCheckResultDoRequest doRequest)
    {
        var delay = CurrentRetryCount == 0 ? time : interval;
        UniformLogger.Debug(TAG, $"StartRetryStrategy current :{CurrentRetryCount} count:{Count} delay:{delay}");
        taskManager.AddTimerTask(() => DoRetry(doRequest), delay);
    }

    private void DoRetry(LinkCheckResultDoRequest doRequest) => ComponentManager.EngineCmpt().TaskManager.AddRunnable(() =>
    {
        CurrentRetryCount++;
        UniformLogger.Debug(TAG, "DoRetry server request,remote link:" + remoteLink);
        doRequest(remoteLink);
    });
}
