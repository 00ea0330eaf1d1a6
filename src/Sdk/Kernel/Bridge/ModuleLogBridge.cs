using System;
using Newtonsoft.Json.Linq;
using ORN.Foundation.Log;

namespace ORN.Bridge;

/// <summary>Writes the records of modules, and of the foundation, to the SDK's log.</summary>
public static class ModuleLogBridge
{
    public static void PrintLogImp(object? record, Exception? exception)
    {
        if (record is JObject line)
            PrintLog((string?)line["level"], (string?)line["tag"] ?? "", (string?)line["message"], exception);
    }

    /// <summary>A line without a known level is dropped.</summary>
    public static void PrintLog(string? level, string tag, string? message, Exception? exception)
    {
        switch (level?.ToLowerInvariant())
        {
            case "debug" or "window":
                UniformLogger.DebugX(tag, message);
                break;
            case "info":
                UniformLogger.Info(tag, message);
                break;
            case "warn":
                UniformLogger.Warn(tag, message, exception);
                break;
            case "error":
                UniformLogger.Error(tag, message, exception);
                break;
            case "exception":
                UniformLogger.Exception(tag, message, exception);
                break;
            case "gamecallbackerror":
                UniformLogger.GameCallbackError(tag, exception ?? new Exception(message));
                break;
        }
    }
}
