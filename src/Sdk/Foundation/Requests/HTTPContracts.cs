using System;
using ORN.Foundation.Net.HTTP.Request;
using ORN.Foundation.Net.HTTP.Response;

namespace ORN.Foundation.Net.HTTP;

public interface IHTTPClient
{
    /// <summary>Sends nothing yet.</summary>
    IHTTPCall Request(IHTTPRequest httpRequest);
    void AddHTTPInterceptor(HTTPInterceptor? interceptor);
}

public interface IHTTPCall
{
    /// <summary>Can't end the exchange: it goes on, and its callback comes. <see cref="HTTPRequestConfig.Cancellation"/> can.</summary>
    /// <returns>true</returns>
    bool Cancel(bool mayInterruptIfRunning);

    /// <summary>Sends the request. What fails before that is reported inside this call.</summary>
    void Execute(HTTPCallback? callback);
}

/// <summary>Hears of one exchange, on the main thread. Exactly one of the last two ends it. The request is always the caller's own.</summary>
public interface HTTPCallback
{
    /// <param name="progress">From 0 to 1, rising within an attempt: first of what goes out, then of what comes in.</param>
    void OnProgress(IHTTPRequest request, float progress);

    /// <summary>The statuses 200, 304 and 401.</summary>
    void OnResponse(IHTTPRequest request, IHTTPResponse? response);
    void OnConnectionError(IHTTPRequest request, HTTPException exception);
}

/// <summary>Changes requests on their way out and sees how they end. Those with a higher priority come first.</summary>
public interface HTTPInterceptor
{
    int Priority() => 0;

    /// <param name="responseCode">0 when nothing was sent, -1 when no answer came</param>
    void InterceptException(IHTTPRequest request, HTTPException exception, int responseCode)
    {
    }

    /// <param name="request">A copy, which is what will be sent.</param>
    void InterceptRequest(IHTTPRequest request)
    {
    }

    void InterceptResponse(IHTTPRequest request, IHTTPResponse response)
    {
    }
}

/// <summary>Why an exchange has failed.</summary>
public sealed class HTTPException(int error, Exception sysException) : Exception(sysException.Message, sysException)
{
    public const int NoAddress = 900, NotConfigured = 901, NotRead = 902, UnknownMethod = 903, NotPrepared = 904, NoConnection = 905, Refused = 906;

    private bool isNetworkAvailable = true;

    /// <summary>The status that was refused; below 100 when there is none.</summary>
    public int ResponseCode { get; internal set; }

    public int GetError() => error;
    public Exception GetSysException() => InnerException!;
    public bool IsNetworkAvailable() => isNetworkAvailable;
    public void SetNetworkAvailable(bool isAvailable) => isNetworkAvailable = isAvailable;
}
