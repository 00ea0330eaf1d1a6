using ORN.Core;
using ORN.Core.Components.Service.Refactor.Interceptor;
using ORN.Foundation.Log;
using ORN.Foundation.Net.HTTP;
using ORN.Foundation.Net.HTTP.Request;
using ORN.Foundation.Net.HTTP.Response;

namespace ORN.Modules.AppConf.Internal.Service;

/// <summary>Keeps the last configuration of each address, so that the server need not send it again while it holds.</summary>
public sealed class AppConfRequestCacheInterceptor : HTTPInterceptor
{
    private const string TAG = "AppConfRequestCacheInterceptor";

    private readonly HttpResponseCacher cacher = new(ORNSDKContext.DataPath + "/appconf_response_cache");

    public void InterceptRequest(IHTTPRequest request)
    {
        if (request.GetURL() is { } url && cacher.ReadETagFromCache(url) is { Length: > 0 } tag)
            request.GetHeaders().AddHeader("X-If-None-Match", tag);
    }

    public void InterceptResponse(IHTTPRequest request, IHTTPResponse response)
    {
        if (request.GetURL() is not { } url)
            return;
        if (response.GetHeaders().GetValue("x-status") == "304")
            PutBack(response, url);
        else
            Keep(response, url);
    }

    private void PutBack(IHTTPResponse response, string url)
    {
        var length = cacher.PutBack(url, response);
        UniformLogger.Debug(TAG, $"Get data from cache: {length} characters");
    }

    /// <summary>A refusal, or a provider's page, doesn't replace a good document.</summary>
    private void Keep(IHTTPResponse response, string url)
    {
        string tag = response.GetHeaders().GetValue("x-etag") ?? "", text = response.GetBody()?.GetString() ?? "";
        UniformLogger.Debug(TAG, $"url : {LogMask.Address(url)}, x-etag : {tag}");
        if (response.GetCode() == 200 && AppConfService.IsConfiguration(response.GetHeaders().GetValue(AppConfInternal.MetaHeader) ?? "", text))
            cacher.CacheHttpResponse(url, tag, "", text);
    }
}
