using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Resources;

public enum HttpReqType
{
    REQ_TYPE_NONE = 0,
    REQ_TYPE_GET = 1,
    REQ_TYPE_POST = 2,
}

public enum HttpResType
{
    RES_TYPE_NONE = 0,
    RES_TYPE_FILE = 1,
    RES_TYPE_TEXT = 2,
    RES_TYPE_TEXTURE = 3,
    RES_TYPE_ASSETBUNDLE = 4,
    RES_TYPE_AUDIOCLIP = 5,
}

public enum HttpReqState
{
    REQ_STATE_NONE = 0,
    REQ_STATE_SEND = 1,
    REQ_STATE_FINISH = 2,
}

/// <summary>
/// One request at a time, whose answer goes to a callback: as bytes, text or object. The owner calls <see cref="Update"/> in every
/// frame until <see cref="isDone"/>, and <see cref="Close"/> before the next request. Main thread only.
/// </summary>
[HiddenFromScripts]
public class HttpRequestRes
{
    private const int DefaultTimeOut = 3;

    /// <summary>In bytes. Whoever reads a longer one would need many times that.</summary>
    private const int LongestData = 8 << 20;

    private string _url = "";
    private WebForm? _wwwForm;
    private HttpReqType _reqType;
    private HttpResType _resType;
    private WebRequest? _request;
    private Action<bool, string>? _finishTextCallback;
    private Action<bool, byte[]?>? _finishFileCallback;
    private Action<bool, EngineObject?>? _finishObjCallback;
    private HttpReqState _state;

    ~HttpRequestRes() => _request?.Dispose();

    /// <summary>What went wrong, until the next <see cref="Close"/>.</summary>
    public string Error { get; private set; } = "";

    /// <summary>The answer has been delivered.</summary>
    public bool isDone { get; private set; }

    /// <summary>Whole seconds for the entire transfer; counts for requests that are added afterwards.</summary>
    public int TimeOut { get; set; } = DefaultTimeOut;

    /// <summary>Of the download, from 0 to 1.</summary>
    public float Progress => _request?.DownloadProgress ?? 0;

    /// <summary>Byte arrays become files, everything else its text.</summary>
    public static WebForm CreatePostData(Dictionary<string, object?>? fields)
    {
        var form = new WebForm();
        foreach (var (name, value) in fields ?? [])
        {
            if (value is byte[] bytes)
                form.AddFile(name, bytes);
            else
                form.AddField(name, FormattableString.Invariant($"{value}"));
        }
        return form;
    }

    public void AddRequestDataTask(string url, WebForm? form, Action<bool, string>? callback, HttpReqType type)
    {
        _finishTextCallback = callback;
        _finishObjCallback = null;
        Send(url, form, type, HttpResType.RES_TYPE_TEXT);
    }

    public void AddRequestFileTask(string url, WebForm? form, Action<bool, byte[]?>? callback, HttpReqType type)
    {
        _finishFileCallback = callback;
        _finishObjCallback = null;
        Send(url, form, type, HttpResType.RES_TYPE_FILE);
    }

    public void AddRequestResTask(string url, WebForm? form, HttpResType resType, Action<bool, EngineObject?>? callback, HttpReqType type)
    {
        _finishObjCallback = callback;
        _finishTextCallback = null;
        Send(url, form, type, resType);
    }

    /// <summary>Throws when the request is on its way already.</summary>
    public void AddRequestHeader(string name, string value) => _request?.SetHeader(name, value);

    public void Update(float deltaTime)
    {
        if (isDone || _request is not { } request)
            return;
        if (_state == HttpReqState.REQ_STATE_SEND)
        {
            if (request.IsDone)
                _state = HttpReqState.REQ_STATE_FINISH;
        }
        else if (_state == HttpReqState.REQ_STATE_FINISH)
        {
            _state = HttpReqState.REQ_STATE_NONE;
            try
            {
                Deliver(request);
            }
            finally
            {
                // The callback may have sent the next request.
                if (_request == request)
                {
                    _request = null;
                    isDone = true;
                }
                request.Dispose();
            }
        }
    }

    private void Send(string url, WebForm? form, HttpReqType type, HttpResType resType)
    {
        _request?.Dispose();
        (_url, _wwwForm, _reqType, _resType) = (url, form, type, resType);
        _request = _reqType == HttpReqType.REQ_TYPE_POST ? WebRequest.Post(_url, _wwwForm) : WebRequest.Get(_url);
        _request.Timeout = TimeOut;
        if (_resType is HttpResType.RES_TYPE_TEXT or HttpResType.RES_TYPE_FILE)
            _request.LongestAnswer = LongestData;
        isDone = false;
        _state = HttpReqState.REQ_STATE_SEND;
        _request.Send();
    }

    private void Deliver(WebRequest request)
    {
        Error = request.Error;
        var success = request.IsSuccess;
        if (success && request.Data.Length == 0)
        {
            Error = "down content length 0";
            success = false;
        }
        if (!success)
        {
            _finishTextCallback?.Invoke(false, "");
            _finishFileCallback?.Invoke(false, null);
            _finishObjCallback?.Invoke(false, null);
            return;
        }
        switch (_resType)
        {
            case HttpResType.RES_TYPE_FILE:
                _finishFileCallback?.Invoke(true, request.Data);
                break;
            case HttpResType.RES_TYPE_TEXT:
                _finishTextCallback?.Invoke(true, request.Text);
                break;
            case HttpResType.RES_TYPE_TEXTURE:
                DeliverObject(request.Texture);
                break;
            case HttpResType.RES_TYPE_ASSETBUNDLE:
                DeliverObject(request.Bundle);
                break;
            case HttpResType.RES_TYPE_AUDIOCLIP:
                DeliverObject(request.Sound);
                break;
        }
    }

    /// <summary>An answer that is no such object is a failure, too.</summary>
    private void DeliverObject(EngineObject? answer) => _finishObjCallback?.Invoke(answer is not null, answer);

    /// <summary>Back to the beginning; a running request is given up and calls nobody.</summary>
    public void Close()
    {
        _request?.Dispose();
        _request = null;
        _reqType = HttpReqType.REQ_TYPE_NONE;
        _finishTextCallback = null;
        _finishFileCallback = null;
        _finishObjCallback = null;
        _url = Error = "";
        _wwwForm = null;
        isDone = false;
        TimeOut = DefaultTimeOut;
        _state = HttpReqState.REQ_STATE_NONE;
    }
}
