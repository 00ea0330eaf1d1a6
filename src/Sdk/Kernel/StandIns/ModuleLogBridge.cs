using System;
using Newtonsoft.Json.Linq;
using ORN.Foundation.Log;

namespace ORN.Bridge;

/// <summary>Writes the foundation's records to the SDK's log.</summary>
public static class ModuleLogBridge
{
    public static void PrintLogImp(object record, Exception? exception)
    {
        var line = (JObject)record;
        (string tag, string message) = ((string?)line["tag"] ?? "", (string?)line["message"] ?? "");
        switch ((string?)line["level"])
        {
            case "debug": UniformLogger.DebugX(tag, message); break;
            case "info": UniformLogger.Info(tag, message); break;
            case "warn": UniformLogger.Warn(tag, message, exception); break;
            case "error": UniformLogger.Error(tag, message, exception); break;
            case "exception": UniformLogger.Exception(tag, message, exception); break;
        }
    }
}
