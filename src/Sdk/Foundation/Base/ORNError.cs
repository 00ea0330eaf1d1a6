using System;
using ORN.Base.Foundation.ORNObject;
using ORN.Foundation.Log;

namespace ORN.Core.Error;

/// <summary>
/// What every operation of the SDK that can fail hands to its callback. Success is a value too: the code "0".
/// The underlying error holds the cause one level down, as a rule the server's or the transport's code.
/// </summary>
public class ORNError
{
    private const string TAG = "ORNError";
    private const string NO_EXCEPTION_CODE = "0";

    private static readonly ORNError noneError = new();

    private string code = NO_EXCEPTION_CODE;
    private string? message;
    private ORNError? underlyingError;

    public static ORNError Error(string? code) => Error(code, null, null);

    /// <param name="code">null or empty reads as success: a caller that reports a failure must have a code.</param>
    public static ORNError Error(string? code, string? message, ORNError? underlyingError = null) => new()
    {
        code = string.IsNullOrEmpty(code) ? NO_EXCEPTION_CODE : code,
        message = message,
        underlyingError = underlyingError,
    };

    public static ORNError Error(string? code, ORNError? underlyingError) => Error(code, null, underlyingError);

    public static ORNError Error(string? code, string? message, string? underlyingErrorCode, string? underlyingErrorMessage) =>
        Error(code, message, Error(underlyingErrorCode, underlyingErrorMessage));

    /// <summary>The one value that all successes share. It can't be changed.</summary>
    public static ORNError NoneError() => noneError;

    public bool IsNone() => code == NO_EXCEPTION_CODE;

    public bool IsOccurred() => !IsNone();

    public string GetCode() => code;

    public string? GetMessage() => message;

    public string GetBaseErrorCode() => underlyingError?.code ?? "";

    /// <summary>Never null: an error without a cause gets a "0" as its cause and keeps it.</summary>
    public ORNError GetUnderlyingException()
    {
        if (underlyingError != null)
            return underlyingError;
        var none = new ORNError();
        if (this != noneError)
            underlyingError = none;
        return none;
    }

    public ORNError SetUnderlyingError(ORNError? underlyingError)
    {
        if (this != noneError)
            this.underlyingError = underlyingError;
        return this;
    }

    /// <summary>What players read out to the support: the code, and after a hyphen that of the cause.</summary>
    public string GetReadableUniqueCode() => underlyingError == null ? code : $"{code}-{underlyingError.code}";

    /// <summary>Reads the description of an error that the iOS layer sends as JSON.</summary>
    /// <returns>null for no text and for one that can't be read</returns>
    public static ORNError? IOSError(string? iosErrorInfo)
    {
        if (string.IsNullOrEmpty(iosErrorInfo))
            return null;
        UniformLogger.Info(TAG, "IOSError Info " + iosErrorInfo);
        try
        {
            var info = ORNJObjectUnsafe.Parse(iosErrorInfo);
            return Error(info["code"].ToObject<string>(null), $"[{info["domain"].ToObject<string>(null)}]{info["localizedDescription"].ToObject<string>(null)}");
        }
        catch (Exception e)
        {
            UniformLogger.Exception(TAG, "", e);
            return null;
        }
    }
}
