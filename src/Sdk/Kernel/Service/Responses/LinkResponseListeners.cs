using System;
using System.Globalization;
using ORN.Base.Foundation;
using ORN.Base.Foundation.ORNObject;
using ORN.Core.Components.Service.Refactor.Link;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace ORN.Core.Components.Service.Refactor;

/// <summary>Tells a module how a request without data in its answer has ended.</summary>
public sealed class LinkResponseListener(LinkResponse response, BaseErrorCodeAdaptor errorCodeAdaptor)
{
    public delegate void OnComplete();

    public delegate void OnError(ORNError error);

    /// <param name="errorBase">In the service's own words.</param>
    public delegate void OnBusinessError(ORNError errorBase, int errorCode, string? data);

    /// <summary>Calls one of them. Without the last, a refusal is an error like any other.</summary>
    public void Callback(OnComplete? onComplete, OnError? onError, OnBusinessError? onBusinessError)
    {
        var process = LinkResponseProcess.Generator(response, errorCodeAdaptor);
        if (process.IsSuccess())
            onComplete?.Invoke();
        else if (process.IsBusinessError() && onBusinessError != null)
            onBusinessError(process.GeneralResponse!.GetError(), process.GeneralResponse.ErrorCode, process.GeneralResponse.Data);
        else
            onError?.Invoke(process.Error);
    }
}

/// <summary>Tells a module how a request has ended, with the data of its answer.</summary>
public sealed class LinkResponseDataFormatListener<T>(LinkResponse response, BaseErrorCodeAdaptor errorCodeAdaptor)
{
    public delegate void OnComplete(T result);

    public delegate void OnError(ORNError error);

    /// <param name="error">With the module's own code.</param>
    /// <param name="errorBase">In the service's own words.</param>
    public delegate void OnBusinessError(ORNError error, ORNError errorBase, int errorCode, string? data);

    public delegate T? OnFormatStringData(string? data);

    public delegate T? OnFormatData(ORNJObject data);

    public delegate T? OnFormatArrayData(ORNJArray data);

    /// <summary>Calls one of them. Data that are read as null end the request without a word.</summary>
    public void Callback(OnFormatStringData? format, OnComplete? onComplete, OnError? onError, OnBusinessError? onBusinessError) =>
        Finish(format == null ? null : answer => format(answer.Data), onComplete, onError, onBusinessError);

    /// <inheritdoc cref="Callback(OnFormatStringData, OnComplete, OnError, OnBusinessError)"/>
    public void Callback(OnFormatArrayData? format, OnComplete? onComplete, OnError? onError, OnBusinessError? onBusinessError = null) =>
        Finish(format == null ? null : answer => format(answer.ParseDataToJArray()), onComplete, onError, onBusinessError);

    /// <inheritdoc cref="Callback(OnFormatStringData, OnComplete, OnError, OnBusinessError)"/>
    public void Callback(OnFormatData? format, OnComplete? onComplete, OnError? onError, OnBusinessError? onBusinessError) =>
        Finish(format == null ? null : answer => format(answer.ParseDataToJObject()), onComplete, onError, onBusinessError);

    private void Finish(Func<ORNGeneralResponse, T?>? format, OnComplete? onComplete, OnError? onError, OnBusinessError? onBusinessError)
    {
        var process = LinkResponseProcess.Generator(response, errorCodeAdaptor);
        if (process.IsBusinessError() && onBusinessError != null)
        {
            var refusal = process.GeneralResponse!;
            onBusinessError(process.Error, refusal.GetError(), refusal.ErrorCode, refusal.Data);
            return;
        }
        if (!process.IsSuccess())
        {
            onError?.Invoke(process.Error);
            return;
        }
        if (format == null)
            return;
        T? result;
        try
        {
            result = format(process.GeneralResponse!);
        }
        catch (Exception e)
        {
            UniformLogger.Exception("LinkResponseProcess", "The data can't be read", e);
            onError?.Invoke(LinkResponseProcess.Convert(errorCodeAdaptor, LinkError.DataFormat));
            return;
        }
        if (result != null)
            onComplete?.Invoke(result);
    }
}

/// <summary>For callers that want the headers and the bare text.</summary>
public static class ConvertCallback
{
    public delegate void HeadersRequestDelegate(ORNError error, HTTPIgnoreCaseHeader? header, string? responseString);

    public static void Convert(LinkResponse response, HeadersRequestDelegate? listener)
    {
        var error = response.HttpError is { } http ? ORNError.Error(http.BaseErrorCode.ToString(CultureInfo.InvariantCulture)) : ORNError.NoneError();
        listener?.Invoke(error, response.Headers, response.Result);
    }
}
