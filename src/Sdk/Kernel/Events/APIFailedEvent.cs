/*
 * Collects what is known about one failed request and turns it into JSON. The setters only store
 * text and ToJson takes it as it stands, so SensitiveData has to run in between, as
 * EventComponent.SDKAPIFailedEvent does. The HTTP code and exception setters write the same field,
 * and the last call wins.
 */
using System;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Helper;
using ORN.Foundation.Log;

namespace ORN.Core.Components;

public interface IAPIFailedEvent
{
    /// <summary>Hides what looks like a key or a token.</summary>
    void SensitiveData();
    JObject ToJson();
    void SetURL(string url);
    void SetHTTPCode(int httpCode);
    void SetHTTPCode(string codeMsg);
    void SetException(Exception exception);
    void SetTraceId(string id);
    void SetMsg(string? msg);
}

/// <summary>A request that has failed, for the statistics.</summary>
public class APIFailedEvent : IAPIFailedEvent
{
    private string? code, host, msg, path, traceId;

    public void SensitiveData() => (code, host, msg) = (SensitiveHelper.Process(code), SensitiveHelper.Process(host), SensitiveHelper.Process(msg));

    public JObject ToJson()
    {
        var json = new JObject
        {
            ["underlying_error_code"] = code,
            ["api_url"] = host + path,
            ["api_host"] = host,
            ["api_path"] = path,
            ["underlying_error_message"] = msg,
        };
        // Without a trace the key is missing, whereas the other keys are there even when their
        // value is null.
        if (!string.IsNullOrEmpty(traceId))
            json["trace_id"] = traceId;
        return json;
    }

    /// <summary>The query stays out.</summary>
    public void SetURL(string url)
    {
        // Text that is no absolute URL becomes the host by way of LogMask.Address, and the path
        // stays unset. Otherwise the host comes without scheme and port.
        if (!Uri.TryCreate(url, UriKind.Absolute, out var uri))
            host = LogMask.Address(url);
        else
            (host, path) = (uri.Host.Length > 0 ? uri.Host : LogMask.Address(url), uri.AbsolutePath);
    }

    /// <summary>
    /// The prefix tells where a code comes from: 404 gives http_404.
    /// </summary>
    public void SetHTTPCode(int httpCode) => code = $"http_{httpCode}";
    public void SetHTTPCode(string codeMsg) => code = "error__" + codeMsg;

    public void SetException(Exception exception) =>
        code = "e_" + exception.GetType().FullName + (exception.InnerException is { } inner ? "_" + inner.GetType().FullName : "");

    public void SetTraceId(string id) => traceId = id;
    public void SetMsg(string? msg) => this.msg = msg;
}
