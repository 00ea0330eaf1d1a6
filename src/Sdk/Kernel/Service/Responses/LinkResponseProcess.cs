using System.Globalization;
using ORN.Core.Components.Service.Refactor.Link;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace ORN.Core.Components.Service.Refactor;

/// <summary>A module's own codes for the ways in which one of its requests can fail.</summary>
public sealed record BaseErrorCodeAdaptor(string Unknow, string SystemNetworkError, string InvalidRequestURL, string RemoteServiceError,
    string RemoteDataEmptyError, string RemoteDataFormatError, string RemoteServiceBusinessError)
{
    /// <summary>Most requests have a prefix of their own and count the ways to fail in this order.</summary>
    internal static BaseErrorCodeAdaptor Of(string prefix, int first = 1)
    {
        string Code(int number) => $"{prefix}{first + number:00}";
        return new BaseErrorCodeAdaptor(Code(0), Code(1), Code(1), Code(2), Code(4), Code(4), Code(3));
    }

    /// <summary>Others don't tell a network that fails from a service that does.</summary>
    internal static BaseErrorCodeAdaptor ShortOf(string prefix) =>
        new(prefix + "01", prefix + "02", prefix + "02", prefix + "02", prefix + "03", prefix + "03", prefix + "04");
}

/// <summary>What an answer means to the module that has asked.</summary>
public sealed class LinkResponseProcess
{
    private const string TAG = "LinkResponseProcess";
    private const int EmptyBody = 1003;

    private readonly BaseErrorCodeAdaptor errorCodeAdaptor;

    private LinkResponseProcess(BaseErrorCodeAdaptor errorCodeAdaptor) => this.errorCodeAdaptor = errorCodeAdaptor;

    public ORNError Error { get; private set; } = ORNError.NoneError();

    /// <summary>null when no readable envelope came.</summary>
    public ORNGeneralResponse? GeneralResponse { get; private set; }

    public static LinkResponseProcess Generator(LinkResponse response, BaseErrorCodeAdaptor errorCodeAdaptor)
    {
        if (UniformLogger.IsEnable())
            UniformLogger.Debug(TAG, "Generator response result : " + LogMask.Address(response.Request?.GetPath()));
        var process = new LinkResponseProcess(errorCodeAdaptor);
        process.Error = process.Classify(response);
        return process;
    }

    /// <summary>The module's code, with the link's as its cause.</summary>
    public static ORNError Convert(BaseErrorCodeAdaptor errorCodeAdaptor, int underlyingErrorCode) => ORNError.Error(underlyingErrorCode switch
    {
        3000 => errorCodeAdaptor.InvalidRequestURL,
        LinkError.NoConnection => errorCodeAdaptor.SystemNetworkError,
        5000 => errorCodeAdaptor.RemoteDataEmptyError,
        LinkError.DataFormat => errorCodeAdaptor.RemoteDataFormatError,
        LinkError.RefusedStatus => errorCodeAdaptor.RemoteServiceError,
        _ => errorCodeAdaptor.Unknow,
    }, "", ORNError.Error(underlyingErrorCode.ToString(CultureInfo.InvariantCulture), ""));

    public bool IsSuccess() => Error.IsNone();

    /// <summary>The service has answered, and refused. Modules may use one code for this and for other failures, which bring no envelope.</summary>
    public bool IsBusinessError() => GeneralResponse?.IsSuccess() == false && Error.GetCode() == errorCodeAdaptor.RemoteServiceBusinessError;

    private ORNError Classify(LinkResponse response)
    {
        if (response.HttpError is { } http)
            return Convert(errorCodeAdaptor, http.BaseErrorCode);
        if (string.IsNullOrEmpty(response.Result))
            return Convert(errorCodeAdaptor, EmptyBody);
        try
        {
            GeneralResponse = ORNGeneralResponse.Generator(response.Result);
        }
        catch (ORNRemoteDataParseException)
        {
            UniformLogger.Debug(TAG, "Generator Error");
            return Convert(errorCodeAdaptor, LinkError.DataFormat);
        }
        return GeneralResponse.IsSuccess() ? ORNError.NoneError()
            : ORNError.Error(errorCodeAdaptor.RemoteServiceBusinessError, GeneralResponse.ErrorMsg, GeneralResponse.GetError());
    }
}
