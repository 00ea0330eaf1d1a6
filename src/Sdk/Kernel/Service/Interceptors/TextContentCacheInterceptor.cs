using System;
using ORN.Foundation.Log;
using ORN.Foundation.Net.HTTP;
using ORN.Foundation.Net.HTTP.Request;
using ORN.Foundation.Net.HTTP.Response;

namespace ORN.Core.Components.Service.Refactor.Interceptor;

/// <summary>
/// Asks only for what has changed, and gives the kept text to callers when nothing has. Counts for requests with the header
/// <see cref="Marker"/>.
/// </summary>
public sealed class TextContentCacheInterceptor : HTTPInterceptor
{
    public const string Marker = "TEXT_CONTENT_CACHE_ENABLE";

    private const string TAG = "TextContentCacheInterceptor";

    private readonly HttpResponseCacher cacher = new(ORNSDKContext.DataPath + "/http_response_cache");

    public void SetFileObfuscator(IFileObfuscator? obfuscator) => cacher.SetFileObfuscator(obfuscator);

    public static bool IsEnable(IHTTPRequest request) =>
        request.GetHeaders().GetValue(Marker).Length > 0 || request.GetHeadersDelegate()?.GetHeader().ContainsKey(Marker) == true;

    public void InterceptRequest(IHTTPRequest request)
    {
        if (!IsEnable(request) || request.GetURL() is not { } url)
            return;
        request.GetHeaders().AddHeader("If-None-Match", cacher.ReadETagFromCache(url));
        request.GetHeaders().AddHeader("if-modified-since", cacher.ReadLastModifiedFromCache(url));
    }

    public void InterceptResponse(IHTTPRequest request, IHTTPResponse response)
    {
        if (!IsEnable(request) || request.GetURL() is not { } url)
            return;
        var text = response.GetBody()?.GetString() ?? "";
        // A network that wants its users to log in answers with a page of its own.
        if (response.GetCode() == 200 && !text.AsSpan().TrimStart().StartsWith('<'))
            cacher.CacheHttpResponse(url, response.GetHeaders().GetValue("ETag"), response.GetHeaders().GetValue("last-modified"), text);
        if (response.GetCode() != 304)
            return;
        var length = cacher.PutBack(url, response);
        UniformLogger.Debug(TAG, $"Get data from cache: {LogMask.Address(url)} —— rawResponse: {length}");
    }
}
