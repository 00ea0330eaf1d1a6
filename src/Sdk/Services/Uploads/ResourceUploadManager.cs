using System;
using System.Collections.Generic;
using System.Globalization;
using System.IO;
using ORN.Base.Foundation.ORNObject;
using ORN.Base.Foundation.UI;
using ORN.Core.Error;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;

namespace ORN.Modules.ResourceUpload;

/// <summary>Lets web pages ask the player for a file and have it stored. Each request of a page has a number, and the page hears of its steps.</summary>
public class ResourceUploadManager
{
    private const string TAG = "ResourceUploadManager", NoRequest = "jsCallback or token is null or empty";

    private readonly Dictionary<string, ResourceUploaderImpl> uploaderCacheMap = [];

    public static ResourceUploadManager SharedInstance { get; } = new();

    /// <summary>Tests choose the files themselves.</summary>
    internal IResourceSelectorWrapper? Selector { get; set; } = ResourceSelectorWrapperHelper.Instance;

    /// <param name="jsonString">The page's request: whom to call, with which right, for which files.</param>
    public void StartSelector(ORNIWindowsWebViewUI webView, string jsonString)
    {
        var request = ORNJObjectSafe.Parse(jsonString);
        string callback = request.GetValue("callback", "") ?? "", token = request.GetValue("token", "") ?? "";
        var taskId = request.GetValue("task_id", "") is { } given && IsId(given) ? given : Guid.NewGuid().ToString();
        if (callback.Length == 0 || token.Length == 0)
        {
            UniformLogger.Error(TAG, NoRequest);
            Notify(webView, callback, NoRequest, new() { ["status"] = "selector_error", ["task_id"] = taskId });
            return;
        }
        var provider = ResourceSelectorProvider.MakeDefault();
        provider.UpdateConfig(request.GetValue("support", ""));
        Stop(taskId);
        var uploader = uploaderCacheMap[taskId] = new ResourceUploaderImpl(Selector, provider);
        Tell("selector_start", "");
        uploader.Start(token, Tell);

        void Tell(string status, string? result)
        {
            UniformLogger.Debug(TAG, $"status : {status} - result : {LogMask.Body(result)}");
            var notice = new Dictionary<string, object>
            {
                ["status"] = status,
                ["task_id"] = taskId,
                ["file_name"] = uploader.FileName,
                ["result"] = result!,
            };
            if (status == "upload_ing" && !string.IsNullOrEmpty(result))
                notice["progress"] = result;
            Notify(webView, callback, "", notice);
        }
    }

    public void CancelUpload(string jsonString)
    {
        UniformLogger.Debug(TAG, "CancelUpload : " + LogMask.Body(jsonString));
        var taskId = ORNJObjectSafe.Parse(jsonString).GetValue("task_id", "") ?? "";
        if (IsId(taskId))
            Stop(taskId);
        else
            UniformLogger.Error(TAG, "taskId is null or empty");
    }

    /// <summary>The page is gone, and nobody waits for its uploads.</summary>
    public void Clean()
    {
        UniformLogger.Debug(TAG, "Clean");
        foreach (var taskId in new List<string>(uploaderCacheMap.Keys))
            Stop(taskId);
    }

    /// <summary>Pages send what their scripts make of nothing, too.</summary>
    private static bool IsId(string text) => text is not ("" or "undefined" or "null");

    private static void Notify(ORNIWindowsWebViewUI webView, string callback, string message, Dictionary<string, object> notice)
    {
        var call = new CallJavascriptModel { Method = callback };
        call.SetSuccessParam(notice, message);
        WindowsWebviewHelper.CallJavascript(webView, call);
    }

    private void Stop(string taskId)
    {
        if (uploaderCacheMap.Remove(taskId, out var uploader))
            uploader.CancelUpload();
    }
}

/// <summary>Takes one file from the player to the storage.</summary>
public class ResourceUploaderImpl(IResourceSelectorWrapper? selector, ResourceSelectorProvider provider) : ResourceSelectorListener, IResourceUploadServiceListener
{
    private readonly ResourceSelectorImpl resourceSelector = new(selector) { provider = provider };
    private readonly ResourceUploadService uploadService = new();
    private string token = "";
    private Action<string, string?>? callback;

    /// <summary>Escaped; empty until a file is chosen.</summary>
    public string FileName { get; private set; } = "";

    /// <param name="callback">Gets each step and what belongs to it, until the last one or <see cref="CancelUpload"/>.</param>
    public void Start(string token, Action<string, string?> callback)
    {
        (this.token, this.callback) = (token, callback);
        resourceSelector.StartSelect(this);
    }

    public void CancelUpload()
    {
        callback = null;
        uploadService.Cancel();
    }

    public virtual void ResourceSelectorOnComplete(string? filePath)
    {
        // The player may choose a file for a page that is gone.
        if (callback == null)
            return;
        if (string.IsNullOrEmpty(filePath))
        {
            ResourceSelectorOnCancel();
            return;
        }
        FileName = Escape(filePath);
        callback("upload_start", null);
        uploadService.StartUpload(filePath, token, this);
    }

    public virtual void ResourceSelectorOnCancel() => callback?.Invoke("selector_cancel", null);

    public virtual void ResourceSelectorOnTooLarge(string filePath)
    {
        FileName = Escape(filePath);
        callback?.Invoke("selector_too_large", null);
    }

    public virtual void ResourceSelectorOnFailed(ORNError error) => callback?.Invoke("selector_error", error.GetMessage());

    public virtual void UploadProgress(float progress) => callback?.Invoke("upload_ing", progress.ToString(CultureInfo.InvariantCulture));

    public virtual void UploadComplete(ORNError error, string responseString)
    {
        if (error.IsNone())
            callback?.Invoke("upload_finish", responseString);
        else
            callback?.Invoke("upload_error", error.GetMessage());
    }

    // Pages decode it like a whole address, in which signs such as "&" stand for themselves.
#pragma warning disable SYSLIB0013
    private static string Escape(string filePath) => Uri.EscapeUriString(Path.GetFileName(filePath));
#pragma warning restore SYSLIB0013
}
