using System;
using System.Collections.Generic;
using System.Linq;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Extensions;
using ORN.Bridge.Common;
using ORN.Core;
using ORN.Modules.ClientPerformanceDiagnosis.Client;
using ORN.Modules.ClientPerformanceDiagnosis.LineDiagnosis.Wrapper;

namespace ORN.Modules.ClientPerformanceDiagnosis.LineDiagnosis;

/// <summary>How the connection to one host is. Times are in milliseconds.</summary>
/// <param name="Loss">The share of tries without an answer; 1 when nothing could be measured.</param>
public sealed record LineDiagnosisInfo(string Host, float Loss, float Average = 0, float Worst = 0, float Best = 0, float StandardDeviation = 0, float Last = 0);

public interface ILineDiagnosisResultHandler
{
    /// <summary>On the main thread.</summary>
    /// <param name="context">What the measurement was asked with.</param>
    void OnFinish(long context, LineDiagnosisInfo info);
}

public abstract class CPDSystemEvent : CPDBaseEvent
{
    public override string EventName => "sdk.cpd.report.system";
}

/// <summary>One run over some hosts, and the event that tells of it.</summary>
public sealed class LineDiagnosisTask : CPDSystemEvent, ILineDiagnosisResultHandler, IDisposable
{
    private const string TAG = "CPD.LineDiagnosisTask";
    private const int Tries = 10, Patience = 2000, Pause = 100;

    private static long nextContextId;

    private readonly string[] hosts;
    private readonly Dictionary<long, string> pendingContexts = [];
    private readonly List<LineDiagnosisInfo> results = [];
    private IPingClient? pingClient;

    public LineDiagnosisTask(string[] hosts)
    {
        this.hosts = [.. hosts];
        pingClient = ORNSDKContext.IsEditorPlatform ? new PingClientEditor(this) : new PingClientAndroid(this);
    }

    public event Action<LineDiagnosisTask>? Finished;

    public void Run()
    {
        // All are known before the first is asked: one that answers at once must not end the run.
        (long Id, string Host)[] contexts = [.. hosts.Select(host => (++nextContextId, host))];
        foreach ((var id, var host) in contexts)
            pendingContexts.Add(id, host);
        foreach ((var id, var host) in contexts)
        {
            ORNBridgeLog.Debug(TAG, "Start Ping: " + host);
            pingClient?.Ping(host, Tries, Patience, Pause, id);
        }
    }

    public void OnFinish(long context, LineDiagnosisInfo info)
    {
        if (!pendingContexts.Remove(context))
            return;
        results.Add(info);
        if (pendingContexts.Count == 0)
            Finished?.Invoke(this);
    }

    public override JObject GetJsonData() => new()
    {
        ["report_value"] = new JArray(results.Select(result => new JObject
        {
            ["host"] = result.Host,
            ["rtt_last"] = result.Last,
            ["rtt_avg"] = result.Average,
            ["rtt_best"] = result.Best,
            ["rtt_worst"] = result.Worst,
            ["rtt_st_dev"] = result.StandardDeviation,
            ["loss"] = result.Loss,
        })).ToSimpleString(),
    };

    public void Dispose()
    {
        pingClient?.Dispose();
        pingClient = null;
    }
}
