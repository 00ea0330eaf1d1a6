using System.Collections.Generic;
using System.Linq;
using Newtonsoft.Json.Linq;
using ORN.Modules.ClientPerformanceDiagnosis.Client;
using CPDApiCategory = ORN.Core.Components.Service.Refactor.Interceptor.CPDApiCategory;

namespace ORN.Modules.ClientPerformanceDiagnosis;

/// <summary>How the requests to one path have ended.</summary>
public sealed class CPDApiReport(string uri, string method)
{
    private readonly OrderedDictionary<CPDApiCategory, int> totals = [];

    public bool IsOf(CPDSceneMetric metric) => uri == metric.Url && method == metric.Method;

    public void Add(CPDApiCategory category) => totals[category] = totals.GetValueOrDefault(category) + 1;

    public JObject ToJson() => new()
    {
        ["uri"] = uri,
        ["method"] = method,
        ["indicators"] = new JArray(totals.Select(total => new JObject { ["indicator_category"] = (int)total.Key, ["total"] = total.Value })),
    };

    /// <returns>null when something is missing</returns>
    public static CPDApiReport? FromJson(JObject json)
    {
        if (json["uri"] is not { } uri || json["method"] is not { } method || json["indicators"] is not { } indicators)
            return null;
        var report = new CPDApiReport((string?)uri ?? "", (string?)method ?? "");
        foreach (var indicator in indicators)
            report.totals[(CPDApiCategory)(int)indicator["indicator_category"]!] = (int)indicator["total"]!;
        return report;
    }
}

/// <summary>How the requests of one scene went since the last report.</summary>
public sealed class CPDSceneReport(string scene) : CPDBaseEvent
{
    private readonly List<CPDApiReport> apiReports = [];
    private int requests, requestExceptions;
    private long totalRequestTime;

    public override string EventName => "sdk.cpd.report.scene_report";

    public string Scene => scene;

    /// <summary>Both in Unix milliseconds; known only when it is sent.</summary>
    public (long Start, long End) Period { private get; set; }

    public void Add(CPDSceneMetric metric)
    {
        var report = apiReports.Find(one => one.IsOf(metric));
        if (report == null)
            apiReports.Add(report = new CPDApiReport(metric.Url, metric.Method));
        report.Add(metric.Category);
        if (metric.Category != CPDApiCategory.ApiSuccess)
            requestExceptions++;
        requests++;
        totalRequestTime += metric.Duration;
    }

    public override JObject GetJsonData() => new()
    {
        ["reports"] = new JArray(apiReports.Select(report => report.ToJson())),
        ["scene"] = scene,
        ["start_time"] = Seconds(Period.Start),
        ["end_time"] = Seconds(Period.End),
        ["requests"] = requests,
        ["request_exception"] = requestExceptions,
        ["total_request_time"] = totalRequestTime,
    };

    /// <returns>null when something is missing</returns>
    public static CPDSceneReport? FromJson(JObject json)
    {
        if (json["scene"] is not { } scene || json["requests"] is not { } requests || json["request_exception"] is not { } exceptions || json["total_request_time"] is not { } time)
            return null;
        var report = new CPDSceneReport((string?)scene ?? "") { requests = (int)requests, requestExceptions = (int)exceptions, totalRequestTime = (long)time };
        report.apiReports.AddRange(((JArray)json["reports"]!).Select(one => CPDApiReport.FromJson((JObject)one)).OfType<CPDApiReport>());
        return report;
    }
}
