using System.Collections.Generic;
using System.Linq;
using System.Text;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation;
using ORN.Base.Foundation.ORNObject;

namespace ORN.Foundation.Net.HTTP.Response;

public interface IHTTPResponse
{
    int GetCode();

    /// <returns>null for an answer that says "unchanged", until an interceptor gives it the text that it has kept</returns>
    HTTPResponseBody? GetBody();
    void SetBody(HTTPResponseBody? body);
    HTTPResponseHeaders GetHeaders();
    bool IsSuccess();
    string GetMethod();
}

public sealed class HTTPResponse(string method, int code) : IHTTPResponse
{
    private readonly HTTPResponseHeaders headers = new();
    private HTTPResponseBody? body;

    public int GetCode() => code;
    public HTTPResponseBody? GetBody() => body;
    public void SetBody(HTTPResponseBody? body) => this.body = body;
    public HTTPResponseHeaders GetHeaders() => headers;
    public bool IsSuccess() => code is >= 200 and <= 299;
    public string GetMethod() => method;
}

/// <summary>Found without regard to case.</summary>
public sealed class HTTPResponseHeaders
{
    private readonly HTTPIgnoreCaseHeader originalHeader = new(), header = new();

    /// <summary>As they came, with all names in lower case.</summary>
    public Dictionary<string, string> GetOriginalHeaders() => originalHeader.GetHeaders();

    public void SetOriginalHeaders(IEnumerable<KeyValuePair<string, string>>? headers) => originalHeader.SetHeaders(headers);

    /// <summary>Takes over the original headers.</summary>
    public void ParseHeaderFields() => AddHeaders(originalHeader);

    public void AddHeaders(IEnumerable<KeyValuePair<string, string>>? headers) => header.AddHeaders(headers);

    /// <returns>null for a header that isn't there</returns>
    public string? GetValue(string key) => header.ContainsKey(key) ? header.GetValue(key) : null;

    public override string ToString() => header.IsNullOrEmpty() ? "" :
        $"Response headers start ----------------- \n{string.Concat(header.GetHeaders().Select(pair => $"[{pair.Key} : {pair.Value}]\n"))}Response headers end ----------------- \n";
}

public abstract class HTTPResponseBody
{
    private string? contentType;
    private JObject? json;

    public string? GetContentType() => contentType;
    public void SetContentType(string? contentType) => this.contentType = contentType;
    public abstract string GetString();

    /// <summary>The text as a JSON object, read once for all who look into the answer: nobody may change it.</summary>
    /// <exception cref="JsonException">It is none.</exception>
    public JObject GetJson() => json ??= JsonText.ParseObject(GetString());
}

public sealed class HTTPResponseStringBody : HTTPResponseBody
{
    private string body = "";

    public void SetBodyBytes(byte[]? bytes)
    {
        if (bytes is { Length: > 0 })
            body = Encoding.UTF8.GetString(bytes);
    }

    public void SetBodyString(string text) => body = text;

    public override string GetString() => body;
}

/// <summary>Pictures and other data that are no text.</summary>
public sealed class HTTPResponseStreamBody : HTTPResponseBody
{
    private byte[] bodyBytes = [];

    public void SetBodyBytes(byte[] bytes) => bodyBytes = bytes;
    public byte[] GetBodyBytes() => bodyBytes;
    public override string GetString() => "";
}
