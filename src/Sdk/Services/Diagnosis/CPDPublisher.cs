/*
 * Receives finished measurements from any thread and brings them to the main thread, where the
 * rest of the work is done. A scene metric goes through CPDMetricFilter, which may send it as an
 * event of its own, and then into CPDReportStrategy, which gathers it for a later report. A
 * third-party metric takes only the first way. Both helpers follow CPDConfigProvider's Configured
 * event.
 */
using System;
using Brimhold.Engine;
using ORN.Bridge.Common;
using ORN.Modules.ClientPerformanceDiagnosis.Client;

namespace ORN.Modules.ClientPerformanceDiagnosis;

/// <summary>Leads what was measured to the event collection and into the scenes' reports, as long as the program runs. Open to all threads.</summary>
public sealed class CPDPublisher
{
    private const string TAG = "CPD.Publisher";

    private static readonly Lazy<CPDPublisher> instance = new(() => new CPDPublisher());

    private readonly CPDReportStrategy strategy = new();
    private readonly CPDMetricFilter filter = new();

    private CPDPublisher()
    {
    }

    public static CPDPublisher Instance => instance.Value;

    public void SendScene(CPDSceneMetric metric) => OnMainThread(() =>
    {
        ORNBridgeLog.Info(TAG, "send scene metric");
        filter.ForwardScene(metric);
        // Not subject to the filter: a scene whose single events are switched off still counts in
        // the report.
        strategy.Analyze(metric);
    });

    public void SendThirdParty(CPDThirdPartyMetric metric) => OnMainThread(() =>
    {
        ORNBridgeLog.Info(TAG, "send thirdparty metric");
        filter.ForwardThirdParty(metric);
    });

    /// <inheritdoc cref="CPDReportStrategy.Settle"/>
    internal void Settle() => strategy.Settle();

    private static void OnMainThread(Action work)
    {
        if (MainThread.IsCurrent)
            work();
        else
            MainThread.Post(work);
    }
}

/// <summary>Decides which measurements are events of their own.</summary>
public sealed class CPDMetricFilter : IDisposable
{
    /// <summary>
    /// The same values that CPDConfig starts with. They hold until Configured is raised.
    /// </summary>
    private bool sdkSceneEnabled = true, gameSceneEnabled, thirdPartyEnabled;

    public CPDMetricFilter() => CPDConfigProvider.Instance.Configured += Refresh;

    /// <summary>
    /// The provider lives as long as the program, and its event would keep this object alive, too.
    /// </summary>
    public void Dispose() => CPDConfigProvider.Instance.Configured -= Refresh;

    public void ForwardScene(CPDSceneMetric metric)
    {
        // Names with neither prefix are never sent singly.
        if ((sdkSceneEnabled && metric.SceneName.StartsWith("sdk.", StringComparison.Ordinal)) || (gameSceneEnabled && metric.SceneName.StartsWith("game.", StringComparison.Ordinal)))
            CPDEventClient.Send(metric);
    }

    public void ForwardThirdParty(CPDThirdPartyMetric metric)
    {
        if (thirdPartyEnabled)
            CPDEventClient.Send(metric);
    }

    private void Refresh()
    {
        var config = CPDConfigProvider.Instance.Config;
        (sdkSceneEnabled, gameSceneEnabled, thirdPartyEnabled) = (config.Sdk.SceneEnabled, config.Game.SceneEnabled, config.Game.ThirdPartySceneEnabled);
    }
}
