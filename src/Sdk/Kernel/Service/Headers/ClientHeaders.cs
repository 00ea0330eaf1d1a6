/*
 * Describes the caller to a server: game, device, SDK, installation and family. The two
 * interceptors write straight into a request as it passes, while the two
 * HTTPRequestHeadersDelegate classes only return a header set that somebody else has to merge.
 * Ids, family and API version are fixed when an object is made, but the user agent is put together
 * again for each request from the data centre's configuration.
 */
using System.Collections.Generic;
using ORN.Base.Foundation;
using ORN.Core.Configuration;
using ORN.Foundation.Log;
using ORN.Foundation.Net.HTTP;
using ORN.Foundation.Net.HTTP.Request;
using ORN.Foundation.Net.HTTP.Response;
using ORN.Foundation.Wrappers.Helpers;

namespace ORN.Core.Components.Service.Request.API.Client;

public static class UserAgentGenerator
{
    /// <summary>The game, the device and the SDK, each with its version.</summary>
    public static string Generate() => $"{ComponentManager.DataCenterCmpt().Configuration.GameId}/{AppInfoHelper.GetAppVersionName()} " +
        $"{DeviceInfoHelper.GetHTTPUserAgent()} ORNSDK/{ORNSDKContext.Version.GenerateUA()}";
}

/// <summary>What every request to the publisher carries.</summary>
public sealed class HTTPCustomCommonInterceptor : HTTPInterceptor
{
    public void InterceptRequest(IHTTPRequest request)
    {
        if (UserAgentGenerator.Generate() is { Length: > 0 } agent)
            request.GetHeaders().AddHeader("User-Agent", agent);
        request.GetHeaders().AddHeader("Charset", "UTF-8");
    }

    public void InterceptResponse(IHTTPRequest request, IHTTPResponse response)
    {
        // Covers 400 to 499 only, so a 500 leaves no line here. The response goes on unchanged
        // either way.
        if (response.GetCode() is >= 400 and < 500)
            UniformLogger.Error("API GATEWAY", "API gateway error");
    }
}

/// <summary>The version of the service that a module was written for.</summary>
public sealed class APIVersionInterceptor(string apiVersion) : HTTPInterceptor
{
    public void InterceptRequest(IHTTPRequest request) => request.GetHeaders().AddHeader("x-orn-ver", apiVersion);
}

/// <summary>Who asks: the installation, the device and the family of games.</summary>
public sealed class DefaultRequestHeaders(string? udid, string? uiid, ORNFamilyProfile? family) : HTTPRequestHeadersDelegate
{
    public HTTPIgnoreCaseHeader GetHeader()
    {
        var header = new HTTPIgnoreCaseHeader();
        // A missing id is sent as empty text, so both id headers are in the set regardless. The
        // family differs: without an alias its header is left out.
        header.AddHeader("x-orn-uiid", uiid ?? "");
        header.AddHeader("x-orn-udid", udid ?? "");
        if (family?.Entity?.Alias is { } alias)
            header.AddHeader("x-orn-family", alias);
        else
            UniformLogger.Warn("DefaultRequestHeaders", "The family of the game isn't known");
        return header;
    }
}

/// <summary>What payments tell of the device.</summary>
public sealed class DeviceInfoHeaderDelegate(string udid, string uiid) : HTTPRequestHeadersDelegate
{
    /// <summary>
    /// Makes a new map on each call. With uiid "a" and udid "b" the value ends in
    /// "&amp;adid=&amp;UIID=a&amp;UDID=b".
    /// </summary>
    public HTTPIgnoreCaseHeader GetHeader() => new(new Dictionary<string, string>
    {
        ["x-orn-device"] = $"OS={DeviceInfoHelper.GetSystemName()}&adid=&UIID={uiid}&UDID={udid}",
    });
}
