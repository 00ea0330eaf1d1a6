using System;
using System.Collections;
using System.Collections.Generic;
using System.Globalization;
using System.Text;
using Brimhold.Engine;
using ORN.Base.Foundation.Helper;
using ORN.Base.Foundation.Scheduler;
using ORN.Foundation.Log;
using ORN.Foundation.Net.HTTP.Request;

namespace ORN.Foundation.Net.HTTP;

/// <summary>Carries one exchange over the engine's web request. It begins when the task manager gets to it, and ends on the main thread.</summary>
internal sealed class HTTPConnection(ITaskManager taskManager)
{
    private const string TAG = "HTTPConnection";

    /// <summary>All that comes this way is JSON, which takes many times its length in memory.</summary>
    private const int LongestAnswer = 8 << 20;

    private WebRequest? webRequest;

    /// <summary>The status; -1 without a complete answer, 0 when nothing was sent.</summary>
    public int ResponseCode => Failure != null ? 0 : webRequest is { IsDone: true } done ? done.Status : -1;
    public bool IsNetworkError => webRequest is not { IsDone: true, IsNetworkError: false };
    public string Error => webRequest?.Error ?? "";
    public byte[] Response => webRequest?.Data ?? [];
    public IReadOnlyDictionary<string, string> HeaderFields => webRequest!.ResponseHeaders;

    /// <summary>Why the request could not even be built.</summary>
    public Exception? Failure { get; private set; }

    /// <param name="soTimeout">In milliseconds. Together with the other one it is for the whole exchange, in full seconds; 0 waits without end.</param>
    /// <param name="onEnd">Comes once, whatever happens.</param>
    public void Send(IHTTPRequest request, int soTimeout, int readTimeout, Action<float> onProgress, Action onEnd) =>
        taskManager.AddRunnable(() => taskManager.StartCoroutine(Exchange(request, soTimeout, readTimeout, onProgress, onEnd)));

    private IEnumerator Exchange(IHTTPRequest request, int soTimeout, int readTimeout, Action<float> onProgress, Action onEnd)
    {
        if (Begin(request, soTimeout, readTimeout) is { } sent)
        {
            float reported = 0;
            while (!sent.IsDone)
            {
                Report("uploadProgress", sent.UploadProgress);
                Report("downloadProgress", sent.DownloadProgress);
                yield return null;
            }
            UniformLogger.Debug(TAG, "sendWebRequest end");
            if (sent.Error.Length > 0)
                UniformLogger.Error(TAG, "sendWebRequest error : " + sent.Error);

            void Report(string what, float raw)
            {
                // As a rule nothing has changed since the last frame, and rounding is slow.
                if (raw <= reported)
                    return;
                var progress = MathF.Round(raw, 2);
                if (progress <= reported)
                    return;
                UniformLogger.Debug(TAG, $"{what} {raw} - {progress}");
                reported = progress;
                onProgress(progress);
            }
        }
        onEnd();
    }

    private WebRequest? Begin(IHTTPRequest request, int soTimeout, int readTimeout)
    {
        try
        {
            UniformLogger.Debug(TAG, $"sendWebRequest start, soTimeout:{soTimeout}, readTimeout:{readTimeout}");
            UniformLogger.Debug(TAG, $"sendWebRequest url : {LogMask.Address(request.GetURL())}");
            var made = Build(request);
            (made.Timeout, made.LongestAnswer) = ((soTimeout + readTimeout) / 1000, LongestAnswer);
            // A new stamp for each attempt; the final headers, which the caller keeps, show it.
            request.GetHeaders().AddHeader("x-send-date", DateTimeHelper.GetNowTimeStamp().ToString(CultureInfo.InvariantCulture));
            foreach ((var name, var value) in request.GetHeaders().GetHeaders())
                SetHeader(made, name, value);
            if (string.IsNullOrEmpty(made.GetHeader("Charset")))
                made.SetHeader("Charset", "UTF-8");
            request.GetHTTPRequestConfig()?.Cancellation.Register(made.Abort);
            return webRequest = made.Send();
        }
        catch (Exception e)
        {
            Failure = e;
            return null;
        }
    }

    private static WebRequest Build(IHTTPRequest request)
    {
        string url = request.GetURL()!, method = request.GetMethod();
        var body = request.GetBody();
        if (method is "GET" or "HEAD")
            return new WebRequest(url, method);
        if (method == "POST" && body is HTTPMultipartFormDataRequestBody files)
            return WebRequest.Post(url, CreateForm(files));
        var made = new WebRequest(url, method);
        var bytes = body is HTTPFormDataRequestBody fields ? fields.GetDataEncodeContent()
            : body?.GetBodyString() is { Length: > 0 } text ? Encoding.UTF8.GetBytes(text) : body?.GetBytes();
        if (bytes == null)
            UniformLogger.Debug(TAG, "GetBody is null");
        made.SetBody(bytes ?? [], body?.GetContentType());
        return made;
    }

    private static WebForm CreateForm(HTTPMultipartFormDataRequestBody body)
    {
        var form = new WebForm();
        foreach ((var name, var value) in body.GetForm() ?? [])
        {
            if (value != null)
                form.AddField(name, value);
        }
        foreach ((var field, var files) in body.GetBinaryData() ?? [])
        {
            foreach ((var fileName, var bytes) in files)
            {
                if (bytes != null)
                    form.AddFile(field, bytes, fileName);
            }
        }
        return form;
    }

    private static void SetHeader(WebRequest request, string name, string value)
    {
        try
        {
            request.SetHeader(name, value);
        }
        catch (ArgumentException e)
        {
            UniformLogger.Error(TAG, "SetRequestHeader Exception : " + e.Message, e);
        }
    }
}
