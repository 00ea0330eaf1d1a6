using System.Collections.Generic;
using ORN.Base.Foundation;

namespace ORN.Foundation.Net.HTTP.Request;

/// <summary>Adds headers when the request is sent.</summary>
public interface HTTPRequestHeadersDelegate
{
    HTTPIgnoreCaseHeader GetHeader();
}

/// <summary>
/// A request as interceptors see and change it. Its address is the domain (scheme and host), the path and then the parameters that
/// were added to it.
/// </summary>
public interface IHTTPRequest
{
    /// <summary>The client has sent it a second time by itself, and won't do so again.</summary>
    bool GetIsRetried();
    void SetIsRetried(bool isRetried);
    void SetDomain(string? domain);
    string? GetDomain();
    string? GetPath();

    /// <returns>null when there is neither a domain nor a path</returns>
    string? GetURL();
    string GetMethod();

    /// <summary>Moves the request to another address, without its port; all queries of the old one come along.</summary>
    void ChangeUrl(string? url);

    /// <summary>Adds parameters to the address. Those that its text holds already are taken out of the given map.</summary>
    /// <param name="forceAppend">gives parameters that are there already the new values</param>
    void AppendQuery(Dictionary<string, string?>? appendParameters, bool forceAppend);
    HTTPRequestHeaders GetHeaders();
    void SetHeaders(HTTPRequestHeaders headers);

    /// <summary>What was really sent, after all interceptors.</summary>
    HTTPRequestHeaders GetFinalHeaders();
    void SetFinalHeaders(HTTPRequestHeaders headers);
    HTTPRequestBody? GetBody();
    void SetBody(HTTPRequestBody? body);
    HTTPRequestHeadersDelegate? GetHeadersDelegate();
    HTTPRequestConfig? GetHTTPRequestConfig();

    /// <summary>The parameters of address and form, unescaped, for logs and signatures.</summary>
    Dictionary<string, string?> GetRawParameters();

    /// <summary>Starts from this request. The maps of parameters are shared with it.</summary>
    HTTPRequest.Builder NewBuilder();
}
