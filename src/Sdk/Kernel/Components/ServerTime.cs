using System;
using System.Collections.Generic;
using System.Diagnostics;
using System.Globalization;
using System.Text;
using System.Threading.Tasks;
using Brimhold.Engine;
using Brimhold.Framework.Util;
using ORN.Core.Components.VO;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;
using ORN.Modules.AppConf.Internal;

namespace ORN.Core.Components;

/// <summary>
/// A clock that follows the server's, for devices whose own is wrong. It is set by a time server or by the application configuration
/// and then runs on with the device's even time. Times are in milliseconds. Main thread only.
/// </summary>
public class ServerTime : IComponent, INotificationObserver
{
    private sealed record Answer(long ServerTime, long RequestTime, long Arrival);

    private const string TAG = "ServerTime";

    /// <summary>How long the answer of a time server is good enough.</summary>
    private const int TIME_PERIOD = 60000;

    private const int LongestLog = 16384;

    /// <summary>What the server's clock showed when this device started.</summary>
    private long serverFakeBootTime;

    /// <summary>In time since the device's start.</summary>
    private long expiresTimeNTP;

    private readonly string[] NTP_SERVERS = ClientSettings.Get("SDK_TIME_SERVERS").Split(' ', StringSplitOptions.RemoveEmptyEntries);
    private readonly StringBuilder logContent = new();
    private readonly List<Action> waiting = [];
    private bool isSynchronized;

    /// <summary>What a time server is being asked now; the answer to a former question doesn't count.</summary>
    private object? question;
    private int ntpServerSelector;
    private long lastSeverTimestamp;

    public ServerTime() => AppendLogInfo("----ServerTime.ctor----");

    /// <summary>Asks a time server; another thread may do it, since it blocks.</summary>
    internal Func<string, int, long> AskServer { private get; set; } = NTPServerHelper.GetTimestamp;

    public void OnInit(ComponentManager manager, ComponentInitializationParameters parameters)
    {
        AppendLogInfo("----ServerTime.OnInit----");
        ComponentManager.NotificationCenterCmpt().AddObserver(NotificationNames.PrimaryAppConfLoaded, this);
        SyncServerTime(1000);
    }

    public void Reset()
    {
        AppendLogInfo("----ServerTime.Reset----");
        ComponentManager.NotificationCenterCmpt().RemoveObserver(NotificationNames.PrimaryAppConfLoaded, this);
        Settle();
    }

    public bool IsSynchronizedServerTime()
    {
        UniformLogger.Debug(TAG, $"isSynchronized:{isSynchronized}");
        return isSynchronized;
    }

    /// <summary>Only the time since the device's start, as long as it isn't synchronised.</summary>
    public long GetSeverTimestamp()
    {
        var now = serverFakeBootTime + SystemClockHelper.ElapsedRealtime();
        if (UniformLogger.IsEnable())
            UniformLogger.Debug(TAG, $"GetSeverTimestamp:{now}");
        if (now != lastSeverTimestamp)
        {
            AppendLogInfo("----ServerTime.GetSeverTimestamp----");
            AppendLogInfo(lastSeverTimestamp == 0 ? $"return timestamp first : {now}" : $"return timestamp is modify, last : {lastSeverTimestamp} - now : {now}");
        }
        return lastSeverTimestamp = now;
    }

    /// <summary>Asks a time server without waiting for it. <see cref="WhenSettled"/> tells when that is over.</summary>
    public void SyncServerTime(int timeout)
    {
        AppendLogInfo($"----ServerTime.SyncServerTime({timeout})----");
        UniformLogger.Info(TAG, "SyncServerTime");
        var elapsed = SystemClockHelper.ElapsedRealtime();
        if (elapsed < expiresTimeNTP)
        {
            UniformLogger.Debug(TAG, "last NTP Success Time in time period.");
            AppendLogInfo($"In Period : {elapsed} < {expiresTimeNTP}");
            return;
        }
        if (question != null)
        {
            AppendLogInfo("Sync Server Time is processing.");
            UniformLogger.Warn(TAG, "Sync Server Time is processing.");
            return;
        }
        if (NTP_SERVERS.Length == 0)
            return;
        var server = NTP_SERVERS[ntpServerSelector];
        AppendLogInfo("sync server time - start ");
        AppendLogInfo("try NTP Server : " + server);
        Ask(server, timeout);
    }

    /// <summary>Calls back at once, or in a frame after the time server that is being asked has answered or is given up.</summary>
    public void WhenSettled(Action next)
    {
        if (question != null)
            waiting.Add(next);
        else
            next();
    }

    public void SetSynchronizedTime(long serverTime, long requestTime)
    {
        AppendLogInfo("----ServerTime.SetSynchronizedTime----");
        var elapsed = SystemClockHelper.ElapsedRealtime();
        serverFakeBootTime = serverTime + requestTime / 2 - elapsed;
        isSynchronized = true;
        AppendLogInfo($"serverFakeBootTime : {serverFakeBootTime} = {serverTime} - {elapsed} + {requestTime}/2");
    }

    /// <summary>The last that this clock has decided, for reports about refused times.</summary>
    public string GetLogContent() => logContent.ToString();

    public void AppendLogInfo(string text)
    {
        logContent.Append('[').Append(DateTime.Now.ToString("yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture)).Append(']').Append(text).Append(" \n");
        if (logContent.Length > LongestLog)
            logContent.Remove(0, LongestLog / 2);
    }

    public void OnNotification(ORNNotification notification)
    {
        AppendLogInfo("----ServerTime.OnNotification----");
        var elapsed = SystemClockHelper.ElapsedRealtime();
        if (elapsed < expiresTimeNTP)
        {
            isSynchronized = true;
            AppendLogInfo($"{elapsed} < {expiresTimeNTP}, isSynchronized = true, -- exit");
            return;
        }
        if (notification.GetObject() is not PrimaryAppConfigLoadedEvent loaded)
            return;
        if (loaded.AppConfInternal?.isBackups == true)
        {
            AppendLogInfo("AppConfig is backup -- exit");
            return;
        }
        AppendLogInfo($"requestTime : {loaded.RequestTime}");
        if (loaded.EasternStandardTime is not { } time)
        {
            AppendLogInfo("primaryAppConfigLoadedEvent.EasternStandardTime == null -- exit");
            UniformLogger.Warn(TAG, "server time is loaded unsuccessfully");
            return;
        }
        var serverTime = time.Timestamp * 1000;
        AppendLogInfo($"EasternStandardTime.Timestamp : {time.Timestamp}");
        UniformLogger.Warn(TAG, $"server time:{serverTime},request time:{loaded.RequestTime}");
        if (serverTime <= 0)
        {
            serverTime = SystemClockHelper.CurrentTimeMillis();
            AppendLogInfo($"set serverTimestamp CurrentTimeMillis : {serverTime}");
        }
        SetSynchronizedTime(serverTime, loaded.RequestTime);
    }

    private void Ask(string server, int timeout)
    {
        var mine = question = new();
        var ask = AskServer;
        // The look-up of the name knows no time-out of its own.
        var answer = Task.Run(() =>
        {
            var watch = Stopwatch.StartNew();
            return new Answer(ask(server, timeout), watch.ElapsedMilliseconds, Stopwatch.GetTimestamp());
        });
        answer.ContinueWith(static late => late.Exception, TaskScheduler.Default); // it may fail when it has been given up already
        answer.WaitAsync(TimeSpan.FromMilliseconds(timeout)).ContinueWith(answered => MainThread.Post(() =>
        {
            if (question != mine)
                return;
            if (answered.IsCompletedSuccessfully)
                Take(answered.Result);
            else
                GiveUp(answered.Exception!.InnerException!);
            AppendLogInfo("sync server time - end");
            Settle();
        }), TaskScheduler.Default);
    }

    /// <summary>
    /// Those who wait hear of it in the next frame, never in the middle of the SDK's end. Should it have started anew by then, its own
    /// question counts for them.
    /// </summary>
    private void Settle()
    {
        question = null;
        foreach (var action in waiting)
            MainThread.Post(() => WhenSettled(action));
        waiting.Clear();
    }

    private void Take(Answer answer)
    {
        AppendLogInfo($"requestTime:{answer.RequestTime} - serverTime:{answer.ServerTime}");
        expiresTimeNTP = SystemClockHelper.ElapsedRealtime() + TIME_PERIOD;
        AppendLogInfo($"expiresTimeNTP : {expiresTimeNTP} - TIME_PERIOD:{TIME_PERIOD}");
        SetSynchronizedTime(answer.ServerTime + (long)Stopwatch.GetElapsedTime(answer.Arrival).TotalMilliseconds, answer.RequestTime);
    }

    /// <summary>The next question goes to the next server; the last one is kept.</summary>
    private void GiveUp(Exception e)
    {
        AppendLogInfo("sync server time Exception : " + e.Message);
        UniformLogger.Warn(TAG, e.Message, e);
        ntpServerSelector = Math.Min(ntpServerSelector + 1, NTP_SERVERS.Length - 1);
        AppendLogInfo($"ntpServerSelector : {ntpServerSelector}");
    }
}
