using System;
using Newtonsoft.Json.Linq;
using ORN.Foundation.Log;

namespace ORN.Bridge.Common;

/// <summary>The bridge's lines, as JSON records for the kernel's log. Before the kernel listens they are dropped. Open to all threads.</summary>
public static class ORNBridgeLog
{
    /// <param name="subThread">The line comes from a thread other than the main one.</param>
    public static void Debug(string tag, string message, Exception? e = null, bool subThread = false)
    {
        if (UniformLogger.IsEnable())
            Write("debug", tag, message, e, subThread);
    }

    /// <inheritdoc cref="LogLine"/>
    public static void Debug(string tag, ref LogLine line)
    {
        if (line.IsWanted)
            Write("debug", tag, line.ToText(), null, false);
    }

    /// <inheritdoc cref="Debug(string, string, Exception, bool)"/>
    public static void Info(string tag, string message, Exception? e = null, bool subThread = false)
    {
        if (UniformLogger.IsEnable())
            Write("info", tag, message, e, subThread);
    }

    /// <inheritdoc cref="LogLine"/>
    public static void Info(string tag, ref LogLine line)
    {
        if (line.IsWanted)
            Write("info", tag, line.ToText(), null, false);
    }

    /// <inheritdoc cref="Debug(string, string, Exception, bool)"/>
    public static void Warn(string tag, string message, Exception? e = null, bool subThread = false) => Write("warn", tag, message, e, subThread);

    /// <inheritdoc cref="Debug(string, string, Exception, bool)"/>
    public static void Error(string tag, string message, Exception? e = null, bool subThread = false) => Write("error", tag, message, e, subThread);

    /// <inheritdoc cref="Debug(string, string, Exception, bool)"/>
    public static void Exception(string tag, string message, Exception? e = null, bool subThread = false) => Write("exception", tag, message, e, subThread);

    private static void Write(string level, string tag, string message, Exception? e, bool subThread)
    {
        if (ORNBridgeInternal.LogDelegate is not { } log)
            return;
        var record = new JObject { ["level"] = level, ["tag"] = tag, ["message"] = message };
        if (subThread)
            record["subThread"] = true;
        log(record, e);
    }
}
