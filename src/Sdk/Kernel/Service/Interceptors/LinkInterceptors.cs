/*
 * Logs requests and, for testers, rewrites them. HTTPLogInterceptor passes addresses, headers and
 * form bodies through LogMask before they reach the log. PreDebugInterceptor goes through the
 * rules of the configuration's debug profile in order, and each rule works on the request as the
 * one before left it.
 */
using System;
using System.Collections.Generic;
using System.Text.RegularExpressions;
using ORN.Core.Configuration;
using ORN.Foundation.Log;
using ORN.Foundation.Net.HTTP;
using ORN.Foundation.Net.HTTP.Request;

namespace ORN.Core.Components.Service.Refactor.Interceptor;

/// <summary>Writes requests and their failures to the log, without keys and tokens.</summary>
public sealed class HTTPLogInterceptor : HTTPInterceptor
{
    private const string TAG = "HTTPLogInterceptor", Http = "【HTTP】";

    public void InterceptRequest(IHTTPRequest request)
    {
        // Leaves before any text is masked or joined when logging is off.
        if (!UniformLogger.IsEnable())
            return;
        UniformLogger.Info(Http, "----------->");
        UniformLogger.Info(Http, "Request URL:" + LogMask.Address(request.GetURL()));
        UniformLogger.Info(Http, "Method:" + request.GetMethod());
        UniformLogger.Info(Http, "Headers:" + LogMask.Pairs(request.GetHeaders().GetHeaders()));
        if (request.GetBody() is not { } body)
            return;
        // Only a form is written out; any other body shows just its content type.
        if (body is HTTPFormDataRequestBody)
            UniformLogger.Info(Http, "Request Body:" + LogMask.Body(body));
        UniformLogger.Info(Http, "Request ContentType:" + body.GetContentType());
    }

    public void InterceptException(IHTTPRequest request, HTTPException exception, int responseCode)
    {
        UniformLogger.Error(Http, $"-URL:{LogMask.Address(request.GetURL())} ERROR Code:{exception.GetError()} responseCode:{responseCode}");
        UniformLogger.Warn(TAG, exception.Message, exception);
    }
}

/// <summary>Sends testers' requests elsewhere, or with other parameters and headers, before they are signed.</summary>
public sealed class PreDebugInterceptor : HTTPInterceptor
{
    private const string TAG = "PreDebugInterceptor";

    /// <summary>
    /// One above the -100 of APIBaseClientHeadersInterceptor, which therefore signs the address and
    /// query that the rules have produced.
    /// </summary>
    public int Priority() => -99;

    public void InterceptRequest(IHTTPRequest request)
    {
        var configuration = ComponentManager.DataCenterCmpt().Configuration;
        // The profile counts only if its GCID equals the first four characters of the game id:
        // "1234" for "1234567". The length is checked first, as cutting a shorter id would throw.
        if (configuration.PreDebugProfile is not { } profile || configuration.GameId.Length < 4 || profile.GCID != configuration.GameId[..4])
            return;
        foreach (var rule in profile.HttpRules)
        {
            // Each rule has its own try, so a broken pattern or a timeout ends that rule alone and
            // the next ones still run. What the rule had already changed stays changed.
            try
            {
                Apply(rule, request);
            }
            catch (Exception e)
            {
                UniformLogger.Exception(TAG, "InterceptRequest Match", e);
            }
        }
    }

    private static void Apply(HttpRule rule, IHTTPRequest request)
    {
        // The pattern may match anywhere in the address, and a missing one matches every address.
        // A search longer than a second throws, which the caller logs.
        if (!Regex.IsMatch(request.GetURL() ?? "", rule.Regex ?? "", RegexOptions.None, TimeSpan.FromSeconds(1)))
            return;
        UniformLogger.Debug(TAG, "match.Success");
        // The address changes first, because the parameters are then appended to the new one. They
        // go in as a copy, which keeps the profile's own map whole for later requests.
        request.ChangeUrl(rule.ModifiedUrl);
        // The request takes out of the map what it finds in its address.
        if (rule.Querys is { Count: > 0 } querys)
            request.AppendQuery(new Dictionary<string, string?>(querys), true);
        foreach ((var name, var value) in rule.Headers ?? [])
            request.GetHeaders().AddHeader(name, value ?? "");
    }
}
