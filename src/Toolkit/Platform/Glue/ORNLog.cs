using System;
using System.Globalization;
using Brimhold.Engine;

namespace Plateform;

/// <summary>The log of the game's platform code, which can be turned down: 1 writes all, 4 nothing.</summary>
public static class ORNLog
{
    private static int level = 1;

    public static void SetLevel(int level) => ORNLog.level = level;

    public static void Debug(string message)
    {
        if (level < 2)
            EngineLog.Write(message);
    }

    public static void Warning(string message)
    {
        if (level < 3)
            EngineLog.Warn(message);
    }

    public static void Error(string message)
    {
        if (level < 4)
            EngineLog.Error(message);
    }

    public static void Exception(Exception exception)
    {
        if (level < 4)
            EngineLog.Exception(exception, "the platform");
    }

    public static void Debug(string format, params object?[] args) => Debug(Format(format, args));
    public static void Warning(string format, params object?[] args) => Warning(Format(format, args));
    public static void Error(string format, params object?[] args) => Error(Format(format, args));

    private static string Format(string format, object?[] args) => string.Format(CultureInfo.InvariantCulture, format, args);
}
