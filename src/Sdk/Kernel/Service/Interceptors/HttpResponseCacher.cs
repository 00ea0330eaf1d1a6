using System;
using System.IO;
using System.Text;
using Brimhold.Formats;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Extensions;
using ORN.Base.Foundation.Helper;
using ORN.Base.Foundation.ORNObject;
using ORN.Foundation.Log;
using ORN.Foundation.Net.HTTP.Response;

namespace ORN.Core.Components.Service.Refactor.Interceptor;

/// <summary>Hides cached files from curious eyes.</summary>
public interface IFileObfuscator
{
    /// <summary>The file has been written.</summary>
    void Confuse(string filePath);

    /// <summary>The file is about to be read.</summary>
    void Reverse(string filePath);

    /// <summary>The file has been read.</summary>
    void ReverseFinished(string filePath);
}

/// <summary>Keeps the last text of each address, with what lets the server say that it still holds. A damaged file counts as none.</summary>
public sealed class HttpResponseCacher(string cachePath)
{
    private const string TAG = "HttpReponseCacher";

    private IFileObfuscator? fileObfuscator;

    public void SetFileObfuscator(IFileObfuscator? obfuscator) => fileObfuscator = obfuscator;

    public void CacheHttpResponse(string url, string? eTag, string? lastModified, string responseData)
    {
        string requestId = MD5Helper.GetMd5String(url), path = $"{cachePath}/{requestId}";
        try
        {
            Directory.CreateDirectory(cachePath);
            var file = Encoding.UTF8.GetBytes(FormatCache(requestId, eTag, lastModified, responseData, MD5Helper.GetMd5String(responseData)));
            WholeFile.Write(path, file, file.Length);
            fileObfuscator?.Confuse(path);
        }
        catch (Exception e)
        {
            UniformLogger.Warn(TAG, "cacheHttpResponse Exception ：" + e.Message, e);
        }
    }

    public static string FormatCache(string requestId, string? eTag, string? lastModified, string responseData, string responseDataMD5) => new JObject
    {
        ["etag_" + requestId] = eTag,
        ["md5_" + requestId] = responseDataMD5,
        ["response_" + requestId] = responseData,
        ["last_modified_" + requestId] = lastModified,
    }.ToSimpleString();

    /// <returns>empty text when there is none</returns>
    public string ReadETagFromCache(string url) => Read(url, "etag_");

    /// <inheritdoc cref="ReadETagFromCache"/>
    public string ReadLastModifiedFromCache(string url) => Read(url, "last_modified_");

    /// <inheritdoc cref="ReadETagFromCache"/>
    public string ReadResponseFromCache(string url) => Read(url, "response_");

    /// <summary>Puts the kept text into an answer which only says that it still holds.</summary>
    /// <returns>its length</returns>
    internal int PutBack(string url, IHTTPResponse response)
    {
        var kept = new HTTPResponseStringBody();
        kept.SetBodyString(ReadResponseFromCache(url));
        kept.SetContentType("text/plain");
        response.SetBody(kept);
        return kept.GetString().Length;
    }

    private string Read(string url, string member)
    {
        string requestId = MD5Helper.GetMd5String(url), path = $"{cachePath}/{requestId}";
        try
        {
            fileObfuscator?.Reverse(path);
            if (!File.Exists(path))
                return "";
            var text = File.ReadAllText(path);
            fileObfuscator?.ReverseFinished(path);
            var file = JsonText.ParseObject(text);
            var isWhole = MD5Helper.GetMd5String((string?)file["response_" + requestId] ?? "") == (string?)file["md5_" + requestId];
            return isWhole ? (string?)file[member + requestId] ?? "" : "";
        }
        catch (Exception e)
        {
            UniformLogger.Warn(TAG, $"The cached answer of {LogMask.Address(url)} can't be read", e);
            return "";
        }
    }
}
