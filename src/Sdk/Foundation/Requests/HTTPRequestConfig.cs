using System.Threading;

namespace ORN.Foundation.Net.HTTP.Request;

/// <summary>How patient a request is. Both times are in milliseconds, and count together for the whole exchange.</summary>
public sealed record HTTPRequestConfig
{
    private int connectTimeOut = 30000, readTimeOut;
    private bool shouldRetry = true;

    public int GetConnectTimeOut() => connectTimeOut;
    public void SetConnectTimeOut(int milliseconds) => connectTimeOut = milliseconds;
    public int GetReadTimeOut() => readTimeOut;
    public void SetReadTimeOut(int milliseconds) => readTimeOut = milliseconds;

    /// <summary>Whether the client sends a failed request a second time by itself.</summary>
    public bool IsShouldRetry() => shouldRetry;
    public void SetShouldRetry(bool shouldRetry) => this.shouldRetry = shouldRetry;

    /// <summary>Breaks the exchange off, on the main thread: it ends like one without an answer.</summary>
    public CancellationToken Cancellation { get; set; }
}
