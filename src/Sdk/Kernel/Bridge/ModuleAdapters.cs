using ORN.Bridge.Service;
using ORN.Core.Components.Service.Refactor.Interceptor;
using ORN.Foundation.Net.HTTP;
using ORN.Foundation.Net.HTTP.Request;
using ORN.Foundation.Net.HTTP.Response;

namespace ORN.Bridge;

/// <summary>Lets a module hide the cached texts of its requests.</summary>
internal sealed class BridgeFileObfuscator(IORNBridgeFileObfuscator pluginFileObfuscator) : IFileObfuscator
{
    public void Confuse(string filePath) => pluginFileObfuscator.Confuse(filePath);
    public void Reverse(string filePath) => pluginFileObfuscator.Reverse(filePath);
    public void ReverseFinished(string filePath) => pluginFileObfuscator.ReverseFinished(filePath);
}

/// <summary>Lets a module see how its requests go, in copies.</summary>
internal sealed class ModuleHTTPInterceptor(IORNBridgeHTTPInterceptor bridgeInterceptor) : HTTPInterceptor
{
    public void InterceptRequest(IHTTPRequest request) => bridgeInterceptor.InterceptRequest(Copy(request));

    public void InterceptResponse(IHTTPRequest request, IHTTPResponse response) => bridgeInterceptor.InterceptResponse(Copy(request), new ORNBridgeHTTPResponse
    {
        Code = response.GetCode(),
        ResponseString = response.GetBody()?.GetString(),
        IsSuccess = response.IsSuccess(),
    });

    public void InterceptException(IHTTPRequest request, HTTPException exception, int responseCode) =>
        bridgeInterceptor.InterceptException(Copy(request), new ORNBridgeHTTPException
        {
            ErrorCode = exception.GetError(),
            IsNetworkAvailable = exception.IsNetworkAvailable(),
            SysException = exception.GetSysException(),
        }, responseCode);

    private static ORNBridgeHTTPRequest Copy(IHTTPRequest request) => new()
    {
        IsRetried = request.GetIsRetried(),
        Domain = request.GetDomain(),
        Path = request.GetPath(),
        Url = request.GetURL(),
        Method = request.GetMethod(),
        RawParameters = new(request.GetRawParameters()),
        Headers = request.GetHeaders().GetHeaders(),
        FinalHeaders = request.GetHeaders().GetHeaders(),
        Body = request.GetBody() is not { } body ? null : new ORNBridgeHTTPRequestBody
        {
            ContentType = body.GetContentType(),
            From = body.GetForm(),
            BinaryData = body.GetBinaryData(),
            BodyString = body.GetBodyString(),
            Bytes = body.GetBytes(),
        },
    };
}
