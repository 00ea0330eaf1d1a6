/*
 * Decides after each attempt of one request whether the request ends there. OnResponse takes an
 * answer, has the clock put right if the gateway refused the time, and passes it to
 * HandleResponse, which fills a LinkResponse and lets Judge note errors in it. A failed
 * connection, or a page in place of data, goes to CheckLink, where the scheduler either sends the
 * request again, so that a new outcome arrives here, or lets the response through to the caller.
 */
using System;
using System.Text;
using Newtonsoft.Json;
using ORN.Base.Foundation;
using ORN.Base.Foundation.Extensions;
using ORN.Base.Foundation.ORNObject;
using ORN.Core.Components.Service.Refactor.Link;
using ORN.Foundation.Log;
using ORN.Foundation.Net.HTTP;
using ORN.Foundation.Net.HTTP.Request;
using ORN.Foundation.Net.HTTP.Response;

namespace ORN.Core.Components.Service.Refactor;

/// <summary>Decides what follows an exchange: its end for the caller, another link, or another attempt.</summary>
/// <param name="doRequest">Sends the same request again.</param>
/// <param name="emptyDataPares">The answer isn't looked into.</param>
public sealed class LinkResultCallback(Scheduler.Scheduler scheduler, ILinkServiceDoRequest doRequest, LinkServiceResponseCallback? linkCallback,
    LinkServiceProgressCallback? progressCallback, bool emptyDataPares) : HTTPCallback
{
    private const string TAG = "LinkResultCallback";

    /// <summary>Refusals by the gateway itself.</summary>
    private const int WrongTime = 80000001, UnknownGame = 80000003, WrongSignature = 80000006, UnknownKey = 80000007;

    public void OnProgress(IHTTPRequest request, float progress) => progressCallback?.Invoke(progress);

    public void OnResponse(IHTTPRequest request, IHTTPResponse? response)
    {
        if (response == null)
            return;
        // The text is parsed only for a 401. A time refusal isn't sent again from here: the same
        // answer still goes on, only later.
        if (response.GetCode() != 401 || !IsTimeRefused(response))
        {
            HandleResponse(request, response);
            return;
        }
        // Whoever asks again after this answer needs the right time.
        ComponentManager.ServerTimeCmpt().SyncServerTime(5000);
        ComponentManager.ServerTimeCmpt().WhenSettled(() => HandleResponse(request, response));
    }

    public void OnConnectionError(IHTTPRequest request, HTTPException exception)
    {
        UniformLogger.Debug(TAG, "ResultCallback$OnConnectionError http exception message:" + exception.Message);
        var response = new LinkResponse
        {
            HttpError = new LinkError(LinkError.NoConnection, exception.GetError(), exception.GetSysException().Message),
            Request = request,
            IsNetworkAvailable = exception.IsNetworkAvailable(),
        };
        // A cancelled request ends at once, and its link stays selected. Otherwise a status such
        // as 0 or 503 means that the link is down, while 404 doesn't.
        if (request.GetHTTPRequestConfig() is { Cancellation.IsCancellationRequested: true })
            linkCallback?.Invoke(response);
        else
            CheckLink(request, exception.ResponseCode is < 100 or >= 500, response);
    }

    private void HandleResponse(IHTTPRequest request, IHTTPResponse answer)
    {
        var text = answer.GetBody()?.GetString() ?? "";
        // A stream hands over its raw bytes, which might not survive being turned into text; a
        // missing body gives empty text and zero bytes.
        var response = new LinkResponse
        {
            Result = text,
            BodyBytes = answer.GetBody() is HTTPResponseStreamBody stream ? stream.GetBodyBytes() : Encoding.UTF8.GetBytes(text),
            Headers = new HTTPIgnoreCaseHeader(answer.GetHeaders().GetOriginalHeaders()),
            ResponseCode = answer.GetCode(),
            Request = request,
        };
        UniformLogger.Debug(TAG, $"handle response code:{response.ResponseCode}");
        if (!emptyDataPares)
            Judge(answer, response);
        // A provider's login page, or what stands at a domain that was given up.
        var isForeignPage = !emptyDataPares && response.ResponseCode == 200 && text.AsSpan().TrimStart().StartsWith("<");
        // With 200 and a text such as "  <html>" the caller gets this response only if no link or
        // attempt is left.
        if (isForeignPage)
        {
            CheckLink(request, true, response);
            return;
        }
        // The status doesn't matter here, so a 401 selects the link too. This comes before the
        // callback, so that a request started from inside it already finds the link chosen.
        scheduler.SelectLink(request.GetDomain() ?? "");
        linkCallback?.Invoke(response);
    }

    private void CheckLink(IHTTPRequest request, bool isLinkDown, LinkResponse response)
    {
        UniformLogger.Debug(TAG, "start link check");
        // Runs only when the scheduler gives up. If it sends again, this response is dropped and
        // the next outcome brings its own.
        scheduler.StartLinkCheck(doRequest.Invoke, () =>
        {
            if (isLinkDown)
                scheduler.ForgetLink(request.GetDomain() ?? "");
            linkCallback?.Invoke(response);
        });
    }

    /// <summary>
    /// A gateway refusal gets no HttpError, because LinkResponseProcess looks at that first and
    /// would then not read the gateway's code from the text. ReadError has to run before the check:
    /// an error code or an unreadable body already explains the 401.
    /// </summary>
    private static void Judge(IHTTPResponse answer, LinkResponse response)
    {
        response.BusinessError = ReadError(answer);
        if (response.ResponseCode == 401 && response.BusinessError == null && GatewayCode(response.Result) <= ORNGeneralResponse.LastServiceCode)
            response.HttpError = new LinkError(LinkError.RefusedStatus, response.ResponseCode);
    }

    private static LinkError? ReadError(IHTTPResponse answer)
    {
        if (answer.GetMethod() == "HEAD" || answer.GetBody() is HTTPResponseStreamBody)
            return null;
        try
        {
            // Caught below, so a missing body ends as DataFormat, like a broken one.
            var envelope = answer.GetBody()?.GetJson() ?? throw new FormatException("There is no answer to read");
            if (envelope.IsNull("error"))
            {
                UniformLogger.Warn(TAG, "response body no <error> Property");
                return null;
            }
            // A missing code counts as 0, which is no error: {"error":{"code":0}} gives null,
            // {"error":{"code":1200}} a LinkError with 1200 and the HTTP status.
            var code = (int?)envelope["error"]!["code"] ?? 0;
            UniformLogger.Debug(TAG, $"APIGatewayCallback errorCode:{code}");
            return code == 0 ? null : new LinkError(code, answer.GetCode());
        }
        catch (Exception e) when (e is JsonException or ArgumentException or FormatException or OverflowException or InvalidOperationException)
        {
            UniformLogger.Warn(TAG, "The answer can't be read", e);
            return new LinkError(LinkError.DataFormat, answer.GetCode());
        }
    }

    private static bool IsTimeRefused(IHTTPResponse response)
    {
        var code = GatewayCode(response.GetBody()?.GetString());
        if (code <= ORNGeneralResponse.LastServiceCode)
            return false;
        UniformLogger.Debug(TAG, $"OnResponse http gateway error code: {code}");
        // These codes only add hints to the log and still return false; 80000001 alone leads to a
        // time sync.
        if (code is UnknownGame or WrongSignature or UnknownKey)
        {
            var game = ComponentManager.DataCenterCmpt().Configuration.GameId;
            UniformLogger.Error(TAG, "OnResponse http gateway error, maybe error info about game id " + game);
            UniformLogger.Error(TAG, "OnResponse http gateway error, maybe error info about secret key");
        }
        return code == WrongTime;
    }

    /// <returns>0 when it wasn't the gateway that has answered</returns>
    private static long GatewayCode(string? text)
    {
        if (string.IsNullOrEmpty(text))
            return 0;
        try
        {
            // {"type":"api_gateway","code":80000006} gives 80000006; another type or a missing
            // code gives 0.
            var refusal = JsonText.ParseObject(text);
            return (string?)refusal["type"] == "api_gateway" ? (long?)refusal["code"] ?? 0 : 0;
        }
        catch (Exception e) when (e is JsonException or ArgumentException or FormatException or OverflowException)
        {
            // A 401 may carry any text, so one that can't be parsed just counts as no gateway
            // code.
            return 0;
        }
    }
}
