using System;
using Newtonsoft.Json.Linq;
using ORN.Bridge.Common;
using ORN.Bridge.Error;

namespace ORN.Bridge.Service;

public delegate T? ORNBridgeOnFormatArrayData<out T>(JArray data);

public delegate void ORNBridgeOnComplete<in T>(T result);

public delegate void ORNBridgeOnError(ORNModuleError error);

/// <param name="code">The service's own code.</param>
public delegate void ORNBridgeOnBusinessError(ORNModuleError error, ORNModuleError baseError, int code, string? data);

/// <summary>Leads an answer without data to the callback that it is for.</summary>
public sealed class ORNBridgeLinkResponseListener(ORNBridgeLinkResponse response, ORNBridgeBaseErrorCodeAdaptor errorCodeAdaptor)
{
    /// <param name="onBusinessError">The service's error, its code and its data; without it such an error goes to the one before.</param>
    public void Callback(Action? onComplete, ORNBridgeOnError? onError, Action<ORNModuleError, int, string?>? onBusinessError)
    {
        var process = ORNBridgeLinkResponseProcess.Generator(response, errorCodeAdaptor);
        if (process.IsSuccess())
            onComplete?.Invoke();
        else if (onBusinessError != null && process.IsBusinessError() && process.GeneralResponse is { } general)
            onBusinessError(general.GetError(), general.ErrorCode, general.Data);
        else
            onError?.Invoke(process.Error);
    }
}

/// <summary>Leads an answer whose data is an array to the callback that it is for.</summary>
public sealed class ORNBridgeLinkResponseDataFormatListener<T>(ORNBridgeLinkResponse response, ORNBridgeBaseErrorCodeAdaptor errorCodeAdaptor)
{
    private const string TAG = "ORNBridgeLinkResponseDataFormatListener";

    /// <param name="onFormatData">Null from it ends in no callback at all.</param>
    public void Callback(ORNBridgeOnFormatArrayData<T>? onFormatData, ORNBridgeOnComplete<T>? onComplete, ORNBridgeOnError? onError,
        ORNBridgeOnBusinessError? onBusinessError = null)
    {
        ORNBridgeLog.Debug(TAG, "Callback - 2");
        var process = ORNBridgeLinkResponseProcess.Generator(response, errorCodeAdaptor);
        if (process.IsSuccess())
        {
            var hasFailed = false;
            var result = process.FormatArrayData<T>(onFormatData == null ? null : data => onFormatData(data), error =>
            {
                hasFailed = true;
                onError?.Invoke(error);
            });
            if (!hasFailed && result != null)
                onComplete?.Invoke(result);
        }
        else if (onBusinessError != null && process.IsBusinessError() && process.GeneralResponse is { } general)
            onBusinessError(process.Error, general.GetError(), general.ErrorCode, general.Data);
        else
            onError?.Invoke(process.Error);
    }
}
