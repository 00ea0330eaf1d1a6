using System;
using Brimhold.Engine;
using Newtonsoft.Json.Linq;

namespace ORN.Base.Foundation;

/// <param name="param">A <see cref="JObject"/> with level, tag and message, and subThread when the line comes from a worker thread.</param>
public delegate void ORNFoundationLogDelegate(object param, Exception? exception);

/// <summary>What the SDK plugs into its foundation.</summary>
public static partial class ORNFoundation
{
    public static ORNFoundationLogDelegate? LogDelegate;
}

/// <summary>The foundation's own lines, as JSON records for whoever the SDK has named. Without one they go to the console.</summary>
public static class FoundationLog
{
    public static void Debug(string tag, string message, Exception? exception = null, bool subThread = false) =>
        Write("debug", tag, message, exception, subThread);

    public static void Warn(string tag, string message, Exception? exception = null, bool subThread = false) =>
        Write("warn", tag, message, exception, subThread);

    public static void Error(string tag, string message, Exception? exception = null, bool subThread = false) =>
        Write("error", tag, message, exception, subThread);

    public static void Exception(string tag, string message, Exception? exception = null, bool subThread = false) =>
        Write("exception", tag, message, exception, subThread);

    private static void Write(string level, string tag, string message, Exception? exception, bool subThread)
    {
        if (ORNFoundation.LogDelegate is { } log)
        {
            var record = new JObject { ["level"] = level, ["tag"] = tag, ["message"] = message };
            if (subThread)
                record["subThread"] = true;
            log(record, exception);
            return;
        }
        EngineLog.Error("ORNFoundation : LogDelegate is null");
        switch (level)
        {
            case "warn": EngineLog.Warn($"[{tag}][{level}] {message}"); break;
            case "debug": EngineLog.Write($"[{tag}][{level}] {message}"); break;
            default: EngineLog.Error($"[{tag}][{level}] {message} —— Exception : {exception}"); break;
        }
    }
}
