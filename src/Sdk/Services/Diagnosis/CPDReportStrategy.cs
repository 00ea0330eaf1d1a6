/*
 * Collects request metrics into one report for each scene and decides when these are sent. Analyze
 * adds a metric, then Decide either sends all reports or saves them. There is no timer: a report
 * that is due leaves with the next metric or when a game's data is loaded. The reports and
 * lastSentTime belong to gameId, so Load first saves the old game's data before it switches.
 * Changes happen on the main thread, and only finished bytes are written in the background.
 */
using System;
using System.Collections.Generic;
using System.Globalization;
using System.IO;
using System.Linq;
using System.Text;
using System.Threading.Tasks;
using Brimhold.Engine;
using Brimhold.Formats;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Extensions;
using ORN.Base.Foundation.ORNObject;
using ORN.Bridge.Common;
using ORN.Core;
using ORN.Modules.ClientPerformanceDiagnosis.Client;

namespace ORN.Modules.ClientPerformanceDiagnosis;

/// <summary>
/// Gathers how a game's requests went, scene by scene, and sends that off once a day or after some hours. What is gathered outlives the
/// program. Main thread only.
/// </summary>
public sealed class CPDReportStrategy : IDisposable
{
    private const string TAG = "CPD.Reporter", FilePrefix = "sdk.cpd.report.scene_report.", SentAtPrefix = FilePrefix + "last_sent.";

    /// <summary>
    /// Stands in as the last sending for a game that has none on record, so its first period begins
    /// here.
    /// </summary>
    private readonly long createdTime = ORNSDKContext.GetNowTimeStampMillisecond();
    private readonly List<CPDSceneReport> sceneReports = [];
    private CPDDailyStrategyConfig strategy = new();
    private string? gameId;
    private long lastSentTime;

    /// <summary>One file after the other, beside the game.</summary>
    private Task writing = Task.CompletedTask;
    private bool isUnsaved;

    public CPDReportStrategy() => CPDConfigProvider.Instance.Configured += OnConfigured;

    public void Dispose() => CPDConfigProvider.Instance.Configured -= OnConfigured;

    public void Analyze(CPDSceneMetric metric)
    {
        ORNBridgeLog.Debug(TAG, "Analyze");
        // Must come before the metric is added, since Load clears the list. An empty id is asked
        // for again with each metric.
        if (string.IsNullOrEmpty(gameId))
            OnConfigured();
        var report = sceneReports.Find(one => one.Scene == metric.SceneName);
        if (report == null)
            sceneReports.Add(report = new CPDSceneReport(metric.SceneName));
        report.Add(metric);
        Decide();
    }

    /// <summary>Waits until what was gathered is on the disk.</summary>
    internal void Settle()
    {
        SaveNow();
        writing.Wait(1000);
    }

    private static string PathOf(string game) => ORNSDKContext.DataPathAppend(FilePrefix + game);

    private void OnConfigured()
    {
        // Set before Load, which ends in Decide. If the game is the same, Load returns early and
        // the new strategy counts from the next metric.
        strategy = CPDConfigProvider.Instance.Config.DailyStrategy;
        Load(ORNBridge.ExecuteCommonBridge<string>("ornsdk://config/game_id", null, null) ?? "");
    }

    private void Load(string id)
    {
        if (id == gameId)
            return;
        ORNBridgeLog.Info(TAG, "Load...");
        // Needs the old gameId, from which the path is made, so it comes before the assignment.
        Settle();
        gameId = id;
        lastSentTime = LoadLastSent(id);
        sceneReports.Clear();
        try
        {
            sceneReports.AddRange(JsonText.ParseArray(File.ReadAllText(PathOf(id))).Select(one => CPDSceneReport.FromJson((JObject)one)).OfType<CPDSceneReport>());
        }
        catch (Exception e)
        {
            // Reports are added one by one as they are read, so a bad entry may leave some behind.
            // A missing file ends here as well.
            sceneReports.Clear();
            ORNBridgeLog.Warn(TAG, "Load Failed: " + e.Message);
        }
        Decide();
    }

    private long LoadLastSent(string id)
    {
        _ = long.TryParse(Preferences.GetString(SentAtPrefix + id), NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var time);
        ORNBridgeLog.Debug(TAG, $"Last Send Load: {time}");
        if (time != 0)
            return time;
        // Stored at once, so that the next start counts from the same moment instead of beginning
        // anew.
        SaveLastSent(id, createdTime);
        return createdTime;
    }

    private static void SaveLastSent(string id, long time) => Preferences.SetString(SentAtPrefix + id, time.ToString(CultureInfo.InvariantCulture));

    private void Decide()
    {
        DateTimeOffset last = DateTimeOffset.FromUnixTimeMilliseconds(lastSentTime).ToLocalTime(), now = DateTimeOffset.FromUnixTimeMilliseconds(ORNSDKContext.GetNowTimeStampMillisecond()).ToLocalTime();
        var hours = (now - last).TotalHours;
        // With a last sending at 23:50, 00:10 is another local date and the natural mode sends
        // after 20 minutes, while an interval of 24 still waits.
        var isTime = strategy.Mode == CPDDailyStrategyConfig.ByInterval ? hours >= strategy.Interval : now.Date != last.Date;
        ORNBridgeLog.Debug(TAG, $"Report strategy: {strategy.Mode}, Last sent: {hours} hours ago, should send: {isTime}");
        if (isTime)
            SendReport();
        else
            Save();
    }

    private void SendReport()
    {
        // lastSentTime stays as it is, so the first metric to come is sent at once if the time is
        // up.
        if (sceneReports.Count == 0)
        {
            ORNBridgeLog.Debug(TAG, "SendReport： Not report to send.");
            return;
        }
        var now = ORNSDKContext.GetNowTimeStampMillisecond();
        foreach (var report in sceneReports)
        {
            // Set before Send, which turns the report into JSON right away; that also makes it
            // possible to clear the list afterwards.
            report.Period = (lastSentTime, now);
            CPDEventClient.Send(report);
        }
        sceneReports.Clear();
        lastSentTime = now;
        SaveLastSent(gameId!, now);
        // Writes the emptied list, or the next start would load and send the same reports again.
        Save();
    }

    /// <summary>Once for all requests of a frame.</summary>
    private void Save()
    {
        if (isUnsaved)
            return;
        isUnsaved = true;
        MainThread.Post(SaveNow);
    }

    private void SaveNow()
    {
        // After Settle has saved, the call that Save posted finds nothing left to do.
        if (!isUnsaved)
            return;
        isUnsaved = false;
        var path = PathOf(gameId!);
        // Made here and not in the task, because the reports go on changing on the main thread.
        // GetJsonData leaves out the device's facts, which are added on sending.
        var data = Encoding.UTF8.GetBytes(new JArray(sceneReports.Select(report => report.GetJsonData())).ToSimpleString());
        // Chained to the write before it, so an older state can't land on top of a newer one.
        writing = writing.ContinueWith(_ =>
        {
            try
            {
                WholeFile.Write(path, data, data.Length);
            }
            catch (Exception e) when (e is IOException or UnauthorizedAccessException)
            {
                ORNBridgeLog.Warn(TAG, "Save Failed: " + e.Message, subThread: true);
            }
        }, TaskScheduler.Default);
    }
}
