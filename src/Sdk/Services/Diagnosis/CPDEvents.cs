/*
 * Describes the measurements as JSON for the event collection. Each event supplies its own values
 * in GetJsonData, and ToJson adds the device's facts, which CPDEventClient calls when it sends.
 * The base class asks the bridge for those facts at that moment, while times of the event itself
 * are taken earlier, by the clock or stopwatch the event carries. Scene events share one event
 * name and are told apart by their "scene" value.
 */
using System;
using System.Diagnostics;
using System.Globalization;
using Newtonsoft.Json.Linq;
using ORN.Bridge.Common;
using CPDApiCategory = ORN.Core.Components.Service.Refactor.Interceptor.CPDApiCategory;

namespace ORN.Modules.ClientPerformanceDiagnosis.Client;

/// <summary>Something measured, with the device's facts beside it.</summary>
public abstract class CPDBaseEvent
{
    public abstract string EventName { get; }

    /// <summary>
    /// Has to return a new object each time, because ToJson writes the device's facts into it.
    /// </summary>
    public abstract JObject GetJsonData();

    public JObject ToJson()
    {
        var data = GetJsonData();
        AttachFoundation(data);
        return data;
    }

    /// <summary>
    /// Overwrites values of the same names that the event may have set itself.
    /// </summary>
    public static void AttachFoundation(JObject obj)
    {
        obj["version"] = "v1";
        obj["device_brand"] = Ask("device/brand");
        obj["device_model"] = Ask("device/model");
        obj["os_version"] = Ask("device/os_version");
        obj["language"] = Ask("device/language");
        obj["country"] = Ask("device/country_code");
        obj["region"] = obj["country"];
        // An unknown network state, null, gives false.
        obj["wifi"] = "wifi".Equals(Ask("device/network_state"), StringComparison.OrdinalIgnoreCase);
        obj["carrier"] = "";
        obj["sdk_version"] = Ask("config/product_version");
    }

    /// <summary>Seconds, a point and the milliseconds, which get no zeros before them.</summary>
    internal static string Seconds(long milliseconds) => string.Create(CultureInfo.InvariantCulture, $"{milliseconds / 1000}.{milliseconds % 1000}");

    private static string? Ask(string what) => ORNBridge.ExecuteCommonBridge<string>("ornsdk://" + what, null, null);
}

/// <summary>A step of the game's start.</summary>
public class CPDLaunchEvent(string node) : CPDBaseEvent
{
    /// <summary>By the server's clock when it is known.</summary>
    private readonly long reportTime = Now();

    public override string EventName => "sdk.cpd.report.login_flow";

    public string Node { get; } = node;
    public string Message { get; set; } = "";
    public bool Result { get; set; } = true;

    /// <summary>
    /// The time is that of the event's creation, not of sending. By the rule of Seconds,
    /// 1700000000005 milliseconds become "1700000000.5".
    /// </summary>
    public override JObject GetJsonData() => new()
    {
        ["report_time"] = Seconds(reportTime),
        ["scene"] = Node,
        ["result"] = Result ? "success" : "fail",
        ["message"] = Message,
    };

    private static long Now()
    {
        // A bridge call that throws must not keep the event from being created, so the device's
        // own clock steps in.
        try
        {
            return ORNBridge.ExecuteCommonBridge<long>("ornsdk://appConf/server_timestamp", null, null);
        }
        catch (Exception)
        {
            return DateTimeOffset.UtcNow.ToUnixTimeMilliseconds();
        }
    }
}

public abstract class CPDSceneEvent : CPDBaseEvent
{
    public override string EventName => "sdk.cpd.report.scene";
}

/// <summary>A request to one of the publisher's services.</summary>
/// <param name="sceneName">Begins with <c>sdk.</c> or <c>game.</c>.</param>
/// <param name="duration">In milliseconds.</param>
public sealed class CPDSceneMetric(string sceneName, CPDApiCategory category, string url, long duration) : CPDSceneEvent
{
    public string SceneName { get; } = sceneName;
    public string Url { get; } = url;

    /// <summary>
    /// Stored in capitals, so "post" and "POST" give the same value in the event. Null isn't
    /// accepted.
    /// </summary>
    public string Method
    {
        get;
        set => field = value.ToUpperInvariant();
    } = "GET";

    public string Code { get; set; } = "";
    public CPDApiCategory Category { get; } = category;
    public string TraceId { get; set; } = "";
    public long Duration { get; } = duration;

    public override JObject GetJsonData()
    {
        var data = new JObject
        {
            ["scene"] = SceneName,
            ["uri"] = Url,
            ["method"] = Method,
            ["indicator_category"] = (int)Category,
            ["indicator_code"] = Code,
            ["request_time"] = Duration,
        };
        // The key is left out altogether when there is no trace, instead of being sent empty.
        if (TraceId.Length > 0)
            data["trace_id"] = TraceId;
        return data;
    }
}

/// <summary>
/// The numbers themselves are sent as indicator_category, so a value must keep its number. Success,
/// being 0, is also what a metric says until its Category is set.
/// </summary>
public enum CPDGeneralCategory
{
    GeneralSuccess = 0,
    GeneralFailed = 1,
    GeneralCancel = 2,
}

public enum CPDThirdPartyScene
{
    Facebook = 0,
    Wechat = 1,
    Twitter = 2,
    Google = 3,
}

/// <summary>A sign-in on another platform. Its time runs from here to the first look at <see cref="Duration"/>.</summary>
public class CPDThirdPartyMetric(CPDThirdPartyScene thirdPartyScene) : CPDSceneEvent
{
    private readonly Stopwatch stopwatch = Stopwatch.StartNew();

    public CPDGeneralCategory Category { get; set; }
    public string? Message { get; set; }

    /// <summary>
    /// These texts go into the event as they stand, and whoever evaluates it sees them. They end in
    /// "failed" whatever the outcome was; the outcome is in Category. A value outside the enum
    /// gives an empty name.
    /// </summary>
    public string SceneName { get; } = thirdPartyScene switch
    {
        CPDThirdPartyScene.Facebook => "sdk.account.thirdparty.facebook.failed",
        CPDThirdPartyScene.Wechat => "sdk.account.thirdparty.wechat.failed",
        CPDThirdPartyScene.Twitter => "sdk.account.thirdparty.twiter.failed",
        CPDThirdPartyScene.Google => "sdk.account.thirdparty.google.failed",
        _ => "",
    };

    /// <summary>In milliseconds.</summary>
    public long Duration
    {
        get
        {
            // Stopping again changes nothing, so later reads repeat the first result. If nobody
            // looks before the event is sent, GetJsonData is the first reader, and the wait for
            // the main thread is counted as well.
            stopwatch.Stop();
            return stopwatch.ElapsedMilliseconds;
        }
    }

    public override JObject GetJsonData() => new()
    {
        ["scene"] = SceneName,
        ["indicator_category"] = (int)Category,
        ["error_message"] = Message,
        ["request_time"] = Duration,
    };
}
