/*
 * Reports the outcome of exchanges over the bridge and leaves requests and responses as they are.
 * CPDSceneMetricInterceptor starts a CPDSceneMetric when a request passes, then completes and
 * sends it if the response or exception shows a failure, so InterceptRequest has to come first.
 * CPDLaunchDiagnosisInterceptor keeps nothing between calls and reports success as well as
 * failure. Both look at the envelope's "error" member, where code 0 means success, and both turn
 * an unreadable answer into a report.
 */
using System;
using System.Diagnostics;
using System.Globalization;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Extensions;
using ORN.Bridge.Common;
using ORN.Foundation.Log;
using ORN.Foundation.Net.HTTP;
using ORN.Foundation.Net.HTTP.Request;
using ORN.Foundation.Net.HTTP.Response;

namespace ORN.Core.Components.Service.Refactor.Interceptor;

/// <summary>
/// The numbers are sent as "indicator_category", so changing them changes what the receiver gets.
/// </summary>
public enum CPDApiCategory
{
    ApiSuccess = 0,
    ApiNetworkError = 1,
    ApiHttpError = 2,
    ApiBusinessError = 3,
    ApiOther = 4,
}

/// <summary>How long one exchange took until it failed. The clock runs from its making to the first reading.</summary>
public sealed class CPDSceneMetric(string sceneName, string url, string method)
{
    private readonly Stopwatch watch = Stopwatch.StartNew();

    public string Code { get; set; } = "";
    public CPDApiCategory Category { get; set; }
    public string TraceId { get; set; } = "";

    /// <summary>In milliseconds.</summary>
    public long Duration
    {
        get
        {
            // Stopping a stopped watch does nothing, so later readings return the same figure.
            // GetJsonData reads it too and thereby ends the measurement.
            watch.Stop();
            return watch.ElapsedMilliseconds;
        }
    }

    public JObject GetJsonData()
    {
        var data = new JObject
        {
            ["scene"] = sceneName,
            ["uri"] = url,
            ["method"] = method.ToUpperInvariant(),
            ["indicator_category"] = (int)Category,
            ["indicator_code"] = Code,
            ["request_time"] = Duration,
        };
        if (TraceId.Length > 0)
            data["trace_id"] = TraceId;
        return data;
    }
}

/// <summary>Tells the performance diagnosis of each exchange that has failed.</summary>
public sealed class CPDSceneMetricInterceptor(string sceneName) : HTTPInterceptor
{
    private const string TAG = "CPDSceneMetricInterceptor", Unreadable = "904";

    /// <summary>Of the latest exchange.</summary>
    private CPDSceneMetric? metric;

    public void InterceptRequest(IHTTPRequest request)
    {
        var path = Uri.TryCreate(request.GetURL(), UriKind.Absolute, out var address) ? address.AbsolutePath : request.GetPath() ?? "";
        // Replaces the former metric and starts a new clock, so an instance can follow only one
        // exchange at a time.
        metric = new CPDSceneMetric(sceneName, path, request.GetMethod());
    }

    public void InterceptResponse(IHTTPRequest request, IHTTPResponse response)
    {
        // With "x-status" 304 or without any text there is no envelope to judge, and nothing is
        // sent.
        if (response.GetHeaders().GetValue("x-status") == "304" || response.GetBody() is not { } body || body.GetString().Length == 0)
            return;
        try
        {
            var envelope = body.GetJson();
            if (envelope.IsNull("error"))
                return;
            // A missing code reads as 0 and counts as success. 1234 is sent as a business error
            // "1234", while a code that can't be converted to an int throws and is sent as
            // Unreadable.
            var code = (int?)envelope["error"]!["code"] ?? 0;
            if (code != 0)
                Send(request, CPDApiCategory.ApiBusinessError, code.ToString(CultureInfo.InvariantCulture));
        }
        catch (Exception e)
        {
            UniformLogger.Warn(TAG, e.Message, e);
            Send(request, CPDApiCategory.ApiOther, Unreadable);
        }
    }

    public void InterceptException(IHTTPRequest request, HTTPException exception, int responseCode)
    {
        var code = exception.GetError().ToString(CultureInfo.InvariantCulture);
        // A refused status is reported by its HTTP number, such as "503". The other cases report
        // the client's own error number, since the status wouldn't tell what went wrong.
        switch (exception.GetError())
        {
            case HTTPException.NotRead or HTTPException.NoConnection:
                Send(request, CPDApiCategory.ApiNetworkError, code);
                break;
            case HTTPException.Refused:
                Send(request, CPDApiCategory.ApiHttpError, responseCode.ToString(CultureInfo.InvariantCulture));
                break;
            default:
                Send(request, CPDApiCategory.ApiOther, code);
                break;
        }
    }

    private void Send(IHTTPRequest request, CPDApiCategory category, string code)
    {
        // Without a metric no request has passed here, so there is neither a path nor a start time
        // to report.
        if (metric == null)
            return;
        (metric.Category, metric.Code, metric.TraceId) = (category, code, request.GetFinalHeaders().GetValue("x-orn-trace-id"));
        ORNBridge.ExecuteCommonBridge("cpd://sdkdiagnosis/send_metric", metric.GetJsonData(), null);
    }
}

/// <summary>Tells the performance diagnosis how a step of the game's start went.</summary>
/// <param name="name">The step, such as <c>account</c>.</param>
/// <param name="messagePrefix">What was done in it.</param>
public sealed class CPDLaunchDiagnosisInterceptor(string name, string messagePrefix) : HTTPInterceptor
{
    private const string TAG = "CPDLaunchDiagnosisInterceptor";

    public void InterceptResponse(IHTTPRequest request, IHTTPResponse response)
    {
        try
        {
            // No body, or a null "error", pushes no event at all, not even a success. Success is
            // pushed only for an "error" object whose code is 0 or missing.
            if (response.GetBody()?.GetJson() is not { } envelope || envelope.IsNull("error"))
                return;
            var error = envelope["error"]!;
            var code = (int?)error["code"] ?? 0;
            // With the prefix "login", the message "denied" and code 12 the event reads "login:
            // denied(12)".
            if (code == 0)
                PushEvent(messagePrefix, true);
            else
                PushEvent($"{messagePrefix}: {(string?)error["message"]}({code})", false);
        }
        catch (Exception e)
        {
            // An answer that can't be read makes the step count as failed, with the exception's
            // text as the reason.
            UniformLogger.Warn(TAG, e.Message, e);
            PushEvent($"{messagePrefix}: {e.Message}", false);
        }
    }

    public void InterceptException(IHTTPRequest request, HTTPException exception, int responseCode) =>
        PushEvent($"{messagePrefix}: {exception.Message}({responseCode})", false);

    /// <summary>
    /// Needs no exchange, so the outcome of a step can also be pushed directly.
    /// </summary>
    public void PushEvent(string message, bool result) => ORNBridge.ExecuteCommonBridge("cpd://launchdiagnosis/push_event",
        new JObject { ["name"] = name, ["message"] = message, ["result"] = result }, null);
}
