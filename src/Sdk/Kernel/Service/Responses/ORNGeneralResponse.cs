using System;
using System.Globalization;
using Newtonsoft.Json;
using ORN.Base.Foundation.ORNObject;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace ORN.Core.Components.Service.Refactor;

/// <summary>The answer, or the data in it, is not what was agreed.</summary>
public sealed class ORNRemoteDataParseException(Exception exception) : Exception("Remote Data Parse Exception.", exception);

/// <summary>The envelope in which the services answer: an error, data, or both. The gateway itself refuses in another form.</summary>
public sealed class ORNGeneralResponse
{
    private const string TAG = "ORNGeneralResponse";

    /// <summary>What the gateway itself refuses has a code above this one.</summary>
    internal const int LastServiceCode = 79999999;

    public string Raw { get; private init; } = "";

    /// <summary>The text of the data, as JSON unless it is a text itself; null for none.</summary>
    public string? Data { get; private set; }
    public int ErrorCode { get; private set; }
    public string? ErrorMsg { get; private set; } = "";

    /// <exception cref="ORNRemoteDataParseException">The text is no JSON object.</exception>
    public static ORNGeneralResponse Generator(string raw)
    {
        var response = new ORNGeneralResponse { Raw = raw };
        try
        {
            response.Read(ORNJObjectUnsafe.Parse(raw));
        }
        catch (Exception e) when (e is JsonException or ArgumentException or FormatException or OverflowException)
        {
            UniformLogger.Error(TAG, "Json Parse Exception. raw: " + LogMask.Body(raw), e);
            throw new ORNRemoteDataParseException(e);
        }
        return response;
    }

    public bool IsSuccess() => ErrorCode == 0;

    /// <summary>In the service's own words.</summary>
    public ORNError GetError() => IsSuccess() ? ORNError.NoneError() : ORNError.Error(ErrorCode.ToString(CultureInfo.InvariantCulture), ErrorMsg);

    /// <summary>No data, and an empty list, count as an empty object.</summary>
    /// <exception cref="ORNRemoteDataParseException"></exception>
    public ORNJObject ParseDataToJObject() => Parse(() => ORNJObjectUnsafe.Parse(Data is null or "" or "[]" ? "{}" : Data), "Json Parse Exception.1");

    /// <exception cref="ORNRemoteDataParseException"></exception>
    public ORNJArray ParseDataToJArray() => Parse(() => ORNJArrayUnsafe.Parse(Data ?? ""), "Json Parse Exception.2");

    private static T Parse<T>(Func<T> parse, string failure)
    {
        try
        {
            return parse();
        }
        catch (JsonException e)
        {
            UniformLogger.Error(TAG, failure, e);
            throw new ORNRemoteDataParseException(e);
        }
    }

    private void Read(ORNJObjectUnsafe envelope)
    {
        if (envelope.IsNull("error") && envelope.IsNull("data"))
        {
            ReadGateway(envelope);
            return;
        }
        ErrorCode = envelope.GetFiled("error.code", 0);
        ErrorMsg = envelope.GetFiled("error.message", "");
        if (envelope.IsNull("data"))
            return;
        Data = envelope["data"].ToString();
        if (UniformLogger.IsEnable())
            UniformLogger.Debug(TAG, "generalResponse.data : " + LogMask.Body(Data));
    }

    private void ReadGateway(ORNJObjectUnsafe refusal)
    {
        if (refusal.GetValue("type", "") != "api_gateway")
        {
            (ErrorCode, ErrorMsg) = (5001, "invalid response data");
            return;
        }
        var code = refusal.GetValue("code", 0);
        UniformLogger.Warn(TAG, $"response api_gateway - {code}");
        if (code > LastServiceCode)
            (ErrorCode, ErrorMsg) = (code, refusal.GetValue("message", ""));
    }
}
