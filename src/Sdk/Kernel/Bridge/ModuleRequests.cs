using System;
using System.Collections.Generic;
using System.Globalization;
using System.Linq;
using ORN.Base.Foundation;
using ORN.Bridge.Common;
using ORN.Bridge.Error;
using ORN.Bridge.Service;
using ORN.Core.Components;
using ORN.Core.Components.Service;
using ORN.Core.Components.Service.Refactor;
using ORN.Core.Components.Service.Refactor.Interceptor;
using ORN.Core.Components.Service.Refactor.Link;
using ORN.Foundation.Log;
using ORN.Foundation.Net.HTTP;

namespace ORN.Bridge;

/// <summary>The modules' requests that are under way, by the keys with which they can be cancelled.</summary>
public static class ModuleRequestUtils
{
    private const string TAG = "ModuleRequestUtils";

    private static readonly Dictionary<string, IHTTPCall> httpCallMap = [];
    private static int count;

    public static string NewKey() => (++count).ToString(CultureInfo.InvariantCulture);

    public static void AddHttpCall(string requestKey, IHTTPCall httpCall)
    {
        UniformLogger.Debug(TAG, "AddHttpCall requestKey : " + requestKey);
        httpCallMap[requestKey] = httpCall;
    }

    public static void RemoveHttpCall(string requestKey)
    {
        var isKnown = httpCallMap.Remove(requestKey);
        UniformLogger.Debug(TAG, (isKnown ? "RemoveHttpCall requestKey : " : "RemoveHttpCall failed, no exit requestKey : ") + requestKey);
    }

    public static void CancelHttpCall(string requestKey)
    {
        var isKnown = httpCallMap.Remove(requestKey, out var call);
        call?.Cancel(true);
        UniformLogger.Debug(TAG, (isKnown ? "CancelHttpCall requestKey : " : "CancelHttpCall failed, no exit requestKey : ") + requestKey);
    }

    /// <summary>Both count alike.</summary>
    public static LinkListType GetLinkListType(ORNBridgeRequest.LinkOptionType type) =>
        Enum.IsDefined(type) ? (LinkListType)type : LinkListType.APIGATEWAY;

    /// <summary>What both versions of the bridge have in common.</summary>
    internal static ILinkServiceBuilder Prepare(ORNBridgeRequest request, ServiceModuleInfo moduleInfo)
    {
        var builder = ComponentManager.ServiceCmpt().CreateLinkServiceBuilder(moduleInfo)
            .SetPath(request.Path).SetMethod(request.Method).SetConnectTimeOut(request.Timeout)
            .SetHeader(request.RequestHeaders?.AppendHeaders([]) is { } own ? new HTTPIgnoreCaseHeader(own).GetHeaders() : null);
        foreach ((var option, var arguments) in request.Interceptors)
        {
            var argument = arguments.FirstOrDefault();
            if (option == "TextContentCache")
                builder.AddInterceptor(TextCache((IORNBridgeFileObfuscator?)argument));
            else if (option == "CPDSceneMetric" && (string?)argument is { Length: > 0 } scene)
                builder.AddInterceptor(new CPDSceneMetricInterceptor(scene));
        }
        return builder;
    }

    internal static TextContentCacheInterceptor TextCache(IORNBridgeFileObfuscator? obfuscator)
    {
        var cache = new TextContentCacheInterceptor();
        if (obfuscator != null)
            cache.SetFileObfuscator(new BridgeFileObfuscator(obfuscator));
        return cache;
    }

    internal static ILinkService Build(ORNBridgeRequest request, ILinkServiceBuilder builder)
    {
        foreach (var interceptor in request.BridgeInterceptor)
            builder.AddInterceptor(new ModuleHTTPInterceptor(interceptor));
        return builder.Build();
    }

    /// <summary>A request may end before it is known here, and then stays unknown.</summary>
    internal static string Send(Func<Action, IHTTPCall> send)
    {
        var key = NewKey();
        var hasEnded = false;
        var call = send(() =>
        {
            hasEnded = true;
            RemoveHttpCall(key);
        });
        if (!hasEnded)
            AddHttpCall(key, call);
        return key;
    }
}

/// <summary>Sends the modules' requests, in the bridge's first version.</summary>
public static class ModuleRequestBridge
{
    private const string TAG = "ModuleRequestBridge";

    public static string SendRequestBridgeImp(ORNBridgeRequest request, ORNBridgeResponseDelegate? responseDelegate)
    {
        UniformLogger.Debug(TAG, "SendRequestBridgeImp");
        var links = ModuleRequestUtils.GetLinkListType(request.LinkType);
        var moduleInfo = new ServiceModuleInfo(request.CPDSceneMetric, links, request.ApiVersion, 1)
        {
            Url = links != LinkListType.SINGLE ? null : string.IsNullOrEmpty(request.Url) ? request.Path : request.Url,
        };
        var builder = ModuleRequestUtils.Prepare(request, moduleInfo);
        // The parameters count for both, unless there is something of their own.
        builder.SetQuery(request.Query is { Count: > 0 } query ? query : request.Parameters)
            .SetBody(request.Body is { Count: > 0 } body ? body : request.Parameters);
        var service = ModuleRequestUtils.Build(request, builder);
        return ModuleRequestUtils.Send(ended => service.Request(response => ConvertCallback.Convert(response, (error, _, text) =>
        {
            UniformLogger.Debug(TAG, $"responseString : {text?.Length}");
            var converted = ORNModuleError.Error(error.GetCode());
            if (error.IsOccurred())
                converted.SetBaseError(ORNModuleError.Error(error.GetBaseErrorCode()));
            ended();
            responseDelegate?.Invoke(new ORNBridgeResponse { Result = text, Error = converted });
        })));
    }
}

/// <summary>Sends the modules' requests, in the bridge's second version.</summary>
public static class ModuleRequestBridgeV2
{
    private const string TAG = "ModuleRequestBridgeV2";

    /// <returns>the key for cancelling; empty text when the request can't be built, and then no answer follows</returns>
    public static string SendRequestBridgeImp(
        ORNBridgeRequest request, ORNBridgeResponseDelegateV2? responseDelegate, ORNBridgeResponseProgressDelegate? progressDelegate)
    {
        try
        {
            UniformLogger.Debug(TAG, "SendRequestBridgeImp");
            var links = ModuleRequestUtils.GetLinkListType(request.LinkType);
            UniformLogger.Debug(TAG, $"linkListType : {links}");
            var moduleInfo = new ServiceModuleInfo(request.CPDSceneMetric, links, request.NeedRetryWorkStrategy, request.ApiVersion, request.RetryTime) { Url = request.Url };
            var builder = ModuleRequestUtils.Prepare(request, moduleInfo).SetJsonStringBody(request.JsonStringBody)
                .SetByteBody(request.ByteBody).SetMultiPartFormData(request.MultiPartByteBody);
            if (request.Query != null)
                builder.SetQuery(request.Query);
            if (request.Body != null)
                builder.SetBody(request.Body);
            if (request.TextContentCacheEnable)
                builder.AddInterceptor(ModuleRequestUtils.TextCache(request.TextContentCacheFileObfuscator));
            var service = ModuleRequestUtils.Build(request, builder);
            return ModuleRequestUtils.Send(ended => service.Request(response =>
            {
                UniformLogger.Info(TAG, $"response length : {response.Result?.Length}");
                ended();
                responseDelegate?.Invoke(ConvertResponse(response));
            }, progress => progressDelegate?.Invoke(progress)));
        }
        catch (Exception e)
        {
            UniformLogger.Exception(TAG, "SendRequestBridgeImp", e);
            return "";
        }
    }

    public static ORNBridgeLinkResponse ConvertResponse(LinkResponse response) => new()
    {
        Headers = response.Headers?.GetHeaders(),
        Result = response.Result,
        ByteResult = response.BodyBytes,
        HttpError = Convert(response.HttpError),
        BusinessError = Convert(response.BusinessError),
        IsNetworkAvailable = response.IsNetworkAvailable,
        ResponseCode = response.ResponseCode,
    };

    private static ORNBridgeLinkError? Convert(LinkError? error) =>
        error == null ? null : new ORNBridgeLinkError(error.BaseErrorCode, error.IndexErrorCode, error.Message);
}
