/*
 * Collects one entry for each compliance request that ends, whether by a response or an exception,
 * and sends them all as one event if an exception was among them. InterceptRequest notes the
 * start, Record builds the entry, and Push closes the round and empties the list. Requests to
 * other addresses pass through unrecorded.
 */
using System;
using System.Collections.Generic;
using Brimhold.Framework.Util;
using Newtonsoft.Json.Linq;
using ORN.Core.Components;
using ORN.Foundation.Log;
using ORN.Foundation.Net.HTTP;
using ORN.Foundation.Net.HTTP.Request;
using ORN.Foundation.Net.HTTP.Response;
using ORN.Modules.EventCollection.Internal.Wrapper;

namespace Brimhold.Sdk.Agreement;

/// <summary>Writes down how the requests of a check went. The publisher gets to see it only when one has failed, and never who the player is.</summary>
public class EventComplianceLogInterceptor : HTTPInterceptor
{
    private const string TAG = "EventComplianceLogInterceptor", LogName = "realname_verification.precheck";

    private readonly List<JObject> dataList = [];
    private bool hasFailed;

    /// <summary>When the last request began, in Unix milliseconds.</summary>
    private long time;

    private static long Now => DateTimeOffset.UtcNow.ToUnixTimeMilliseconds();

    public void InterceptRequest(IHTTPRequest request)
    {
        if (FilterComplianceUrl(request.GetURL()))
            time = Now;
    }

    /// <summary>
    /// A response leaves hasFailed alone whatever its code; only an exception sets it.
    /// </summary>
    public void InterceptResponse(IHTTPRequest request, IHTTPResponse response) =>
        Record(request, response.GetCode(), "body", LogMask.Body(response.GetBody()?.GetString()));

    public void InterceptException(IHTTPRequest request, HTTPException exception, int responseCode)
    {
        // Record says whether the request was one of ours, so another request's exception can't
        // cause a report.
        if (Record(request, responseCode, "exception", LogMask.Address(exception.Message)))
            hasFailed = true;
    }

    /// <summary>
    /// An empty endpoint has to be ruled out first, because every address starts with an empty
    /// string and would match.
    /// </summary>
    public static bool FilterComplianceUrl(string? url) => url != null && (url.Contains("verify/client/get_state", StringComparison.Ordinal)
        || ClientSettings.Get("SDK_COMPLIANCE_ENDPOINT") is { Length: > 0 } endpoint && url.StartsWith(endpoint, StringComparison.Ordinal));

    /// <summary>The check has its answer.</summary>
    public void Push()
    {
        if (hasFailed)
        {
            var log = new JObject { ["logs"] = new JArray(dataList) };
            if (EventCollectionHelper.GetNetworkInDetailedJSONString() is { Length: > 0 } network)
                log["network"] = JObject.Parse(network);
            ComponentManager.EventCmpt().LogSDKLogs(LogName, log.ToString());
        }
        // Emptied without a failure too, or the next report would carry this round's entries.
        dataList.Clear();
        hasFailed = false;
    }

    /// <summary>
    /// The elapsed time counts from the latest matching request: begun at 1000 and ended at 1250,
    /// it is 250.
    /// </summary>
    private bool Record(IHTTPRequest request, int code, string what, string? text)
    {
        var url = request.GetURL();
        if (!FilterComplianceUrl(url))
            return false;
        var data = new JObject { ["url"] = LogMask.Address(url), ["time_elapsed"] = Now - time, ["code"] = code, [what] = text };
        UniformLogger.Debug(TAG, data.ToString());
        dataList.Add(data);
        return true;
    }
}
