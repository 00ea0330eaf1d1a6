using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Sdk.Services.Events;
using ORN.Bridge.Common;
using ORN.Core;
using ORN.Modules.ClientPerformanceDiagnosis.Client;

namespace ORN.Modules.ClientPerformanceDiagnosis.LineDiagnosis;

/// <summary>Measures the connections to hosts, and publishes one event for all hosts of a run. Main thread only.</summary>
public class LineDiagnosisRunner(Action<CPDBaseEvent> publish) : IDisposable
{
    private const string TAG = "CPD.Diagnosis";

    private readonly Dictionary<string, long> lastStartTimes = [];
    private readonly List<LineDiagnosisTask> runningTasks = [];
    private readonly ServerPatterns patterns = new();

    public bool enabled = true;

    /// <summary>Regular expressions, one of which a host must match; none for all hosts.</summary>
    public string[]? hostPatterns;
    public int minIntervalSeconds;

    /// <summary>Forgets the runs that are under way. Others may follow.</summary>
    public virtual void Dispose()
    {
        foreach (var task in runningTasks)
            CancelTask(task);
        runningTasks.Clear();
        GC.SuppressFinalize(this);
    }

    public virtual void Start(string[] lines)
    {
        if (!enabled)
        {
            ORNBridgeLog.Info(TAG, "Line Diagnosis Disabled.");
            return;
        }
        string[] due = [.. lines.Where(IsDue)];
        foreach (var host in due)
            lastStartTimes[host] = ORNSDKContext.GetNowTimeStampMillisecond();
        if (due.Length == 0)
        {
            ORNBridgeLog.Warn(TAG, "No host(s) to check.");
            return;
        }
        var task = new LineDiagnosisTask(due);
        task.Finished += OnTaskFinished;
        runningTasks.Add(task);
        task.Run();
    }

    private bool IsDue(string host)
    {
        if (lastStartTimes.TryGetValue(host, out var last) && (ORNSDKContext.GetNowTimeStampMillisecond() - last) / 1000 < minIntervalSeconds)
            return false;
        return hostPatterns is not { Length: > 0 } || hostPatterns.Any(pattern => patterns.Matches(pattern, host));
    }

    private void OnTaskFinished(LineDiagnosisTask task)
    {
        runningTasks.Remove(task);
        task.Dispose();
        publish(task);
    }

    private void CancelTask(LineDiagnosisTask task)
    {
        task.Finished -= OnTaskFinished;
        task.Dispose();
    }
}
