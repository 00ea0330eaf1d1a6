/*
 * Watches HTTP traffic and turns the responses and exceptions that IsWanted lets through into an
 * APIFailedEvent with code, address and message, which EventComponent masks and sends. A response
 * that carries the wrong-time code also gets a trace id, and a second report under the same id
 * tells the history of the server clock. GenerateEventMessage serves both ways in and takes null
 * for whatever is missing.
 */
using System.Text;
using Newtonsoft.Json;
using ORN.Foundation.Log;
using ORN.Foundation.Net.HTTP;
using ORN.Foundation.Net.HTTP.Request;
using ORN.Foundation.Net.HTTP.Response;
using ORN.Foundation.Wrappers.Helpers;
using ORN.Modules.EventCollection.Internal.Wrapper;

namespace ORN.Core.Components.Service.Refactor.Interceptor;

/// <summary>Reports failed requests to the statistics, as far as the application configuration wants to hear of them.</summary>
public sealed class EventCollectionLogInterceptor : HTTPInterceptor
{
    private const string TAG = "EventCollectionLogInterceptor";
    private const string WrongTime = "80000001";

    public void InterceptResponse(IHTTPRequest request, IHTTPResponse response)
    {
        // Nothing here tests for success; the remote configuration alone decides which codes are
        // reported.
        if (!IsWanted(response.GetCode()))
            return;
        var failure = new APIFailedEvent();
        failure.SetHTTPCode(response.GetCode());
        failure.SetURL(request.GetURL() ?? "");
        failure.SetMsg(GenerateEventMessage(request, response, null));
        var isTimeError = CheckIsTimeError(response);
        // Built once, because both reports must carry the same value: at timestamp 5000 it is
        // TraceServerTime.5000.
        var trace = $"TraceServerTime.{ORNSDKContext.GetNowTimeStampMillisecond()}";
        // Has to precede the sending, which turns the event into JSON at once.
        if (isTimeError)
            failure.SetTraceId(trace);
        ComponentManager.EventCmpt().SDKAPIFailedEvent(failure);
        // How the clock came to its time; the trace joins both reports.
        if (isTimeError)
            ComponentManager.EventCmpt().LogSDKLogs(trace, ComponentManager.ServerTimeCmpt().GetLogContent());
    }

    public void InterceptException(IHTTPRequest request, HTTPException exception, int responseCode)
    {
        if (!IsWanted(responseCode))
            return;
        var failure = new APIFailedEvent();
        // A code from 100 to 600 is taken as an HTTP status, so 503 becomes http_503. Anything
        // else, such as 0 or -1, says nothing about a status, and the exception's type names stand
        // in as the code.
        if (responseCode is >= 100 and <= 600)
            failure.SetHTTPCode(responseCode);
        else
            failure.SetException(exception.GetSysException());
        if (request.GetURL() is { } url)
            failure.SetURL(url);
        failure.SetMsg(GenerateEventMessage(request, null, exception));
        ComponentManager.EventCmpt().SDKAPIFailedEvent(failure);
    }

    public static bool CheckIsTimeError(IHTTPResponse response)
    {
        try
        {
            // Compared as text, so the code may be a number or a string in the JSON. A missing
            // body or code gives null, and thus false.
            return response.GetBody()?.GetJson()["code"]?.ToString() == WrongTime;
        }
        catch (JsonException)
        {
            return false;
        }
    }

    /// <summary>All that may explain the failure, without keys and tokens.</summary>
    public static string GenerateEventMessage(IHTTPRequest? request, IHTTPResponse? response, HTTPException? exception)
    {
        var text = new StringBuilder();
        if (request == null)
            text.Append("Request is null. \n ");
        else
        {
            // Headers and bodies pass through LogMask here already, because the text is also
            // written to the log below, before SensitiveData gets to see it.
            text.Append("Request Headers : ").Append(LogMask.Pairs(request.GetFinalHeaders().GetHeaders())).Append(" \n ");
            text.Append(request.GetBody() is { } body ? $"Request Body : {LogMask.Body(body)} \n " : "Request Body is null. \n ");
        }
        if (response == null)
            text.Append("Response is null. \n ");
        else
        {
            text.Append("Response Headers : ").Append(LogMask.Pairs(response.GetHeaders().GetOriginalHeaders())).Append(" \n ");
            text.Append("Response Body : ").Append(LogMask.Body(response.GetBody()?.GetString())).Append(" \n ");
        }
        if (exception != null)
        {
            text.Append("Exception Start ---------- \n ").Append(exception).Append(" \n ");
            text.Append("Exception End ---------- \n ");
        }
        // Several clocks stand side by side, so that a reader can tell by comparison which of them
        // is off.
        var time = ComponentManager.ServerTimeCmpt();
        text.Append("About Time ------------------- \n ").Append($"DateTime.Now : {ORNSDKContext.GetNowTimeStampMillisecond()} \n ");
        text.Append($"SystemClock CurrentTimeMillis : {SystemClockHelper.CurrentTimeMillis()}\n ");
        text.Append($"SystemClock ElapsedRealtime : {SystemClockHelper.ElapsedRealtime()}\n ");
        text.Append($"AWSServer Timestamp : {EventCollectionHelper.GetAWSServerTimestamp()}\n ");
        text.Append($"ServerTime is synchronized : {time.IsSynchronizedServerTime()} \n ServerTime Timestamp : {time.GetSeverTimestamp()} \n ");
        UniformLogger.Debug(TAG, "========= EC orn.api.failed msg : \n " + text);
        return text.ToString();
    }

    private static bool IsWanted(int code)
    {
        // Has to come first, since the log component is asked only once the SDK is initialized;
        // earlier failures go unreported.
        if (!ComponentManager.SharedInstance.IsInited())
            return false;
        var remoteApi = ComponentManager.LogCmpt().Profiling.GetRemoteApi();
        UniformLogger.Info(TAG, $"RemoteApi is open {remoteApi.IsOpen()}");
        return remoteApi.IsOpen() && remoteApi.IsValidResponseCode(code);
    }
}
