/*
 * Builds one request and sends it, over several links if need be. LinkServiceBuilder collects the
 * parts, and Build takes the first link from the option's scheduler and returns the service.
 * Request or RequestUnpopular then sets up a LinkResultCallback and sends; after a failure the
 * scheduler may call SendAgain through it, with another link or the same one. All attempts share
 * one request object and one callback, so what SendAgain changes stays in force for the attempts
 * after it.
 */
using System;
using System.Collections.Generic;
using System.Threading;
using ORN.Core.Components.Service.Refactor.Option;
using ORN.Foundation.Log;
using ORN.Foundation.Net.HTTP;
using ORN.Foundation.Net.HTTP.Request;

namespace ORN.Core.Components.Service.Refactor;

/// <inheritdoc/>
public sealed class LinkService : ILinkService
{
    private const string TAG = "LinkService";

    private readonly LinkOption linkOption;
    private readonly IHTTPClient httpClient;
    private readonly IHTTPRequest httpRequest;
    /// <summary>
    /// null until Start has run; Send relies on it, in the first attempt and in later ones.
    /// </summary>
    private LinkResultCallback? linkResultCallback;

    private LinkService(LinkOption linkOption, IHTTPClient httpClient, IHTTPRequest httpRequest) =>
        (this.linkOption, this.httpClient, this.httpRequest) = (linkOption, httpClient, httpRequest);

    public IHTTPCall Request(LinkServiceResponseCallback? callback, LinkServiceProgressCallback? progressCallback = null)
    {
        UniformLogger.Debug(TAG, "Request ====");
        return Start(callback, progressCallback, false);
    }

    /// <summary>
    /// The answer is neither searched for an error nor checked for being a foreign page, so an
    /// answer with any body goes straight to the caller.
    /// </summary>
    public IHTTPCall RequestUnpopular(LinkServiceResponseCallback? callback, LinkServiceProgressCallback? progressCallback = null) =>
        Start(callback, progressCallback, true);

    private IHTTPCall Start(LinkServiceResponseCallback? callback, LinkServiceProgressCallback? progressCallback, bool emptyDataPares)
    {
        // Has to be set before Send, which hands it to the client. SendAgain goes in as the way
        // back for further attempts.
        linkResultCallback = new LinkResultCallback(linkOption.Scheduler, SendAgain, callback, progressCallback, emptyDataPares);
        return Send();
    }

    /// <summary>
    /// An empty path, as a retry on a selected link passes it, leaves the domain as it is; a new
    /// link replaces only the domain, and the rest of the request stays.
    /// </summary>
    private void SendAgain(string path)
    {
        if (path.Length > 0)
        {
            UniformLogger.Info(TAG, "LinkService$Request new path:" + path);
            httpRequest.SetDomain(path);
        }
        Send();
    }

    private IHTTPCall Send()
    {
        var call = httpClient.Request(httpRequest);
        // Anything else would be taken for a file on this machine.
        var isWeb = Uri.TryCreate(httpRequest.GetURL(), UriKind.Absolute, out var address) && address.Scheme is "http" or "https";
        // An address that can't be used counts as a failed connection, so the scheduler can move
        // on to its next link. With no link at all the caller's callback runs before Request has
        // returned, and the call returned was never executed.
        if (isWeb)
            call.Execute(linkResultCallback);
        else
            linkResultCallback!.OnConnectionError(httpRequest, new HTTPException(HTTPException.NoAddress, new UriFormatException("There is no link to send to")));
        return call;
    }

    /// <inheritdoc/>
    public sealed class LinkServiceBuilder(IHTTPClient httpClient) : ILinkServiceBuilder
    {
        private readonly Dictionary<string, string> header = [];
        private readonly List<HTTPInterceptor> interceptors = [];
        private int connectTimeOut = 30000;
        private CancellationToken cancellation;
        private LinkOption? linkOption;
        private string? path = "", jsonStringBody = "";
        private string method = "GET";
        private Dictionary<string, string?>? query = [], body = [];
        private byte[]? byteBody;
        private Dictionary<string, Dictionary<string, byte[]?>>? multiPartFormData;

        public ILinkServiceBuilder SetPath(string? path)
        {
            this.path = path;
            return this;
        }

        public ILinkServiceBuilder SetMethod(string method)
        {
            this.method = method;
            return this;
        }

        public ILinkServiceBuilder SetQuery(Dictionary<string, string?>? query)
        {
            this.query = query;
            return this;
        }

        public ILinkServiceBuilder SetBody(Dictionary<string, string?>? body)
        {
            this.body = body;
            return this;
        }

        public ILinkServiceBuilder SetByteBody(byte[]? body)
        {
            byteBody = body;
            return this;
        }

        public ILinkServiceBuilder SetJsonStringBody(string? body)
        {
            jsonStringBody = body;
            return this;
        }

        public ILinkServiceBuilder SetMultiPartFormData(Dictionary<string, Dictionary<string, byte[]?>>? data)
        {
            multiPartFormData = data;
            return this;
        }

        /// <summary>
        /// Adds to what is there, unlike the setters that replace: a later value wins for the same
        /// name, and null changes nothing.
        /// </summary>
        public ILinkServiceBuilder SetHeader(Dictionary<string, string>? header)
        {
            foreach ((var name, var value) in header ?? [])
                this.header[name] = value;
            return this;
        }

        public ILinkServiceBuilder AddInterceptor(HTTPInterceptor httpInterceptor)
        {
            interceptors.Add(httpInterceptor);
            return this;
        }

        public ILinkServiceBuilder SetConnectTimeOut(int connectTimeOut)
        {
            this.connectTimeOut = connectTimeOut;
            return this;
        }

        public ILinkServiceBuilder SetCancellation(CancellationToken cancellation)
        {
            this.cancellation = cancellation;
            return this;
        }

        /// <summary>Must come before <see cref="Build"/>.</summary>
        public ILinkServiceBuilder SetLinkOption(LinkOption linkOption)
        {
            this.linkOption = linkOption;
            return this;
        }

        /// <summary>
        /// Asks the scheduler for a link, which uses up one of its list unless a link is selected
        /// already.
        /// </summary>
        public ILinkService Build()
        {
            var option = linkOption ?? throw new InvalidOperationException("The request has no link option");
            // Merged last, so the option's headers win over the request's own of the same name.
            SetHeader(option.Header);
            // The token travels in the request's config, where LinkResultCallback looks at it
            // after each failed connection.
            var config = new HTTPRequestConfig { Cancellation = cancellation };
            // The scheduler counts the attempts and picks their links; repeats by the client would
            // come on top of those.
            config.SetShouldRetry(false);
            config.SetConnectTimeOut(connectTimeOut);
            // With links A and B and none selected, QueryLink gives A here and B after the first
            // failure; after the second it gives empty text, and the failure goes to the caller.
            // One more call to it here, even for a log line, would skip A.
            var request = new HTTPRequest.Builder().Method(method).Domain(option.Scheduler.QueryLink()).Path(path, query)
                .Body(ChooseBody()).Headers(header).RequestConfig(config).Build();
            // Interceptors are added to the client, not to the request, with the builder's own
            // ahead of the option's.
            foreach (var interceptor in interceptors)
                httpClient.AddHTTPInterceptor(interceptor);
            foreach (var interceptor in option.Interceptors)
                httpClient.AddHTTPInterceptor(interceptor);
            return new LinkService(option, httpClient, request);
        }

        /// <summary>
        /// The first kind that isn't empty wins, and the rest are ignored: with both a JSON text
        /// and bytes set, only the JSON is sent. Multipart data alone take the form fields along.
        /// With nothing set, even a GET gets a form body, made from the empty fields.
        /// </summary>
        private HTTPRequestBody ChooseBody()
        {
            if (multiPartFormData is { Count: > 0 })
                return new HTTPMultipartFormDataRequestBody(body, multiPartFormData);
            if (!string.IsNullOrEmpty(jsonStringBody))
                return new HTTPJsonDataRequestBody(jsonStringBody);
            if (byteBody is { Length: > 0 })
                return new HTTPByteDateRequestBody(byteBody);
            return new HTTPFormDataRequestBody(body);
        }
    }
}
