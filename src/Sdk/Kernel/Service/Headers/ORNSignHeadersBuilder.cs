/*
 * Adds identity headers and an MD5 signature to a request. The interceptor asks its delegate for a
 * builder on each request and merges what Build returns. ORNSignHeadersBuilder collects the
 * identity headers, the resource and the decoded query in one map, sorts it by key, joins it as
 * name=value pairs and hashes the text with the secret key at its end.
 */
using System;
using System.Collections.Generic;
using System.Globalization;
using System.Linq;
using System.Net;
using Brimhold.Framework.Collections;
using ORN.Base.Foundation.Helper;
using ORN.Foundation.Net.HTTP;
using ORN.Foundation.Net.HTTP.Request;

namespace ORN.Core.Components.Service.Refactor.Module;

/// <summary>Makes the headers by which a service knows the sender.</summary>
public interface APIBaseClientHeadersBuilder
{
    Dictionary<string, string> Build(IHTTPRequest request, DateTime date);
}

/// <summary>
/// May give null, and then no builder runs for that request.
/// </summary>
public delegate APIBaseClientHeadersBuilder? GetAPIBaseClientHeadersBuilder();

/// <summary>Signs requests last of all, each with a builder of its own.</summary>
public sealed class APIBaseClientHeadersInterceptor(GetAPIBaseClientHeadersBuilder? getApiBaseClientHeadersBuilder) : HTTPInterceptor
{
    /// <summary>
    /// Has to stay below the priority of whatever changes the address, because the signature covers
    /// the address as it stands when Build runs.
    /// </summary>
    public int Priority() => -100;

    public void InterceptRequest(IHTTPRequest request) =>
        request.GetHeaders().AddHeaders(getApiBaseClientHeadersBuilder?.Invoke()?.Build(request, ORNSDKContext.GetNow()));
}

/// <summary>The member service's signature: over who asks, the resource and the parameters of the address, but no form.</summary>
/// <param name="secretKey">Signs, and is never sent.</param>
public sealed class ORNSignHeadersBuilder(string gameId, string secretKey, string apiVersion, string udid, string uiid) : APIBaseClientHeadersBuilder
{
    private const string Client = "/client/";

    public Dictionary<string, string> Build(IHTTPRequest request, DateTime date)
    {
        var headers = new Dictionary<string, string>
        {
            ["x-orn-game-id"] = gameId,
            ["x-orn-nonce"] = ORNSDKContext.GetNowTimeStamp().ToString(CultureInfo.InvariantCulture),
            ["x-orn-udid"] = udid,
            ["x-orn-uiid"] = uiid,
            ["x-orn-evo"] = "1;orn=s2",
        };
        // A copy, so that the resource and the query count in the signature without being sent as
        // headers.
        var signed = new Dictionary<string, string?>(headers.Select(pair => KeyValuePair.Create(pair.Key, (string?)pair.Value)));
        var path = new Uri(request.GetURL() ?? "").AbsolutePath;
        // "/client/member/login" gives the resource "member/login". A path without "/client/", or
        // with nothing besides it, adds none.
        if (path.Contains(Client) && path.Replace(Client, "") is { Length: > 0 } resource)
            signed["resource"] = resource;
        foreach (var pair in (request.GetURL() ?? "").Split('?').ElementAtOrDefault(1)?.Split('&') ?? [])
        {
            // Splits at the first "=" only: "a=b=c" signs "a" with "b=c", and a bare "a" signs as
            // "a=". A repeated name keeps its last value.
            var parts = pair.Split('=', 2);
            signed[WebUtility.UrlDecode(parts[0])] = WebUtility.UrlDecode(parts.ElementAtOrDefault(1));
        }
        KeyValuePair<string, string?>[] pairs = [.. signed];
        // Compares only as many characters as the shorter key has, so "id" and "idx" count as
        // equal. Their order then depends on how this sort makes its passes, and another algorithm
        // could yield a different signature.
        ExchangeSort.SortInFullPasses<KeyValuePair<string, string?>>(pairs, (a, b) => string.CompareOrdinal(a.Key, 0, b.Key, 0, Math.Min(a.Key.Length, b.Key.Length)));
        headers["x-orn-sign"] = MD5Helper.GetMd5String(string.Join('&', pairs.Select(pair => $"{pair.Key}={pair.Value}")) + secretKey);
        // Added after the hash, so the version is sent but not signed.
        headers["x-orn-ver"] = apiVersion;
        return headers;
    }
}
