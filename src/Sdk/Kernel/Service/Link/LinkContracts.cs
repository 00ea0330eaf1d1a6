using System.Collections.Generic;
using System.Threading;
using ORN.Base.Foundation;
using ORN.Foundation.Net.HTTP;
using ORN.Foundation.Net.HTTP.Request;

namespace ORN.Core.Components.Service.Refactor.Link
{
    /// <summary>A list of links that a request may take. A link is the scheme and host of one server.</summary>
    public enum LinkListType
    {
        APIGATEWAY = 0,
        APIGATEWAY_DEFAULT = 1,

        /// <summary>Those of the last run.</summary>
        APIGATEWAY_CACHE = 2,
        UMS = 3,
        UMS_DEFAULT = 4,
        PMS = 5,
        PMS_DEFAULT = 6,
        APPCONFIG = 7,

        /// <summary>One address that the module brings.</summary>
        SINGLE = 8,
    }

    /// <summary>Why a request has failed.</summary>
    /// <param name="BaseErrorCode">4000 without an answer, 5001 for an unreadable one, 6000 for a refused status; else the service's own code.</param>
    /// <param name="IndexErrorCode">The status, or the HTTP client's code when there is none.</param>
    public sealed record LinkError(int BaseErrorCode, int IndexErrorCode, string? Message = null)
    {
        public const int NoConnection = 4000, DataFormat = 5001, RefusedStatus = 6000;
    }

    /// <summary>How a request has ended.</summary>
    public class LinkResponse
    {
        /// <summary>The body; also there when the service has refused.</summary>
        public string? Result;
        public byte[]? BodyBytes;
        public HTTPIgnoreCaseHeader? Headers;
        public LinkError? HttpError;
        public LinkError? BusinessError;
        public bool IsNetworkAvailable;
        public int ResponseCode;
        public IHTTPRequest? Request;

        public bool IsSuccess() => HttpError == null && BusinessError == null;
        public bool IsBusinessError() => BusinessError != null;
        public bool IsHttpError() => HttpError != null;
    }
}

namespace ORN.Core.Components.Service.Refactor
{
    public delegate void LinkServiceResponseCallback(Link.LinkResponse response);

    /// <param name="progress">From 0 to 1.</param>
    public delegate void LinkServiceProgressCallback(float progress);

    /// <summary>Sends a request again.</summary>
    /// <param name="path">The link to take; empty for the same one.</param>
    public delegate void ILinkServiceDoRequest(string path);

    /// <summary>Gathers a request to one of the publisher's services.</summary>
    public interface ILinkServiceBuilder
    {
        ILinkServiceBuilder SetPath(string? path);

        /// <param name="method">GET, POST, PUT, PATCH or HEAD.</param>
        ILinkServiceBuilder SetMethod(string method);
        ILinkServiceBuilder SetQuery(Dictionary<string, string?>? query);

        /// <summary>Fields of a form. Files go with them, JSON and bytes take their place.</summary>
        ILinkServiceBuilder SetBody(Dictionary<string, string?>? body);
        ILinkServiceBuilder SetByteBody(byte[]? body);
        ILinkServiceBuilder SetJsonStringBody(string? body);

        /// <param name="data">Files by the name of their field and their own name.</param>
        ILinkServiceBuilder SetMultiPartFormData(Dictionary<string, Dictionary<string, byte[]?>>? data);

        /// <summary>Adds to the headers that were set before.</summary>
        ILinkServiceBuilder SetHeader(Dictionary<string, string>? header);
        ILinkServiceBuilder AddInterceptor(HTTPInterceptor httpInterceptor);

        /// <param name="connectTimeOut">In milliseconds, for the whole exchange.</param>
        ILinkServiceBuilder SetConnectTimeOut(int connectTimeOut);

        /// <summary>Breaks the request off wherever it is: it fails, and no other link is tried.</summary>
        ILinkServiceBuilder SetCancellation(CancellationToken cancellation);
        ILinkService Build();
    }

    /// <summary>One request. Its callback comes once, on the main thread, whatever happens on the way.</summary>
    public interface ILinkService
    {
        /// <summary>For services that answer with the usual envelope.</summary>
        IHTTPCall Request(LinkServiceResponseCallback? callback, LinkServiceProgressCallback? progressCallback = null);

        /// <summary>For all others: the answer isn't looked into.</summary>
        IHTTPCall RequestUnpopular(LinkServiceResponseCallback? callback, LinkServiceProgressCallback? progressCallback = null);
    }
}
