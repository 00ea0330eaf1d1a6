using System;
using System.Collections.Generic;
using System.Linq;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Extensions;
using ORN.Base.Foundation.ORNObject;
using ORN.Foundation.Log;

namespace ORN.Core.Components.Journal;

/// <summary>What the publisher wants to hear of this client. What the configuration doesn't tell, or can't be read, stays as here.</summary>
public sealed class Profiling
{
    private const string TAG = "Profiling";

    private FlowLog flowLog = new();
    private RemoteApi remoteApi = new();

    public FlowLog GetFlowLog() => flowLog;
    public void SetFlowLog(FlowLog value) => flowLog = value;
    public RemoteApi GetRemoteApi() => remoteApi;
    public void SetRemoteApi(RemoteApi value) => remoteApi = value;

    public static Profiling ParseFromJson(string metaData)
    {
        var profiling = new Profiling();
        Try(TAG, () =>
        {
            if (JsonText.ParseObject(metaData)["profiling"] is not JObject members)
                return;
            profiling.flowLog = FlowLog.ParseFromJson(members);
            profiling.remoteApi = RemoteApi.ParseFromJson(members);
        });
        return profiling;
    }

    internal static void Try(string tag, Action read)
    {
        try
        {
            read();
        }
        catch (Exception e)
        {
            UniformLogger.Warn(tag, e.Message, e);
        }
    }
}

/// <summary>Whose log files are sent in.</summary>
public sealed class FlowLog
{
    private int off;
    private List<string>? vips;

    public bool IsOpen() => off != 1;
    public void SetOff(int value) => off = value;

    /// <summary>User ids; null for nobody's.</summary>
    public List<string>? GetVips() => vips;
    public void SetVips(List<string>? value) => vips = value;

    public static FlowLog ParseFromJson(JObject profiling)
    {
        var read = new FlowLog();
        Profiling.Try("FlowLog", () =>
        {
            if (profiling.IsNull("flow_log"))
                return;
            var members = profiling["flow_log"]!;
            read.off = (int?)members["off"] ?? 0;
            read.vips = members["vips"]?.Select(id => id.ToString()).ToList();
        });
        return read;
    }
}

/// <summary>Which failed requests are reported.</summary>
public sealed class RemoteApi
{
    private const string TAG = "RemoteApi";

    /// <summary>The statuses from 400 to 599.</summary>
    private const int Usual = 24;

    private int off, filter = Usual;

    public bool IsOpen() => off != 1;
    public void SetOff(int value) => off = value;

    /// <param name="value">A bit for each hundred of statuses, those from 100 to 199 first.</param>
    public void SetFilter(int value) => filter = value;

    /// <summary>Whether an answer with this status counts as a failure. What is no status does.</summary>
    public bool IsValidResponseCode(int code)
    {
        UniformLogger.Debug(TAG, $"IsValidResponseCode:{code} —— filter:{filter}");
        return code is < 100 or > 599 || (code != 200 && (filter >> (code / 100 - 1) & 1) == 1);
    }

    public static RemoteApi ParseFromJson(JObject profiling)
    {
        var read = new RemoteApi();
        Profiling.Try(TAG, () =>
        {
            if (profiling.IsNull("remote_api"))
                return;
            var members = profiling["remote_api"]!;
            read.off = (int?)members["off"] ?? 0;
            UniformLogger.Info(TAG, $"RemoteApi is open {read.off}");
            read.filter = (int?)members["filter"] ?? Usual;
        });
        return read;
    }
}
