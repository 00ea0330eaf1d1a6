using System;
using System.Collections.Generic;
using System.Linq;
using System.Text;
using ORN.Base.Foundation.Helper;
using ORN.Foundation.Log;

namespace ORN.Foundation.Net.HTTP.Request;

/// <inheritdoc/>
public sealed class HTTPRequest : IHTTPRequest
{
    private const string TAG = "HTTPRequest";

    private readonly Dictionary<string, string?> parameters;
    private readonly Dictionary<string, string?> parametersInput;
    private readonly HTTPRequestHeadersDelegate? headersDelegate;
    private readonly HTTPRequestConfig? httpRequestConfig;
    private readonly string method;
    private string? domain, path;
    private HTTPRequestHeaders headers, finalHeaders = new();
    private HTTPRequestBody? body;
    private bool isRetried;

    private HTTPRequest(Builder from)
    {
        (domain, path, method, body) = (from.DomainValue, from.PathValue, from.MethodValue, from.BodyValue);
        headers = new HTTPRequestHeaders();
        headers.AddHeaders(from.HeadersValue);
        (headersDelegate, httpRequestConfig) = (from.HeadersDelegateValue, from.Config);
        (parameters, parametersInput) = (from.ParametersCache, from.ParametersInput);
    }

    public bool GetIsRetried() => isRetried;
    public void SetIsRetried(bool isRetried) => this.isRetried = isRetried;
    public void SetDomain(string? domain) => this.domain = domain;
    public string? GetDomain() => domain;
    public string? GetPath() => path;
    public string? GetURL() => domain == null && path == null ? null : URLAppendQuery(domain + path, parametersInput);
    public string GetMethod() => method;
    public HTTPRequestHeaders GetHeaders() => headers;
    public void SetHeaders(HTTPRequestHeaders headers) => this.headers = headers;
    public HTTPRequestHeaders GetFinalHeaders() => finalHeaders;
    public void SetFinalHeaders(HTTPRequestHeaders headers) => finalHeaders = headers;
    public HTTPRequestBody? GetBody() => body;
    public void SetBody(HTTPRequestBody? body) => this.body = body;
    public HTTPRequestHeadersDelegate? GetHeadersDelegate() => headersDelegate;
    public HTTPRequestConfig? GetHTTPRequestConfig() => httpRequestConfig;
    public Dictionary<string, string?> GetRawParameters() => parameters;
    public Builder NewBuilder() => new(this);

    public void ChangeUrl(string? url)
    {
        if (string.IsNullOrEmpty(url))
            return;
        // A path alone would pass for the address of a file.
        if (!Uri.TryCreate(url, UriKind.Absolute, out var uri) || uri.IsFile)
        {
            UniformLogger.Exception(TAG, "ChangeUrl", new UriFormatException($"\"{LogMask.Address(url)}\" is no whole address"));
            return;
        }
        if (uri.AbsolutePath is not ("" or "/"))
            path = Join(Join(uri.AbsolutePath, GetQuery(path)), GetQuery(domain));
        domain = $"{uri.Scheme}://{uri.Host}";
    }

    public void AppendQuery(Dictionary<string, string?>? appendParameters, bool forceAppend)
    {
        if (appendParameters == null)
            return;
        domain = ChangeQueryInUri(domain, appendParameters, forceAppend);
        path = ChangeQueryInUri(path, appendParameters, forceAppend);
        foreach (var key in QueryToDictionary(domain).Keys.Concat(QueryToDictionary(path).Keys))
            appendParameters.Remove(key);
        foreach ((var key, var value) in appendParameters)
        {
            if (forceAppend)
                parametersInput[key] = value;
            else
                parametersInput.TryAdd(key, value);
        }
    }

    /// <summary>The query of an address, without "?".</summary>
    private static string GetQuery(string? uri) => DictionaryToQuery(QueryToDictionary(uri));

    private static string URLAppendQuery(string url, Dictionary<string, string?> parameters) => parameters.Count == 0 ? url
        : Join(url, string.Join('&', parameters.Select(pair => $"{pair.Key}={URLEncodeHelper.EscapeURL(pair.Value, false, Encoding.UTF8)}")));

    private static string Join(string url, string query) => query.Length == 0 ? url : $"{url}{(url.Contains('?') ? '&' : '?')}{query}";

    private static string? ChangeQueryInUri(string? uri, Dictionary<string, string?> parameters, bool force)
    {
        var query = QueryToDictionary(uri);
        if (query.Count == 0)
            return uri;
        foreach ((var key, var value) in parameters)
        {
            if (force && query.ContainsKey(key))
                query[key] = value;
        }
        return $"{uri!.Split('?')[0]}?{DictionaryToQuery(query)}";
    }

    /// <summary>Of a name that stands there twice the last value counts; a value may hold "=".</summary>
    private static Dictionary<string, string?> QueryToDictionary(string? uri)
    {
        var query = new Dictionary<string, string?>();
        if (uri?.Contains('?') != true)
            return query;
        foreach (var pair in uri.Split('?')[1].Split('&'))
        {
            var equals = pair.IndexOf('=');
            if (equals >= 0)
                query[pair[..equals]] = pair[(equals + 1)..];
        }
        return query;
    }

    private static string DictionaryToQuery(Dictionary<string, string?> query) => string.Join('&', query.Select(pair => $"{pair.Key}={pair.Value}"));

    /// <summary>Gathers a request. Without a configuration the client's own time-outs hold.</summary>
    public sealed class Builder
    {
        internal string? DomainValue, PathValue;
        internal string MethodValue = "GET";
        internal Dictionary<string, string> HeadersValue = [];
        internal HTTPRequestHeadersDelegate? HeadersDelegateValue;
        internal HTTPRequestBody? BodyValue;
        internal HTTPRequestConfig? Config;
        internal Dictionary<string, string?> ParametersCache = [], ParametersInput = [];

        public Builder()
        {
        }

        public Builder(HTTPRequest request)
        {
            (DomainValue, PathValue, MethodValue, BodyValue) = (request.domain, request.path, request.method, request.body);
            HeadersValue = request.headers.GetHeaders();
            HeadersDelegateValue = request.headersDelegate;
            Config = request.httpRequestConfig == null ? null : request.httpRequestConfig with { };
            (ParametersCache, ParametersInput) = (request.parameters, request.parametersInput);
        }

        public Builder Domain(string? domain)
        {
            DomainValue = domain;
            return this;
        }

        /// <param name="path">Is sent as it is; it may hold a query of its own.</param>
        /// <param name="parameters">Are escaped and added to the address.</param>
        public Builder Path(string? path, Dictionary<string, string?>? parameters)
        {
            PathValue = path;
            Remember(QueryToDictionary(path));
            Remember(parameters);
            if (parameters != null)
                ParametersInput = parameters;
            return this;
        }

        public Builder Method(string method)
        {
            MethodValue = method;
            return this;
        }

        public Builder Body(HTTPRequestBody? body)
        {
            Remember(body?.GetForm());
            BodyValue = body;
            return this;
        }

        public Builder Headers(Dictionary<string, string> headers)
        {
            HeadersValue = headers;
            return this;
        }

        public Builder RequestConfig(HTTPRequestConfig? config)
        {
            Config = config;
            return this;
        }

        public HTTPRequest Build() => new(this);

        private void Remember(Dictionary<string, string?>? more)
        {
            if (more == null)
                return;
            foreach ((var key, var value) in more)
                ParametersCache[key] = value;
        }
    }
}
