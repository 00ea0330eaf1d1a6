using System;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.ORNObject;
using ORN.Bridge.Common;
using ORN.Bridge.Error;
using ORN.Bridge.Foundation.Extension;
using ORN.Foundation.Log;

namespace ORN.Bridge.Service;

public sealed class ORNBridgeRemoteDataParseException(Exception cause) : Exception("Remote Data Parse Exception.", cause);

/// <summary>The envelope of a service's answer: an error, data, or both.</summary>
public sealed class ORNBridgeGeneralResponse
{
    private const string TAG = "ORNBridgeGeneralResponse";

    /// <summary>What the gateway itself refuses has a code above this one.</summary>
    private const int LastServiceCode = 79999999;

    private const int InvalidData = 5001;

    public string Raw { get; private init; } = "";

    /// <summary>The text of the data, as JSON unless it is a text itself.</summary>
    public string? Data { get; private set; }
    public int ErrorCode { get; private set; }
    public string? ErrorMsg { get; private set; }

    /// <exception cref="ORNBridgeRemoteDataParseException">The text is no JSON object, or its error can't be read.</exception>
    public static ORNBridgeGeneralResponse Generator(string raw)
    {
        var response = new ORNBridgeGeneralResponse { Raw = raw };
        try
        {
            var envelope = JsonText.ParseObject(raw);
            if (envelope.IsNull("error") && envelope.IsNull("data"))
                response.ReadGateway(envelope);
            else
                response.ReadEnvelope(envelope);
        }
        catch (Exception e) when (e is JsonException or ArgumentException or FormatException or OverflowException)
        {
            ORNBridgeLog.Error(TAG, "Json Parse Exception. raw: " + LogMask.Body(raw), e);
            throw new ORNBridgeRemoteDataParseException(e);
        }
        return response;
    }

    public bool IsSuccess() => ErrorCode == 0;

    public ORNModuleError GetError() => IsSuccess() ? ORNModuleError.NoneError() : ORNModuleError.Error($"{ErrorCode}", ErrorMsg);

    /// <exception cref="ORNBridgeRemoteDataParseException">The data is no array.</exception>
    public JArray ParseDataToJArray()
    {
        try
        {
            return JsonText.ParseArray(Data ?? "");
        }
        catch (JsonException e)
        {
            ORNBridgeLog.Error(TAG, "Json Parse Exception.2", e);
            throw new ORNBridgeRemoteDataParseException(e);
        }
    }

    private void ReadGateway(JObject envelope)
    {
        if (envelope.GetValue<string>("type") != "api_gateway")
        {
            (ErrorCode, ErrorMsg) = (InvalidData, "invalid response data");
            return;
        }
        var code = ReadCode(envelope, "code");
        ORNBridgeLog.Warn(TAG, $"response api_gateway - {code}");
        if (code > LastServiceCode)
            (ErrorCode, ErrorMsg) = (code, envelope.GetValue<string>("message"));
    }

    /// <summary>Throws for an error that can't be read, which must not pass for none.</summary>
    private static int ReadCode(JObject envelope, string path) => ORNJObjectSafe.Parse(envelope).GetJsonFiled(path, 0);

    private void ReadEnvelope(JObject envelope)
    {
        ErrorCode = ReadCode(envelope, "error.code");
        if (envelope["error"] is JObject error)
            ErrorMsg = error.GetValue<string>("message");
        if (envelope.IsNull("data"))
            return;
        Data = envelope["data"]!.ToString();
        if (UniformLogger.IsEnable())
            ORNBridgeLog.Debug(TAG, "generalResponse.data : " + LogMask.Body(Data));
    }
}
