/*
 * Takes one HTTP request from preparation to its answer at the callback, with at most one repeat.
 * Execute stores the callback and starts Attempt, where Prepare builds the request to send and
 * runs the interceptors over it, and HTTPConnection sends it. When the connection is done, Finish
 * turns its state into a response or an exception, and End either starts the second Attempt or has
 * Deliver call the callback. The mark for the repeat is kept on the request, while callback and
 * interceptors are fields here, so an object handles one exchange at a time.
 */
using System;
using System.Diagnostics;
using System.Globalization;
using Newtonsoft.Json.Linq;
using ORN.Core.Components;
using ORN.Foundation.Log;
using ORN.Foundation.Net.HTTP.Request;
using ORN.Foundation.Net.HTTP.Response;
using ORN.Foundation.Wrappers.Helpers;

namespace ORN.Foundation.Net.HTTP;

/// <summary>One request on its way, with the second attempt that it may get.</summary>
internal sealed class HTTPCall(HTTPClient client, IHTTPRequest request) : IHTTPCall
{
    private const string TAG = "HTTPClient";

    /// <summary>In milliseconds, for a request that doesn't say how patient it is.</summary>
    private const int UsualTimeout = 30000;

    private static readonly string[] streamTypes = ["application/octet-stream", "image/png", "image/jpeg", "image/jpg"];

    private HTTPCallback? callback;
    /// <summary>
    /// Fetched again by Prepare for each attempt, then used for the response and for failures of
    /// that same attempt.
    /// </summary>
    private HTTPInterceptor[] interceptors = [];

    public bool Cancel(bool mayInterruptIfRunning) => true;

    public void Execute(HTTPCallback? callback)
    {
        UniformLogger.Debug("HTTPCall", "task execute");
        this.callback = callback;
        Attempt();
    }

    private void Attempt()
    {
        IHTTPRequest processed;
        try
        {
            processed = Prepare();
        }
        catch (Exception e)
        {
            UniformLogger.Warn(TAG, "Exception in network thread.", e);
            // An interceptor that fails does so again: no second attempt.
            Deliver(null, new HTTPException(HTTPException.NotPrepared, new Exception("http error for RuntimeException!!", e)));
            return;
        }
        var config = processed.GetHTTPRequestConfig();
        // A request without a configuration may be repeated.
        var canRetry = config?.IsShouldRetry() ?? true;
        UniformLogger.Debug(TAG, $"request 基础重试机制：{canRetry}");
        // The checks look at the processed request, since the interceptors have already run over
        // it by now.
        if (processed.GetURL() == null)
        {
            Refuse(HTTPException.NoAddress, "domain is null.", canRetry);
            return;
        }
        // The comparison is case-sensitive: "get" is refused just like "DELETE", before any
        // connection is opened.
        if (processed.GetMethod() is not ("GET" or "POST" or "PUT" or "PATCH" or "HEAD"))
        {
            Refuse(HTTPException.UnknownMethod, "unSupport request " + processed.GetMethod(), canRetry);
            return;
        }
        UniformLogger.Debug(TAG, $"RequestInner method : {processed.GetMethod()}");
        (var soTimeout, var readTimeout) = config == null ? (0, UsualTimeout) : (config.GetConnectTimeOut(), config.GetReadTimeOut());
        // Taken anew for each attempt, so the reported duration of a repeat leaves out the first
        // try.
        var start = Stopwatch.GetTimestamp();
        // Each attempt has its own connection, so no response code or error of the first can show
        // up in the second.
        var connection = new HTTPConnection(client.TaskManager);
        // The closure carries this attempt's connection, start and retry right to Finish, so they
        // needn't be fields that a second attempt would overwrite.
        connection.Send(processed, soTimeout, readTimeout, ReportProgress, () => Finish(connection, processed, start, canRetry));
    }

    private IHTTPRequest Prepare()
    {
        interceptors = client.GetInterceptors();
        // These headers go onto the request itself, before the builder is made from it, so that
        // the built request has them. A second attempt asks the delegate again and adds its
        // headers once more.
        if (request.GetHeadersDelegate() is { } more)
            request.GetHeaders().AddHeaders(more.GetHeader().GetHeaders());
        IHTTPRequest processed = request.NewBuilder().Build();
        // The interceptors run in the client's order over the same built request, so each one sees
        // what those before it have changed.
        foreach (var interceptor in interceptors)
            interceptor.InterceptRequest(processed);
        // Callback and later interceptor hooks get the request and not the processed one; this
        // lets them see the headers that were really sent.
        request.SetFinalHeaders(processed.GetHeaders());
        return processed;
    }

    /// <summary>
    /// Ends an attempt that never reached the network, hence the response code 0. It still goes
    /// through End, so a request without an address is prepared a second time if it may be
    /// repeated.
    /// </summary>
    private void Refuse(int error, string message, bool canRetry)
    {
        var exception = new HTTPException(error, new InvalidOperationException(message));
        TellInterceptors(exception, 0);
        End(null, exception, canRetry);
    }

    private void Finish(HTTPConnection connection, IHTTPRequest processed, long start, bool canRetry)
    {
        // Measured before the response is read, so parsing and interceptors don't count towards
        // the duration.
        ReportDuration(connection.ResponseCode, (long)Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        if (UniformLogger.IsEnable())
            LogRequest();
        HTTPResponse? response = null;
        HTTPException? exception;
        try
        {
            exception = FailureOf(connection);
            if (exception == null)
            {
                response = Read(connection, processed);
                foreach (var interceptor in interceptors)
                    interceptor.InterceptResponse(request, response);
            }
        }
        catch (Exception e)
        {
            UniformLogger.Exception(TAG, "", e);
            // Also covers a response interceptor that throws. The response may already be set by
            // then, but Deliver looks at the exception first, so the callback gets an error.
            exception = new HTTPException(HTTPException.NotRead, new Exception("http read error.", e));
        }
        if (exception != null)
            TellInterceptors(exception, connection.ResponseCode);
        End(response, exception, canRetry);
    }

    /// <summary>
    /// The order matters: the response code is only looked at once a failed setup and a network
    /// error are ruled out. Null means that there is a response to read.
    /// </summary>
    private static HTTPException? FailureOf(HTTPConnection connection)
    {
        if (connection.Failure is { } failure)
            return new HTTPException(HTTPException.NotConfigured, new Exception("http connect error.", failure));
        if (connection.IsNetworkError)
            return new HTTPException(HTTPException.NoConnection, new Exception("http request error for net." + connection.Error));
        // A 401 is passed on as a response, so that the callback can see it. Everything apart from
        // these three codes becomes Refused: 500 by the second arm, and 204 or 302 by the last.
        return connection.ResponseCode switch
        {
            200 or 304 or 401 => null,
            >= 400 => new HTTPException(HTTPException.Refused, new Exception("http request error for server." + connection.Error)),
            int code => new HTTPException(HTTPException.Refused, new Exception("http request error for server2." + code.ToString(CultureInfo.InvariantCulture))),
        };
    }

    private HTTPResponse Read(HTTPConnection connection, IHTTPRequest processed)
    {
        var response = new HTTPResponse(request.GetMethod(), connection.ResponseCode);
        response.GetHeaders().SetOriginalHeaders(connection.HeaderFields);
        response.GetHeaders().ParseHeaderFields();
        // A 304 has no content, so its body is never set and readers of the response have to allow
        // for null.
        if (response.GetCode() != 304)
        {
            // If the answer names no type, that of the sent body is used. If that is missing too,
            // the empty text matches no stream type and the bytes are read as text.
            var contentType = response.GetHeaders().GetValue("Content-Type") ?? processed.GetBody()?.GetContentType();
            var body = ReadBody(connection.Response, contentType ?? "");
            body.SetContentType(contentType);
            response.SetBody(body);
        }
        if (UniformLogger.IsEnable())
            LogResponse(response);
        return response;
    }

    private static HTTPResponseBody ReadBody(byte[] bytes, string contentType)
    {
        // Looks for each stream type inside the header's value, so "image/png; q=1" is a stream as
        // well. The match is case-sensitive: "Image/PNG" is read as text.
        if (Array.Exists(streamTypes, contentType.Contains))
        {
            UniformLogger.Debug(TAG, "Response is stream.");
            var stream = new HTTPResponseStreamBody();
            stream.SetBodyBytes(bytes);
            return stream;
        }
        var text = new HTTPResponseStringBody();
        text.SetBodyBytes(bytes);
        return text;
    }

    /// <summary>
    /// Decides between a repeat and the end. Two answers of 500 lead to one OnConnectionError, for
    /// the second; two of 401 lead to one OnResponse, because a 401 is repeated although it carries
    /// no exception.
    /// </summary>
    private void End(HTTPResponse? response, HTTPException? exception, bool canRetry)
    {
        exception?.SetNetworkAvailable(DeviceInfoHelper.IsNetworkAvailable());
        if (canRetry && !request.GetIsRetried())
        {
            // Set before the new attempt, which would otherwise repeat without end. A success sets
            // it too, so the same request object gets no repeat when it is executed again.
            request.SetIsRetried(true);
            if (exception != null || response?.GetCode() is not (200 or 304))
            {
                UniformLogger.Debug(TAG, "httpRequest 基础重试机制 尝试重试");
                // Starts over at once from the preparation, interceptors included. The first
                // attempt's response or exception is not delivered.
                Attempt();
                return;
            }
        }
        Deliver(response, exception);
    }

    /// <summary>
    /// Calls one of the two methods, and an exception wins over a response. Without a callback the
    /// outcome is lost silently.
    /// </summary>
    private void Deliver(HTTPResponse? response, HTTPException? exception)
    {
        if (exception != null)
            callback?.OnConnectionError(request, exception);
        else
            callback?.OnResponse(request, response);
    }

    /// <summary>A listener that fails here must not cost the caller the end of the exchange.</summary>
    private void ReportProgress(float progress)
    {
        try
        {
            callback?.OnProgress(request, progress);
        }
        catch (Exception e)
        {
            UniformLogger.Exception(TAG, "OnProgress", e);
        }
    }

    /// <summary>
    /// Runs for each failed attempt, so interceptors can hear of two failures where the callback
    /// hears of one. A failure in Prepare doesn't come here.
    /// </summary>
    private void TellInterceptors(HTTPException exception, int responseCode)
    {
        // Set before the loop, so that interceptors find the code on the exception as well.
        exception.ResponseCode = responseCode;
        foreach (var interceptor in interceptors)
        {
            // Caught one by one, so an interceptor that throws keeps neither the others from
            // hearing of the failure nor End from running.
            try
            {
                interceptor.InterceptException(request, exception, responseCode);
            }
            catch (Exception e)
            {
                UniformLogger.Exception(TAG, "InterceptException", e);
            }
        }
    }

    private void ReportDuration(int code, long duration)
    {
        // Finish calls this before it reads the response, so an error that got out of here would
        // leave the callback without an answer.
        try
        {
            // The summary groups durations in steps of 500 ms by whole-number division: 1730 gives
            // "3" and 499 gives "0".
            ComponentManager.EventCmpt().LogEvent("sdk.api.requset.duration", new JObject
            {
                ["url"] = LogMask.Address(request.GetURL()),
                ["code"] = code,
                ["duration"] = duration.ToString(CultureInfo.InvariantCulture),
                ["summary_duration"] = (duration / 500).ToString(CultureInfo.InvariantCulture),
            }, 7);
        }
        catch (Exception e)
        {
            UniformLogger.Debug(TAG, "The duration of a request can't be reported: " + e.Message);
        }
    }

    /// <summary>
    /// Logs the request as the caller made it, not the processed one, so an address changed by an
    /// interceptor doesn't show here. Addresses and parameter values are masked first.
    /// </summary>
    private void LogRequest()
    {
        UniformLogger.Debug(TAG, "Request ==============================>");
        UniformLogger.Debug(TAG, $"Url : {request.GetMethod()} - {LogMask.Address(request.GetURL())}");
        UniformLogger.Debug(TAG, "Path : " + LogMask.Address(request.GetPath()));
        foreach ((var key, var value) in request.GetRawParameters())
            UniformLogger.Debug(TAG, $"Param => {key} : {LogMask.Value(key, value)}");
    }

    private static void LogResponse(HTTPResponse response)
    {
        UniformLogger.Debug(TAG, "Response ---------------------");
        UniformLogger.Debug(TAG, $"ResponseCode : {response.GetCode()}");
        // A 304 has no body, so both lines are left out for it.
        if (response.GetBody() is { } body)
        {
            UniformLogger.Debug(TAG, "Response Body : " + LogMask.Body(body.GetString()));
            UniformLogger.Debug(TAG, "Response ContentType:" + body.GetContentType());
        }
        UniformLogger.Debug(TAG, "Response complete ==============================>");
    }
}
