using System;
using System.Collections.Generic;
using ORN.Bridge.Error;

namespace ORN.Bridge.Service;

/// <summary>A module's own headers.</summary>
public interface IORNBridgeRequestHeaders
{
    /// <returns>all headers that the request shall have of those given and its own; null for none</returns>
    Dictionary<string, string>? AppendHeaders(Dictionary<string, string> baseHeaders);
}

/// <summary>Hides the files of the text cache from curious eyes.</summary>
public interface IORNBridgeFileObfuscator
{
    void Confuse(string filePath);
    void Reverse(string filePath);
    void ReverseFinished(string filePath);
}

public interface IORNBridgeHTTPInterceptor
{
    void InterceptException(ORNBridgeHTTPRequest request, ORNBridgeHTTPException exception, int responseCode);
    void InterceptRequest(ORNBridgeHTTPRequest request);
    void InterceptResponse(ORNBridgeHTTPRequest request, ORNBridgeHTTPResponse response);
}

/// <summary>A request to the publisher's services by a module that knows nothing but the bridge.</summary>
public class ORNBridgeRequest
{
    /// <summary>Whose addresses a request goes to; <see cref="Single"/> names its own.</summary>
    public enum LinkOptionType
    {
        ApiGateway = 0,
        ApiGatewayDefault = 1,
        ApiGatewayCache = 2,
        Ums = 3,
        UmsDefault = 4,
        Pms = 5,
        PmsDefault = 6,
        AppConf = 7,
        Single = 8,
    }

    public LinkOptionType LinkType = LinkOptionType.ApiGateway;
    public int RetryTime = 1;
    public bool NeedRetryWorkStrategy;

    /// <summary>In milliseconds.</summary>
    public int Timeout = 15000;
    public string Method = "GET";
    public string? Path;

    /// <summary>For <see cref="LinkOptionType.Single"/>; the path stands in for it.</summary>
    public string? Url;
    public IORNBridgeRequestHeaders? RequestHeaders;
    public Dictionary<string, string?> Parameters = [];
    public Dictionary<string, string?> Query = [];
    public Dictionary<string, string?> Body = [];
    public string? JsonStringBody;
    public byte[]? ByteBody;

    /// <summary>Files by the name of their field and their own name.</summary>
    public Dictionary<string, Dictionary<string, byte[]?>>? MultiPartByteBody;
    public string? ApiVersion;

    /// <summary>The name under which the request's speed is measured.</summary>
    public string? CPDSceneMetric;

    public bool TextContentCacheEnable { get; init; }
    public IORNBridgeFileObfuscator? TextContentCacheFileObfuscator { get; init; }
    public Dictionary<string, object[]> Interceptors { get; } = [];
    public List<IORNBridgeHTTPInterceptor> BridgeInterceptor = [];
}

/// <summary>How a request ended. An answer that came is in <see cref="Result"/>, also when the service refused.</summary>
public class ORNBridgeLinkResponse
{
    public Dictionary<string, string>? Headers;
    public string? Result;
    public byte[]? ByteResult;
    public ORNBridgeLinkError? HttpError;
    public ORNBridgeLinkError? BusinessError;
    public bool IsNetworkAvailable;
    public int ResponseCode;

    public bool IsHttpError() => HttpError != null;
}

public sealed class ORNBridgeLinkError(int baseErrorCode, int indexErrorCode, string? message)
{
    public int BaseErrorCode { get; } = baseErrorCode;
    public int IndexErrorCode { get; } = indexErrorCode;
    public string? Message { get; } = message;
}

/// <summary>The answer in its first version.</summary>
public class ORNBridgeResponse
{
    public string? Result;
    public ORNModuleError? Error;
}

public class ORNBridgeHTTPRequest
{
    public bool IsRetried;
    public string? Domain;
    public string? Path;
    public string? Url;
    public string? Method;
    public Dictionary<string, string?>? RawParameters;
    public Dictionary<string, string>? Headers;
    public Dictionary<string, string>? FinalHeaders;
    public ORNBridgeHTTPRequestBody? Body;
}

public class ORNBridgeHTTPRequestBody
{
    public string? ContentType;
    public Dictionary<string, string?>? From;

    /// <summary>Files by field name and file name.</summary>
    public Dictionary<string, Dictionary<string, byte[]?>>? BinaryData;
    public string? BodyString;
    public byte[]? Bytes;
}

public class ORNBridgeHTTPResponse
{
    public int Code;
    public string? ResponseString;
    public bool IsSuccess;
}

public class ORNBridgeHTTPException
{
    public int ErrorCode;
    public bool IsNetworkAvailable;
    public Exception? SysException;
}
