using System.Collections.Generic;
using System.Linq;
using System.Text;
using ORN.Base.Foundation.Helper;
using ORN.Foundation.Log;

namespace ORN.Foundation.Net.HTTP.Request;

/// <summary>What a request carries. Each kind fills only the forms that it has.</summary>
public abstract class HTTPRequestBody
{
    protected string contentType = "application/x-www-form-urlencoded";

    public virtual string GetContentType() => contentType;
    public virtual Dictionary<string, string?>? GetForm() => null;

    /// <summary>Files by the name of their field and their own name.</summary>
    public virtual Dictionary<string, Dictionary<string, byte[]?>>? GetBinaryData() => null;
    public virtual string? GetBodyString() => null;
    public abstract long Length();
    public abstract byte[]? GetBytes();
}

/// <summary>Fields of a form, in the order of the map. Those without a value are left out.</summary>
public class HTTPFormDataRequestBody : HTTPRequestBody
{
    private readonly Dictionary<string, string?>? parameters;
    private readonly byte[]? dataEncodeContent;

    public HTTPFormDataRequestBody(Dictionary<string, string?>? parameters)
    {
        if (parameters is not { Count: > 0 })
            return;
        this.parameters = parameters;
        var encoded = new StringBuilder();
        foreach ((var key, var value) in parameters)
        {
            if (value == null)
            {
                UniformLogger.Warn(GetType().Name, $"param {key} is null,make sure param is valid!");
                continue;
            }
            encoded.Append(encoded.Length > 0 ? "&" : "").Append(key).Append('=').Append(URLEncodeHelper.EscapeData(value));
        }
        dataEncodeContent = Bytes(encoded.ToString());
    }

    public override Dictionary<string, string?>? GetForm() => parameters;
    public override string GetBodyString() => "";
    public override long Length() => GetContent()?.Length ?? 0;
    public override byte[]? GetBytes() => Bytes(GetContent());

    /// <summary>Put together anew at each call; sending doesn't need it.</summary>
    public string? GetContent() => parameters == null ? null : string.Join('&',
        parameters.Where(pair => pair.Value != null).Select(pair => $"{pair.Key}={URLEncodeHelper.EscapeURL(pair.Value, false, Encoding.UTF8)}"));

    /// <summary>What goes over the wire, byte for byte: the digest in the request's signature covers it.</summary>
    public byte[]? GetDataEncodeContent() => dataEncodeContent;

    public override string ToString() => $"FormData content : {GetContent()} \n";

    private static byte[]? Bytes(string? text) => string.IsNullOrEmpty(text) ? null : Encoding.UTF8.GetBytes(text);
}

/// <summary>Fields and files.</summary>
public sealed class HTTPMultipartFormDataRequestBody(Dictionary<string, string?>? parameters, Dictionary<string, Dictionary<string, byte[]?>>? binaryDatas)
    : HTTPFormDataRequestBody(parameters)
{
    public override string GetContentType() => "multipart/form-data";
    public override Dictionary<string, Dictionary<string, byte[]?>>? GetBinaryData() => binaryDatas;
    public override string ToString() => $"JsonData content : {GetContent()} \n";
}

public sealed class HTTPJsonDataRequestBody : HTTPRequestBody
{
    private readonly string? content;

    public HTTPJsonDataRequestBody(string? content) => (this.content, contentType) = (content, "application/json");

    public override string? GetBodyString() => content;
    public override long Length() => content?.Length ?? 0;
    public override byte[]? GetBytes() => string.IsNullOrEmpty(content) ? null : Encoding.UTF8.GetBytes(content);
    public string? GetContent() => content;
    public override string ToString() => $"JsonData content : {content} \n";
}

public sealed class HTTPByteDateRequestBody : HTTPRequestBody
{
    private readonly byte[]? byteData;

    public HTTPByteDateRequestBody(byte[]? byteData) => (this.byteData, contentType) = (byteData, "application/octet-stream");

    public override long Length() => byteData?.Length ?? 0;
    public override byte[]? GetBytes() => byteData;
    public override string ToString() => $"ByteData bytes length : {byteData?.Length}\n";
}
