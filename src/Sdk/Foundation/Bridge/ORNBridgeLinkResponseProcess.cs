/*
 * Sorts a finished request into success or an error that carries the asking module's own code,
 * taken from its adaptor. Generator is the way to get an instance: it runs Classify once, which
 * yields Error and, when the envelope can be read, also sets GeneralResponse. The listeners then
 * choose their callback by IsSuccess and IsBusinessError, and the one for arrays goes on to
 * FormatArrayData.
 */
using System;
using System.Globalization;
using Newtonsoft.Json.Linq;
using ORN.Bridge.Common;
using ORN.Bridge.Error;

namespace ORN.Bridge.Service;

/// <summary>A module's own error codes for the ways in which a request can fail.</summary>
public sealed record ORNBridgeBaseErrorCodeAdaptor(
    string Unknow, string SystemNetworkError, string InvalidRequestURL, string RemoteServiceError,
    string RemoteDataEmptyError, string RemoteDataFormatError, string RemoteServiceBusinessError);

public delegate T? FormatArrayDataProcess<out T>(JArray data);

public delegate void FormatDataErrorProcess(ORNModuleError error);

/// <summary>What an answer means to the module that asked.</summary>
public sealed class ORNBridgeLinkResponseProcess
{
    private const string TAG = "ORNBridgeLinkResponseProcess";
    private const int EmptyBody = 1003, DataFormat = 5001;

    private readonly ORNBridgeBaseErrorCodeAdaptor errorCodeAdaptor;

    private ORNBridgeLinkResponseProcess(ORNBridgeBaseErrorCodeAdaptor errorCodeAdaptor) => this.errorCodeAdaptor = errorCodeAdaptor;

    public ORNModuleError Error { get; private set; } = ORNModuleError.NoneError();

    /// <summary>null when no envelope came.</summary>
    public ORNBridgeGeneralResponse? GeneralResponse { get; private set; }

    public static ORNBridgeLinkResponseProcess Generator(ORNBridgeLinkResponse response, ORNBridgeBaseErrorCodeAdaptor errorCodeAdaptor)
    {
        var process = new ORNBridgeLinkResponseProcess(errorCodeAdaptor);
        // Classify needs the instance, since it reads the adaptor and sets GeneralResponse on the
        // way.
        process.Error = process.Classify(response);
        return process;
    }

    /// <summary>
    /// Puts the module's code outside and keeps the number beneath as an error of its own: 5001
    /// becomes RemoteDataFormatError over "5001". A number without a case, such as 7000, becomes
    /// Unknow over "7000".
    /// </summary>
    public static ORNModuleError Convert(ORNBridgeBaseErrorCodeAdaptor errorCodeAdaptor, int underlyingErrorCode)
    {
        var code = underlyingErrorCode switch
        {
            3000 => errorCodeAdaptor.InvalidRequestURL,
            4000 => errorCodeAdaptor.SystemNetworkError,
            5000 => errorCodeAdaptor.RemoteDataEmptyError,
            DataFormat => errorCodeAdaptor.RemoteDataFormatError,
            6000 => errorCodeAdaptor.RemoteServiceError,
            _ => errorCodeAdaptor.Unknow,
        };
        return ORNModuleError.Error(code, null, ORNModuleError.Error(underlyingErrorCode.ToString(CultureInfo.InvariantCulture)));
    }

    public bool IsSuccess() => Error.IsSuccess();

    /// <summary>The service has answered, and refused.</summary>
    public bool IsBusinessError() => !IsSuccess() && Error.Code == errorCodeAdaptor.RemoteServiceBusinessError;

    /// <summary>
    /// Needs an envelope, or it throws for null. After success there is one, because Classify
    /// reports no error only once GeneralResponse is set.
    /// </summary>
    public JArray ParseDataToJArray() => GeneralResponse!.ParseDataToJArray();

    /// <returns>the default when the data can't be read; the error is then told to the second argument</returns>
    public T? FormatArrayData<T>(FormatArrayDataProcess<T>? process, FormatDataErrorProcess? errorProcess)
    {
        // Without a process the data isn't even read and no error is told, so a default result
        // alone doesn't mean failure.
        if (process == null)
            return default;
        try
        {
            // The try covers the module's own process as well as the parsing, so an exception from
            // either is told as a data format error.
            return process(ParseDataToJArray());
        }
        catch (Exception e)
        {
            ORNBridgeLog.Exception(TAG, "", e);
            errorProcess?.Invoke(Convert(errorCodeAdaptor, DataFormat));
            return default;
        }
    }

    private ORNModuleError Classify(ORNBridgeLinkResponse response)
    {
        // An HTTP error wins, even when a result came with it; the envelope is then not read and
        // GeneralResponse stays null.
        if (response.HttpError is { } http)
            return Convert(errorCodeAdaptor, http.BaseErrorCode);
        // EmptyBody has no case in Convert, so the module gets Unknow over "1003".
        if (string.IsNullOrEmpty(response.Result))
            return Convert(errorCodeAdaptor, EmptyBody);
        ORNBridgeLog.Debug(TAG, "Generator ");
        try
        {
            GeneralResponse = ORNBridgeGeneralResponse.Generator(response.Result);
        }
        catch (ORNBridgeRemoteDataParseException e)
        {
            ORNBridgeLog.Error(TAG, "Generator Error", e);
            return Convert(errorCodeAdaptor, DataFormat);
        }
        // A refusal with code 12 becomes the module's RemoteServiceBusinessError with the
        // service's message, over an error with code "12". IsBusinessError compares only the outer
        // code, so the adaptor's other codes must differ from this one.
        return GeneralResponse.IsSuccess() ? ORNModuleError.NoneError()
            : ORNModuleError.Error(errorCodeAdaptor.RemoteServiceBusinessError, GeneralResponse.ErrorMsg, GeneralResponse.GetError());
    }
}
